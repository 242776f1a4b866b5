// ender_eye.cpp: it flies toward the nearest stronghold, for three seconds, and may break then.
#include "engine/defs/clicked.h"
#include "kyr_end/parts.h"
#include "kyr_luck/kyr_luck.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_end {
namespace {

// The item and the flying entity are registered under this same name.
constexpr Name eye = "kyr_end:ender_eye";
// The seconds that the eye has flown, and the luck of its thrower at the time of the throw.
constexpr Field<double> _age{"_age"}, _luck{"_luck"};
constexpr Field<int> _phase{"_phase"};  // 0 = it flies, 1 = it sinks, and is about to drop or break

void take(ItemStack& stack, Object user) {
  if (!is_creative(user.name())) stack.take();
}

// Whoever fills the frames of a portal would throw their eye away.
std::string told_full_frame(Pos full) {
  constexpr int far = 4, is_empty = 1;  // as wide as the portal with its frames
  std::optional<Pos> next;
  for (int x = -far; x <= far; ++x)
    for (int z = -far; z <= far; ++z) {
      const Pos pos = full + Pos{x, 0, z};
      // A tie keeps the one found first, as the distance must be strictly smaller. The full frame
      // itself never matches, since its rating in the group is 2 and not 1.
      const bool is_nearer = !next || distance(full, pos) < distance(full, *next);
      if (is_nearer && group(get_node(pos), "end_portal_frame") == is_empty) next = pos;
    }
  return cat("this frame has its eye", next ? cat("; the next empty one is at ", *next) : "");
}

std::string why_no_way(Object user, const Pointed& what) {
  constexpr int is_full = 2;
  // A full frame at hand is the more useful answer, so it comes before the question of the
  // dimension.
  if (what.kind == Pointed::node && group(get_node(what.under), "end_portal_frame") == is_full)
    return told_full_frame(what.under);
  const bool is_elsewhere = kyr_worlds::pos_to_dimension(user.pos()) != "overworld";
  return is_elsewhere ? "it shows no way in this dimension" : "";
}

Answer throw_eye(ItemStack& stack, Object user, const Pointed&) {
  const Player player(user);
  if (!player) return stack;
  const Vec from = player.pos() + Vec{0, 1.5, 0};
  const auto& all = kyr_structures::registered_structures();
  const auto shrine = all.find("end_shrine");
  // Height is left out both when the nearest shrine is chosen and when the distance is compared
  // with 25.
  const auto flat = [&](Vec to) { return Vec{to.x - from.x, 0, to.z - from.z}; };
  // Nothing to fly to: the eye falls at the player's feet as an item, while in creative mode
  // nothing happens. The tests stand in this order because the second reads what the first has
  // found, and the search for the nearest place below needs a list that is not empty.
  if (shrine == all.end() || !shrine->second.static_pos.size() || kyr_worlds::pos_to_dimension(from) != "overworld") {
    if (!is_creative(player.name())) drop_item(stack.take(), user, player.pos());
    return stack;
  }
  const List<Pos>& places = shrine->second.static_pos;
  const Vec nearest = Vec(*std::ranges::min_element(places, {}, [&](Pos place) { return length(flat(Vec(place))); }));
  Object made = add_entity(from, eye);
  // The eye is taken from the stack at the very end, so a failed entity costs nothing.
  if (!made) return stack;
  made.set(_luck, kyr_luck::get_luck(player.name()));
  // Near the shrine the eye goes straight at it, height included, at 4 nodes a second. Further off
  // it rises and slows down: after two seconds its level speed has gone from 12 to 12 - 3 * 2 = 6
  // and its upward speed from 3 to 3 + 4 * 2 = 11.
  if (length(flat(nearest)) <= 25) {
    made.set_velocity(direction(from, nearest) * 4);
  } else {
    const Vec way = normalize(flat(nearest));
    made.set_acceleration({-3 * way.x, 4, -3 * way.z});
    made.set_velocity({12 * way.x, 3, 12 * way.z});
  }
  take(stack, user);
  return stack;
}

void fly(Object self, double seconds) {
  const double age = self.get(_age) += seconds;
  const Vec pos = self.pos();
  if (age >= 3) {
    // Position and velocity are read before the entity is removed, because the dropped item goes
    // on from there.
    const Vec velocity = self.velocity();
    // Without luck, 1, 2 and 3 out of 15 break the eye, which is one in five. A luck of 1 leaves
    // two cases in 15, and from 3 upwards it never breaks.
    const bool breaks = random_int(1, 15) + self[_luck].value_or(0) <= 3;
    self.remove();
    if (!breaks)
      if (Object item = add_item(pos, eye)) item.set_velocity(velocity);
  } else if (age >= 2) {
    // The change to sinking happens once. If it ran at each step, the upward speed would be cut to
    // a fifth again and again, and the eye would hang nearly still instead of falling.
    if (self[_phase] == 1) return;
    self.set(_phase, 1);
    self.set_acceleration({0, -3, 0});
    self.set_velocity({0, 0.2 * self.velocity().y, 0});
  } else {
    add_particle({
        .pos = pos + Vec{random_int(-1, 1), random_int(-1, 0), random_int(-1, 1)} * 0.5,
        .velocity = Vec{random_int(-1, 1), random_int(-30, 0), random_int(-1, 1)} * 0.1,
        .life = 1,
        .size = 2.5,
        .texture = "kyr_particles_teleport.png",
    });
  }
}

}  // namespace

void load_ender_eye() {
  register_craftitem(eye,
      ItemDef{
          .description = S("Eye of Ender"),
          .inventory_image = "kyr_end_ender_eye.png",
          .wield_image = "kyr_end_ender_eye.png",
          .stack_max = 64,
          .on_use = throw_eye,
          .fields = {why_in_vain(why_no_way), _tt_help(S("Guides the way to the mysterious End dimension")),
              _doc_items_longdesc(cat(
                  S("This item is used to locate End portal shrines in the Overworld and to activate End portals."),
                  "\n", S("NOTE: The End dimension is currently incomplete and might change in future versions."))),
              _doc_items_usagehelp(S(
                  "Use the attack key (“use”) to release the eye of ender. It will rise and fly in the horizontal "
                  "direction "
                  "of the closest end portal shrine. If you're very close, the eye of ender will take the direct "
                  "path to the End portal shrine instead. After a few seconds, it stops. It may drop as an item, but "
                  "there's a 20% chance it shatters.\n\nTo activate an End portal, eyes of ender need to be placed "
                  "into each block of an intact End portal frame."))},
      });
  register_entity(eye,
      EntityDef{
          .properties =
              {
                  .collision_box = Box{0, 0, 0, 0, 0, 0},
                  .pointable = false,
                  .visual = Visual::sprite,
                  .visual_size = Vec{1.5, 1.5, 1.5},
                  .textures = {"kyr_end_ender_eye.png"},
              },
          .on_activate =
              [](Object self, const std::string& data) {
                // The saved text is the age alone, and the phase follows from it. Text that is no
                // number leaves the fields as they are.
                const auto age = read_number(data);
                if (!age) return;
                self.set(_age, *age);
                self.set(_phase, *age >= 2 ? 1 : 0);
              },
          .on_step = fly,
          .get_staticdata = [](Object self) { return cat(self[_age].value_or(0)); },
      });
  register_shapeless(eye, {"kyr_mobitems:blaze_powder", "kyr_throwing:ender_pearl"});
}

}  // namespace tarnwick::kyr_end
