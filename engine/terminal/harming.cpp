/*
 * Stops a harmful deed with a question and lets it through when the same deed is tried again
 * within twenty seconds. The functions judge from the wielded item, the clicked node or the
 * creature whether harm is due and return silently if not; otherwise they end in ask_once() with a
 * key that names deed and target. They must run before the deed itself. A player has one mark, so
 * a question about something else in between replaces it.
 */
#include "engine/terminal/harming.h"
#include <algorithm>
#include <vector>
#include "engine/base/clock.h"
#include "engine/client/seen.h"
#include "engine/defs/losses.h"
#include "engine/server/play.h"
#include "engine/terminal/called.h"
#include "engine/terminal/words.h"
#include "engine/world/world.h"

namespace engine {
namespace {

struct Warned {
  std::string of;
  Micros until;
};
constexpr Field<Warned> warned{"warned"};
void ask_once(Player player, const std::string& danger, const std::string& question) {
  constexpr double soon = 20;  // seconds
  const Warned* asked = player[warned];
  const bool is_agreed = asked && asked->of == danger && step_time() < asked->until;
  // Set before refuse(), so that the repeat finds it, and renewed on agreement too: tried at 0, 15
  // and 30 s, the second and third both pass.
  player.set(warned, Warned{danger, step_time() + to_micros(soon)});
  if (!is_agreed) refuse(question);
}

// Where a spring runs within two seconds: down, and over the ground to all sides.
std::vector<Pos> first_run(Pos spring) {
  constexpr int rounds = 2;
  constexpr Pos sides[] = {{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};
  const auto gives_way = [](Pos pos) { return def_at(pos).floodable; };
  std::vector<Pos> run{spring};
  std::size_t first = 0;
  // `last` is fixed as a round begins, so what it adds waits for the next. In open air the spring
  // adds the node below and four sides, then those five each add the one below them.
  for (int round = 0; round < rounds; ++round)
    for (const std::size_t last = run.size(); first < last; ++first) {
      // A copy, since push_back may move the elements.
      const Pos from = run[first], below = from.below();
      const bool falls = gives_way(below);
      if (falls) run.push_back(below);
      // Away from the spring, what falls doesn't spread. Nodes may be listed twice, which any_of
      // doesn't mind.
      if (falls && from != spring) continue;
      for (const Pos side : sides)
        if (gives_way(from + side)) run.push_back(from + side);
    }
  return run;
}

// Feet must be more than 0.1 below the node's top: standing at 0.5 on a node at 0 gives 0 > 0.1,
// so what lies level underfoot doesn't count.
bool is_touched(Object body, Pos pos) {
  constexpr double half = 0.5, touch = 0.1;
  const Box box = body.collision_box();
  const Vec to = Vec(pos) - body.pos();
  return std::abs(to.x) < half + box.x1 && std::abs(to.z) < half + box.z1 && to.y + half > box.y0 + touch &&
         to.y - half < box.y1;
}

}  // namespace

void ask_before_harm(Player player, Object creature, const std::string& deed) {
  if (!creature || !is_companion(creature) || hunts(creature, player)) return;
  // With the id in the key, agreeing to one creature doesn't cover the next.
  ask_once(player, cat(deed, " ", creature.id()),
      cat(called(creature), " is ", condition_of(creature), ": type it again to ", deed, " it"));
}

void ask_before_pouring_at(Player player, Pos pos) {
  constexpr double near = 6;
  const auto* liquid = player.wielded().def().fields[pours];
  const Name poured = liquid ? (*liquid)(pos) : Name();
  if (!liquid || item_def(poured).damage_per_second <= 0) return;
  const std::vector<Pos> run = first_run(pos);
  const auto is_reached = [&](Object body) {
    return std::ranges::any_of(run, [&](Pos part) { return is_touched(body, part); });
  };
  // The player goes first; once a name is set, the loop tests nobody else.
  std::string reached = is_reached(player) ? "you" : "";
  for (const Object other : objects_near(pos, near))
    if (reached.empty() && (other.is_player() || is_companion(other)) && health_of(other) > 0 && is_reached(other))
      reached = called(other);
  if (reached.empty()) return;
  ask_once(player, cat("pour ", pos),
      cat(called(poured), " would run to where ", reached, reached == "you" ? " stand" : " stands",
          ": type it again to pour it"));
}

void ask_before_pouring(Player player, const Pointed& clicked) {
  const ItemDef& held = player.wielded().def();
  if (!held.fields[pours]) return;
  const auto* place = held.fields[pours_at];
  // The item's own rule wins. Otherwise a clicked node that can be built over is filled itself,
  // else the one at its face; without a node there is no question.
  const auto pos =
      place                           ? (*place)(player, clicked)
      : clicked.kind != Pointed::node ? std::nullopt
      : def_at(clicked.under).buildable_to
          ? std::optional(clicked.under)
          : std::optional(clicked.above);
  if (pos) ask_before_pouring_at(player, *pos);
}

void ask_before_boat_burns(Player player, const Pointed& clicked) {
  const ItemDef& held = player.wielded().def();
  const bool is_on_lava =
      clicked.kind == Pointed::node && is_swum_in(def_at(clicked.under)) && def_at(clicked.under).damage_per_second > 0;
  if (!held.groups["boat"] || !is_on_lava) return;
  ask_once(player, cat("float ", clicked.under),
      cat(called(held.name), " would burn on ", called_at(clicked.under), ": type it again to place it"));
}

void ask_before_drinking_in_vain(Player player) {
  const ItemStack& held = player.wielded();
  const auto* lost = held.def().fields[lost_under];
  const std::string stronger = lost ? (*lost)(player, held) : "";
  if (stronger.empty()) return;
  ask_once(player, cat("drink ", held.name),
      cat(called(held), " would do nothing while ", stronger, " works: type it again to drink it"));
}

void ask_before_blast(Player player, Pos clicked) {
  // The node's handler decides, so the answer may depend on player and place.
  const auto* blast = def_at(clicked).fields[blows_up];
  if (blast && (*blast)(player, clicked))
    ask_once(player, cat("click ", clicked), cat(called_at(clicked), " would blow up here: type it again to use it"));
}

}  // namespace engine
