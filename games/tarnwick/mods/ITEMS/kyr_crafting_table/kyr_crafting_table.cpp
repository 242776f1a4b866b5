/*
 * Registers the crafting table node with its recipe, fuel value and aliases, and builds the form
 * in which a player crafts on a 3×3 grid. A right-click on the node calls show_crafting_form,
 * which shows the form tied to the node's position and then resizes the player's own "craft" list.
 * The items therefore lie in the player's inventory, not in the node.
 */
#include "kyr_crafting_table/kyr_crafting_table.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_crafting_table {
namespace {

constexpr Name table = "kyr_crafting_table:crafting_table";

void load() {
  const Tile side = "crafting_workbench_side.png", front = "crafting_workbench_front.png";
  register_node(table,
      ItemDef{
          .description = S("Crafting Table"),
          .groups = {{"handy", 1}, {"axey", 1}, {"deco_block", 1}, {"material_wood", 1}, {"flammable", -1}},
          .sounds = kyr_sounds::node_sound_wood_defaults(),
          .tiles = {"crafting_workbench_top.png", "default_wood.png", side, side, front, front},
          .byte_kind = ByteKind::facing,
          .ground_content = false,
          .on_rightclick =
              [](Pos pos, const Node&, Object clicker) {
                // The form opens only for a clicker that converts to a player and is not sneaking.
                const Player player(clicker);
                if (player && !player.holds(Key::sneak)) show_crafting_form(player, {.node = pos});
              },
          .fields = {_kyr_hardness(2.5), _kyr_blast_resistance(2.5), _tt_help(S("3×3 crafting grid")),
              _doc_items_hidden(false),
              _doc_items_longdesc(S("A crafting table is a block which grants you access to a 3×3 crafting grid which "
                                    "allows you to perform advanced crafts.")),
              _doc_items_usagehelp(S("Rightclick the crafting table to access the 3×3 crafting grid."))},
      });
  constexpr Name w = "group:wood";
  register_shaped(table, {{w, w}, {w, w}});
  register_fuel(table, 15);
  register_alias("crafting:workbench", table);
  register_alias("kyr_inventory:workbench", table);
}

const Module module{"kyr_crafting_table", {.needs = {"kyr_formspec", "kyr_sounds"}}, load};

}  // namespace

std::string formspec() {
  using namespace kyr_formspec;
  // The 3 by 3 craft slots match the width and size that show_crafting_form sets. The two listring
  // entries let a shift-click move stacks between the grid and the main inventory.
  return cat(container_form(S("Crafting")), slots("current_player", "craft", 2.25, 0.75, 3, 3),
      "image[6.125,2;1.5,1;gui_crafting_arrow.png]", slots("current_player", "craftpreview", 8.2, 2, 1, 1, 0, 0.2),
      player_slots(),
      "listring[current_player;craft]listring[current_player;main]"
      "image_button[0.325,1.95;1.1,1.1;craftguide_book.png;__kyr_craftguide;]tooltip[__kyr_craftguide;",
      form_escape(S("Recipe book")), "]");
}

void show_crafting_form(Player player, const BelongsTo& of) {
  show_form(player, "main", formspec(), of);  // ends the form before it, which takes the grid along
  // Has to follow show_form: ending the form before it takes the grid along, so a size set earlier
  // would be lost again.
  player.inventory().set_width("craft", 3);
  player.inventory().set_size("craft", 9);
}

}  // namespace tarnwick::kyr_crafting_table
