// Forms: a text that describes what is on them (doc/forms.md), and what a player sends back.
#pragma once
#include <string>
#include <string_view>
#include "engine/objects/player.h"

namespace engine {

// What was submitted, by the names of the fields.
struct FormFields {
  std::vector<std::pair<std::string, std::string>> all;
  const std::string* find(std::string_view field) const;
  bool has(std::string_view field) const { return find(field); }
  const std::string& operator[](std::string_view field) const;   // "" when absent
  void set(const std::string& field, const std::string& value);  // in place of its former value
  bool quit() const { return has("quit"); }
  std::string enter() const { return (*this)["key_enter_field"]; }  // the field in which Enter was pressed
};
// "CHG:3" and "DBL:3" of text lists, tables ("CHG:3:1") and scrollbars.
struct FormEvent {
  enum Kind : std::uint8_t { none, changed, double_click, value } kind = none;
  int index = 0, column = 0;
};
FormEvent form_event(std::string_view field);

// What a form belongs to. When that is gone, out of reach, or no longer in the hand, the form closes and the player is
// told why. A form that is shown again keeps its own.
struct BelongsTo {
  std::optional<Pos> node{};
  Object entity{};
  bool in_hand = false;  // the stack that the player holds now
};
// Replaces the open one.
void show_form(Player player, const std::string& name, const std::string& text, const BelongsTo& of = {});
void close_form(Player player, const std::string& name);  // "" = whichever is open, the inventory too
void close_forms_of(Pos node);                            // of all players, as if it were gone
void set_inventory_form(Player player, const std::string& text);
const std::string& inventory_form(Player player);
void set_form_prefix(Player player, const std::string& text);
const std::string& form_prefix(Player player);
std::string form_escape(std::string_view text);
std::string rich_escape(std::string_view text);  // for texts in a rich text, before form_escape

// One answer of true ends the round. Forms stored in a node go to the node's handler instead.
extern Callbacks<bool(Player, const std::string& form, const FormFields&)> on_form;

// How forms end. One ends once, and its module hears of it by a "quit" among the fields: when the player leaves it,
// clicks at the world, dies or goes, when another form takes its place, and when a module closes it. One shown again
// goes on.
bool is_form_open(Player player, const std::string& name);
// Every form that ends, those of nodes and the inventory ("") too, whatever the handlers of `on_form` answer. The
// "quit" follows, so that an answer to it may open the next form.
extern Callbacks<void(Player, const std::string& form)> on_form_closed;

}  // namespace engine
