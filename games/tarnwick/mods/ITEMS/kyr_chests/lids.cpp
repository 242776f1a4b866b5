// lids.cpp: the entity that is seen of a chest. It is never saved, and goes as soon as its node is another one.
#include "kyr_chests/parts.h"
#include "screwdriver/screwdriver.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_chests {
namespace {

constexpr Name entity = "kyr_chests:chest";
// Last value of the list that create_entity hands over. An entity whose data lacks it is removed
// before the rest is used.
constexpr const char* marker = "###kyr_chests:chest###";

// What one entity knows. `node_name` is compared with the node at `node_pos` in each step.
// `players` is a set, so somebody who opens twice still counts once and a single close is enough.
struct Lid {
  Pos node_pos;
  Name node_name, sound_prefix;
  bool is_shulker = false, is_open = false;
  std::set<std::string> players{};
};
constexpr Field<Lid> lid{"lid"};

// `open_chests` is kept even when `animated` is off, because trapped chests use it to learn
// whether somebody still looks inside.
struct State {
  std::map<std::string, OpenChest> open_chests{};
  bool animated = settings().flag("animated_chests", true);
};
PerGame<State> state;

bool is_double(const Node& node) { return group(node, "double_chest") > 0; }
// The entity of a double chest stands midway between the halves: for x = 4 and x = 5 that is 4.5.
// The neighbor is asked for with `true`, as other_half does for halves of rating 1, so a double
// chest must be given by that half. Without a neighbor the place is the node's own.
Vec place_of(Pos pos, const Node& node) {
  if (!is_double(node)) return Vec(pos);
  const auto other = kyr_util::get_double_container_neighbor_pos(pos, node.byte, true);
  return other ? (Vec(pos) + Vec(*other)) / 2 : Vec(pos);
}

// Reads the values by their place in the list, 1 to 9, so a change to the order in create_entity
// has to be made here too.
void activate(Object self, const std::string& data) {
  const Value given = deserialize(data);
  if (given[9].text() != marker) {
    log_warning("[kyr_chests] The chest entity at ", self.pos(),
        " was activated without proper initialization data and is removed.");
    return self.remove();
  }
  Lid& own = self.get(lid);
  // The node's position is handed over because the entity of a double chest stands between two
  // nodes and can't tell from its own.
  own.node_pos = node_at(given[1].pos().value_or(self.pos()));
  own.node_name = given[2].text();
  own.sound_prefix = given[6].text();
  own.is_shulker = given[8].text() == "shulker";
  self.change_properties([&](Properties& p) {
    p.textures = {Text(given[3][1].text())};
    p.mesh = cat(given[7].text(), given[5].flag() ? "_double.b3d" : ".b3d");
  });
  self.set_yaw(yaw_of(given[4].pos().value_or(Vec{0, 0, 1})));
}

// Which frames of their mesh move the lids, and how many a second.
struct Frames {
  double opening, closing, length, speed;
};
// A chest opens with frames 0 to 7 and closes with 13 to 20, at 25 a second in 0.28 seconds. A
// shulker box opens with 45 to 95 and closes with 95 to 145, a second each.
constexpr Frames chest_frames{0, 13, 7, 25}, shulker_frames{45, 95, 50, 50};

void move_lid(Object self, bool opens) {
  Lid& own = self.get(lid);
  own.is_open = opens;
  const Frames& frames = own.is_shulker ? shulker_frames : chest_frames;
  const double first = opens ? frames.opening : frames.closing;
  self.set_animation({.first = first, .last = first + frames.length, .speed = frames.speed, .loop = false});
  play_sound({cat(own.sound_prefix, opens ? "_open" : "_close"), opens ? 0.5 : 0.3},
      {.pos = Vec(own.node_pos), .distance = 16}, true);
}
// Only the first player lifts the lid; later ones just join the set.
void open(Object self, const std::string& player) {
  Lid& own = self.get(lid);
  own.players.insert(player);
  if (!own.is_open) move_lid(self, true);
}
// The lid falls when the last name is gone. An entity made only just now isn't open, so closing it
// moves nothing and makes no sound.
void close(Object self, const std::string& player) {
  Lid& own = self.get(lid);
  own.players.erase(player);
  if (own.is_open && own.players.empty()) move_lid(self, false);
}

}  // namespace

Object create_entity(Pos pos, const Node& node) {
  const ItemDef& def = item_def(node);
  const Text* texture = def.fields[_chest_entity_textures];
  // Nodes without a texture field have no entity. Those that have one must have the sound, mesh
  // and animation fields too, as these are read below without a test.
  if (!texture) return {};
  const Vec place = place_of(pos, node);
  const Object made = add_entity(place, entity,
      serialize(Value::list({pos, node.name, Value::list({texture->str()}), facing_direction(node.byte),
          is_double(node), *def.fields[_chest_entity_sound], *def.fields[_chest_entity_mesh],
          *def.fields[_chest_entity_animation_type], marker})));
  if (!made) log_warning("[kyr_chests] Failed to create entity at ", pos_text(place));
  return made;
}

Object find_or_create_entity(Pos pos, const Node& node) {
  // The distance is 0, so only an entity at exactly the spot of place_of is found. One that stands
  // elsewhere isn't seen, and a second one is made.
  for (const Object object : objects_near(place_of(pos, node), 0))
    if (object.is(entity)) return object;
  return create_entity(pos, node);
}

void select_and_spawn_entity(Pos pos, const Node& node) { find_or_create_entity(pos, node); }

// Has to follow a change of the node before the entity's next step, which would otherwise find the
// wrong name and remove it. Nobody as the entity is fine.
void reinitialize(Object self, Name node) {
  if (self) self.get(lid).node_name = node;
}

const std::map<std::string, OpenChest>& open_chests() { return state->open_chests; }

void player_chest_open(Player player, Pos pos, const Node& node) {
  state->open_chests[player.name()] = {pos, node};
  if (!state->animated) return;
  if (Object seen = find_or_create_entity(pos, node)) open(seen, player.name());
}

void player_chest_close(Player player) {
  const auto found = state->open_chests.find(player.name());
  if (found == state->open_chests.end()) return;
  // Copied, since the entry is erased next. Erasing comes before chest_update_after_close, which
  // searches the same map and would still find this player there. A second close for the same
  // player ends at the test above.
  const auto [pos, node] = found->second;
  state->open_chests.erase(found);
  if (state->animated)
    if (Object seen = find_or_create_entity(pos, node)) close(seen, player.name());
  chest_update_after_close(pos);
}

std::optional<bool> simple_rotate(Pos pos, const Node& node, Object user, int mode, int new_byte) {
  const auto allowed = screwdriver::rotate_simple(pos, node, user, mode, new_byte);
  // Only a plain false stops the entity from turning; no answer counts as consent.
  if (!allowed.value_or(true)) return allowed;
  if (Object seen = find_or_create_entity(pos, {node.name, new_byte})) seen.set_yaw(yaw_of(facing_direction(new_byte)));
  return allowed;
}

std::optional<bool> no_rotate(Pos pos, const Node& node, Object user, int mode, int new_byte) {
  return screwdriver::disallow(pos, node, user, mode, new_byte);
}

void register_lids() {
  register_entity(entity,
      EntityDef{
          .properties = {.pointable = false, .visual = Visual::mesh, .saved = false},
          .on_activate = activate,
          .on_step =
              [](Object self) {
                const Lid& own = self.get(lid);
                // Only names are compared, so a node that is merely turned keeps its entity.
                if (node_name(own.node_pos) != own.node_name) self.remove();
              },
          .on_punch = [](Object) { return true; },
      });
  // As entities aren't saved, they are made anew on every load; those still standing are found and
  // kept.
  register_load_action({
      .name = "kyr_chests:spawn_chest_entities",
      .label = "Spawn Chest entities",
      .nodes = {"group:chest_entity"},
      .every_time = true,
      .action = select_and_spawn_entity,
  });
  on_form.add([](Player player, const std::string& form, const FormFields& fields) {
    // Forms kept in a node's metadata don't come by this name; shulker boxes close theirs in
    // on_fields.
    if (form.starts_with("kyr_chests:") && fields.quit()) player_chest_close(player);
    return false;
  });
  // Without this, a player who leaves with a form open would stay in the map, and a trapped chest
  // would go on sending.
  on_leave.add(player_chest_close);
}

}  // namespace tarnwick::kyr_chests
