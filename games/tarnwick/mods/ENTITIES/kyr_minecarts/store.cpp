// store.cpp: the records of all carts, in memory while the world runs.
#include "kyr_minecarts/parts.h"

namespace tarnwick::kyr_minecarts {
namespace {

constexpr const char* prefix = "cart-";

struct State {
  std::map<std::string, std::unique_ptr<CartData>> carts{};
  std::vector<std::unique_ptr<CartData>> gone{};  // until the next step: somebody may still hold them
  Metadata* storage = nullptr;
};
PerGame<State> state;

Value texts(const std::vector<std::string>& all) { return Value::list({all.begin(), all.end()}); }

std::string write(const CartData& c) {
  Value v = Value::table({
      {"uuid", c.uuid}, {"cart_type", c.cart_type}, {"dir", c.dir}, {"distance", c.distance}, {"velocity", c.velocity}, {"mass", c.mass}, {"seq", c.seq},
      {"inventory", texts(c.inventory)}, {"fueltime", c.fueltime}, {"hopper_delay", c.hopper_delay}, {"rot_adjust", c.rot_adjust}, {"dropped", c.dropped},
      {"last_regen", c.last_regen}, {"impulse", c.controls.impulse}});
  if (c.connected_at) v.set("connected_at", *c.connected_at);
  for (const auto& [key, text] : {std::pair{"ahead", &c.ahead}, {"behind", &c.behind}, {"last_player", &c.last_player}}) if (!text->empty()) v.set(key, *text);
  if (!c.commands.empty() || !c.commander.empty()) v.set("meta", Value::table({{"commands", c.commands}, {"commander", c.commander}}));
  Value watches = Value::table();
  for (const Pos pos : c.node_watches) watches.add(pos);
  return serialize(v.set("node_watches", watches));
}

std::unique_ptr<CartData> read(const std::string& text) {
  const Value v = text.empty() ? Value() : deserialize(text);
  if (!v.is_table()) return {};
  const auto pos = [](const Value& value) { const auto found = value.pos(); return found ? std::optional(node_at(*found)) : std::nullopt; };
  auto c = std::make_unique<CartData>();
  c->uuid = v["uuid"].text(), c->cart_type = v["cart_type"].text();
  c->connected_at = pos(v["connected_at"]), c->dir = pos(v["dir"]).value_or(Pos{0, 0, 0});
  c->distance = v["distance"].number(), c->velocity = v["velocity"].number(), c->mass = v["mass"].number(1), c->seq = v["seq"].whole(1);
  c->ahead = v["ahead"].text(), c->behind = v["behind"].text(), c->last_player = v["last_player"].text();
  for (std::size_t i = 1; i <= v["inventory"].size(); ++i) c->inventory.push_back(v["inventory"][i].text());
  for (std::size_t i = 1; i <= v["node_watches"].size(); ++i) if (const auto watched = pos(v["node_watches"][i])) c->node_watches.push_back(*watched);
  c->fueltime = v["fueltime"].number(), c->hopper_delay = v["hopper_delay"].number(), c->rot_adjust = v["rot_adjust"].number();
  c->commands = v["meta"]["commands"].text(), c->commander = v["meta"]["commander"].text(), c->dropped = v["dropped"].flag();
  c->last_regen = static_cast<long long>(v["last_regen"].number()), c->controls.impulse = v["impulse"].number();
  return c;
}

}  // namespace

void load_store() {
  state->storage = &module_storage();
  for (const auto& [key, text] : state->storage->fields())
    if (key.starts_with(prefix))
      if (auto cart = read(text); cart && !cart->uuid.empty()) state->carts[cart->uuid] = std::move(cart);
  on_shutdown.add([] { for (const auto& [uuid, cart] : state->carts) save_cart_data(uuid); });
  on_step.add([] { state->gone.clear(); });
}

CartData* get_cart_data(const std::string& uuid) {
  const auto found = state->carts.find(uuid);
  return found == state->carts.end() ? nullptr : found->second.get();
}
void save_cart_data(const std::string& uuid) { if (const CartData* cart = get_cart_data(uuid)) state->storage->set(cat(prefix, uuid), write(*cart)); }
CartData& update_cart_data(const CartData& record) {
  std::unique_ptr<CartData>& place = state->carts[record.uuid];
  if (place) *place = record;
  else place = std::make_unique<CartData>(record);
  save_cart_data(record.uuid);
  return *place;
}
void destroy_cart_data(const std::string& uuid) {
  state->storage->remove(cat(prefix, uuid));
  const auto found = state->carts.find(uuid);
  if (found == state->carts.end()) return;
  found->second->connected_at.reset();
  state->gone.push_back(std::move(found->second));
  state->carts.erase(found);
}
std::vector<CartData*> carts() {
  std::vector<CartData*> all;
  for (const auto& [uuid, cart] : state->carts) all.push_back(cart.get());
  return all;
}

}  // namespace tarnwick::kyr_minecarts
