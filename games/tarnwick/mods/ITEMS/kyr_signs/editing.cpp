// editing.cpp: signs are written in a form, coloured with dyes and made to glow with ink.
#include "kyr_colors/kyr_colors.h"
#include "kyr_signs/parts.h"

namespace tarnwick::kyr_signs {
namespace {

// The table below is built at compile time, so its wool colours are looked up there. A group that
// isn't in kyr_wool_colors gives an empty Text, which get_color_for_sign can't tell from an item
// that is no dye.
constexpr Text wool_color(std::string_view group) {
  for (const WoolColor& color : kyr_wool_colors)
    if (group == color.group) return color.color;
  return {};
}

constexpr Dye dyes[] = {
    {"kyr_dye:aqua", kyr_colors::AQUA},
    {"kyr_dye:black", kyr_colors::BLACK},
    {"kyr_dye:blue", kyr_colors::BLUE},
    {"kyr_dye:brown", wool_color("unicolor_dark_orange")},
    {"kyr_dye:cyan", wool_color("unicolor_cyan")},
    {"kyr_dye:green", kyr_colors::GREEN},
    {"kyr_dye:dark_green", kyr_colors::DARK_GREEN},
    {"kyr_dye:grey", kyr_colors::GRAY},
    {"kyr_dye:dark_grey", kyr_colors::DARK_GRAY},
    {"kyr_dye:lightblue", wool_color("unicolor_light_blue")},
    {"kyr_dye:lime", wool_color("unicolor_green_or_lime")},
    {"kyr_dye:magenta", kyr_colors::LIGHT_PURPLE},
    {"kyr_dye:orange", wool_color("unicolor_orange")},
    {"kyr_dye:pink", wool_color("unicolor_light_red_pink")},
    {"kyr_dye:purple", kyr_colors::LIGHT_PURPLE},
    {"kyr_dye:red", wool_color("unicolor_red")},
    {"kyr_dye:silver", wool_color("unicolor_grey")},
    {"kyr_dye:violet", kyr_colors::DARK_PURPLE},
    {"kyr_dye:white", kyr_colors::WHITE},
    {"kyr_dye:yellow", kyr_colors::YELLOW},
};

// The list begins as a copy of the fixed table, so register_dye can append to it. The table is
// named with its namespace because plain "dyes" would mean the member itself here.
struct State {
  std::vector<Dye> dyes{std::begin(kyr_signs::dyes), std::end(kyr_signs::dyes)};
};
PerGame<State> state;

constexpr std::string_view form_name_start = "kyr_signs:set_text_";

// Reads back what form_name writes: "kyr_signs:set_text_10_-5_3" leads to (10, -5, 3). Names of
// other forms, a wrong number of parts and what isn't a whole number give nothing. The limit also
// keeps the casts to int in range.
std::optional<Pos> sign_of_form(std::string_view form) {
  if (!form.starts_with(form_name_start)) return {};
  const std::vector<std::string> parts = split(form.substr(form_name_start.size()), "_", true);
  if (parts.size() != 3) return {};
  const auto x = read_whole(parts[0]), y = read_whole(parts[1]), z = read_whole(parts[2]);
  constexpr long long far = 40'000;
  if (!x || !y || !z || std::max({std::abs(*x), std::abs(*y), std::abs(*z)}) > far) return {};
  return Pos{static_cast<int>(*x), static_cast<int>(*y), static_cast<int>(*z)};
}

// Sign and protection are looked at again here, since either may have changed while the form was
// open. Answers to other modules' forms arrive here too and end at sign_of_form.
void submit(Player player, const std::string& form, const FormFields& fields) {
  const auto pos = sign_of_form(form);
  if (pos && suffix_of(node_name(*pos)) && !kyr_util::check_position_protection(*pos, player))
    update_sign(*pos, &fields);
}

}  // namespace

const std::vector<Dye>& Dyes_table() { return state->dyes; }

void register_dye(Name module, Name item, Text color) {
  if (has_module(module)) state->dyes.push_back({item, color});
}

std::string get_color_for_sign(Name item) {
  const auto dye = std::ranges::find(state->dyes, item, &Dye::item);
  return dye == state->dyes.end() ? "" : dye->color.str();
}

bool color_sign(Pos pos, const std::string& text_color) {
  tell(Level::verbose, "the sign at ", pos, " is dyed ", text_color);
  return update_sign(pos, nullptr, true, text_color);
}

// Creative players use up dyes and ink, too.
Answer rightclick(Pos pos, const Node&, Object clicker, ItemStack& stack) {
  const Player player(clicker);
  // Whoever is no player, or may not change things here, gets an empty answer before anything is
  // touched.
  if (!player || kyr_util::check_position_protection(pos, player)) return {};
  tell(Level::verbose, player.name(), " clicks the sign at ", pos, " with ", stack.name);
  if (stack.name == "kyr_mobitems:glow_ink_sac") {
    // Ink is used up only if glow_sign reports success, so a sign that glows already costs
    // nothing.
    if (glow_sign(pos)) stack.take();
  } else if (const std::string color = get_color_for_sign(stack.name); !stack.empty() && !color.empty()) {
    // The colour is read before and after, because a sign without text may accept the call and
    // still keep its old colour. The dye is used up only if the stored colour has really changed.
    const std::string before = meta(pos).text(color_key);
    bool done = color != before && color_sign(pos, color) && meta(pos).text(color_key) != before;
    // Black also takes the glow away, and for it that result alone decides whether the dye is used
    // up.
    if (stack.name == "kyr_dye:black") done = glow_sign(pos, true);
    if (done) stack.take();
  } else {
    show_formspec(player, pos, meta(pos).text("text"));
  }
  return stack;
}

std::string form_name(Pos sign) { return cat(form_name_start, sign.x, "_", sign.y, "_", sign.z); }

void show_formspec(Player player, Pos pos, const std::string& old_text) {
  // Both are escaped, as a bracket or semicolon in the written text would otherwise end the form's
  // element early.
  const std::string area = cat(form_escape(S("Enter sign text:")), ";", form_escape(old_text));
  const std::string limits = cat(form_escape(S("Maximum line length: 15")), "\n", form_escape(S("Maximum lines: 4")));
  show_form(player, form_name(pos),
      cat("size[6,3]textarea[0.25,0.25;6,1.5;text;", area, "]label[0,1.5;", limits, "]",
          "exit_button[0,2.5;6,1;submit;", form_escape(S("Done")), "]"),
      {.node = pos});
}

// The form isn't taken: others may read it, too.
void load_editing() {
  on_form.add([](Player player, const std::string& form, const FormFields& fields) { submit(player, form, fields); });
}

}  // namespace tarnwick::kyr_signs
