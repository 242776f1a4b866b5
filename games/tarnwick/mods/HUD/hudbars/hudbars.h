// The bars at the bottom of the screen: health, hunger, armour, breath and others. A module registers its bar once,
// sets it up for every player who joins, and then tells what changes.
#pragma once
#include "tarnwick.h"

namespace tarnwick::hb {

struct Bar {
  std::uint32_t text_color = 0xFFFFFF;
  Text label{};
  Text bar{}, icon{}, bgicon{};  // textures: of a whole bar, of one that is a row of icons, and behind these
  int direction = 0;             // 1: grows to the left
  double default_start_value = 0, default_start_max = 20;
  bool default_start_hidden = false;
  // The text on a whole bar: "Health: 17/20" unless these say otherwise.
  std::optional<Source> format_string{};
  List<Name> order{};  // of its parameters: "label", "value", "max_value"
  Handler<std::string(double)> format_value{}, format_max_value{};
};
void register_hudbar(Name identifier, const Bar& bar);

// The four below answer false when there is no such bar, or when this player has none.
// What isn't given is that of the bar.
bool init_hudbar(Player player, Name identifier, std::optional<double> value = {}, std::optional<double> max = {},
    std::optional<bool> hidden = {});
// What isn't given stays. The icon is that of a row of icons, the others are those of a whole bar.
struct Change {
  std::optional<double> value{}, max{};
  std::optional<std::string> icon{}, bgicon{}, bar{}, label{};
  std::optional<std::uint32_t> text_color{};
};
bool change_hudbar(Player player, Name identifier, const Change& change);
bool hide_hudbar(Player player, Name identifier);
bool unhide_hudbar(Player player, Name identifier);

struct BarState {
  bool hidden = false;
  double value = 0, max = 0;
  std::string text{};
  int barlength = 0;
};
std::optional<BarState> get_hudbar_state(Player player, Name identifier);

std::vector<Name> get_hudbar_identifiers();
int hudbars_count();
const Bar* get_hudtable(Name identifier);        // nothing when it isn't registered
int get_hudbar_position_index(Name identifier);  // the slot that it would take
int value_to_barlength(double value, double max);

// True when a tick is over, and every few seconds however long a tick is.
class Ticker {
 public:
  explicit Ticker(double tick) : tick_(tick) {}
  bool operator()(double seconds);

 private:
  double tick_, since_tick_ = 0, since_refresh_ = 0;
};

// The default when the setting isn't set, or isn't one of the valid values.
template <class T> T load_setting(const std::string& name, T otherwise, const std::vector<T>& valid = {});

}  // namespace tarnwick::hb
