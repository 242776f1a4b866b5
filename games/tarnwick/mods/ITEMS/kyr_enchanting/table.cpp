// table.cpp: the enchanting table. What it offers is drawn once for each item and number of shelves, and stays so until
// the player has enchanted something.
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_enchanting/parts.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_gamemode/kyr_gamemode.h"
#include "kyr_sounds/kyr_sounds.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_enchanting {
namespace {

// The three keys are entries in the player's metadata, not in the table's. The form is built from
// the player alone, so open has to write title and shelves there before the form is shown.
constexpr const char *form_name = "kyr_enchanting:table", *shelves_key = "kyr_enchanting:num_bookshelves",
                     *title_key = "kyr_enchanting:table_name", *slots_key = "kyr_enchanting:slots";
// The router is the list that takes in anything and holds nothing for long: react passes its
// content on to one of the other two.
constexpr Name router = enchanting_lists[0], item_list = enchanting_lists[1], lapis_list = enchanting_lists[2];
constexpr Name lapis = "kyr_core:lapis";
constexpr int offers = 3, most_shelves = 15;

bool is_ours(Name list) { return std::ranges::count(enchanting_lists, list) > 0; }

// Nine pictures side by side, each 0.45 wide, starting at 0. The caller puts them into a group
// that moves the row to its place.
std::string get_random_glyph_row() {
  std::string row;
  for (int i = 0; i < 9; ++i)
    row += cat(
        "image[", i * 0.45, ",0;0.45,0.45;kyr_enchanting_glyph_", random_int(1, glyphs), ".png^[colorize:#675D49:255]");
  return row;
}

// An offer is false, or a table.
Value make_offer(const ItemStack& stack, int slot, double level) {
  // An item for which the draw finds nothing gives false, and this is stored like any other offer.
  const auto found = generate_random_enchantments(stack, level);
  if (!found) return false;
  Value enchantments = Value::table();
  for (const auto& [id, its_level] : found->enchantments) enchantments.set(id, its_level);
  // The requirement is never below the slot number: with base 1 the second offer has level 1.67,
  // which is cut to 1 and raised to 2. As offer i costs i levels, a player who meets the
  // requirement can always pay. The glyphs are part of the offer, so the letters stay the same
  // when the form is drawn again.
  return Value::table({{"enchantments", enchantments}, {"description", found->description},
      {"glyphs", get_random_glyph_row()}, {"level_requirement", std::max(slot, static_cast<int>(level))}});
}

Value generate_random_table_slots(const ItemStack& stack, int shelves) {
  // With 15 shelves base is at least 1 + 7 + 0 = 8 and at most 8 + 7 + 15 = 30, with none it is at
  // most 8. A base of 20 then gives levels of 6.67 and 14.33 for the first two offers. The third
  // is 30 at 15 shelves whatever the draw, because twice the shelves is its lower bound.
  const int base = random_int(1, 8) + shelves / 2 + random_int(0, shelves);
  return Value::list({make_offer(stack, 1, std::max(base / 3.0, 1.0)), make_offer(stack, 2, base * 2 / 3.0 + 1),
      make_offer(stack, 3, std::max(base, 2 * shelves))});
}

Value get_table_slots(Player player, const ItemStack& stack, int shelves) {
  // Items the table can't serve get three empty offers right away, and nothing is stored for them.
  if (!can_enchant_freshly(stack.name) || not_enchantable_on_enchanting_table(stack.name))
    return Value::list({false, false, false});
  // The stored offers are sorted by number of shelves and then by item name. Two swords of the
  // same name therefore see the same offers, and swapping items or closing the form doesn't give a
  // new draw.
  Value all = deserialize(player.meta().text(slots_key));
  Value of_count = all[shelves];
  if (const Value& known = of_count[stack.name]; known) return known;
  const Value made = generate_random_table_slots(stack, shelves);
  // The new offers go into the part for this number of shelves, that part goes back into the
  // whole, and the whole is saved. Leaving out one of these steps would mean a new draw at each
  // look.
  of_count.set(stack.name, made);
  all.set(shelves, of_count);
  player.meta().set(slots_key, serialize(all));
  return made;
}
// Uses the number of shelves that open noted down. Shelves put up while the form is showing count
// from the next time the table is opened.
Value slots_for(Player player) {
  return get_table_slots(
      player, player.inventory().at(item_list, 1), static_cast<int>(player.meta().whole(shelves_key)));
}

bool has_lapis(Player player, int count) { return player.inventory().contains(lapis_list, {lapis, count}); }
bool needs_levels(Player player) { return kyr_gamemode::get_gamemode(player) == "survival"; }
// Outside survival this is true even where there is no offer, so callers have to ask for is_table
// themselves.
bool has_level(Player player, const Value& offer) {
  return !needs_levels(player) ||
         (offer.is_table() && offer["level_requirement"].whole() <= kyr_experience::get_level(player));
}

std::string tooltip(int i, const Value& offer, bool enough_lapis, bool enough_levels) {
  constexpr const char *gray = "#818181", *red = "#FC5454";
  std::string text = cat(colored(gray, offer["description"].text()), " ", colored("#FFFFFF", S(" . . . ?")), "\n\n");
  // With enough levels the text names the price, which is i lapis and i levels; otherwise it names
  // the requirement. For a third offer that asks for level 30 these differ a lot: the player must
  // have 30 but pays 3.
  if (enough_levels)
    text += cat(colored(enough_lapis ? gray : red, S("@1 Lapis Lazuli", i)), "\n",
        colored(gray, S("@1 Enchantment Levels", i)));
  else text += colored(red, S("Level requirement: @1", offer["level_requirement"].whole()));
  return text;
}

std::string offer_row(Player player, int i, const Value& offer) {
  const bool enough_lapis = has_lapis(player, i), enough_levels = has_level(player, offer);
  // This one answer decides the look of button, number and level. A button that looks switched off
  // is still a button, which is why choose checks the conditions again.
  const bool can_take = offer.is_table() && enough_lapis && enough_levels;
  // The three rows start at 0.6, 1.85 and 3.1, each as far below the last as a button is high.
  const double y = 0.6 + (i - 1) * 1.25;
  const char *normal = can_take ? "" : "_off", *touched = can_take ? "_hovered" : "_off";
  std::string text = cat("image_button[4.125,", y, ";7.25,1.25;kyr_enchanting_button", normal, ".png;button_", i,
      ";;false;kyr_enchanting_button", touched, ".png;kyr_enchanting_button", touched, ".png]");
  if (!offer.is_table()) return text;
  const std::string level = colored(can_take ? "#80FF20" : "#407F10", cat(offer["level_requirement"].whole()));
  return text +
         cat("image[4.375,", y + 0.25, ";0.75,0.75;kyr_enchanting_number_", i, normal, ".png]label[10.5,", y + 0.9, ";",
             form_escape(level), "]group[5.5,", y + 0.35, "]", offer["glyphs"].text(), "group_end[]tooltip[button_", i,
             ";", form_escape(tooltip(i, offer, enough_lapis, enough_levels)), "]");
}

void choose(Player player, int i) {
  Inventory& inventory = player.inventory();
  // The offer is taken from the player's stored ones; the form contributes only the number of the
  // button.
  const Value offer = slots_for(player)[i];
  ItemStack item = inventory.get(item_list, 1);
  // The inventory may have changed since the form was drawn, so everything is checked before
  // anything is taken. A count other than 1 covers the empty slot too.
  if (item.count != 1 || !offer.is_table() || !has_lapis(player, i) || !has_level(player, offer)) return;
  // Can't go below zero, since the requirement is at least i. Other game modes keep their levels
  // but still pay the lapis.
  if (needs_levels(player)) kyr_experience::set_level(player, kyr_experience::get_level(player) - i);
  inventory.remove(lapis_list, {lapis, i});
  set_enchanted_itemstring(item);
  Enchantments chosen;
  for (const auto& [id, level] : offer["enchantments"].entries()) chosen[id.text()] = level.whole();
  set_enchantments(item, chosen);
  // The item changed so far is a copy; only this puts the enchanted one into the slot.
  inventory.set(item_list, 1, item);
  play_sound({"kyr_enchanting_enchant"}, {.to = player.name(), .gain = 5.0}, true);
  // Forgets the offers for all items and all numbers of shelves, not just for this one. It has to
  // come before the form is shown, which would otherwise draw the old offers again.
  reset_table_slots(player);
  show_enchanting_formspec(player);
  kyr_achievements::unlock(player.name(), "kyr:enchanter");
}

// Only lapis goes to the lapis, and one single item to the other slot.
std::optional<int> allow(Player, Inventory& inventory, const InventoryAction& action) {
  // Taking things out and moves to foreign lists are left undecided here.
  if (action.kind == InventoryAction::take || !is_ours(action.to_list)) return {};
  const bool within = action.kind == InventoryAction::move;
  // A move names only list and slot, so its stack is read from there.
  const ItemStack& stack = within ? inventory.at(action.from_list, action.from_slot) : action.stack;
  // Holds for the router as well as for the lapis slot, since react sends lapis on from the
  // router. What counts is the room in the lapis slot: with room for 4 more, 4 of a stack of 10
  // may go. If the lapis there is of another kind, none may.
  if (stack.name == lapis && action.to_list != item_list) {
    const ItemStack& there = inventory.at(lapis_list, 1);
    if (there.empty()) return stack.count;
    return there.same_kind(stack) ? std::min(stack.count, there.free_space()) : 0;
  }
  // Everything else goes in singly, and only while the item slot is empty. That also holds for the
  // router, because react overwrites the item slot with what it finds there. Lapis laid straight
  // into the item slot ends up here too and is treated as any other item.
  return inventory.at(item_list, 1).empty() && action.to_list != lapis_list ? 1 : 0;
}

// Taking something out also has to redraw the form, as offers and prices depend on what lies in
// the slots.
void react(Player player, Inventory& inventory, const InventoryAction& action) {
  if (!is_enchanting_inventory_action(action)) return;
  if (action.kind != InventoryAction::take && action.to_list == router) {
    // The router is emptied before its content is passed on, so it is free for the next stack.
    // Lapis is added to what is there, while an item replaces the content of its slot, which allow
    // has made sure is empty.
    const ItemStack moved = inventory.get(router, 1);
    inventory.set(router, 1, {});
    if (moved.name == lapis) inventory.add(lapis_list, moved);
    else inventory.set(item_list, 1, moved);
  }
  show_enchanting_formspec(player);
}

void open(Pos pos, const Node&, Object clicker) {
  // Something other than a player may click, and then there is neither metadata to write to nor
  // anyone to show a form.
  const Player player = clicker;
  if (!player) return;
  const std::string& name = meta(pos).text("name");
  player.meta().set(title_key, name.empty() ? S("Enchant").str() : name);
  // There are 32 places for shelves but no more than 15 count. Without this limit the third offer,
  // at twice the shelves, could reach level 64.
  player.meta().set(shelves_key, std::min(most_shelves, static_cast<int>(get_bookshelves(pos).offsets.size())));
  show_enchanting_formspec(player, {.node = pos});
  // Puts the book back if it has gone missing, and does nothing if it is there.
  spawn_book(pos, true);
}

constexpr const char* longdesc =
    "At an enchanting table, armor, tools, weapons and books get abilities that they "
    "can't have otherwise. It takes experience and lapis lazuli.";
constexpr const char* usagehelp =
    "Rightclick the table to open its menu. Lay a tool, a piece of armor, a weapon or a book into the upper left slot "
    "and 1 to 3 lapis lazuli into the slot beside it. Now you see what the table offers; hover over an offer to read "
    "more about it.\n"
    "Offers are random and depend on your experience level. Bookshelves around the table make them stronger: leave "
    "exactly one block of air between the table and the shelves.\n"
    "Click on an offer to take it: it uses up lapis lazuli and levels, and the enchanted item lies in the slot.";

void register_table() {
  const Tile side = "kyr_enchanting_table_side.png";
  register_node(table,
      ItemDef{
          .description = S("Enchanting Table"),
          .groups = {{"pickaxey", 2}, {"deco_block", 1}},
          .sounds = kyr_sounds::node_sound_stone_defaults(),
          .draw = Draw::boxes,
          .tiles = {"kyr_enchanting_table_top.png", "kyr_enchanting_table_bottom.png", side, side, side, side},
          .alpha = Alpha::opaque,
          .byte_kind = ByteKind::facing,
          .light_passes = true,
          .node_box = {{-0.5, -0.5, -0.5, 0.5, 0.25, 0.5}},
          .drop = nothing,
          .on_construct = [](Pos pos) { spawn_book(pos); },
          .after_destruct = [](Pos pos) { remove_book(pos); },
          .after_place =
              [](Pos pos, Object, ItemStack& item) {
                // Keeps the name given to the item on the placed node, where open reads it for the
                // title.
                for (const char* key : {"name", "description"})
                  meta(pos).set(key, std::as_const(item).meta().text(key));
              },
          .after_dig =
              [](Pos pos, const Node&, const OldMeta& old, Object digger) {
                // The node itself drops nothing, so this function makes the drop, and in creative
                // mode there is none.
                if (digger.is_player() && is_creative(digger.name())) return;
                ItemStack item = table;
                // Reads the old metadata, as the node is gone by now. Only texts that aren't empty
                // are copied, so a table without a name drops as a plain item.
                for (const char* key : {"name", "description"})
                  if (!old.text(key).empty()) item.meta().set(key, old.text(key));
                add_item(pos, item);
              },
          .on_rightclick = open,
          .fields = {_kyr_hardness(5), _kyr_blast_resistance(1200), on_rotate(screwdriver::rotate_simple),
              _doc_items_hidden(false), _tt_help(S("Spend experience, and lapis to enchant various items.")),
              _doc_items_longdesc(S(longdesc)), _doc_items_usagehelp(S(usagehelp))},
      });
  constexpr Name d = "kyr_core:diamond", o = "kyr_core:obsidian";
  register_shaped(table, {{"", book, ""}, {d, o, d}, {o, o, o}});
}

}  // namespace

void load_table() {
  register_table();
  on_join.add([](Player player) {
    // The form and the slot lookups rely on these lists having one slot each, so they are set up
    // before the player can open a table.
    for (const Name list : enchanting_lists) player.inventory().set_size(list, 1);
  });
  on_form.add([](Player player, const std::string& form, const FormFields& fields) {
    if (form != form_name) return false;
    // At most one button is acted on for each form sent. Forms of other names and clicks without
    // an offer's button give false.
    for (int i = offers; i > 0; --i) {
      if (!fields.has(cat("button_", i))) continue;
      choose(player, i);
      return true;
    }
    return false;
  });
  allow_inventory_action.add(allow);
  on_inventory_action.add(react);
}

void show_enchanting_formspec(Player player, const BelongsTo& of) {
  using namespace kyr_formspec;
  // May draw and store new offers, so showing the form is also what fixes them for this item.
  const Value slots_now = slots_for(player);
  std::string rows;
  bool any = false;
  for (int i = 1; i <= offers; ++i) {
    rows += offer_row(player, i, slots_now[i]);
    any |= slots_now[i].is_table();
  }
  const char* book_image =
      any ? "image[1.1,0.75;2,2;kyr_enchanting_book_open.png]" : "image[1.35,1;1.5,1.5;kyr_enchanting_book_closed.png]";
  // The list rings pair each of the three lists with main. A quick move from main goes to the list
  // "enchanting", from where react sorts it, and a quick move from the other slots goes back to
  // main.
  show_form(player, form_name,
      cat(container_form(player.meta().text(title_key)), book_image, slots("current_player", item_list, 1, 3.25, 1, 1),
          get_itemslot_bg_v4(2.25, 3.25, 1, 1), "image[2.25,3.25;1,1;kyr_enchanting_lapis_background.png]",
          "list[current_player;enchanting_lapis;2.25,3.25;1,1]"
          "image[4.075,0.55;7.35,3.85;kyr_enchanting_button_background.png]",
          rows, player_slots(),
          "listring[current_player;enchanting_item]listring[current_player;main]listring[current_player;enchanting]"
          "listring[current_player;main]listring[current_player;enchanting_lapis]listring[current_player;main]"),
      of);
}

void reset_table_slots(Player player) { player.meta().remove(slots_key); }

bool is_enchanting_inventory_action(const InventoryAction& action) {
  return is_ours(action.from_list) || is_ours(action.to_list);
}

// All that are two nodes away to a side, in the layer of the table and the one above.
constexpr std::array<Pos, shelf_places> bookshelf_positions = [] {
  std::array<Pos, shelf_places> places{};
  int found = 0;
  // Only the rim of the 5 by 5 square is taken, 25 - 9 = 16 places in each of the two layers.
  for (int y = 0; y <= 1; ++y)
    for (int x = -2; x <= 2; ++x)
      for (int z = -2; z <= 2; ++z)
        if (x == -2 || x == 2 || z == -2 || z == 2) places[found++] = {x, y, z};
  return places;
}();
constexpr std::array<Pos, shelf_places> air_positions = [] {
  std::array<Pos, shelf_places> places = bookshelf_positions;
  // Pulls each shelf place one step towards the table: {2, 1, -1} becomes {1, 1, -1}. The order
  // stays the same, so one index fits both arrays. Places near a corner share their air: {2, 0,
  // 1}, {2, 0, 2} and {1, 0, 2} all need {1, 0, 1} to be free.
  for (Pos& place : places) place = {std::clamp(place.x, -1, 1), place.y, std::clamp(place.z, -1, 1)};
  return places;
}();

Bookshelves get_bookshelves(Pos table) {
  Bookshelves found;
  for (std::size_t i = 0; i < bookshelf_positions.size(); ++i) {
    const Pos shelf = bookshelf_positions[i];
    // The place between must be exactly air; even a torch or a carpet there makes the shelf not
    // count.
    if (node_name(table + shelf) != "kyr_books:bookshelf" || node_name(table + air_positions[i]) != "air") continue;
    found.positions.push_back(table + shelf);
    found.offsets.push_back(shelf);
  }
  return found;
}

}  // namespace tarnwick::kyr_enchanting
