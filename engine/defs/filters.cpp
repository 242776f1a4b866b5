// Filters such as "group:wool,color_red" become sets of content ids, so that asking costs no look at a text.
#include <memory>
#include "engine/base/per_game.h"
#include "engine/defs/id_set.h"
#include "engine/defs/loading.h"
#include "engine/defs/name_table.h"

namespace engine {
namespace {

struct Cached {
  IdSet ids;
  unsigned version = 0;
};
struct FilterCache {
  // Held by pointer, so that by_filters and the references given out by ids_of survive growth of
  // the vector.
  std::vector<std::unique_ptr<Cached>> all;
  NameTable<Cached*> by_filters;
};
PerGame<FilterCache> filter_cache;

constexpr std::string_view group_mark = "group:";

// What one filter asks for: an item, or membership in all of some groups.
class Wanted {
 public:
  explicit Wanted(Name filter) {
    std::string_view text = filter.text();
    if (!text.starts_with(group_mark)) {
      item_ = &item_of_id(id_of_stored(filter));  // an unknown one gets its id here
      return;
    }
    // The colon stays on as a first separator, and each turn drops one: ":wool,color_red" gives
    // "wool", then ",color_red" gives "color_red". Without a further comma, find returns npos and
    // min() takes the rest.
    for (text.remove_prefix(group_mark.size() - 1); !text.empty();
         text.remove_prefix(std::min(text.size(), text.find(',')))) {
      text.remove_prefix(1);
      groups_.push_back(Name(text.substr(0, text.find(','))));
    }
  }
  bool fits(const ItemDef& def) const {
    return item_ ? &def == item_ : std::all_of(groups_.begin(), groups_.end(), [&](Name group) {
      return def.groups[group];
    });
  }

 private:
  const ItemDef* item_ = nullptr;
  std::vector<Name> groups_;
};

}  // namespace

// The set holds the ids that fit at least one filter. The reference stays valid, but a later call
// can refill the set behind it.
const IdSet& ids_of(const Filters& filters) {
  std::uint64_t key = filters.size();
  for (Name filter : filters) key = (key ^ filter.number()) * 0x9E3779B97F4A7C15u;
  Cached*& cached = filter_cache->by_filters[key];
  // Until the definitions are finished, each call works the set out anew.
  if (cached && cached->version == definitions_version() && definitions_finished()) return cached->ids;

  if (!cached) cached = filter_cache->all.emplace_back(std::make_unique<Cached>()).get();
  IdSet ids;
  for (Name filter : filters) {
    // Made before id_count() is read, since an unknown item gets its id here and must be covered
    // by the loop.
    const Wanted wanted(filter);
    for (std::size_t id = 0; id < id_count(); ++id)
      if (wanted.fits(item_of_id(static_cast<std::uint16_t>(id)))) ids.add(static_cast<std::uint16_t>(id));
  }
  cached->ids = ids;
  cached->version = definitions_version();
  return cached->ids;
}

bool matches(Name item, Name filter) {
  if (item == filter) return true;
  // Plain names are compared with aliases resolved on both sides.
  if (!filter.starts_with(group_mark)) return resolve(item) == resolve(filter);
  const ItemDef* def = find_item(item);
  // While definitions are still loading, the one item is tested directly, which spares a walk over
  // all ids.
  return def && (definitions_finished() ? ids_of({filter})[def->id] : Wanted(filter).fits(*def));
}
// One fitting filter is enough; an empty list matches nothing.
bool matches(Name item, const Filters& filters) {
  const ItemDef* def = find_item(item);
  if (def && filters.size() > 1 && definitions_finished()) return ids_of(filters)[def->id];
  return std::any_of(filters.begin(), filters.end(), [&](Name filter) { return matches(item, filter); });
}

}  // namespace engine
