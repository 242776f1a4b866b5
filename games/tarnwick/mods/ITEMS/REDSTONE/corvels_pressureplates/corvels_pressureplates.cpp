// corvels_pressureplates.cpp: pressure plates of stone and of nine woods.
// They look for themselves whether something is there.
#include "corvels/devices.h"
#include "corvels/queue.h"
#include "corvels_pressureplates/corvels_pressureplates.h"
#include "doc/doc.h"
#include "engine/defs/harm.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::corvel {
namespace {

// Seconds between two looks, both for the plate's own timer and for the one in the queue.
constexpr double interval = 0.25;
constexpr double reach = 7.0 / 16;  // from the middle to its edge
constexpr Micros hold = 1'000'000;  // so long it stays down after the last one has left
constexpr const char* deact_time = "deact_time";

using Pushers = PressurePlate::Pushers;

// No list at all lets everything push. Otherwise one matching flag is enough.
bool may_push(Object object, const Pushers* by) {
  return !by || by->any || (by->mob && object[is_mob]) || (by->player && object.is_player());
}

bool touches(Object object, Pos plate) {
  const bool has_body = object.properties().physical || object.is_player() || object.is("__builtin:item");
  // Whoever is attached to something else does not count, only what carries them.
  if (!has_body || object.parent()) return false;
  const Vec at = object.pos() - Vec(plate);
  const Box box = object.collision_box();
  // The bottom of the box must be no higher than the released plate's top, and the box must
  // overlap the plate sideways. With a half width of 0.3, a middle 0.7 away still touches (0.4 <
  // 0.4375), one 0.8 away does not.
  return at.y + box.y0 <= -reach && at.x + box.x0 < reach && at.x + box.x1 > -reach && at.z + box.z0 < reach &&
         at.z + box.z1 > -reach;
}

// Both forms share their base name, so "_on" or "_off" behind it gives the other node. Setting it
// also runs on_construct, which starts the timer of the new form.
void turn(Pos pos, const Node& plate, Name state) {
  set_node(pos, {cat(*item_def(plate).fields[pressureplate_basename], "_", state)});
}

// The node changes first and the circuits hear of it afterwards, so they find a plate that is
// already on. The release keeps the same order.
void press(Pos pos, const Node& plate) {
  turn(pos, plate, on);
  receptor_on(pos, rules::pplate);
}

// Nobody is on it any more.
void count_down(Pos pos, const Node& plate) {
  Metadata& remembered = meta(pos);
  if (queue::rests()) return remembered.remove(deact_time);  // its second begins with the circuits
  Micros until = remembered.whole(deact_time);
  // Zero stands for no deadline yet. The first look that finds the plate empty sets it one second
  // ahead, and the first look at or after that moment releases the plate: empty at 10.0, up again
  // from 11.0.
  if (!until) remembered.set(deact_time, until = step_time() + hold);
  if (until > step_time()) return;
  turn(pos, plate, off);
  receptor_off(pos, rules::pplate);
}

// Players may be far away by the next look, and the plate's land asleep; all others sleep on it.
void look_also_asleep(Pos pos) {
  // Only a pressed plate needs this, and only if no pulse is running for it already, so frequent
  // looks do not queue one after another.
  if (is_power_on(pos) && !queue::pulse_lasts(pos)) queue::run_out_timer(pos, interval);
}

// One look at the plate, from its node timer: gathers who is on it, then presses it, keeps it down
// or counts down. True lets the timer run on.
bool look(Pos pos) {
  const Node plate = get_node(pos);
  const Fields& own = item_def(plate).fields;
  // Some other node may stand here by now; false then ends the timer.
  if (!own.has(pressureplate_basename.name)) return false;
  const bool is_pressed = is_receptor_on(plate.name);
  const Pushers* by = own[pressureplate_activated_by];
  std::vector<Object> pushers = objects_near(pos, 1);
  // The search by radius is only a rough choice around the middle; the exact test by kind and box
  // follows here.
  std::erase_if(pushers, [&](Object object) { return !may_push(object, by) || !touches(object, pos); });
  if (!pushers.empty()) {
    // Somebody is back before the deadline, so it is dropped, and the next one to leave starts a
    // full second again.
    if (is_pressed) meta(pos).remove(deact_time);
    else press(pos, plate);
  } else if (is_pressed) {
    count_down(pos, plate);
  }
  // This also holds for an empty list, so a plate that is counting down is looked at again even
  // when its land sleeps. One mob or item among the pushers is enough to skip it.
  if (std::ranges::all_of(pushers, &Object::is_player)) look_also_asleep(pos);
  return true;
}

// A click presses the plate like a step. If nobody stands on it, the following looks count it
// down, so it stays down for a little over a second.
void click(Pos pos, const Node& plate) {
  if (is_receptor_on(plate.name)) meta(pos).remove(deact_time);
  else press(pos, plate);
  look_also_asleep(pos);
}

std::string tooltip(const Maybe<Pushers>& by) {
  const std::string what = cat(S("Provides redstone power when pushed"));
  // Without a list of pushers anything will do. If the list names neither players nor mobs, only
  // the general sentence remains.
  if (!by) return cat(what, "\n", S("Pushable by players, mobs and objects"));
  if (by->player && by->mob) return cat(what, "\n", S("Pushable by players and mobs"));
  if (by->mob) return cat(what, "\n", S("Pushable by mobs"));
  if (by->player) return cat(what, "\n", S("Pushable by players"));
  return what;
}

// Used only for plates that bring no long text of their own, and chosen by their material group.
Text usual_longdesc(const Groups& groups) {
  return groups["material_wood"]
             ? S("A wooden pressure plate is a redstone component that powers the blocks around it as long as anything "
                 "that can move rests on it, be it a dropped item, a player or a mob.")
             : S("A pressure plate powers the blocks around it as long as someone or something rests on it.");
}

struct Stone {
  const char *id, *description;
  Name block;
  Text texture;
  const char* longdesc;
};
constexpr Stone stones[] = {
    {"stone", "Stone Pressure Plate", "kyr_core:stone", "default_stone.png",
        "A stone pressure plate powers the blocks around it as long as a player or mob stands on it. Nothing else "
        "triggers it."},
    {"polished_blackstone", "Polished Blackstone Pressure Plate", "kyr_blackstone:blackstone_polished",
        "kyr_blackstone_polished.png",
        "A polished blackstone pressure plate powers the blocks around it as long as a player or mob stands on it. "
        "Nothing else triggers it."},
};

void load() {
  // Fills in what the plates here have in common: one texture for both forms and for the hand, and
  // a recipe of two blocks side by side.
  const auto add = [](const char* id, Name block, Text texture, PressurePlate plate) {
    plate.textures_off = plate.textures_on = {texture};
    plate.image_w = texture;
    plate.recipe = {{block, block}};
    register_pressure_plate(cat("corvels_pressureplates:pressure_plate_", id), plate);
  };
  for (const Wood& wood : woods) {
    add(wood.id, wood.planks, wood.texture,
        {
            .description = S(wood.pressure_plate),
            .sounds = kyr_sounds::node_sound_wood_defaults(),
            .plusgroups = {{"axey", 1}, {"material_wood", 1}},
        });
    // Only the released form is fuel, as that is the one that is crafted.
    register_fuel(cat("corvels_pressureplates:pressure_plate_", wood.id, "_off"), 15);
  }
  for (const Stone& stone : stones)
    add(stone.id, stone.block, stone.texture,
        {
            .description = S(stone.description),
            .sounds = kyr_sounds::node_sound_stone_defaults(),
            .plusgroups = {{"pickaxey", 1}, {"material_stone", 1}},
            .activated_by = Pushers{.player = true, .mob = true},
            .longdesc = S(stone.longdesc),
        });
}

const Module module{"corvels_pressureplates", {.needs = {"corvels", "kyr_sounds", "doc"}}, load};

}  // namespace

// Registers the released and the pressed node from one common definition. Both run the same look()
// and click(), which tell the forms apart by the node's state, not by separate handlers.
void register_pressure_plate(Name basename, const PressurePlate& plate) {
  const Name released = cat(basename, "_off"), pressed = cat(basename, "_on");
  Groups groups = plate.plusgroups;
  // Set on top of the caller's groups for both forms; the pressed form later raises
  // "pressure_plate" to 2.
  for (const Name group : {Name("attached_node"), Name("dig_by_piston"), Name("pressure_plate")}) groups.set(group, 1);
  ItemDef common{
      .groups = groups,
      .inventory_image = plate.image_i,
      .wield_image = plate.image_w,
      .sounds = plate.sounds,
      .draw = Draw::boxes,
      .light_passes = true,
      .walkable = false,
      .ground_content = false,
      .on_construct = [](Pos pos) { start_timer(pos, interval); },
      .on_rightclick = click,
      .on_timer = look,
      .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), pressureplate_basename(basename)},
  };
  // Stays absent if the caller gave no list, which look() takes to mean that anything may push.
  if (plate.activated_by) common.fields.add(pressureplate_activated_by(*plate.activated_by));
  constexpr double shoulder = 0.3;
  const bool minds_players = !plate.activated_by || plate.activated_by->any || plate.activated_by->player;
  // A player touches the plate while the middle is less than 0.4375 + 0.3 = 0.7375 away on either
  // axis. Plates that react to mobs alone do not get this field.
  if (minds_players) common.fields.add(goes_off_within(reach + shoulder));
  register_node(
      basename, common,
      [&](ItemDef& def) {
        def.description = plate.description;
        def.tiles = plate.textures_off;
        def.node_box = {sixteenths(-7, -8, -7, 7, -7, 7)};
        def.fields.add(corvels({.receptor = Receptor{off, rules::pplate}}));
        def.fields.add(_tt_help(tooltip(plate.activated_by)));
        def.fields.add(_doc_items_longdesc(plate.longdesc.empty() ? usual_longdesc(plate.plusgroups) : plate.longdesc));
      },
      [&](ItemDef& def) {
        def.groups.set("pressure_plate", 2);
        def.groups.set("not_in_creative_inventory", 1);
        def.tiles = plate.textures_on;
        // Half as high as the released plate, 0.5 sixteenths instead of 1, so it looks pushed in.
        def.node_box = {sixteenths(-7, -8, -7, 7, -7.5, 7)};
        def.fields.add(corvels({.receptor = Receptor{on, rules::pplate}}));
      });
  register_shaped(released, plate.recipe);
  doc::add_entry_alias("nodes", released, "nodes", pressed);
}

}  // namespace tarnwick::corvel
