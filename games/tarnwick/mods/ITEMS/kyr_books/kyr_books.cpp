// kyr_books.cpp: books that are written, signed, read and copied, and the shelf that holds them.
#include "kyr_colors/kyr_colors.h"
#include "kyr_enchanting/kyr_enchanting.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/containers.h"
#include "tt/tt.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_books {
namespace {

constexpr Name book = kyr_enchanting::book, writable = "kyr_books:writable_book", written = "kyr_books:written_book",
               bookshelf = "kyr_books:bookshelf";
constexpr const char *writing_form = "kyr_books:writable_book", *signing_form = "kyr_books:signing",
                     *reading_form = "kyr_books:written_book";
// The help text for the writable book names both numbers too, so change them together.
constexpr std::size_t max_text_length = 4500, max_title_length = 64;
// A signed book is generation 0, its copy 1 and a copy of that 2. A book of generation 2 can't be
// copied.
constexpr int last_generation = 2;

// Old books keep their text in the one string that items had then.
std::string text_of(const ItemStack& stack) {
  // An empty text falls through to the old string. In a written book that is a serialized table
  // with the text inside, in other items the text itself.
  if (const std::string& text = stack.meta().text("text"); !text.empty()) return text;
  const std::string& old = stack.meta().text("");
  return stack.name == written && !old.empty() ? deserialize(old)["text"].text() : old;
}

// Generations outside 0 to 2 aren't made by signing or copying here, and are shown without their
// title.
std::string name_of(const std::string& title, long long generation) {
  switch (generation) {
    case 0: return S("“@1”", title);
    case 1: return S("Copy of “@1”", title);
    case 2: return S("Copy of Copy of “@1”", title);
    default: return S("Tattered Book").str();
  }
}
std::string description(const std::string& title, const std::string& author, long long generation) {
  return cat(name_of(title, generation), "\n", colored(kyr_colors::GRAY, S("by @1", author)));
}

// The description is built from the other three values, so all four are written together and can't
// drift apart.
void describe(ItemStack& stack, const std::string& title, const std::string& author, int generation) {
  Metadata& meta = stack.meta();
  meta.set("title", title);
  meta.set("author", author);
  meta.set("generation", generation);
  meta.set("description", description(title, author, generation));
}

// Title and author are copied out first, because describe writes to the same metadata they come
// from. A stack without a title is left as it is.
void describe_again(ItemStack& stack) {
  const Metadata& meta = std::as_const(stack).meta();
  const std::string title = meta.text("title"), author = meta.text("author");
  if (!title.empty()) describe(stack, title, author, static_cast<int>(meta.whole("generation")));
}

// Forms

std::string page() {
  // Both kinds of button are styled, since the forms mix them: an exit_button closes the form, a
  // plain button leaves it open so that the next one can replace it.
  const std::string button =
      ";border=false;bgimg=kyr_books_button9.png;bgimg_pressed=kyr_books_button9_pressed.png;bgimg_middle=2,2]";
  return cat("size[8,9]no_prefix[]", kyr_vars::gui_nonbg, kyr_vars::gui_bg_color, "style_type[button", button,
      "style_type[exit_button", button, "background[-0.5,-0.5;9,10;kyr_books_book_bg.png]");
}

// A button at the foot of the page.
std::string button(const char* kind, double x, const char* field, Text label) {
  // Buttons are 3 wide on a page of 8, so 0.75 and 4.25 put two side by side and 2.5 centres a
  // single one.
  return cat(kind, "[", x, ",7.95;3,1;", field, ";", form_escape(label), "]");
}

// "Sign" is a plain button because submit answers it with the signing form, while "Done" closes
// the page. With in_hand the form closes once the player holds something else.
void show_writing(Player player, const ItemStack& stack) {
  show_form(player, writing_form,
      cat(page(), "textarea[0.75,0.1;7.25,9;text;;", form_escape(text_of(stack)), "]",
          button("button", 0.75, "sign", S("Sign")), button("exit_button", 4.25, "ok", S("Done"))),
      {.in_hand = true});
}
void show_signing(Player player) {
  const std::string ask = colored(kyr_colors::BLACK, S("Enter book title:").str());
  const std::string author = colored("#404040", S("by @1", player.name()));
  show_form(player, signing_form,
      cat(page(), "field[0.75,1;7.25,1;title;", form_escape(ask), ";]label[0.75,1.5;", form_escape(author), "]",
          button("exit_button", 0.75, "sign", S("Sign and Close")), "tooltip[sign;",
          form_escape(S("Note: The book will no longer be editable after signing")), "]",
          button("button", 4.25, "cancel", S("Cancel"))),
      {.in_hand = true});
}
// The textarea has no field name and gets the text in the place of its label, which makes it
// read-only. For this form submit has nothing to do.
void show_reading(Player player, const ItemStack& stack) {
  show_form(player, reading_form,
      cat(page(), "textarea[0.75,0.1;7.25,9;;", form_escape(text_of(stack)), ";]",
          button("exit_button", 2.5, "ok", S("Done"))),
      {.in_hand = true});
}

// Looks at the hand again, since the book may have gone while the form was open; then nothing is
// changed but the log. The signed book is a new stack that takes over only the text, read through
// text_of so that old books keep theirs.
void sign(Player player, const std::string& title) {
  const ItemStack held = player.wielded();
  if (held.name != writable) return log_error("[kyr_books] ", player.name(), " failed to sign a book!");
  ItemStack signed_book(written);
  signed_book.meta().set("text", cut_text(text_of(held), max_text_length));
  // The title is cut after the fallback is chosen, so an empty one becomes "Nameless Book" in the
  // player's language rules and generation 0 marks the original.
  describe(signed_book, cut_text(title.empty() ? S("Nameless Book").str() : title, max_title_length), player.name(), 0);
  player.set_wielded(signed_book);
}

// Sorts what the forms send by form name and field. The writing branch and "Cancel" also check
// that the writable book is still in hand, and sign does so for itself.
void submit(Player player, const std::string& form, const FormFields& fields) {
  ItemStack held = player.wielded();
  if (form == writing_form && fields.has("text") && held.name == writable) {
    // Fields that come without either button, as when the form is left another way, don't change
    // the book.
    if (!fields.has("ok") && !fields.has("sign")) return;
    // The text has to be in the held book before the signing form opens, because sign reads it
    // from there and not from the form. held is a copy, so it must be put back into the hand.
    held.meta().set("text", cut_text(fields["text"], max_text_length));
    player.set_wielded(held);
    if (!fields.has("ok")) show_signing(player);
  } else if (form == signing_form && fields.has("sign") && fields.has("title")) {
    sign(player, typed_line(fields["title"]));
  } else if (form == signing_form && fields.has("cancel") && held.name == writable) {
    show_writing(player, held);
  } else if (form == signing_form && !fields["title"].empty()) {
    // Reached when a title was typed but no branch above took it, so the player learns that the
    // book is still unsigned.
    tell(player.name(), S("The book isn't signed: “Sign and Close” does that.").str());
  }
}

// The form to show is a template argument, so each use is a plain function that fits both on_place
// and on_secondary_use. A node's own rightclick goes first, and a user who isn't a player sees no
// form.
template <void (*show)(Player, const ItemStack&)> Answer use(ItemStack& stack, Object user, const Pointed& pointed) {
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, user, pointed)) return clicked;
  if (const Player player(user); player) show(player, stack);
  return stack;
}

// Copying: the written book stays in the grid, and the copies are one generation further from the first.

int find_source(const std::vector<ItemStack>& grid) {
  // Searches from the end, so with several written books the last one is the source. The index
  // counts from 0, and -1 means there is none.
  for (int i = static_cast<int>(std::ssize(grid)) - 1; i >= 0; --i)
    if (grid[static_cast<std::size_t>(i)].name == written) return i;
  return -1;
}

// An empty answer means this craft isn't a copy, whereas an empty stack means it is one but isn't
// allowed. The result's count is kept, as copied starts out as the result.
Answer copy(const ItemStack& result, const std::vector<ItemStack>& grid, bool with_text) {
  const int found = find_source(grid);
  if (result.name != written || found < 0) return {};
  const ItemStack& source = grid[static_cast<std::size_t>(found)];
  const Metadata& meta = source.meta();
  ItemStack copied = result;
  if (meta.has("title") || meta.has("text")) {
    // A source of generation 1 gives 2, which still passes; a source of 2 gives 3 and yields
    // nothing.
    const auto generation = meta.whole("generation") + 1;
    if (generation > last_generation) return ItemStack();
    // The lower bound of 1 keeps a copy from passing as an original: a stored -5 would give -4,
    // and becomes 1.
    describe(copied, cut_text(meta.text("title"), max_title_length), meta.text("author"),
        std::max(1, static_cast<int>(generation)));
    if (with_text) copied.meta().set("text", cut_text(meta.text("text"), max_text_length));
  } else {
    // A book with neither title nor text has only the old single string, which is handed on as it
    // is for text_of to read.
    copied.meta().set("", meta.text(""));
  }
  return copied;
}

// The shelf

std::string form_name(Pos pos) { return cat("kyr_books:bookshelf_", pos.x, "_", pos.y, "_", pos.z); }
// The enchanted book is asked for by name, beside whatever is in the group. Hand and hopper both
// go by this rule.
bool is_book(const ItemStack& stack) {
  return group(stack.name, "book") || stack.name == kyr_enchanting::enchanted_book;
}

// The two slot backgrounds lie on the same 9 by 3 grid, the second with its own empty-slot
// picture. The listring joins shelf and player, so a shift-click moves a stack between them.
void open_bookshelf(Pos pos, const Node&, Object clicker) {
  const Player player(clicker);
  if (!player) return;
  using namespace kyr_formspec;
  const std::string place = cat("node:", pos.x, ",", pos.y, ",", pos.z), &name = meta(pos).text("name");
  show_form(player, form_name(pos),
      cat(container_form(name.empty() ? S("Bookshelf") : Text(name)), get_itemslot_bg_v4(0.375, 0.75, 9, 3),
          get_itemslot_bg_v4(0.375, 0.75, 9, 3, 0, "kyr_book_book_empty_slot.png"), "list[", place,
          ";main;0.375,0.75;9,3;]", player_slots(), "listring[", place, ";main]listring[current_player;main]"),
      {.node = pos});
}

// Passes is_book along as the filter, because the allow_put check on the node is written for
// players.
kyr_util::HopperSlot take_from_hopper(Pos pos, Pos, Inventory& hopper, Name list) {
  Inventory& own = inventory(pos);
  return {&own, "main", kyr_util::select_stack(hopper, list, own, "main", is_book, 1)};
}

void register_bookshelf() {
  ItemDef def{
      .description = S("Bookshelf"),
      .groups = {{"handy", 1}, {"axey", 1}, {"deco_block", 1}, {"material_wood", 1}, {"flammable", 3},
          {"fire_encouragement", 30}, {"fire_flammability", 20}, {"container", 2}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .tiles = {"kyr_books_bookshelf_top.png", "kyr_books_bookshelf_top.png", "default_bookshelf.png"},
      .ground_content = false,
      .drop = "kyr_books:book 3",
      .on_construct = [](Pos pos) { inventory(pos).set_size("main", 27); },
      .fields = {_kyr_hardness(1.5), _kyr_blast_resistance(1.5), _kyr_silk_touch_drop(true),
          _doc_items_longdesc(
              S("Bookshelves are used for decoration. Around an enchanting table they make it stronger.")),
          kyr_util::_kyr_hoppers_on_try_push(take_from_hopper)},
  };
  // With the setting off the shelf has no form to open, but its 27 slots and the hopper field
  // stay.
  if (settings().flag("kyr_bookshelf_inventories", true)) def.on_rightclick = open_bookshelf;
  kyr_util::guard_container(def, "bookshelf");
  // Assigned after guard_container, so these are the checks that count for put and take. 0 refuses
  // the move, and the stack's count allows all of it.
  def.allow_put = def.allow_take = [](Pos pos, Name, int, const ItemStack& stack, Player player) {
    return kyr_util::check_position_protection(pos, player) || !is_book(stack) ? 0 : stack.count;
  };
  kyr_util::spill_contents(def);
  kyr_util::keep_given_name(def);
  register_node(bookshelf, def);
}

constexpr const char* writing_help =
    "Hold it in the hand, then rightclick to read the current notes and edit them. You can edit the text as often as "
    "you like. You can also sign the book which turns it into a written book which you can stack, but it can't be "
    "edited anymore.\n"
    "A book can hold up to 4500 characters. The title length is limited to 64 characters.";
constexpr const char* reading_help =
    "Hold it in your hand, then rightclick to read the book.\n\n"
    "To copy the text of the written book, place it into the crafting grid together with a book and quill (or multiple "
    "of those) and craft. The written book will not be consumed. Copies of copies can not be copied.";

void register_books() {
  register_craftitem(book,
      ItemDef{
          .description = S("Book"),
          .groups = {{"book", 1}, {"craftitem", 1}, {"enchantability", 1}},
          .inventory_image = "default_book.png",
          .fields = {kyr_enchanting::_kyr_enchanting_enchanted_tool(kyr_enchanting::enchanted_book),
              _doc_items_longdesc(S("Books are used to make bookshelves and book and quills."))},
      });
  // Opens the same form whether a node or nothing is pointed at. The stack limit of 1 means that
  // what submit writes belongs to a single book.
  register_craftitem(writable,
      ItemDef{
          .description = S("Book and Quill"),
          .groups = {{"book", 1}},
          .inventory_image = "kyr_books_book_writable.png",
          .stack_max = 1,
          .on_place = use<show_writing>,
          .on_secondary_use = use<show_writing>,
          .fields = {_tt_help(S("Write down some notes")),
              _doc_items_longdesc(S("This item can be used to write down some notes.")),
              _doc_items_usagehelp(S(writing_help))},
      });
  // Many copies may share a stack, since reading changes nothing. describe_again lets the
  // description be rebuilt from the stored title, author and generation.
  register_craftitem(written,
      ItemDef{
          .description = S("Written Book"),
          .groups = {{"not_in_creative_inventory", 1}, {"book", 1}, {"no_rename", 1}},
          .inventory_image = "kyr_books_book_written.png",
          .stack_max = 16,
          .on_place = use<show_reading>,
          .on_secondary_use = use<show_reading>,
          .fields =
              {_doc_items_longdesc(S(
                   "Written books contain some text written by someone. They can be read and copied, but not edited.")),
                  _doc_items_usagehelp(S(reading_help)), tt::_kyr_generate_description(describe_again)},
      });
}

void load() {
  register_books();
  register_bookshelf();

  constexpr Name paper = "kyr_core:paper", wood = "group:wood";
  register_shapeless(book, {paper, paper, paper, "kyr_mobitems:leather"});
  register_shapeless(writable, {book, "kyr_dye:black", "kyr_mobitems:feather"});
  List<Name> copies{written};
  // The list grows by one writable book each round, and a recipe is registered for each length:
  // with count 2, one written and two writable books give two copies. Eight is the limit, as the
  // source takes the ninth place of the grid.
  for (int count = 1; count <= 8; ++count) {
    copies.add(writable);
    register_shapeless(cat(written, " ", count), List<Name>(copies.begin(), copies.size()));
  }
  // The three books here are as many as the shelf drops when it is dug.
  register_shaped(bookshelf, {{wood, wood, wood}, {book, book, book}, {wood, wood, wood}});
  register_fuel(bookshelf, 15);

  on_form.add([](Player player, const std::string& form, const FormFields& fields) {
    submit(player, form, fields);
    return false;
  });
  // The preview is made without the text and shows only title, author and generation; the real
  // craft below adds it.
  on_craft_predict.add([](const ItemStack& result, Player, const std::vector<ItemStack>& grid, Inventory&) {
    return copy(result, grid, false);
  });
  on_craft.add([](const ItemStack& result, Player, const std::vector<ItemStack>& grid, Inventory& inventory) {
    const Answer copied = copy(result, grid, true);
    // Crafting uses up the source along with the rest, so it is put back from the grid as it was.
    // The grid counts from 0 and inventory slots from 1, hence the added 1.
    if (copied) inventory.set("craft", find_source(grid) + 1, grid[static_cast<std::size_t>(find_source(grid))]);
    return copied;
  });
}

const Module module{
    "kyr_books", {.needs = {"kyr_enchanting", "kyr_formspec", "kyr_init", "kyr_sounds", "kyr_util"}}, load};

}  // namespace
}  // namespace tarnwick::kyr_books
