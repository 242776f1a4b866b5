// A noise of the map generators, number by number.
#include <memory>
#include "builtin/mainmenu/settings/components.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"

namespace mainmenu {
namespace {

// Three rows of three. A noise's values have an order of their own.
struct Number {
  const char *field, *label;
  // Index into what current_values() returns, and into typed in store().
  std::size_t value;
};
// In the order of the form, from left to right and then down. The seed comes third here but has
// index 5, after the three spreads.
constexpr Number numbers[] = {
    {"te_offset", "Offset", 0},
    {"te_scale", "Scale", 1},
    {"te_seed", "Seed", 5},
    {"te_spreadx", "X spread", 2},
    {"te_spready", "Y spread", 3},
    {"te_spreadz", "Z spread", 4},
    {"te_octaves", "Octaves", 6},
    {"te_persist", "Persistence", 7},
    {"te_lacun", "Lacunarity", 8},
};
constexpr std::size_t spread_y = 3, spread_z = 4;
struct NoiseFlagBox {
  const char* flag;
  double x, y;
};
constexpr NoiseFlagBox noise_flag_boxes[] = {{"defaults", 0.3, 5.3}, {"eased", 6.6, 5.3}, {"absvalue", 6.6, 5.7}};

// The setting is only referred to, so it must outlive the dialog. flags keeps the ticks between
// one call of submit() and the next.
struct EditedNoise {
  const SettingEntry& setting;
  std::map<std::string, bool> flags;  // by "cb_" and the flag
  bool flat() const { return setting.type == "noise_params_2d"; }
};

// Nine numbers and the flags: as they are stored, else as usual.
std::vector<std::string> current_values(const SettingEntry& setting) {
  // A stored group wins as a whole over the described default. Either way ten values come out in
  // the order of Number::value, with the flags last in one text, as form() expects.
  const auto group = settings().group(setting.name);
  if (!group) return setting.values;
  const NoiseParams p = *settings().noise(setting.name);
  std::vector<std::string> values;
  for (const double number : {p.offset, p.scale, p.spread.x, p.spread.y, p.spread.z, group->number("seed", p.seed),
           double(p.octaves), p.persistence, p.lacunarity})
    values.push_back(number_text(number));
  values.push_back(group->text("flags"));
  return values;
}

// Sets data.flags anew from the stored values at each call. It must have run before store(), whose
// at() throws for a flag without an entry.
std::string form(EditedNoise& data) {
  const SettingEntry& s = data.setting;
  const std::vector<std::string> values = current_values(s);
  std::vector<std::string> enabled = split(values.back(), ",");
  // The blanks must go: store() joins the flags with ", ", and the comparison below is exact.
  for (std::string& flag : enabled) std::erase_if(flag, [](unsigned char c) { return std::isspace(c); });
  for (const std::string& flag : s.flags) data.flags["cb_" + flag] = std::ranges::count(enabled, flag) > 0;

  const std::string name = s.readable_name.empty() ? s.name : cat(s.readable_name, " (", s.name, ")");
  const std::string comment = s.comment.empty() ? S("(No description of setting given)").str() : s.comment;
  std::string form = cat("size[10,6.85;true]box[0.1,0.1;9.75,1.5;#00000080]", "textarea[0.2,0.2;9.55,1.3;;",
      form_escape(name), ";", form_escape(comment), "]");
  for (int i = 0; i < 9; ++i) {
    const Number& n = numbers[i];
    // Remainder and whole-number division give column and row: i = 5, the Z spread, stands at x =
    // 6.6, y = 3.2.
    const double x = i % 3 * 3.3, y = 2.1 + i / 3 * 1.1;
    const std::string value = form_escape(values[n.value]);
    // A flat noise has no Y spread of its own. A label fills the place, so there is no field to
    // read and store() passes over it too.
    if (data.flat() && n.value == spread_y)
      form += cat("label[", x + 0.2, ",", y + 0.4, ";", form_escape(S("2D Noise")), "]");
    else form += cat("field[", x, ",", y, ";3.3,0.8;", n.field, ";", form_escape(S(n.label)), ";", value, "]");
  }
  for (const NoiseFlagBox& box : noise_flag_boxes)
    form += cat("checkbox[", box.x, ",", box.y, ";cb_", box.flag, ";", form_escape(S(box.flag)), ";",
        data.flags[cat("cb_", box.flag)], "]");
  return form + cat("button[2.5,6;2.4,0.8;btn_done;", form_escape(S("Save")), "]", "button[5.1,6;2.4,0.8;btn_cancel;",
                    form_escape(S("Cancel")), "]");
}

// False when a field holds no number: then nothing is stored.
bool store(const EditedNoise& data, const FormFields& fields) {
  // Filled by Number::value and not by the place on the form, so typed[5] is the seed.
  std::string typed[std::size(numbers)];
  for (const Number& n : numbers) {
    if (data.flat() && n.value == spread_y) continue;
    const auto number = typed_number(fields[n.field]);
    if (!number) {
      tell_in_menu(S("$1 must be a number.", S(n.label)));
      return false;
    }
    typed[n.value] = number_text(*number);
  }
  // The spread is stored with three parts even for a flat noise, so Z stands in for Y: X 100 and Z
  // 300 become "(100, 300, 300)".
  if (data.flat()) typed[spread_y] = typed[spread_z];
  std::vector<std::string> flags;
  for (const std::string& flag : data.setting.flags)
    if (data.flags.at("cb_" + flag)) flags.push_back(flag);
  Settings group;
  group.set("offset", typed[0]);
  group.set("scale", typed[1]);
  group.set("spread", cat("(", typed[2], ", ", typed[spread_y], ", ", typed[spread_z], ")"));
  group.set("seed", typed[5]);
  group.set("octaves", typed[6]);
  group.set("persistence", typed[7]);
  group.set("lacunarity", typed[8]);
  group.set("flags", join(flags, ", "));
  // set() comes before write(): when writing fails the player gets a message, but the result is
  // still true and the dialog closes.
  settings().set(data.setting.name, group);
  if (!settings().write()) tell_in_menu(S("The settings can't be saved.").str());
  return true;
}

bool submit(EditedNoise& data, const FormFields& fields) {
  if (fields.has("btn_done") || fields.has("key_enter")) {
    // A refused number returns before the dialog is closed, so the player can correct it.
    if (!store(data, fields)) return false;
    close_menu_dialog();
    return true;
  }
  if (fields.has("btn_cancel")) {
    close_menu_dialog();
    return true;
  }
  // The boxes are read only here, when neither Save nor Cancel was used. store() takes them from
  // data.flags and not from the fields.
  for (const auto& [field, value] : fields.all)
    if (field.starts_with("cb_")) data.flags[field] = value == "true";
  return false;
}

}  // namespace

MenuDialog create_change_mapgen_flags_dlg(const SettingEntry& noise) {
  // Both closures share this one object, so what form() and submit() put into flags is there when
  // store() needs it.
  const auto data = std::make_shared<EditedNoise>(EditedNoise{noise, {}});
  return {
      .name = "dlg_change_mapgen_flags",
      .form = [data] { return form(*data); },
      .submit = [data](const FormFields& fields) { return submit(*data, fields); },
  };
}

}  // namespace mainmenu
