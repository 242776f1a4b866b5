// pumpkins.cpp: pumpkins are carved with shears. Carved ones are worn, or wake golems.
#include "kyr_armor/kyr_armor.h"
#include "kyr_farming/parts.h"
#include "mobs_yrm/mobs_yrm.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_farming {
namespace {

// The carved one and its stem are needed in several functions below, and the recipes use the same
// names, so they are kept in one place.
constexpr Name pumpkin = "kyr_farming:pumpkin", carved = "kyr_farming:pumpkin_face",
               lantern = "kyr_farming:pumpkin_face_light", seeds = "kyr_farming:pumpkin_seeds",
               stem = "kyr_farming:pumpkintige_unconnect";
constexpr const char* connected_stem = "kyr_farming:pumpkintige_linked";

// Whoever wears one looks through its eyes. The crosshair would lie below the picture, so it gets a stand-in.
struct State {
  // The picture and the crosshair of each wearer, in this order, by the numbers that add_hud gave.
  // Who isn't in here has no view to take away.
  std::map<Object, std::pair<int, int>> views;
};
PerGame<State> state;

// Does nothing for somebody without a view, so it can be called for any player who dies, whatever
// they wear.
void hide_view(Object wearer) {
  const auto view = state->views.find(wearer);
  if (view == state->views.end()) return;
  remove_hud(Player(wearer), view->second.first);
  remove_hud(Player(wearer), view->second.second);
  state->views.erase(view);
}

void show_view(Object wearer) {
  const Player player(wearer);
  // A wearer that is no player has no screen to draw on.
  if (!player) return;
  // Takes away an older view first. Otherwise a second call would overwrite its numbers, and the
  // old picture could no longer be removed.
  hide_view(wearer);
  const HudElement middle{.x = 0.5, .y = 0.5};
  HudElement face = middle, crosshair = middle;
  face.name = "you look through a pumpkin";
  face.content = "kyr_farming_pumpkin_hud.png";
  face.scale_x = -101;
  face.scale_y = -101;
  face.z_index = -200;
  crosshair.content = "crosshair.png";
  // Higher than the -200 of the face, so the crosshair is drawn over it and not hidden.
  crosshair.z_index = -100;
  // Values in braces are evaluated from left to right, so the face is added first and lands in
  // first.
  state->views[wearer] = {add_hud(player, face), add_hud(player, crosshair)};
}

// Called whenever a carved pumpkin or a lantern is set, as either may be the last piece of a
// golem.
void wake_golems(Pos pos) {
  mobs_yrm::check_iron_golem_summon(pos);
  mobs_yrm::check_snow_golem_summon(pos);
}

List<Tile> tiles(Text front) {
  const Tile top = "farming_pumpkin_top.png", side = "farming_pumpkin_side.png";
  // Top and bottom share a picture, and the front comes last. The facing byte turns the whole
  // block, so the front can look to any side.
  return {top, top, side, side, side, front};
}

// The common base of the plain, the carved and the glowing pumpkin. Each caller gets its own copy,
// so changes to one don't reach the others.
ItemDef pumpkin_def() {
  return {
      .description = S("Pumpkin"),
      .groups = {{"handy", 1}, {"axey", 1}, {"plant", 1}, {"building_block", 1}, {"dig_by_piston", 1},
          {"dig_immediate_piston", 1}, {"pumpkin", 1}, {"rover_takable", 1}, {"compostability", 65}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .tiles = tiles("farming_pumpkin_side.png"),
      .byte_kind = ByteKind::facing,
      .fields = {_kyr_hardness(1), _kyr_blast_resistance(1), on_rotate(screwdriver::rotate_simple)},
  };
}

void register_carved() {
  ItemDef def = pumpkin_def();
  def.description = S("Carved Pumpkin");
  def.tiles = tiles("farming_pumpkin_face.png");
  // Added to the groups of the plain pumpkin, so it stays a block that can be dug and placed while
  // the armor accepts it too.
  for (const Name group : {Name("armor"), Name("non_combat_armor"), Name("armor_head"), Name("non_combat_armor_head")})
    def.groups.add({group, 1});
  def.on_secondary_use = kyr_armor::equip_on_use;
  def.on_construct = wake_golems;
  // A pumpkin may be carved while its stem is still bent to it, so the stem must also straighten
  // when the carved one goes.
  def.after_destruct = straighten_stems(stem, connected_stem);
  // show_view and hide_view belong together here: putting it on and taking it off must both be
  // told, or the picture would stay on the screen.
  for (const FieldValue& field :
      {kyr_armor::_kyr_armor_element("head"), kyr_armor::_kyr_armor_texture("kyr_farming_pumpkin_face.png"),
          kyr_armor::_kyr_armor_mob_range_mob("mobs_yrm:rover"), kyr_armor::_kyr_armor_mob_range_factor(0),
          kyr_armor::_on_equip(show_view), kyr_armor::_on_unequip(hide_view),
          _doc_items_longdesc(S(
              "A carved pumpkin is a decorative block that can be used to summon snow and iron "
              "golems. Snow golems melt in water and in the rain. It can also be worn as a helmet. It is "
              "made from shearing a pumpkin."))})
    def.fields.add(field);
  register_node(carved, def);
}

void register_lantern() {
  ItemDef def = pumpkin_def();
  def.description = S("Jack o'Lantern");
  // Replaces the groups and doesn't add to them, so the lantern is no longer a plant and can't be
  // composted.
  def.groups = {{"handy", 1}, {"axey", 1}, {"pumpkin", 1}, {"building_block", 1}, {"dig_by_piston", 1}};
  def.tiles = tiles("farming_pumpkin_face_light.png");
  def.light_passes = true;
  def.light_source = 14;
  def.ground_content = false;
  def.on_construct = wake_golems;
  def.fields.add(_doc_items_longdesc(
      S("A jack o'lantern is a traditional Halloween decoration made from a pumpkin. It glows brightly.")));
  register_node(lantern, def);
}

// Covers the moments when nobody puts the pumpkin on or off: joining, dying and leaving.
void register_views() {
  on_join.add([](Player player) {
    // on_leave has dropped the view, so it is built anew from what lies in slot 2 of the armor.
    if (player.inventory().get("armor", 2).name == carved) show_view(player);
  });
  on_die.add([](Player player) {
    // With kyr_keepInventory the pumpkin stays on the head, and so does its view.
    if (!settings().flag("kyr_keepInventory", false)) hide_view(player);
  });
  // Only the entry is erased: the screen goes with the player, so there is nothing left to remove
  // from it.
  on_leave.add([](Player player) { state->views.erase(player); });
}

}  // namespace

// Follows the same path as the melons, then adds what can be made of a pumpkin. The seeds plant
// "kyr_farming:pumpkin_1", which is the prefix of the stem below with the first number.
void load_pumpkins() {
  register_seeds({seeds, S("Pumpkin Seeds"), "kyr_farming_pumpkin_seeds.png",
      S("Grows into a pumpkin stem which in turn grows pumpkins. Chickens like pumpkin seeds."),
      S("Place the pumpkin seeds on farmland (which can be created with a hoe) to plant a pumpkin stem. Pumpkin stems "
        "grow in sunlight and grow faster on hydrated farmland. When mature, the stem attempts to grow a pumpkin next "
        "to it. Rightclick an animal to feed it pumpkin seeds."),
      "kyr_farming:pumpkin_1"});
  const Drop stem_drop = seeds_of_stem(seeds);
  const Text image = "kyr_farming_pumpkin_stem_disconnected.png";
  register_stem({"kyr_farming:pumpkin_", S("Premature Pumpkin Stem"),
      S("Pumpkin stems grow on farmland in 8 stages. On hydrated farmland, the growth is a bit quicker. Mature pumpkin "
        "stems are able to grow pumpkins."),
      image, "plant_pumpkin_stem", stem, stem_drop, 5.8017});
  register_views();
  // A copy with the help for the plain block. The carved one and the lantern start from
  // pumpkin_def again and bring their own text.
  ItemDef block = pumpkin_def();
  block.fields.add(_doc_items_longdesc(S(
      "A pumpkin is a decorative block. It can be carved with shears to obtain a carved pumpkin and pumpkin seeds.")));
  block.fields.add(
      _doc_items_usagehelp(S("To carve a pumpkin, use the shears on the side you want the face to appear.")));
  // stem and connected_stem are the same constants that register_carved hands to straighten_stems.
  // If they differed, stems would stay bent after a carved pumpkin has gone.
  add_gourd({
      .stem = stem,
      .connected_stem = connected_stem,
      .stem_def = mature_stem_def(S("Mature Pumpkin Stem"), "pumpkin", image),
      .stem_drop = stem_drop,
      .gourd = pumpkin,
      .gourd_def = block,
      .interval = 5.8018,
      .chance = 35,
      .connected_texture = "kyr_farming_pumpkin_stem_connected.png^[colorize:#FFA800:127",
  });
  register_carved();
  register_lantern();
  // The carved pumpkin lies above the torch; a plain one doesn't fit this recipe.
  register_shaped(lantern, {{carved}, {"kyr_torches:torch"}});
  register_shaped("kyr_farming:pumpkin_seeds 4", {{pumpkin}});
  register_food({
      .name = "kyr_farming:pumpkin_pie",
      .description = S("Pumpkin Pie"),
      .image = "kyr_farming_pumpkin_pie.png",
      .groups = {{"food", 2}, {"eatable", 8}, {"compostability", 100}},
      .points = 8,
      .saturation = 4.8,
      .longdesc = S("A pumpkin pie is a tasty food item which can be eaten."),
  });
  register_shapeless("kyr_farming:pumpkin_pie", {pumpkin, "kyr_core:sugar", "kyr_throwing:egg"});
}

}  // namespace tarnwick::kyr_farming
