/*
 * Keeps for each player the open form, the inventory form and the prefix, and passes answers on to
 * handlers. Showing a form ends another one that is open, and an end is delivered as an answer
 * that holds "quit". A form can be tied to a node, an entity or the held item; obstacle tells
 * whether that tie still holds, and it is asked when a form is viewed, submitted or swept by
 * close_lost_forms. Closing and submitting clear the player's record before any handler runs,
 * because handlers may open the next form.
 */
#include "engine/client/forms.h"
#include <algorithm>
#include "engine/base/guarded.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/client/chat.h"
#include "engine/client/records.h"
#include "engine/world/map.h"

namespace engine {

namespace {

// `inventory` is what is seen while `open` is empty. `uses_inventory` says that the player has it
// open, so that its end is told once.
struct Forms {
  std::optional<OpenForm> open;
  OpenForm inventory;
  bool uses_inventory = false;
  std::string prefix;
};
constexpr Field<Forms> forms{"client:forms"};

constexpr double leeway = 2;  // nodes beyond the reach, since players move while they read

// operator[] returns a reference to it for a missing field.
const std::string no_text;

void tell_of_loss(Player player) { engine::tell(player.name(), S("What you wrote is lost.").str()); }

// What the player shows by leaving: nothing of what was typed.
const FormFields left{{{"quit", "true"}}};

// Why its player can't go on with it; "" = they can.
std::string obstacle(Player player, const OpenForm& form) {
  const auto is_far = [&](Vec pos) { return distance(player.eye_pos(), pos) > reach(player) + leeway; };
  const Text gone = S("What you were using is gone; its form closes."),
             far = S("You are too far away; the form closes.");
  if (const std::optional<Pos> pos = form.of.node) {
    // A node that isn't loaded counts as too far away, and this is asked before its metadata is
    // read.
    if (!is_loaded(*pos) || is_far(*pos)) return far.str();
    // Only a form stored in the node needs the node's "formspec"; one that is merely tied to it
    // brought its own text.
    if (form.life.expired() || (form.node && meta(*pos).text("formspec").empty())) return gone.str();
  }
  // The id tells whether an entity was named at all, the test below whether it is still there.
  if (const Object entity = form.of.entity; entity.id()) {
    if (!entity) return gone.str();
    if (is_far(entity.pos())) return far.str();
  }
  // Slot and item name are compared, not the number of items, so using up part of the stack
  // doesn't close the form.
  const bool is_held = player.wield_slot() == form.slot && player.wielded().name == form.kind;
  return form.of.in_hand && !is_held ? S("You hold something else now; the form closes.").str() : "";
}

// A node that is gone still hears that its form was closed, or lids would stay open.
void deliver_to_node(Player player, const OpenForm& form, const FormFields& fields) {
  // Something else may stand there by now, so for a lost node the handler is found by the name
  // that tie kept.
  const ItemDef* def = form.life.expired() ? find_item(form.kind) : &def_at(*form.node);
  if (def && def->on_fields) guarded("on_fields", def->name, [&] { def->on_fields(*form.node, fields, player); });
}

// Those who hear of every end come first, since an answer may open the next form.
void deliver(Player player, const OpenForm& form, const FormFields& fields) {
  if (fields.quit()) on_form_closed.run("on_form_closed", player, form.name);
  if (form.node) return deliver_to_node(player, form, fields);
  // Handlers are asked in turn until one answers true.
  for (const auto& f : on_form.all()) {
    bool done = false;
    guarded("on_form", [&] { done = f(player, form.name, fields); });
    if (done) break;
  }
}

// Remembers how to know what the form belongs to.
void tie(Player player, OpenForm& form) {
  // Needs `of` to be set already. obstacle and deliver_to_node later compare or look up what is
  // noted here.
  if (form.of.node) {
    form.kind = node_name(*form.of.node);
    form.life = life_of_node(*form.of.node);
  }
  if (!form.of.in_hand) return;
  form.kind = player.wielded().name;
  form.slot = player.wield_slot();
}

// With the node's own text, as its metadata has it now: a furnace shows its flame. A lost one is seen no more.
OpenForm* seen(Player player) {
  std::optional<OpenForm>& open = player.get(forms).open;
  // Only hides the lost form. Closing it and telling the player is left to submit_form and
  // close_lost_forms.
  if (!open || !obstacle(player, *open).empty()) return nullptr;
  if (open->node) open->text = meta(*open->node).text("formspec");
  return &*open;
}

// The reverse of what the parser undoes: with ";" in `before`, "a;b" becomes "a\;b". The backslash
// has to be in `before` too, or one in the text would swallow the next character.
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

// A field that is already there keeps its place, so the order is that of first appearance.
void FormFields::set(const std::string& field, const std::string& value) {
  for (auto& [name, old] : all)
    if (name == field) {
      old = value;
      return;
    }
  all.emplace_back(field, value);
}

// "CHG:3:1" gives index 3 and column 1, "DBL:3" index 3 and column 0. Without one of the three
// prefixes the kind stays none and both numbers 0.
FormEvent form_event(std::string_view field) {
  FormEvent event;
  if (field.starts_with("CHG:")) event.kind = FormEvent::changed;
  else if (field.starts_with("DBL:")) event.kind = FormEvent::double_click;
  else if (field.starts_with("VAL:")) event.kind = FormEvent::value;
  else return event;
  const auto number = [](std::string_view text) {
    constexpr long long most = 1'000'000'000;
    // Clamped before the cast, as the number comes from a client and may not fit an int. What
    // can't be read counts as 0.
    return static_cast<int>(std::clamp(read_whole(text).value_or(0), -most, most));
  };
  field.remove_prefix(4);
  const std::size_t colon = field.find(':');
  event.index = number(field.substr(0, colon));
  if (colon != field.npos) event.column = number(field.substr(colon + 1));
  return event;
}

void start_client() {
  // The empty name ends the inventory as well as an open form.
  on_die.add([](Player player) { close_form(player, ""); });
  start_death_form();
}

void show_form(Player player, const std::string& name, const std::string& text, const BelongsTo& of) {
  if (text.empty()) return close_form(player, name);
  // A form of the same name goes on: it isn't closed, so its handlers hear no "quit".
  const bool goes_on = is_form_open(player, name), is_tied = of.node || of.entity.id() || of.in_hand;
  if (!goes_on) close_form(player, "");
  std::optional<OpenForm>& open = player.get(forms).open;
  // Without a new tie the old form is moved over with its node, entity or slot, and only its text
  // and entries are replaced. A new tie starts from a fresh OpenForm.
  OpenForm shown = goes_on && !is_tied && open ? std::move(*open) : OpenForm{.name = name, .of = of};
  shown.text = text;
  shown.entered = {};
  shown.is_unsent = false;
  if (is_tied) tie(player, shown);
  open = std::move(shown);
}
void show_node_form(Player player, Pos pos) {
  if (!has_meta(pos) || meta(pos).text("formspec").empty()) return;
  // Closes even a form of the same node, unlike show_form. The text is read afterwards, since a
  // handler may change the metadata on closing.
  close_form(player, "");
  OpenForm shown{.name = cat("node:", pos.x, ',', pos.y, ',', pos.z), .node = pos, .of = {.node = pos}};
  shown.text = meta(pos).text("formspec");
  tie(player, shown);
  player.get(forms).open = std::move(shown);
}
void close_form(Player player, const std::string& name) {
  std::optional<OpenForm>& open = player.get(forms).open;
  if (name.empty()) close_inventory(player);
  if (!open || !(name.empty() || open->name == name)) return;
  // Taken out before anything is delivered, so a handler finds no open form, can show the next
  // one, and can't end this one twice.
  const OpenForm closed = std::move(*open);
  open.reset();
  if (closed.is_unsent) tell_of_loss(player);
  deliver(player, closed, left);
}
void close_lost_form(Player player, const std::string& why) {
  if (!player) return;
  const std::optional<OpenForm>& open = player.get(forms).open;
  // A form without a tie can't be lost and stays open.
  if (!open || !(open->of.node || open->of.entity.id() || open->of.in_hand)) return;
  tell(player.name(), why);
  close_form(player, "");
}
void close_lost_forms() {
  // Goes over a copy, because closing runs handlers, and these might change the list of players.
  for (const Player player : std::vector(players()))
    if (const std::optional<OpenForm>& open = player.get(forms).open)
      if (const std::string why = obstacle(player, *open); !why.empty()) close_lost_form(player, why);
}
void close_forms_of(Pos node) {
  // Closes nothing yet: with `life` reset, obstacle reports the form as gone at the next check.
  for (const Player player : players())
    if (std::optional<OpenForm>& open = player.get(forms).open; open && open->of.node == node) open->life.reset();
}

// A form that is still in view keeps the inventory from counting as open.
void open_inventory(Player player) { player.get(forms).uses_inventory = !open_form(player); }
void close_inventory(Player player) {
  // The flag is cleared before the delivery, so a handler that closes again causes no second one.
  if (std::exchange(player.get(forms).uses_inventory, false)) deliver(player, {}, left);
}
const OpenForm* open_form(Player player) { return seen(player); }
// Doesn't ask obstacle, so a lost form counts as open until it is closed.
bool is_form_open(Player player, const std::string& name) {
  const std::optional<OpenForm>& open = player.get(forms).open;
  return open && open->name == name;
}

const OpenForm& form_in_view(Player player) {
  const OpenForm* open = seen(player);
  return open ? *open : player.get(forms).inventory;
}

void set_inventory_form(Player player, const std::string& text) {
  // A new OpenForm, so what was entered into the former inventory form goes with it.
  player.get(forms).inventory = OpenForm{.text = text};
}
const std::string& inventory_form(Player player) { return player.get(forms).inventory.text; }
void set_form_prefix(Player player, const std::string& text) { player.get(forms).prefix = text; }
const std::string& form_prefix(Player player) { return player.get(forms).prefix; }

namespace {

// Names go through typed_text as well, since a client sends both.
FormFields typed_fields(const FormFields& sent) {
  FormFields fields;
  for (const auto& [name, value] : sent.all) fields.all.emplace_back(typed_text(name), typed_text(value));
  return fields;
}

}  // namespace

void type_into_form(Player player, const FormFields& typed) {
  Forms& f = player.get(forms);
  OpenForm& shown = f.open ? *f.open : f.inventory;
  for (const auto& [name, value] : typed_fields(typed).all) shown.entered.set(name, value);
  // Nothing is delivered yet. The mark lets close_form or a lone "quit" tell the player that the
  // text is lost.
  shown.is_unsent = true;
}

bool submit_form(Player player, const std::string& form, const FormFields& sent) {
  if (!player) return false;
  const FormFields fields = typed_fields(sent);
  Forms& f = player.get(forms);
  // A lost form is closed first and so doesn't get this answer; its handlers hear a plain "quit"
  // instead.
  if (const std::string why = f.open ? obstacle(player, *f.open) : ""; !why.empty()) close_lost_form(player, why);
  const bool is_open = f.open && f.open->name == form;
  // An empty name means the inventory form and is accepted even while another form is open.
  if (!is_open && !form.empty()) {
    log_info(player.name(), " sent the fields of a form that isn't open: ", typed_text(form));
    return false;
  }
  OpenForm& shown = is_open ? *f.open : f.inventory;
  for (const auto& [name, value] : fields.all) shown.entered.set(name, value);
  // The mark is cleared by any answer, but the loss is told only when "quit" came alone, without
  // the typed fields.
  if (std::exchange(shown.is_unsent, false) && fields.quit() && fields.all.size() == 1) tell_of_loss(player);
  const OpenForm answered = shown;  // an answer may open another one
  if (fields.quit()) {
    if (is_open) f.open.reset();
    else f.uses_inventory = false;
  }
  deliver(player, answered, fields);
  return true;
}

// These are the characters that parse_form cuts at, and the backslash itself: "a,b]" becomes
// "a\,b\]".
std::string form_escape(std::string_view text) { return with_backslashes(text, "\\[];,"); }
std::string rich_escape(std::string_view text) { return with_backslashes(text, "\\<"); }

}  // namespace engine
