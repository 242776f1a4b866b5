/*
 * Feeds bone meal to nodes, whether a player places it or a dispenser pushes it out. Both ways end
 * in use_bone_meal, which tries two positions and asks apply about each. The first position that
 * takes the meal gets the particles and ends the search.
 */
#include "kyr_bone_meal/kyr_bone_meal.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_bone_meal {
namespace {

struct State {
  std::vector<Apply> callbacks;
};
PerGame<State> state;

// The node's own field comes first, and a node that has it never reaches the callbacks. The field
// is told of its own position and the one above, whichever face was pointed at, while callbacks
// get the original pointed thing and no stack.
bool apply(Pos pos, ItemStack& stack, Object user, const Pointed& pointed) {
  if (const auto* grow = def_at(pos).fields[_on_bone_meal]) {
    (*grow)(stack, user, pointed_node(pos, pos.above()));  // one that doesn't grow this time has still had its meal
    return true;
  }
  // Callbacks run in the order they were added, and the first true ends the round. With none added
  // the answer is false.
  return std::ranges::any_of(state->callbacks, [&](const auto& f) { return f(pointed, user); });
}

void load() {
  register_craftitem("kyr_bone_meal:bone_meal",
      ItemDef{
          .description = S("Bone Meal"),
          .groups = {{"craftitem", 1}},
          .inventory_image = "kyr_bone_meal.png",
          .on_place = [](ItemStack& stack, Object user, const Pointed& pointed) -> Answer {
            // A node with its own rightclick goes first, and its answer ends the use before any
            // meal is spent.
            if (const Answer clicked = kyr_util::call_on_rightclick(stack, user, pointed)) return clicked;
            return use_bone_meal(stack, user, pointed);
          },
          .fields =
              {
                  _tt_help(S("Speeds up plant growth")),
                  _doc_items_longdesc(S("Bone meal is a white dye and also useful as a fertilizer to speed up the "
                                        "growth of many plants.")),
                  _doc_items_usagehelp(S(
                      "Rightclick a sheep to turn its wool white. Rightclick a plant to speed up its growth. Note "
                      "that not all plants can be fertilized like this. When you rightclick a grass block, tall "
                      "grass and flowers will grow all over the place.")),
                  _dispense_into_walkable(true),
                  _on_dispense([](ItemStack& stack, Pos dispenser, Pos front, const Node& node) -> Answer {
                    // With air in front, the ground below it is tried first and then the air
                    // itself: for a front at y 5 that is y 4, then y 5. Otherwise the node in
                    // front is tried first.
                    const bool free = node.name == "air";
                    return use_bone_meal(
                        stack, {}, free ? pointed_node(front.below(), front) : pointed_node(front, dispenser));
                  }),
              },
      });
  register_shaped("kyr_bone_meal:bone_meal 3", {{"kyr_mobitems:bone"}});
}

const Module module{"kyr_bone_meal", {.needs = {"kyr_util"}}, load};

}  // namespace

ItemStack use_bone_meal(ItemStack& stack, Object user, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  for (const Pos pos : {pointed.under, pointed.above}) {
    // A refusal ends the whole use instead of moving on to the second position, so nothing is fed
    // or taken.
    if (kyr_util::check_area_protection(pos, pointed.above, user)) break;
    if (!apply(pos, stack, user, pointed)) continue;
    add_bone_meal_particle(pos);
    if (!user || !is_creative(user.name())) stack.take();
    break;
  }
  return stack;
}

// Positions in own are used as they stand, not as offsets from pos. Left out, they span the node:
// for y 20 that is 19.5 to 20.5.
void add_bone_meal_particle(Pos pos, const Sparkle& own) {
  const Vec middle = pos, half{0.5, 0.5, 0.5}, still{0, 0, 0};
  add_spawner({
      .pos = {own.minpos.value_or(middle - half), own.maxpos.value_or(middle + half)},
      .velocity = {own.minvel.value_or({-0.01, 0.01, -0.01}), own.maxvel.value_or({0.01, 0.01, 0.01})},
      .acceleration = {own.minacc.value_or(still), own.maxacc.value_or(still)},
      .life = {own.minexptime.value_or(1), own.maxexptime.value_or(4)},
      .size = {own.minsize.value_or(0.7), own.maxsize.value_or(2.4)},
      .amount = own.amount.value_or(10),
      .seconds = own.time.value_or(0.1),
      .texture = "kyr_particles_bonemeal.png^[colorize:#00EE00:125",
      .glow = own.glow.value_or(1),
  });
}

// This is the live list, so what is added through it is called too, but without the warnings
// below.
std::vector<Apply>& bone_meal_callbacks() { return state->callbacks; }

void register_on_bone_meal_apply(Apply f, std::source_location caller) {
  log_warning("register_on_bone_meal_apply(func) is deprecated. Read kyr_bone_meal/API.md!");
  log_warning(caller.file_name(), ":", caller.line());
  state->callbacks.push_back(f);
}

}  // namespace tarnwick::kyr_bone_meal
