// Dark matter that eats what is around it, once somebody has touched it.
#include "tulm_node_update/tulm_node_update.h"

namespace lumquist::penumbra {
namespace {

constexpr Name active = "penumbra:a", spent = "penumbra:n";
constexpr double delay = 2, into_air = 0.1;
constexpr Pos neighbours[] = {{0, -1, 0}, {0, 1, 0}, {1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

// The timer begins with a random part of its two seconds already gone: 1.5 gone leaves 0.5 to
// wait. So neighbours that are taken together don't all spread together.
void start(Pos pos) { set_timer(pos, delay, random_real(0, delay)); }

// Land that isn't there can't be eaten.
bool takes(Name name) {
  // Both kinds of dark matter are in the group, so neither is taken a second time.
  if (name == "ignore" || group(name, "penumbra")) return false;
  return name != "air" || random_real() < into_air;
}

// Runs when a timer ends. An active node becomes a spent one and passes the activity on to its
// neighbours; a spent one vanishes. No timer is started here for the spent node itself, so it
// stays until an update of the node starts one.
void spread(Pos pos) {
  // A fifth of the day, 0.2 * 24 = 4.8 hours, is shortly before five in the morning.
  set_time_of_day(0.2);
  if (node_name(pos) == spent) {
    remove_node(pos);
    return;
  }
  set_node(pos, {spent});
  for (const Pos to : neighbours) {
    if (!takes(node_name(pos + to))) continue;
    set_node(pos + to, {active});
    start(pos + to);
  }
}

void load() {
  for (const Name name : {active, spent})
    register_node(name,
        ItemDef{
            .description = "Dirt",
            .groups = {{"solid", 1}, {"full_solid", 1}, {"penumbra", 1}},
            .tiles = {name == active ? "penumbra_a.png" : "penumbra_n.png"},
            .light_source = name == active ? 4 : 0,
            .on_timer = spread,
            .fields = {tulm_node_update::_on_node_update([](const tulm_node_update::Update& update) -> Value {
              // An update only starts the timer; what then happens depends on the kind of node
              // that spread finds.
              start(update.pos);
              return false;
            })},
        });
}

const Module module{"penumbra", {.needs = {"tulm_node_update"}}, load};

}  // namespace
}  // namespace lumquist::penumbra
