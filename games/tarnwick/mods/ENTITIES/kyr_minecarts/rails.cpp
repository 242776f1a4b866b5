// rails.cpp: the nodes. Each kind of rail is a family of six shapes, and one more family while it has power.
#include "kyr_minecarts/rails.h"
#include "doc/doc.h"
#include "kyr_minecarts/parts.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "wex_legacy/wex_legacy.h"

namespace tarnwick::kyr_minecarts {
namespace {

// Where a cart leaves that enters: by the quarter of its direction, for the byte 0.
using Turns = int[4];
// Worked for byte 0, where a corner joins east and south: a cart that goes north (0) leaves east
// (1), one that goes west (3) leaves south (2). One that already heads for an open end keeps its
// way. A tee that is on joins north and east instead: south turns east, west turns north.
constexpr Turns corner_turns = {1, 1, 2, 2}, tee_on_turns = {0, 1, 1, 0};
// The byte is taken off to look the turn up and added again afterwards. A corner with byte 1
// entered eastward looks up 0, gets 1 and leads to quarter 2, south. The mask keeps a negative
// difference within the table; the sum isn't masked, so quarter gets numbers up to 5.
template <const Turns& turns> Pos turned(Pos way, const Node& node) {
  return quarter(turns[(quarter_of(flat(way)) - node.byte) & 3] + node.byte);
}
// Only the lowest bit counts, so bytes 0 and 2 both lie north to south. A way that doesn't run
// along the rail, such as east on byte 0, comes out as the backward one, south.
Pos straight(Pos way, const Node& node) {
  const Pos ahead = quarter(node.byte & 1);
  return flat(way) == ahead ? ahead : -ahead;
}
// The byte names the uphill side. Uphill leads to the neighbour one node higher, whether the cart
// comes in level or already climbing; every other way, sideways too, leads out level at the foot.
Pos slope(Pos way, const Node& node) {
  const Pos uphill = quarter(node.byte), climbing = uphill + Pos{0, 1, 0};
  return way == uphill || way == climbing ? climbing : -uphill;
}
// A crossing never turns a cart, it only takes the climb or descent out of its way.
Pos across(Pos way, const Node&) { return flat(way); }

struct Shape {
  const char *suffix, *railtype;
  // Index into the tiles that the family is registered with: curved families need five of them,
  // straight ones only the first.
  int tile;
  Pos (*get_next_dir)(Pos, const Node&);
};
// The shape with the empty suffix is the item that players hold; register_shape hides the others.
// A tee that is off turns carts just as a corner does.
constexpr Shape curved_shapes[] = {
    {"", "straight", 0, straight},
    {"_corner", "corner", 1, turned<corner_turns>},
    {"_tee_off", "tee", 2, turned<corner_turns>},
    {"_tee_on", "tee", 3, turned<tee_on_turns>},
    {"_sloped", "tee", 0, slope},  // so that a rail at its side shapes it anew
    {"_cross", "cross", 4, across},
};
constexpr Shape straight_shapes[] = {{"", "straight", 0, straight}, {"_sloped", "sloped", 0, slope}};

// What all rails have in common

Answer place_rail(ItemStack& stack, Object placer, const Pointed& pointed) {
  // A rail can't be set against another rail; the stack comes back as it was.
  if (pointed.kind != Pointed::node || group(get_node(pointed.under), "rail")) return stack;
  // The node that is clicked answers first, and if it does, no rail is placed.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  return place_node(stack, placer, pointed, {}).stack;
}

Text normal_help() {
  return S("Rails can be used to build transport tracks for minecarts. Normal rails slightly slow down minecarts due "
           "to friction.");
}

ItemDef flat_rail() {
  // One sixteenth of a node high: from -0.5 to -0.4375.
  constexpr Box slab{-0.5, -0.5, -0.5, 0.5, -0.4375, 0.5};
  return ItemDef{
      .groups = {{"handy", 1}, {"pickaxey", 1}, {"attached_node", 1}, {"rail", RAIL_GROUPS.STANDARD},
          {"connect_to_raillike", rail_number("rail")}, {"dig_by_water", 0}, {"destroy_by_lava_flow", 0},
          {"transport", 1}},
      .stack_max = 64,
      .sounds = kyr_sounds::node_sound_metal_defaults(),
      .on_place = place_rail,
      .draw = Draw::mesh,
      .mesh = "flat_track.obj",
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::four_direction,
      .light_passes = true,
      .selection_box = {slab},
      .collision_box = {slab},
      .after_place = [](Pos pos) { update_rail_connections(pos); },
      .fields = {_kyr_hardness(0.7), _kyr_blast_resistance(0.7), _tt_help(S("Track for minecarts")),
          _doc_items_longdesc(normal_help()), _doc_items_usagehelp(S(text::railuse)),
          _kyr_minecarts({.get_next_dir = straight})},
  };
}

// Starts from the flat rail, so a change there, in sounds, hardness or placing, reaches the slopes
// as well.
ItemDef sloped_rail() {
  // Two steps of half a node each, the upper one only on the uphill half.
  constexpr Box lower_half{-0.5, -0.5, -0.5, 0.5, 0, 0.5}, uphill_quarter{-0.5, 0, 0, 0.5, 0.5, 0.5};
  ItemDef def = flat_rail();
  def.mesh = "sloped_track.obj";
  def.selection_box = def.collision_box = {lower_half, uphill_quarter};
  def.groups.set("rail_slope", 1);
  def.groups.set("not_in_creative_inventory", 1);
  def.fields.set(_kyr_minecarts({.get_next_dir = slope}));
  return def;
}

void show_first_tile(Name name, ItemDef& def) {
  // The images below and the nodes for older worlds read the first tile without asking again.
  if (def.tiles.size() == 0) throw std::logic_error(cat("the rail ", name, " has no tiles"));
  if (def.inventory_image.empty()) def.inventory_image = def.tiles[0].image;
  if (def.wield_image.empty()) def.wield_image = def.tiles[0].image;
}

// Families

// A signal moves a shape between the two families. Tees turn their points while they have power.
corvel::Roles roles_of(const ItemDef& family, Name base_name, std::string_view suffix) {
  // Plain rails have no roles of their own. They start from empty ones, and only their tees gain
  // something below.
  const corvel::Roles* own = family.fields[corvel::corvels];
  corvel::Roles roles = own ? *own : corvel::Roles{};
  if (roles.conductor) {
    corvel::Conductor conductor = *roles.conductor;
    // The family names its two states without a shape. With the suffix a powered corner stays a
    // corner: golden_rail_v2 turns into golden_rail_v2_on_corner, not into a straight rail.
    conductor.onstate = cat(conductor.onstate, suffix);
    conductor.offstate = cat(conductor.offstate, suffix);
    roles.conductor = conductor;
  }
  const bool off = suffix == "_tee_off";
  if (!off && suffix != "_tee_on") return roles;
  corvel::Effector effector = roles.effector.value_or(corvel::Effector{});
  const Name other = cat(base_name, off ? "_tee_on" : "_tee_off");
  // Each tee has only the action that leads to the other one: off waits for power to come, on
  // waits for it to go.
  auto& action = off ? effector.action_on : effector.action_off;
  // The family's own action is copied into the new one before that takes its place, and runs
  // first. The byte goes along, so the tee keeps its rotation while its points move.
  action = [before = action, other](Pos pos, const Node& node, const corvel::Rule& rule) {
    before(pos, node, rule);
    set_node(pos, {other, node.byte});
  };
  if (!effector.rules.given) effector.rules = corvel::rules::alldirs;
  roles.effector = effector;
  return roles;
}

void register_shape(const Shape& shape, Name base_name, const List<Text>& tiles, const ItemDef& family) {
  // True for the empty suffix, whose first character is already its end.
  const bool is_first = !*shape.suffix;
  const Rail* own = family.fields[_kyr_minecarts];
  // Whatever else the family has set in its Rail stays; the fields that depend on the shape are
  // overwritten.
  Rail rail = own ? *own : Rail{};
  rail.base_name = base_name;
  rail.railtype = shape.railtype;
  rail.suffix = shape.suffix;
  rail.get_next_dir = shape.get_next_dir;
  rail.can_slope = is_first;

  ItemDef def = family;
  def.tiles = {tiles[shape.tile]};
  // Dug corners, tees and slopes give back the plain item. A powered family has named its drop
  // already, the unpowered rail, and keeps it.
  if (def.drop.kind == Drop::itself) def.drop = base_name;
  def.fields.set(_kyr_minecarts(rail));
  const corvel::Roles roles = roles_of(family, base_name, shape.suffix);
  if (roles.receptor || roles.effector || roles.conductor) def.fields.set(corvel::corvels(roles));
  const Name name = cat(base_name, shape.suffix);
  if (!is_first) {
    // Without this, register_rail would register the recipe again for each shape.
    def.fields.remove(craft.name);
    def.fields.set(_doc_items_create_entry(false));
    def.groups.set("not_in_creative_inventory", 1);
    doc::add_entry_alias("nodes", base_name, "nodes", name);
  }
  // The function tells slopes from the rest, since the railtype of a curved family's slope is
  // "tee".
  if (shape.get_next_dir == slope) register_rail_sloped(name, def);
  else register_rail(name, def);
}

// The four kinds

List<Text> images(const char* stem, const char* powered = "") {
  const auto one = [&](const char* shape) { return Text(cat(stem, shape, powered, ".png")); };
  // In the order of Shape::tile. Both tees show the same picture, so it stands there twice.
  return {one(""), one("_curved"), one("_t_junction"), one("_t_junction"), one("_crossing")};
}

struct Help {
  Text tooltip, longdesc, usage;  // the first and the last stand below those of all rails
};
// name goes without the mod's prefix, images without the endings for shape, power and file type.
// The off and on members belong to the unpowered and the powered family.
struct Kind {
  const char *name, *images;
  Text description;
  Help help;
  List<List<Name>> recipe;
  corvel::Roles off, on;
  List<FieldValue> off_fields, on_fields;
};

// Registers both families, twelve nodes in all. Only the unpowered one has a recipe, six rails at
// a time, and help texts.
void register_kind(const Kind& kind) {
  const Text off_name = cat("kyr_minecarts:", kind.name), on_name = cat(off_name, "_on");
  ItemDef off{.description = kind.description};
  off.fields = {
      _tt_help(cat(S("Track for minecarts"), "\n", kind.help.tooltip)),
      _doc_items_longdesc(kind.help.longdesc),
      _doc_items_usagehelp(cat(S(text::railuse), "\n", kind.help.usage)),
      corvel::corvels(kind.off),
      craft({6, kind.recipe}),
  };
  for (const FieldValue& field : kind.off_fields) off.fields.add(field);
  register_curves_rail(Name(off_name), images(kind.images), off);

  ItemDef on{
      .description = kind.description,
      .groups = {{"not_in_creative_inventory", 1}},
      .drop = Name(off_name),
  };
  on.fields = {_doc_items_create_entry(false), corvel::corvels(kind.on)};
  for (const FieldValue& field : kind.on_fields) on.fields.add(field);
  register_curves_rail(Name(on_name), images(kind.images, "_powered"), on);
  // The powered rails have no help entry, so each shape, the straight one with its empty suffix
  // included, leads to that of the unpowered rail.
  for (const Shape& shape : curved_shapes)
    doc::add_entry_alias("nodes", Name(off_name), "nodes", cat(on_name, shape.suffix));
}

// Both families name the same two states and differ only in the one they are in. roles_of adds the
// shape to the names later.
corvel::Roles conductor(Name state, const char* kind) {
  const std::string off_state = cat("kyr_minecarts:", kind);
  return {
      .receptor = {},
      .effector = {},
      .conductor =
          corvel::Conductor{
              .state = state,
              .onstate = cat(off_state, "_on"),
              .offstate = off_state,
              .states = {},
              .rules = rail_rules_long,
          },
  };
}
// Carts send power up and down hill, too, so it must go on all these links when the rail is dug; and through the block
// below, where something may have been placed while the detector was on.
constexpr std::array<corvel::Rule, 14> detector_rules = [] {
  std::array<corvel::Rule, 14> rules = corvel::rules::default_;
  // Every rule is set, whatever the defaults say: only the one straight down spreads.
  for (corvel::Rule& rule : rules) rule.spread = Pos(rule) == Pos{0, -1, 0};
  return rules;
}();
// There is no conductor here, so a signal doesn't swap the families of a detector; detect does,
// when a cart comes or goes.
corvel::Roles receptor(Name state) {
  return {.receptor = corvel::Receptor{state, detector_rules}, .effector = {}, .conductor = {}};
}

constexpr Name iron = "kyr_core:iron_ingot", gold = "kyr_core:gold_ingot", stick = "kyr_core:stick";
constexpr Name dust = "corvels:redstone";

void register_normal_rail() {
  const List<List<Name>> recipe{{iron, "", iron}, {iron, stick, iron}, {iron, "", iron}};
  // Unlike the kinds with power, it has a picture of its own for the tee that is on, so one can
  // see how its points lie.
  const List<Text> tiles{"default_rail.png", "default_rail_curved.png", "default_rail_t_junction.png",
      "default_rail_t_junction_on.png", "default_rail_crossing.png"};
  register_curves_rail("kyr_minecarts:rail_v2", tiles, {.description = S("Rail"), .fields = {craft({16, recipe})}});
}

void activate(Object cart) {
  // The cart may be null, since movement calls the rail hooks also for carts that have no entity
  // just then. An entity without the field, or with an empty hook, is passed over.
  if (const auto* hook = cart ? cart[on_activate_by_rail] : nullptr; hook && *hook) (*hook)(cart, {});
}
// For carts that are there already when the power comes; those that arrive later meet the enter
// hook of the powered family.
void activator_rail_action_on(Pos rail) {
  for (const Object object : objects_near(Vec(rail.above()), 1))
    if (object.entity_name().starts_with("kyr_minecarts:")) activate(object);
}

void register_activator_rail() {
  constexpr const char* name = "activator_rail_v2";
  // Only the powered family gets the effector. Its tees keep this action as well, since roles_of
  // puts theirs behind it.
  corvel::Roles on = conductor(corvel::on, name);
  on.effector = corvel::Effector{
      .action_on = [](Pos pos) { activator_rail_action_on(pos); },
      .action_off = {},
      .action_change = {},
      .rules = {},
  };
  register_kind({
      .name = name,
      .images = "kyr_minecarts_rail_activator",
      .description = S("Activator Rail"),
      .help =
          {
              .tooltip = S("Activates minecarts when powered"),
              .longdesc = S("Rails can be used to build transport tracks for minecarts. Activator rails are used to "
                            "activate special minecarts."),
              .usage = S("To make this rail activate minecarts, power it with redstone power and send a minecart over "
                         "this piece of rail."),
          },
      .recipe = {{iron, stick, iron}, {iron, "corvels_torch:corvel_torch_on", iron}, {iron, stick, iron}},
      .off = conductor(corvel::off, name),
      .on = on,
      .off_fields = {},
      .on_fields = {_kyr_minecarts_on_enter([](Pos, Object cart) { activate(cart); })},
  });
}

// The node there must be a rail with its Rail field, which is read without a check. The suffix and
// the byte are carried over, so a detector in a corner stays one.
void detect(Pos rail, bool there) {
  const Node node = get_node(rail);
  const Rail* own = item_def(node).fields[_kyr_minecarts];
  const char* family = there ? "kyr_minecarts:detector_rail_v2_on" : "kyr_minecarts:detector_rail_v2";
  set_node(rail, {cat(family, own->suffix), node.byte});
  // The node is swapped first, so that the circuits are told when the new state is already in
  // place.
  if (there) corvel::receptor_on(rail);
  else corvel::receptor_off(rail, detector_rules);
}

void register_detector_rail() {
  register_kind({
      .name = "detector_rail_v2",
      .images = "kyr_minecarts_rail_detector",
      .description = S("Detector Rail"),
      .help =
          {
              .tooltip = S("Emits redstone power when a minecart is detected"),
              .longdesc = S("Rails can be used to build transport tracks for minecarts. A detector rail is able to "
                            "detect a minecart above it and powers redstone mechanisms."),
              .usage = S("To detect a minecart and provide redstone power, connect it to redstone trails or redstone "
                         "mechanisms and send any minecart over the rail."),
          },
      .recipe = {{iron, "", iron}, {iron, "corvels_pressureplates:pressure_plate_stone_off", iron}, {iron, dust, iron}},
      .off = receptor(corvel::off),
      .on = receptor(corvel::on),
      .off_fields = {_kyr_minecarts_on_enter([](Pos, Object, Pos, Pos rail) { detect(rail, true); })},
      .on_fields = {_kyr_minecarts_on_leave([](Pos, Object, Pos, Pos rail) { detect(rail, false); })},
  });
}

// A cart that stands starts only away from a wall.
double push(Pos rail, const CartData& cart) {
  constexpr double full = 4;
  // Movement multiplies this by its rail_factor of 4, which makes 16 nodes per second squared.
  // From rest a single cart has about 5.7 after one level rail and 8 after two, if SPEED_MAX
  // allows it.
  if (cart.velocity != 0) return full;
  const Pos way = get_rail_direction(rail, cart.dir);
  // A wall on either side will do. If it is ahead, do_movement_step first turns the cart round,
  // and it sets out with the next step. With 0 the cart stays, unless something else drives it.
  return blocks_carts(rail + way) || blocks_carts(rail - way) ? full : 0;
}

void register_powered_rail() {
  constexpr const char* name = "golden_rail_v2";
  // Times rail_factor the brakes make -12, so a single cart with speed 4 stops after two thirds of
  // a level rail. The top speed limits only the push; brakes work above it, too.
  constexpr double brakes = -3, fastest = 8;
  register_kind({
      .name = name,
      .images = "kyr_minecarts_rail_golden",
      .description = S("Powered Rail"),
      .help =
          {
              .tooltip = S("Speed up when powered, slow down when not powered"),
              .longdesc = S("Rails can be used to build transport tracks for minecarts. Powered rails are able to "
                            "accelerate and brake minecarts."),
              .usage = S("Without redstone power, the rail will brake minecarts. To make this rail accelerate "
                         "minecarts, power it with redstone power. A minecart that stands on it sets off only "
                         "beside a solid block that ends the track: two powered rails before one are a station."),
          },
      .recipe = {{gold, "", gold}, {gold, stick, gold}, {gold, dust, gold}},
      .off = conductor(corvel::off, name),
      .on = conductor(corvel::on, name),
      .off_fields = {_max_acceleration_velocity(fastest), _rail_acceleration([](Pos) { return brakes; })},
      .on_fields = {_max_acceleration_velocity(fastest), _rail_acceleration(push)},
  });
}

// Rails of older worlds are told apart by their kind alone.

constexpr const char* old_rails[] = {"rail", "golden_rail", "golden_rail_on", "activator_rail", "activator_rail_on",
    "detector_rail", "detector_rail_on"};

Name present_name(const std::string& old) {
  // The version goes before the power: golden_rail_on becomes golden_rail_v2_on, rail becomes
  // rail_v2.
  const std::size_t kind = old.ends_with("_on") ? old.size() - 3 : old.size();
  return cat(old.substr(0, kind), "_v2", old.substr(kind));
}

void convert_legacy_curvy_rails(Pos pos, const Node& node) {
  // Only the name is handed on, not the old byte. The connections are worked out after the swap,
  // when the new rail lies there.
  swap_node(pos, {present_name(node.name.str())});
  update_rail_connections(pos, {.legacy = true, .ignore_neighbor_connections = true});
}

void register_legacy() {
  for (const char* kind : old_rails) {
    const std::string old = cat("kyr_minecarts:", kind);
    // Looks up the new rail, which must be registered by then.
    const ItemDef& present = item_def(present_name(old));
    // The straight picture serves for all four tiles.
    const Tile track = present.tiles[0];
    register_node(old,
        ItemDef{
            .groups = {{"rail", 1}, {"legacy", 1}},
            .inventory_image = present.inventory_image,
            .draw = Draw::raillike,
            .tiles = {track, track, track, track},
            .fields = {wex_legacy::_wex_legacy_convert_node({.now = {}, .convert = convert_legacy_curvy_rails})},
        });
    wex_legacy::register_item_conversion(old, present_name(old));
  }
}

}  // namespace

void register_rail(Name itemstring, const ItemDef& definition) {
  if (definition.description.empty()) throw std::logic_error(cat("the rail ", itemstring, " has no description"));
  ItemDef def = with_defaults(definition, flat_rail());
  show_first_tile(itemstring, def);
  // Read from the definition that was passed in, not from the copy, so it outlasts the removal in
  // the next line.
  const RailRecipe* recipe = definition.fields[craft];
  def.fields.remove(craft.name);
  register_node(itemstring, def);
  if (recipe) register_shaped(cat(itemstring, " ", recipe->count), recipe->rows);
}

// Slopes are never crafted: a recipe in the definition is dropped, not registered.
void register_rail_sloped(Name itemstring, const ItemDef& definition) {
  ItemDef def = with_defaults(definition, sloped_rail());
  show_first_tile(itemstring, def);
  def.fields.remove(craft.name);
  register_node(itemstring, def);
}

void register_curves_rail(Name base_name, const List<Text>& tiles, const ItemDef& definition) {
  for (const Shape& shape : curved_shapes) {
    // A fresh copy for each shape, or the description of the slope would pass on to the crossing
    // after it.
    ItemDef family = definition;
    family.groups.set("rail", RAIL_GROUPS.CURVES);
    if (shape.get_next_dir == slope) family.description = S("Sloped Rail");
    register_shape(shape, base_name, tiles, family);
  }
}

// One tile is enough, as both shapes use the first. The definition goes on unchanged, without the
// group for curves.
void register_straight_rail(Name base_name, const List<Text>& tiles, const ItemDef& definition) {
  for (const Shape& shape : straight_shapes) register_shape(shape, base_name, tiles, definition);
}

void load_rails() {
  register_normal_rail();
  register_activator_rail();
  register_detector_rail();
  register_powered_rail();
  // Comes last, because it takes its pictures from the rails registered above.
  register_legacy();
}

}  // namespace tarnwick::kyr_minecarts
