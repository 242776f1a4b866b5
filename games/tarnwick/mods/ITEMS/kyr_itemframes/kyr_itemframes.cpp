/*
 * Keeps one item in the list "main" of a wall node and shows it through a separate display entity.
 * The node's inventory and metadata decide what is shown; the entity holds copies, so it can be
 * removed and made again at any time. Clicks, timers and load actions change the node first and
 * then call update_item_entity, which clears the old display and adds a new one named after the
 * node. That works just for nodes in the shared registry whose two entities are registered, so
 * creating a frame does all of this together.
 */
#include "kyr_itemframes/kyr_itemframes.h"
#include "corvels_mvps/corvels_mvps.h"
#include "doc/doc.h"
#include "engine/server/achievements.h"
#include "kyr_clock/kyr_clock.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_compass/kyr_compass.h"
#include "kyr_maps/kyr_maps.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_itemframes {
namespace {

constexpr const char* roll_key = "roll";
// The intervals are in seconds. A clock is looked at each second because its picture changes;
// other items are merely shown again every 40.
constexpr double VISUAL_SIZE = 0.3, TIMER_INTERVAL = 40, clock_interval = 1;
// A roll runs from 0 to 7, in steps of an eighth of a turn.
constexpr int glow = 6, rolls = 8;
// Displays of older worlds, and what they are now.
struct OldDisplay {
  Name name, now;
  // Chooses between the map and the item definition when the old name is registered again.
  bool shows_maps;
};
// These names carry no hint of the frame they belong to, so remove_item_entity accepts them at
// whichever frame it is clearing.
constexpr OldDisplay old_displays[] = {
    {"kyr_itemframes:item", "kyr_itemframes:item_frame_item", false},
    {"kyr_itemframes:map", "kyr_itemframes:item_frame_map", true},
    {"kyr_itemframes:glow_item", "kyr_itemframes:glow_item_frame_item", false},
    {"kyr_itemframes:glow_map", "kyr_itemframes:glow_item_frame_map", true},
};

// These fields belong to the display entity, not to the node. They are what its static data is
// written from.
constexpr Field<std::string> _nodename{"_nodename"}, _texture{"_texture"}, map_id{"id"};
constexpr Field<double> _scale{"_scale"};

struct State {
  Frames frames{};
};
PerGame<State> state;

bool is_frame(Name node) {
  return std::ranges::count(state->frames.glowing, node) || std::ranges::count(state->frames.standard, node);
}
// The glowing ones first.
List<Name> all_frames() {
  std::vector<Name> all = state->frames.glowing;
  all.insert(all.end(), state->frames.standard.begin(), state->frames.standard.end());
  return List<Name>(all.data(), all.size());
}
// An empty name and the text "false" both mean that there is no condition. A frame is left out
// just when a module is named and the game doesn't have it.
bool is_absent(Name module) { return !module.empty() && module != "false" && !has_module(module); }
Name item_display(Name frame) { return cat(frame, "_item"); }
Name map_display(Name frame) { return cat(frame, "_map"); }

// What is shown

void show_item(Object self) {
  const std::string* item = self[_texture];
  if (!item) return;
  // Dividing by the item's own scale evens out the sizes: an item with scale 1.5 gets 0.3 / 1.5 =
  // 0.2.
  const double size = VISUAL_SIZE / self[_scale].value_or(1);
  self.change_properties([&](Properties& properties) {
    properties.item = Text(*item);
    properties.visual_size = Vec{size, size, size};
  });
}

std::string save_item(Object self) {
  const std::string *node = self[_nodename], *item = self[_texture];
  // A display whose fields were not filled in yet has no node name and saves an empty text, which
  // wake_item then passes over.
  if (!node || !item) return "";
  const auto scale = self[_scale];
  // Gives for example "kyr_itemframes:item_frame;kyr_core:stick;1", in the order in which
  // wake_item reads the parts.
  return cat(*node, ";", *item, scale ? cat(";", *scale) : "");
}

void wake_item(Object self, const std::string& text) {
  self.set_armor({{"immortal", 1}});
  const std::vector<std::string> parts = split(text, ";");
  // A display that has just been added arrives with an empty text and stops here;
  // update_item_entity fills in its fields afterwards. One loaded from the world has its parts and
  // restores itself.
  if (parts.size() < 2) return;
  self.set(_nodename, parts[0]);
  self.set(_texture, parts[1]);
  // A text without a scale, or with one that is no number, counts as scale 1.
  self.set(_scale, parts.size() > 2 ? read_number(parts[2]).value_or(1) : 1);
  show_item(self);
}

void wake_map(Object self, const std::string& id) {
  // The static data of a map display is the bare id. A new display gets it through add_entity and
  // a loaded one from get_staticdata, so both take this same path.
  self.set(map_id, id);
  // The callback holds its own copy of the object handle, so it doesn't depend on this call still
  // running.
  const kyr_maps::Loaded loaded = kyr_maps::load_map(id, [self](const std::string& texture) mutable {
    if (texture.empty()) log_error("Failed to load the map texture using kyr_maps.");
    self.change_properties([&](Properties& properties) { properties.textures = {Text(texture)}; });
  });
  if (loaded.refused) log_error("[kyr_itemframes] Error setting up Map Item.");
}

constexpr const char* nothing_yet = "blank.png";

// The parameter hides the constant of the same name: plain frames pass 0 here, glowing ones the
// constant.
EntityDef item_entity_def(int glow) {
  return {
      .properties =
          {
              .hp_max = 1,
              .physical = false,
              .pointable = false,
              .visual = Visual::wielditem,
              .visual_size = Vec{VISUAL_SIZE, VISUAL_SIZE, VISUAL_SIZE},
              .textures = {nothing_yet},
              .glow = glow,
          },
      .on_activate = wake_item,
      .on_punch = [](Object) { return true; },
      .get_staticdata = save_item,
      .fields = {_texture(nothing_yet)},
  };
}
// A map is drawn as a flat picture one node wide, not as a small item of 0.3.
EntityDef map_entity_def(int glow) {
  return {
      .properties =
          {
              .physical = false,
              .collides_with_objects = false,
              .pointable = false,
              .visual = Visual::upright_sprite,
              .visual_size = Vec{1, 1, 1},
              .textures = {nothing_yet},
              .glow = glow,
          },
      .on_activate = wake_map,
      .get_staticdata =
          [](Object self) {
            const std::string* id = self[map_id];
            return id ? *id : std::string();
          },
  };
}

void remove_item_entity(Pos pos, Name frame) {
  // Displays sit 6.5 / 16 = 0.40625 from the centre of the node, so a radius of 0.5 reaches them.
  for (Object object : objects_near(Vec(pos), 0.5)) {
    const Name name = object.entity_name();
    const bool old = std::ranges::count(old_displays, name, &OldDisplay::name);
    // Other objects may be this near, such as an item that has just dropped out, and must stay.
    if (!old && name != item_display(frame) && name != map_display(frame)) continue;
    if (old && !inventory(pos).get("main", 1).empty()) meta(pos).set("infotext", "");
    object.remove();
  }
}

void turn(Object display, int roll) {
  Vec rotation = display.rotation();
  // Replaces z alone, so the yaw set before is kept. A roll of 3 gives 135 degrees.
  rotation.z = roll * M_PI / 4;
  display.set_rotation(rotation);
}

// What is in it

Answer use(Pos pos, const Node& node, Object clicker, ItemStack& stack) {
  if (kyr_util::check_position_protection(pos, clicker)) return stack;
  // This throws out the old item but leaves it in the list, so both ways on from here have to
  // overwrite "main". Otherwise the item would exist twice.
  drop_generic_item(pos, node, clicker);
  if (stack.empty()) {
    inventory(pos).set("main", 1, {});
    return stack;
  }
  // A copy of one item. The held stack stays whole until the end, when one is taken from it.
  ItemStack shown = stack.peek();
  if (group(shown.name, "compass")) {
    // The byte faces the wall, and the needle is chosen for that direction. With byte 1 the front
    // is +x, which gives -atan2(1, 0), a quarter turn.
    const Vec front = facing_direction(node.byte);
    shown.rename(kyr_compass::get_compass_itemname(Vec(pos), -std::atan2(front.x, front.z), shown));
  }
  // update_item_entity starts no timer for clocks, so the first one must be started here.
  if (group(shown.name, "clock")) start_timer(pos, clock_interval);
  inventory(pos).set("main", 1, shown);
  update_item_entity(pos);
  // Comes after the old item is dropped, which clears the text, and before take(), which may use
  // up the stack that the name is read from.
  meta(pos).set("infotext", stack.meta().text("name"));
  if (!is_creative(clicker.name())) stack.take();
  return stack;
}

// Takes the step from the frame to its wall and gives the byte that faces the wall: +z 0, +x 1, -z
// 2, -x 3. Vertical steps are turned away by place().
Byte facing_of(Pos wall) {
  if (wall.x) return wall.x < 0 ? 3 : 1;
  return wall.z < 0 ? 2 : 0;
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  // A node that reacts to a right click itself goes first, and then no frame is placed.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // Different heights mean that a floor or a ceiling was pointed at. The stack goes back unused.
  if (pointed.kind != Pointed::node || pointed.under.y != pointed.above.y) return stack;
  return place_node(stack, placer, pointed, facing_of(pointed.under - pointed.above)).stack;
}

bool refresh(Pos pos) {
  ItemStack shown = inventory(pos).get("main", 1);
  if (shown.empty() || !group(shown.name, "clock")) {
    // Makes the display anew, which brings back one that was lost. The timer is started again in
    // there if the frame holds something, so an empty frame falls silent.
    update_item_entity(pos);
    return false;
  }
  const int frame = kyr_worlds::clock_works(Vec(pos)) ? kyr_clock::old_time() : kyr_clock::random_frame();
  // The display is rebuilt just when the picture differs from the one shown and such an item
  // exists, not at each tick.
  if (const Name now = cat("kyr_clock:clock_", frame); shown.name != now && find_item(now)) {
    shown.rename(now);
    inventory(pos).set("main", 1, shown);
    update_item_entity(pos);
  }
  // The timer is set by hand, and the false that follows keeps the old one from being repeated.
  start_timer(pos, clock_interval);
  return false;
}

// The rotation tool turns the item, never the frame.
std::optional<bool> rotate(Pos pos, const Node& node, Object, int mode, int) {
  if (mode == screwdriver::ROTATE_AXIS)
    for (const Object object : objects_near(Vec(pos), 0.5)) {
      // The name is that of the item display, so a frame that shows a map isn't turned.
      if (!object.is(item_display(node.name))) continue;
      // The roll is kept in the node's metadata, so it outlives the display. After 7 comes (7 + 1)
      // % 8 = 0.
      const int roll = (static_cast<int>(meta(pos).whole(roll_key)) + 1) % rolls;
      meta(pos).set(roll_key, roll);
      turn(object, roll);
      break;
    }
  return false;
}

// The result is how many items may move, so 0 refuses the whole move.
int allow_move(Pos pos, Name, int, Name, int, int count, Player player) {
  return kyr_util::check_position_protection(pos, player) ? 0 : count;
}
int allow_put_take(Pos pos, Name, int, const ItemStack& stack, Player player) {
  return kyr_util::check_position_protection(pos, player) ? 0 : stack.count;
}

// Frames of older worlds. They keep their item as a text or as a table.
ItemStack read_kept(const Value& kept) {
  // The text form is an item string such as "kyr_core:stick". In the table form a missing count
  // means 1.
  if (!kept.is_table()) return ItemStack::read(kept.text());
  ItemStack stack(Name(kept["name"].text()), kept["count"].whole(1), kept["wear"].whole());
  for (const auto& [key, value] : kept["meta"].entries()) stack.meta().set(key.text(), value.text());
  return stack;
}

void convert_old_frame(Pos pos, const Node& node) {
  // Swapping keeps the metadata, which is still needed below, and doesn't run on_construct, so the
  // list has to be given its size by hand.
  swap_node(pos, {"kyr_itemframes:item_frame", node.byte});
  inventory(pos).set_size("main", 1);
  // "item" just tells whether there is one; the item itself is read from "itemdata".
  if (!meta(pos).text("item").empty())
    inventory(pos).set("main", 1, read_kept(deserialize(meta(pos).text("itemdata"))));
  update_item_entity(pos);
}

void register_old_frames() {
  register_load_action({
      .name = "kyr_itemframes:update_legacy_item_frames",
      .label = "Update legacy item frames",
      .nodes = {"itemframes:frame"},
      .action = [](Pos pos, const Node& node, double) { convert_old_frame(pos, node); },
  });
  register_alias("itemframes:frame", "kyr_itemframes:item_frame");
  // Displays saved under an old name can still wake up, without glow. They go when their frame is
  // next updated.
  for (const OldDisplay& old : old_displays) {
    register_alias(old.name, old.now);
    register_entity(old.name, old.shows_maps ? map_entity_def(0) : item_entity_def(0));
  }
}

void load() {
  register_achievement("kyr_itemframes:glowframe",
      {
          .title = S("Glow and Behold!"),
          .description = S("Craft a glow item frame."),
          .icon = "kyr_itemframes_glow_item_frame.png",
          .craft = "kyr_itemframes:glow_item_frame",
          .type = "Advancement",
          .group = "Overworld",
      });
  register_old_frames();
  create_custom_frame({
      .name = "item_frame",
      .tiles = "kyr_itemframes_item_frame.png",
      .color = kyr_colors::WHITE,
      .ttframe = S("Can hold an item."),
      .description = S("Item Frame"),
  });
  create_custom_frame({
      .name = "glow_item_frame",
      .has_glow = true,
      .tiles = "kyr_itemframes_glow_item_frame.png",
      .color = kyr_colors::WHITE,
      .ttframe = S("Can hold an item and glows."),
      .description = S("Glowing Item Frame"),
  });
  constexpr Name s = "kyr_core:stick", frame = "kyr_itemframes:item_frame";
  register_shaped(frame, {{s, s, s}, {s, "kyr_mobitems:leather", s}, {s, s, s}});
  register_shapeless("kyr_itemframes:glow_item_frame", {"kyr_mobitems:glow_ink_sac", frame});
  // The list of nodes is read once, at this call, so the frames above have to be created first.
  // The action runs at every load and replaces displays that were lost or are out of date.
  register_load_action({
      .name = "kyr_itemframes:respawn_entities",
      .label = "Respawn item frame item entities",
      .nodes = all_frames(),
      .every_time = true,
      .action = [](Pos pos, const Node&, double) { update_item_entity(pos); },
  });
}

const Module module{
    "kyr_itemframes", {.needs = {"kyr_clock", "kyr_compass", "kyr_maps", "kyr_sounds", "kyr_util"}}, load};

}  // namespace

ItemDef item_frame_base() {
  const Text image = "kyr_itemframes_item_frame.png";
  // A board 12/16 wide and 1/16 thick at the +z side, where the wall is for byte 0. The byte turns
  // it for the other walls.
  const Boxes board{{-0.375, -0.375, 0.4375, 0.375, 0.375, 0.5}};
  return {
      .description = S("Item Frame"),
      .groups = {{"dig_immediate", 3}, {"deco_block", 1}, {"dig_by_piston", 1}, {"container", 1},
          {"supported_node_facedir", 1}},
      .inventory_image = image,
      .wield_image = image,
      .sounds = kyr_sounds::node_sound_defaults(),
      .placement_prediction = Text(""),
      .on_place = place,
      .draw = Draw::mesh,
      .tiles = {image},
      .mesh = "kyr_itemframes_itemframe1facedir.obj",
      .alpha = Alpha::opaque,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .selection_box = board,
      .collision_box = board,
      .on_construct = [](Pos pos) { inventory(pos).set_size("main", 1); },
      .on_destruct = [](Pos pos) { drop_generic_item(pos, get_node(pos)); },
      .on_rightclick = use,
      .on_timer = refresh,
      .allow_move = allow_move,
      .allow_put = allow_put_take,
      .allow_take = allow_put_take,
      .fields = {_tt_help(S("Can hold an item.")), on_rotate(rotate),
          _doc_items_longdesc(S("Item frames are decorative blocks in which items can be placed.")),
          _doc_items_usagehelp(
              S("Just place any item on the item frame. Use the item frame again to retrieve the item."))},
  };
}

// Changes looks, texts and light alone; the handlers stay those of the plain frame. The light here
// is the node's own and is separate from the glow of the display.
ItemDef glow_frame_base() {
  const Text image = "kyr_itemframes_glow_item_frame.png";
  ItemDef def = item_frame_base();
  def.description = S("Glowing Item Frame");
  def.inventory_image = image;
  def.wield_image = image;
  def.tiles = {image};
  def.mesh = "kyr_itemframes_glow_item_frame.obj";
  def.light_source = 1;
  def.fields.set(_tt_help(S("Can hold an item and glows.")));
  def.fields.set(_doc_items_longdesc(
      S("Glowing item frames are decorative blocks in which items can be placed and made to glow.")));
  return def;
}

void create_custom_frame(const Frame& frame) {
  // A frame for a module that the game lacks is no error and is skipped without a message.
  if (is_absent(frame.modname)) return;
  if (frame.name.empty()) return log_error("attempted to create an item frame WITHOUT a name!");
  if (frame.tiles.empty()) return log_error("No textures passed to Create_Custom_Frame!! Exiting frame creation.");
  const Name node = cat("kyr_itemframes:", frame.name);
  // Multiplies the texture by the colour. The brackets keep it one unit if it is combined with
  // others.
  const auto dyed = [&](const Text& texture) { return Text(cat("(", texture, "^[multiply:", frame.color, ")")); };
  create_custom_items(node, frame.has_glow);
  ItemDef def = frame.has_glow ? glow_frame_base() : item_frame_base();
  // Without an image of its own the frame keeps that of its kind, undyed.
  if (!frame.inv_wield_image.empty()) {
    def.inventory_image = dyed(frame.inv_wield_image);
    def.wield_image = def.inventory_image;
  }
  def.tiles = {dyed(frame.tiles)};
  def.description = frame.description;
  def.fields.set(_tt_help(frame.ttframe));
  // The leading colon lets another module register a name that starts with this module's prefix.
  register_node(cat(":", node), def);
  // Without this entry update_item_entity would refuse the node and log an error.
  update_frame_registry(frame.modname, node, frame.has_glow);
  doc::add_entry_alias("nodes", "kyr_itemframes:item_frame", "nodes", node);
}

void create_custom_items(Name node, bool has_glow) {
  const int shine = has_glow ? glow : 0;
  register_entity(cat(":", item_display(node)), item_entity_def(shine));
  register_entity(cat(":", map_display(node)), map_entity_def(shine));
  for (const Name display : {item_display(node), map_display(node)}) corvel::register_mvps_unmov(display);
}

void update_frame_registry(Name modname, Name node, bool has_glow) {
  // Checked again because this can be called by itself, without create_custom_frame.
  if (is_absent(modname)) return;
  Frames& frames = state->frames;
  (has_glow ? frames.glowing : frames.standard).push_back(node);
}

const Frames& frames_registered() { return state->frames; }

void drop_generic_item(Pos pos, const Node& node, Object clicker) {
  const ItemStack shown = inventory(pos).get("main", 1);
  // When the node is destroyed no clicker is given, so the item falls.
  if (!shown.empty() && !is_creative(clicker.name())) add_item(Vec(pos), shown);
  meta(pos).set("infotext", "");
  remove_item_entity(pos, node.name);
}

void update_item_entity(Pos pos, std::optional<Byte> given_facing) {
  const Node node = get_node(pos);
  if (!is_frame(node.name)) {
    const std::string update = "[kyr_itemframes] Update_Generic_Item:";
    std::string known;
    for (const Name frame : all_frames()) known += cat(" ", frame);
    log_error(update);
    log_error("Failed to find registered node:");
    log_error("Node name - ", node.name);
    log_error(update);
    log_error("Registry definition:", known);
    return;
  }
  // Comes before the check for an empty list, so that an emptied frame loses its display too.
  remove_item_entity(pos, node.name);
  const ItemStack shown = inventory(pos).get("main", 1);
  if (shown.empty()) return;
  const Byte facing = given_facing.value_or(node.byte);
  // 0.40625 towards the wall, just in front of the board, which begins at 0.4375.
  const Vec at = Vec(pos) + facing_direction(facing) * (6.5 / 16);
  // A map is recognised by the id in its metadata, not by its item name.
  const std::string& map = shown.meta().text(kyr_maps::id_key);
  Object display = add_entity(at, map.empty() ? item_display(node.name) : map_display(node.name), map);
  if (map.empty() && display) {
    const ItemDef* def = find_item(shown.name);
    display.set(_nodename, node.name.str());
    display.set(_texture, shown.name.str());
    display.set(_scale, def && def->wield_scale ? def->wield_scale->x : 1);
    show_item(display);
  }
  // Started even if no display could be added, so that another attempt follows after 40 seconds.
  if (!group(shown.name, "clock")) start_timer(pos, TIMER_INTERVAL);
  if (!display) return;
  // Facing 1 gives 360 - 90 = 270 degrees. This comes before turn(), which keeps the yaw it finds.
  display.set_yaw(2 * M_PI - facing * M_PI / 2);
  // A stored roll outside 0 to 7 is brought into that range and written back.
  const int roll = std::clamp(static_cast<int>(meta(pos).whole(roll_key)), 0, rolls - 1);
  meta(pos).set(roll_key, roll);
  turn(display, roll);
}

}  // namespace tarnwick::kyr_itemframes
