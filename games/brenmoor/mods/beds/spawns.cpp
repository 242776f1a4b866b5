// spawns.cpp: the beds in which players come back to life. The world keeps them in a file, "x y z name" on each line.
#include <cstdio>
#include <sstream>
#include "beds/beds.h"
#include "beds/parts.h"
#include "engine/mapgen/spawn_point.h"
#include "spawn/spawn.h"

namespace brenmoor::beds {
namespace {

struct BedSpawns {
  std::map<std::string, Vec> spawns;
};
PerGame<BedSpawns> bed_spawns;

constexpr const char* chosen_from = "beds:chosen_from";  // where they stood before they lay down

std::string file() { return world_folder() + "/beds_spawns"; }
std::string old_file() { return world_folder() + "/beds_player_spawns"; }  // of earlier versions, a serialised table

bool read_old(const std::string& text) {
  const Value old = deserialize(text);
  if (!old.is_table()) {
    log_error(old_file(), " can't be read and stays as it is.");
    return false;
  }
  bed_spawns->spawns.clear();
  for (const auto& [name, pos] : old.entries())
    if (const auto at = pos.pos()) bed_spawns->spawns[name.text()] = *at;
  save_spawns();
  if (std::rename(old_file().c_str(), (old_file() + ".backup").c_str()) != 0)
    log_error(old_file(), " can't be renamed.");
  return true;
}

}  // namespace

std::map<std::string, Vec>& spawn() { return bed_spawns->spawns; }

void read_spawns() {
  if (world_folder().empty()) return;
  if (const auto old = read_file(old_file()); old && read_old(*old)) return;
  std::istringstream lines(read_file(file()).value_or(""));
  Vec pos;
  for (std::string name; lines >> pos.x >> pos.y >> pos.z && std::getline(lines, name);)
    if (!name.empty()) bed_spawns->spawns[name.substr(1)] = pos;
}

void save_spawns() {
  if (world_folder().empty()) return;
  std::string text;
  for (const auto& [name, pos] : bed_spawns->spawns) {
    char numbers[1024];
    std::snprintf(numbers, sizeof numbers, "%.1f %.1f %.1f ", pos.x, pos.y, pos.z);
    text += cat(numbers, name, "\n");
  }
  if (!write_file(file(), text)) log_error(file(), " can't be written.");
}

void set_spawns() {
  for (const auto& [name, _] : bed_position()) {
    const Player player = find_player(name);
    if (is_protected(node_at(player.pos()), name)) continue;  // a borrowed bed doesn't count
    bed_spawns->spawns[name] = player.pos();
    player.meta().set(chosen_from, pos_text(pos().at(name)));
  }
  save_spawns();
}

void remove_spawns_at(Pos pos) {
  std::erase_if(bed_spawns->spawns, [&](const auto& point) { return round_away(point.second) == pos; });
  save_spawns();
}

void turn_spawns(Pos foot, Pos old_head) {
  for (auto& [_, point] : bed_spawns->spawns)
    if (const Pos half = round_away(point); half == foot || half == old_head) point = middle_of_bed(foot);
  save_spawns();
}

// Under a low ceiling nobody stands on a bed: they come back where they would get up.
static Vec place_at_bed(Player player, Vec bed) {
  const std::optional<Vec> feet = read_pos(player.meta().text(chosen_from));
  return !has_place(bed) && feet && can_stand(*feet) ? *feet : free_place(bed);
}

void load_spawns() {
  read_spawns();
  if (settings().flag("enable_bed_respawn", true))
    spawn::register_on_spawn([](Player player) {
      const auto own = bed_spawns->spawns.find(player.name());
      if (own == bed_spawns->spawns.end()) return false;
      teleport(player, place_at_bed(player, own->second));
      return true;
    });
}

}  // namespace brenmoor::beds
