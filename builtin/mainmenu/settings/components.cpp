/*
 * Turns settings into pieces of a form and stores what the player enters in them.
 * setting_component looks up the setting's type in a table and calls the maker for it, which
 * returns a Component with two closures: form draws the piece for a given width and tells its
 * height, and submit looks for its own fields, stores the value and tells whether it acted. Values
 * are read anew at each drawing, with the setting's default where nothing is stored. The closures
 * refer to the SettingEntry and don't copy it, so the entry must live as long as its component.
 */
#include "builtin/mainmenu/settings/components.h"
#include <charconv>
#include <cmath>
#include <memory>
#include "engine/base/log.h"
#include "engine/base/per_game.h"
#include "engine/base/settings.h"
#include "engine/base/text.h"
#include "engine/base/value.h"
#include "engine/menu/device.h"
#include "engine/menu/toolkit.h"
#include "engine/server/joining.h"

namespace mainmenu {
namespace {

// The technical name also stands in when a setting has no readable one, whatever the flag says.
std::string get_label(const SettingEntry& s) {
  return s.readable_name.empty() || settings().flag("show_technical_names", false) ? s.name : s.readable_name;
}
std::string value_of(const SettingEntry& s) { return settings().text(s.name, s.default_); }
// A text in typed_texts goes before the stored value, so that drawing the form again doesn't wipe
// out what was typed but not yet set.
std::string text_in_field(const SettingEntry& s) {
  const auto typed = typed_texts().find(s.name);
  return typed != typed_texts().end() ? typed->second : value_of(s);
}

struct Typed {
  std::map<std::string, std::string> texts;
};
PerGame<Typed> typed;

std::string label(double y, const std::string& text) { return cat("label[0,", y, ";", form_escape(text), "]"); }
std::string button(double x, double y, double width, const std::string& name, Text caption) {
  return cat("button[", x, ",", y, ";", width, ",0.8;", name, ";", form_escape(caption), "]");
}
std::string field(
    double x, double y, double width, const std::string& name, const std::string& label, const std::string& value) {
  // By default Enter in a field closes the form. Here it must stay open, as is_set takes Enter for
  // a press of "Set".
  return cat("field[", x, ",", y, ";", width, ",0.8;", name, ";", form_escape(label), ";", form_escape(value), "]",
      "field_close_on_enter[", name, ";false]");
}

Component of_setting(
    const SettingEntry& s, Closure<ComponentForm(double)> form, Closure<bool(const FormFields&)> submit) {
  return {.form = std::move(form), .submit = std::move(submit), .info_text = s.comment, .setting = &s};
}
// "Set" or Enter.
bool is_set(const FormFields& fields, const std::string& key) {
  return fields.has("set_" + key) || fields.enter() == key;
}

// What is stored for a typed text; nothing when it is no such value.
std::optional<std::string> converted(const SettingEntry& s, const std::string& typed) {
  // Other types are stored just as typed; the limits below are for numbers alone.
  if (s.type != "int" && s.type != "float") return typed;
  std::optional<double> number = typed_number(typed);
  if (!number) return {};
  // Rounds down before the limits apply: 3.7 becomes 3 and -3.2 becomes -4.
  if (s.type == "int") number = std::floor(*number);
  if (s.min) number = std::max(*number, *s.min);
  if (s.max) number = std::min(*number, *s.max);
  // A whole float keeps a decimal part, so "5" is stored as "5.0" for a float and as "5" for an
  // int.
  if (*number != std::floor(*number)) return number_text(*number);
  return whole_text(*number) + (s.type == "float" ? ".0" : "");
}

// Looks at the typed number, not at the stored one, which converted has already moved inside the
// limits. With a maximum of 10, a typed 12 is stored as 10 and this is true.
bool is_beyond(const SettingEntry& s, const std::string& typed) {
  const double number = typed_number(typed).value_or(0);
  return (s.min && number < *s.min) || (s.max && number > *s.max);
}

// Why the program couldn't use that text, else "".
std::string why_refused(const SettingEntry& s, const std::string& typed) {
  // An empty name is let through without a check.
  if (s.name == "name" && !typed.empty()) return why_no_name(typed);
  if (s.name == "serverlist_file" && contains(typed, "/"))
    return S("Write the name of the file alone, without a folder.").str();
  return "";
}

Component text_field(const SettingEntry& s) {
  return of_setting(
      s,
      [&s](double width) {
        return ComponentForm{
            field(0, 0.3, width - 1.5, s.name, get_label(s), text_in_field(s)) +
                button(width - 1.5, 0.3, 1.5, "set_" + s.name, S("Set")),
            1.1};
      },
      [&s](const FormFields& fields) {
        if (!is_set(fields, s.name)) return false;
        const std::string& typed = fields[s.name];
        // A refused text leaves the setting as it was. The result is true all the same, because
        // the press was meant for this field and has been answered with a message.
        if (const std::string why_not = why_refused(s, typed); !why_not.empty()) tell_in_menu(why_not);
        else if (const auto value = converted(s, typed)) {
          settings().set(s.name, *value);
          if (is_beyond(s, typed)) tell_in_menu(S("That is beyond the limit. It is $1 now.", *value));
        } else {
          tell_in_menu(S("Write a number.").str());
        }
        return true;
      });
}

Component check_box(const SettingEntry& s) {
  return of_setting(
      s,
      [&s](double) {
        const bool on = settings().flag(s.name, s.default_ == "true");
        return ComponentForm{cat("checkbox[0,0.25;", s.name, ";", form_escape(get_label(s)), ";", on, "]"), 0.5};
      },
      [&s](const FormFields& fields) {
        // The test for the field comes first: a field that wasn't sent would otherwise read as
        // "not true" and switch the setting off.
        return fields.has(s.name) && settings().set(s.name, fields[s.name] == "true");
      });
}

Component drop_down(const SettingEntry& s) {
  Component list = of_setting(
      s,
      [&s](double width) {
        std::vector<std::string> items;
        for (const std::string& value : s.values) {
          const auto known = s.option_labels.find(value);
          // Each item is escaped before they are joined, so a comma inside a label doesn't split
          // it into two items.
          items.push_back(form_escape(known != s.option_labels.end() ? known->second : value));
        }
        const auto chosen = std::ranges::find(s.values, value_of(s));
        // Positions count from 1, so the second of three values is 2. A stored value that isn't
        // among the possible ones gives 0, which chooses nothing.
        const auto position = chosen != s.values.end() ? chosen - s.values.begin() + 1 : 0;
        return ComponentForm{
            cat(label(0.1, get_label(s)), "drop_down[0,0.3;", width, ",0.8;", s.name, ";", join(items, ","), ";",
                position, ";true]"),
            1.1};
      },
      [&s](const FormFields& fields) {
        // A missing or unreadable position becomes 0 and fails the range check below, which also
        // protects the index into the values.
        const long long position = read_whole(fields[s.name]).value_or(0);
        if (position < 1 || position > std::ssize(s.values)) return false;
        const std::string& value = s.values[static_cast<std::size_t>(position) - 1];
        // Choosing the value that already holds stores nothing and counts as no change.
        return value != value_of(s) && settings().set(s.name, value);
      });
  list.max_w = 4.5;
  return list;
}

Component path_field(const SettingEntry& s) {
  return of_setting(
      s,
      [&s](double width) {
        return ComponentForm{
            field(0, 0.3, width - 3, s.name, get_label(s), text_in_field(s)) +
                button(width - 3, 0.3, 1.5, "pick_" + s.name, S("Browse")) +
                button(width - 1.5, 0.3, 1.5, "set_" + s.name, S("Set")),
            1.1};
      },
      [&s](const FormFields& fields) {
        // The name links two calls: the first opens the dialog under it, and a later one finds the
        // chosen path in the field with "_accepted" at its end.
        const std::string dialog = "dlg_path_" + s.name;
        if (fields.has("pick_" + s.name)) {
          const bool folder = s.type == "path";
          open_path_dialog(dialog, (folder ? S("Select directory") : S("Select file")).str(), folder);
          return true;
        }
        const std::string* accepted = fields.find(dialog + "_accepted");
        if (!accepted && !is_set(fields, s.name)) return false;
        // A path from the dialog goes before the text in the field, which may still be the old
        // one.
        settings().set(s.name, accepted ? *accepted : fields[s.name]);
        return true;
      });
}

constexpr const char* axes[] = {"x", "y", "z"};

Component vector_fields(const SettingEntry& s) {
  return of_setting(
      s,
      [&s](double width) {
        // A value that can't be read as a position leaves the three fields empty.
        const std::optional<Vec> value = read_pos(value_of(s));
        // The button takes 1 of the width and the fields share the rest: a width of 10 gives steps
        // of 3, with fields 2.75 wide and gaps of 0.25.
        const double third = (width - 1) / 3;
        std::string form = label(0.1, get_label(s));
        for (int i = 0; i < 3; ++i) {
          const std::string number = value ? number_text(i == 0 ? value->x : i == 1 ? value->y : value->z) : "";
          form += field(i * third, 0.6, third - 0.25, cat(s.name, "_", axes[i]), upper(axes[i]), number);
        }
        return ComponentForm{form + button(width - 1, 0.6, 1, "set_" + s.name, S("Set")), 1.4};
      },
      [&s](const FormFields& fields) {
        // Enter in any of the three fields counts as "Set" for all of them.
        bool meant = fields.has("set_" + s.name), empty = true;
        std::vector<std::string> numbers;
        for (const char* axis : axes) {
          const std::string name = cat(s.name, "_", axis);
          meant |= fields.enter() == name;
          empty &= trim(fields[name]).empty();
          if (const std::optional<double> number = typed_number(fields[name])) numbers.push_back(number_text(*number));
        }
        if (!meant) return false;
        // Three empty fields take the stored value away, so the default holds again. Anything
        // between none and three good numbers is logged and changes nothing.
        if (empty) settings().remove(s.name);
        else if (numbers.size() == std::size(axes)) settings().set(s.name, cat("(", join(numbers, ", "), ")"));
        else log_error("write three numbers for X, Y and Z, or none");
        return true;
      });
}

// In the order of the possible ones. What a list leaves out stays as it is.
using Flags = std::vector<bool>;

// Expects one element in the list of flags for each possible flag. With a, b and c possible, "a,
// nob" switches a on and b off and leaves c alone. A flag that is named both ways also keeps its
// state, with a warning.
void apply_flags(Flags& to, const SettingEntry& s, const std::string& list, const char* source) {
  std::vector<std::string> names = split(list, ",");
  for (std::string& name : names) name = trim(name);
  for (std::size_t i = 0; i < to.size(); ++i) {
    const std::string& flag = s.possible[i];
    const bool on = std::ranges::count(names, flag) > 0, off = std::ranges::count(names, "no" + flag) > 0;
    if (on && off) log_warning("Flag ", flag, " in ", source, " ", s.name, " both enabled and disabled, ignoring");
    else if (on || off) to[i] = on;
  }
}

Component flag_boxes(const SettingEntry& s) {
  // Shared by both closures: form fills it with the state it draws, and submit changes the boxes
  // that were sent and stores the whole. It is empty until the first drawing, so form has to run
  // before submit.
  const auto on = std::make_shared<Flags>();
  return of_setting(
      s,
      [&s, on](double width) {
        // Starts afresh at each drawing: first all off, then the default, then the stored list on
        // top. The order matters, because a stored list may name just some flags and the default
        // decides the others.
        on->assign(s.possible.size(), false);
        apply_flags(*on, s, s.default_, "default for setting");
        if (settings().has(s.name)) apply_flags(*on, s, settings().text(s.name), "setting");
        // At least one column, however narrow the form; a width of 8 gives 3.
        const int columns = std::max(static_cast<int>(width / 2.5), 1);
        std::string form = label(0.1, get_label(s));
        double y = 0.55;
        int column = 0;
        for (std::size_t i = 0; i < on->size(); ++i) {
          const std::string& flag = s.possible[i];
          if (column == columns) {
            column = 0;
            y += 0.5;
          }
          form += cat("checkbox[", column * width / columns, ",", y, ";", s.name, "_", flag, ";", form_escape(flag),
              ";", bool((*on)[i]), "]");
          ++column;
        }
        return ComponentForm{form, y + 0.25};
      },
      [&s, on](const FormFields& fields) {
        bool meant = false;
        std::vector<std::string> names;
        for (std::size_t i = 0; i < s.possible.size(); ++i) {
          // A box that wasn't sent keeps the state from the last drawing.
          if (const std::string* box = fields.find(cat(s.name, "_", s.possible[i]))) {
            (*on)[i] = *box == "true";
            meant = true;
          }
          // Writes each flag, either plain or with "no" before it, so the stored text leaves
          // nothing to the default: "a,nob" for a on and b off.
          names.push_back(((*on)[i] ? "" : "no") + s.possible[i]);
        }
        return meant && settings().set(s.name, join(names, ","));
      });
}

Component noise_button(const SettingEntry& s) {
  return of_setting(
      s,
      [&s](double width) {
        return ComponentForm{label(0.4, get_label(s)) + button(width - 2.5, 0, 2.5, "edit_" + s.name, S("Edit")), 0.8};
      },
      [&s](const FormFields& fields) {
        if (!fields.has("edit_" + s.name)) return false;
        // Nothing is stored here; the change is left to the dialog.
        open_menu_dialog(create_change_mapgen_flags_dlg(s));
        return true;
      });
}

struct Kind {
  std::string_view type;
  Component (*make)(const SettingEntry&);
};
// A type without a row here makes setting_component throw, except for the paths that it handles
// before the lookup.
constexpr Kind kinds[] = {
    {"int", text_field},
    {"float", text_field},
    {"string", text_field},
    {"bool", check_box},
    {"enum", drop_down},
    {"path", path_field},
    {"filepath", path_field},
    {"v3f", vector_fields},
    {"flags", flag_boxes},
    {"noise_params_2d", noise_button},
    {"noise_params_3d", noise_button},
};

}  // namespace

std::map<std::string, std::string>& typed_texts() { return typed->texts; }

// The text is copied into the closure, since form runs after this function has returned. There is
// no submit, as a heading has nothing to enter.
Component heading(const std::string& text) {
  return {
      .form =
          [text](double width) {
            return ComponentForm{cat(label(0.6, text), "box[0,0.9;", width, ",0.05;#ffffff33]"), 1.2};
          },
      .full_width = true,
  };
}
Component note(const std::string& text) {
  return {.form = [text](double) { return ComponentForm{label(0, colored("#bbb", text)), 0.2}; }};
}

// The file picker doesn't work everywhere; there paths are typed.
Component setting_component(const SettingEntry& setting) {
  // Matches both "path" and "filepath".
  if (setting.type.ends_with("path") && menu_device().platform == "Android") return text_field(setting);
  for (const Kind& kind : kinds)
    if (kind.type == setting.type) return kind.make(setting);
  throw std::runtime_error(cat("Unknown setting type: ", setting.type));
}

// Reads decimal numbers and also hexadecimal ones, which may have a sign and a fraction: "-0x1F"
// is -31 and "0x1.8" is 1.5. Gives nothing when the text is no number.
std::optional<double> typed_number(std::string_view text) {
  text = trim(text);
  std::string_view digits = text;
  const bool negative = digits.starts_with('-');
  // The sign is taken off by hand because from_chars accepts neither a plus nor the "0x" that
  // follows the sign.
  if (negative || digits.starts_with('+')) digits.remove_prefix(1);
  if (!digits.starts_with("0x") && !digits.starts_with("0X")) return read_number(text);
  digits.remove_prefix(2);
  double number = 0;
  const auto [end, error] =
      std::from_chars(digits.data(), digits.data() + digits.size(), number, std::chars_format::hex);
  // The whole rest must be read, so "0x1G" fails. from_chars would take a second minus, as in
  // "0x-5", which is refused here.
  const bool whole = error == std::errc() && end == digits.data() + digits.size() && !digits.starts_with('-');
  // from_chars also reads "inf" and "nan", so "0xinf" gets this far.
  if (!whole || !std::isfinite(number)) return {};
  return negative ? -number : number;
}
std::string whole_text(double number) {
  // Room enough for the largest double, which has 309 digits before the point, and a minus.
  char text[400];
  // Adding 0.0 turns a negative zero into a plain one, so "-0" is never written. The fixed format
  // keeps large numbers free of an exponent.
  return {text, std::to_chars(text, text + sizeof text, number + 0.0, std::chars_format::fixed, 0).ptr};
}

}  // namespace mainmenu
