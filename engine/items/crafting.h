// Recipes, and what comes out of a grid.
#pragma once
#include <optional>
#include <string>
#include <vector>
#include "engine/items/stack.h"

namespace engine {

// Outputs are item strings ("kyr_core:stick 4"). Ingredients are names, aliases, "group:wool" or
// "group:wool,color_red";
// "" = an empty cell. Leftovers say what stays of an ingredient: {"kyr_mobitems:milk_bucket",
// "kyr_buckets:bucket_empty"}. Registering the same recipe again changes nothing.
struct Leftover {
  Name of, stays;
};
using Leftovers = List<Leftover>;
void register_shaped(Text output, List<List<Name>> rows, Leftovers leftovers = {});
void register_shapeless(Text output, List<Name> ingredients, Leftovers leftovers = {});
void register_cooking(Text output, Name input, double seconds = 3, Leftovers leftovers = {});
void register_fuel(Name item, double seconds, Leftovers leftovers = {});
void register_repair(double additional_wear);  // two worn tools of one kind make one; -0.05 = it gains 5 percent on top
bool remove_recipes(Name output);              // all that make it; false when there was none

enum class Method : std::uint8_t { normal, cooking, fuel };
struct CraftResult {
  ItemStack output{};                  // empty: no recipe
  double seconds = 0;                  // cooking and fuel; 0 = no recipe
  std::vector<ItemStack> rest{};       // the input after one use, cell by cell; leftovers lie in their own cells
  std::vector<ItemStack> leftovers{};  // those that found no room there
  explicit operator bool() const { return !output.empty() || seconds > 0; }
};
// Cells row by row. Rows and columns that are empty at the edges don't matter. A recipe that names all its items goes
// before one with groups, then the one that was registered first.
CraftResult craft_result(Method method, int width, const std::vector<ItemStack>& cells);

// As recipe books show them: aliases are resolved, and those that name an unknown item are left out.
struct Recipe {
  Method method;
  int width;                // 0 = shapeless
  double seconds;           // cooking and fuel
  std::vector<Name> items;  // cell by cell, "" = empty
  ItemStack output;         // empty for fuel
};
std::vector<Recipe> recipes_of(Name output);  // empty when there is none
std::vector<Recipe> all_recipes();            // in the order of registration

}  // namespace engine
