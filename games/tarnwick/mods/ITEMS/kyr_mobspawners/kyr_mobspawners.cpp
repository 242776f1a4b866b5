/*
 * Registers a spawner block and the doll, a small turning likeness of the mob that stands inside
 * it. setup_spawner writes the settings into the block's metadata, shows the doll and starts the
 * block's timer. Each time the timer runs out, spawn_mobs() reads the settings back, may make
 * mobs, and starts the timer again itself. The metadata decides which mob it is: the doll can be
 * lost and is made again from it when the block is loaded or punched.
 */
#include "kyr_mobspawners/kyr_mobspawners.h"
#include "kyr_experience/kyr_experience.h"
#include "kyr_mobs/kyr_mobs.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_mobspawners {
namespace {

constexpr Name spawner = "kyr_mobspawners:spawner", doll = "kyr_mobspawners:doll";
// The mob a doll shows, kept on the doll so that get_staticdata can save it and on_activate can
// dress the doll again.
constexpr Field<Name> _mob{"_mob"};
constexpr Field<double> timer{"timer"};

struct DollSize {
  Name mob;
  double size;
};
// These are final sizes and not factors: they replace the third of the mob's own size that other
// dolls get.
constexpr DollSize doll_size_overrides[] = {
    {"mobs_yrm:guardian", 0.6},
    {"mobs_yrm:guardian_elder", 0.72},
    {"mobs_yrm:rover", 0.8},
    {"mobs_yrm:iron_golem", 0.9},
    {"mobs_yrm:ghast", 1.05},
    {"mobs_yrm:wither", 1.2},
    {"mobs_yrm:enderdragon", 0.16},
    {"mobs_yrm:witch", 0.95},
};
struct Count {
  Name mob;
  int count;
};
// How many mobs one round makes at most; mobs not listed here get usual_count.
constexpr Count spawn_count_overrides[] = {
    {"mobs_yrm:enderdragon", 1},
    {"mobs_yrm:wither", 1},
    {"mobs_yrm:ghast", 1},
    {"mobs_yrm:guardian_elder", 1},
    {"mobs_yrm:guardian", 2},
    {"mobs_yrm:iron_golem", 2},
};
constexpr int usual_count = 4;

// Dresses a doll as the mob. For an unknown mob it changes nothing, so the doll keeps its former
// look and its former _mob.
void set_doll_properties(Object self, Name mob) {
  const kyr_mobs::MobDef* def = kyr_mobs::find_mob(mob);
  if (!def) return;
  const auto own = std::ranges::find(doll_size_overrides, mob, &DollSize::mob);
  // A mob of visual size 3 by 6 gets a doll of about 1 by 2. The depth is taken from x as well, so
  // z of the mob's size plays no part.
  const Vec size =
      own == std::end(doll_size_overrides)
          ? Vec{def->visual_size.x * 0.33333, def->visual_size.y * 0.33333, def->visual_size.x * 0.33333}
          : Vec{own->size, own->size, own->size};
  self.change_properties([&](Properties& p) {
    p.mesh = def->mesh;
    if (def->textures.size()) p.textures = def->textures[0];
    p.visual_size = size;
  });
  self.set(_mob, mob);
}

// Dolls hang 0.3 below the middle of their block, within the radius of 0.5. The doll of a spawner
// directly above is 0.7 away and isn't mistaken for this one. The result is an empty Object if
// there is none.
Object find_doll(Pos pos) {
  for (const Object object : objects_near(Vec(pos), 0.5))
    if (object.is(doll)) return object;
  return {};
}
// Keeps to one doll per spawner: an existing one is left alone, or dressed anew with renew, and
// only a missing one is added. Adding may fail, hence the second check.
void show_doll(Pos pos, Name mob, bool renew = false) {
  Object shown = find_doll(pos);
  if (shown && !renew) return;
  if (!shown) shown = add_entity(Vec(pos) + Vec{0, -0.3, 0}, doll);
  if (shown) set_doll_properties(shown, mob);
}

// Follows _convert_to for one step only. A mob that isn't defined, or has no such name, keeps its
// own.
Name present_name(Name mob) {
  const EntityDef* def = find_entity_def(mob);
  const Name* now = def ? def->fields[kyr_mobs::_convert_to] : nullptr;
  return now && !now->empty() ? *now : mob;
}

// An empty "Mob" means that the spawner was never set up, and then no doll appears. The present
// name is written back, so that spawn_mobs() looks for a mob under the name it now has.
void respawn_doll(Pos pos) {
  const std::string& mob = meta(pos).text("Mob");
  if (mob.empty()) return;
  const Name now = present_name(mob);
  meta(pos).set("Mob", now.text());
  show_doll(pos, now);
}

// Returns false on every path, because it chooses the next delay itself with start_timer(). A path
// without that call puts the spawner to rest until setup_spawner is called again.
bool spawn_mobs(Pos pos, double) {
  const Metadata& own = meta(pos);
  const int most = static_cast<int>(own.whole("MaxMobsInArea")), reach = static_cast<int>(own.whole("PlayerDistance"));
  if (!most) return false;
  const Name mob = own.text("Mob");
  if (!kyr_mobs::spawning_mobs().contains(mob)) {
    log_error("[kyr_mobspawners] Mob Spawner: Mob doesn't exist: ", mob);
    return false;
  }
  // A distance of 0 skips this check. With nobody near, the spawner looks again after 2 seconds,
  // so it soon notices somebody coming.
  if (reach > 0 &&
      std::ranges::none_of(players(), [&](Player player) { return distance(player.pos(), Vec(pos)) <= reach; })) {
    start_timer(pos, 2);
    return false;
  }
  show_doll(pos, mob);
  // The limit is checked once a round and not for each mob: with 3 around and a limit of 4, a
  // round may still add 4 and end with 7.
  if (std::ranges::count_if(objects_near(Vec(pos), 8), [&](Object object) { return object.is(mob); }) >= most) {
    start_timer(pos, random_int(5, 20));
    return false;
  }

  const Pos middle = pos.above(static_cast<int>(own.whole("YOffset")));
  // Air in a box of 9 by 3 by 9 around the middle, which YOffset moves up or down. Shuffling keeps
  // the mobs from always filling the same corner first.
  std::vector<Pos> places = find_nodes(middle - Pos{4, 1, 4}, middle + Pos{4, 1, 4}, {"air"});
  shuffle(places);
  const auto few = std::ranges::find(spawn_count_overrides, mob, &Count::mob);
  int left = few == std::end(spawn_count_overrides) ? usual_count : few->count;
  for (const Pos place : places) {
    // Unknown light counts as 0. Both light limits are themselves allowed.
    const int light = light_at(place).value_or(0);
    if (light < own.whole("MinLight") || light > own.whole("MaxLight") || !kyr_mobs::spawn(Vec(place), mob)) continue;
    // Counts down only after a successful spawn, so a refused place costs nothing; the round ends
    // early if the places run out.
    if (!--left) break;
  }
  start_timer(pos, random_real(10, 39.95));
  return false;
}

// The pointed block's own right-click comes first, so even players without the privilege can use
// that block with a spawner in hand.
Answer place_spawner(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  if (!has_privilege(placer.name(), "maphack")) {
    tell(placer.name(), S("Placement denied. You need the “maphack” privilege to place mob spawners.").str());
    return stack;
  }
  const Placed placed = place_node(stack, placer, pointed, {});
  // Only a block that was really placed is set up, with the default settings and so with a pig.
  if (placed.pos) setup_spawner(*placed.pos, {});
  return placed.stack;
}

void load() {
  register_node(spawner,
      ItemDef{
          .description = S("Mob Spawner"),
          .groups = {{"pickaxey", 1}, {"material_stone", 1}, {"deco_block", 1}},
          .sounds = kyr_sounds::node_sound_metal_defaults(),
          .on_place = place_spawner,
          .draw = Draw::glasslike,
          .tiles = {"mob_spawner.png"},
          .light_passes = true,
          .ground_content = false,
          .drop = nothing,
          .on_destruct =
              [](Pos pos) {
                // The doll is an entity of its own and wouldn't vanish with the block.
                if (Object shown = find_doll(pos)) shown.remove();
                if (!is_creative("")) kyr_experience::throw_xp(Vec(pos), random_int(15, 43));
              },
          .on_punch = [](Pos pos) { respawn_doll(pos); },
          .on_timer = spawn_mobs,
          .fields = {_kyr_hardness(5), _kyr_blast_resistance(5), _tt_help(S("Makes mobs appear")),
              _doc_items_longdesc(S("A mob spawner regularly causes mobs to appear around it while a player is "
                                    "nearby. Some mob spawners are disabled while in light.")),
              _doc_items_usagehelp(S(
                  "If you have a spawn egg, you can use it to change the mob to spawn. Just place the item on the "
                  "mob spawner. Player-set mob spawners always spawn mobs regardless of the light level."))},
      });
  register_entity(doll,
      EntityDef{
          .properties = {.hp_max = 1, .pointable = false, .visual = Visual::mesh, .automatic_rotate = 2.9 * M_PI},
          .on_activate =
              [](Object self, const std::string& data) {
                // The data is what get_staticdata saved. A newly added doll has none and starts as
                // a pig, until show_doll() dresses it as the right mob.
                set_doll_properties(self, present_name(data.empty() ? Name("mobs_yrm:pig") : Name(data)));
                self.set_velocity({0, 0, 0});
                self.set_acceleration({0, 0, 0});
                self.set_armor({{"immortal", 1}});
              },
          .on_step =
              [](Object self, double seconds) {
                // The timer is never set back: the doll is left alone for its first second, and
                // after that each step looks at the block around it.
                if ((self.get(timer) += seconds) <= 1) return;
                // Where the block isn't known, the doll stays; it goes only when another block is
                // certainly there.
                if (const auto node = find_node(node_at(self.pos())); node && node->name != spawner) self.remove();
              },
          .on_punch = [](Object) { return true; },
          .get_staticdata = [](Object self) { return self[_mob] ? self[_mob]->str() : std::string(); },
      });
  register_load_action({
      .name = "kyr_mobspawners:respawn_entities",
      .label = "Respawn mob spawner dolls",
      .nodes = {spawner},
      .every_time = true,
      .action = [](Pos pos) { respawn_doll(pos); },
  });
}

const Module module{"kyr_mobspawners", {.needs = {"kyr_experience", "kyr_mobs", "kyr_sounds", "kyr_util"}}, load};

}  // namespace

// The keys must be spelled as spawn_mobs() and respawn_doll() read them. An existing doll is
// dressed anew, so this also serves to change the mob of a working spawner.
constinit Replaceable<void(Pos, const Spawner&)> setup_spawner{[](Pos pos, const Spawner& settings) {
  Metadata& own = meta(pos);
  own.set("Mob", settings.mob.text());
  own.set("MinLight", settings.min_light);
  own.set("MaxLight", settings.max_light);
  own.set("MaxMobsInArea", settings.max_mobs_in_area);
  own.set("PlayerDistance", settings.player_distance);
  own.set("YOffset", settings.y_offset);
  show_doll(pos, settings.mob, true);
  start_timer(pos, 2);
}};

}  // namespace tarnwick::kyr_mobspawners
