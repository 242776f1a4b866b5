// kyr_mobs.cpp: kinds of mobs are registered, and players click on mobs.
#include "doc/doc.h"
#include "engine/client/seen.h"
#include "engine/defs/harm.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_mobs/companions.h"
#include "kyr_mobs/parts.h"
#include "kyr_potions/kyr_potions.h"

namespace tarnwick::kyr_mobs {
namespace {

// Least height of the top of a collision box: complete raises a y1 of 0.5 to 0.79.
constexpr double lowest_top = 0.79;
constexpr std::size_t longest_name = 30;  // bytes

struct State {
  std::map<Name, MobDef> mobs;
  // Points into the nodes of mobs, which a std::map never moves, so the pointers outlast later
  // registrations.
  std::vector<MobDef*> in_order;
  std::set<Name> spawning_mobs;
  std::set<std::string> invis;
  Name fallback = resolve("mapgen_dirt");
  double difficulty = settings().number("mob_difficulty", 1.0);
  bool pet_control = settings().flag("kyr_extended_pet_control", true);
  Rules rules{};
};
PerGame<State> state;

// Applies the difficulty to values that differ from the usual one. At difficulty 2 an hp_min of 20
// becomes 40, while one of 5 stays 5; at 0.01 the 20 would give 0.2 and is lifted to the least, 1.
void scale(double& value, double usual, double least) {
  if (value != usual) value = std::max(least, value * state->difficulty);
}

// Fills in what a definition leaves open. It must run once on raw values: a definition taken from
// find_mob and registered again would have its degrees turned into radians and its health scaled a
// second time.
void complete(MobDef& def) {
  if (!def.can_despawn) def.can_despawn = def.spawn_class != "passive";
  def.collisionbox.y1 = std::max(def.collisionbox.y1, lowest_top);
  // After the top was raised, so that the copied box has the same height.
  if (!def.selectionbox) def.selectionbox = def.collisionbox;
  if (!def.head_bone_position) def.head_bone_position = Vec{0, def.bone_eye_height, def.horizontal_head_height};
  for (double* degrees : {&def.rotate, &def.head_yaw_offset}) *degrees *= M_PI / 180;
  if (!def.armor.size()) def.armor = {{"fleshy", 100}};
  if (!def.fly_in.size()) def.fly_in = {"air", "__airlike"};
  if (def.dogshoot_count2_max == 0) def.dogshoot_count2_max = def.dogshoot_count_max;
  scale(def.hp_min, 5, 1);
  scale(def.hp_max, 10, 1);
  scale(def.damage, 0, 0);
}

// Names it, or hands the click on to what this kind does.
std::string condition(Object object) {
  // Builds a text such as "tame, belongs to anna, sits, shorn". Without an owner it is one remark
  // at most, where shorn goes before young and a young monster gets none.
  const Mob* mob = mob_of(object);
  if (!mob) return "";
  if (!mob->tamed || mob->owner.empty())
    return mob->gotten ? "shorn" : mob->child && mob->type != "monster" ? "still young" : "";
  const bool is_mount = mob->accel > 0;  // a horse that waits remains on its legs
  const char* waits = is_mount ? ", stays here" : ", sits";
  const char* state = mob->order == "sit" && !mob->driver ? waits : mob->child ? ", still young" : "";
  // True as soon as anybody but the owner is in the game, so who plays alone isn't told that their
  // own pet is theirs.
  const bool is_anothers = std::ranges::any_of(players(), [&](Player player) { return player.name() != mob->owner; });
  return cat("tame", is_anothers ? cat(", belongs to ", mob->owner) : "", state, mob->gotten ? ", shorn" : "");
}

// Names the owner of a tame mob that comes along or can be ridden (accel above 0), and gives an
// empty text for all others.
std::string keeper_of(Object object) {
  const Mob* mob = mob_of(object);
  return mob && mob->tamed && (object[comes_along] || mob->accel > 0) ? mob->owner : "";
}

std::vector<Name> armor_on(Object object) {
  const Mob* mob = mob_of(object);
  if (!mob || !mob->wears_armor) return {};
  const ArmorList& worn = mob->armor_list;
  std::vector<Name> pieces{worn.helmet.name, worn.chestplate.name, worn.leggings.name, worn.boots.name};
  // Empty slots are dropped, so the list runs from head to feet without gaps and may be empty.
  std::erase_if(pieces, [](Name piece) { return piece.empty(); });
  return pieces;
}

// A click by the owner makes a pet sit or rise at once, but for a mount that waits until
// on_rightclick has shown whether they got on or off. A name tag with a name on it ends the click,
// so on_rightclick isn't called then.
void click(Object self, Object clicker) {
  Mob* mob = mob_of(self);
  if (!mob) return;
  const bool is_told = clicker.is_player() && state->pet_control && is_pet_of(self, clicker), is_mount = mob->accel > 0;
  // Remembered from before on_rightclick, to see below whether the rider has changed.
  const Object rider = mob->driver;
  if (clicker.is_player()) {
    if (is_told && !is_mount) mob->toggle_sit(clicker);
    ItemStack tag = clicker.wielded();
    const std::string name = tag.name == "kyr_mobs:nametag" ? std::as_const(tag).meta().text("name") : "";
    if (!mob->ignores_nametag && !name.empty()) {
      const std::string before = mob->nametag;
      give_name(*mob, name);
      // Compared after give_name, which may have cut the name: giving a mob the name it already
      // has uses up no tag.
      if (mob->nametag != before && !is_creative(clicker.name())) {
        tag.take();
        clicker.set_wielded(tag);
      }
      return;
    }
  }
  if (mob->on_rightclick) mob->on_rightclick(*mob, clicker);
  // on_rightclick may have removed the mob, so the old pointer must not be used any more.
  mob = mob_of(self);
  if (is_told && is_mount && mob && mob->driver == rider) mob->toggle_sit(clicker);  // and they got neither on nor off
}

// A kind with its own on_blast decides for itself what a blast does. Others take the damage as a
// punch of the group "fleshy" dealt by themselves, which goes through on_punch like any other.
Blasted blow_up(Object self, double damage) {
  Mob* mob = mob_of(self);
  if (mob && mob->on_blast) mob->on_blast(*mob, damage);
  else self.punch(self, 1.0, ToolCaps{.interval = 1.0, .damage = {{"fleshy", damage}}}, {0, 0, 0});
  return {};
}

// Turns a definition into what the engine needs to run it as an entity. It relies on complete
// having run, since it reads selectionbox without a check. The callbacks look the Mob up anew at
// each call and skip an object that has none.
EntityDef entity_of(const MobDef& def) {
  EntityDef entity{
      .properties =
          {
              .hp_max = std::max(1, static_cast<int>(def.hp_max)),
              .breath_max = static_cast<int>(def.breath_max),
              .physical = true,
              .collision_box = def.collisionbox,
              .selection_box = *def.selectionbox,
              .visual = def.visual,
              .visual_size = def.visual_size,
              .mesh = def.mesh,
              .textures = def.textures.size() ? def.textures[0] : List<Text>{},
              .use_alpha = def.use_texture_alpha,
              .footsteps = def.makes_footstep_sound,
              .step_height = def.stepheight,
              .face_movement_max_turn = 300,
              .glow = def.glow,
          },
      .on_activate = add_mob,
      .on_step =
          [](Object self, double seconds, const Moved& moved) {
            if (Mob* mob = mob_of(self)) mob->on_step(seconds, moved);
          },
      .on_punch =
          [](Object self, Object puncher, std::optional<double> since_last, const ToolCaps& caps, Vec direction) {
            if (Mob* mob = mob_of(self)) mob->on_punch(puncher, since_last, caps, direction);
            return true;
          },
      .on_rightclick = click,
      .get_staticdata =
          [](Object self) {
            Mob* mob = mob_of(self);
            return mob ? mob->get_staticdata() : std::string();
          },
      .on_deactivate =
          [](Object self, bool removed) {
            // Falling asleep and being removed both end here and both call leave. Only sleep is
            // noted and told to the parent, which learns of it after the mob has left.
            if (const Mob* mob = mob_of(self); mob && !removed) note_sleep(*mob);
            if (Mob* mob = mob_of(self)) mob->leave();
            const auto* on_sleep = removed ? nullptr : self.parent()[on_rider_sleeps];
            if (on_sleep) (*on_sleep)(self.parent(), self);
          },
      .on_detach_child =
          [](Object self, Object child) {
            if (Mob* mob = mob_of(self)) mob->on_detach_child(child);
          },
      .fields = {is_mob(true), kyr_mobs::blast(blow_up)},
  };
  if (!def.description.empty()) entity.fields.add(description(def.description));
  if (def.floats_on_lava) entity.fields.add(engine::floats_on("lava"));
  // Marks are added where they hold and left out otherwise, so for the readers of these fields a
  // missing one has to mean false. Both "shoot" and "dogshoot" count as shooting.
  const std::pair<Field<bool>, bool> marks[] = {{kyr_burning::fire_resistant, def.fire_resistant},
      {kyr_burning::fire_damage_resistant, def.fire_damage_resistant}, {kyr_potions::is_boss, def.is_boss},
      {kyr_potions::harmed_by_heal, def.harmed_by_heal}, {engine::is_bystander, def.type == "npc"},
      {engine::is_monster, def.type == "monster"},
      {engine::shoots, def.attack_type == "shoot" || def.attack_type == "dogshoot"}};
  for (const auto& [field, is_set] : marks)
    if (is_set) entity.fields.add(field(true));
  // Damage is handed to the deal_damage of the mob itself, for kinds that define one; the others
  // don't carry this field.
  if (def.deal_damage)
    entity.fields.add(kyr_util::takes_damage([](Object self, double damage, const kyr_damage::Reason& reason) {
      if (Mob* mob = mob_of(self)) mob->deal_damage(*mob, damage, reason);
    }));
  for (const FieldValue& field : def.fields) entity.fields.add(field);
  return entity;
}

void load() {
  // These hooks let the engine ask about mobs without knowing the type Mob. Those replaced are
  // answered here alone, with an empty or false answer for objects that aren't mobs; is_numb is
  // wrapped, as other objects keep their previous answer.
  engine::condition_of.replace(condition);
  engine::keeper_of.replace(keeper_of);
  engine::armor_on.replace(armor_on);
  engine::is_numb.wrap([](auto previous, Object object) {
    const Mob* mob = mob_of(object);
    return mob ? was_just_struck(*mob) : previous(object);
  });
  engine::hunts.replace([](Object object, Player player) {
    const Mob* mob = mob_of(object);
    const Object mount = player.parent();
    // A mob that attacks the mount hunts its rider as well.
    return mob && mob->state == "attack" && (mob->attack == player || (mount && mob->attack == mount));
  });
  engine::food_of.replace([](Object object) {
    const Mob* mob = mob_of(object);
    return mob ? std::vector<Name>(mob->follow.begin(), mob->follow.end()) : std::vector<Name>();
  });
  engine::is_sated.replace([](Object object, const ItemStack& food) {
    const Mob* mob = mob_of(object);
    // For shears, sated means already shorn. For food it means a grown mob that is in love or
    // still has hornytimer running; a child is never sated.
    if (group(food.name, "shears")) return mob && mob->gotten;
    return mob && !mob->child && (mob->horny || mob->hornytimer > 0) && is_among(food.name, mob->follow);
  });
  load_effects();
  load_life();
  load_death();
  load_equipment();
  load_mounts();
  load_pathfinding();
  load_spawning();
  load_placing();
}

const Module module{
    "kyr_mobs", {.needs = {"kyr_util", "kyr_worlds", "kyr_core", "doc", "doc_identifier", "doc_items"}}, load};

}  // namespace

// False for an untamed mob even if an owner is set, and for objects without a Mob.
bool is_pet_of(Object mob, Object who) {
  const Mob* pet = mob_of(mob);
  return pet && pet->tamed && pet->owner == who.name();
}

// Nobody if the pet sits, is untame, doesn't come along, or its owner can't be found among the
// players.
Player leader_of(const Mob& pet) {
  return pet.object[comes_along] && pet.tamed && pet.order != "sit" ? find_player(pet.owner) : Player();
}

// Who comes along with somebody would be left behind there.
bool can_be_caught(Object creature) {
  // Neither a creature that is attached to something nor one that carries something can be caught.
  if (!creature[is_mob] || creature.parent() || !creature.children().empty()) return false;
  const Mob* mob = mob_of(creature);
  return !mob || !leader_of(*mob);
}

// Completes the definition, registers the entity, then files the kind for lookup, spawning and the
// help. Registering a name again replaces the definition in place: its position in in_order stays,
// and pointers to it show the new values.
void register_mob(Name name, MobDef def) {
  complete(def);
  register_entity(name, entity_of(def));
  // The entity is registered with the leading colon, but all lookups here go without it:
  // ":try:cow" is found as "try:cow".
  if (name.starts_with(":")) name = Name(name.text() + 1);
  def.name = name;
  const auto [mob, is_new] = state->mobs.insert_or_assign(name, def);
  if (is_new) state->in_order.push_back(&mob->second);
  state->spawning_mobs.insert(name);
  doc::sub::identifier::register_object(name, "basics", "mobs");
  // An unused kind works like the others but gets no entry in the help.
  if (def.unused) return;
  const Text title = def.description.empty() ? Text(name) : def.description;
  // The entry keeps a pointer to the stored definition, not to the local def, which ends with this
  // call.
  doc::add_entry("mobs", name, {.name = title, .data = static_cast<const MobDef*>(&mob->second)});
}

// Cuts the name to 30 bytes, so letters outside ASCII use up more than one of them. The tag is
// redrawn last, once both texts are set.
void give_name(Mob& mob, std::string_view name) {
  mob.nametag = cut_text(name, longest_name);
  mob.nametag2.clear();
  mob.update_tag();
}

// Null for an unknown name; names are given without a leading colon. Changes made through the
// pointer don't reach the properties that entity_of has already copied.
MobDef* find_mob(Name name) {
  const auto found = state->mobs.find(name);
  return found == state->mobs.end() ? nullptr : &found->second;
}
const std::vector<MobDef*>& registered_mobs() { return state->in_order; }
const std::set<Name>& spawning_mobs() { return state->spawning_mobs; }
std::set<std::string>& invis() { return state->invis; }
const Rules& rules() { return state->rules; }

// If "mapgen_dirt" resolved to nothing but itself, no alias stands behind it, and plain dirt takes
// its place.
Name fallback_node() { return state->fallback == "mapgen_dirt" ? Name("kyr_core:dirt") : state->fallback; }
// Gives a definition even where the land isn't loaded or the node is unknown, so callers such as
// faces_wall can read it without a check. An empty fallback means fallback_node.
const ItemDef& node_ok(Vec pos, Name fallback) {
  const Pos at = node_at(pos);
  if (is_loaded(at))
    if (const ItemDef& def = def_at(at); find_item(def.name)) return def;
  return item_def(fallback.empty() ? fallback_node() : fallback);
}

bool within_limits(Vec pos, double radius) {
  const kyr_vars::Vars& v = kyr_vars::vars();
  return std::min({pos.x, pos.y, pos.z}) >= v.mapgen_edge_min - radius &&
         std::max({pos.x, pos.y, pos.z}) <= v.mapgen_edge_max + radius;
}

}  // namespace tarnwick::kyr_mobs
