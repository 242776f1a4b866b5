// corvels_alias.cpp: the names that signal items had in older worlds.
#include "tarnwick.h"

namespace tarnwick::corvels_alias {
namespace {

// Some stand for items that are no longer there.
struct Alias {
  // A world or a command may still say the old name; the new one is what it then means.
  Name old, now;
};
// Nodes with several states need one of them spelled out: buttons and plates become the released
// form, the torch and the inverters the lit one. Several old names may share a target, as
// "corvels:torch" and "corvels:corvel_torch" do, but an old name stands here only once, since it
// can have just one meaning.
constexpr Alias aliases[] = {
    {"corvels:corvel", "corvels:wire_00000000_off"},
    {"corvels:object_detector", "corvels_detector:object_detector_off"},
    {"corvels:wireless_inverter", "corvels_wireless:wireless_inverter_on"},
    {"corvels:wireless_receiver", "corvels_wireless:wireless_receiver_off"},
    {"corvels:wireless_transmitter", "corvels_wireless:wireless_transmitter_off"},
    {"corvels:switch", "corvels_switch:corvel_switch_off"},
    {"corvels:button", "corvels_button:button_off"},
    {"corvels:piston", "corvels_pistons:piston_normal_off"},
    {"corvels:corvel_torch", "corvels_torch:corvel_torch_on"},
    {"corvels:torch", "corvels_torch:corvel_torch_on"},
    {"corvels:pressure_plate_stone", "corvels_pressureplates:pressure_plate_stone_off"},
    {"corvels:pressure_plate_wood", "corvels_pressureplates:pressure_plate_wood_off"},
    {"corvels:pressure_plate_birchwood", "corvels_pressureplates:pressure_plate_birchwood_off"},
    {"corvels:pressure_plate_acaciawood", "corvels_pressureplates:pressure_plate_acaciawood_off"},
    {"corvels:pressure_plate_darkwood", "corvels_pressureplates:pressure_plate_darkwood_off"},
    {"corvels:pressure_plate_sprucewood", "corvels_pressureplates:pressure_plate_sprucewood_off"},
    {"corvels:pressure_plate_junglewood", "corvels_pressureplates:pressure_plate_junglewood_off"},
    {"corvels:corvel_socket", "corvels_halvix:corvel_socket_off"},
    {"corvels:corvel_inverter", "corvels_halvix:corvel_inverter_on"},
    {"corvels:noteblock", "corvels_noteblock:noteblock"},
    {"corvels:delayer", "corvels_delayer:delayer_off_1"},
    {"corvels:solarpanel", "corvels_solarpanel:solar_panel_off"},
    {"corvels:corvel_off", "corvels:wire_00000000_off"},
    {"corvels_pistons:piston_sticky", "corvels_pistons:piston_sticky_on"},
    {"corvels_pistons:piston_normal", "corvels_pistons:piston_normal_on"},
    {"corvels_pistons:piston_up_normal", "corvels_pistons:piston_up_normal_on"},
    {"corvels_pistons:piston_down_normal", "corvels_pistons:piston_down_normal_on"},
    {"corvels_pistons:piston_up_sticky", "corvels_pistons:piston_up_sticky_on"},
    {"corvels_pistons:piston_down_sticky", "corvels_pistons:piston_down_sticky_on"},
    {"corvels_materials:glue", "kyr_mobitems:slimeball"},
};

// Targets are handed over as plain names and not looked up here, so an entry whose item is gone
// does no harm: the old name then leads to an unknown item.
void load() {
  for (const Alias& alias : aliases) register_alias(alias.old, alias.now);
}

// Lists no needs although the targets belong to other modules, because registering an alias takes
// nothing from them. A new entry therefore needs no change here.
const Module module{"corvels_alias", {}, load};

}  // namespace
}  // namespace tarnwick::corvels_alias
