// What makes somebody look up from what they do. Long lines end with it.
#pragma once
#include <functional>
#include <map>
#include <optional>
#include <span>
#include "engine/terminal/hand.h"

namespace engine {

// What was written down for somebody since their last line ended, in its order, and where it was.
using Captions = std::vector<std::pair<std::string, std::optional<Vec>>>;
Captions captions_of(Player player);
// The same without what hisses beside them: of that no answer has told them yet, so it stops whatever they begin.
Captions harmless_captions_of(Player player);

// The others in the game: nobody types for them while somebody else's line runs, so they can't defend themselves.
class Friends {
 public:
  explicit Friends(Player player);
  // "a wound of ben", "a wound of ben's Horse", "ben's lack of air", the ground that comes near ben as he glides, what
  // hisses beside ben; "" while all is calm. Who was just being hurt when the line began has time until half of their
  // health is gone. What the player does to them is no alarm. `dug`: nor what they lose until that
  // has freed them.
  std::string hurt(std::optional<Pos> dug = {}) const;

 private:
  std::string heard() const;

  struct Before {
    double least_health, breath;
    Captions captions;
    Object mount;
    double least_of_mount;
    bool comes_down;  // near the ground as they glide
    bool suffers;
  };
  Player player_;
  std::map<std::string, Before> before_;  // by name
};

// Who is being wounded by no attacker, such as by the fire in which they stand.
bool suffers(Player player);
// Who drowns, is buried, or burns in a cell with a wall there: to dig goes on, though they lose health meanwhile.
bool is_freed_by(Player sufferer, Pos dug, bool burns);

// Several walks, rides and flights may be one line: a friend's danger in one of them ends the others, too.
void watch_friends(Player player);           // as a line begins
std::string hurt_of_friends(Player player);  // since then, as `Friends::hurt`

bool is_hunted(Player player);  // by what has hissed beside them, or comes after them

void remember_health(Player player);  // as a line begins
// Since then, by a third of it. Not who was weak before: they know it, and have to get there.
bool is_worn_down(Player player);

// Who walks out of a shelter, such as a tunnel, or into the midst of more who come after them than they could bear a
// blow each from, reads of them first, back in the shelter.
void remember_shelter(Player player);                           // as a line begins
std::optional<Vec> shelter_behind(Player player);               // nothing when it is far, or when they go all the same
bool leads_to_charge(Player player, std::span<const Vec> way);  // one that comes after them, and hisses beside them
// "Blaze and 7 more, which come after you"; "" when they are few, or away from the rest of the way.
std::string hunters_met(Player player, std::span<const Vec> way);
inline constexpr const char* past_hunters = "type it again to go all the same";  // ends what is told of them
void remember_hunters(Player player);  // who has read of them goes on by the next line

// "a deep fall", not into water; "" for who doesn't fall. They can still open their wings, throw a pearl or pour water
// under themselves.
std::string told_fall(Player player);
void know_fall(Player player);  // until they land
std::string newly_told_fall(Player player);
std::string lava_coming_to(Player player);  // "Flowing Lava"; "" when they stand in it

class Alarm {
 public:
  // Who bears what still hurts them since an earlier line, such as fire, isn't stopped by that before it could kill.
  // Poison, which never does, stops nobody who has read of it.
  explicit Alarm(Player player, bool bears_pain = false);
  // "a wound", "a wound of your Horse", "the end of your Oak Boat"; "" while all is calm. Ask after each step or line.
  std::string rings();

 private:
  bool is_mount_hurt();

  Player player_;
  const bool bears_pain_;
  const std::string pain_;  // that they know
  std::string region_;
  double health_, breath_;
  bool had_time_to_rise_;  // as the line began
  int escapes_;
  Object mount_;
  double health_of_mount_ = 0;
  std::string lava_, lava_coming_;  // in which they stand, and will soon
  double fall_speed_;
  int end_of_glide_;  // how urgent it is to look up
  Captions captions_;
  Friends friends_;
};

// Whether it would hurt them to stay there.
bool is_beside_fuse(Player player);
// Lets time pass for what ends soon, for so many seconds at most. Nobody waits for such a thing beside a burning fuse.
void wait_a_moment(Hand& hand, double longest, const std::function<bool()>& goes_on);
// The same, and until the alarm rings.
void wait_while(Hand& hand, double longest, const std::function<bool()>& goes_on);

// What was written down for them since, in quotation marks, and whom it is beside when a friend is nearer to it; ""
// when nothing was. The same sound from elsewhere is a new one.
std::string newly_heard(Player player, const Captions& before);
std::string newly_hissing(Player player, const Captions& before);  // only fuses that still burn: a blast is over
bool is_known(const Captions::value_type& caption, const Captions& before);
// Whether they had more than half of their breath before, and now have no more than that.
bool lacks_air(Player player, double before);
// Who is on the way up has no use for stopping.
bool is_stopped_by_lack_of_air(Player player, double before);

}  // namespace engine
