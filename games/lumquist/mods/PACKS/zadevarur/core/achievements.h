// Photos that players earn and keep in their album.
#pragma once
#include "lumquist.h"

namespace lumquist::br_core::achievements {

struct PhotoAchievementDefinition {
  std::string name;
  std::string title{};            // for players; the name
  std::optional<double> order{};  // its place in the album; 200
  std::string photo{};
  bool show_image = false;                                      // on the screen when it is earned
  Handler<bool(Player, const std::string& name)> on_achieve{};  // true refuses it; without one nobody gets it
};
void register_achievement(PhotoAchievementDefinition definition);
const PhotoAchievementDefinition* find(const std::string& name);  // nothing when there is none
void register_default(int level);                                 // the photo of a level, for its first visit
void visit_callback(Player player, int level);
std::string get_achievement_image(std::string_view photo);  // in its frame

// Gives a photo and, unless silent, shows it that many seconds later. False: the player has it already, or may not.
bool achieve(Player player, const std::string& name, double delay = 0, bool silent = false);
bool has(Player player, const std::string& name);
const Value* get_all(Player player);  // the names of the player's photos as keys; nothing when there is no such record
struct Owned {
  std::string name;
  double order;
};
std::vector<Owned> get_sorted(Player player);
std::size_t count();                                // of all the photos there are
void show(Player player, const std::string& name);  // on the screen

std::string get_formspec(Player player);  // the album
void show_formspec(Player player);

}  // namespace lumquist::br_core::achievements
