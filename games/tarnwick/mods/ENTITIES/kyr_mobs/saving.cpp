// saving.cpp: what changed about a mob since it came, as a table. A kind that is defined anew changes all its mobs, but
// for what had changed about them.
#include <variant>
#include "kyr_mobs/parts.h"

namespace tarnwick::kyr_mobs {
namespace {

// Each stored() turns one type of member into a Value, and the read() of the same type takes it
// back, so the two must agree on the layout. Those for built-in and library types have to stand
// above the templates for lists and optionals, which find them only if they are declared by then.
Value stored(double is) { return is; }
Value stored(bool is) { return is; }
Value stored(int is) { return is; }
Value stored(Name is) { return is; }
Value stored(Text is) { return is.str(); }
Value stored(const std::string& is) { return is; }
Value stored(Vec is) { return is; }
// Six numbers in the order in which read() goes through its sides.
Value stored(const Box& b) { return Value::list({b.x0, b.y0, b.z0, b.x1, b.y1, b.z1}); }
Value stored(const Sound& s) {
  return Value::list({s.name, static_cast<double>(s.gain), static_cast<double>(s.pitch)});
}
struct SoundField {
  const char* name;
  Sound MobSounds::*sound;
};
// Writing and reading both go through this table. A sound that isn't listed here is neither saved
// nor restored.
constexpr SoundField sound_fields[] = {
    {"random", &MobSounds::random},
    {"damage", &MobSounds::damage},
    {"death", &MobSounds::death},
    {"eat", &MobSounds::eat},
    {"jump", &MobSounds::jump},
    {"flop", &MobSounds::flop},
    {"fuse", &MobSounds::fuse},
    {"attack", &MobSounds::attack},
    {"shoot_attack", &MobSounds::shoot_attack},
    {"explode", &MobSounds::explode},
};
Value stored(const MobSounds& sounds) {
  Value all = Value::table({{"distance", sounds.distance}, {"base_pitch", sounds.base_pitch}});
  // Sounds without a name are left out. When the table is read back, a missing one is still
  // assigned, so it replaces the definition's sound instead of leaving it in place.
  for (const auto& [name, sound] : sound_fields)
    if (!(sounds.*sound).name.empty()) all.set(name, stored(sounds.*sound));
  return all;
}
// The positions are the layout: read() picks the parts out by index, 1 to 7, so a new part belongs
// at the end.
Value stored(const MobDrop& d) {
  return Value::list(
      {d.name, d.chance, d.min, d.max, static_cast<int>(d.looting), d.looting_factor, d.looting_ignore_chance});
}
Value stored(const Groups& groups) {
  Value all = Value::table();
  for (const Group& group : groups) all.set(group.name, group.rating);
  return all;
}
Value stored(const Immunity& is) { return Value::list({is.item, is.damage}); }
Value stored(const DealtEffect& is) { return Value::list({is.name, is.level, is.dur}); }
// Unset counts as true here, so a mob with an explicit true doesn't differ from a definition that
// says nothing, and nothing is saved for it. This overload is preferred to the template below,
// which would store false for unset.
Value stored(std::optional<bool> is) { return is.value_or(true); }
// False stands for an empty optional. That way a mob that has lost a value its definition gives
// can be told from one that never changed.
template <class T> Value stored(const std::optional<T>& is) { return is ? stored(*is) : Value(false); }
template <class T> Value stored(const List<T>& is) {
  Value list = Value::table();
  for (const T& item : is) list.add(stored(item));
  return list;
}

// The present value goes in as the fallback, so something that isn't a number leaves the member as
// it was.
void read(double& to, const Value& from) { to = from.number(to); }
// Numbers are taken for flags as well: 0 is false, anything else true.
void read(bool& to, const Value& from) { to = from.flag(from.number() != 0); }
void read(int& to, const Value& from) { to = from.whole(to); }
void read(Name& to, const Value& from) { to = Name(from.text()); }
void read(Text& to, const Value& from) { to = Text(from.text()); }
void read(std::string& to, const Value& from) { to = from.text(); }
void read(Vec& to, const Value& from) { to = from.pos().value_or(to); }
void read(Box& to, const Value& from) {
  double Box::*const sides[] = {&Box::x0, &Box::y0, &Box::z0, &Box::x1, &Box::y1, &Box::z1};
  // Lists count from 1, the array of sides from 0.
  for (int i = 0; i < 6; ++i) read(to.*sides[i], from[i + 1]);
}
void read(Sound& to, const Value& from) { to = {Name(from[1].text()), from[2].number(1), from[3].number(1)}; }
void read(MobSounds& to, const Value& from) {
  read(to.distance, from["distance"]);
  read(to.base_pitch, from["base_pitch"]);
  for (const SoundField& field : sound_fields) read(to.*field.sound, from[field.name]);
}
void read(MobDrop& to, const Value& from) {
  // Clamped before the cast, so that a saved 7 becomes 2 and not a value the enum doesn't have.
  const auto looting = static_cast<Looting>(std::clamp(from[5].whole(), 0, 2));
  to = {Name(from[1].text()), from[2].number(1), from[3].whole(1), from[4].whole(1), looting, from[6].number()};
  to.looting_ignore_chance = from[7].flag();
}
void read(Groups& to, const Value& from) {
  // A plain number is short for armour against fleshy damage: 80 becomes {{"fleshy", 80}}. This is
  // also the form in which change_field() accepts groups.
  if (from.kind() == Value::Kind::number) to = {{"fleshy", from.whole()}};
  if (!from.is_table()) return;
  // The old groups are dropped first, so the table replaces them and doesn't add to them.
  to = {};
  for (const auto& [name, rating] : from.entries()) to.add({Name(name.text()), rating.whole()});
}
void read(Immunity& to, const Value& from) { to = {Name(from[1].text()), from[2].number()}; }
void read(DealtEffect& to, const Value& from) { to = {Name(from[1].text()), from[2].whole(1), from[3].number()}; }
void read(std::optional<bool>& to, const Value& from) { to = from.flag(true); }
template <class T> void read(std::optional<T>& to, const Value& from) {
  // Any flag empties the optional, as stored() writes false for an empty one. Everything else is
  // read into a newly made value, so parts that are missing fall back to that type's defaults and
  // not to what the mob had before.
  if (from.kind() == Value::Kind::flag) to.reset();
  else read(to.emplace(), from);
}
template <class T> void read(List<T>& to, const Value& from) {
  // The items are built apart and assigned at the end, so nothing of the old list remains.
  std::vector<T> items(from.size());
  for (std::size_t i = 0; i < items.size(); ++i) read(items[i], from[i + 1]);
  if (!from.is_table()) read(items.emplace_back(), from);  // a single one
  to = items;
}

// One pointer to member for each type a saved field can have. The visitors below are compiled for
// all of them, so a new type needs an entry here as well as its own stored() and read(), and has
// to make sense to suits().
template <class... T> using MemberOf = std::variant<T Mob::*...>;
using Member = MemberOf<double, bool, int, Name, Text, std::string, Vec, Box, std::optional<Vec>, List<Name>,
    List<Text>, List<MobDrop>, MobSounds, Groups, List<Immunity>, DealtEffect, std::optional<bool>>;
struct SavedField {
  Name name;
  Member member;
};
// The member's own name becomes the key in the saved table. Renaming a member therefore changes
// the key, and what was saved under the old one would land among the object's own fields.
#define FIELD(name) \
  { #name, &Mob::name }
// A member that is missing here is lost when the mob is saved, and field() and set_field() can't
// see it. Being listed costs little, since only what differs from the definition is written.
constexpr SavedField fields[] = {
    // What its definition says
    FIELD(type),
    FIELD(spawn_class),
    FIELD(can_despawn),
    FIELD(stepheight),
    FIELD(noyaw),
    FIELD(nametag),
    FIELD(head_eye_height),
    FIELD(curiosity),
    FIELD(sounds),
    FIELD(hp_min),
    FIELD(hp_max),
    FIELD(damage),
    FIELD(xp_min),
    FIELD(xp_max),
    FIELD(breath_max),
    FIELD(glow),
    FIELD(armor),
    FIELD(immune_to),
    FIELD(dealt_effect),
    FIELD(breathes_in_water),
    FIELD(light_damage),
    FIELD(sunlight_damage),
    FIELD(water_damage),
    FIELD(lava_damage),
    FIELD(fire_damage),
    FIELD(rain_damage),
    FIELD(suffocation),
    FIELD(fall_damage),
    FIELD(fall_speed),
    FIELD(instant_death),
    FIELD(fire_resistant),
    FIELD(fire_damage_resistant),
    FIELD(ignited_by_sunlight),
    FIELD(harmed_by_heal),
    FIELD(knock_back),
    FIELD(drops),
    FIELD(walk_velocity),
    FIELD(run_velocity),
    FIELD(follow_velocity),
    FIELD(jump),
    FIELD(jump_height),
    FIELD(fly),
    FIELD(fly_in),
    FIELD(floats),
    FIELD(floats_on_lava),
    FIELD(fear_height),
    FIELD(walk_chance),
    FIELD(pushable),
    FIELD(pathfinding),
    FIELD(view_range),
    FIELD(follow),
    FIELD(nofollow),
    FIELD(replace_rate),
    FIELD(replace_delay),
    FIELD(runaway),
    FIELD(runaway_from),
    FIELD(attack_type),
    FIELD(attack_frequency),
    FIELD(reach),
    FIELD(arrow),
    FIELD(shoot_interval),
    FIELD(shoot_offset),
    FIELD(double_melee_attack),
    FIELD(dogshoot_switch),
    FIELD(dogshoot_count_max),
    FIELD(dogshoot_count2_max),
    FIELD(avoid_distance),
    FIELD(strafes),
    FIELD(shooter_avoid_enemy),
    FIELD(explosion_strength),
    FIELD(explosion_radius),
    FIELD(explosion_damage_radius),
    FIELD(explosiontimer_reset_radius),
    FIELD(explosion_timer),
    FIELD(allow_fuse_reset),
    FIELD(stop_to_explode),
    FIELD(passive),
    FIELD(docile_by_day),
    FIELD(attacks_monsters),
    FIELD(attack_animals),
    FIELD(attack_npcs),
    FIELD(group_attack),
    FIELD(group_attack_for),
    FIELD(specific_attack),
    FIELD(owner_loyal),
    FIELD(extra_hostile),
    FIELD(owner),
    FIELD(order),
    FIELD(child),
    FIELD(lifetimer),
    FIELD(pick_up),
    FIELD(ignores_nametag),
    FIELD(can_open_doors),
    // What it has gone through
    FIELD(texture_selected),
    FIELD(base_texture),
    FIELD(base_mesh),
    FIELD(base_size),
    FIELD(base_colbox),
    FIELD(base_selbox),
    FIELD(gotten),
    FIELD(on_spawn_run),
    FIELD(despawn_immediately),
    FIELD(persistent),
    FIELD(jockey),
    FIELD(riden_by_jock),
    FIELD(nametag2),
    FIELD(htimer),
    FIELD(shaking),
    FIELD(is_Brillowmarch),
    FIELD(cram),
    FIELD(env_damage_timer),
    FIELD(suffocation_timer),
    FIELD(breath),
    FIELD(move_in_group),
    FIELD(look_at_players),
    FIELD(runaway_timer),
    FIELD(_home),
    FIELD(_bed),
    FIELD(_pf_last_failed),
    FIELD(_aggro),
    FIELD(pause_timer),
    FIELD(dogshoot_count),
    FIELD(strafe_direction),
    {"protected", &Mob::protected_},
    FIELD(invul_timestamp),
    FIELD(tamed),
    FIELD(horny),
    FIELD(hornytimer),
    FIELD(food),
    FIELD(_luck),
    FIELD(driver_attach_at),
    FIELD(driver_eye_offset),
    FIELD(driver_scale),
    FIELD(player_rotation),
    FIELD(accel),
    FIELD(max_speed_forward),
    FIELD(max_speed_reverse),
    FIELD(lava_counter),
    FIELD(terrain_type),
};
// What people may change as well, but no mob remembers.
constexpr SavedField passing[] = {FIELD(state)};
#undef FIELD

struct Piece {
  const char* name;
  ItemStack ArmorList::*item;
};
// Armour has its own key and its own loop, because its pieces are item stacks, which Member
// doesn't cover.
constexpr const char* armor_list = "armor_list";
constexpr Piece armor_pieces[] = {{"helmet", &ArmorList::helmet}, {"chestplate", &ArmorList::chestplate},
    {"boots", &ArmorList::boots}, {"leggings", &ArmorList::leggings}};

// Null means that the name is no member of Mob listed here, and callers then turn to the fields of
// the object itself. Those in passing are found too, though saved_fields() doesn't go through
// them: state can be read and changed by name, but isn't saved.
const SavedField* find(Name name) {
  for (const SavedField& field : fields)
    if (field.name == name) return &field;
  for (const SavedField& field : passing)
    if (field.name == name) return &field;
  return nullptr;
}

// Whether what was typed is of the right kind. Names of a list may be given as a single one.
template <class T> bool suits(const T&, const Value& typed) {
  // The first parameter is there for its type alone.
  const Value::Kind kind = typed.kind();
  // Flags come first, as bool counts as an arithmetic type and would otherwise accept numbers.
  // Lists that can take a Name accept one text, which read() makes into a list of one. What is
  // left passes only if it is stored as text itself, so positions, boxes and sounds are refused.
  if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::optional<bool>>) return kind == Value::Kind::flag;
  else if constexpr (std::is_arithmetic_v<T> || std::is_same_v<T, Groups>) return kind == Value::Kind::number;
  else if constexpr (requires(T list) { list.add(Name()); }) return kind == Value::Kind::text;
  else return kind == Value::Kind::text && stored(T()).kind() == kind;
}

// Of the fields that creatures' modules have added. Other kinds of values aren't kept.
Value stored(const FieldValue& field) {
  // Without anything in other, the field is a number.
  if (!field.other) return field.number;
  if (const auto* text = std::any_cast<std::string>(field.other)) return *text;
  if (const auto* pos = std::any_cast<Vec>(field.other)) return *pos;
  if (const auto* value = std::any_cast<Value>(field.other)) return *value;
  return {};
}
void read(Record& to, Name name, const Value& from) {
  // Flags are kept as numbers here: true goes in as 1, and field() later gives back that number.
  if (from.kind() == Value::Kind::flag || from.kind() == Value::Kind::number) to.set(name, from.number(from.flag()));
  else if (from.kind() == Value::Kind::text) to.set(name, std::any(from.text()));
  else if (from.size() == 0 && from.pos()) to.set(name, std::any(*from.pos()));
  else if (from) to.set(name, std::any(from));
}

}  // namespace

// Compares the mob with a new one of the same kind and keeps the differences. If a definition says
// hp_max = 20 and the mob has 20, nothing is written, and the mob follows when the definition goes
// to 30; one that was given 25 keeps its 25.
Value saved_fields(const Mob& mob) {
  std::vector<Value::Entry> entries;
  // The kind has to be registered still: the result of find_mob() is used without a check.
  const Mob fresh({}, *find_mob(mob.name));
  for (const SavedField& field : fields)
    std::visit(
        [&](auto member) {
          // Equal members are done with here, without building two Values. Types that have no ==
          // skip this and are compared in their stored form below.
          if constexpr (requires { mob.*member == fresh.*member; })
            if (mob.*member == fresh.*member) return;
          // The stored forms can be equal where the members aren't, as with an optional flag that
          // is unset in one and true in the other.
          if (Value now = stored(mob.*member); now != stored(fresh.*member))
            entries.emplace_back(field.name, std::move(now));
        },
        field.member);
  // Worn armour isn't compared with anything: all the pieces are written, empty ones included.
  if (mob.wears_armor) {
    Value worn = Value::table();
    for (const Piece& piece : armor_pieces) worn.set(piece.name, (mob.armor_list.*piece.item).to_text());
    entries.emplace_back(armor_list, std::move(worn));
  }
  mob.object.fields().each([&](const FieldValue& field) {
    // Names that belong to a member are passed over, so that no key appears twice. Kinds of values
    // that stored() can't keep come out empty and are left out as well.
    if (Value value = find(field.name) ? Value() : stored(field)) entries.emplace_back(field.name, std::move(value));
  });
  return Value::table(std::move(entries));
}

// Meant for a mob that already has its definition's values: members not named in the table stay
// untouched.
void restore_fields(Mob& mob, const Value& saved) {
  // The armour is kept from set_field(), which would find no such member and store it as a field
  // of the object.
  for (const auto& [key, value] : saved.entries())
    if (key.text() != armor_list) mob.set_field(Name(key.text()), value);
  // Every piece is assigned, whether or not any armour was saved.
  for (const Piece& piece : armor_pieces)
    mob.armor_list.*piece.item = ItemStack::read(saved[armor_list][piece.name].text());
}

// Members of Mob go before fields of the object with the same name. An empty optional gives false,
// an unknown name an empty Value.
Value Mob::field(Name name) const {
  if (const SavedField* field = find(name))
    return std::visit([this](auto member) { return stored(this->*member); }, field->member);
  const FieldValue* own = object.find_field(name);
  return own ? stored(*own) : Value();
}
// Doesn't check the kind of the value: restoring relies on the tolerant read() functions. For
// input that may be of the wrong kind there is change_field().
void Mob::set_field(Name name, const Value& value) {
  if (const SavedField* field = find(name)) std::visit([&](auto member) { read(this->*member, value); }, field->member);
  else read(object.fields(), name, value);
}
// Gives false and changes nothing if the name is unknown or the kind doesn't fit. For hp_max, the
// number 25 is accepted and the text "25" is refused.
bool Mob::change_field(Name name, const Value& value) {
  bool is_right = false;
  if (const SavedField* field = find(name)) {
    is_right = std::visit([&](auto member) { return suits(this->*member, value); }, field->member);
  } else if (const FieldValue* own = object.fields().find(name)) {  // of its definition nothing may change
    const bool is_number = value.kind() == Value::Kind::number, is_text = value.kind() == Value::Kind::text;
    // A field keeps its kind: text stays text and a number stays a number. Those that hold a
    // position or a table can't be changed this way.
    is_right = own->other ? is_text && stored(*own).kind() == Value::Kind::text : is_number;
  }
  if (is_right) set_field(name, value);
  return is_right;
}

}  // namespace tarnwick::kyr_mobs
