// placing.cpp: mobs are put into the world where they fit, and go when nobody has been near for long.
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

// Taken off the height in has_room, so that a difference that comes out a hair above a whole
// number, as 1.0000000002 for 1, doesn't ask for one more layer of nodes.
constexpr double rounding = 1e-6;                         // of heights that are differences
constexpr double considers_leaving = 10, stays_for = 20;  // seconds
constexpr double near_player = 32;

// "zombie" stands for "mobs_yrm:zombie".
const MobDef* find_kind(Name id) {
  // Without this, the families below would be looked up as bare prefixes.
  if (id.empty()) return nullptr;
  // The empty family comes first, so a full name is taken as it stands; "cod" is tried as "cod",
  // "mobs_yrm:cod" and "extra_mobs:cod". The first entity found decides, even if it turns out to
  // be no mob.
  for (const char* family : {"", "mobs_yrm:", "extra_mobs:"})
    if (const EntityDef* entity = find_entity_def(Name(cat(family, id)))) return find_mob(entity->name);
  return nullptr;
}

// Grass and flowers are in nobody's way.
bool is_free(Pos pos, const std::vector<Name>& free) {
  const ItemDef& there = def_at(pos);
  // A plant that can be walked on or that hurts still counts as an obstacle, unless its name is in
  // the list.
  return matches(there.name, free) || (there.groups["plant"] && !there.walkable && there.damage_per_second == 0);
}

// Both corners belong to the range.
bool are_free(Pos low, Pos high, const std::vector<Name>& free) {
  for (int x = low.x; x <= high.x; ++x)
    for (int y = low.y; y <= high.y; ++y)
      for (int z = low.z; z <= high.z; ++z)
        if (!is_free({x, y, z}, free)) return false;
  return true;
}

// How much of a layer's height is free, given what stands in it.
double free_height(Pos low, Pos high, const std::vector<Name>& free) {
  // Starts from a whole free layer and is lowered by what stands lowest in it. Boxes run from -0.5
  // to 0.5 around the middle of a node, so adding 0.5 gives the height above the layer's floor: a
  // slab in the upper half (0 to 0.5) leaves 0.5, one in the lower half (-0.5 to 0) leaves 0.
  double height = 1;
  for (int x = low.x; x <= high.x; ++x)
    for (int z = low.z; z <= high.z; ++z) {
      // The layer looked at is that of high; low gives just the x and z where it begins.
      const Pos pos{x, high.y, z};
      if (is_free(pos, free)) continue;
      for (const Box& box : node_boxes(pos)) height = std::min({height, box.y0 + 0.5, box.y1 + 0.5});
    }
  return height;
}

// ":var<passive=true>:" and the like, without their colons.
std::vector<std::string> modifiers_in(const std::string& text) {
  // Colons are taken in pairs, one that opens and one that closes, so "a:x::y:" gives "x" and "y".
  // A last piece without its closing colon is dropped, and a text without colons gives an empty
  // list.
  std::vector<std::string> all;
  std::size_t from = text.find(':');
  while (from != std::string::npos) {
    const std::size_t to = text.find(':', from + 1);
    if (to == std::string::npos) break;
    all.push_back(text.substr(from + 1, to - from - 1));
    from = text.find(':', to + 1);
  }
  return all;
}

// The type of the result follows from the spelling: "NUM10" becomes the number 10, "true" a
// boolean, "air" stays text. If no number can be read after the first three characters, the value
// is empty. A text that contains "NUM" has at least three characters, so substr can't throw.
Value value_of(const std::string& text) {
  if (contains(text, "NUM")) {
    const std::optional<double> number = read_number(std::string_view(text).substr(3));
    return number ? Value(*number) : Value();
  }
  if (text == "true" || text == "false") return text == "true";
  return text;
}

void modify(Mob& mob, const std::string& modifier, const std::string& caller, const std::string& name, Vec pos) {
  const auto complain = [&](const char* missing) {
    log_warning(caller, " couldn't modify ", name, " at ", pos, ", missing modification ", missing);
  };
  if (!modifier.starts_with("var")) return complain("type");
  // Each search starts where the one before ended. A search from npos finds nothing, so a missing
  // "<" makes equals and close npos as well.
  const std::size_t open = modifier.find('<'), equals = modifier.find('=', open), close = modifier.find('>', equals);
  if (open == std::string::npos || equals == std::string::npos || close == std::string::npos)
    return complain("parameters");
  const std::string field = modifier.substr(open + 1, equals - open - 1),
                    text = modifier.substr(equals + 1, close - equals - 1);
  // Read before the change, because the warning below is about what the field held until now. A
  // field that held false is reported as unset too.
  const Value old = mob.field(field);
  if (!mob.change_field(field, value_of(text)))
    return log_warning(caller, " couldn't modify ", name, " at ", pos, ", ", field, " can't be ", text);
  if (!old || old == Value(false)) log_warning(caller, " mob variable ", field, " previously unset");
  // The field may have been the armour, which the object has to be given anew.
  mob.put_on_armor_groups();
}

// Takes the name up to the first colon and leaves the choice of kind and the check for room to
// spawn. Modifiers are applied after the mob is in the world, one by one in their order; one that
// fails is logged and doesn't stop the rest.
CommandAnswer spawn_mob(const std::string& caller, const std::string& parameter) {
  const Player player = find_player(caller);
  const std::string name = parameter.substr(0, parameter.find(':'));
  const Vec pos = player ? player.pos() : Vec{0, 0, 0};
  // A caller who is no player in the game has no place to spawn at and gets the same answer as for
  // an unknown mob.
  Mob* mob = player ? mob_of(spawn(pos, Name(name))) : nullptr;
  if (!mob) return {false, cat("Couldn't spawn ", name)};
  for (const std::string& modifier : modifiers_in(parameter)) modify(*mob, modifier, caller, name, pos);
  log_action(caller, " spawned ", name, " at ", pos);
  const auto tenths = [](double at) { return std::round(at * 10) / 10; };
  return {true, cat(name, " spawned at ", Vec{tenths(pos.x), tenths(pos.y), tenths(pos.z)})};
}

// A caller who isn't found as a player gets 0 for the mobs nearby, while the total still counts.
// The 32 in the message is written out, so it has to change together with near_player.
CommandAnswer show_statistics(const std::string& caller, const std::string&) {
  const Player player = find_player(caller);
  int near = 0, total = 0;
  std::map<std::string, int> by_name;
  for (const Object object : all_entities()) {
    const Mob* mob = mob_of(object);
    if (!mob) continue;
    ++total;
    ++by_name[mob->name.str()];
    if (player && distance(player.pos(), object.pos()) < near_player) ++near;
  }
  tell(caller, cat("mobs: within 32 radius of player/total loaded :", near, "/", total));
  tell(caller, cat("spawning attempts since server start:", spawn_counts().group_members, "/", spawn_counts().tests));
  std::string list;
  for (const auto& [name, count] : by_name) list += cat(name, ": ", count, "; ");
  log_line(Level::none, cat("Total mobs found: ", total));
  log_line(Level::none, list);
  return {};
}

}  // namespace

void load_placing() {
  register_command("spawn_mob",
      {
          .parameters = S("<mob name>[:var<field=value>:]"),
          .description = S(
              "Spawns a mob by its name without “mobs_yrm:”, as in “spawn_mob spider”. Modifiers of the "
              "form :var<field=value>: change fields of the new mob, which are numbers, booleans or "
              "texts, as in “spawn_mob skeleton:var<passive=true>:”. Numbers begin with NUM, as in "
              "“spawn_mob skeleton:var<jump_height=NUM10>:”. Several modifiers follow each other, as in "
              "“spawn_mob skeleton:var<passive=true>::var<jump_height=NUM10>::"
              "var<fly_in=air>::var<fly=true>:”."),
          .privileges = {"debug"},
          .run = spawn_mob,
      });
  register_command("mobstats",
      {
          .description = S("Shows how many mobs there are, and how many tries to spawn some."),
          .privileges = {"debug"},
          .run = show_statistics,
      });
}

// Keeps one decimal even if it is zero, as in "(3.0,8.5,3.0)", unlike the answer of spawn_mob.
std::string to_tenths(Vec pos) {
  char text[100];
  std::snprintf(text, sizeof text, "(%.1f,%.1f,%.1f)", pos.x, pos.y, pos.z);
  return text;
}

// Gives an empty object if the kind is unknown, its can_spawn refuses or it lacks room. The order
// matters: def is used only once it is known to exist, and the nodes are looked at last.
Object spawn(Vec pos, Name mob) {
  const MobDef* def = find_kind(mob);
  if (!def || (def->can_spawn && !def->can_spawn(pos)) || !has_room(*def, pos)) return {};
  Object object = add_entity(pos, def->name);
  if (!def->head_swivel.empty() && def->head_bone_position)
    object.set_bone(def->head_swivel, {.position = {*def->head_bone_position, true}, .rotation = {{0, 0, 0}, true}});
  return object;
}

// Only the topmost nodes may be filled in part: a mob fits under a slab.
bool has_room(const MobDef& def, Vec pos) {
  // A kind may set a spawnbox of its own that replaces its collision box here.
  const EntityDef* entity = find_entity_def(def.name);
  const Box* own = entity ? entity->fields[spawnbox] : nullptr;
  const Box& box = own ? *own : def.collisionbox;
  const double height = box.y1 - box.y0 - rounding;
  std::vector<Name> free(def.fly_in.begin(), def.fly_in.end());
  free.push_back("air");

  // A height of 1.5 needs 2 layers and one of 0.8 needs 1; even a box without height needs the
  // layer it stands in.
  const int layers = std::max(1, static_cast<int>(std::ceil(height)));
  const Pos low = round_away({pos.x + box.x0, node_at(pos).y, pos.z + box.z0});
  const Pos high = round_away({pos.x + box.x1, low.y + layers - 1, pos.z + box.z1});
  const int in_layer = (high.x - low.x + 1) * (high.z - low.z + 1);
  // The quick way out. The list names air and what the mob flies in, so a plant that isn't in it
  // makes the count fall short, and the slower checks below decide.
  if (count_nodes(low, high, free) == in_layer * layers) return true;
  // With a single layer high.below() would lie under low, so there is nothing to check beneath the
  // top.
  if (layers > 1 && !are_free(low, high.below(), free)) return false;
  // For a zombie 1.5 high, a slab in the upper half of the second layer leaves 0.5 + 1 = 1.5,
  // which is enough; one in the lower half leaves 0 + 1, which isn't.
  return free_height(low, high, free) + layers - 1 >= height;
}

// An unset can_despawn counts as true, so a kind has to forbid it outright.
bool stays_for_good(const Mob& mob) {
  return !mob.can_despawn.value_or(true) || !mob.nametag.empty() || mob.tamed || mob.persistent;
}

// A fight or somebody to follow holds a mob just as long as it lasts, unlike the reasons in
// stays_for_good.
bool Mob::despawn_allowed() { return !stays_for_good(*this) && state != "attack" && !following; }

// Returns true if the mob has been made to vanish. The timer runs on while despawning isn't
// allowed, so a mob whose time ran out in a fight can go at the first check after it.
bool Mob::check_despawn(Vec pos, double seconds) {
  lifetimer -= seconds;
  if (!despawn_allowed()) return false;
  if (despawn_immediately || lifetimer <= 0) {
    if (logs_spawning()) log_action("[kyr_mobs] Mob ", name, " despawns at ", to_tenths(pos), " lifetimer ran out");
    vanish(object);
    return true;
  }
  if (lifetimer > considers_leaving) return false;
  // With 10 seconds or less left, 3 draws in 10 make it go at the next check that allows it. The
  // others set the timer to 20, which puts the next draw about 10 seconds off, so a group thins
  // out gradually.
  if (random_int(1, 10) < 4) despawn_immediately = true;
  else lifetimer = stays_for;
  return false;
}

}  // namespace tarnwick::kyr_mobs
