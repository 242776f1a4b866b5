// store.cpp: the records of all carts, in memory while the world runs.
#include "kyr_minecarts/parts.h"

namespace tarnwick::kyr_minecarts {
namespace {

// Storage keys are this prefix plus the uuid. load_store passes over keys that begin otherwise.
constexpr const char* prefix = "cart-";

// The map owns the records, and get_cart_data lends out bare pointers to them. A destroyed record
// moves to gone, so a pointer taken earlier in the same step still points at a live object.
struct State {
  std::map<std::string, std::unique_ptr<CartData>> carts{};
  std::vector<std::unique_ptr<CartData>> gone{};  // until the next step: somebody may still hold them
  Metadata* storage = nullptr;
};
PerGame<State> state;

// Numbers and texts, under the names that they have in the store.
struct Number {
  const char* key;
  double CartData::*field;
};
// write and read both walk this table, so one more line here saves and loads another member.
constexpr Number numbers[] = {
    {"distance", &CartData::distance},
    {"velocity", &CartData::velocity},
    {"mass", &CartData::mass},
    {"fueltime", &CartData::fueltime},
    {"fuse", &CartData::fuse},
    {"hopper_delay", &CartData::hopper_delay},
    {"rot_adjust", &CartData::rot_adjust},
};
struct Word {
  const char* key;
  std::string CartData::*field;
};
constexpr Word words[] = {
    {"uuid", &CartData::uuid},
    {"ahead", &CartData::ahead},
    {"behind", &CartData::behind},
    {"last_player", &CartData::last_player},
    {"name", &CartData::name},
    {"rider", &CartData::rider},
};
struct Place {
  const char* key;
  std::optional<Pos> CartData::*field;
};
constexpr Place places[] = {
    {"connected_at", &CartData::connected_at},
    {"entered", &CartData::entered},
};

// Empty texts and unset places are left out, and read turns a missing key back into the same empty
// value.
std::string write(const CartData& cart) {
  Value data = Value::table({
      {"cart_type", cart.cart_type},
      {"dir", cart.dir},
      {"seq", cart.seq},
      {"dropped", cart.dropped},
      {"last_regen", cart.last_regen},
      {"impulse", cart.controls.impulse},
      {"inventory", Value::list({cart.inventory.begin(), cart.inventory.end()})},
      {"node_watches", Value::list({cart.node_watches.begin(), cart.node_watches.end()})},
  });
  for (const Number& number : numbers) data.set(number.key, cart.*number.field);
  for (const Word& word : words)
    if (const std::string& text = cart.*word.field; !text.empty()) data.set(word.key, text);
  for (const Place& place : places)
    if (const std::optional<Pos>& pos = cart.*place.field) data.set(place.key, *pos);
  if (!cart.railtype.empty()) data.set("railtype", cart.railtype);
  if (!cart.commands.empty() || !cart.commander.empty())
    data.set("meta", Value::table({{"commands", cart.commands}, {"commander", cart.commander}}));
  return serialize(data);
}

std::optional<Pos> read_place(const Value& value) {
  const std::optional<Vec> pos = value.pos();
  return pos ? std::optional(node_at(*pos)) : std::nullopt;
}

// Gives null for an empty text or one that doesn't hold a table.
std::unique_ptr<CartData> read(const std::string& text) {
  const Value data = text.empty() ? Value() : deserialize(text);
  if (!data.is_table()) return {};
  auto cart = std::make_unique<CartData>();
  // A missing number leaves the value that a fresh CartData starts with.
  for (const Number& number : numbers) cart.get()->*number.field = data[number.key].number(cart.get()->*number.field);
  for (const Word& word : words) cart.get()->*word.field = data[word.key].text();
  for (const Place& place : places) cart.get()->*place.field = read_place(data[place.key]);
  cart->cart_type = data["cart_type"].text();
  cart->railtype = data["railtype"].text();
  cart->dir = read_place(data["dir"]).value_or(Pos{0, 0, 0});
  cart->seq = data["seq"].whole(1);
  cart->dropped = data["dropped"].flag();
  cart->last_regen = static_cast<long long>(data["last_regen"].number());
  cart->controls.impulse = data["impulse"].number();
  cart->commands = data["meta"]["commands"].text();
  cart->commander = data["meta"]["commander"].text();
  const Value &items = data["inventory"], &watched = data["node_watches"];
  // Lists count from 1, so the last index is size() itself.
  for (std::size_t i = 1; i <= items.size(); ++i) cart->inventory.push_back(items[i].text());
  for (std::size_t i = 1; i <= watched.size(); ++i)
    if (const std::optional<Pos> pos = read_place(watched[i])) cart->node_watches.push_back(*pos);
  // write doesn't store this flag; every cart comes out of the store with it set.
  cart->rests = true;
  return cart;
}

Pos cube_of(Vec pos) {
  // Floor and not a plain cast, which rounds toward zero: quotients of -0.5 and 0.5 would both
  // land in cube 0, where floor gives -1 and 0.
  const auto part = [](double along) { return static_cast<int>(std::floor(along / CART_BLOCK_SIZE)); };
  return {part(pos.x), part(pos.y), part(pos.z)};
}

}  // namespace

void load_store() {
  state->storage = &module_storage();
  for (const auto& [key, text] : state->storage->fields()) {
    if (!key.starts_with(prefix)) continue;
    std::unique_ptr<CartData> cart = read(text);
    // The uuid inside the record decides, not the one in the storage key. std::move is only a
    // cast, so cart->uuid can still be read for the index.
    if (cart && !cart->uuid.empty()) state->carts[cart->uuid] = std::move(cart);
  }
  on_shutdown.add([] {
    // Changes made in memory without a save of their own reach the storage here.
    for (const auto& [uuid, cart] : state->carts) save_cart_data(uuid);
  });
  on_step.add([] { state->gone.clear(); });
}

CartData* get_cart_data(const std::string& uuid) {
  const auto found = state->carts.find(uuid);
  return found == state->carts.end() ? nullptr : found->second.get();
}

void save_cart_data(const std::string& uuid) {
  if (const CartData* cart = get_cart_data(uuid)) state->storage->set(cat(prefix, uuid), write(*cart));
}

CartData& update_cart_data(const CartData& record) {
  std::unique_ptr<CartData>& place = state->carts[record.uuid];
  // An existing record is overwritten in place, so pointers handed out before stay valid and see
  // the new values.
  if (place) *place = record;
  else place = std::make_unique<CartData>(record);
  save_cart_data(record.uuid);
  return *place;
}

// A caller may pass the record's own uuid, as detonate_tnt_minecart does. That text stays readable
// down to the last line because the record is moved to gone and not freed.
void destroy_cart_data(const std::string& uuid) {
  if (CartData* cart = get_cart_data(uuid)) {
    // This parts the neighbours and saves this record too, so the storage entry has to be removed
    // after it, or the cart would return with the next load.
    break_train_at(*cart);
    cart->connected_at.reset();
    cart->node_watches.clear();
    state->gone.push_back(std::move(state->carts[uuid]));
    state->carts.erase(uuid);
  }
  state->storage->remove(cat(prefix, uuid));
}

// The list is a copy, so a caller may destroy carts while walking it; their pointers hold until
// the next step.
std::vector<CartData*> carts() {
  std::vector<CartData*> all;
  for (const auto& [uuid, cart] : state->carts) all.push_back(cart.get());
  return all;
}

void add_blocks_to_map(BlockMap& map, Vec lowest, Vec highest) {
  // The upper corner goes one cube further on each axis. A box that lies within cube 0,0,0
  // therefore marks 0 to 1 on each axis, 8 cubes.
  const Pos low = cube_of(lowest), high = cube_of(highest) + Pos{1, 1, 1};
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z) map.insert({x, y, z});
}

std::vector<CartData*> find_carts_by_block_map(const BlockMap& map) {
  std::vector<CartData*> found;
  for (CartData* cart : carts())
    if (const std::optional<Vec> pos = get_cart_position(*cart); pos && map.contains(cube_of(*pos)))
      found.push_back(cart);
  return found;
}

}  // namespace tarnwick::kyr_minecarts
