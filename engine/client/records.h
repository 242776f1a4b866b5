// What the players' views hold and what happened in them, for front ends and checks. Modules use forms.h, hud.h, sky.h,
// effects.h and chat.h.
#pragma once
#include <memory>
#include "engine/client/effects.h"
#include "engine/client/forms.h"

namespace engine {

void start_client();  // forms.cpp; before the modules load

// death_form.cpp
void start_death_form();
void show_death_forms();  // each step, to the dead who have no other form open

// server/media.cpp
void deliver_media();  // at the end of a step: tells who offered files that they have arrived
std::string offered_file(const std::string& name);  // where a file lies that was offered; "" when none was

// forms.cpp: a player has one open at a time; the inventory form, named "", can always be submitted.
struct OpenForm {
  std::string name, text;
  std::optional<Pos> node{};  // whose stored form it is
  FormFields entered{};       // what was last sent or typed: it stays in the fields until the form is shown anew
  bool is_unsent = false;     // that was only typed, and no button pressed since

  BelongsTo of{};
  std::weak_ptr<const char> life{};  // of the node
  Name kind{};                       // of the node, or of the item in the hand
  int slot = 0;                      // of that item
};
const OpenForm* open_form(Player player);     // nothing when none is open
const OpenForm& form_in_view(Player player);  // the open one, else the inventory form
void show_node_form(Player player, Pos pos);  // the one stored in its metadata; no effect when there is none
void close_lost_forms();                      // each step: of what is gone, out of reach or no longer in the hand
void close_lost_form(Player player, const std::string& why);  // one that belongs to something, if it is open
// Whoever moves things in the inventory form has it open, until they close it, walk or click at the world.
void open_inventory(Player player);
void close_inventory(Player player);
// What is typed and not sent yet.
void type_into_form(Player player, const FormFields& fields);
// What the player sends back. Not believed: false, and a log line, unless this form is open for this player. A "quit"
// among the fields closes it.
bool submit_form(Player player, const std::string& form, const FormFields& fields);

// effects.cpp, chat.cpp: what happened once: the newest 1,000 of each kind since they were last taken.
struct Effect {
  enum Kind : std::uint8_t { sound, stopped_sound, faded_sound, particle, spawner, removed_spawner };
  Kind kind;
  std::uint64_t id;  // of the sound or spawner; 0 = none
  Sound what;        // sounds: its gain and pitch are those that are heard
  SoundPlace place;
  double gain_per_second, to_gain;
  Particles particles;
  std::optional<Vec> from{};  // where that was; who made it may have gone on
};
std::string effect_text(const Effect& effect);  // one line: "sound dig gain 0.5 at (1,2,3)"
std::vector<std::shared_ptr<const Effect>> take_effects(Player player);
const std::vector<std::shared_ptr<const Effect>>& waiting_effects(Player player);  // not taken yet
std::vector<std::string> take_chat(Player player);

// Of those that somebody has heard; whoever has died no longer blows up.
struct BurningFuse {
  Vec place{0, 0, 0};
  Object source{};     // nobody when a charge burns, say
  double seconds = 0;  // since it was lit
};
std::vector<BurningFuse> fuses_heard_by(Player player);

// What goes on: sounds that can still be stopped and spawners that still make particles,
// for those who hear and see them.
std::vector<std::shared_ptr<const Effect>> lasting_effects(Player player);

}  // namespace engine
