// corvels_torch.cpp: redstone torches are lit while what they are fixed to has no power;
// a block of redstone always sends.
#include "corvels/queue.h"
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_torches/kyr_torches.h"

namespace tarnwick::corvel {
namespace {

// In seconds, the time that a burnt out torch stays dark.
constexpr double TORCH_COOLOFF = 120;

// The three states of one form. Lit and unlit turn into each other with the power of the support;
// either can burn out, and the way back from there leads through unlit.
struct Torch {
  Name lit, unlit, burnt;
};
constexpr Torch torches[] = {
    {"corvels_torch:corvel_torch_on", "corvels_torch:corvel_torch_off", "corvels_torch:corvel_torch_overheated"},
    {"corvels_torch:corvel_torch_on_wall", "corvels_torch:corvel_torch_off_wall",
        "corvels_torch:corvel_torch_overheated_wall"},
};

// Offsets of the nodes that get power; the one below is left out because the torch stands on it.
// The mark on the last makes the power upwards strong, so that it passes through a block there.
constexpr std::array<Rule, 5> standing{{{-1, 0, 0}, {1, 0, 0}, {0, 0, -1}, {0, 0, 1}, {0, 1, 0, true}}};
// As for a torch whose support is at -x, the side that is missing here; the other walls are turns
// of this.
constexpr std::array<Rule, 5> at_wall{{{1, 0, 0}, {0, -1, 0}, {0, 0, -1}, {0, 0, 1}, {0, 1, 0, true}}};

// All sides but the one that it is fixed to.
Rules torch_get_output_rules(const Node& node) {
  switch (node.byte) {
    // The support is at +x, opposite to the one at_wall is made for, hence two quarter turns.
    case 2: return rotate_rules_right(rotate_rules_right(at_wall));
    case 3: return at_wall;
    case 4: return rotate_rules_left(at_wall);
    case 5: return rotate_rules_right(at_wall);
    default: return standing;
  }
}
Rules torch_get_input_rules(const Node& node) {
  // The support is the one place that the torch listens to, and just the one that its output
  // leaves out, so it can't feed its own input directly.
  const Pos support = node_at(wall_direction(node.byte));
  return {{support.x, support.y, support.z}};
}

void torch_overheated(Pos pos) {
  play_sound({"fire_extinguish_flame"}, {.pos = Vec(pos), .gain = 0.02, .distance = 6}, true);
  const Vec top = Vec(pos) + Vec{0, 0.2, 0};
  add_particle({
      .pos = top,
      .velocity = Vec{0, 0.6, 0},
      .life = 1.2,
      .size = 1.5,
      .texture = "kyr_particles_smoke.png",
  });
  // The callers have already put in the burnt form, whose timer runs cool_off; that asks for this
  // pulse to learn whether the time is over.
  queue::start_pulse(pos, TORCH_COOLOFF);
}

// The support got power, or the torch goes.
void torch_action_on(Pos pos, const Node& node) {
  // A node that isn't a lit torch matches no row, and nothing happens.
  for (const Torch& torch : torches) {
    if (node.name != torch.lit) continue;
    // Ask once for each switch: the answer tells whether the torch has switched too often and
    // burns out.
    const bool burns_out = do_overheat(pos);
    swap_node(pos, {burns_out ? torch.burnt : torch.unlit});
    // The node passed in is still the lit one, and its byte gives the sides that lose power. This
    // is needed whether the torch goes out or burns out, as it was sending until now.
    receptor_off(pos, receptor_get_rules(node));
    if (burns_out) torch_overheated(pos);
  }
}

// The mirror of torch_action_on: the support has lost its power.
void torch_action_off(Pos pos, const Node& node) {
  for (const Torch& torch : torches) {
    if (node.name != torch.unlit) continue;
    const bool burns_out = do_overheat(pos);
    swap_node(pos, {burns_out ? torch.burnt : torch.lit});
    // A torch that burns out here was unlit before, so it had no power to withdraw and mustn't
    // send any.
    if (burns_out) torch_overheated(pos);
    else receptor_on(pos, receptor_get_rules(node));
  }
}

// While it was burnt out it heard nothing of its support.
bool cool_off(Pos pos, const Torch& torch) {
  // True keeps the timer going until the pulse is over.
  if (queue::pulse_lasts(pos)) return true;
  // This has to come first, since torch_action_off acts on unlit torches only. The node is read
  // again below for the same reason.
  swap_node(pos, {torch.unlit});
  // If the support has power, the torch stays unlit and from now on hears of changes again. If
  // not, it lights up at once, which counts as a switch like others.
  if (!is_powered(pos)) torch_action_off(pos, get_node(pos));
  return false;
}

void register_torches() {
  // This one description is changed step by step and registered three times, so whatever isn't set
  // again carries over to the next state.
  kyr_torches::Torch torch{
      .name = "corvel_torch_off",
      .description = S("Redstone Torch (off)"),
      .doc_items_create_entry = false,
      .icon = "corvels_torch_off.png",
      .tiles = {"corvels_torch_off.png"},
      .light = 0,
      .groups = {{"dig_immediate", 3}, {"dig_by_water", 1}, {"redstone_torch", 2}, {"corvel_ignore_opaque_dig", 1},
          {"not_in_creative_inventory", 1}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .drop = "corvels_torch:corvel_torch_on",
  };
  kyr_torches::register_torch(torch);
  // Apart from name and description it is like the unlit torch, with its look, its missing light
  // and its drop.
  torch.name = "corvel_torch_overheated";
  torch.description = S("Redstone Torch (overheated)");
  kyr_torches::register_torch(torch);

  torch.name = "corvel_torch_on";
  torch.description = S("Redstone Torch");
  torch.doc_items_longdesc = S(
      "A redstone torch is a redstone component that inverts a signal. It powers the blocks "
      "around it, except for the one that it is fixed to. It is lit as long as that block has "
      "no power, and goes off when it gets some. Unlit, it powers nothing.");
  torch.doc_items_usagehelp =
      S("Redstone torches can be placed at the side and on the top of full solid opaque blocks.");
  // Takes back the false from above, so that the lit torch gets a help entry.
  torch.doc_items_create_entry = {};
  torch.icon = "corvels_torch_on.png";
  torch.tiles = {"corvels_torch_on.png"};
  torch.light = 7;
  torch.groups.set("redstone_torch", 1);
  torch.groups.set("not_in_creative_inventory", 0);
  kyr_torches::register_torch(torch);

  // The signals are added after registration, for the standing and the wall form alike. Lit ones
  // react only to power that comes, unlit ones only to power that goes; burnt ones get neither
  // receptor nor effector and just have their timer.
  for (const Torch& form : torches) {
    const Effector goes_off{.action_on = torch_action_on, .rules = torch_get_input_rules};
    const Effector lights_up{.action_off = torch_action_off, .rules = torch_get_input_rules};
    ItemDef& lit = edit_item(form.lit);
    lit.fields.add(corvels({.receptor = Receptor{on, torch_get_output_rules}, .effector = goes_off}));
    lit.fields.add(_tt_help(S("Provides redstone power when it's not powered itself")));
    // Removing a lit torch is handled as if its support got power, so that its neighbours lose
    // what it gave them.
    lit.on_destruct = [](Pos pos) { torch_action_on(pos, get_node(pos)); };
    edit_item(form.unlit)
        .fields.add(corvels({.receptor = Receptor{off, torch_get_output_rules}, .effector = lights_up}));
    edit_item(form.burnt).on_timer = [&form](Pos pos) { return cool_off(pos, form); };
    for (const Name other : {form.unlit, form.burnt}) doc::add_entry_alias("nodes", torches[0].lit, "nodes", other);
  }
  register_shaped("corvels_torch:corvel_torch_on", {{"corvels:redstone"}, {"kyr_core:stick"}});
}

void register_redstone_block() {
  // The dust is the wire without arms, the same item that corvels:redstone stands for.
  constexpr Name block = "corvels_torch:redstoneblock", dust = "corvels:wire_00000000_off";
  engine::register_node(block,
      ItemDef{
          .description = S("Block of Redstone"),
          .groups = {{"pickaxey", 1}},
          .stack_max = 64,
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .tiles = {"corvels_torch_redstoneblock.png"},
          .ground_content = false,
          .fields = {_kyr_hardness(5), _kyr_blast_resistance(6), corvels({.receptor = Receptor{on, rules::alldirs}}),
              _tt_help(S("Provides redstone power")),
              _doc_items_longdesc(
                  S("A block of redstone permanently supplies redstone power to its surrounding blocks."))},
      });
  register_shaped(block, {{dust, dust, dust}, {dust, dust, dust}, {dust, dust, dust}});
  // Back into the nine that it was made of, so nothing is lost by storing redstone as blocks.
  register_shaped(cat(dust, " 9"), {{block}});
}

void load() {
  register_torches();
  register_redstone_block();
}

const Module module{"corvels_torch", {.needs = {"corvels", "kyr_sounds", "kyr_torches", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::corvel
