// leather.cpp: leather armour takes any colour, and water takes it out again.
#include "kyr_armor/parts.h"
#include "kyr_colors/kyr_colors.h"
#include "tt/tt.h"

namespace tarnwick::kyr_armor {
namespace {

// Keeps a leather piece's colour as text in its metadata and rebuilds picture and description from
// it. Crafting with a dye and the chat command both end in colorize_leather_armor, which mixes the
// new colour with the old; washing removes the entry again. The worn look is built from the same
// entry whenever it is asked for, so a change of colour needs no new item. Both changing functions
// work on a copy and answer with it, and the caller has to put that copy where the old stack was.
struct Dye {
  Name item;
  const char* color;
};
constexpr Dye dyes[] = {
    {"kyr_dye:red", "#951d1d"},
    {"kyr_dye:blue", "#2a2c94"},
    {"kyr_dye:cyan", "#0d7d8e"},
    {"kyr_dye:dark_grey", "#363a3f"},
    {"kyr_dye:grey", "#818177"},
    {"kyr_dye:black", "#020307"},
    {"kyr_dye:yellow", "#f2b410"},
    {"kyr_dye:dark_green", "#495d20"},
    {"kyr_dye:magenta", "#ae2ea4"},
    {"kyr_dye:orange", "#e36501"},
    {"kyr_dye:violet", "#681ba1"},
    {"kyr_dye:brown", "#623b1a"},
    {"kyr_dye:pink", "#d66691"},
    {"kyr_dye:green", "#60ad13"},
    {"kyr_dye:lightblue", "#1f8eca"},
    {"kyr_dye:white", "#d1d7d8"},
};

bool is_leather(const ItemStack& stack) { return !stack.empty() && group(stack.name, "armor_leather"); }
constexpr std::uint32_t opaque = 0xFF000000;

// The piece and the dye that lie in the grid; nothing when anything else does.
std::optional<Answer> dye_in(const std::vector<ItemStack>& grid) {
  // The outer optional says whether the grid is one leather piece and one dye at all; the inner
  // answer is empty when it is but the colouring is refused.
  const ItemStack *piece = nullptr, *dye = nullptr;
  for (const ItemStack& stack : grid) {
    if (stack.empty()) continue;
    // Points at the variable that this stack should fill, so that one test below catches both a
    // foreign item and a second piece or dye.
    const ItemStack** is = is_leather(stack) ? &piece : group(stack.name, "dye") ? &dye : nullptr;
    if (!is || *is) return {};
    *is = &stack;
  }
  if (!piece || !dye) return {};
  const auto known = std::ranges::find(dyes, dye->name, &Dye::item);
  return known == std::end(dyes) ? Answer() : colorize_leather_armor(piece->peek(), known->color);
}

// The recipe names a new piece; what comes out is the one in the grid, with all that it remembers.
Answer craft(const ItemStack& result, Player, const std::vector<ItemStack>& grid) {
  if (!is_leather(result)) return {};
  const auto answer = dye_in(grid);
  if (!answer) return {};
  // A refused colouring, such as a dye missing from the table or a colour that the piece has
  // already, becomes an empty stack instead of no answer, so the recipe's uncoloured piece is not
  // passed on.
  return *answer ? *answer : Answer(ItemStack());
}

CommandAnswer color_leather(const std::string& caller, const std::string& parameter) {
  Player player = find_player(caller);
  if (!player) return {false, S("Player isn't online")};
  const ItemStack held = player.wielded();
  if (!is_leather(held)) return {false, S("Not leather armor.")};
  if (parameter == "wash") {
    // Washing answers nothing only for what is not leather, and the test above has ruled that out.
    player.set_wielded(*wash_leather_armor(held));
    return {true, S("Washed.")};
  }
  const auto color = read_color(parameter);
  if (!color) return {false, S("Invalid color")};
  const std::string text = color_text(*color | opaque);
  if (const Answer colored = colorize_leather_armor(held, text)) player.set_wielded(*colored);
  return {true, S("Done: @1", text)};
}

std::optional<tt::Line> tooltip(Name, const ToolCaps*, const ItemStack* stack) {
  if (!stack || !is_leather(*stack)) return {};
  const std::string& color = stack->meta().text(color_key);
  if (color.empty()) return {};
  return tt::Line{colored(kyr_colors::GRAY, cat("Dyed: ", color)), ""};
}

}  // namespace

void load_leather() {
  for (const Element& element : elements)
    for (const char* ending : {"", "_enchanted"}) {
      const Name piece = cat("kyr_armor:", element.name, "_leather", ending);
      // Output and ingredient are the same item, so the recipe alone would lose colour and
      // enchantments; craft supplies the real result.
      register_shapeless(piece, {piece, "group:dye"});
    }
  on_craft.add(craft);
  // The same function serves the preview, so that it shows what the craft will give.
  on_craft_predict.add(craft);
  tt::register_priority_snippet(tooltip);
  register_command("color_leather",
      {
          .parameters = "<color>",
          .description = S("Colorize a piece of leather armor, or wash it"),
          .privileges = {"debug"},
          .run = color_leather,
      });
}

std::string dyed(const std::string& image, const std::string& color) {
  // The modifiers act on the image before them, so whatever must keep its own colours, like the
  // enchantment overlay, is appended after this call.
  return color.empty() ? image : cat(image, "^[hsl:0:100:50^[multiply:", color);
}

std::array<WornTexture, element_count> leather_textures() {
  std::array<WornTexture, element_count> textures{};
  for (std::size_t i = 0; i < element_count; ++i)
    textures[i] =
        WornLook([image = Text(cat("kyr_armor_", elements[i].name, "_leather.png"))](Object, const ItemStack& stack) {
          const std::string texture = dyed(image.str(), stack.meta().text(color_key));
          return kyr_enchanting::is_enchanted(stack.name) ? texture + kyr_enchanting::overlay : texture;
        });
  return textures;
}

Answer colorize_leather_armor(const ItemStack& stack, std::string_view color) {
  const auto wanted = read_color(color);
  if (!is_leather(stack) || !wanted) return {};
  const std::string& old = stack.meta().text(color_key);
  std::string text = color_text(*wanted | opaque);
  if (old == text) return {};
  if (const auto before = read_color(old)) {
    // Each channel is the halved sum of both colours, rounded down: red #951d1d on blue #2a2c94
    // gives (149 + 42) / 2 = 95, (29 + 44) / 2 = 36 and (29 + 148) / 2 = 88, thus #5f2458. The top
    // byte stays at 255.
    std::uint32_t mixed = opaque;
    for (const int channel : {0, 8, 16})
      mixed |= ((*wanted >> channel & 255) + (*before >> channel & 255)) / 2 << channel;
    text = color_text(mixed);
  }
  ItemStack now = stack;
  now.meta().set(color_key, text);
  // Reads the colour back from the metadata, so it has to follow the change above.
  reload_picture(now);
  tt::reload_itemstack_description(now);
  return now;
}

// Leather that was never dyed is answered with a copy as well; only other items give nothing.
Answer wash_leather_armor(const ItemStack& stack) {
  if (!is_leather(stack)) return {};
  ItemStack now = stack;
  now.meta().remove(color_key);
  reload_picture(now);
  tt::reload_itemstack_description(now);
  return now;
}

}  // namespace tarnwick::kyr_armor
