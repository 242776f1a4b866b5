// editor.cpp: the form in which players choose their skin. It has a tab for each kind of thing,
// some with several pages.
#include <span>
#include "kyr_armor/kyr_armor.h"
#include "kyr_skins/parts.h"

namespace tarnwick::kyr_skins {
namespace {

// Builds the skin form as text and turns what players press in it into changes of their skin.
// show_formspec puts the form together from the tab buttons, a turnable body, the content of the
// tab, the colours and the page arrows, and notes tab and page in the player's Editor. Answers
// come in through submit, and edit finds out from the field names which button was pressed, so the
// names given while building must match those looked for there. A change is put on the player at
// once and the form is shown again. It is stored when the form is closed.
constexpr const char* form_name = "kyr_skins:skins";

// The name is the field of the tab's button, the key for find_tab and what Editor remembers. Tabs
// that stand for no part of a skin keep part_count, which is no valid index into textures or
// colors.
struct Tab {
  const char *name, *label;
  Part part = part_count;
};
// Order matters. The first tab is the fallback of find_tab and the one left when a whole skin is
// worn, and the position of a tab picks its frame in kyr_skins_icons.png.
constexpr Tab tabs[] = {
    {"skin", "Skins"},
    {"template", "Templates"},
    {"base", "Bases", base},
    {"headwear", "Headwears", headwear},
    {"hair", "Hairs", hair},
    {"eye", "Eyes", eye},
    {"mouth", "Mouths", mouth},
    {"top", "Tops", top},
    {"arm", "Arm size"},
    {"bottom", "Bottoms", bottom},
    {"footwear", "Footwears", footwear},
    {"cape", "Capes", cape},
};
// Page sizes fit the grid of four columns: 8 whole skins make two rows of tall cells and 16 parts
// make four rows. Capes are listed one below another.
constexpr int skins_a_page = 8, parts_a_page = 16, capes_a_page = 5, columns = 4, colors_a_row = 6;

struct Paint {
  Color color;
  const char* name;
};
// These are the same values that edit accepts for the base, so a colour from this palette is not
// turned down there.
constexpr Paint base_paints[] = {{base_color[0], "Light"}, {base_color[1], "Medium"}, {base_color[2], "Dark"}};
constexpr Paint paints[] = {
    {0xFF613915, "Dark Brown"},
    {0xFF97491B, "Medium Brown"},
    {0xFFB17050, "Light Brown"},
    {0xFFE2BC7B, "Beige"},
    {0xFF706662, "Grey"},
    {0xFF151515, "Black"},
    {0xFFC21C1C, "Red"},
    {0xFF178C32, "Green"},
    {0xFFAE2AD3, "Plum"},
    {0xFFEBE8E4, "White"},
    {0xFFE3DD26, "Yellow"},
    {0xFF449ACC, "Light Blue"},
    {0xFF124D87, "Dark Blue"},
    {0xFFFC0EB3, "Pink"},
    {0xFFD0672A, "Orange"},
};
std::span<const Paint> palette_of(Part part) {
  if (part == base) return base_paints;
  return paints;
}

struct Editor {
  std::string active_tab = "skin";
  int page_num = 1;
  Delayed form_send_job{};  // a colour that is still being mixed
};
constexpr Field<Editor> editor{"kyr_skins:editor"};

// The result refers into tabs itself, not to a copy, because tab_buttons recognises the active tab
// by its address. An unknown name gives the first tab.
const Tab& find_tab(std::string_view name) {
  const auto tab = std::ranges::find(tabs, name, &Tab::name);
  return tab == std::end(tabs) ? tabs[0] : *tab;
}
// Relies on cape and part_count coming after the other parts in Part. Capes are left out because
// they have a list of their own.
bool is_part(const Tab& tab) { return tab.part < cape; }
// Null means that the tab has no part or that the worn skin has no colour for it. In both cases
// the form shows no palette and edit takes no colour. The part is compared with part_count before
// it is used as an index.
const std::optional<Color>* color_of(const Skin& skin, const Tab& tab) {
  return tab.part < part_count && skin.colors[tab.part] ? &skin.colors[tab.part] : nullptr;
}

// Selectors are asked anew at each call, so the list can shrink or grow while a form is open.
std::vector<const Cape*> allowed_capes(Player player) {
  std::vector<const Cape*> capes;
  for (const Cape& cape : looks().capes)
    if (!cape.selector_func || cape.selector_func(player)) capes.push_back(&cape);
  return capes;
}

// Rounds up and gives at least one page: 17 entries at 16 a page make (17 + 15) / 16 = 2, and none
// at all still make 1.
int pages(std::size_t entries, int a_page) { return std::max(1, (static_cast<int>(entries) + a_page - 1) / a_page); }
int page_count(Player player, const Tab& tab) {
  // Skins are numbered from 0, so a last number of 7 means eight skins, and with the player's own
  // skin nine cells on two pages.
  if (tab.name == std::string_view("skin"))
    return pages(static_cast<std::size_t>(last_simple_skin()) + 2, skins_a_page);
  if (tab.part == cape) return pages(allowed_capes(player).size() + 1, capes_a_page);
  return is_part(tab) ? pages(looks().textures[tab.part].size(), parts_a_page) : 1;
}

// The capes of a page. On the first one "(None)" takes the first place.
std::vector<const Cape*> capes_on(Player player, int page) {
  const std::vector<const Cape*> all = allowed_capes(player);
  std::vector<const Cape*> shown;
  // Page 1 holds the capes 0 to 3 beside "(None)", and page 2 starts at 5 - 1 = 4 and holds 4 to
  // 8.
  for (int i = std::max(0, (page - 1) * capes_a_page - 1);
       i < page * capes_a_page - 1 && i < static_cast<int>(all.size()); ++i)
    shown.push_back(all[static_cast<std::size_t>(i)]);
  return shown;
}

// Elements. The content of a tab begins here, and its cells are so far apart.
constexpr double left = 3.8, above = 0.4, cell = 1.7;

std::string place(double x, double y, double w, double h) { return cat(x, ",", y, ";", w, ",", h, ";"); }
std::string body(
    double x, double y, double w, double h, const std::string& name, const std::string& texture, bool slim_arms) {
  // Texture text has brackets of its own, as in "[colorize", and would break the form if it were
  // not escaped.
  return cat("model[", place(x, y, w, h), name, ";", player_mesh(slim_arms), ";", form_escape(texture),
      ",blank.png,blank.png;0,180;false;true]");
}
std::string picture_button(
    double x, double y, double w, double h, const std::string& texture, const std::string& name) {
  return cat("image_button[", place(x, y, w, h), form_escape(texture), ";", form_escape(name), ";;false]");
}
// Pictures have no words: these say what a button chooses, and whether it is worn.
std::string tip(const std::string& name, const Text& words, bool is_chosen) {
  return cat("tooltip[", form_escape(name), ";", form_escape(is_chosen ? S("@1 (chosen)", words) : words), "]");
}
// Lies over a picture that the caller has put into the form before. The button is see-through
// until its entry is worn, and then it shows the frame.
std::string choice(double x, double y, double w, double h, const std::string& name, const Text& words, bool is_chosen) {
  const std::string button = picture_button(x, y, w, h, is_chosen ? "kyr_skins_select_overlay.png" : blank, name);
  return button + tip(name, words, is_chosen);
}
std::string select_button(double x, double y, const std::string& name) {
  return cat("button[", place(x, y, 2, 0.8), form_escape(name), ";", form_escape(S("Select")), "]");
}

std::string whole_skins(const Skin& skin, int page) {
  std::string form;
  // The player's own skin has the index -1, so page 1 runs from -1 to 6 and page 2 from 7 to 14,
  // or to the last skin if that comes sooner.
  const int first = skins_a_page * (page - 1) - 1, last = std::min(first + skins_a_page - 1, last_simple_skin());
  for (int index = first; index <= last; ++index) {
    // The sixth cell of a page, index - first = 5, falls into column 1 of row 1: x = 3.8 + 1.7 =
    // 5.5 and y = 0.4 + 3.4 = 3.8.
    const double x = left + (index - first) % columns * cell, y = above + (index - first) / columns * 2 * cell;
    Skin shown = skin;
    // With an empty id compile_skin puts the player's own parts together, so the first cell shows
    // the skin that is there to go back to.
    shown.simple_skins_id = index < 0 ? "" : looks().simple_skins.at(index).texture;
    form += body(x, y, 1.6, 3.2, cat("skin", index), compile_skin(shown), has_slim_arms(shown));
    const Text words = index < 0 ? S("Your own skin") : S("Skin @1", index + 1);
    // The bare index is the name of the button, and choose_whole reads it back as a number.
    form += choice(x, y, 1.6, 3.2, cat(index), words, shown.simple_skins_id == skin.simple_skins_id);
    if (index < 0) form += cat("image[", place(x, y, 0.5, 0.5), "kyr_skins_button.png]");
  }
  return form;
}

std::string templates() {
  std::string form;
  for (const int i : {0, 1}) {
    const Skin& skin = looks().templates[i];
    const double x = left + i * 3;
    // The second template is the one with slim arms, as dress_templates sets it up. The buttons
    // count from 1, while the templates count from 0.
    form += body(x, above, 2, 4, cat("model", i + 1), compile_skin(skin), i == 1) +
            select_button(x, 4.6, cat("template", i + 1));
  }
  return form;
}

std::string cape_slots(Player player, int page) {
  std::string form;
  double y = above;
  if (page == 1) {
    form +=
        cat("label[", left, ",", y + 0.4, ";", form_escape(S("(None)")), "]") + select_button(left + 3, y, "nocape");
    y += 1.3;
  }
  for (const Cape* cape : capes_on(player, page)) {
    form += cat("image[", place(left, y, 0.6, 1.2), form_escape(cape->name), ".png]") +
            select_button(left + 3, y, cape->name);
    y += 1.3;
  }
  return form;
}

const std::string* mask_of(const std::string& texture) {
  const auto mask = looks().masks.find(texture);
  return mask == looks().masks.end() ? nullptr : &mask->second;
}

// The part on a gray body.
std::string preview(const Skin& skin, const Tab& tab, const std::string& texture) {
  // The worn base is the body beneath whatever part is shown. Its mask is coloured gray where it
  // has one; without a mask the base is taken as it is, and without a base a blank picture.
  const std::string &body = skin.textures[base], *body_mask = mask_of(body), *mask = mask_of(texture);
  std::string all = body_mask ? cat(*body_mask, "^[colorize:gray^", body) : body.empty() ? blank : body;
  // The worn colour goes onto the mask of the shown texture, so all cells of a page preview in the
  // colour that the part would get.
  if (const auto* color = color_of(skin, tab); color && mask)
    all += cat("^(", *mask, "^[colorize:", color_string(**color), ":alpha)");
  return cat(all, "^", texture);
}

std::string part_cells(const Skin& skin, const Tab& tab, int page) {
  const char* mesh = "kyr_skins_head.obj";
  if (tab.part == top) mesh = "kyr_skins_top.obj";
  else if (tab.part == bottom || tab.part == footwear) mesh = "kyr_skins_bottom.obj";
  const std::vector<std::string>& all = looks().textures[tab.part];
  std::string form;
  for (int i = 0; i < parts_a_page; ++i) {
    // Page 2 starts at entry 16. The loop ends at the last texture, which leaves the final page
    // partly empty.
    const std::size_t at = static_cast<std::size_t>((page - 1) * parts_a_page + i);
    if (at >= all.size()) break;
    const double x = left + i % columns * cell, y = above + i / columns * cell;
    const auto turned = looks().preview_rotations.find(all[at]);
    const Tilt tilt = turned == looks().preview_rotations.end() ? Tilt() : turned->second;
    form += cat("model[", place(x, y, 1.6, 1.6), "part", at + 1, ";", mesh, ";",
        form_escape(preview(skin, tab, all[at])), ";", tilt.x, ",", tilt.y, ";false;false]");
    const Text words = all[at] == blank ? S("None") : S("@1: number @2", S(tab.label), at + 1);
    // The button is named after the texture, and edit looks for that name in the list of the part.
    form += choice(x, y, 1.6, 1.6, all[at], words, skin.textures[tab.part] == all[at]);
  }
  return form;
}

std::string arms(const Skin& skin) {
  std::string form;
  for (const bool slim : {false, true}) {
    const std::string name = slim ? "slim_arms" : "thick_arms";
    const double x = left + slim * 2 * cell;
    form += picture_button(x, above, 1.6, 1.6, cat("kyr_skins_", name, ".png"), name);
    form += tip(name, slim ? S("Slim arms") : S("Thick arms"), skin.slim_arms == slim);
    if (skin.slim_arms == slim) form += cat("image[", place(x, above, 1.6, 1.6), "kyr_skins_select_overlay.png]");
  }
  return form;
}

// Each paint is a button whose name is the colour as a decimal number, which edit turns back into
// a colour. The one worn now gets a frame.
std::string colors(const Tab& tab, Color now) {
  constexpr double y = 7.4, size = 0.8;
  std::string form;
  const std::span<const Paint> palette = palette_of(tab.part);
  for (std::size_t i = 0; i < palette.size(); ++i) {
    // Six paints fill a row, so paint 7 stands in column 1 of row 1, at 3.8 + 0.9 = 4.7 and 7.4 +
    // 0.9 = 8.3.
    const double at_x = left + double(i % colors_a_row) * 0.9, at_y = y + double(i / colors_a_row) * 0.9;
    const auto [color, name] = palette[i];
    const std::string filled = cat("blank.png^[noalpha^[colorize:", color_string(color), ":alpha");
    form += picture_button(at_x, at_y, size, size, filled, cat(color)) + tip(cat(color), S(name), color == now);
    if (color == now) form += cat("image[", place(at_x, at_y, size, size), "kyr_skins_select_overlay.png]");
  }
  // The base gets no bars, as mixing would lead to colours outside base_color.
  if (tab.part == base) return form;
  struct Bar {
    const char *name, *color;
    int shift;
  };
  form += "scrollbar_options[min=0;max=255;smallstep=20]";
  double at = y;
  for (const Bar& bar : {Bar{"red", "#FF0000", 16}, Bar{"green", "#00FF00", 8}, Bar{"blue", "#0000FF", 0}}) {
    // The shift comes before the mask, so each bar shows one byte: for 0xFF613915 the red bar
    // stands at 0x61 = 97. mixed_color reads the bars by these names.
    form += cat("box[", place(9.4, at, 4.4, 0.7), bar.color, "]scrollbar[", place(9.8, at + 0.1, 3.6, 0.5),
        "horizontal;", bar.name, ";", now >> bar.shift & 255, "]label[9.5,", at + 0.35, ";-]label[13.5,", at + 0.35,
        ";+]");
    at += 0.9;
  }
  return form;
}

std::string content(Player player, const Skin& skin, const Tab& tab, int page) {
  if (tab.part == cape) return cape_slots(player, page);
  if (is_part(tab)) return part_cells(skin, tab, page);
  const std::string_view name = tab.name;
  // Arms are what is left over, so a new tab without a part needs a branch of its own before them.
  return name == "skin" ? whole_skins(skin, page) : name == "template" ? templates() : arms(skin);
}

std::string tab_buttons(const Skin& skin, const Tab& active) {
  std::string form;
  for (std::size_t i = 0; i < std::size(tabs); ++i) {
    const double y = 0.3 + double(i) * 0.87;
    if (&tabs[i] == &active) form += cat("style[", active.name, ";bgcolor=green]");
    form += cat("button[", place(0.3, y, 3.2, 0.8), tabs[i].name, ";", form_escape(S(tabs[i].label)), "]image[",
        place(0.4, y + 0.1, 0.6, 0.6), form_escape(cat("kyr_skins_icons.png^[verticalframe:", std::size(tabs), ":", i)),
        "]");
    // While a whole skin is worn its own parts are not seen, so the list ends after the first tab.
    if (!skin.simple_skins_id.empty()) break;
  }
  return form;
}

// An arrow appears just where there is a page to go to, and a single page gets neither arrows nor
// a count.
std::string page_controls(int page, int count) {
  constexpr double y = 10.2;
  std::string form;
  if (page > 1) {
    form += picture_button(left, y, 0.6, 0.6, "kyr_skins_arrow.png^[transformFX", "previous_page");
    form += tip("previous_page", S("Previous page"), false);
  }
  if (page < count) {
    form += picture_button(left + 2.4, y, 0.6, 0.6, "kyr_skins_arrow.png", "next_page");
    form += tip("next_page", S("Next page"), false);
  }
  if (count > 1) form += cat("label[", left + 0.9, ",", y + 0.3, ";", page, " / ", count, "]");
  return form;
}

// What is pressed

void show_again(Player player) { show_formspec(player, player.get(editor).active_tab, player.get(editor).page_num); }
void apply(Player player) {
  update_player_skin(player);
  show_again(player);
}
// The texture is a cape's mask, or blank for none, and not the name by which the form lists the
// cape.
void wear_cape(Player player, const std::string& texture) {
  player_skins(player).textures[cape] = texture;
  update_player_skin(player);
  kyr_armor::update(player);
  show_again(player);
}

// The colour that the three bars show, when one of them was moved.
std::optional<Color> mixed_color(const FormFields& fields) {
  bool moved = false;
  // Starts from full opacity and adds the three bytes at their places. The sum is a double, so
  // even absurd values can be checked against the range of a colour before the cast.
  double color = 0xFF000000;
  for (const auto& [name, factor] : {std::pair("red", 65536.0), std::pair("green", 256.0), std::pair("blue", 1.0)}) {
    const std::string& value = fields[name];
    // All three bars send their values, and the first letters tell which one was moved. The number
    // starts at the fifth character: "CHG:97" for red adds 97 * 65536. Text that is no number
    // counts as 0.
    moved = moved || value.starts_with("CHG");
    color += factor * (value.size() > 4 ? read_number(value.substr(4)).value_or(0) : 0);
  }
  if (!moved || color < 0 || color > 0xFFFFFFFF) return {};
  return static_cast<Color>(color);
}

// So a bar can be dragged without the form being sent again under the mouse.
void color_later(Player player, Part part, Color color) {
  player.get(editor).form_send_job = after(0.2, [player, part, color] {
    // The player may have left during the 0.2 seconds.
    if (!player) return;
    player.get(editor).form_send_job = {};
    player_skins(player).colors[part] = color;
    apply(player);
  });
}

void choose_whole(Player player, const std::string& field) {
  const auto index = read_number(field);
  const int last = last_simple_skin();
  // Besides the range this asks for a last skin above 0. The check also keeps the lookup below
  // from adding an empty entry to the map, as numbers up to last_simple_skin have no gaps.
  if (!index || !last || *index < -1 || *index > last) return;
  player_skins(player).simple_skins_id = *index < 0 ? "" : looks().simple_skins[static_cast<int>(*index)].texture;
  apply(player);
}

// Goes from fields with fixed names to those that need interpreting, and the first match decides.
// Templates, capes, tabs and pages come before the colours and the plain buttons, because a form
// with bars sends their values along with whatever was pressed.
void edit(Player player, const FormFields& fields) {
  Skin& skin = player_skins(player);
  const Editor& shown = player.get(editor);
  const Tab& tab = find_tab(shown.active_tab);
  for (const int i : {1, 0})
    if (fields.has(cat("template", i + 1))) {
      // Replaces the whole skin, cape and colours included, and not just the parts the template
      // names.
      skin = looks().templates[i];
      return apply(player);
    }
  if (fields.has("nocape")) return wear_cape(player, blank);
  // Looks through the capes of the page as the player may wear them now, so a name that the
  // selector refuses has no effect.
  if (tab.part == cape)
    for (const Cape* cape : capes_on(player, shown.page_num))
      if (fields.has(cape->name)) return wear_cape(player, cape->mask);
  for (const Tab& other : tabs)
    if (fields.has(other.name)) return show_formspec(player, other.name, 1);
  // The page may step out of range here, since show_formspec clamps it.
  for (const auto& [name, by] : {std::pair("next_page", 1), std::pair("previous_page", -1)})
    if (fields.has(name)) return show_formspec(player, shown.active_tab, shown.page_num + by);
  if (tab.name == std::string_view("arm")) {
    if (fields.has("thick_arms")) skin.slim_arms = false;
    else if (fields.has("slim_arms")) skin.slim_arms = true;
    return apply(player);
  }
  const bool has_color = color_of(skin, tab);
  // Works just for parts that already have a colour. When a bar was moved the answer is used up
  // here, and the form follows later from color_later.
  if (const auto color = has_color ? mixed_color(fields) : std::nullopt) return color_later(player, tab.part, *color);
  // The picture buttons carry no label, so a pressed one arrives with empty text, while the bars
  // arrive with their values.
  const auto pressed = std::ranges::find_if(fields.all, [](const auto& field) { return field.second.empty(); });
  if (pressed == fields.all.end()) return;
  const std::string& field = pressed->first;
  if (tab.name == std::string_view("skin")) return choose_whole(player, field);
  // A texture must be in the list of this part, so a name that belongs to another part is not put
  // on.
  if (is_part(tab) && std::ranges::count(looks().textures[tab.part], field)) {
    skin.textures[tab.part] = field;
    return apply(player);
  }
  const auto number = read_number(field);
  // What is no texture is taken for a colour number. The range is checked before the cast, which
  // could not hold a larger or negative value.
  if (!number || !has_color || *number < 0 || *number > 0xFFFFFFFF) return;
  const Color picked = static_cast<Color>(*number);
  if (tab.part == base && !std::ranges::count(base_color, picked)) return;  // there would be no hand for it
  skin.colors[tab.part] = picked;
  apply(player);
}

bool submit(Player player, const std::string& form, const FormFields& fields) {
  // This field opens the editor from whatever form it came with, so it is looked at before the
  // form's name.
  if (fields.has("__kyr_skins")) show_again(player);
  if (form != form_name) return false;
  // Each answer of this form drops the colour still waiting. While a bar is dragged the delay
  // starts over, and the last colour of a quick series is the one put on.
  player.get(editor).form_send_job.cancel();
  // Closing is the moment of storing. Until then the changes live in the player's field alone.
  if (fields.quit()) save(player);
  else edit(player, fields);
  return true;
}

CommandAnswer open(const std::string& caller) {
  if (const Player player = find_player(caller)) show_again(player);
  return {};
}

}  // namespace

// An unknown name opens the first tab, and a page out of range becomes the nearest one there is.
void show_formspec(Player player, const std::string& name, int page) {
  const Tab& tab = find_tab(name);
  const int count = page_count(player, tab);
  page = std::clamp(page, 1, count);
  // name may be the very active_tab that is overwritten here, as show_again passes it, so the tab
  // is looked up beforehand and its own name is stored.
  Editor& shown = player.get(editor);
  shown.active_tab = tab.name;
  shown.page_num = page;
  const Skin& skin = player_skins(player);
  std::string form = cat("form_version[3]size[14.2,11]", tab_buttons(skin, tab),
      body(10.8, 0.3, 3.2, 6.8, "player", compile_skin(skin), has_slim_arms(skin)), content(player, skin, tab, page));
  // A part without a colour gets no palette, as the worn skin decides and not the tab.
  if (const auto* color = color_of(skin, tab)) form += colors(tab, **color);
  show_form(player, form_name, form + page_controls(page, count));
}

void load_editor() {
  register_command("skin", {.description = S("Open skin configuration screen."), .run = open});
  on_form.add(submit);
}

}  // namespace tarnwick::kyr_skins
