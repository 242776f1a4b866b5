// corvels_solarpanel.cpp: daylight sensors send a signal in sunlight, inverted ones without it.
#include "corvels/devices.h"
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::corvel {
namespace {

// One row for each form of the sensor. A form knows the two that it can turn into, so the
// functions below need no cases by name.
struct Sensor {
  Name node;
  // An inverted form is meant to send in the dark, a plain one in the light; sends tells whether
  // this form is sending now.
  bool inverted, sends;
  Name next;    // when the light has changed
  Name turned;  // by hand
  const char* what;
};
constexpr Name off_node = "corvels_solarpanel:solar_panel_off", on_node = "corvels_solarpanel:solar_panel_on",
               inverted_off = "corvels_solarpanel:solar_panel_inverted_off",
               inverted_on = "corvels_solarpanel:solar_panel_inverted_on";
// The callbacks keep references to these rows, so the table has to live as long as the game.
// Turning by hand changes both flags: a plain sensor that is off in the dark becomes an inverted
// one that is on, which already suits the dark.
constexpr Sensor sensors[] = {
    {off_node, false, false, on_node, inverted_on, "Daylight turns on solar panels"},
    {on_node, false, true, off_node, inverted_off, "Darkness turns off solar panels"},
    {inverted_off, true, false, inverted_on, on_node, "Darkness turns on inverted solar panels"},
    {inverted_on, true, true, inverted_off, off_node, "Daylight turns off inverted solar panels"},
};

// Only natural light counts, so a lamp next to the sensor doesn't trigger it. 12 is sunlit, 11
// isn't.
bool is_sunlit(Pos pos) { return kyr_util::get_natural_light(pos) >= 12; }

// Either way the signal changes.
void change_signal(Pos pos, const Sensor& sensor) {
  // The row is that of the form before the change, so one that was sending now stops. Call this
  // after the node has been replaced.
  if (sensor.sends) receptor_off(pos, rules::pplate);
  else receptor_on(pos, rules::pplate);
}

void look(Pos pos, const Node& node, const Sensor& sensor) {
  // Done if the form already suits the light. In the dark inverted_off gives false != true, which
  // is true, while it doesn't send, so it goes on to inverted_on; in the light both sides are
  // false and it stays.
  if ((is_sunlit(pos) != sensor.inverted) == sensor.sends) return;
  set_node(pos, {sensor.next, node.byte});
  change_signal(pos, sensor);
}

void invert(Pos pos, Object clicker, const Sensor& sensor) {
  // A true answer means that the clicker may not change this place, and then neither node nor
  // signal does.
  if (kyr_util::check_position_protection(pos, clicker)) return;
  // The light isn't read here. If it has changed since the last look, the next periodic one puts
  // the new form right.
  swap_node(pos, {sensor.turned});
  change_signal(pos, sensor);
}

// Registers one form with its click and its periodic look. Both hold the row by reference, so it
// has to come from the lasting table, not from a copy.
void register_sensor(const Sensor& sensor) {
  const Text top = sensor.inverted ? "vossel_solar_panel_inverted.png" : "vossel_solar_panel.png";
  ItemDef def{
      .groups = {{"handy", 1}, {"axey", 1}, {"material_wood", 1}, {"switch", 1}},
      .wield_image = top,
      .sounds = kyr_sounds::node_sound_glass_defaults(),
      .draw = Draw::boxes,
      .tiles = {top, top, "vossel_solar_panel_side.png"},
      .light_passes = true,
      .ground_content = false,
      .node_box = {sixteenths(-8, -8, -8, 8, -2, 8)},
      .drop = off_node,
      .on_rightclick = [&sensor](Pos pos, const Node&, Object clicker) { invert(pos, clicker, sensor); },
      .fields = {_kyr_hardness(0.2), _kyr_blast_resistance(0.2),
          corvels({.receptor = Receptor{sensor.sends ? on : off, rules::pplate}})},
  };
  // The plain form that is off is the one players get: every form drops it, and it alone has the
  // full help.
  if (sensor.node == off_node) {
    def.description = S("Daylight Sensor");
    def.fields.add(_tt_help(cat(S("Provides redstone power when in sunlight"), "\n", S("Can be inverted"))));
    def.fields.add(_doc_items_longdesc(cat(
        S("Daylight sensors are redstone components that give redstone power in sunlight and none otherwise."), " ",
        S("They can be inverted."), "\n",
        S("Inverted sensors give power when they are not in sunlight and none otherwise."))));
    def.fields.add(_doc_items_usagehelp(S("Use the daylight sensor to toggle its state.")));
  } else {
    // The other forms arise only in the world, so they are kept out of the creative inventory and
    // their help leads to the plain one.
    def.groups.set("not_in_creative_inventory", 1);
    if (sensor.node == on_node) def.groups.set("flammable", -1);
    if (sensor.node == inverted_off) def.description = S("Inverted Daylight Sensor");
    if (sensor.node == inverted_on) def.short_description = S("Inverted Daylight Sensor (on)");
    def.fields.add(_doc_items_create_entry(false));
    doc::add_entry_alias("nodes", off_node, "nodes", sensor.node);
  }
  engine::register_node(sensor.node, def);
  // Each form has its own entry, which runs once a second, so a change of light may take about
  // that long to show.
  register_periodic({
      .label = sensor.what,
      .nodes = {sensor.node},
      .interval = 1,
      .action = [&sensor](Pos pos, const Node& node) { look(pos, node, sensor); },
  });
}

void load() {
  for (const Sensor& sensor : sensors) register_sensor(sensor);
  constexpr Name glass = "kyr_core:glass", quartz = "kyr_nether:quartz", slab = "group:wood_slab";
  // From top to bottom: three glass, three quartz, three wooden slabs of whatever wood.
  register_shaped(off_node, {{glass, glass, glass}, {quartz, quartz, quartz}, {slab, slab, slab}});
  register_fuel(off_node, 15);
}

const Module module{"corvels_solarpanel", {.needs = {"corvels", "kyr_sounds", "doc"}}, load};

}  // namespace
}  // namespace tarnwick::corvel
