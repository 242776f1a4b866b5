// items.cpp: an empty map becomes one of the place where it is opened. A map held in the hand is shown on the screen.
#include "doc/doc.h"
#include "engine/client/seen.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_maps/parts.h"
#include "kyr_meshhand/kyr_meshhand.h"
#include "kyr_skins/kyr_skins.h"
#include "kyr_util/kyr_util.h"
#include "kyr_wieldview/kyr_wieldview.h"
#include "tt/tt.h"

namespace tarnwick::kyr_maps {
namespace {

// The two HUD elements of one player and the texture now on the screen. An empty texture means
// that the map is hidden.
struct View {
  int map = 0, marker = 0;
  std::string texture{};
};
struct State {
  std::map<std::string, View> views{};
};
PerGame<State> state;

bool is_map(const ItemStack& stack) { return !stack.empty() && group(stack.name, "filled_map"); }

// Uses up one empty map. If it was the last, the new map is returned in its place; otherwise the
// rest of the stack is returned and the new map goes to the player by give_or_drop. A node that
// answers the click itself comes first, and then no map is used.
Answer fill_map(ItemStack& stack, Object user, const Pointed& pointed) {
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, user, pointed)) return clicked;
  if (!settings().flag("enable_real_maps", true)) return {};
  const Player player(user);
  if (!player) return {};
  ItemStack map = create_map(player.pos());
  // A name given to the empty map passes to the filled one, and the description is built again to
  // take it in.
  if (const std::string& name = std::as_const(stack).meta().text("name"); !name.empty()) {
    map.meta().set("name", name);
    tt::reload_itemstack_description(map);
  }
  stack.take();
  if (stack.empty()) return map;
  give_or_drop(player, player.pos(), map);
  return stack;
}

// The recipe alone yields maps without an id. This takes the filled map from the grid, with its
// metadata, and gives it the count of the result, so one filled and one empty map become two maps
// with the same id. The rename is needed because the source may be one of the kinds held in a
// hand.
Answer copy(const ItemStack& result, const std::vector<ItemStack>& grid) {
  if (result.name != filled_map) return {};
  const auto source = std::ranges::find_if(grid, is_map);
  if (source == grid.end()) return {};
  ItemStack copied = *source;
  copied.rename(filled_map);
  copied.count = result.count;
  return copied;
}

// Registers one node for each skin, so that a held map is drawn with an arm that looks like the
// player's. The names end in the id of the hand, and update builds the same names, so both must
// change together.
void register_hand_maps(ItemDef def) {
  def.draw = Draw::mesh;
  def.alpha = Alpha::opaque;
  def.light_passes = true;
  def.placement_prediction = Text("");
  // Placing is replaced as well, so a click with such a map only reaches the node pointed at.
  def.on_place = def.on_secondary_use = [](ItemStack& stack, Object user, const Pointed& pointed) {
    return kyr_util::call_on_rightclick(stack, user, pointed);
  };
  const auto add = [&](const std::string& id, const std::string& texture, bool slim) {
    ItemDef own = def;
    own.tiles = {Text(texture)};
    own.mesh = slim ? "kyr_meshhand_female.b3d" : "kyr_meshhand.b3d";
    own.fields.add(kyr_meshhand::_kyr_hand_id(id));
    own.fields.add(kyr_wieldview::_kyr_wieldview_item(filled_map));
    own.fields.set(_doc_items_create_entry(false));
    const Name in_hand = cat(filled_map, "_", id);
    register_node(in_hand, own);
    doc::add_entry_alias("craftitems", filled_map, "nodes", in_hand);
  };
  const std::vector<kyr_skins::HandSkin> skins = kyr_skins::get_skin_list();
  for (const auto& skin : skins) add(skin.id, skin.texture, skin.slim_arms);
  // Without skins there is still one kind, under the id "hand".
  if (skins.empty()) add("hand", "character.png", false);
}

// The screen

struct Marker {
  std::string image;
  int x, z;
};
// Keeps the marker within the map. Only x and z count: a player far above or below still gets the
// arrow, and one beyond an edge gets the dot at the nearest point of it.
Marker marker_of(Player player, Pos low, Pos high) {
  const Pos at = node_at(player.pos());
  const int x = std::clamp(at.x, low.x, high.x), z = std::clamp(at.z, low.z, high.z);
  if (x != at.x || z != at.z) return {"kyr_maps_player_dot.png", x, z};
  // Rounds the yaw to the nearest quarter turn. The remainder of a negative number is negative in
  // C++, hence the added 4: a yaw of -1.6 rounds to -1, which becomes 3 and turns the arrow by 270
  // degrees.
  const int quarters = (static_cast<int>(std::floor(player.yaw() / (M_PI / 2) + 0.5)) % 4 + 4) % 4;
  return {cat("kyr_maps_player_arrow.png^[transformR", quarters * 90), x, z};
}

// Clearing the texture makes update set the picture again when the same map is next held.
void hide(Player player, View& view) {
  for (const int id : {view.map, view.marker})
    if (HudElement* element = find_hud(player, id)) element->content = "blank.png";
  view.texture.clear();
}

// Brings the screen in line with the held item. A map whose picture is not ready counts as no map,
// and since this runs at every step, the picture appears once load_map_item gives a texture.
void update(Player player, View& view) {
  ItemStack held = player.wielded();
  const Loaded loaded = is_map(held) ? load_map_item(held) : Loaded{"", true};
  if (loaded.texture.empty()) {
    if (!view.texture.empty()) hide(player, view);
    return;
  }
  const ItemStack hand = player.inventory().get("hand", 1);
  const std::string *own = hand.empty() ? nullptr : hand.def().fields[kyr_meshhand::_kyr_hand_id],
                    *shown = held.def().fields[kyr_meshhand::_kyr_hand_id];
  // Swaps the held map for the kind that fits the player's hand. The ids are compared first, so
  // the inventory is written only when the kind is wrong.
  if (own && (!shown || *own != *shown)) {
    held.rename(cat(filled_map, "_", *own));
    player.set_wielded(held);
  }
  if (view.texture != loaded.texture) {
    view.texture = loaded.texture;
    // The background is 140 wide: 128 for the map and a border of 6 on each side.
    if (HudElement* element = find_hud(player, view.map))
      element->content = cat("[combine:140x140:0,0=kyr_maps_map_background.png:6,6=", loaded.texture);
  }
  const auto low = read_pos(held.meta().text(low_key)), high = read_pos(held.meta().text(high_key));
  HudElement* element = find_hud(player, view.marker);
  if (!low || !high || !element) return;
  const Marker marker = marker_of(player, node_at(*low), node_at(*high));
  element->content = marker.image;
  // Offsets are doubled because the elements are drawn at twice their size. The map is centred on
  // the anchor, so x counts from its middle, 64 nodes from low. It stands above the anchor, so y
  // is negative: at the northern edge it is -134 * 2 = -268, at the southern one (127 - 134) * 2 =
  // -14.
  element->offset_x = (marker.x - low->x - 64) * 2;
  element->offset_y = (high->z - marker.z - 134) * 2;
}

// Players have a view only between joining and leaving; others are passed over.
void update_view(Player player) {
  if (const auto view = state->views.find(player.name()); view != state->views.end()) update(player, view->second);
}

}  // namespace

void register_map_items() {
  register_craftitem(empty_map,
      {
          .description = S("Empty Map"),
          .inventory_image = "kyr_maps_map_empty.png",
          .stack_max = 64,
          .on_place = fill_map,
          .on_secondary_use = fill_map,
          .fields =
              {_doc_items_longdesc(S(
                   "Empty maps are not useful as maps, but they can be stacked and turned to maps which can be used.")),
                  _doc_items_usagehelp(S("Rightclick to create a filled map. It stacks only with its own copies."))},
      });
  const Text image = "kyr_maps_map_filled.png^(kyr_maps_map_filled_markings.png^[colorize:#000000)";
  const ItemDef filled{
      .description = S("Map"),
      .groups = {{"not_in_creative_inventory", 1}, {"filled_map", 1}, {"tool", 1}},
      .inventory_image = image,
      .stack_max = 64,
      .fields = {_tt_help(S("Shows a map image.")),
          _doc_items_longdesc(S("When created, the map saves the nearby area as an image that can be viewed any time "
                                "by holding the map.")),
          _doc_items_usagehelp(S("Hold the map in your hand. This will display a map on your screen."))},
  };
  register_craftitem(filled_map, filled);
  register_hand_maps(filled);

  constexpr Name p = "kyr_core:paper";
  register_shaped(empty_map, {{p, p, p}, {p, "group:compass", p}, {p, p, p}});
  register_shapeless(cat(filled_map, " 2"), {"group:filled_map", empty_map});
  on_craft.add([](const ItemStack& result, Player, const std::vector<ItemStack>& grid, Inventory&) {
    return copy(result, grid);
  });
  // The preview uses the same function as the craft itself, so both show the same map.
  on_craft_predict.add([](const ItemStack& result, Player, const std::vector<ItemStack>& grid, Inventory&) {
    return copy(result, grid);
  });
  // A map that becomes an object in the world loses the kind made for one player's hand and is the
  // plain one again.
  add_item.wrap([](auto previous, Vec pos, const ItemStack& stack) {
    if (!is_map(stack)) return previous(pos, stack);
    ItemStack plain = stack;
    plain.rename(filled_map);
    return previous(pos, plain);
  });
  tt::register_priority_snippet([](Name, const ToolCaps*, const ItemStack* stack) -> std::optional<tt::Line> {
    if (!stack || !is_map(*stack) || stack->meta().text(id_key).empty()) return {};
    return tt::Line{cat("#", stack->meta().text(id_key)), kyr_colors::GRAY};
  });
}

void register_map_view() {
  on_join.add([](Player player) {
    const HudElement element{.x = 0.75, .y = 0.8, .name = "Map", .content = "blank.png", .scale_x = 2, .scale_y = 2};
    HudElement map = element;
    map.align_y = -1;
    // The order matters: the ids fill map and then marker in View.
    state->views[player.name()] = {add_hud(player, map), add_hud(player, element)};
  });
  on_leave.add([](Player player) { state->views.erase(player.name()); });
  on_step.add([](double) {
    for (const Player player : players()) update_view(player);
  });
  on_glance.add(update_view);
}

}  // namespace tarnwick::kyr_maps
