// corvels_button.cpp: buttons of stone and of nine woods.
#include "corvels/devices.h"
#include "corvels/queue.h"
#include "corvels_button/corvels_button.h"
#include "corvels_mvps/corvels_mvps.h"
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"
#include "wex_projectile/wex_projectile.h"

namespace tarnwick::corvel {
namespace {

// Each button carries its own name part, sound and time in its definition, so the same handlers
// serve all of them.
constexpr Field<Name> _kyr_button_basename{"_kyr_button_basename"}, push_sound{"_kyr_button_push_sound"};
constexpr Field<double> _kyr_button_timer{"_kyr_button_timer"};

// form("wood", "on") gives "corvels_button:button_wood_on". The part in the middle is what the
// definition keeps, so a handler can name the other state from either one.
std::string form(Name basename, Name state) { return cat("corvels_button:button_", basename, "_", state); }

// An arrow counts when it is within one node of the button's position.
bool is_held(Pos pos) {
  return std::ranges::any_of(objects_near(pos, 1), [](Object object) { return object.is("kyr_bows:arrow_entity"); });
}

// The timer handler of a pressed button. True keeps the timer going, while the pulse still lasts
// or an arrow holds a wooden button; false ends it after the button has come out.
bool release(Pos pos) {
  const Node node = get_node(pos);
  const ItemDef& button = item_def(node);
  if (queue::pulse_lasts(pos) || (button.groups["button_push_by_arrow"] && is_held(pos))) return true;
  // The byte tells on which side the button hangs; without it the released one would turn to
  // another side. The links below are still those of the pressed node, which hung the same way.
  set_node(pos, {form(*button.fields[_kyr_button_basename], off), node.byte});
  play_sound({.name = *button.fields[push_sound], .pitch = 0.9}, {.pos = Vec(pos)}, true);
  receptor_off(pos, rules::wallmounted_get(node));
  return false;
}

// Every released button reports hits, but only those with the group give way, so an arrow leaves
// stone buttons alone.
void hit(Vec where, const ItemDef& button) {
  const Pos pos = node_at(where);
  if (button.groups["button_push_by_arrow"] == 1) push_button(pos, get_node(pos));
}

// The thickness is measured from the wall in sixteenths of a node: 2 for a released button gives
// -8 to -6 at the side, 1 for a pressed one -8 to -7.
Boxes shape(int thickness) {
  Boxes boxes{};
  boxes.kind = Boxes::wall_mounted;
  boxes.side = {sixteenths(-8, -2, -4, -8 + thickness, 2, 4)};
  boxes.bottom = {sixteenths(-4, -8, -2, 4, -8 + thickness, 2)};
  boxes.top = {sixteenths(-4, 8 - thickness, -2, 4, 8, 2)};
  return boxes;
}

// 1.5 becomes 15 tenths and then "1.5"; 1 becomes "1.0". Rounding comes first, so 0.96 gives "1.0"
// as well.
std::string one_decimal(double seconds) {
  const long tenths = std::lround(seconds * 10);
  return cat(tenths / 10, ".", tenths % 10);
}

// The wooden text has its 1.5 seconds written in, matching the time that load gives to wood;
// whoever changes one must change the other. All other buttons have their own time put in.
Text usual_longdesc(const Button& button) {
  if (button.plusgroups["material_wood"])
    return S("A wooden button is a redstone component made of wood that gives redstone power when it is pushed. It "
             "then powers the redstone components next to it for 1.5 seconds. Arrows can push wooden buttons, too.");
  return S("A button is a redstone component that gives redstone power when it is pushed. It then powers the redstone "
           "components next to it for @1 seconds.",
      button.button_timer);
}

struct Stone {
  const char *id, *description;
  Name block;
  Text texture;
  const char* longdesc;
};
constexpr Stone stones[] = {
    {"stone", "Stone Button", "kyr_core:stone", "default_stone.png",
        "A stone button is a redstone component made of stone that gives redstone power when it is pushed. It then "
        "powers the redstone components next to it for 1 second."},
    {"polished_blackstone", "Polished Blackstone Button", "kyr_blackstone:blackstone_polished",
        "kyr_blackstone_polished.png",
        "A polished blackstone button is a redstone component made of polished blackstone that gives redstone power "
        "when it is pushed. It then powers the redstone components next to it for 1 second."},
};

void load() {
  for (const Stone& stone : stones)
    register_button(stone.id,
        {
            .description = S(stone.description),
            .texture = stone.texture,
            .recipeitem = stone.block,
            .sounds = kyr_sounds::node_sound_stone_defaults(),
            .plusgroups = {{"material_stone", 1}, {"handy", 1}, {"pickaxey", 1}},
            .button_timer = 1,
            .longdesc = S(stone.longdesc),
        });
  for (const Wood& wood : woods) {
    register_button(wood.id,
        {
            .description = S(wood.button),
            .texture = wood.texture,
            .recipeitem = wood.planks,
            .sounds = kyr_sounds::node_sound_wood_defaults(),
            .plusgroups = {{"material_wood", 1}, {"handy", 1}, {"axey", 1}},
            .button_timer = 1.5,
            .push_by_arrow = true,
            .button_sound = "corvels_button_push_wood",
        });
    // Only the released form burns; the pressed one drops as released and so doesn't normally
    // reach a furnace.
    register_fuel(cat("corvels_button:button_", wood.id, "_off"), 5);
  }
  // The pressed form has no description of its own, so looking it up leads to the entry of the
  // released one.
  doc::add_entry_alias("nodes", "corvels_button:button_wood_off", "nodes", "corvels_button:button_wood_on");
  doc::add_entry_alias("nodes", "corvels_button:button_stone_off", "nodes", "corvels_button:button_stone_on");
}

// load calls into these three, so they have to be there before it.
const Module module{"corvels_button", {.needs = {"corvels_mvps", "kyr_sounds", "doc"}}, load};

}  // namespace

// Shared by the right click and by arrows. Something without the field is no button and is left
// alone, and a pressed button keeps its running time instead of starting anew.
void push_button(Pos pos, const Node& node) {
  const Fields& button = item_def(node).fields;
  const Name* basename = button[_kyr_button_basename];
  if (!basename || is_receptor_on(node.name)) return;
  // The pressed node has to stand there before the timer starts, since only that form has the
  // handler that releases it.
  set_node(pos, {form(*basename, on), node.byte});
  receptor_on(pos, rules::wallmounted_get(node));
  play_sound({*button[push_sound]}, {.pos = Vec(pos)}, true);
  queue::start_pulse(pos, *button[_kyr_button_timer]);
}

// Registers two nodes from one common definition. The released one can be crafted, placed, clicked
// and shot at; the pressed one only waits for its timer.
void register_button(Name basename, const Button& button) {
  const Name released_name = form(basename, off), pressed_name = form(basename, on);
  Groups groups = button.plusgroups;
  // Set after the caller's groups were copied, so these values win over what the caller gave.
  for (const Name group : {Name("attached_node"), Name("dig_by_water"), Name("destroy_by_lava_flow"),
           Name("dig_by_piston"), Name("dig_immediate_piston")})
    groups.set(group, 1);
  if (button.push_by_arrow) groups.set("button_push_by_arrow", 1);
  // The material in the frame of the mask, whose key colour becomes transparent.
  const std::string mask = "corvels_button_wield_mask.png",
                    image = cat(mask, "^", button.texture, "^", mask, "^[makealpha:255,126,126");
  // What both states share. The drop is the released form, so digging a pressed button never
  // yields a pressed item.
  const ItemDef common{
      .groups = groups,
      .wield_image = image,
      .sounds = button.sounds,
      .placement_prediction = Text(""),
      .draw = Draw::boxes,
      .tiles = {button.texture},
      .byte_kind = ByteKind::wall_mounted,
      .light_passes = true,
      .sunlight_passes = true,
      .walkable = false,
      .ground_content = false,
      .drop = released_name,
      .fields = {_kyr_hardness(0.5), _kyr_blast_resistance(0.5), _kyr_button_basename(basename),
          _kyr_button_timer(button.button_timer),
          push_sound(button.button_sound.empty() ? Name("corvels_button_push") : button.button_sound)},
  };

  ItemDef released = common;
  released.description = button.description;
  // The value tells the states apart: 1 for released, 2 for pressed.
  released.groups.set("button", 1);
  released.inventory_image = image;
  released.node_box = shape(2);
  released.on_place = [](ItemStack& stack, Object placer, const Pointed& at) {
    return place_at_block(stack, placer, at);
  };
  released.on_rightclick = push_button;
  released.fields.add(corvels({.receptor = Receptor{off, rules::wallmounted_get}}));
  released.fields.add(
      wex_projectile::of_node({[](Object, Vec pos, const Node&, const ItemDef& def) { hit(pos, def); }}));
  released.fields.add(_tt_help(cat(S("Provides redstone power when pushed"), "\n",
      S("Push duration: @1s", one_decimal(button.button_timer)),
      button.push_by_arrow ? cat("\n", S("Pushable by arrow")) : "")));
  released.fields.add(_doc_items_longdesc(button.longdesc.empty() ? usual_longdesc(button) : button.longdesc));
  released.fields.add(_doc_items_usagehelp(S("Use the button to push it.")));
  engine::register_node(cat(":", released_name), released);

  ItemDef pressed = common;
  pressed.groups.set("button", 2);
  // Players get the button by its released form only.
  pressed.groups.set("not_in_creative_inventory", 1);
  pressed.node_box = shape(1);
  pressed.on_timer = release;
  pressed.fields.add(corvels({.receptor = Receptor{on, rules::wallmounted_get}}));
  engine::register_node(cat(":", pressed_name), pressed);

  register_shaped(released_name, {{button.recipeitem}});
  // Both states are registered, so that a piston treats the button alike whether or not it is
  // pressed at that moment.
  register_mvps_unsticky(released_name);
  register_mvps_unsticky(pressed_name);
}

}  // namespace tarnwick::corvel
