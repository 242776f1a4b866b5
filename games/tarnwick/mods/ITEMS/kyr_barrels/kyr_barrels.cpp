// kyr_barrels.cpp: storage that shows whether somebody looks into it.
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/containers.h"

namespace tarnwick::kyr_barrels {
namespace {

constexpr Name closed = "kyr_barrels:barrel_closed", opened = "kyr_barrels:barrel_open";

struct State {
  std::map<std::string, Pos> open_barrels{};  // the last one of each player
};
PerGame<State> state;

// Starts with the prefix that the form handler in load looks for, and adds the place: a barrel at
// 1, 2, -3 has the form kyr_barrels:barrel_1_2_-3.
std::string form_name(Pos pos) { return cat("kyr_barrels:barrel_", pos.x, "_", pos.y, "_", pos.z); }
void play(Name sound, Pos pos) { play_sound({sound, 0.5}, {.pos = Vec(pos), .distance = 16}, true); }

void barrel_open(Pos pos, const Node&, Object clicker) {
  const Player player(clicker);
  if (!player) return;
  using namespace kyr_formspec;
  // The place names the node's own inventory to the form. The 9 by 3 slots shown there have to
  // match the 27 that on_construct sets up.
  const std::string place = cat("node:", pos.x, ",", pos.y, ",", pos.z), &name = meta(pos).text("name");
  show_form(player, form_name(pos),
      cat(container_form(name.empty() ? S("Barrel") : Text(name)), slots(place, "main", 0.375, 0.75, 9, 3),
          player_slots(), "listring[", place, ";main]listring[current_player;main]"),
      {.node = pos});
  // Swapping keeps the metadata and the contents of the barrel, which setting a new node would
  // wipe.
  swap_node(pos, {opened});
  state->open_barrels[player.name()] = pos;
  play("kyr_barrels_default_barrel_open", pos);
}

// Runs when the form is closed and when a player leaves. A player without an entry has no barrel
// to close, so a call too many does nothing.
void close_barrel(Player player) {
  const auto found = state->open_barrels.find(player.name());
  if (found == state->open_barrels.end()) return;
  // The barrel may have been dug or replaced while the form was up. Without this check a closed
  // barrel would appear in the place of whatever is there now.
  if (const Pos pos = found->second; node_name(pos) == opened) {
    swap_node(pos, {closed});
    play("kyr_barrels_default_barrel_close", pos);
  }
  state->open_barrels.erase(found);
}

// One definition serves both nodes: it is registered as the closed barrel, then changed and
// registered as the open one. What is set before the first registration holds for both, such as
// the drop, so an open barrel also drops a closed one.
void load() {
  ItemDef def{
      .description = S("Barrel"),
      .groups = {{"handy", 1}, {"axey", 1}, {"container", 2}, {"material_wood", 1}, {"flammable", -1},
          {"deco_block", 1}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .on_place = [](ItemStack& stack, Object placer, const Pointed& pointed) -> Answer {
        return rotate_and_place(stack, placer, pointed, {.endless = is_creative(placer.name())});
      },
      .tiles = {"kyr_barrels_barrel_top.png^[transformR270", "kyr_barrels_barrel_bottom.png",
          "kyr_barrels_barrel_side.png"},
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .drop = closed,
      .on_construct = [](Pos pos) { inventory(pos).set_size("main", 27); },
      .on_rightclick = barrel_open,
      .fields = {_kyr_hardness(2.5), _kyr_blast_resistance(2.5), _tt_help(S("27 inventory slots")),
          _doc_items_longdesc(S("Barrels are containers which provide 27 inventory slots.")),
          _doc_items_usagehelp(S("To access its inventory, rightclick it. When broken, the items will drop out."))},
  };
  // These three change the definition, so they have to run before the first registration; the open
  // barrel then starts from the same guarded definition.
  kyr_util::guard_container(def, "barrel");
  kyr_util::spill_contents(def);
  kyr_util::keep_given_name(def);
  register_node(closed, def);

  def.description = S("Barrel Open");
  def.groups.set("not_in_creative_inventory", 1);
  def.tiles = {"kyr_barrels_barrel_top_open.png", "kyr_barrels_barrel_bottom.png", "kyr_barrels_barrel_side.png"};
  // The open barrel comes about by the swap in barrel_open and not by a player placing it, so the
  // callbacks for placing and constructing are taken out. Its inventory is already there from the
  // closed one.
  def.on_place = {};
  def.on_construct = {};
  def.after_place = {};
  def.fields.add(_doc_items_create_entry(false));
  register_node(opened, def);

  constexpr Name w = "group:wood", s = "group:wood_slab";
  register_shaped(closed, {{w, s, w}, {w, "", w}, {w, s, w}});
  register_fuel(closed, 15);
  // Reacts to the form of any barrel by its prefix; which barrel it was comes from the state, not
  // from the form name.
  on_form.add([](Player player, const std::string& form, const FormFields& fields) {
    if (form.starts_with("kyr_barrels:") && fields.quit()) close_barrel(player);
    return false;
  });
  // Whoever leaves with the form still up may never send the quit, and the barrel would stay open.
  on_leave.add(close_barrel);
}

const Module module{"kyr_barrels", {.needs = {"kyr_formspec", "kyr_sounds", "kyr_util"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_barrels
