// plain.cpp: the chest, and the trapped chest, which sends a signal while somebody looks inside.
#include "corvels/corvels.h"
#include "kyr_chests/parts.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_chests {
namespace {

struct Switched {
  Name off, on;
};
constexpr Switched trapped[] = {
    {"kyr_chests:trapped_chest_small", "kyr_chests:trapped_chest_on_small"},
    {"kyr_chests:trapped_chest_left", "kyr_chests:trapped_chest_on_left"},
    {"kyr_chests:trapped_chest_right", "kyr_chests:trapped_chest_on_right"},
};

// Looks for the node in the state it is to leave, so a chest that has switched already matches no
// pair and the answer is false. Switching trapped_chest_left on finds the second pair and puts
// trapped_chest_on_left there.
bool switch_one(Pos pos, bool on) {
  const Name present = node_name(pos);
  for (const Switched& chest : trapped) {
    if (present != (on ? chest.off : chest.on)) continue;
    swap_node(pos, {on ? chest.on : chest.off});
    const Node node = get_node(pos);
    // The entity must learn the new name, or its next step would take it for a leftover and remove
    // it with the lid still up.
    if (group(node, "chest_entity")) reinitialize(find_or_create_entity(pos, node), node.name);
    if (on) corvel::receptor_on(pos, corvel::rules::pplate);
    else corvel::receptor_off(pos, corvel::rules::pplate);
    return true;
  }
  return false;
}

// Halves have the rating 1 or 2, so 3 - half is what the other must have: 2 for 1, and 1 for 2.
// Single chests have 0 and get nothing, as does a half whose neighbor isn't the matching one.
std::optional<Pos> other_half(Pos pos) {
  const Node node = get_node(pos);
  const int half = group(node, "double_chest");
  const auto other = half ? kyr_util::get_double_container_neighbor_pos(pos, node.byte, half == 1) : std::nullopt;
  return other && group(node_name(*other), "double_chest") == 3 - half ? other : std::nullopt;
}

// A double chest switches as one.
void switch_chest(Pos pos, bool on) {
  // When nothing changed here, the other half is left alone as well.
  if (!switch_one(pos, on)) return;
  if (const auto other = other_half(pos)) switch_one(*other, on);
}

}  // namespace

// It goes on sending until the last one of those who look inside has closed it.
void chest_update_after_close(Pos pos) {
  // The map holds one position for a double chest, while `pos` may be either half, so both are
  // compared. Without another half `other` is empty and equals no position. Whoever closes must be
  // out of the map already.
  const auto other = other_half(pos);
  for (const auto& [player, chest] : open_chests())
    if (chest.pos == pos || chest.pos == other) return;
  switch_chest(pos, false);
}

// One `kind` is changed step by step and registered three times, so what isn't set again carries
// over, such as sounds and hardness. Moving a block changes what the later ones get.
void register_plain_chests() {
  constexpr Name chest = "kyr_chests:chest", w = "group:wood";
  const Text usage = S("To access its inventory, rightclick it. When broken, the items will drop out."),
             slots = S("27 inventory slots"), combined = S("Can be combined to a large chest");
  ChestKind kind{
      .desc = S("Chest"),
      .longdesc = S("Chests are containers which provide 27 inventory slots. Chests can be turned into large chests "
                    "with double the capacity by placing two chests next to each other."),
      .usagehelp = usage,
      .tt_help = cat(slots, "\n", combined),
      .tiles = {tiles().chest_normal_small, tiles().chest_normal_double},
      .groups = {{"handy", 1}, {"axey", 1}, {"material_wood", 1}, {"flammable", -1}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .hardness = 2.5,
  };
  register_chest("chest", kind);

  kind.desc = S("Trapped Chest");
  // Given here because the form would otherwise take its title from `desc` and tell players that
  // the chest is trapped.
  kind.title = {S("Chest"), S("Large Chest")};
  kind.longdesc = S(
      "A trapped chest is a container which provides 27 inventory slots. When it is opened, it sends a "
      "redstone signal to its adjacent blocks as long as it stays open. Trapped chests can be turned into "
      "large trapped chests with double the capacity by placing two trapped chests next to each other.");
  kind.tt_help = cat(slots, "\n", combined, "\n", S("Emits a redstone signal when opened"));
  kind.tiles = {tiles().chest_trapped_small, tiles().chest_trapped_double};
  kind.groups.set("corvel", 2);
  const auto sends = [](Name state) {
    return corvel::corvels(
        {.receptor = corvel::Receptor{state, corvel::rules::pplate}, .effector = {}, .conductor = {}});
  };
  kind.corvels = sends(corvel::off);
  // Only chests that are off need this. Whoever opens one that is already on finds it sending.
  kind.on_open = [](Pos pos) { switch_chest(pos, true); };
  register_chest("trapped_chest", kind);

  // The chest while it sends: it is kept out of sight, drops the ordinary trapped chest and keeps
  // the titles set above, so its form looks the same.
  kind.desc = kind.longdesc = kind.usagehelp = kind.tt_help = {};
  kind.hidden = true;
  kind.drop = kind.canonical_basename = "trapped_chest";
  kind.corvels = sends(corvel::on);
  kind.on_open = {};
  register_chest("trapped_chest_on", kind);

  register_shaped(chest, {{w, w, w}, {w, "", w}, {w, w, w}});
  register_fuel(chest, 15);
  register_fuel("kyr_chests:trapped_chest", 15);
  // After a restart nobody has a chest open, yet nodes saved while sending are still on. Going
  // through chest_update_after_close spares those that somebody looks into. The first half of a
  // double chest switches both, and the call for the second then finds nothing to do.
  register_load_action({
      .name = "kyr_chests:reset_trapped_chests",
      .label = "Disable active trapped chests",
      .nodes = {trapped[0].on, trapped[1].on, trapped[2].on},
      .every_time = true,
      .action =
          [](Pos pos) {
            log_action("[kyr_chests] Disabled active trapped chest on load: ", pos);
            chest_update_after_close(pos);
          },
  });
}

}  // namespace tarnwick::kyr_chests
