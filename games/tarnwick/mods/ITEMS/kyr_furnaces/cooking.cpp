// cooking.cpp: a run covers all the time since the last one, from one event to the next:
// an item done, a fuel burnt out.
#include "kyr_furnaces/parts.h"
#include "kyr_buckets/kyr_buckets.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_particles/kyr_particles.h"

namespace tarnwick::kyr_furnaces {
namespace {

constexpr const char *last_time = "last_gametime", *last_speed = "last_time_speed";

double time_speed() { return settings().number("time_speed", 72); }
double game_time() { return (day_count() + time_of_day()) * 86400 / time_speed(); }

// When it last ran. After a change of the speed of the day nobody knows how long ago that was: an hour would look like
// days.
double last_run(const Metadata& remembered) {
  const double speed = read_number(remembered.text(last_speed)).value_or(time_speed());
  return std::abs(speed - time_speed()) > 1e-6 ? 0 : read_number(remembered.text(last_time)).value_or(0);
}
void remember_run(Metadata& remembered, double time) {
  remembered.set(last_time, number_text(time));
  remembered.set(last_speed, number_text(time_speed()));
}

// The time since the last run, by the clock of the day: so a night that is slept through counts in full.
double get_delta_time(Pos pos, double elapsed) {
  constexpr double standing_still = 0.1;  // the day hardly goes on: the timer's own time counts then
  constexpr double first_run = 0.1, clock_stood = 1;
  if (time_speed() < standing_still) return elapsed;
  Metadata& remembered = meta(pos);
  double now = game_time(), before = last_run(remembered);
  if (before < 1) before = now - first_run;
  // The clock hasn't moved since then, but the timer of a second has run out: a fire may not stand still with it.
  else if (number_text(before) == number_text(now)) now += clock_stood;
  remember_run(remembered, now);
  return now - before;
}

CraftResult cooks(const Furnace& furnace, const Inventory& inventory) {
  CraftResult result = cooked_in(furnace, inventory.at("src", 1));
  if (result.seconds == 0 || !inventory.has_room("dst", result.output)) return {};
  return result;
}

void fill_bucket(Inventory& inventory, Name dried) {
  const ItemStack bucket = inventory.at("fuel", 1);
  if (bucket.name != empty_bucket) return;
  const auto fill = [&](Name with_water) { inventory.set("fuel", 1, kyr_buckets::refilled(bucket, with_water)); };
  if (dried == "kyr_sponges:sponge_wet") fill("kyr_buckets:bucket_water");
  if (dried == "kyr_sponges:sponge_wet_river_water") fill("kyr_buckets:bucket_river_water");
}

// In seconds: how long the present fuel has burnt and lasts, and how far the item is done.
struct Fire {
  double burnt, lasts, done;
};

// Lights the next piece of fuel. False when there is none: then the item cools down.
bool take_fuel(Inventory& own, Fire& fire) {
  const ItemStack burnt = own.at("fuel", 1);
  const CraftResult fuel = craft_result(Method::fuel, 1, {burnt});
  fire.burnt = 0;
  fire.lasts = fuel.seconds;
  if (fuel.seconds == 0) {
    fire.done = 0;
    return false;
  }
  const ItemStack& rest = fuel.rest.at(0);
  own.set("fuel", 1, rest.name == empty_bucket ? kyr_buckets::refilled(burnt, empty_bucket) : rest);
  return true;
}

void finish_item(Pos pos, const Furnace& furnace, const CraftResult& cooked) {
  Inventory& own = inventory(pos);
  const Name what = own.at("src", 1).name;
  own.add("dst", cooked.output);
  own.set("src", 1, cooked.rest.at(0));
  if (furnace.takes_empty_buckets) fill_bucket(own, what);
  meta(pos).set("xp", meta(pos).whole("xp") + 1);
}

void become(Pos pos, Name form) {
  const Node node = get_node(pos);
  if (node.name == form) return;
  swap_node(pos, {form});
  if (form == kind_at(pos).burning) spawn_flames(pos, get_node(pos));
  else kyr_particles::delete_node_particlespawners(pos);
}

}  // namespace

CraftResult cooked_in(const Furnace& furnace, const ItemStack& source) {
  if (!furnace.cooks.empty() && group(source.name, furnace.cooks) != 1) return {};
  return craft_result(Method::cooking, 1, {source});
}

void reset_delta_time(Pos pos) {
  if (time_speed() < 0.1) return;
  Metadata& remembered = meta(pos);
  const double before = last_run(remembered), now = game_time();
  if (before >= 1 && std::abs(now - before) > 1.5) remember_run(remembered, now);
}

bool node_timer(Pos pos, double elapsed) {
  const Furnace& furnace = kind_at(pos);
  double left = get_delta_time(pos, elapsed);
  Metadata& remembered = meta(pos);
  Inventory& own = inventory(pos);
  Fire fire{remembered.real("fuel_time"), remembered.real("fuel_totaltime"), remembered.real("src_time")};
  if (own.at("src", 1).name != Name(remembered.text("src_item"))) {
    fire.done = 0;
    remembered.set("src_item", own.at("src", 1).name.text());
  }

  CraftResult cooked{};
  bool burns = true;  // without any time to cover, as when the day was set back, it goes on
  while (left > 0.00001) {
    double step = left * furnace.speed;
    cooked = cooks(furnace, own);
    // After a change of the recipe, more may be done than it takes now.
    if (cooked) step = std::min(step, std::max(0.0, cooked.seconds - fire.done));
    burns = fire.burnt < fire.lasts;
    if (burns) {
      step = std::min(step, fire.lasts - fire.burnt);
      fire.burnt += step;
    } else if (cooked) {
      burns = take_fuel(own, fire);
      if (!burns) break;
      step = std::min(step, fire.lasts);
    }
    if (cooked && burns) {
      fire.done += step;
      if (fire.done >= cooked.seconds) {
        finish_item(pos, furnace, cooked);
        fire.done = 0;
      }
    }
    left -= step;
  }
  if (own.at("src", 1).empty()) fire.done = 0;
  remembered.set("fuel_totaltime", fire.lasts);
  remembered.set("fuel_time", fire.burnt);
  remembered.set("src_time", fire.done);
  if (burns) {
    const int item = cooked ? static_cast<int>(fire.done / cooked.seconds * 100) : 0;
    const int fuel = fire.lasts > 0 ? static_cast<int>(fire.burnt / fire.lasts * 100) : 0;
    remembered.set("formspec", form(furnace, {{item, fuel}}));
    become(pos, furnace.burning);
    start_timer(pos, 1);
  } else {
    remembered.set("formspec", form(furnace));
    become(pos, furnace.node);
    stop_timer(pos);
  }
  return false;
}

void spawn_flames(Pos pos, const Node& node) {
  const Vec front = -facing_direction(node.byte);
  if (front.y != 0) return;
  const Vec near = Vec(pos) + front * 0.55, far = Vec(pos) + front * 0.6,
            side{std::abs(front.z) * 0.25, 0, std::abs(front.x) * 0.25};
  const Vec low{std::min(near.x, far.x), near.y - 0.45, std::min(near.z, far.z)},
      high{std::max(near.x, far.x), near.y - 0.05, std::max(near.z, far.z)};
  kyr_particles::add_node_particlespawner(pos,
      {
          .pos = {low - side, high + side},
          .velocity = {Vec{-0.01, 0, -0.01}, Vec{0.01, 0.1, 0.01}},
          .life = {0.3, 0.6},
          .size = {0.4, 0.8},
          .amount = 4,
          .seconds = 0,
          .texture = "kyr_particles_flame.png",
          .glow = 13,
      },
      "low");
}

std::string form(const Furnace& furnace, std::optional<std::pair<int, int>> progress) {
  using namespace kyr_formspec;
  std::string fire = "default_furnace_fire_bg.png", arrow = "gui_furnace_arrow_bg.png";
  if (progress) {
    fire += cat("^[lowpart:", 100 - progress->second, ":default_furnace_fire_fg.png");
    arrow += cat("^[lowpart:", progress->first, ":gui_furnace_arrow_fg.png");
  }
  std::string text = cat(container_form(furnace.title), slots("context", "src", 3.5, 0.75, 1, 1), "image[3.5,2;1,1;",
      fire, "]", slots("context", "fuel", 3.5, 3.25, 1, 1), "image[5.25,2;1.5,1;", arrow, "^[transformR270]",
      slots("context", "dst", 7.875, 2, 1, 1, 0, 0.2), player_slots());
  text += cat("image_button[0.325,1.95;1.1,1.1;craftguide_book.png;__kyr_craftguide;]tooltip[__kyr_craftguide;",
      form_escape(S("Recipe book")), "]");
  for (const char* list : {"dst", "src", "fuel"})
    text += cat("listring[context;", list, "]listring[current_player;main]");
  return text;
}

}  // namespace tarnwick::kyr_furnaces
