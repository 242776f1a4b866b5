// form.cpp: the open book, a page of items above and one recipe below.
#include "kyr_clock/kyr_clock.h"
#include "kyr_colors/kyr_colors.h"
#include "kyr_compass/kyr_compass.h"
#include "kyr_craftguide/parts.h"
#include "kyr_init/kyr_vars.h"
#include "tt/numbers.h"

namespace tarnwick::kyr_craftguide {
namespace {

// Turns a player's PlayerData into the text of the book's form, and turns what is pressed in that
// form back into changes of the data. show() fills the item lists and draws for the first time;
// after that submitted() hands the fields to press(), and the form is drawn again when press()
// answers true. Drawing goes from draw() to draw_items() and draw_recipe(), which put together
// their parts mostly with element_text(). draw() also writes pagemax, which turn_page() reads, so
// a page has to be drawn before it can be turned.
constexpr const char* form_name = "kyr_craftguide";
constexpr const char *furnace_icon = "craftguide_furnace.png", *arrow = "craftguide_arrow.png",
                     *fuel_icon = "kyr_craftguide_fuel.png";

// Each "%" is one value.
constexpr struct {
  // Values fill the "%" strictly in order, so a caller's list has to follow the pattern of its
  // kind. A kind that isn't in this table comes out as an empty text, and add_formspec_element()
  // relies on that to refuse it.
  Name kind;
  const char* pattern;
} kinds[] = {
    {"box", "box[%,%;%,%;%]"},
    {"label", "label[%,%;%]"},
    {"image", "image[%,%;%,%;%]"},
    {"button", "button[%,%;%,%;%;%]"},
    {"tooltip", "tooltip[%;%]"},
    {"item_image", "item_image[%,%;%,%;%]"},
    {"image_button", "image_button[%,%;%,%;%;%;%]"},
    {"item_image_button", "item_image_button[%,%;%,%;%;%;%]"},
};

// What a recipe shows for any item of a group.
constexpr struct {
  // Asked before the registered items are searched, and only when an ingredient names a single
  // group: "group:dye" shows kyr_dye:red. The item is taken from here without a check that it
  // exists.
  Name group, item;
} group_stereotypes[] = {
    {"wood", "kyr_core:wood"},
    {"stone", "kyr_core:stone"},
    {"sand", "kyr_core:sand"},
    {"wool", "kyr_wool:white"},
    {"carpet", "kyr_wool:white_carpet"},
    {"dye", "kyr_dye:red"},
    {"water_bucket", "kyr_buckets:bucket_water"},
    {"flower", "kyr_flowers:dandelion"},
    {"mushroom", "kyr_mushrooms:mushroom_brown"},
    {"wood_slab", "kyr_stairs:slab_wood"},
    {"wood_stairs", "kyr_stairs:stair_wood"},
    {"coal", "kyr_core:coal_lump"},
    {"shulker_box", "kyr_chests:violet_shulker_box"},
    {"quartz_block", "kyr_nether:quartz_block"},
    {"banner", "kyr_banners:banner_item_white"},
    {"corvel_conductor_craftable", "corvels:wire_00000000_off"},
    {"purpur_block", "kyr_end:purpur_block"},
    {"normal_sandstone", "kyr_core:sandstone"},
    {"red_sandstone", "kyr_core:redsandstone"},
    {"compass", kyr_compass::stereotype},
    {"clock", kyr_clock::stereotype},
};

// An empty text means that the group has no wording of its own; name_of_groups() then falls back
// on a sentence with the bare group name.
Text group_name(Name group) {
  const struct {
    Name group;
    Text text;
  } names[] = {
      {"shulker_box", S("Any shulker box")},
      {"wool", S("Any wool")},
      {"wood", S("Any wood planks")},
      {"tree", S("Any wood")},
      {"sand", S("Any sand")},
      {"normal_sandstone", S("Any normal sandstone")},
      {"red_sandstone", S("Any red sandstone")},
      {"carpet", S("Any carpet")},
      {"dye", S("Any dye")},
      {"water_bucket", S("Any water bucket")},
      {"flower", S("Any flower")},
      {"mushroom", S("Any mushroom")},
      {"wood_slab", S("Any wooden slab")},
      {"wood_stairs", S("Any wooden stairs")},
      {"coal", S("Any coal")},
      {"quartz_block", S("Any kind of quartz block")},
      {"purpur_block", S("Any kind of purpur block")},
      {"stonebrick", S("Any stone bricks")},
      {"stick", S("Any stick")},
  };
  for (const auto& [of, text] : names)
    if (of == group) return text;
  return "";
}

// "group:wood,flammable" -> wood, flammable. Nothing for an item.
std::vector<std::string> groups_of(Name ingredient) {
  // The prefix "group:" is 6 characters long. Callers tell an item from a group by whether this
  // list is empty.
  return ingredient.starts_with("group:")
             ? split(std::string_view(ingredient.text()).substr(6), ",")
             : std::vector<std::string>();
}
// Looks at the first group without a check, so the list must not be empty. Such ingredients are
// shown like a plain item: with the item's own description and without the "G" mark.
bool is_needle_or_dial(const std::vector<std::string>& groups) {
  return groups[0] == "compass" || groups[0] == "clock";
}

// Finds one item to stand for the ingredient. A single group tries the table first, then an item
// of the same name in kyr_core, so "group:stick" may become kyr_core:stick. Several groups at once
// go straight to the search, where the first registered item that matches wins. The name is empty
// if none does.
Name groups_to_item(Name ingredient) {
  if (const auto groups = groups_of(ingredient); groups.size() == 1) {
    for (const auto& [group, item] : group_stereotypes)
      if (group == Name(groups[0])) return item;
    if (const Name item = "kyr_core:" + groups[0]; find_item(item)) return item;
  }
  for (const ItemDef* def : all_items())
    if (matches(def->name, ingredient)) return def->name;
  return {};
}

// Needs at least one group. Two or more are listed by their bare names, since the wordings of
// group_name() fit only one group each.
std::string name_of_groups(const std::vector<std::string>& groups, Name item) {
  const auto purple = [](std::string_view text) { return colored(kyr_colors::LIGHT_PURPLE, text); };
  if (groups.size() > 1) {
    std::vector<std::string> names;
    for (const std::string& group : groups) names.push_back(purple(group));
    return S("Any item belonging to the groups: @1", join(names, ", "));
  }
  if (is_needle_or_dial(groups)) return item_def(item).description.str();
  if (const Text name = group_name(groups[0]); !name.empty()) return purple(name);
  return S("Any item belonging to the @1 group", purple(groups[0]));
}

// The element is bound to a button by its field name, which is why the recipe's buttons are named
// after their item. Times are told only for a plain item, as the item shown for a group is just
// one of several that would do.
std::string tooltip(Name item, const std::vector<std::string>& groups, double cooking_time = 0) {
  const auto yellow = [](double number) { return colored(kyr_colors::YELLOW, number_text(number)); };
  std::string text = groups.empty() ? item_def(item).description.str() : name_of_groups(groups, item);
  if (groups.empty() && cooking_time > 0) text += "\n" + S("Cooking time: @1", yellow(cooking_time));
  if (const double seconds = burning_time(item); groups.empty() && seconds > 0)
    text += "\n" + S("Burning time: @1", yellow(seconds));
  return element_text("tooltip", {item, form_escape(text)});
}

// Needs a recipe to draw: rnum counts from 1 and has to lie within data.recipes. draw() calls this
// only when that list isn't empty.
std::string draw_recipe(const PlayerData& data) {
  const CraftRecipe& recipe = *data.recipes[data.rnum - 1];
  // The items above take W columns and R rows, so the recipe is placed from R downwards. With W =
  // 8 there are 3 rows of items and middle is about 3.72.
  const double W = data.iX, R = W - 5, middle = W / 2.15;
  const int cells = static_cast<int>(recipe.items.size());
  // A cooking recipe keeps its seconds in width, so it must be ruled out before width is read as a
  // number of columns. For the others a width of 0 means shapeless.
  const bool cooks = recipe.type == "cooking", shapeless = !cooks && *recipe.width == 0;
  const int filled = static_cast<int>(std::ranges::count_if(recipe.items, [](Name item) { return !item.empty(); }));
  // Shapeless recipes get a grid of their own: up to 4 ingredients stand in 2 columns, more of
  // them in 3. The rows are then rounded up, so 7 cells in 3 columns make 3 rows.
  const int w = cooks ? 1 : shapeless ? (filled <= 4 ? 2 : std::min(3, filled)) : static_cast<int>(*recipe.width);
  const int rows = (cells + w - 1) / w;

  const std::size_t count = data.recipes.size();
  std::string text = element_text("button",
      {W - 2.6, R + 3.3, 2.2, 1, "alternate",
          form_escape(
              data.show_usages ? S("Usage @1 of @2", data.rnum, count) : S("Recipe @1 of @2", data.rnum, count))});
  // The button that leads to the next recipe is already in the text, so a player can still get
  // past one that is too big.
  if (std::max(w, rows) > GRID_LIMIT)
    return text + element_text("label",
                      {W / 2 - 2, R + 2.2, form_escape(S("Recipe is too big to be displayed (@1×@2)", w, rows))});

  // Over 3 columns or rows the cells shrink: 4 columns give 3.0 / 4 = 0.75 each, while 3 columns
  // with 5 rows give 3.0 / 5 = 0.6. Smaller recipes keep the fixed size 1.1.
  const bool large = std::max(w, rows) > 3;
  const double size = large ? 3.0 / (w > 3 ? w : rows) : 1.1;
  double rightest = 0;
  for (int i = 1; i <= cells; ++i) {
    const Name ingredient = recipe.items[i - 1];
    if (ingredient.empty()) continue;
    // Moves up recipes of two or more rows by one. With R = 3 and 3 columns, a lone row lands at
    // ceil(1/3 + 3 + 2 - 1) = 5, the middle one of the heights 4, 5 and 6 that three rows take. As
    // i counts from 1, the last cell of a row still rounds to the same height as the first.
    const int column = (i - 1) % w, top = std::min(2, rows);
    const double x = large ? size * column + middle - 2.65 : std::ceil(column + middle - w) - 0.2;
    const double y = large ? size * ((i - 1) / w) + R + 3 - top : std::ceil(double(i) / w + R + 2 - top);
    // The type's icon, the arrow and the output are placed from the rightmost filled cell, so
    // empty columns at the right leave no gap.
    rightest = std::max(rightest, x);
    const std::vector<std::string> groups = groups_of(ingredient);
    // An ingredient may carry more than its name, and only the part before the first space names
    // the item.
    const Name item = groups.empty() ? Name(split(ingredient.text(), " ")[0]) : groups_to_item(ingredient);
    text += element_text("item_image_button",
        {x, y + 0.2, size, size, item, item, groups.empty() || is_needle_or_dial(groups) ? "" : "\nG"});
    if (!groups.empty() || cooks || burning_time(item) > 0) text += tooltip(item, groups, cooks ? *recipe.width : 0);
  }

  // Precedence differs between the two: the furnace icon wins over a registered "cooking" type,
  // but the registered description wins over the built-in word. Any other registered type is shown
  // as itself even if its width is 0.
  const CraftType* type = find_craft_type(recipe.type);
  if (type || shapeless || cooks) {
    const Text icon = cooks ? furnace_icon : type ? type->icon : "craftguide_shapeless.png";
    const Text what = type ? type->description : cooks ? S("Cooking") : S("Shapeless");
    const double x = rightest + 1.2, y = R + 1.7;
    text += element_text("image", {x, y, 0.5, 0.5, icon.str()});
    // This tooltip belongs to an area and not to a field, which the pattern in kinds can't
    // express, so it is written out by hand.
    text += cat("tooltip[", x, ",", y, ";0.5,0.5;", form_escape(what), "]");
  }
  const double arrow_x = rightest + size, output_x = arrow_x + 0.9;
  text += element_text("image", {arrow_x, R + 2.35, 0.9, 0.7, arrow});
  // Fuel usages are written without an output; the flame takes its place and nothing more is
  // drawn.
  if (recipe.output.empty()) return text + element_text("image", {output_x, R + 2.18, 1.1, 1.1, fuel_icon});

  const Name output = split(recipe.output, " ")[0];
  // The picture gets the whole output with its count, the field only the item name, so that a
  // press can look it up.
  text += element_text("item_image_button", {output_x, R + 2.2, 1.1, 1.1, form_escape(recipe.output), output, ""});
  if (burning_time(output) > 0)
    text += tooltip(output, {}) + element_text("image", {output_x + 1, R + 2.33, 0.6, 0.4, arrow}) +
            element_text("image", {output_x + 1.6, R + 2.18, 0.6, 0.6, fuel_icon});
  return text;
}

std::string draw_items(PlayerData& data) {
  // A page holds W * (W - 5) items, 24 at a width of 8, and page 2 then covers the indexes 24 to
  // 47.
  const int W = data.iX, on_page = W * (W - 5), count = static_cast<int>(data.items.size());
  std::string text;
  if (!count) {
    // Tells a list that recipe filters have emptied from a search without a hit: there must be
    // filters, a book that isn't empty, and no search text.
    const bool has_more = !get_recipe_filters().empty() && !init_items().empty() && data.filter.empty();
    text += element_text("label",
        {W / 2.0 - (has_more ? 2 : 1), 2,
            form_escape(has_more ? S("Collect items to reveal more recipes") : S("No item to show"))});
  }
  for (int i = (data.pagenum - 1) * on_page; i < std::min(count, data.pagenum * on_page); ++i) {
    // on_page is a multiple of W, so the column needs no page offset. Index 30 at a width of 8 is
    // column 6 and row 30 % 24 / 8 + 1 = 1.
    const int column = i % W, row = i % on_page / W + 1;
    // Without "_inv" an item that also stands in the recipe would have two buttons of one name,
    // and the recipe's tooltip would apply to both. look_up() gets the name with the ending cut
    // off by press().
    text += element_text(
        "item_image_button", {column - column * 0.05, row, 1.1, 1.1, data.items[i], cat(data.items[i], "_inv"), ""});
  }
  return text;
}

std::string draw(PlayerData& data) {
  const double W = data.iX, R = W - 5;
  // At least 1, so that an empty list reads "1 / 1" and turn_page() has a valid page to stay on.
  // 49 items at a width of 8 make 3 pages.
  data.pagemax = std::max(1, static_cast<int>(std::ceil(static_cast<double>(data.items.size()) / (W * R))));
  const auto icon = [](double x, const char* texture, const char* field) {
    return element_text("image_button", {x, 0.12, 0.8, 0.8, texture, field, ""});
  };
  const auto tip = [](const char* field, Text text) { return element_text("tooltip", {field, form_escape(text)}); };
  const double nearer = W >= 11 ? 0.08 : 0;
  std::string text = cat("size[", W - 0.35, ",", R + 4, "]", kyr_vars::gui_bg_img,
      tip("size_inc", S("Increase window size")), tip("size_dec", S("Decrease window size")),
      icon(W * 0.47, "craftguide_zoomin_icon.png", "size_inc"),
      icon(W * 0.47 + 0.6, "craftguide_zoomout_icon.png", "size_dec"),
      icon(2.4, "craftguide_search_icon.png", "search"), icon(3.05, "craftguide_clear_icon.png", "clear"),
      "field_close_on_enter[filter;false]field_enter_after_edit[filter;true]", tip("search", S("Search")),
      tip("clear", S("Reset")), tip("prev", S("Previous page")), tip("next", S("Next page")),
      element_text("label", {W - 2.2, 0.22, form_escape(colored("#383838", cat(data.pagenum, " / ", data.pagemax)))}),
      icon(W - 3.1 - nearer, "craftguide_prev_icon.png", "prev"),
      icon(W - 1.2 - nearer, "craftguide_next_icon.png", "next"), "field[0.3,0.32;2.5,1;filter;;",
      form_escape(data.filter), "]", draw_items(data));
  if (!data.recipes.empty()) text += draw_recipe(data);
  for (const auto& [name, element] : get_formspec_elements()) {
    std::vector<Value> values = element.element(data);
    if (values.empty()) continue;
    // The field name goes in before the last value, the label, as the button patterns want it: x,
    // y, w, h, label becomes x, y, w, h, name, label. The check for empty values above keeps end()
    // - 1 valid.
    if (contains(element.type.text(), "button")) values.insert(values.end() - 1, name);
    text += element_text(element.type, values);
  }
  return text;
}

void redraw(Player player, PlayerData& data) { show_form(player, form_name, draw(data)); }

// The text is lowered because search() compares it with lowered descriptions. filter has to be set
// before the call, which reads it from data, and the page goes back to 1 since the new list may be
// shorter.
bool search_for(PlayerData& data, const std::string& typed) {
  const std::string wanted = lower(typed);
  if (wanted.empty() || wanted == data.filter) return false;
  data.filter = wanted;
  data.pagenum = 1;
  search(data);
  return true;
}

// Pressing the item that is already open switches between its recipes and its usages. show_usages
// is set before recipes_for(), which reads it and may turn it on for an item without recipes. If
// nothing comes back, the flag is restored and the old view stays.
bool look_up(Player player, PlayerData& data, Name item) {
  const bool showed_usages = data.show_usages;
  data.show_usages = item == data.query_item && !showed_usages;
  Recipes recipes = recipes_for(item, data, player);
  if (recipes.empty()) {
    data.show_usages = showed_usages;
    return false;
  }
  data.query_item = item;
  data.recipes = std::move(recipes);
  data.rnum = 1;
  return true;
}

bool show_next_recipe(PlayerData& data) {
  if (data.recipes.size() < 2) return false;
  // Counts from 1 and wraps: at 3 of 3 it gives 3 % 3 + 1 = 1.
  data.rnum = data.rnum % static_cast<int>(data.recipes.size()) + 1;
  return true;
}

// Round and round: the first page follows on the last one.
bool turn_page(PlayerData& data, int by) {
  if (data.pagemax == 1) return false;
  data.pagenum += by;
  if (data.pagenum > data.pagemax) data.pagenum = 1;
  if (data.pagenum < 1) data.pagenum = data.pagemax;
  return true;
}

// The width also decides the rows, so going from 8 to 9 raises a page from 24 to 36 items and the
// old page number would show other ones. At either limit nothing changes and nothing is redrawn.
bool widen(PlayerData& data, int by) {
  const int wanted = std::clamp(data.iX + by, MIN_LIMIT, MAX_LIMIT);
  if (wanted == data.iX) return false;
  data.iX = wanted;
  data.pagenum = 1;
  return true;
}

// Whether the form has to be drawn anew.
bool press(Player player, PlayerData& data, const FormFields& fields) {
  // Elements added through the API come before the book's own buttons. Their action has to show
  // the form again itself if it changes something, because the answer here is false.
  for (const auto& [name, element] : get_formspec_elements()) {
    if (!element.action || !fields.has(name.text())) continue;
    element.action(player, data);
    return false;
  }
  if (fields.has("clear")) {
    reset(data);
    return true;
  }
  if (fields.has("alternate")) return show_next_recipe(data);
  // Empty text starts no search; "clear" is the way back to the whole list.
  if ((fields.enter() == "filter" || fields.has("search")) && !fields["filter"].empty())
    return search_for(data, fields["filter"]);
  if (fields.has("next")) return turn_page(data, 1);
  if (fields.has("prev")) return turn_page(data, -1);
  if (fields.has("size_inc")) return widen(data, 1);
  if (fields.has("size_dec")) return widen(data, -1);
  // Item buttons are known by the colon in their name. Those of the recipe, its output included,
  // carry the plain item name and arrive here as well.
  for (const auto& [field, _] : fields.all) {
    if (!contains(field, ":")) continue;
    const std::string_view name = field;  // those of the page above end with "_inv"
    return look_up(player, data, Name(name.ends_with("_inv") ? name.substr(0, name.size() - 4) : name));
  }
  return false;
}

bool submitted(Player player, const std::string& form, const FormFields& fields) {
  if (form == form_name) {
    PlayerData& data = data_of(player);
    if (press(player, data, fields)) redraw(player, data);
    return true;
  }
  // A button of this name in another form opens the book.
  if (fields.has("__kyr_craftguide")) show(player.name());
  return false;
}

}  // namespace

// Texts go in as they are, so whatever may hold form characters must pass form_escape() first.
// "tooltip" with "next" and "Next page" gives "tooltip[next;Next page]". Missing values leave
// their place empty, surplus ones are ignored.
std::string element_text(Name kind, const std::vector<Value>& values) {
  std::string text;
  for (const auto& [name, pattern] : kinds) {
    if (name != kind) continue;
    auto value = values.begin();
    for (const char c : std::string_view(pattern)) {
      if (c != '%') {
        text += c;
      } else if (value != values.end()) {
        text += value->kind() == Value::Kind::number ? tt::decimals(value->number(), 6) : value->text();
        ++value;
      }
    }
  }
  return text;
}

void load_form() { on_form.add(submitted); }

void show(const std::string& name) {
  const Player player = find_player(name);
  if (!player) return;
  PlayerData& data = data_of(player);
  // With recipe filters the visible items may differ at each opening, so they are gathered again
  // and the current search is repeated on them. Without filters the full list is copied once, and
  // later openings keep the search, page and recipe as they were left.
  if (!get_recipe_filters().empty()) {
    data.items_raw = get_filtered_items(player);
    search(data);
  } else if (data.items_raw.empty()) {
    data.items_raw = data.items = init_items();
  }
  redraw(player, data);
}

}  // namespace tarnwick::kyr_craftguide
