// banners.cpp: how banners are placed, shown and taken down. The node keeps the item, and an entity beside it shows it.
#include "doc/doc.h"
#include "kyr_banners/parts.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"
#include "tt/tt.h"

namespace tarnwick::kyr_banners {
namespace {

// Each name is that of a node and also of the entity that shows it, so one kind serves to look up
// both.
constexpr Name standing = "kyr_banners:standing_banner", hanging = "kyr_banners:hanging_banner";
constexpr const char* level_key = "rotation_level";
// Has to stay a power of two, as level_of wraps with a mask. respawn_banner_entity also counts on
// 16: its step of pi / 8 is a sixteenth of a turn.
constexpr int levels = 16;

constexpr Field<std::string> _base_color{"_base_color"};
constexpr Field<Layers> _layers{"_layers"};

// The entity

Vec entity_pos(Pos pos, Name kind) { return Vec(pos) + Vec{0, kind == hanging ? -1.7 : -0.499, 0}; }

Object spawn_banner_entity(Pos pos, Name kind, const ItemStack& banner) {
  const Object entity = add_entity(entity_pos(pos, kind), kind);
  if (!entity) return {};
  _set_textures(entity, color_reverse(banner.name), layers_of(banner));
  return entity;
}

// Makes sure that the node has its entity. Without force, one of the right kind is enough and
// nothing changes, so a punch or a load does no harm to it. With force, those found are removed
// and a new one is made.
void respawn_banner_entity(Pos pos, const Node& node, bool force = false) {
  const Name kind = node.name == hanging ? hanging : standing;
  for (Object object : objects_near(entity_pos(pos, kind), 0.5)) {
    if (!object.is(kind)) continue;  // one of the other kind may hang right above or stand below
    if (!force) return;
    object.remove();
  }
  // The look comes from the stored item and the direction from the metadata, so a lost entity can
  // be made again from the node. Level 4 gives 4 * pi / 8 + pi, three quarters of a turn.
  Object entity = spawn_banner_entity(pos, kind, inventory(pos).get("banner", 1));
  if (entity) entity.set_yaw(static_cast<double>(meta(pos).whole(level_key)) * M_PI / 8 + M_PI);
}

// The level is written first because the new entity takes its yaw from there.
void turn_to(Pos pos, int level) {
  meta(pos).set(level_key, level);
  respawn_banner_entity(pos, get_node(pos), true);
}

std::string save(Object self) {
  const Layers* layers = self[_layers];
  const std::string* color = self[_base_color];
  return serialize(Value::table({
      {"_base_color", color ? *color : ""},
      {"_layers", layers ? layers_to_value(*layers) : Value()},
  }));
}

void wake(Object self, const std::string& text) {
  // An entity that is just being added has no text yet and gets its textures from
  // spawn_banner_entity instead. Animation and armor aren't in the saved table, so they are set on
  // each activation.
  if (const Value data = text.empty() ? Value() : deserialize(text); data.is_table()) {
    _set_textures(self, data["_base_color"].text(), layers_from_value(data["_layers"]));
  }
  self.set_animation({.first = 0, .last = 80, .speed = 25});
  self.set_armor({{"immortal", 1}});
}

// The item

struct Lower {
  Name cauldron, lower;
};
// Both series go down step by step to the same cauldron. That one has no entry, so a banner used
// on it is treated as on other nodes.
constexpr Lower lower_cauldrons[] = {
    {"kyr_cauldrons:cauldron_3", "kyr_cauldrons:cauldron_2"},
    {"kyr_cauldrons:cauldron_2", "kyr_cauldrons:cauldron_1"},
    {"kyr_cauldrons:cauldron_1", "kyr_cauldrons:cauldron"},
    {"kyr_cauldrons:cauldron_3r", "kyr_cauldrons:cauldron_2r"},
    {"kyr_cauldrons:cauldron_2r", "kyr_cauldrons:cauldron_1r"},
    {"kyr_cauldrons:cauldron_1r", "kyr_cauldrons:cauldron"},
};

// The last layer comes off.
void wash(ItemStack& stack, Object placer, Pos pos, Name lower) {
  if (kyr_util::check_position_protection(pos, placer)) return;
  // The last layer is the topmost, as the first lies at the bottom. The cauldron goes down a step
  // even if there was no layer to take.
  if (Layers layers = layers_of(stack); !layers.empty()) {
    layers.pop_back();
    set_layers(stack, layers);
    if (stack.meta().text("name").empty()) describe(stack, layers);
  }
  set_node(pos, {lower});
  play_sound({"kyr_potions_bottle_pour", 0.5}, {.pos = Vec(pos)}, true);
}

// The direction is from the wall towards the banner. turn_hanging uses the same four levels, and
// the two must agree.
int level_of(Pos direction) { return direction.x > 0 ? 4 : direction.z > 0 ? 8 : direction.x < 0 ? 12 : 0; }
// The nearest of the 16 steps. The mask brings a full turn back to 0 and works for negative yaws
// too: -pi / 2 gives -3.5, floored to -4, and -4 & 15 is 12.
int level_of(double yaw) { return static_cast<int>(std::floor(yaw / (2 * M_PI) * levels + 0.5)) & (levels - 1); }

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  const Player player(placer);
  if (placer && !player.holds(Key::sneak)) {
    const Name at = node_name(pointed.under);
    const auto found = std::ranges::find(lower_cauldrons, at, &Lower::cauldron);
    if (found != std::end(lower_cauldrons)) {
      wash(stack, placer, pointed.under, found->lower);
      return stack;
    }
  }
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // A fresh item of the node is placed and not the banner in hand, whose metadata is still needed
  // below. Standing is tried first; hanging follows only if that fails and a side face was pointed
  // at, which equal heights tell.
  Placed placed = place_node(ItemStack(standing), placer, pointed, {});
  if (!placed.pos && pointed.under.y == pointed.above.y) placed = place_node(ItemStack(hanging), placer, pointed, {});
  if (!placed.pos) return stack;
  const Pos pos = *placed.pos;
  const Name kind = node_name(pos);
  if (kind != standing && kind != hanging) {
    log_error("[kyr_banners] The placed banner node is not what the mod expected!");
    return stack;
  }
  // The banner must be stored before turn_to, which builds the entity from it, and before the
  // stack is taken from, as that may leave it empty.
  inventory(pos).set_size("banner", 1);
  inventory(pos).set("banner", 1, stack.peek());
  turn_to(pos, kind == hanging ? level_of(pointed.above - pointed.under) : level_of(placer.yaw()));
  if (!is_creative(placer.name())) stack.take();
  play_sound({"default_place_node_hard", 1.0}, {.pos = Vec(pos)}, true);
  return stack;
}

// Serves for the banners and for the hidden previews alike. These items get no entry of their own
// in the help, but are led to that of the standing node.
void register_item(const Name& item, Text description, const Groups& groups, const Text& image) {
  register_craftitem(item,
      {
          .description = description,
          .groups = groups,
          .inventory_image = image,
          .wield_image = image,
          .stack_max = 16,
          .on_place = place,
          .fields = {_tt_help(S("Paintable decoration")), _doc_items_create_entry(false),
              tt::_kyr_generate_description([](ItemStack& banner) { describe(banner, layers_of(banner)); })},
      });
  doc::add_entry_alias("nodes", standing, "craftitems", item);
}

// The nodes

void take_down(Pos pos, Object digger) {
  if (kyr_util::check_position_protection(pos, digger)) return;
  const ItemStack kept = inventory(pos).get("banner", 1);
  handle_drops(pos, {kept.empty() ? ItemStack("kyr_banners:banner_item_white") : kept}, digger);
  // Removing the node runs clear_away, which drops whatever is still stored. Without emptying the
  // slot first, the banner would come out twice.
  inventory(pos).set("banner", 1, {});
  remove_node(pos);
}

// Runs as on_destruct. After take_down the slot is empty and just the entity is left to remove;
// when the node goes in another way, the banner drops here.
void clear_away(Pos pos, Name kind) {
  for (Object object : objects_near(entity_pos(pos, kind), 0.5))
    if (object.is(kind)) object.remove();
  if (const ItemStack kept = inventory(pos).get("banner", 1); !kept.empty()) handle_drops(pos, {kept}, {});
}

std::optional<bool> turn_standing(Pos pos, const Node&, Object, int mode, int) {
  if (mode != screwdriver::ROTATE_FACE) return false;
  // One step back; adding levels keeps the remainder from going negative, so 0 goes to 15.
  turn_to(pos, static_cast<int>(meta(pos).whole(level_key) + levels - 1) % levels);
  return true;
}

std::optional<bool> turn_hanging(Pos pos, const Node& node, Object, int mode, int) {
  if (mode != screwdriver::ROTATE_FACE) return false;
  const int byte = screwdriver::rotate.wallmounted(pos, node, mode);
  // swap_node changes the direction and leaves the stored banner, which turn_to needs next.
  swap_node(pos, {node.name, byte});
  turn_to(pos, byte == 2 ? 12 : byte == 3 ? 4 : byte == 5 ? 8 : 0);
  return true;
}

void register_nodes() {
  constexpr double edge = 0.49, inner = 0.41;
  // The node drops nothing by itself, because the stored item with its layers comes out through
  // take_down or clear_away.
  ItemDef def{
      .groups = {{"axey", 1}, {"handy", 1}, {"attached_node", 1}, {"not_in_creative_inventory", 1},
          {"not_in_craft_guide", 1}, {"material_wood", 1}, {"dig_by_piston", 1}, {"flammable", -1}},
      .inventory_image = "kyr_banners_item_base.png",
      .wield_image = "kyr_banners_item_base.png",
      .stack_max = 16,
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .draw = Draw::boxes,
      .tiles = {"kyr_banners_fallback_wood.png"},
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .ground_content = false,
      .node_box = {{-1 / 32.0, -edge, -1 / 32.0, 1 / 32.0, 1.49, 1 / 32.0}},
      .selection_box = {{-0.3, -0.5, -0.3, 0.3, 0.5, 0.3}},
      .drop = nothing,
      .on_destruct = [](Pos pos) { clear_away(pos, standing); },
      .on_dig =
          [](Pos pos, const Node&, Object digger) {
            take_down(pos, digger);
            return true;
          },
      .on_punch = [](Pos pos, const Node& node) { respawn_banner_entity(pos, node); },
      .fields = {_kyr_hardness(1), _kyr_blast_resistance(1), on_rotate(turn_standing),
          _doc_items_entry_name(S("Banner")),
          _doc_items_image("kyr_banners_item_base.png^kyr_banners_item_overlay.png"),
          _doc_items_longdesc(S(
              "Banners are tall colorful decorative blocks. They can be placed on the floor and at walls. Banners "
              "can be emblazoned with a variety of patterns using a lot of dye in crafting.")),
          _doc_items_usagehelp(S(
              "Use crafting to draw a pattern on top of the banner. Emblazoned banners can be emblazoned again to "
              "combine various patterns. You can draw up to 12 layers on a banner that way.\n\nYou can copy the "
              "pattern of a banner by placing two banners of the same color in the crafting grid—one needs to be "
              "emblazoned, the other one must be clean. Finally, you can use a banner on a cauldron with water to "
              "wash off its top-most layer."))},
  };
  register_node(standing, def);
  // From here the same definition is changed into the hanging one, so what isn't set again is
  // shared by both. on_destruct and the turning are set anew, as the entity's place and the levels
  // differ.
  def.groups.set("dig_by_piston", 0);
  def.byte_kind = ByteKind::wall_mounted;
  def.node_box = {Boxes::wall_mounted, {}};
  def.node_box.top = def.node_box.side = {{-edge, inner, -edge, -inner, edge, edge}};
  def.node_box.bottom = {{-edge, -edge, -edge, -inner, -inner, edge}};
  def.selection_box = {Boxes::wall_mounted, {}};
  def.selection_box.side = {{-0.5, -0.5, -0.5, -0.25, 0.5, 0.5}};
  def.on_destruct = [](Pos pos) { clear_away(pos, hanging); };
  def.fields.set(on_rotate(turn_hanging));
  def.fields.set(_doc_items_create_entry(false));
  register_node(hanging, def);
  doc::add_entry_alias("nodes", standing, "nodes", hanging);
  // Brings back entities that are missing when their part of the map loads. It isn't forced, so
  // those still there stay.
  register_load_action({
      .name = "kyr_banners:respawn_entities",
      .label = "Respawn banner entities",
      .nodes = {standing, hanging},
      .every_time = true,
      .action = [](Pos pos, const Node& node, double) { respawn_banner_entity(pos, node); },
  });
}

}  // namespace

void _set_textures(Object entity, const std::optional<std::string>& base_color, const std::optional<Layers>& layers) {
  if (base_color) entity.set(_base_color, *base_color);
  if (layers) entity.set(_layers, *layers);
  // Read back from the entity and not from the arguments, so that an argument left out falls back
  // on what was stored before.
  const std::string* color = entity[_base_color];
  const Layers* painted = entity[_layers];
  const Text texture = make_banner_texture(color ? *color : "", painted ? *painted : Layers());
  entity.change_properties([&](Properties& properties) { properties.textures = {texture}; });
}

void register_banners() {
  register_nodes();
  for (const Name kind : {standing, hanging})
    register_entity(kind,
        {
            .properties =
                {
                    .physical = false,
                    .collides_with_objects = false,
                    .pointable = false,
                    .visual = Visual::mesh,
                    .visual_size = Vec{2.499, 2.499, 2.499},
                    .mesh = kind == standing ? "amc_banner.b3d" : "amc_banner_hanging.b3d",
                    .textures = {Text(make_banner_texture("", {}))},
                },
            .on_activate = wake,
            .get_staticdata = save,
        });
  for (const Color& color : colors) {
    const Groups groups{{"banner", 1}, {"deco_block", 1}, {"flammable", -1}}, hidden{{"not_in_creative_inventory", 1}};
    register_item(banner_of(color), S(color.description), groups, icon(color));
    for (const Pattern& pattern : patterns) {
      const Name preview = cat("kyr_banners:banner_preview_", pattern.key, "_", color.id);
      register_item(preview, S("Preview Banner"), hidden, preview_icon(pattern, color));
    }
    const Name wool = color.wool;
    register_shaped(banner_of(color), {{wool, wool, wool}, {wool, wool, wool}, {"", "kyr_core:stick", ""}});
  }
  // The group covers the banners of all colours at once. The previews lack it.
  register_fuel("group:banner", 15);
}

}  // namespace tarnwick::kyr_banners
