// books.cpp: who writes in a blank book owns it. The owner may go on writing, everybody else reads it page by page.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

constexpr Name blank = "default:book", written = "default:book_written";
constexpr const char* book_form_name = "default:book";
constexpr int lines_on_page = 14;
constexpr std::size_t longest_title = 80, longest_text = 10'000, longest_shown_title = 38, shortened_title = 35;
// The numbers are the places of the captions in header(), Write being 1 and Read 2, so the number
// that the form sends back can be compared directly.
enum Tab { no_tab, write_tab, read_tab };

// book_on_use enters a writer; closing the form or leaving the game removes the entry. The tab is
// shared by the owners in a game, not kept for each player.
struct OpenBooks {
  std::map<std::string, int> writers;  // the slot of the book that each player has open
  int tab = no_tab;                    // the last one that any owner chose
};
PerGame<OpenBooks> open_books;

struct Book {
  std::string title, text, owner;
  long long page = 1, pages = 1;
  bool has_page = false;
};

// A stack without an owner reads as an empty book that belongs to the reader. A book without a
// page field keeps page 1 of 1, and text_of_page then gives its whole text.
Book read(const ItemStack& stack, const std::string& reader) {
  const Metadata& meta = stack.meta();
  if (!meta.has("owner")) return {.owner = reader};
  Book book{
      .title = meta.text("title"),
      .text = meta.text("text"),
      .owner = meta.text("owner"),
      .has_page = meta.has("page"),
  };
  if (book.has_page) {
    book.page = meta.whole("page");
    book.pages = meta.whole("page_max");
  }
  return book;
}

std::string text_of_page(const Book& book) {
  const std::vector<std::string> lines = split(book.text, "\n", true);
  const long long count = static_cast<long long>(lines.size());
  std::string text;
  // Bounding the page by the number of lines keeps a huge stored page number from overflowing the
  // multiplication below.
  if (book.has_page && book.page > 0 && book.page <= count)
    for (long long i = lines_on_page * (book.page - 1); i < std::min(lines_on_page * book.page, count); ++i)
      text += lines[static_cast<std::size_t>(i)] + "\n";
  return text.empty() ? book.text : text;
}

std::string header(int tab) {
  return cat("tabheader[0,0;book_header;", form_escape(S("Write")), ",", form_escape(S("Read")), ";", tab, "]");
}
std::string write_form(const Book& book) {
  return cat("size[8,8]field[0,0.5;8,1;title;", form_escape(S("Title:")), ";", form_escape(book.title), "]",
      "textarea[0,1.75;8,5.5;text;", form_escape(S("Contents:")), ";", form_escape(book.text), "]",
      "exit_button[2.5,7.4;3,1;save;", form_escape(S("Save")), "]");
}
std::string read_form(const Book& book) {
  return cat("size[8,8]label[0,0;", form_escape(S("by @1", book.owner)), "]",
      "table_options[background=#00000000;highlight=#00000000;border=false]table[0,0.4;8,0.7;title;",
      form_escape(book.title), "]textarea[0,1.4;8,5.8;;;", form_escape(text_of_page(book)), "]",
      "button[2,7.4;1,1;book_prev;<]label[3.25,7.6;", form_escape(S("Page @1 of @2", book.page, book.pages)), "]",
      "button[5,7.4;1,1;book_next;>]");
}

// The order matters: an empty book gets the writing form without tabs, whoever holds it; then
// strangers get the reading form; what remains is the owner, who gets the tabs. While no tab has
// been chosen, the owner starts with writing.
std::string form(const Book& book, const std::string& reader) {
  if (book.title.empty() && book.text.empty()) return write_form(book);
  if (book.owner != reader) return read_form(book);
  const int tab = open_books->tab == read_tab ? read_tab : write_tab;
  return (tab == read_tab ? read_form(book) : write_form(book)) + header(tab);
}

// Books of older worlds keep everything in one text.
void convert(ItemStack& stack) {
  const Value old = deserialize(stack.meta().text(""));
  if (!old.is_table()) return;
  Metadata::Fields fields;
  // Numbers such as page and page_max become text here, and read() gets them back as whole
  // numbers.
  for (const auto& [key, value] : old.entries())
    fields[key.text()] = value.kind() == Value::Kind::number ? number_text(value.number()) : value.text();
  stack.meta().assign(fields);
}

// Converting comes first because read() knows just the separate fields. The returned stack carries
// the converted fields back to the hand. turn_page ignores the result, since book_submitted stores
// that stack itself.
Answer book_on_use(ItemStack& stack, Object user) {
  const Player player(user);
  if (!player) return {};
  convert(stack);
  show_form(player, book_form_name, form(read(stack, player.name()), player.name()), {.in_hand = true});
  open_books->writers[player.name()] = player.wield_slot();
  return stack;
}

std::string clean(const std::string& given) {
  // The pair "\r\n" has to go first, or it would turn into two line breaks. The text is cut before
  // the replacing, so the result may be shorter than the limit.
  std::string text = replace_all(replace_all(cut_text(given, longest_text), "\r\n", "\n"), "\r", "\n");
  // Taken as unsigned, the bytes of UTF-8 letters lie above 127 and stay; as negative numbers they
  // would count as control characters.
  std::erase_if(text, [](unsigned char c) { return (c < 32 && c != '\t' && c != '\n') || c == 127; });
  return text;
}

void write(ItemStack& book, const std::string& title, const std::string& text, const std::string& writer) {
  Metadata& meta = book.meta();
  const std::string own_title = cut_text(typed_line(title), longest_title), own_text = clean(text);
  // A title of 38 is shown whole, while one of 39 becomes 35 and three dots, which makes 38 again.
  const bool fits = own_title.size() <= longest_shown_title;
  meta.set("title", own_title);
  meta.set("owner", writer);
  meta.set("description", S("\"@1\" by @2", fits ? own_title : cut_text(own_title, shortened_title) + "...", writer));
  meta.set("text", own_text);
  meta.set("page", 1);
  // There is one line more than there are line breaks, so this rounds up: 13 breaks give 27 / 14 =
  // 1 page, 14 breaks give 28 / 14 = 2. An empty text still has 1 page.
  meta.set("page_max", (std::ranges::count(own_text, '\n') + lines_on_page) / lines_on_page);
}

// False when it is another one's book: then nothing changes.
bool save(ItemStack& stack, const FormFields& fields, Player writer) {
  const std::string& owner = stack.meta().text("owner");
  if (!owner.empty() && owner != writer.name() && stack.meta().has("title") && stack.meta().has("text")) return false;
  // A single blank book or a written one is changed where it lies. From a stack of blank ones just
  // one may become written, as the metadata belongs to the whole stack.
  if (stack.name != blank || stack.count == 1) {
    stack.rename(written);
    write(stack, fields["title"], fields["text"], writer.name());
    return true;
  }
  stack.take();
  ItemStack book(written);
  write(book, fields["title"], fields["text"], writer.name());
  // The inventory slot still holds the full blank stack at this moment, so the new book lands
  // elsewhere. book_submitted stores the reduced stack afterwards: of 5 blank books 4 remain.
  give_or_drop(writer, writer.pos(), book);
  return true;
}

bool turn_page(ItemStack& stack, bool forward, Player reader) {
  Metadata& meta = stack.meta();
  if (!meta.has("page")) return false;
  const long long page = meta.whole("page"), pages = meta.whole("page_max");
  // Both ends wrap round: with 3 pages, forward from 3 leads to 1 and back from 1 leads to 3.
  meta.set("page", forward ? (page < pages ? page + 1 : 1) : (page > 1 ? page - 1 : pages));
  book_on_use(stack, reader);
  return true;
}

void choose_tab(const Book& book, const std::string& chosen, Player player) {
  const auto tab = read_whole(chosen).value_or(no_tab);
  if (tab != write_tab && tab != read_tab) return;
  open_books->tab = static_cast<int>(tab);
  show_form(player, book_form_name, (tab == read_tab ? read_form(book) : write_form(book)) + header(open_books->tab));
}

void book_submitted(Player player, const std::string& name, const FormFields& fields) {
  const auto writer = open_books->writers.find(player.name());
  if (name != book_form_name || writer == open_books->writers.end()) return;
  // Copied because the entry may be erased below, and because turn_page goes through book_on_use,
  // which writes the entry anew.
  const int slot = writer->second;
  ItemStack stack = player.inventory().get("main", slot);
  if (stack.name != blank && stack.name != written)
    return tell(player.name(), S("The book you were writing to mysteriously disappeared.").str());
  // A change of tab ends here, before anything is saved or the writer forgotten. The form is drawn
  // again from the stored book, so text typed but not saved is lost.
  if (fields.has("book_header") && stack.meta().text("owner") == player.name())
    return choose_tab(read(stack, player.name()), fields["book_header"], player);
  // The Save button closes the form too, so quit and save arrive together; the slot and stack at
  // hand are enough to finish saving.
  if (fields.quit()) open_books->writers.erase(writer);

  bool changed = false;
  if (fields.has("save") && fields.has("title") && fields.has("text")) changed = save(stack, fields, player);
  else if (fields.has("book_next") || fields.has("book_prev"))
    changed = turn_page(stack, fields.has("book_next"), player);
  if (changed) player.inventory().set("main", slot, stack);
}

}  // namespace

void register_craft_metadata_copy(Name ingredient, Name result) {
  register_shapeless(result, {ingredient, result});
  on_craft.add(
      [result](const ItemStack& crafted, Player, const std::vector<ItemStack>& grid, Inventory& inventory) -> Answer {
        if (crafted.name != result) return {};
        const auto original = std::ranges::find(grid, result, &ItemStack::name);
        if (original == grid.end()) return {};
        // The recipe uses up the original, so it is put back into its place. Craft slots count
        // from 1, the grid from 0: an original at index 2 returns to slot 3.
        inventory.set("craft", static_cast<int>(original - grid.begin()) + 1, *original);
        ItemStack copy = crafted;
        copy.meta().assign(original->meta().fields());
        return copy;
      });
}

void load_books() {
  ItemDef book{
      .description = S("Book"),
      .groups = {{"book", 1}, {"flammable", 3}},
      .inventory_image = "default_book.png",
      .on_use = book_on_use,
  };
  register_craftitem(blank, book);
  // The blank book is registered already, so the changes from here on concern just the written
  // one. It stacks to 1 because each carries its own text.
  book.description = S("Book with Text");
  book.groups.set("not_in_creative_inventory", 1);
  book.inventory_image = "default_book_written.png";
  book.stack_max = 1;
  register_craftitem(written, book);

  constexpr Name paper = "default:paper";
  register_shaped(blank, {{paper}, {paper}, {paper}});
  register_craft_metadata_copy(blank, written);
  for (const Name item : {blank, written}) register_fuel(item, 3);
  on_form.add(book_submitted);
  on_leave.add([](Player player) { open_books->writers.erase(player.name()); });
}

}  // namespace brenmoor::default_
