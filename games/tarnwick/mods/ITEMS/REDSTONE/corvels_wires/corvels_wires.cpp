// corvels_wires.cpp: redstone is laid as wire, whose arms reach to all that it may pass power to.
#include "corvels_mvps/corvels_mvps.h"
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::corvel {
namespace {

// Marks the nodes registered here, so that a wire is known by its definition and not by its name.
constexpr Field<bool> corvel_wire{"corvel_wire"};
constexpr Name dot = "corvels:wire_00000000_off";

// The six direct neighbours carry the extra mark; the other eight are one step aside and one up or
// down, which lets wires climb.
constexpr std::array<Rule, 14> wire_rules{{{-1, 0, 0, true}, {1, 0, 0, true}, {0, -1, 0, true}, {0, 1, 0, true},
    {0, 0, -1, true}, {0, 0, 1, true}, {1, 1, 0}, {1, -1, 0}, {-1, 1, 0}, {-1, -1, 0}, {0, 1, 1}, {0, -1, 1},
    {0, 1, -1}, {0, -1, -1}}};

// The look of a wire: bit k is an arm into direction k, bit k + 4 a strip that climbs up there, which needs the arm.
using Look = unsigned;
// The order fixes the meaning of the bits, and arm has to follow it. Entries next to each other,
// the last and the first included, are at right angles, which shape_of relies on to find corners.
constexpr Pos directions[] = {{1, 0, 0}, {0, 0, 1}, {-1, 0, 0}, {0, 0, -1}};
// A strip bit without its arm bit is refused: 0x11 is fine, 0x10 isn't. Each direction has three
// possibilities of four, which makes 81 looks.
constexpr bool is_valid(Look look) { return !(look >> 4 & ~look); }

std::string id_of(Look look) {
  std::string id;
  // The lowest bit comes first, so 0x11 becomes 10001000.
  for (int bit = 0; bit < 8; ++bit) id += look >> bit & 1 ? '1' : '0';
  return id;
}

bool is_wire(Name node) { return item_def(node).fields[corvel_wire]; }

// The offsets by which a node is linked to others. For a wire these are the rules of all wires,
// whatever its look.
std::vector<Rule> links_of(const Node& node) {
  return is_wire(node.name) ? std::vector<Rule>(wire_rules.begin(), wire_rules.end()) : get_any_rules(node);
}

// What takes part in signals and is linked back to the wire. Plain blocks aren't shown.
bool wire_getconnect(Pos wire, Pos neighbour) {
  const Node node = get_node(neighbour);
  if (!item_def(node).fields.has(corvels.name)) return false;
  // The link is tested from the neighbour's side, so a device beside the wire that has no rule
  // towards it gets no arm.
  return std::ranges::any_of(links_of(node), [&](const Rule& rule) { return neighbour + rule == wire; });
}

// Works out the look of a wire from its neighbours and puts in the node for it. As a strip bit is
// set only together with its arm, the result is a look that was registered.
void wire_updateconnect(Pos wire) {
  Look look = 0;
  for (const Rule& rule : wire_rules) {
    if (!wire_getconnect(wire, wire + rule)) continue;
    // For a neighbour at {1, 1, 0} this sets bits 0 and 4, an arm and a strip to +x; one at {1,
    // -1, 0} sets the arm alone. Those straight above and below match no direction and leave no
    // trace.
    for (int k = 0; k < 4; ++k)
      if (directions[k] == Pos{rule.x, 0, rule.z}) look |= 1u << k | (rule.y > 0) << (k + 4);
  }
  // Read before the node is replaced, so that a wire under power stays so while its arms change.
  const Name state = contains(node_name(wire).text(), "_off") ? off : on;
  set_node(wire, {cat("corvels:wire_", id_of(look), "_", state)});
}

// Runs for a node that was placed or dug. The links are taken from the node passed in, because
// after digging it is no longer at its place, yet the wires around it must lose their arms.
void update_on_place_dig(Pos pos, const Node& node) {
  if (is_wire(node_name(pos))) wire_updateconnect(pos);
  for (const Rule& rule : links_of(node))
    if (is_wire(node_name(pos + rule))) wire_updateconnect(pos + rule);
}

// Measured in nodes from the middle of the node, whose floor is at -0.5.
constexpr double half = 0.5, floor = -half, thin = 1.0 / 64, narrow = 1.0 / 16;

// Along direction k, from a distance to another one.
Box arm(int k, double from, double to, double bottom, double top) {
  switch (k) {
    case 0: return {from, bottom, -narrow, to, top, narrow};
    case 1: return {-narrow, bottom, from, narrow, top, to};
    case 2: return {-to, bottom, -narrow, -from, top, narrow};
    default: return {-narrow, bottom, -to, narrow, top, -from};
  }
}

Boxes shape_of(Look look) {
  // With no arms the box covers the whole floor, thin as it is, to carry the picture of the dot.
  if (!look) return {{floor, floor, floor, half, floor + thin, half}};
  List<Box> boxes{{-narrow, floor, -narrow, narrow, floor + thin, narrow}};
  bool corner = false;
  for (int k = 0; k < 4; ++k) {
    if (look >> k & 1) boxes.add(arm(k, narrow, half, floor, floor + thin));
    // Masking with 16 tests bit k + 4. The strip stands at the outer edge and ends a little above
    // the node, at about 0.5155, to meet the wire on the block there.
    if (look >> k & 16) boxes.add(arm(k, half - narrow, half, floor + narrow, 0.4999 + thin));
    // Two arms at a right angle. The remainder pairs direction 3 with 0; a straight line has no
    // such pair and gets no wider middle.
    corner |= (look >> k & 1) && (look >> (k + 1) % 4 & 1);
  }
  if (corner) boxes.add({-2 * narrow, floor, -2 * narrow, 2 * narrow, floor + thin, 2 * narrow});
  return {Boxes::fixed_, boxes};
}

List<Tile> tiles_of(Look look, Name state) {
  const std::string dust = "corvels_wires_dot.png", line = "corvels_wires_line.png";
  const std::string tint = state == on ? "^[colorize:#FF0000:192" : "^[colorize:#FF0000:128";
  // The dot lies flat, so its sides are left blank.
  if (!look) return {dust + tint, dust + tint, "blank.png"};
  const std::string crossing = cat("(", dust, ")^(", line, ")^(", line, "^[transformR90)", tint);
  return {crossing, crossing, line + tint};
}

// Registers the two forms of one look, without and with power, which name each other so that the
// conductor can change between them.
void register_wire(Look look) {
  const std::string id = id_of(look), name = "corvels:wire_" + id;
  // The place to point at is the whole floor and not the thin lines, which would be hard to hit.
  const Boxes slab{{floor, floor, floor, half, floor + narrow, half}};
  const ItemDef common{
      .short_description = S("Redstone"),
      .groups = {{"dig_immediate", 3}, {"corvel_conductor_craftable", 1}, {"attached_node", 1}, {"dig_by_water", 1},
          {"destroy_by_lava_flow", 1}, {"dig_by_piston", 1}, {"not_in_creative_inventory", 1}},
      .sounds = kyr_sounds::node_sound_defaults(),
      .draw = Draw::boxes,
      .alpha = Alpha::clip,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .ground_content = false,
      .node_box = shape_of(look),
      .selection_box = slab,
      .drop = dot,
      .fields = {corvel_wire(true)},
  };
  register_node(
      ":" + name, common,
      [&](ItemDef& def) {
        def.tiles = tiles_of(look, off);
        def.groups.set("craftitem", 1);
        def.fields.add(corvels({.conductor = Conductor{.state = off, .onstate = name + "_on", .rules = wire_rules}}));
        // Wires with arms exist only in the world. The rest, from the inventory picture to the
        // help, is for the dot, the item that players hold and that all forms drop.
        if (look) {
          def.description = S("Redstone Trail (@1)", id);
          def.fields.add(_doc_items_create_entry(false));
          return;
        }
        def.groups.set("not_in_creative_inventory", 0);
        def.description = S("Redstone");
        def.inventory_image = def.wield_image = "corvels_wires_dust.png";
        def.fields.add(_tt_help(S("Transmits redstone power, powers mechanisms")));
        def.fields.add(_doc_items_longdesc(S(
            "Redstone is a mineral that conducts. Laid on the ground it makes a trail, which "
            "either has power or not. A trail with power powers all redstone components next to "
            "it. It gets its power from sources such as a block of redstone or a button.")));
        def.fields.add(_doc_items_usagehelp(S(
            "Place redstone on the ground. Trails connect by themselves and go up and down "
            "hills. The help of the other redstone components tells how they work with it.")));
      },
      [&](ItemDef& def) {
        def.tiles = tiles_of(look, on);
        def.short_description = S("Powered Redstone");
        def.description = look ? S("Powered Redstone Trail (@1)", id) : S("Powered Redstone Spot (@1)", id);
        def.fields.add(corvels({.conductor = Conductor{.state = on, .offstate = name + "_off", .rules = wire_rules}}));
        def.fields.add(_doc_items_create_entry(false));
      });
  for (const char* state : {"_off", "_on"}) {
    const Name form = name + state;
    // Pistons' sticky blocks don't pull wires along.
    register_mvps_unsticky(form);
    if (form != dot) doc::add_entry_alias("nodes", dot, "nodes", form);
  }
}

void load() {
  // 81 of the 256 numbers are valid, which makes 162 nodes with both states.
  for (Look look = 0; look < 256; ++look)
    if (is_valid(look)) register_wire(look);
  // Recipes and other modules can name the dust without knowing how looks are written.
  register_alias("corvels:redstone", dot);
  register_cooking("corvels:redstone", "kyr_core:stone_with_redstone", 10);
  // From here on, placing and digging bring the arms of the wires nearby up to date.
  register_autoconnect_hook("wire", update_on_place_dig);
}

const Module module{"corvels_wires", {.needs = {"corvels_mvps", "kyr_sounds", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::corvel
