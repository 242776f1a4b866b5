// exits.cpp: columns of 256 nodes a side share a bucket, so that few of them are looked at.
#include "kyr_portals/parts.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_portals {
namespace {

// Storage holds the list of keys under the first name and each bucket under the second with its
// key added, such as "nether_exits_0". Saved worlds depend on both.
constexpr const char *keys_key = "nether_exits_keys", *bucket_key = "nether_exits_";

struct State {
  // Buckets are keyed by get_exit_key. One that has become empty stays, and so does its key.
  std::map<int, std::vector<Pos>> exits{};
  // The keys of exits, each once, in the order they were added. This is the list that gets saved.
  std::vector<int> keys{};
};
PerGame<State> state;

// Rounding down matters for negative places: -1 belongs to column -1, while a bare cast would put
// it into column 0 with the positive ones.
int column(double n) { return static_cast<int>(std::floor(n / 256)); }
// For x = 300 and z = -10 the columns are 1 and -1, which gives -1 * 256 + 1 = -255. Keys stay
// distinct while the x columns span no more than 256 values. Height is left out, so all dimensions
// share a bucket.
int get_exit_key(Pos pos) { return column(pos.z) * 256 + column(pos.x); }

// The lowest node of a column of two or more, on obsidian.
bool is_exit(Pos pos) {
  return kyr_vars::get_node(pos.below()).name == obsidian && kyr_vars::get_node(pos).name == portal &&
         kyr_vars::get_node(pos.above()).name == portal;
}

void write_bucket(int key) {
  Value list = Value::table();
  for (const Pos pos : state->exits[key]) list.add(pos);
  storage().set(cat(bucket_key, key), serialize(list));
}

std::string describe(int key, const std::vector<Pos>& bucket) {
  std::string text = cat("[", key, "] => ");
  for (const Pos pos : bucket) text += cat(pos, " ");
  return text + "\n";
}

CommandAnswer dump_exits(const std::string&, const std::string& parameter) {
  if (!parameter.empty()) {
    std::string text = cat("Nether portal exit locations for key [", parameter, "] (all dimensions):\n");
    const auto key = read_whole(parameter);
    // A parameter that is not a whole number is answered like a key without exits.
    const auto found = key ? state->exits.find(static_cast<int>(*key)) : state->exits.end();
    if (found == state->exits.end()) return {true, cat(text, "No exits in key [", parameter, "]\n")};
    return {true, text + describe(found->first, found->second)};
  }
  std::string text = "Nether portal exit locations (all dimensions):\n";
  int count = 0;
  for (const auto& [key, bucket] : state->exits) {
    ++count;
    // Stops at the 101st key, after 100 have been listed.
    if (count > 100) {
      text += "The list exceeds 100 keys, truncated. Try /dumpportalkeys, then /dumpportalexits KEY";
      return {true, text};
    }
    text += describe(key, bucket);
  }
  return {true, text};
}

CommandAnswer dump_keys(const std::string&, const std::string&) {
  std::vector<std::string> keys;
  for (const auto& [key, _] : state->exits) keys.push_back(cat(key));
  return {true, cat("Nether portal exits keys: ", join(keys, ", "))};
}

}  // namespace

void load_exits() {
  const Value keys = deserialize(storage().text(keys_key));
  // Fills the state from storage. Entries that are not numbers, and keys listed twice, are
  // skipped.
  for (const auto& [_, key] : keys.entries()) {
    if (key.kind() != Value::Kind::number) continue;
    // Also an empty one, or its key would be added again.
    const auto [bucket, is_new] = state->exits.try_emplace(key.whole());
    if (!is_new) continue;
    state->keys.push_back(key.whole());
    const Value exits = deserialize(storage().text(cat(bucket_key, key.whole())));
    for (const auto& [_, exit] : exits.entries())
      if (const auto pos = exit.pos()) bucket->second.push_back(node_at(*pos));
  }
  register_command(
      "dumpportalkeys", {.description = S("Dump all portal keys"), .privileges = {"debug"}, .run = dump_keys});
  register_command("dumpportalexits",
      {
          .parameters = "[key]",
          .description = S("Dump coordinates of registered nether portal exits"),
          .privileges = {"debug"},
          .run = dump_exits,
      });
}

// Callers may pass all nodes of a portal: is_exit picks the lowest of each column. It reads the
// world, so the portal must already be set.
void add_exits(const std::vector<Pos>& positions) {
  std::set<int> changed;
  const std::size_t keys_before = state->keys.size();
  for (const Pos pos : positions) {
    if (!is_exit(pos)) continue;
    const int key = get_exit_key(pos);
    const auto [bucket, is_new] = state->exits.try_emplace(key);
    if (is_new) state->keys.push_back(key);
    if (std::ranges::count(bucket->second, pos)) continue;
    bucket->second.push_back(pos);
    changed.insert(key);
    say(cat("Exit added at ", pos));
  }
  // Each changed bucket is written once, however many exits it gained. The list of keys is saved
  // only when it has grown.
  for (const int key : changed) write_bucket(key);
  if (state->keys.size() == keys_before) return;
  storage().set(keys_key, serialize(Value::list({state->keys.begin(), state->keys.end()})));
}

// Does not ask is_exit, since the portal nodes may be gone by now. Places that were never exits
// are passed over.
void remove_exits(const std::vector<Pos>& positions) {
  std::set<int> changed;
  for (const Pos pos : positions) {
    const auto bucket = state->exits.find(get_exit_key(pos));
    if (bucket == state->exits.end() || !std::erase(bucket->second, pos)) continue;
    changed.insert(bucket->first);
    say(cat("Exit removed from ", pos));
  }
  for (const int key : changed) write_bucket(key);
}

std::optional<Pos> find_exit(Vec pos, int dx, int dz) {
  const Name dimension = kyr_worlds::pos_to_dimension(pos);
  const double x = std::floor(pos.x), z = std::floor(pos.z);
  std::optional<Pos> best;
  // Takes each column that the search area touches: with x = 250 and dx = 16 it runs from 234 to
  // 266, so columns 0 and 1 are looked at. The key below has to match get_exit_key.
  for (int i = column(x - dx); i <= column(x + dx); ++i)
    for (int j = column(z - dz); j <= column(z + dz); ++j) {
      const auto bucket = state->exits.find(j * 256 + i);
      if (bucket == state->exits.end()) continue;
      for (const Pos exit : bucket->second) {
        // Columns are coarser than the area asked for, so each exit is measured again. Its
        // dimension is compared too, as the key says nothing about height.
        const bool is_near = std::abs(exit.x - pos.x) <= dx && std::abs(exit.z - pos.z) <= dz;
        if (!is_near || kyr_worlds::pos_to_dimension(Vec(exit)) != dimension) continue;
        // The nearest by full distance, height included, wins, and a tie keeps the one found
        // first.
        if (!best || distance(Vec(exit), pos) < distance(Vec(*best), pos)) best = exit;
      }
    }
  return best;
}

}  // namespace tarnwick::kyr_portals
