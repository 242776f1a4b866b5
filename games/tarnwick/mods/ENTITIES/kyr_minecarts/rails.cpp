// rails.cpp: the nodes. Each kind of rail is a family of six shapes, and one more family while it has power.
#include "corvels/corvels.h"
#include "kyr_minecarts/parts.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "wex_legacy/wex_legacy.h"

namespace tarnwick::kyr_minecarts {
namespace {

// Where a cart leaves that enters: by the quarter of its direction, for the byte 0.
using Turns = int[4];
constexpr Turns corner_turns = {1, 1, 2, 2}, tee_on_turns = {0, 1, 1, 0};
template <const Turns& turns> Pos turned(Pos way, const Node& node) { return quarter(turns[(quarter_of(flat(way)) - node.byte) & 3] + node.byte); }
Pos straight(Pos way, const Node& node) {
  const Pos ahead = quarter(node.byte & 1);
  return flat(way) == ahead ? ahead : -ahead;
}
Pos slope(Pos way, const Node& node) {
  const Pos uphill = quarter(node.byte);
  return way == uphill || way == uphill + Pos{0, 1, 0} ? uphill + Pos{0, 1, 0} : -uphill;
}
Pos across(Pos way, const Node&) { return flat(way); }

constexpr std::array<corvel::Rule, 14> rail_rules_long{{
    {-1, 0, 0, true}, {1, 0, 0, true}, {0, -1, 0, true}, {0, 1, 0, true}, {0, 0, -1, true}, {0, 0, 1, true},
    {1, 1, 0}, {1, -1, 0}, {-1, 1, 0}, {-1, -1, 0}, {0, 1, 1}, {0, -1, 1}, {0, 1, -1}, {0, -1, -1}}};

struct Shape { const char *suffix, *railtype; int tile; Pos (*get_next_dir)(Pos, const Node&); };
constexpr Shape shapes[] = {
    {"", "straight", 0, straight}, {"_corner", "corner", 1, turned<corner_turns>}, {"_tee_off", "tee", 2, turned<corner_turns>}, {"_tee_on", "tee", 3, turned<tee_on_turns>},
    {"_sloped", "tee", 0, slope}, {"_cross", "cross", 4, across},
};

struct Family {
  Name base_name;
  List<Text> tiles;
  Text description, tt_help, longdesc, usagehelp;
  Name off_family;                // of which it is the state with power
  corvel::Roles corvels;
  List<FieldValue> fields;
};

Answer place_rail(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || group(get_node(pointed.under), "rail")) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  return place_node(stack, placer, pointed, {}).stack;
}

// Tees turn their points while they have power.
corvel::Roles roles_of(const Family& family, const Shape& shape) {
  corvel::Roles roles = family.corvels;
  const std::string suffix = shape.suffix;
  if (roles.conductor) {
    corvel::Conductor conductor = *roles.conductor;
    conductor.onstate = cat(conductor.onstate, suffix), conductor.offstate = cat(conductor.offstate, suffix);
    roles.conductor = conductor;
  }
  const bool off = suffix == "_tee_off";
  if (!off && suffix != "_tee_on") return roles;
  corvel::Effector effector = roles.effector.value_or(corvel::Effector{});
  const Name other = cat(family.base_name, off ? "_tee_on" : "_tee_off");
  auto& action = off ? effector.action_on : effector.action_off;
  action = [before = action, other](Pos pos, const Node& node, const corvel::Rule& rule) {
    before(pos, node, rule);
    set_node(pos, {other, node.byte});
  };
  if (!effector.rules.given) effector.rules = corvel::rules::alldirs;
  roles.effector = effector;
  return roles;
}

void register_curves_rail(const Family& family) {
  for (const Shape& shape : shapes) {
    const bool sloped = shape.get_next_dir == slope, first = !*shape.suffix;
    const Text image = family.tiles[shape.tile];
    ItemDef def{
        .description = sloped ? S("Sloped Rail") : family.description,
        .groups = {{"handy", 1}, {"pickaxey", 1}, {"attached_node", 1}, {"rail", 2}, {"connect_to_raillike", rail_number("rail")}, {"dig_by_water", 0}, {"destroy_by_lava_flow", 0}, {"transport", 1}},
        .inventory_image = image,
        .wield_image = image,
        .stack_max = 64,
        .sounds = kyr_sounds::node_sound_metal_defaults(),
        .on_place = place_rail,
        .draw = Draw::mesh,
        .tiles = {image},
        .mesh = sloped ? "sloped_track.obj" : "flat_track.obj",
        .alpha = Alpha::clip,
        .byte_kind = ByteKind::four_direction,
        .light_passes = true,
        .drop = family.off_family.empty() ? family.base_name : family.off_family,
        .after_place = [](Pos pos) { return update_rail_connections(pos), false; },
        .fields = {_kyr_hardness(0.7), _kyr_blast_resistance(0.7), _tt_help(family.tt_help), _doc_items_longdesc(family.longdesc), _doc_items_usagehelp(family.usagehelp),
                   _kyr_minecarts({family.base_name, shape.railtype, shape.suffix, shape.get_next_dir, first})},
    };
    def.collision_box = sloped ? Boxes{{-0.5, -0.5, -0.5, 0.5, 0, 0.5}, {-0.5, 0, 0, 0.5, 0.5, 0.5}} : Boxes{{-0.5, -0.5, -0.5, 0.5, -0.4375, 0.5}};
    def.selection_box = def.collision_box;
    if (sloped) def.groups.add({"rail_slope", 1});
    if (!first || !family.off_family.empty()) def.groups.add({"not_in_creative_inventory", 1});
    if (!family.off_family.empty()) def.fields.add(_doc_items_create_entry(false));
    if (const corvel::Roles roles = roles_of(family, shape); roles.receptor || roles.effector || roles.conductor) def.fields.add(corvel::corvels(roles));
    for (const FieldValue& field : family.fields) def.fields.add(field);
    register_node(cat(family.base_name, shape.suffix), def);
  }
}

List<Text> images(const char* stem, const char* powered = "") {
  const auto one = [&](const char* shape) { return Text(cat(stem, shape, powered, ".png")); };
  return {one(""), one("_curved"), one("_t_junction"), one("_t_junction"), one("_crossing")};
}

// A cart that stands starts only away from a wall.
double push(Pos rail, const CartData& cart) {
  if (cart.velocity != 0) return 4;
  const Pos way = get_rail_direction(rail, cart.dir);
  return blocks_carts(rail + way) || blocks_carts(rail - way) ? 4 : 0;
}

void detect(Pos rail, bool there) {
  const Node node = get_node(rail);
  const Rail* own = item_def(node).fields[_kyr_minecarts];
  set_node(rail, {cat(there ? "kyr_minecarts:detector_rail_v2_on" : "kyr_minecarts:detector_rail_v2", own->suffix), node.byte});
  if (there) corvel::receptor_on(rail);
  else corvel::receptor_off(rail);
}

void activate(Object cart) {
  if (const auto* hook = cart ? cart[on_activate_by_rail] : nullptr; hook && *hook) (*hook)(cart, {});
}
void activator_rail_action_on(Pos rail) {
  for (const Object object : objects_near(Vec(rail.above()), 1)) if (object.entity_name().str().starts_with("kyr_minecarts:")) activate(object);
}

corvel::Roles conductor(Name state, const char* off) {
  return {.receptor = {}, .effector = {}, .conductor = corvel::Conductor{.state = state, .onstate = cat(off, "_on"), .offstate = off, .states = {}, .rules = rail_rules_long}};
}
corvel::Roles receptor(Name state) { return {.receptor = corvel::Receptor{state, corvel::rules::pplate}, .effector = {}, .conductor = {}}; }

void register_families() {
  const Text track = S("Track for minecarts"),
      use = S("Place them on the ground to build your railway, the rails will automatically connect to each other and will turn into curves, T-junctions, crossings and slopes as needed."),
      normal = S("Rails can be used to build transport tracks for minecarts. Normal rails slightly slow down minecarts due to friction.");
  const auto lines = [](Text first, Text second) { return Text(cat(first, "\n", second)); };
  const auto with_power = [&](const char* off, Text description, List<Text> tiles, const corvel::Roles& corvels, List<FieldValue> fields) {
    register_curves_rail({cat(off, "_on"), tiles, description, track, normal, use, off, corvels, fields});
  };
  register_curves_rail({"kyr_minecarts:rail_v2", {"default_rail.png", "default_rail_curved.png", "default_rail_t_junction.png", "default_rail_t_junction_on.png", "default_rail_crossing.png"},
                        S("Rail"), track, normal, use, {}, {}, {}});

  constexpr const char *activator = "kyr_minecarts:activator_rail_v2", *detector = "kyr_minecarts:detector_rail_v2", *golden = "kyr_minecarts:golden_rail_v2";
  register_curves_rail({activator, images("kyr_minecarts_rail_activator"), S("Activator Rail"), lines(track, S("Activates minecarts when powered")),
                        S("Rails can be used to build transport tracks for minecarts. Activator rails are used to activate special minecarts."),
                        lines(use, S("To make this rail activate minecarts, power it with redstone power and send a minecart over this piece of rail.")), {}, conductor(corvel::off, activator), {}});
  corvel::Roles powered_activator = conductor(corvel::on, activator);
  powered_activator.effector = corvel::Effector{.action_on = [](Pos pos) { activator_rail_action_on(pos); }, .action_off = {}, .action_change = {}, .rules = {}};
  with_power(activator, S("Activator Rail"), images("kyr_minecarts_rail_activator", "_powered"), powered_activator, {_kyr_minecarts_on_enter([](Pos, Object cart) { activate(cart); })});

  register_curves_rail({detector, images("kyr_minecarts_rail_detector"), S("Detector Rail"), lines(track, S("Emits redstone power when a minecart is detected")),
                        S("Rails can be used to build transport tracks for minecarts. A detector rail is able to detect a minecart above it and powers redstone mechanisms."),
                        lines(use, S("To detect a minecart and provide redstone power, connect it to redstone trails or redstone mechanisms and send any minecart over the rail.")), {},
                        receptor(corvel::off), {_kyr_minecarts_on_enter([](Pos, Object, Pos, Pos rail) { detect(rail, true); })}});
  with_power(detector, S("Detector Rail"), images("kyr_minecarts_rail_detector", "_powered"), receptor(corvel::on), {_kyr_minecarts_on_leave([](Pos, Object, Pos, Pos rail) { detect(rail, false); })});

  register_curves_rail({golden, images("kyr_minecarts_rail_golden"), S("Powered Rail"), lines(track, S("Speed up when powered, slow down when not powered")),
                        S("Rails can be used to build transport tracks for minecarts. Powered rails are able to accelerate and brake minecarts."),
                        lines(use, S("Without redstone power, the rail will brake minecarts. To make this rail accelerate minecarts, power it with redstone power.")), {},
                        conductor(corvel::off, golden), {_max_acceleration_velocity(8), _rail_acceleration([](Pos) { return -3.0; })}});
  with_power(golden, S("Powered Rail"), images("kyr_minecarts_rail_golden", "_powered"), conductor(corvel::on, golden), {_max_acceleration_velocity(8), _rail_acceleration(push)});

  constexpr Name i = "kyr_core:iron_ingot", g = "kyr_core:gold_ingot", s = "kyr_core:stick", d = "corvels:redstone";
  register_shaped("kyr_minecarts:rail_v2 16", {{i, "", i}, {i, s, i}, {i, "", i}});
  register_shaped(cat(golden, " 6"), {{g, "", g}, {g, s, g}, {g, d, g}});
  register_shaped(cat(detector, " 6"), {{i, "", i}, {i, "corvels_pressureplates:pressure_plate_stone_off", i}, {i, d, i}});
  register_shaped(cat(activator, " 6"), {{i, s, i}, {i, "corvels_torch:corvel_torch_on", i}, {i, s, i}});
}

// Rails of older worlds are told apart by their kind alone.
void convert_legacy_curvy_rails(Pos pos, const Node& node) {
  const std::string old = node.name.str();
  const std::size_t on = old.ends_with("_on") ? old.size() - 3 : old.size();
  swap_node(pos, {cat(old.substr(0, on), "_v2", old.substr(on))});
  update_rail_connections(pos, {.legacy = true, .ignore_neighbor_connections = true});
}

void register_legacy() {
  for (const char* kind : {"rail", "golden_rail", "golden_rail_on", "activator_rail", "activator_rail_on", "detector_rail", "detector_rail_on"}) {
    const std::string text = kind;
    const std::size_t on = text.ends_with("_on") ? text.size() - 3 : text.size();
    const Name old = cat("kyr_minecarts:", kind), now = cat("kyr_minecarts:", text.substr(0, on), "_v2", text.substr(on));
    const ItemDef& present = item_def(now);
    register_node(old, ItemDef{
        .groups = {{"rail", 1}, {"legacy", 1}}, .inventory_image = present.inventory_image, .draw = Draw::raillike, .tiles = {present.tiles[0], present.tiles[0], present.tiles[0], present.tiles[0]},
        .fields = {wex_legacy::_wex_legacy_convert_node({.now = {}, .convert = convert_legacy_curvy_rails})},
    });
    wex_legacy::register_item_conversion(old, now);
  }
}

}  // namespace

void load_rails() {
  register_families();
  register_legacy();
}

}  // namespace tarnwick::kyr_minecarts
