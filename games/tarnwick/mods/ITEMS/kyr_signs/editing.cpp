// editing.cpp: signs are written in a form, coloured with dyes and made to glow with ink.
#include "kyr_colors/kyr_colors.h"
#include "kyr_signs/parts.h"

namespace tarnwick::kyr_signs {
namespace {

struct Dye { Name item; Text color; };
constexpr Dye dyes[] = {
    {"kyr_dye:aqua", "#55FFFF"},      {"kyr_dye:black", "#000000"},   {"kyr_dye:blue", "#5555FF"},   {"kyr_dye:brown", "#502A00"},  {"kyr_dye:cyan", "#00CCCC"},
    {"kyr_dye:green", "#55FF55"},     {"kyr_dye:dark_green", "#00AA00"}, {"kyr_dye:grey", "#AAAAAA"}, {"kyr_dye:dark_grey", "#555555"}, {"kyr_dye:lightblue", "#5050FF"},
    {"kyr_dye:lime", "#50CC00"},      {"kyr_dye:magenta", "#FF55FF"}, {"kyr_dye:orange", "#CC5000"}, {"kyr_dye:pink", "#FF5050"},   {"kyr_dye:purple", "#FF55FF"},
    {"kyr_dye:red", "#CC0000"},       {"kyr_dye:silver", "#5B5B5B"},  {"kyr_dye:violet", "#AA00AA"}, {"kyr_dye:white", "#FFFFFF"},  {"kyr_dye:yellow", "#FFFF55"},
};

struct State { std::vector<Dye> dyes{std::begin(kyr_signs::dyes), std::end(kyr_signs::dyes)}; };
PerGame<State> state;

constexpr std::string_view form_name_start = "kyr_signs:set_text_";

std::optional<Pos> sign_of_form(std::string_view form) {
  if (!form.starts_with(form_name_start)) return {};
  const std::vector<std::string> parts = split(form.substr(form_name_start.size()), "_", true);
  if (parts.size() != 3) return {};
  const auto x = read_whole(parts[0]), y = read_whole(parts[1]), z = read_whole(parts[2]);
  constexpr long long far = 40'000;
  if (!x || !y || !z || std::max({std::abs(*x), std::abs(*y), std::abs(*z)}) > far) return {};
  return Pos{static_cast<int>(*x), static_cast<int>(*y), static_cast<int>(*z)};
}

void submit(Player player, const std::string& form, const FormFields& fields) {
  const auto pos = sign_of_form(form);
  if (pos && form_of(node_name(*pos)) && !kyr_util::check_position_protection(*pos, player)) update_sign(*pos, fields.find("text"));
}

}  // namespace

void register_dye(Name module, Name item, Text color) { if (has_module(module)) state->dyes.push_back({item, color}); }

std::string get_color_for_sign(Name item) {
  const auto dye = std::ranges::find(state->dyes, item, &Dye::item);
  return dye == state->dyes.end() ? "" : dye->color.str();
}

bool color_sign(Pos pos, const std::string& color) { return update_sign(pos, nullptr, true, color); }

// Creative players use up dyes and ink, too.
Answer rightclick(Pos pos, const Node&, Object clicker, ItemStack& stack) {
  const Player player(clicker);
  if (!player || kyr_util::check_position_protection(pos, player)) return {};
  if (stack.name == "kyr_mobitems:glow_ink_sac") {
    if (glow_sign(pos)) stack.take();
  } else if (const std::string color = get_color_for_sign(stack.name); !stack.empty() && !color.empty()) {
    bool done = color_sign(pos, color);
    if (stack.name == "kyr_dye:black") done = glow_sign(pos, true);
    if (done) stack.take();
  } else {
    show_formspec(player, pos, meta(pos).text("text"));
  }
  return stack;
}

void show_formspec(Player player, Pos pos, const std::string& old_text) {
  show_form(player, cat(form_name_start, pos.x, "_", pos.y, "_", pos.z),
            cat("size[6,3]textarea[0.25,0.25;6,1.5;text;", form_escape(S("Enter sign text:")), ";", form_escape(old_text), "]label[0,1.5;",
                form_escape(S("Maximum line length: 15")), "\n", form_escape(S("Maximum lines: 4")), "]exit_button[0,2.5;6,1;submit;", form_escape(S("Done")), "]"));
}

void load_editing() {
  on_form.add([](Player player, const std::string& form, const FormFields& fields) { submit(player, form, fields); });  // others may read it, too
}

}  // namespace tarnwick::kyr_signs
