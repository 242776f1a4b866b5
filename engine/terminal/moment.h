// What somebody sees, carries and feels at one moment. What has happened is told by what has changed since an earlier
// one.
#pragma once
#include <map>
#include <set>
#include "engine/server/play.h"

namespace engine {

constexpr int nearly_broken = 60000;  // of the wear of a tool

struct Moment {
  // `aim` is what they look at closely, since they are about to do something to it.
  explicit Moment(Player player, const std::optional<Pointed>& aim = {});

  struct Carried {
    int count = 0, wear = 0;  // of the one that is worn the most
    bool is_tool = false, is_armor = false;
  };
  struct Near {
    std::string name;
    bool is_creature = false;
    double away = 0;
    Vec pos{0, 0, 0};
  };
  struct Target {
    std::string name, condition;  // "" = there is nobody
    double health = 0;
    bool is_creature = false;
    Vec pos{0, 0, 0}, velocity{0, 0, 0};
    int meals = 0;
    List<Text> textures;
  };

  Player player;
  Vec pos, eyes;  // eyes sink when somebody lies down
  double speed;
  int times_carried;  // by portals and the like
  std::string region;
  double age, days;  // how old the world is, in seconds; how many days have begun and passed in it
  int escapes;       // from death
  double health, breath;
  std::map<std::string, Carried> carried;    // all that they have on them, by its name
  std::map<std::string, std::string> texts;  // over the view; a clock or a counter that runs is the same text
  int slot;
  std::string held, held_kind, held_looks;  // "5 Stone"; without the number; and all that is special about it
  // What they have had in the hand from then on: by its name among what they carry, how it is called there.
  std::map<std::string, std::string> held_since;

  // Close at hand.
  Pointed aim;
  Node under{}, above{};
  std::string shown;       // what is aimed at, with all that it tells: `Item Frame "Stick"`
  std::string content;     // of what takes things by a click, such as a jukebox
  bool is_barred = false;  // one can't go through what is aimed at, a door for example
  Target target;
  std::map<std::uint64_t, Near> near;
  std::map<std::uint64_t, std::string> afloat;  // what nobody can aim at, such as a bobber
  std::vector<Node> around;                     // the nodes within reach, x first
  std::map<int, std::string> bars;
  std::set<std::string> signs, sentences;
  std::string form, seat;
  Object mount;  // a creature on which they sit
  double health_of_mount = 0;
  bool is_in_bed = false;
  std::string buried_in;
};

// Carts are pushed along their rails. What stops such a push: "Stone at (3,9,1)", or "the end of its rails".
bool runs_on_rails(Object cart);
bool is_pushed_aside(Player player, Vec cart);  // by who stands beside its rails
std::string buffer_before(Player player, Vec cart);

// What the pictures over the view say that they are, such as an effect or a photo.
std::set<std::string> pictures_over_view(Player player);

// Its name stays over the view for a while.
bool was_held(const Moment& since, const std::string& words);
// What anybody would notice, whatever they did: another place, finds, wounds, texts, the morning. `strains`: they used
// their tools, which may have broken.
std::vector<std::string> news_since(const Moment& before, const Moment& now, bool strains);
// Much is over again before a long line ends: a text over the view, the end of what they ride. It is noticed at each
// step, and told once. By its kind, as `Moment::texts`.
void notice(Player player);
void notice(Player player, const std::string& words);            // is told with it
std::map<std::string, std::string> take_noticed(Player player);  // after `news_since`, which looks at it, too
constexpr const char* told_of_home = "home";           // the kind of what also those are told who have just come
std::string death_of_pet(Player player);               // "the death of your Wolf", beside them, until it is told; or ""
void notice_blow(Player player, const Pointed& what);  // who breaks their own seat knows it
std::optional<double> since_wound_of_mount(Player player);  // seconds
std::string broken_seat(Player player);                     // under them, since that was last taken; "" = none
// What somebody has done to what they aimed at and to what they hold.
std::vector<std::string> outcome_since(const Moment& before, const Moment& now);

}  // namespace engine
