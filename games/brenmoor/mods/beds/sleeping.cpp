// sleeping.cpp: who lies in bed, and the night that is skipped when all of them sleep.
#include "engine/mapgen/spawn_point.h"
#include "beds/beds.h"
#include "beds/parts.h"
#include "player_api/player_api.h"

namespace brenmoor::beds {
namespace {

constexpr const char *form_name = "beds_form", *factor = "beds:sleeping";
constexpr double seconds_before_morning = 2, seconds_of_greeting = 2, morning = 0.23, standing_still = 0.05,
                 above_foot = 0.07;
constexpr double far_from_bed = 1;
constexpr Factor factors[] = {Factor::speed, Factor::jump, Factor::gravity};

std::string first_form() {
  return cat("size[8,11;true]no_prefix[]bgcolor[#080808BB;true]exit_button[2,10;4,0.75;leave;",
      form_escape(S("Leave Bed")), "]");
}

struct Night {
  std::map<std::string, Sleeper> sleepers;
  std::map<std::string, Pos> beds;
  std::map<std::string, Vec> stood_at;
  std::string form = first_form();
  Interval day;
  bool skips_soon = false;
};
PerGame<Night> night;

bool lies(Player player) { return night->beds.contains(player.name()); }
bool skips_nights() { return settings().flag("enable_bed_night_skip", true); }

// From the head toward the foot.
double get_look_yaw(int facing) {
  constexpr double yaws[] = {M_PI, M_PI / 2, 0, -M_PI / 2};
  return yaws[facing % 4];
}

void let_move(Player player) {
  for (const Factor of : factors) remove_factor(player, of, factor);
}

void lay_down(Player player, Pos foot) {
  const std::string& name = player.name();
  if (!can_dig(foot)) return tell(name, S("This bed is already occupied!").str());
  if (length(player.velocity()) > standing_still)
    return tell(name, S("You have to stop moving before going to bed!").str());
  if (player.parent() || lies(player)) return;
  night->stood_at[name] = player.pos();
  night->beds[name] = foot;
  night->sleepers[name] = {player.physics()};
  player.set_look(get_look_yaw(get_node(foot).byte), player.look_pitch());
  player.set_pos(middle_of_bed(foot));
  for (const Factor of : factors) set_factor(player, of, factor, 0);
  player_api::player_attached()[name] = true;
  hud_flags(player).wielditem = false;
  player_api::set_animation(player, "lay", 0, {});
}

// Where they are. Who sits somewhere by now is seen as that seat has it.
void wake_up(Player player) {
  const std::string& name = player.name();
  night->beds.erase(name);
  night->sleepers.erase(name);
  let_move(player);
  hud_flags(player).wielditem = true;
  if (player.parent()) return;
  player.set_eye_offsets({});
  player.set_look(random_int(1, 180) / 100.0, player.look_pitch());
  player_api::player_attached()[name] = false;
  player_api::set_animation(player, "stand", 30, {});
}

void get_up(Player player) {
  if (!lies(player)) return;
  player.set_pos(place_beside_bed(player, Vec(night->beds[player.name()]), night->stood_at[player.name()]));
  wake_up(player);
}

// Whoever has been taken elsewhere, by a teleport or into a seat, lies in no bed any more.
void wake_those_away() {
  const auto beds = night->beds;
  for (const auto& [name, foot] : beds) {
    const Player player = find_player(name);
    if (!player || (!player.parent() && distance(player.pos(), middle_of_bed(foot)) <= far_from_bed)) continue;
    wake_up(player);
    close_form(player, form_name);
  }
}

// Nobody waits for the dead, who may take their time.
std::vector<Player> living() {
  std::vector<Player> all = players();
  std::erase_if(all, [](Player player) { return player.health() <= 0; });
  return all;
}
bool most_sleep(std::size_t sleepers) {
  return static_cast<double>(living().size()) / 2 < static_cast<double>(sleepers);
}
bool check_in_beds() {
  const std::vector<Player> all = living();
  return !all.empty() && std::ranges::all_of(all, lies);
}

void update_formspecs(bool finished) {
  if (single_player() && players().size() == 1) return;
  const std::size_t all = living().size(), sleepers = night->beds.size();
  const std::string label = finished ? S("Good morning.").str() : S("@1 of @2 players are in bed", sleepers, all);
  std::string form = cat(night->form, "label[2,1;", form_escape(label), "]");
  if (!finished && most_sleep(sleepers) && skips_nights())
    form += cat("exit_button[2,8;4,0.75;force;", form_escape(S("Force night skip")), "]");
  for (const auto& [name, _] : night->beds)
    if (const Player player = find_player(name); player) show_form(player, form_name, form);
}

void begin_day() {
  update_formspecs(true);
  after(seconds_of_greeting, [sleepers = night->beds] {
    for (const auto& [name, _] : sleepers)
      if (const Player player = find_player(name); player && !lies(player)) close_form(player, form_name);
  });
  skip_night();
  kick_players();
}

void schedule_update() {
  if (std::exchange(night->skips_soon, true)) return;
  after(seconds_before_morning, [] {
    night->skips_soon = false;
    if (skips_nights()) begin_day();
    else update_formspecs(false);
  });
}

bool submit(Player player, const std::string& form, const FormFields& fields) {
  if (form != form_name) return false;
  const std::size_t sleepers = night->beds.size();  // with the one who presses the button and gets up by that
  if (fields.quit() || fields.has("leave")) {
    get_up(player);
    update_formspecs(false);
  }
  if (fields.has("force")) {
    if (most_sleep(sleepers) && skips_nights()) begin_day();
    else update_formspecs(false);
  }
  return true;
}

void die(Player player) {
  if (lies(player)) {
    wake_up(player);
    player.set_look(get_look_yaw(get_node(node_at(player.pos())).byte), player.look_pitch());
  }
  update_formspecs(false);
  if (check_in_beds()) schedule_update();
}

}  // namespace

Vec middle_of_bed(Pos foot) {
  return Vec(foot) + facing_direction(get_node(foot).byte % 4) / 2 + Vec{0, above_foot, 0};
}

const std::map<std::string, Sleeper>& player() { return night->sleepers; }
const std::map<std::string, Pos>& bed_position() { return night->beds; }
const std::map<std::string, Vec>& pos() { return night->stood_at; }
std::string& formspec() { return night->form; }
Interval& day_interval() { return night->day; }
void skip_night() { skip_to_time_of_day(morning); }
void kick_players() {
  const auto sleepers = night->beds;
  for (const auto& [name, _] : sleepers) get_up(find_player(name));
}
void wake_from(Pos foot) {
  const auto sleepers = night->beds;
  for (const auto& [name, bed] : sleepers) {
    if (bed != foot) continue;
    const Player player = find_player(name);
    get_up(player);
    close_form(player, form_name);
  }
}

void on_rightclick(Pos foot, Player player) {
  if (const double time = time_of_day(); time > night->day.start && time < night->day.finish) {
    get_up(player);
    return tell(player.name(), S("You can only sleep at night.").str());
  }
  if (lies(player)) {
    get_up(player);
  } else {
    lay_down(player, foot);
    set_spawns();
  }
  update_formspecs(false);
  if (check_in_beds()) schedule_update();
}

bool can_dig(Pos foot) {
  return std::ranges::none_of(night->beds, [&](const auto& sleeper) { return sleeper.second == foot; });
}

void load_sleeping() {
  on_join.add([](Player player) {  // who slept when the world stopped
    let_move(player);
    const Vec pos = player.pos();
    if (group(get_node(node_at(pos)), "bed") && !has_place(pos)) player.set_pos(place_beside_bed(player, pos, pos));
  });
  on_leave.add([](Player player) {
    // Under a low ceiling nobody could stand on the bed when they come back.
    if (lies(player))
      player.set_pos(place_beside_bed(player, Vec(night->beds[player.name()]), night->stood_at[player.name()]));
    night->beds.erase(player.name());
    night->sleepers.erase(player.name());
    let_move(player);
    if (check_in_beds()) schedule_update();
    after(0, [] { update_formspecs(false); });  // of who is left
  });
  on_die.add(die);
  on_step.add(wake_those_away);
  on_form.add(submit);
}

}  // namespace brenmoor::beds
