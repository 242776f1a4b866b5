// What the registry of the help and its forms share.
#pragma once
#include "doc/doc.h"

namespace tarnwick::doc {

struct CategoryRecord {
  std::map<Name, Entry> entries;
  int entry_count = 0, hidden_count = 0;
  Category def;
  int order_position = 0;  // from 1
};

// What is kept of a player for good. A category's set and its count are made together; a viewed entry is also revealed.
struct StoredData {
  std::map<Name, std::set<Name>> viewed{}, revealed{};
  std::map<Name, int> viewed_count{}, revealed_count{};
  std::optional<bool> notify_on_reveal{};
};
struct PlayerRecord {
  StoredData stored_data{};
  bool has_news = false;                    // that aren't stored yet
  std::optional<Name> category{}, entry{};  // selected
  int catsel = 0;                           // the place of the entry in the list; 0 = none
  std::vector<Name> entry_ids{};            // the list as it was last drawn, for that category
  std::optional<Name> listed{};
  std::string entry_textlist{};
  bool entry_textlist_needs_updating = true;
  int galidx = 1, maxgalidx = 1, galrows = 1;  // pictures: the first one shown, their number, and how many on a page
  std::optional<std::int64_t> last_reveal_sound{};
};
PlayerRecord* record_of(const std::string& player);  // nothing for those who have never joined

const std::vector<Name>& category_order();
const CategoryRecord* find_category(Name id);
struct Resolved {
  Name category, id;
  const Entry* entry;
};
std::optional<Resolved> get_entry(Name category, Name id);  // aliases are followed, once

void load_forms();

}  // namespace tarnwick::doc
