// Who owns which photos, and how a new one is shown.
#include "world_storage/world_storage.h"
#include "zadevarur/core/achievements.h"
#include "zadevarur/core/sounds.h"
#include "zadevarur/parts.h"

namespace lumquist::br_core {
namespace {

using achievements::PhotoAchievementDefinition;

constexpr double seconds_shown = 10;

struct ShownPhoto {
  int hud;
  double time;
};
// Definitions are made while loading and found by name. The granted photos are stored by the
// player's name, whereas the queue goes by the player object and is dropped on leaving.
struct PhotoAlbum {
  std::map<std::string, PhotoAchievementDefinition> def;
  world_storage::Table granted{"br_core:achievements"};  // by player: names of photos
  std::map<Object, std::vector<ShownPhoto>> queue;       // the oldest lies on top
};
PerGame<PhotoAlbum> photo_album;

// Level 3 gives "level 3 visit". Registering, giving and visiting all build the key here, and it
// is also what the records store, so with other words players would no longer own their old
// photos.
std::string visit_of(int level) { return cat("level ", level, " visit"); }

// Those of levels that are no secret belong to everybody.
void give_common_photos(Player player) {
  // The record has to exist first, since achieve refuses players without one.
  if (!achievements::get_all(player)) photo_album->granted->set(player.name(), Value::table());
  for (const int level : level_for_index())
    if (!find_level(level)->secret) achievements::achieve(player, visit_of(level), 0, true);
}

// Only the first one counts down, so photos are seen one after the other.
void step_photos(double seconds) {
  // A photo is removed in the step after its time has run out, and at most one per player and
  // step. Of two photos shown together the second stays for about 20 seconds, as its own 10 begin
  // when the first is gone.
  for (auto& [player, photos] : photo_album->queue) {
    if (photos.empty()) continue;
    ShownPhoto& first = photos.front();
    if (first.time > 0) {
      first.time -= seconds;
      continue;
    }
    // The id is needed before the erase, which ends the life of first.
    remove_hud(player, first.hud);
    photos.erase(photos.begin());
  }
}

}  // namespace

void achievements::register_achievement(PhotoAchievementDefinition definition) {
  // Asks whether an order was given, not whether it is 0, so level 0 keeps its place at the front.
  if (!definition.order) definition.order = 200;
  if (definition.title.empty()) definition.title = definition.name;
  // A second definition with the same name replaces the first. The name is still whole when it
  // serves as the key, because the move happens only with the assignment.
  photo_album->def[definition.name] = std::move(definition);
}
const PhotoAchievementDefinition* achievements::find(const std::string& name) {
  const auto found = photo_album->def.find(name);
  return found == photo_album->def.end() ? nullptr : &found->second;
}

void achievements::register_default(int level) {
  register_on_visit_level(level, visit_callback);
  register_achievement({
      .name = visit_of(level),
      .title = cat("level ", level),
      .order = level,
      .photo = get_achievement_image(cat("br_achievement_visit_", level, ".png")),
      .show_image = true,
      .on_achieve = [] { return false; },
  });
}
void achievements::visit_callback(Player player, int level) { achieve(player, visit_of(level), 3); }

std::string achievements::get_achievement_image(std::string_view photo) {
  return cat("[combine:128x160:0,0=br_achieve_bg.png:0,0=", photo);
}

bool achievements::achieve(Player player, const std::string& name, double delay, bool silent) {
  const Value* const owned = get_all(player);
  const PhotoAchievementDefinition* const def = find(name);
  // The handler is asked last, so it runs only for a photo that exists and that the player lacks.
  // True from it means no.
  if (!owned || (*owned)[name] || !def || !def->on_achieve || def->on_achieve(player, name)) return false;
  // The record can only be read here, so a copy gets the new name and then replaces it.
  Value photos = *owned;
  photo_album->granted->set(player.name(), photos.set(name, true));
  photo_album->granted.keep();
  // Comes after the storing: a silent photo is owned like any other and merely isn't shown.
  if (!def->show_image || silent) return true;
  if (delay > 0)
    after(delay, [=] {
      if (player) show(player, name);
    });
  else show(player, name);
  return true;
}

bool achievements::has(Player player, const std::string& name) {
  const Value* const owned = get_all(player);
  return owned && (*owned)[name];
}
// Tells a player without a record, who gets nothing, from one whose record merely lacks a photo.
const Value* achievements::get_all(Player player) {
  const Value& owned = (*photo_album->granted)[player.name()];
  return owned ? &owned : nullptr;
}

std::size_t achievements::count() { return photo_album->def.size(); }

std::vector<achievements::Owned> achievements::get_sorted(Player player) {
  std::vector<Owned> sorted;
  const Value* const owned = get_all(player);
  if (!owned) return sorted;
  // Stored names without a definition are skipped, so the album can show fewer photos than the
  // record holds. The order is there in each definition, as registering fills it in.
  for (const auto& [name, _] : owned->entries())
    if (const PhotoAchievementDefinition* const def = find(name.text())) sorted.push_back({def->name, *def->order});
  // Photos of equal order, such as those with the default of 200, stay in the sequence in which
  // the record lists them.
  std::ranges::stable_sort(sorted, {}, &Owned::order);
  return sorted;
}

void achievements::show(Player player, const std::string& name) {
  const PhotoAchievementDefinition* const def = find(name);
  if (!def) return log_warning("ERROR, NO DEF FOR ", name);
  const std::string words = cat("photo: ", def->title);
  constexpr Name click = "br_photo_click_cc0_OrrinTalvey";
  caption_sound(click, words);  // also who walks on reads which photo it was
  play_sound({click, br_sounds::master}, {.to = player.name()}, true);
  // All photos appear in the same corner, and the height decides which is seen: the first gets
  // 200, one that comes while it is shown 199. So the size must be read before the new photo is
  // added.
  auto& photos = photo_album->queue[player];
  const int hud = add_hud(player,
      {
          .x = 0,
          .y = 1,
          .name = words,
          .content = def->photo,
          .align_x = 1,
          .align_y = -1,
          .offset_x = 8,
          .offset_y = -8,
          .z_index = 200 - static_cast<int>(photos.size()),
      });
  photos.push_back({hud, seconds_shown});
}

void load_achievements() {
  on_join.add(give_common_photos);
  // Otherwise step_photos would go on counting for a player who is gone.
  on_leave.add([](Player player) { photo_album->queue.erase(player); });
  on_step.add(step_photos);
}

}  // namespace lumquist::br_core
