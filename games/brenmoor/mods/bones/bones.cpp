/*
 * Turns a player's death into a node that holds what they carried, and hands it back later. die
 * chooses between keeping, scattering and placing; fill then moves the stacks into the node and
 * writes its metadata. That metadata drives the rest: owner decides who may touch the contents,
 * time counts up on the node timer until grow_old clears the owner, and infotext marks bones that
 * came from a death. The lists to empty sit in per-game state, which other modules can extend.
 */
#include "bones/bones.h"
#include "default/default.h"
#include "engine/defs/losses.h"

namespace brenmoor::bones {
namespace {

constexpr Name bones = "bones:bones";
constexpr int columns = 8, rows = 4;
constexpr double seconds_between = 10;

struct State {
  std::vector<Name> lists{"main", "craft"};
  double share_time = settings().number("share_bones_time", 1200);  // 0 = never
  // Computed from share_time, so it must stay declared after it: members are initialised in order
  // of declaration. The default is 1200 / 4 = 300.
  double share_time_early = settings().number("share_bones_time_early", share_time / 4);
};
PerGame<State> state;

// An empty owner passes for anybody, so grow_old shares old bones by clearing that one field.
bool is_owner(Pos pos, const std::string& name) {
  const std::string& owner = meta(pos).text("owner");
  return owner.empty() || owner == name || has_privilege(name, "protection_bypass");
}

void scatter(Pos pos, const ItemStack& stack) {
  if (Object item = add_item(pos, stack)) item.set_velocity({random_int(-10, 10) / 9.0, 5, random_int(-10, 10) / 9.0});
}

// Emptied: whoever did it gets the bones themselves.
void take_bones(Pos pos, Player taker) {
  give_or_drop(taker, pos, bones);
  remove_node(pos);
}

std::string form() {
  return cat(
      "size[8,9]list[context;main;0,0.3;8,4;]"
      "list[current_player;main;0,4.85;8,1;]list[current_player;main;0,6.08;8,3;8]"
      "listring[context;main]listring[current_player;main]",
      default_::get_hotbar_bg(0, 4.85));
}

// Death

bool may_replace(Pos pos, Player dead) {
  // The order of the checks matters: air passes even in a protected place, while liquids and
  // plants there don't. A node without a definition is left alone.
  const auto node = find_node(pos);
  const ItemDef* def = node ? find_item(node->name) : nullptr;
  if (!def) return false;
  if (node->name == "air") return true;
  if (is_protected(pos, dead.name())) return false;
  if (def->liquid != Liquid::none) return true;
  if (def->can_dig && !def->can_dig(pos, dead)) return false;
  return def->buildable_to;
}

template <class F> void empty_inventory(Player player, F take) {
  Inventory& own = player.inventory();
  // Names and stacks are copied before the list is cleared, so take works on stacks that have
  // already left the player.
  for (const Name list : std::vector(state->lists)) {
    const std::vector<ItemStack> stacks = own.list(list);
    own.set_list(list, {});
    for (const ItemStack& stack : stacks)
      if (!stack.empty()) take(stack);
  }
}

void fill(Pos pos, Player player) {
  Inventory& kept = inventory(pos);
  kept.set_size("main", columns * rows);
  empty_inventory(player, [&](const ItemStack& stack) {
    // There are 8 * 4 = 32 slots for main and craft together, so a full inventory can overflow.
    // What finds no room falls beside the bones.
    if (kept.has_room("main", stack)) kept.add("main", stack);
    else scatter(pos, stack);
  });

  const std::string& name = player.name();
  Metadata& about = meta(pos);
  about.set("formspec", form());
  about.set("owner", name);
  if (state->share_time == 0) return about.set("infotext", S("@1's bones", name));
  about.set("infotext", S("@1's fresh bones", name));
  const bool early = state->share_time_early != 0 && is_protected(pos, name);
  // Bones in a place protected against the dead start with part of the time spent: 1200 - 300 =
  // 900, so they turn old after 300 more.
  about.set("time", static_cast<long long>(early ? state->share_time - state->share_time_early : 0));
  start_timer(pos, seconds_between);
}

void die(Player player) {
  const std::string& name = player.name();
  const Pos died = node_at(player.pos());
  const auto tell_end = [&](const char* end, const std::string& message) {
    log_action(name, " dies at ", died, ". ", end);
    if (settings().flag("bones_position_message", false)) tell(name, message);
  };
  std::string mode = settings().text("bones_mode", "bones");
  const auto is_empty = [&](Name list) { return player.inventory().empty(list); };
  if (mode == "keep" || is_creative(name) || std::ranges::all_of(state->lists, is_empty))
    return tell_end("No bones placed", S("@1 died at @2.", name, died));

  Pos pos = died;
  if (mode != "drop" && !may_replace(pos, player)) {
    if (const auto air = find_node_near(pos, 1, {"air"})) pos = *air;
    else mode = "drop";
  }
  // The inventory is emptied only once it is known whether the node stands. If set_node fails, the
  // stacks are scattered instead of being lost.
  if (mode == "drop" || !set_node(pos, {bones, direction_facing(player.look_dir())})) {
    empty_inventory(player, [&](const ItemStack& stack) { scatter(pos, stack); });
    scatter(pos, bones);
    return tell_end("Inventory dropped", S("@1 died at @2, and dropped their inventory.", name, died));
  }
  tell_end("Bones placed", S("@1 died at @2, and bones were placed.", name, died));
  fill(pos, player);
}

// Afterwards

bool grow_old(Pos pos, double elapsed) {
  Metadata& about = meta(pos);
  // Each run adds about 10. With 1200 to reach, the run that brings time to 1200 fails the
  // comparison and turns the bones old. Returning true keeps the timer going, false ends it.
  const double time = static_cast<double>(about.whole("time")) + elapsed;
  if (time < state->share_time) {
    about.set("time", static_cast<long long>(time));
    return true;
  }
  about.set("infotext", S("@1's old bones", about.text("owner")));
  about.set("owner", "");
  return false;
}

void punch(Pos pos, const Node&, Object puncher) {
  if (!is_owner(pos, puncher.name())) return;
  Inventory& kept = inventory(pos);
  const Player player(puncher);
  if (!player) {
    for (const ItemStack& stack : std::vector(kept.list("main")))
      if (!stack.empty()) scatter(pos, stack);
    remove_node(pos);
    return;
  }
  // fill sets the infotext, so bones without one were not left by a death, and a punch doesn't
  // collect them.
  if (meta(pos).text("infotext").empty()) return;
  Inventory& own = player.inventory();
  for (int slot = 1; slot <= kept.size("main"); ++slot) {
    const ItemStack stack = kept.get("main", slot);
    if (stack.empty()) continue;
    // The first stack without room ends the punch. Stacks moved so far stay moved, and the node
    // keeps the rest for another try.
    if (!own.has_room("main", stack)) return;
    own.add("main", stack);
    kept.set("main", slot, {});
  }
  take_bones(pos, player);
}

void load() {
  // Digging needs an empty node, so the contents can't vanish with it. Nothing can be put in;
  // moving and taking are open to whom is_owner accepts.
  ItemDef def{
      .description = S("Bones"),
      .groups = {{"dig_immediate", 2}},
      .sounds = default_::node_sound_gravel_defaults(),
      .tiles = {"bones_top.png^[transform2", "bones_bottom.png", "bones_side.png", "bones_side.png", "bones_rear.png",
          "bones_front.png"},
      .byte_kind = ByteKind::facing,
      .can_dig = [](Pos pos, Object digger) { return is_owner(pos, digger.name()) && inventory(pos).empty("main"); },
      .on_punch = punch,
      .on_timer = grow_old,
      .allow_move = [](Pos pos, Name, int, Name, int, int count,
                        Player player) { return is_owner(pos, player.name()) ? count : 0; },
      .allow_put = [](Pos, Name, int, const ItemStack&, Player) { return 0; },
      .allow_take = [](Pos pos, Name, int, const ItemStack& stack,
                        Player player) { return is_owner(pos, player.name()) ? stack.count : 0; },
      .on_take =
          [](Pos pos, Name, int, const ItemStack&, Player player) {
            if (inventory(pos).empty("main")) take_bones(pos, player);
          },
      .fields = {on_blast({}), engine::holds_loss(true)},
  };
  default_::set_inventory_action_loggers(def, "bones");
  register_node(bones, def);
  on_die.add(die);
}

const Module module{"bones", {.needs = {"creative", "default", "beds"}}, load};

}  // namespace

std::vector<Name>& player_inventory_lists() { return state->lists; }

}  // namespace brenmoor::bones
