// patterns.cpp: patterns are painted in the grid. The recipes only let a banner come out; what is on it is made here.
#include "kyr_banners/parts.h"

namespace tarnwick::kyr_banners {
namespace {

// Checked before a layer is added: a banner with 11 layers still gets its twelfth, one with 12 is
// refused.
constexpr std::size_t max_layers_crafting = 12;
using Grid = std::vector<ItemStack>;

bool is_in(const ItemStack& stack, Name kind) { return !stack.empty() && group(stack.name, kind) == 1; }
// Adding slot / 3 skips the slashes: slot 4 reads character 5, the B in DDD/DBD/DDD, and slot 8
// reads character 10, the last one.
char cell_of(const Pattern& pattern, std::size_t slot) { return pattern.cells[slot + slot / 3]; }

// What lies in a cell of the three rows. The small grid is the top left of the large one.
ItemStack in_cell(const Grid& grid, std::size_t cell) {
  // In the small grid cell 4 is row 1, column 1, thus slot 3. Cell 2 has no counterpart there;
  // without the check on the column it would read slot 2, which belongs to the next row.
  const std::size_t width = grid.size() < 9 ? 2 : 3, row = cell / 3, column = cell % 3, slot = row * width + column;
  return column < width && slot < grid.size() ? grid[slot] : ItemStack();
}

// For an item pattern it is enough that the item lies anywhere. A shaped one needs dye in exactly
// its D cells.
bool fits(const Pattern& pattern, const Grid& grid) {
  if (!pattern.is_shaped())
    return std::ranges::any_of(grid, [&](const ItemStack& stack) {
      return !stack.empty() && stack.name == Name(pattern.cells);
    });
  for (std::size_t cell = 0; cell < 9; ++cell) {
    const ItemStack stack = in_cell(grid, cell);
    const bool wants_dye = cell_of(pattern, cell) == 'D';
    if (wants_dye && !is_in(stack, "dye")) return false;
    // A dye outside the D cells fails here. The banner may lie in any other cell, since its exact
    // place is left to the recipe.
    if (!wants_dye && !stack.empty() && !is_in(stack, "banner")) return false;
  }
  return true;
}

ItemStack copy(const Grid& grid, std::size_t source, std::size_t onto, Inventory& inventory, bool predicts) {
  ItemStack painted = grid[onto].peek();
  painted.meta().set(layers_key, grid[source].meta().text(layers_key));
  describe(painted, layers_of(painted));
  // Puts the painted banner back into its cell, so that copying uses up only the clean one. Craft
  // slots count from 1, hence the + 1. A prediction must leave the grid alone.
  if (!predicts) inventory.set("craft", static_cast<int>(source) + 1, grid[source]);
  return painted;
}

ItemStack paint(const Grid& grid, const ItemStack& banner, Name dye, bool predicts) {
  Layers layers = layers_of(banner);
  const auto pattern = std::ranges::find_if(patterns, [&](const Pattern& pattern) { return fits(pattern, grid); });
  const auto color = std::ranges::find(colors, dye, &Color::dye);
  if (layers.size() >= max_layers_crafting || pattern == std::end(patterns) || color == std::end(colors)) return {};
  // Comes after the checks, so a craft that would be refused shows no preview either. The preview
  // is an item of its own that shows just the new layer, for instance banner_preview_circle_black.
  if (predicts) return ItemStack(Name(cat("kyr_banners:banner_preview_", pattern->key, "_", color->id)));
  layers.push_back({pattern->key, color->key});
  ItemStack painted = banner.peek();
  set_layers(painted, layers);
  if (banner.meta().text("name").empty()) describe(painted, layers);
  return painted;
}

// Leaves crafts alone that don't result in a banner by giving no answer. That differs from
// answering with an empty ItemStack, which refuses a craft although its recipe matches.
Answer banner_pattern_craft(const ItemStack& result, const Grid& grid, Inventory& inventory, bool predicts) {
  if (!is_in(result, "banner")) return {};
  std::vector<std::size_t> banners;
  Name dye{};
  for (std::size_t i = 0; i < grid.size(); ++i) {
    if (is_in(grid[i], "banner")) {
      if (banners.size() == 2) return {};
      banners.push_back(i);
    } else if (is_in(grid[i], "dye")) {
      // The recipes ask only for group:dye and so accept mixed dyes. A layer has a single colour,
      // so a second kind of dye refuses the craft.
      if (!dye.empty() && dye != grid[i].name) return ItemStack();
      dye = grid[i].name;
    }
  }
  if (banners.empty()) return {};
  if (banners.size() == 1) return paint(grid, grid[banners[0]], dye, predicts);
  const bool first = !layers_of(grid[banners[0]]).empty(), second = !layers_of(grid[banners[1]]).empty();
  // Exactly one of the two must have layers, or it would be unclear which to copy. With a clean
  // one at index 0 and a painted one at 1, first is false, and the copy goes from 1 onto 0.
  if (first == second) return ItemStack();
  return copy(grid, banners[first ? 0 : 1], banners[first ? 1 : 0], inventory, predicts);
}

void register_recipe(const Pattern& pattern, Name banner) {
  // The recipe gives back the same plain banner that it takes; the hooks below replace that result
  // with the painted one.
  if (!pattern.is_shaped()) return register_shapeless(banner, {banner, pattern.cells, "group:dye"});
  List<List<Name>> rows{};
  for (std::size_t row = 0; row < 3; ++row) {
    List<Name> cells{};
    for (std::size_t i = 3 * row; i < 3 * row + 3; ++i) {
      const char cell = cell_of(pattern, i);
      cells.add(cell == 'D' ? Name("group:dye") : cell == 'B' ? banner : Name());
    }
    rows.add(cells);
  }
  register_shaped(banner, rows);
}

}  // namespace

void register_patterns() {
  for (const Color& color : colors) {
    const Name banner = banner_of(color);
    for (const Pattern& pattern : patterns) register_recipe(pattern, banner);
    // Both ingredients are the same item, so layers can be copied only between banners of one
    // colour.
    register_shapeless(banner, {banner, banner});
  }
  // Prediction and craft share one function, so the preview can't promise what the craft then
  // refuses.
  on_craft_predict.add([](const ItemStack& result, Player, const Grid& grid, Inventory& inventory) {
    return banner_pattern_craft(result, grid, inventory, true);
  });
  on_craft.add([](const ItemStack& result, Player, const Grid& grid, Inventory& inventory) {
    return banner_pattern_craft(result, grid, inventory, false);
  });
}

}  // namespace tarnwick::kyr_banners
