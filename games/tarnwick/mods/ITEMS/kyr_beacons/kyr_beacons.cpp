// kyr_beacons.cpp: a beacon on its pyramid gives the effect that somebody paid for, as long as it sees the sky. Its
// beam passes glass and takes on its colour.
#include <algorithm>
#include "kyr_beacons/kyr_beacons.h"
#include "corvels_mvps/corvels_mvps.h"
#include "engine/server/wants.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/containers.h"
#include "kyr_wip/kyr_wip.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_beacons {
namespace {

constexpr Name beacon = "kyr_beacons:beacon", beam = "kyr_beacons:beacon_beam";
// The form draws exactly these as icons. Items added by register_beaconfuel are accepted as
// payment but don't appear there.
constexpr Name built_in_fuel[] = {
    "kyr_core:diamond", "kyr_core:emerald", "kyr_core:iron_ingot", "kyr_core:gold_ingot", "kyr_nether:netherite_ingot"};
constexpr Name built_in_blocks[] = {"kyr_core:diamondblock", "kyr_core:ironblock", "kyr_core:goldblock",
    "kyr_core:emeraldblock", "kyr_nether:netheriteblock"};
// The index is the byte of the beam node and so its place in the palette: red is 8, blue is 4, and
// 0 is the beam without a colour. A new order would recolour the beams that already stand.
constexpr const char* colors[] = {"", "cyan", "white", "brown", "blue", "light_blue", "pink", "purple", "red", "silver",
    "gray", "lime", "green", "orange", "yellow", "black", "magenta"};
constexpr int highest_level = 4;

struct Power {
  Name effect;
  int needed_level;
};
// The form takes these in pairs, one pair for each row, so the order is also the layout:
// regeneration, at index 6, is in row 3, column 0. The names serve as button names, in the image
// names and as the effects that are given.
constexpr Power powers[] = {{"swiftness", 1}, {"haste", 1}, {"leaping", 2}, {"resistance", 2}, {"strength", 3},
    {"absorption", 3}, {"regeneration", 4}, {"slow_falling", 4}};

struct State {
  std::vector<Name> blocks{std::begin(built_in_blocks), std::end(built_in_blocks)};
  std::vector<Name> fuel{std::begin(built_in_fuel), std::end(built_in_fuel)};
};
PerGame<State> state;

bool holds(const std::vector<Name>& names, Name name) { return std::ranges::find(names, name) != names.end(); }
bool is_glass(const Node& node) { return group(node, "glass") || group(node, "material_glass"); }

// The colour that the beam has behind this node.
int get_beacon_beam(Name glass) {
  // Cuts off the part up to the colon: kyr_core:glass_red becomes glass_red and gives 8. A name
  // without a colon stays whole, because npos + 1 is 0. Glass that matches no colour gives 0.
  const std::string name = glass.str().substr(glass.str().find(':') + 1);
  for (int i = 1; i < static_cast<int>(std::size(colors)); ++i)
    if (name == cat("glass_", colors[i]) || name == cat("pane_", colors[i]) || name == cat("pane_", colors[i], "_flat"))
      return i;
  return 0;
}

// Complete layers of the pyramid, from above.
int beacon_blockcheck(Pos pos) {
  // Layer n lies n nodes below the beacon and is 2n + 1 nodes wide, so 3×3 for the first and 9×9
  // for the fourth. The first wrong node ends the count: a hole in layer 3 gives 2, however good
  // layer 4 is.
  for (int layer = 1; layer <= highest_level; ++layer)
    for (int x = -layer; x <= layer; ++x)
      for (int z = -layer; z <= layer; ++z)
        if (!holds(state->blocks, node_name(pos + Pos{x, -layer, z}))) return layer - 1;
  return highest_level;
}

void remove_beacon_beam(Pos pos) {
  // Starts at 0 because update_beam passes the position of a beam node; for a beacon that step
  // does nothing, as its name differs. It doesn't stop at glass or gaps, so pieces of the beam
  // beyond them go too.
  for (int y = 0; y <= 301; ++y)
    if (load_node(pos.above(y)).name == beam) remove_node(pos.above(y));
}

// Whether something hides the sky: then the beam is gone too.
bool clear_obstructed_beam(Pos pos) {
  // The beam itself must count as open, or it would block its own view. So does ignore, which
  // stands for nodes that aren't loaded: what can't be seen doesn't switch the beacon off.
  constexpr Name open[] = {"air", "kyr_core:bedrock", "kyr_core:void", "ignore", beam};
  for (int y = 1; y <= 100; ++y) {
    const Node node = get_node(pos.above(y));
    if (std::ranges::find(open, node.name) != std::end(open) || is_glass(node)) continue;
    remove_beacon_beam(pos);
    return true;
  }
  return false;
}

// Removes the old beam first, since only air is filled and old beam nodes would keep their colour.
// With red glass at 3 and blue at 6 the beam is 0 up to 2, 8 at 4 and 5, and 4 from 7 on. It
// doesn't stop at a roof; pay checks for one afterwards.
void build_beam(Pos pos) {
  remove_beacon_beam(pos);
  int color = 0;
  for (int y = 1; y <= 201; ++y) {
    const Node node = load_node(pos.above(y));
    if (is_glass(node)) color = get_beacon_beam(node.name);
    else if (node.name == "air") set_node(pos.above(y), {beam, color});
  }
}

void apply_effects(Pos pos) {
  // Longer than the 3 seconds between two runs, so the effect doesn't flicker while a player stays
  // near, and fades by itself after they go or the beacon stops.
  constexpr double seconds = 16;
  Metadata& chosen = meta(pos);
  if (chosen.text("effect") == "strenght") chosen.set("effect", "strength");  // as it was once written
  const std::string effect = chosen.text("effect");
  const int effect_level = static_cast<int>(chosen.whole("effect_level")), level = beacon_blockcheck(pos);
  // Nothing has been paid for yet, or the second level was bought on a full pyramid that is no
  // longer complete. The choice stays in the metadata, so a repaired pyramid works again without a
  // new payment.
  if (effect.empty() || (effect_level == 2 && level < highest_level)) return;
  // One layer reaches (1 + 1) * 10 = 20 nodes, a full pyramid 50. The look at the sky comes
  // second, so it is spared when nobody is in range; it also removes a beam that is hidden.
  for (const Player player : players())
    if (distance(player.pos(), pos) <= (level + 1) * 10 && !clear_obstructed_beam(pos))
      kyr_potions::give_effect_by_level(effect, player, effect_level, seconds);
}

// Checks everything before it takes anything: a button for a power, protection, the pyramid, the
// payment and the level needed. Each refusal returns with the input slot untouched.
void pay(Pos pos, const FormFields& fields, Player player) {
  // The form also reports when it is merely closed, and then no power is among the fields.
  if (std::ranges::none_of(powers, [&](const Power& power) { return fields.has(power.effect.text()); })) return;
  if (kyr_util::check_position_protection(pos, player)) return;
  const auto refuse = [&](Text why) { tell(player.name(), why.str()); };
  const int level = beacon_blockcheck(pos);
  if (level == 0) return refuse(S("The beacon needs a pyramid of precious blocks below it."));
  // This is a copy of the stack. Taking from it changes nothing in the slot until it is written
  // back below.
  ItemStack payment = inventory(pos).get("input", 1);
  if (payment.empty() || !holds(state->fuel, payment.name))
    return refuse(S("The beacon wants one of the ingots or gems that it shows."));
  const auto chosen = std::ranges::find_if(powers, [&](const Power& power) {
    return fields.has(power.effect.text()) && level >= power.needed_level;
  });
  if (chosen == std::end(powers)) return refuse(S("This power needs a higher pyramid."));

  // Only the full pyramid gives the second level. Haste bought on one layer is level 1, so
  // choosing it again on four layers counts as a new power and costs an item.
  const int effect_level = level == highest_level ? 2 : 1;
  if (meta(pos).text("effect") == chosen->effect.text() && meta(pos).whole("effect_level") == effect_level) {
    tell(player.name(), S("The beacon has this power already. It takes nothing for it.").str());
  } else {
    meta(pos).set("effect", chosen->effect.text());
    meta(pos).set("effect_level", effect_level);
    if (level == highest_level) kyr_achievements::unlock(player.name(), "kyr:maxed_beacon");
    kyr_achievements::unlock(player.name(), "kyr:beacon");
    payment.take();
    inventory(pos).set("input", 1, payment);
  }
  // The order matters: the beam is built right through a roof, and the last check then takes it
  // away and tells the player. If apply_effects has removed it already, the check still finds the
  // roof and the message still comes.
  build_beam(pos);
  apply_effects(pos);
  if (clear_obstructed_beam(pos)) tell(player.name(), S("The beacon works as soon as it sees the sky.").str());
}

// The beam grows by one node at a time, hops over glass, and ends above a gap.
void update_beam(Pos pos, const Node& node) {
  // A beam node above air has lost its footing, for instance after glass was taken out. It goes
  // with everything above it, and the beam grows anew from below. Directly above the beacon no
  // beam node is left to grow from, so that gap is filled here.
  if (node_name(pos.below()) == "air") {
    if (node_name(pos.below(2)) == beacon) set_node(pos.below(), {beam, 0});
    return remove_beacon_beam(pos);
  }
  const Node above = get_node(pos.above());
  // A beam node of the same colour is left as it is, so a finished beam causes no more changes
  // along its plain stretches. A different colour climbs up by one node for each run.
  if (above.name == "air" || (above.name == beam && above.byte != node.byte)) {
    set_node(pos.above(), {beam, node.byte});
  } else if (is_glass(above)) {
    const Name behind = node_name(pos.above(2));
    // The node behind the glass takes the colour of the glass, not that of the beam below it, as
    // in build_beam.
    if (behind == "air" || behind == beam) set_node(pos.above(2), {beam, get_beacon_beam(above.name)});
  }
}

std::string form() {
  using namespace kyr_formspec;
  std::string text = cat("size[11,14]", label(4.5, 0, S("Beacon:")), label(0.5, 0.5, S("Primary Power:")));
  for (int row = 0; row < 4; ++row) {
    const double y = 1 + row * 1.5;
    text += cat("image[1,", y, ";1,1;custom_beacom_symbol_", 4 - row, ".png]");
    for (int column = 0; column < 2; ++column) {
      // The effect name is also the name of the button, which is how pay learns from the fields
      // what was pressed.
      const Name effect = powers[row * 2 + column].effect;
      text +=
          cat("image_button[", 5.2 + column * 1.5, ",", y, ";1,1;kyr_potions_effect_", effect, ".png;", effect, ";]");
    }
  }
  double x = 1;
  // Uses x for this icon and moves it on by one, so the five icons lie at 1 to 5.
  for (const Name item : built_in_fuel) text += cat("item_image[", std::exchange(x, x + 1), ",7.5;1,1;", item, "]");
  // The player's slots are split: the upper list starts at index 9 and shows 27 of them, the lower
  // one shows the first nine.
  return text +
         cat(get_itemslot_bg(7, 7.5, 1, 1), "list[context;input;7,7.5;1,1]", label(1, 9, S("Inventory:")),
             get_itemslot_bg(1, 9.5, 9, 3), "list[current_player;main;1,9.5;9,3;9]", get_itemslot_bg(1, 12.75, 9, 1),
             "list[current_player;main;1,12.75;9,1]listring[current_player;main]listring[context;input]");
}

void register_nodes() {
  register_node(beacon,
      ItemDef{
          .description = S("Beacon"),
          .groups = {{"handy", 1}},
          .sounds = kyr_sounds::node_sound_glass_defaults(),
          .draw = Draw::mesh,
          .tiles = {"beacon_UV.png"},
          .mesh = "kyr_beacon.b3d",
          .light_source = 14,
          .on_construct =
              [](Pos pos) {
                inventory(pos).set_size("input", 1);
                // The form is kept with the node, so the engine can show it on a right-click
                // without a callback here.
                meta(pos).set("formspec", form());
              },
          .on_destruct =
              [](Pos pos) {
                // Runs while the inventory still exists, so an ingot or gem that wasn't used yet
                // drops instead of being lost.
                kyr_util::scatter(pos, copy_meta(pos), {"input"});
                remove_beacon_beam(pos);
              },
          .on_fields = pay,
          .fields = {_kyr_hardness(3),
              _doc_items_longdesc(S(
                  "A beacon gives a power to all players around it. It needs a pyramid of iron, gold, "
                  "emerald, diamond or netherite blocks below it, 3×3 blocks for one layer, and open "
                  "sky above.")),
              _doc_items_usagehelp(S(
                  "Right-click it, lay in an ingot or a gem, and choose a power. Further layers of 5×5, "
                  "7×7 and 9×9 blocks make it reach farther and offer more.")),
              wants([](Pos, Name, const ItemStack& stack) { return holds(state->fuel, stack.name); })},
      });
  // The byte is an index into the palette, the same number that get_beacon_beam returns. The beam
  // can't be walked against, pointed at or picked up, and other nodes may be built into it.
  register_node(beam,
      ItemDef{
          .groups = {{"not_in_creative_inventory", 1}},
          .palette = "beacon_beam_palette.png",
          .draw = Draw::boxes,
          .tiles = {"blank.png^[noalpha^[colorize:#b8bab9"},
          .byte_kind = ByteKind::color,
          .light_passes = true,
          .light_source = 14,
          .walkable = false,
          .pointable = false,
          .buildable_to = true,
          .node_box = {{-0.125, -0.5, -0.125, 0.125, 0.5, 0.125}},
          .drop = nothing,
          .fields = {_kyr_blast_resistance(1200), _doc_items_create_entry(false)},
      });
}

void load() {
  register_nodes();
  for (const Name node : {beam, beacon}) corvel::register_mvps_stopper(node);
  kyr_wip::register_wip_item(beacon);
  register_periodic({.label = "update beacon beam", .nodes = {beam}, .interval = 1, .action = update_beam});
  register_periodic({
      .label = "apply beacon effects to players",
      .nodes = {beacon},
      .interval = 3,
      .action = apply_effects,
  });
  // Each beacon stores the form from the time it was placed. This replaces it in beacons that
  // already stand, which would otherwise keep the old one.
  register_load_action({
      .name = "kyr_beacons:update_beacon_formspecs_0_87_1",
      .label = "Update beacon formspecs (0.87.1)",
      .nodes = {beacon},
      .action = [](Pos pos) { meta(pos).set("formspec", form()); },
  });
  constexpr Name g = "kyr_core:glass", o = "kyr_core:obsidian";
  register_shaped(beacon, {{g, g, g}, {g, "kyr_mobitems:nether_star", g}, {o, o, o}});
}

const Module module{"kyr_beacons",
    {
        .needs = {"kyr_formspec", "kyr_potions", "kyr_sounds", "kyr_util", "kyr_wip", "corvels_mvps"},
    },
    load};

}  // namespace

// Goes into the same list as the built-in blocks, so it counts in the pyramids of all beacons.
// Adding a name twice does no harm, since the list is only searched.
void register_beaconblock(Name node) { state->blocks.push_back(node); }
void register_beaconfuel(Name item) { state->fuel.push_back(item); }
// This is the list itself, not a copy. Registering another block may move its contents, so don't
// register while walking through it.
const std::vector<Name>& blocks() { return state->blocks; }
const std::vector<Name>& fuel() { return state->fuel; }

}  // namespace tarnwick::kyr_beacons
