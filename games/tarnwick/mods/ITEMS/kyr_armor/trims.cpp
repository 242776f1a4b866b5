// trims.cpp: patterns on armour, in the colours of minerals, and the templates that they are made with.
#include "kyr_armor/parts.h"
#include "tt/tt.h"

namespace tarnwick::kyr_armor {
namespace {

// Registers the smithing templates with their recipes and puts trims on armour. A trim lives in
// the stack's metadata as two texture texts, one for the worn look and one for the inventory, and
// the tooltip reads its name back out of the first. reload_picture joins dye and trim into the
// inventory picture and must run after either has changed.
constexpr Name diamond = "kyr_core:diamond";

// Diamonds around one thing, or around two.
void register_template(const std::string& output, Name middle, Name top = diamond) {
  register_shaped(output, {{diamond, top, diamond}, {diamond, middle, diamond}, {diamond, diamond, diamond}});
}

std::optional<tt::Line> tooltip(Name, const ToolCaps*, const ItemStack* stack) {
  if (!stack || !is_trimmed(*stack)) return {};
  const std::string& overlay = stack->meta().text(trim_overlay_key);
  // The name lies between the bracket and the first underscore, so ^(silence_ and what follows
  // gives Silence. A trim name with an underscore would be cut short here.
  const std::size_t begin = overlay.find('(') + 1;
  std::string name = overlay.substr(begin, overlay.find('_', begin) - begin);
  if (!name.empty()) name[0] = upper(name.substr(0, 1))[0];
  return tt::Line{cat("Upgrade:\n ", name, " Armor Trim")};
}

}  // namespace

void load_trims() {
  for (const char* overlay : trims::overlays) {
    const std::string name = cat("kyr_armor:", overlay);
    register_craftitem(name,
        ItemDef{
            .description = S("Smithing Template '@1'", trims::translation(overlay)),
            .inventory_image = cat(overlay, "_armor_trim_smithing_template.png"),
            .fields = {_doc_items_longdesc(S(
                "At a smithing table it trims a piece of armor, together with a precious "
                "material."))},
        });
    // Copies a template: one template, one cobble and seven diamonds give two.
    register_template(cat(name, " 2"), "kyr_core:cobble", name);
  }
  register_template("kyr_armor:eye", "kyr_end:ender_eye", "kyr_end:ender_eye");
  register_template("kyr_armor:ward", "kyr_core:apple_gold_enchanted");
  register_template("kyr_armor:snout", "kyr_core:goldblock");
  register_template("kyr_armor:silence", "kyr_armor:ward");
  register_template("kyr_armor:wayfinder", "kyr_maps:empty_map");
  tt::register_snippet(tooltip);
}

Text trims::translation(const char* overlay) { return S(overlay); }
bool trims::is_template(Name item) {
  return std::ranges::any_of(overlays, [item](const char* overlay) { return item == cat("kyr_armor:", overlay); });
}

// Leaves the stack as it is when the element or mineral is unknown, the piece has no worn texture
// or it is blacklisted.
void trim(ItemStack& stack, const std::string& trim, const std::string& mineral) {
  const Name* key = stack.def().fields[_kyr_armor_element];
  const auto element = key ? std::ranges::find(elements, *key, &Element::key) : std::end(elements);
  const auto color = std::ranges::find(trims::colors, mineral, &trims::Mineral::name);
  if (element == std::end(elements) || color == std::end(trims::colors)) return;
  if (!stack.def().fields[_kyr_armor_texture] || is_blacklisted(stack.name)) return;
  // Closes the bracket that both texts below open, so the tint stays on the trim and off the
  // armour beneath.
  const std::string tinted = cat(".png^[colorize:", color->color, ":150)");
  stack.meta().set(trim_overlay_key, cat("^(", trim, "_", element->name, tinted));
  stack.meta().set(trim_image_key, cat("^(", element->name, "_trim", tinted));
  reload_picture(stack);
}

bool is_trimmed(const ItemStack& stack) { return !stack.meta().text(trim_overlay_key).empty(); }
// The elytra has both an armour element and a worn texture, so the field tests in trim would let
// it through.
bool is_blacklisted(Name item) { return item == "kyr_armor:elytra" || item == "kyr_armor:elytra_enchanted"; }

void reload_picture(ItemStack& stack) {
  if (!stack.has_meta() || !stack.def().fields[_kyr_armor_element]) return;
  Metadata& own = stack.meta();
  const std::string color = own.text(color_key), trim = own.text(trim_image_key);
  const bool is_plain = color.empty() && trim.empty();
  // Starts from the definition's picture and not the stored one, so repeated calls don't pile up
  // layers. The trim follows the dye and keeps its mineral colour.
  own.set(inventory_image_key, is_plain ? "" : cat(dyed(stack.def().inventory_image.str(), color), trim));
}

}  // namespace tarnwick::kyr_armor
