// items.cpp: the shields themselves, plain and in the colours and patterns of banners.
#include "kyr_banners/kyr_banners.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_shields/parts.h"
#include "kyr_tools/kyr_tools.h"
#include "kyr_wieldview/kyr_wieldview.h"
#include "tt/tt.h"

namespace tarnwick::kyr_shields {
namespace {

// Under pattern_key a shield's metadata holds its finished texture: paint writes it, and
// texture_of prefers it to the colour.
constexpr const char *plain = "kyr_shield_base_nopattern.png",
                     *pattern_key = "kyr_shields:shield_custom_pattern_texture";
constexpr Field<Text> _shield_color{"_shield_color"};

struct Colored {
  const char *id, *description;
};
// Each id is used three times: in the name of the shield, in that of the banner it is crafted
// with, and to find the overlay in kyr_banners::colors. An id without a match there registers no
// shield.
constexpr Colored colored_shields[] = {
    {"white", "White Shield"},
    {"grey", "Grey Shield"},
    {"silver", "Light Grey Shield"},
    {"black", "Black Shield"},
    {"red", "Red Shield"},
    {"yellow", "Yellow Shield"},
    {"green", "Green Shield"},
    {"cyan", "Cyan Shield"},
    {"blue", "Blue Shield"},
    {"magenta", "Magenta Shield"},
    {"orange", "Orange Shield"},
    {"purple", "Purple Shield"},
    {"brown", "Brown Shield"},
    {"pink", "Pink Shield"},
    {"lime", "Lime Shield"},
    {"light_blue", "Light Blue Shield"},
};

ItemDef shield_def() {
  return {
      .description = S("Shield"),
      .groups = {{"shield", 1}, {"weapon", 1}, {"enchantability", -1}, {"offhand_item", 1}},
      .inventory_image = "kyr_shield.png",
      .wield_scale = {{2, 2, 2}},
      .stack_max = 1,
      .sounds = {.breaks = {"default_tool_breaks"}},
      .fields = {_doc_items_longdesc(S("A shield is a tool used for protecting the player against attacks.")),
          _doc_items_usagehelp(S("Hold the place key and look at the attacker (“keys place”; “keys” lets go).")),
          _repair_material({"group:wood"}), kyr_wieldview::_kyr_wieldview_item(Name())},
  };
}

// The overlay goes into the definition as well as into the image, because texture_of needs it
// later to tint the shield on the arm. Each call changes its own copy of shield_def.
void register_colored(const Colored& shield, const char* overlay) {
  const std::string name = cat("kyr_shields:shield_", shield.id);
  ItemDef def = shield_def();
  def.description = S(shield.description);
  def.groups.add({"not_in_creative_inventory", 1});
  def.inventory_image = cat("kyr_shield.png^(kyr_shield_item_overlay.png^[colorize:", overlay, ")");
  def.fields.add(_shield_color(overlay));
  register_tool(name, def);
  const Name banner = cat("kyr_banners:banner_item_", shield.id);
  register_shapeless(name, {"kyr_shields:shield", banner});
  // An enchanted shield is an item with another name, so it needs a recipe of its own to be
  // coloured.
  register_shapeless(cat(name, "_enchanted"), {"kyr_shields:shield_enchanted", banner});
}

// Each image of a banner has a twin in the shape of a shield.
std::string shield_texture(std::string texture) {
  constexpr const char* base = "kyr_shield_base_nopattern.png^kyr_shield_pattern_base.png";
  // The order counts, since each replacement works on the result of the one before. Whole file
  // names come first: the third pair would otherwise turn kyr_banners_base_inverted.png into
  // kyr_shield_pattern_base_inverted.png before its own pair is tried.
  constexpr const char* twins[][2] = {{"kyr_banners_base_inverted.png", base}, {"kyr_banners_banner_base.png", base},
      {"kyr_banners_base", "kyr_shield_pattern_base"}, {"kyr_banners", "kyr_shield_pattern"}};
  for (const auto& [of_banner, of_shield] : twins) texture = replace_all(texture, of_banner, of_shield);
  return texture;
}

// A banner lends the shield its colour and patterns, and the shield keeps all that it remembers.
Answer paint(const ItemStack& result, Player, const std::vector<ItemStack>& grid) {
  // The underscore leaves out the plain shield. The name of the enchanted plain one passes here,
  // but without a banner in the grid it is turned away below.
  if (!contains(result.name.text(), "kyr_shields:shield_")) return {};
  const auto is_banner = [](const ItemStack& stack) { return contains(stack.name.text(), "kyr_banners:banner"); };
  const auto is_shield = [](const ItemStack& stack) { return !stack.empty() && group(stack.name, "shield"); };
  const auto shield = std::ranges::find_if(grid, is_shield);
  const auto banner = std::ranges::find_if(grid, is_banner);
  if (shield == grid.end() || banner == grid.end()) return {};
  // Starts from the shield in the grid and not from the result, which knows nothing of its
  // metadata; turn_into then gives it the name of the result.
  ItemStack painted = shield->peek();
  // A banner without layers writes no texture, which leaves texture_of to fall back on the colour
  // in the definition.
  if (const kyr_banners::Layers layers = kyr_banners::layers_of(*banner); !layers.empty()) {
    const std::string texture = kyr_banners::make_banner_texture(kyr_banners::color_reverse(banner->name), layers);
    painted.meta().set(pattern_key, shield_texture(texture));
    kyr_banners::set_layers(painted, layers);
  }
  kyr_enchanting::turn_into(painted, result.name);
  return painted;
}

std::optional<tt::Line> pattern_snippet(Name item, const ToolCaps*, const ItemStack* stack) {
  // Layers belong to a single stack, so there is no line when just the item is described.
  if (!stack || !group(item, "shield")) return {};
  const kyr_banners::Layers layers = kyr_banners::layers_of(*stack);
  if (layers.empty()) return {};
  return tt::Line{kyr_banners::make_advanced_banner_description("", layers).substr(1), ""};
}

// On an arm
struct Place {
  Hand hand;
  bool raised;
  Vec pos, rotation;
};
// One row for each hand and pose. For a pair without a row, attach would fasten nothing, and
// step_entity removes a shield that has no parent.
constexpr Place places[] = {
    {off_hand, true, {-9, 4, 0.5}, {80, 100, 0}},
    {main_hand, true, {-8, 4, -2.5}, {80, 80, 0}},
    {off_hand, false, {-3, -5, 0}, {0, 180, 0}},
    {main_hand, false, {3, -5, 0}, {0, 0, 0}},
};
constexpr Name entity = "kyr_shields:shield_entity";
constexpr Field<bool> _blocking{"_blocking"};
constexpr Field<int> _shield_number{"_shield_number"};
constexpr Field<std::string> _texture_copy{"_texture_copy"};
struct Shown {
  // Indexed by Hand itself, which is 1 or 2, so there are three elements and the first stays
  // unused.
  Object by_hand[main_hand + 1];
};
constexpr Field<Shown> shown{"kyr_shields:shields"};

// Also notes the pose in _blocking, by which show can tell whether the shield has to be attached
// anew.
void attach(Object shield, Player player, Hand hand, bool raised) {
  const Name arm = hand == off_hand ? Name("Arm_Left") : Name("Arm_Right");
  for (const Place& place : places)
    if (place.hand == hand && place.raised == raised) shield.attach(player, arm, place.pos, place.rotation);
  shield.set(_blocking, raised);
}

std::string texture_of(const ItemStack& stack) {
  std::string texture = plain;
  // A stored pattern comes first, then the colour of the definition, then the plain image. A red
  // shield without a pattern gets the plain image with a tinted pattern base laid over it.
  if (stack.name != "kyr_shields:shield" && stack.name != "kyr_shields:shield_enchanted") {
    const std::string& pattern = stack.meta().text(pattern_key);
    const Text* color = stack.def().fields[_shield_color];
    if (!pattern.empty()) texture = pattern;
    else if (color) texture = cat(plain, "^(kyr_shield_pattern_base.png^[colorize:", *color, ")");
  }
  return kyr_enchanting::is_enchanted(stack.name) ? texture + kyr_enchanting::overlay : texture;
}

void step_entity(Object self) {
  const Player bearer = self.parent();
  if (!bearer) return self.remove();
  // Looks at what the hand holds now, so that changing one shield for another gives the same
  // entity a new texture.
  const std::string texture = texture_of(held_in(bearer, static_cast<Hand>(self[_shield_number].value_or(main_hand))));
  std::string& last = self.get(_texture_copy);
  // The properties change only when the texture does, not at each step.
  if (last == texture) return;
  last = texture;
  self.change_properties([&](Properties& p) { p.textures = {texture}; });
}

}  // namespace

void load_items() {
  constexpr Name wood = "group:wood";
  register_tool("kyr_shields:shield", shield_def());
  register_shaped("kyr_shields:shield", {{wood, "kyr_core:iron_ingot", wood}, {wood, wood, wood}, {"", wood, ""}});
  for (const Colored& shield : colored_shields)
    for (const kyr_banners::Color& color : kyr_banners::colors)
      if (std::string_view(color.id) == shield.id) register_colored(shield, color.overlay);
  // The same function serves the preview and the craft itself, so both show the same shield.
  on_craft.add(paint);
  on_craft_predict.add(paint);
  tt::register_snippet(pattern_snippet);
  for (const Name id : enchantments) kyr_enchanting::enchantments()[id].secondary.add("shield");
}

void load_entity() {
  register_entity(entity,
      EntityDef{
          .properties =
              {
                  .collides_with_objects = false,
                  .pointable = false,
                  .visual = Visual::mesh,
                  .visual_size = {{1, 1, 1}},
                  .mesh = "kyr_shield.obj",
                  .textures = {plain},
              },
          .on_step = step_entity,
      });
}

// Called for both hands at each step, so it must do nothing when nothing has changed. The third
// argument is the hand that blocks, or the zero Hand when none does, which equals neither hand. A
// new entity is attached lowered first, which also sets _blocking; if it should be raised, the
// next call does that.
void show(Player player, Hand hand, Hand blocking) {
  Object& shield = player.get(shown).by_hand[hand];
  if (!wielding_shield(player, hand)) return shield.remove();
  const bool raised = blocking == hand;
  if (!shield) {
    shield = add_entity(player.pos(), entity);
    shield.set(_shield_number, hand);
    attach(shield, player, hand, false);
  } else if (raised != shield[_blocking]) {
    attach(shield, player, hand, raised);
  }
}

// Changes the pose alone. The hand stored as blocking stays as it is, and decide settles that.
void lower(Player player) {
  for (const Hand hand : {off_hand, main_hand})
    if (const Object shield = player.get(shown).by_hand[hand]) attach(shield, player, hand, false);
}
// Nothing here looks at the inventory: while a hand still holds a shield, the next show puts one
// up again.
void hide(Player player) {
  for (Object shield : player.get(shown).by_hand) shield.remove();
}

}  // namespace tarnwick::kyr_shields
