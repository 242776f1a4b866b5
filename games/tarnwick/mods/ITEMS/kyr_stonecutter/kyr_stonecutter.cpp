// kyr_stonecutter.cpp: players cut in their own two slots, whichever stonecutter they stand at.
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_stonecutter/kyr_stonecutter.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_stonecutter {
namespace {

// Both are one-slot lists in the player's own inventory, so two players at one stonecutter never
// share a slot.
constexpr Name input_list = "stonecutter_input", output_list = "stonecutter_output",
               node = "kyr_stonecutter:stonecutter";
// The first two are keys in the player's meta. The choice is cleared on joining and leaving, while
// the stack size is left as it was.
constexpr const char *selected_key = "kyr_stonecutter:selected", *stack_key = "kyr_stonecutter:switch_stack",
                     *form_name = "kyr_stonecutter:stonecutter";

struct State {
  // Input name to output name to how many come of one input. An item that is only an output gets
  // an entry too, with no cuts in it, as register_recipe looks it up with [].
  std::map<std::string, Cuts> recipes;
  // It stays empty, and lets cuts_of return a reference when there is no entry.
  Cuts none;  // of what can't be cut
};
PerGame<State> state;

const Cuts& cuts_of(const ItemStack& input) {
  const auto found = state->recipes.find(input.empty() ? "" : input.name.str());
  return found == state->recipes.end() ? state->none : found->second;
}
// Of the chosen output for what lies in the input; 0 = it can't be cut so.
int chosen_count(Player player) {
  // The chosen name stays in the meta when the input changes, so it is checked against what lies
  // there now. A choice that doesn't fit the new block counts as 0 and comes back into force with
  // a fitting one.
  const auto& cuts = cuts_of(player.inventory().at(input_list, 1));
  const auto cut = cuts.find(player.meta().text(selected_key));
  return cut == cuts.end() ? 0 : cut->second;
}

// What lies in the output is only an offer worked out from input, choice and stack size. The input
// pays for it in react, once it is taken out. This must run after each change of one of the three,
// and it also shows the form anew.
void update_stonecutter_slots(Player player) {
  Inventory& inventory = player.inventory();
  const int count = chosen_count(player), stack = static_cast<int>(player.meta().whole(stack_key));
  ItemStack output;
  // The offer is a whole number of cuts, at least one. With 10 stone at 2 each and a stack of 64,
  // min(64 / 2, 10) * 2 = 20; with a stack of 1, 1 / 2 is 0 and the outer max raises it to 2.
  if (count)
    output = ItemStack(player.meta().text(selected_key),
        std::max(std::min(stack / count, inventory.at(input_list, 1).count) * count, count));
  // Without a valid choice this is an empty stack, which clears an offer left from before.
  inventory.set(output_list, 1, output);
  show_stonecutter_form(player);
}

// Must be called while the input still holds the block that was cut, since the ratio is looked up
// from it.
void remove_from_input(Player player, int taken) {
  const int count = chosen_count(player);
  // Also keeps the division below from dividing by 0.
  if (!count) return;
  ItemStack input = player.inventory().get(input_list, 1);
  // Rounds up, so that a part of a cut costs a whole input: at 2 each, 14 taken cost (14 + 1) / 2
  // = 7, and 3 would cost 2.
  input.take(std::max((taken + count - 1) / count, 1));
  player.inventory().set(input_list, 1, input);
}

void give_back(Player player) {
  kyr_util::move_player_list(player, input_list);
  // The offer is dropped and not handed over, as no input has been paid for it.
  player.inventory().set(output_list, 1, {});
}

std::string buttons(Player player) {
  constexpr double side = 0.875;
  const std::string selected = player.meta().text(selected_key);
  std::string text;
  int i = 0;
  for (const auto& [name, count] : cuts_of(player.inventory().at(input_list, 1))) {
    // A field can't carry the colon of an item name here, so it travels as two underscores, and
    // submit turns it back.
    const std::string field = replace_all(name, ":", "__");
    if (name == selected)
      text += cat("style[", field,
          ";border=false;bgimg=kyr_inventory_button9_pressed.png;"
          "bgimg_pressed=kyr_inventory_button9_pressed.png;bgimg_middle=2,2]");
    // Four buttons to a row: the sixth, i = 5, stands in column 1 of row 1, at 0.875,0.875. The
    // division is one of whole numbers and comes before the factor.
    text += cat("item_image_button[", i % 4 * side, ",", i / 4 * side, ";", side, ",", side, ";", name, ";", field, ";",
        count, "]");
    ++i;
  }
  return text;
}

void submit(Player player, const FormFields& fields) {
  // Closing comes first, so that fields sent along with it neither choose a cut nor open the form
  // again.
  if (fields.quit()) return give_back(player);
  if (fields.has("__switch_stack")) {
    // Whatever isn't 1 becomes 1, so a player who has never switched gets to 64 with the second
    // press.
    player.meta().set(stack_key, player.meta().whole(stack_key) == 1 ? 64 : 1);
    return update_stonecutter_slots(player);
  }
  // The first field that isn't the scrollbar is taken for the pressed button. Its name is stored
  // unchecked; if the input can't be cut into it, chosen_count gives 0 and the output stays empty.
  for (const auto& [field, value] : fields.all) {
    if (field == "scroll") continue;
    player.meta().set(selected_key, replace_all(field, "__", ":"));
    return update_stonecutter_slots(player);
  }
}

// A number is how many may be moved, 0 refuses, and an empty answer means that this module has no
// say.
std::optional<int> allow(Player player, const InventoryAction& action) {
  // Nobody may lay anything into the output, where the next update would overwrite it.
  if (action.kind != InventoryAction::take && action.to_list == output_list) return 0;
  if (action.kind != InventoryAction::move || action.from_list != output_list) return {};
  const int count = chosen_count(player);
  // Output can't be laid onto an input that is still there, as the two would mix or swap places.
  if (action.to_list == input_list) return player.inventory().at(input_list, 1).empty() ? action.count : 0;
  // Only whole cuts may be moved: at 2 each, 6 pass and 3 are refused. So the rounding in
  // remove_from_input matters for takes, which aren't checked here.
  return count && action.count % count == 0 ? action.count : 0;
}

void react(Player player, const InventoryAction& action) {
  // A put has only a list it goes to, a take only one it comes from, and a move has both.
  const bool leaves = action.kind != InventoryAction::put, arrives = action.kind != InventoryAction::take;
  const bool from_output = leaves && action.from_list == output_list;
  const bool input = (leaves && action.from_list == input_list) || (arrives && action.to_list == input_list);
  // The input pays before the update below works out the next offer from what is left. Where the
  // input slot itself was part of the move, nothing is charged.
  if (!input && from_output)
    remove_from_input(player, action.kind == InventoryAction::take ? action.stack.count : action.count);
  if (input || from_output) update_stonecutter_slots(player);
}

void register_stonecutter() {
  const Tile side = "kyr_stonecutter_side.png";
  register_node(node,
      ItemDef{
          .description = S("Stone Cutter"),
          .groups = {{"pickaxey", 1}, {"material_stone", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .draw = Draw::boxes,
          .tiles = {"kyr_stonecutter_top.png", "kyr_stonecutter_bottom.png", side, side,
              Tile("kyr_stonecutter_saw.png", 16, 16, 1), Tile("kyr_stonecutter_saw.png", 16, 16, 0.15)},
          .alpha = Alpha::clip,
          .byte_kind = ByteKind::facing,
          .light_passes = true,
          .node_box = {{-0.5, -0.5, -0.5, 0.5, 0.0625, 0.5}, {-0.4375, 0.0625, 0, 0.4375, 0.5, 0}},
          .on_rightclick =
              [](Pos pos, const Node&, Object clicker) {
                const Player player(clicker);
                if (player && !player.holds(Key::sneak)) show_stonecutter_form(player, {.node = pos});
              },
          .fields = {_kyr_hardness(3.5), _kyr_blast_resistance(3.5), _tt_help(S("Used to cut stone like materials.")),
              _doc_items_longdesc(S("Stonecutters are used to create stairs and slabs from stone like materials. It is "
                                    "also the jobsite for the Stone Mason Villager."))},
      });
  constexpr Name s = "kyr_core:stone";
  register_shaped(node, {{"", "kyr_core:iron_ingot", ""}, {s, s, s}});
}

void load() {
  register_stonecutter();
  on_join.add([](Player player) {
    // The slots must exist before give_back writes to them. Giving back on joining also returns an
    // input that was still lying there from an earlier session.
    for (const Name list : {input_list, output_list}) player.inventory().set_size(list, 1);
    player.meta().remove(selected_key);
    give_back(player);
  });
  on_leave.add([](Player player) {
    player.meta().remove(selected_key);
    give_back(player);
  });
  on_form.add([](Player player, const std::string& form, const FormFields& fields) {
    // False leaves the forms of others to their own handlers.
    if (form != form_name) return false;
    submit(player, fields);
    return true;
  });
  allow_inventory_action.add([](Player player, Inventory&, const InventoryAction& action) {
    return allow(player, action);
  });
  on_inventory_action.add([](Player player, Inventory&, const InventoryAction& action) { react(player, action); });
}

const Module module{"kyr_stonecutter", {.needs = {"kyr_formspec", "kyr_sounds", "kyr_util"}}, load};

}  // namespace

const std::map<std::string, Cuts>& registered_recipes() { return state->recipes; }

// Looks up with find and not with [], so that asking adds no empty entries.
int recipe(Name input, Name output) {
  const auto cuts = state->recipes.find(input.str());
  if (cuts == state->recipes.end()) return 0;
  const auto cut = cuts->second.find(output.str());
  return cut == cuts->second.end() ? 0 : cut->second;
}

// Keeps the recipes closed under cutting on: each new pair is joined with what the output can be
// cut into and with what the input is cut from. Recipes may thus be registered in any order.
void register_recipe(Name input, Name output, int count) {
  // The first count stays when a pair is registered again.
  if (recipe(input, output))
    return log_warning("[kyr_stonecutter] Recipe already registered: [", input, "] -> [", output, " ", count, "]");
  // Both checks come before the first write, so a failed call leaves the recipes as they were.
  if (!find_item(input)) throw std::logic_error(cat("Input is not a registered item: ", input));
  if (!find_item(output)) throw std::logic_error(cat("Output is not a registered item: ", output));
  auto& recipes = state->recipes;
  recipes[input.str()][output.str()] = count;
  // Copies: what follows registers more of them.
  const Cuts further = recipes[output.str()];
  // With b to c at 2 known, registering a to b at 3 adds a to c at 3 * 2 = 6. A block is never cut
  // into itself, and known pairs are passed over, which also ends the recursion in a circle of
  // recipes.
  for (const auto& [next, times] : further)
    if (next != input.str() && !recipe(input, next)) register_recipe(input, next, times * count);
  // Gathered first, because the calls below add to the map that is walked here.
  std::vector<std::pair<std::string, int>> before;
  for (const auto& [from, cuts] : recipes)
    if (const auto cut = cuts.find(input.str()); cut != cuts.end()) before.emplace_back(from, cut->second);
  // With a to c at 6 and b to c at 2 known, registering c to d at 1 adds a to d at 6 and b to d at
  // 2.
  for (const auto& [from, times] : before)
    if (from != output.str() && !recipe(from, output)) register_recipe(from, output, times * count);
}

void show_stonecutter_form(Player player, const BelongsTo& of) {
  using namespace kyr_formspec;
  const int outputs = static_cast<int>(cuts_of(player.inventory().at(input_list, 1)).size());
  // Four rows of buttons are in sight, and the scrollbar moves by one row: 18 outputs fill five
  // rows, and 18 / 4 + 1 - 4 = 1 step. The listrings send a quick move from either slot to the
  // main list, and from there to the input.
  show_form(player, form_name,
      cat(container_form(S("Stone Cutter")), slots("current_player", input_list, 1, 2, 1, 1),
          "background9[3.25,0.7;3.6,3.6;kyr_inventory_stonecutter.png;false;2]scrollbar_options[min=0;max=",
          std::max(outputs / 4 + 1 - 4, 0),
          ";smallstep=1;largestep=1]scrollbar[6.85,0.7;0.3,3.6;vertical;scroll;0]"
          "scroll_area[3.3,0.75;3.5,3.5;scroll;vertical;0.875]",
          buttons(player), "scroll_area_end[]",
          "image_button[9.75,0.75;1,1;kyr_stonecutter_saw.png^[verticalframe:3:1;__switch_stack;]label[10.95,1.25;",
          form_escape(colored("#FFFFFF", cat(player.meta().whole(stack_key)))), "]tooltip[__switch_stack;",
          form_escape(S("Switch stack size")), "]", slots("current_player", output_list, 9.75, 2, 1, 1, 0, 0.2),
          player_slots(), "listring[current_player;", output_list,
          "]listring[current_player;main]listring[current_player;", input_list, "]listring[current_player;main]"),
      of);
}

}  // namespace tarnwick::kyr_stonecutter
