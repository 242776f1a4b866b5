#include "engine/client/forms.h"
#include <algorithm>
#include "engine/base/guarded.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/client/form_ends.h"
#include "engine/client/records.h"
#include "engine/world/world.h"

namespace engine {

namespace {

struct Forms {
  std::optional<OpenForm> open;
  OpenForm inventory;
  std::string prefix;
};
constexpr Field<Forms> forms{"client:forms"};

constexpr double leeway = 2;  // nodes beyond the reach, since players move while they read

const std::string no_text;

// What the player shows by leaving: nothing of what was typed.
const FormFields left{{{"quit", "true"}}};

// Out of reach only the news that the form was closed arrives, or lids would stay open.
bool deliver_to_node(Player player, Pos pos, FormFields fields) {
  const bool usable =
      is_active(pos) && has_meta(pos) && !meta(pos).text("formspec").empty() &&
      distance(player.eye_pos(), pos) <= reach(player) + leeway;
  if (!usable && !fields.quit()) return false;
  if (!usable) fields = left;
  const ItemDef& def = def_at(pos);
  if (def.on_fields) guarded("on_fields", def.name, [&] { def.on_fields(pos, fields, player); });
  return true;
}

// Those who hear of every end come first, since an answer may open the next form. False when nobody takes the fields.
bool deliver(Player player, const std::string& form, std::optional<Pos> node, const FormFields& fields) {
  if (fields.quit()) on_form_closed.run("on_form_closed", player, form);
  if (node) return deliver_to_node(player, *node, fields);
  for (const auto& f : on_form.all()) {
    bool done = false;
    guarded("on_form", [&] { done = f(player, form, fields); });
    if (done) break;
  }
  return true;
}

// The node's own, as its metadata has it now: a furnace shows its flame.
OpenForm* refreshed(std::optional<OpenForm>& open) {
  if (!open) return nullptr;
  const bool stored = open->node && has_meta(*open->node);
  if (const std::string& now = stored ? meta(*open->node).text("formspec") : no_text; !now.empty()) open->text = now;
  return &*open;
}

std::string with_backslashes(std::string_view text, std::string_view before) {
  std::string escaped;
  for (char c : text) {
    if (contains(before, {&c, 1})) escaped += '\\';
    escaped += c;
  }
  return escaped;
}

}  // namespace

constinit Callbacks<bool(Player, const std::string&, const FormFields&)> on_form;
constinit Callbacks<void(Player, const std::string&)> on_form_closed;

const std::string* FormFields::find(std::string_view field) const {
  for (const auto& [name, value] : all)
    if (name == field) return &value;
  return nullptr;
}
const std::string& FormFields::operator[](std::string_view field) const {
  const std::string* value = find(field);
  return value ? *value : no_text;
}

void FormFields::set(const std::string& field, const std::string& value) {
  for (auto& [name, old] : all)
    if (name == field) {
      old = value;
      return;
    }
  all.emplace_back(field, value);
}

FormEvent form_event(std::string_view field) {
  FormEvent event;
  if (field.starts_with("CHG:")) event.kind = FormEvent::changed;
  else if (field.starts_with("DBL:")) event.kind = FormEvent::double_click;
  else if (field.starts_with("VAL:")) event.kind = FormEvent::value;
  else return event;
  const auto number = [](std::string_view text) {
    constexpr long long most = 1'000'000'000;
    return static_cast<int>(std::clamp(read_whole(text).value_or(0), -most, most));
  };
  field.remove_prefix(4);
  const std::size_t colon = field.find(':');
  event.index = number(field.substr(0, colon));
  if (colon != field.npos) event.column = number(field.substr(colon + 1));
  return event;
}

void start_client() {
  on_die.add([](Player player) { close_form(player, ""); });
  start_death_form();
}

void show_form(Player player, const std::string& name, const std::string& text) {
  if (text.empty()) return close_form(player, name);
  if (const OpenForm* open = open_form(player); open && open->name != name) close_form(player, "");
  player.get(forms).open = OpenForm{.name = name, .text = text};
}
void show_node_form(Player player, Pos pos) {
  if (!has_meta(pos) || meta(pos).text("formspec").empty()) return;
  const std::string name = cat("node:", pos.x, ',', pos.y, ',', pos.z);
  close_form(player, "");
  player.get(forms).open = OpenForm{.name = name, .text = meta(pos).text("formspec"), .node = pos};
}
void close_form(Player player, const std::string& name) {
  std::optional<OpenForm>& open = player.get(forms).open;
  if (!open || !(name.empty() || open->name == name)) return;
  const OpenForm closed = std::move(*open);
  open.reset();
  deliver(player, closed.name, closed.node, left);
}
const OpenForm* open_form(Player player) { return refreshed(player.get(forms).open); }
bool is_form_open(Player player, const std::string& name) {
  const std::optional<OpenForm>& open = player.get(forms).open;
  return open && open->name == name;
}

const OpenForm& form_in_view(Player player) {
  Forms& f = player.get(forms);
  const OpenForm* open = refreshed(f.open);
  return open ? *open : f.inventory;
}

void set_inventory_form(Player player, const std::string& text) {
  player.get(forms).inventory = OpenForm{.text = text};
}
const std::string& inventory_form(Player player) { return player.get(forms).inventory.text; }
void set_form_prefix(Player player, const std::string& text) { player.get(forms).prefix = text; }
const std::string& form_prefix(Player player) { return player.get(forms).prefix; }

bool submit_form(Player player, const std::string& form, const FormFields& sent) {
  if (!player) return false;
  FormFields fields;
  for (const auto& [name, value] : sent.all) fields.all.emplace_back(typed_text(name), typed_text(value));
  Forms& f = player.get(forms);
  const bool is_open = f.open && f.open->name == form;
  const std::optional<Pos> node = is_open ? f.open->node : std::nullopt;
  if (is_open && fields.quit()) f.open.reset();
  else if (OpenForm* shown = is_open ? &*f.open : form.empty() ? &f.inventory : nullptr)
    for (const auto& [name, value] : fields.all) shown->entered.set(name, value);
  if ((is_open || form.empty()) && deliver(player, form, node, fields)) return true;
  log_info(player.name(), " sent the fields of a form that isn't open: ", typed_text(form));
  return false;
}

std::string form_escape(std::string_view text) { return with_backslashes(text, "\\[];,"); }
std::string rich_escape(std::string_view text) { return with_backslashes(text, "\\<"); }

}  // namespace engine
