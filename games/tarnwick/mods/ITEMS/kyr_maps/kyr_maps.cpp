/*
 * Makes maps, has their pictures drawn and hands them to players. create_map gives the item at
 * once and leaves the drawing until the land is loaded; until the file is written, the id waits in
 * drawn_later and load_map refuses it. After that, the first load_map offers the file to players,
 * and loaded keeps it from being offered again.
 */
#include "kyr_maps/kyr_maps.h"
#include "engine/base/files.h"
#include "engine/client/chat.h"
#include "engine/mapgen/mapgen.h"
#include "kyr_maps/parts.h"
#include "tt/tt.h"

namespace tarnwick::kyr_maps {
namespace {

struct State {
  NodeColors colors{};
  std::set<std::string> drawn_later{}, loaded{};
};
PerGame<State> state;

std::string texture_of(const std::string& id) { return cat("kyr_maps_map_texture_", id, ".tga"); }
std::string folder() { return world_folder() + "/kyr_maps"; }
// Rounds down to the grid of cubes, also below zero: with a side of 128, -1 gives -128 and 9 gives
// 0.
int corner(double at) { return static_cast<int>(std::floor(at / side)) * side; }

const Module module{
    "kyr_maps", {.needs = {"kyr_compass", "kyr_meshhand", "kyr_skins", "kyr_util", "tt"}}, [] {
      state->colors = read_colors(module_folder("kyr_maps") + "/colors.json");
      if (!world_folder().empty() && !make_folder(folder()))
        log_error("[kyr_maps] The folder ", folder(), " can't be made.");
      register_map_items();
      register_map_view();
    }};

}  // namespace

ItemStack create_map(Vec pos) {
  const Pos low{corner(pos.x), corner(pos.y), corner(pos.z)}, high = low + Pos{side - 1, side - 1, side - 1};
  Metadata& storage = module_storage("kyr_maps");
  const auto next = storage.whole("next_id");
  storage.set("next_id", next + 1);
  const std::string id = cat(next);
  ItemStack map(filled_map);
  map.meta().set(id_key, id);
  map.meta().set(low_key, cat(low));
  map.meta().set(high_key, cat(high));
  tt::reload_itemstack_description(map);
  state->drawn_later.insert(id);
  // Runs after create_map has returned, so id and low are captured by value. Only the call with
  // nothing remaining draws. If writing fails, the id stays in drawn_later and the map is refused
  // for the rest of the game.
  emerge(low, high, [=](Pos, Emerged, int remaining) {
    if (remaining) return;
    if (world_folder().empty() || !write_file(cat(folder(), "/", texture_of(id)), draw_map(low, state->colors)))
      return log_error("[kyr_maps] The picture of map ", id, " can't be written.");
    state->drawn_later.erase(id);
  });
  return map;
}

Loaded load_map(const std::string& id, Closure<void(const std::string&)> done) {
  if (!read_whole(id) || state->drawn_later.contains(id)) return {"", true};
  const std::string texture = texture_of(id);
  if (!state->loaded.contains(id)) {
    // Entered before the offer and taken out if that fails, so a later call tries again.
    state->loaded.insert(id);
    if (!offer_media(cat(folder(), "/", texture))) {
      state->loaded.erase(id);
      return {"", true};
    }
  }
  if (done) done(texture);
  return {texture, false};
}

Loaded load_map_item(const ItemStack& map) {
  return map.has_meta() ? load_map(map.meta().text(id_key)) : Loaded{"", true};
}

}  // namespace tarnwick::kyr_maps
