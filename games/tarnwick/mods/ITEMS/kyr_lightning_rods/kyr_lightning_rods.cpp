// kyr_lightning_rods.cpp: rods draw lightning to themselves, and give a short signal when they are struck.
#include "corvels/queue.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "lightning/lightning.h"

namespace tarnwick::kyr_lightning_rods {
namespace {

// Two nodes make up one rod: the resting one and the one that sends a signal.
constexpr Name rod = "kyr_lightning_rods:rod", powered = "kyr_lightning_rods:rod_powered";
constexpr double reach = 128, signal_seconds = 0.4;

// Called for each strike with the spot it is aimed at, and answers with the rod that draws it.
// With no rod in reach the empty answer leaves the strike as it was.
lightning::Fate attract(Vec pos) {
  const auto found = find_node_near(pos, reach, {"group:attracts_lightning"}, true);
  if (!found) return {};
  // A powered rod keeps its group and so still draws lightning, but its pulse is not started anew.
  // The byte is carried over so that the rod keeps its direction.
  if (const Node node = get_node(*found); node.name == rod) {
    set_node(*found, {powered, node.byte});
    corvel::receptor_on(*found, corvel::rules::alldirs);
    corvel::queue::start_pulse(*found, signal_seconds);
  }
  return {.pos = Vec(*found)};
}

// Runs on the timer of the powered rod. True keeps the timer going while the pulse lasts; after
// that the resting rod comes back, in the same direction, and the wires are told.
bool calm_down(Pos pos) {
  if (corvel::queue::pulse_lasts(pos)) return true;
  set_node(pos, {rod, get_node(pos).byte});
  corvel::receptor_off(pos, corvel::rules::alldirs);
  return false;
}

// Both nodes send to all sides and differ only in the state given here.
corvel::Roles sends(Name state) {
  corvel::Roles roles{};
  roles.receptor = corvel::Receptor{state, corvel::rules::alldirs};
  return roles;
}

void load() {
  const Boxes boxes{
      {-1.0 / 16, -0.5, -1.0 / 16, 1.0 / 16, 0.25, 1.0 / 16}, {-1.0 / 8, 0.25, -1.0 / 8, 1.0 / 8, 0.5, 1.0 / 8}};
  ItemDef def{
      .description = S("Lightning Rod"),
      .groups = {{"pickaxey", 2}, {"attracts_lightning", 1}},
      .sounds = kyr_sounds::node_sound_metal_defaults(),
      .placement_prediction = Text(""),
      .on_place = kyr_util::place_away,
      .draw = Draw::mesh,
      .tiles = {"kyr_lightning_rods_rod.png"},
      .mesh = "kyr_lightning_rods_rod.obj",
      .alpha = Alpha::opaque,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .ground_content = false,
      .selection_box = boxes,
      .collision_box = boxes,
      .fields = {_kyr_hardness(3), _kyr_blast_resistance(6), corvel::corvels(sends("off")),
          _doc_items_longdesc(S("A block that attracts lightning"))},
  };
  register_node(rod, def);
  // The resting rod is already registered, so these changes touch the powered one only. It alone
  // has the timer that ends the signal.
  def.groups.add({"not_in_creative_inventory", 1});
  def.tiles = {"kyr_lightning_rods_rod.png^[colorize:#FFFFFF40"};
  def.on_timer = calm_down;
  def.fields.set(corvel::corvels(sends("on")));
  register_node(powered, def);

  constexpr Name c = "kyr_copper:copper_ingot";
  register_shaped(rod, {{c}, {c}, {c}});
  lightning::on_strike.add(attract);
}

// The weather is asked first: no rod is struck where no storm is.
const Module module{
    "kyr_lightning_rods", {.needs = {"kyr_sounds", "kyr_util", "corvels", "lightning", "kyr_weather"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_lightning_rods
