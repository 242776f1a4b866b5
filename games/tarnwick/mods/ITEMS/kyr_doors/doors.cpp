// doors.cpp: two halves that open, turn and go together.
#include "corvels/corvels.h"
#include "doc/doc.h"
#include "kyr_doors/kyr_doors.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_doors {
namespace {

// As wide and high as the node and 3/16 thick, from -0.5 to -5/16 on the -z side. Open doors use
// the same box, since a door opens by turning its nodes and not by changing their shape.
constexpr Box panel{-0.5, -0.5, -0.5, 0.5, 0.5, -5.0 / 16};

// Endings for image names that make the engine mirror the image left to right, top to bottom, or
// both, which amounts to half a turn.
constexpr const char *as_drawn = "", *mirrored = "^[transformFX", *flipped = "^[transformFY",
                     *turned = "^[transformFX^[transformFY";

// The four states of a door. What is done to its images: of the end, and of the sides towards +x, -x, +z and -z.
struct State {
  // The state, counted from 1, that this one switches to. 1 and 2 change places, as do 3 and 4, so
  // toggling never changes which side the hinge is on.
  int twin;
  bool open, mirrored;
  const char *end, *east, *west, *north, *south;
};
constexpr State states[] = {
    {2, false, false, flipped, as_drawn, mirrored, mirrored, as_drawn},
    {1, true, false, mirrored, as_drawn, as_drawn, as_drawn, mirrored},
    {4, false, true, turned, as_drawn, mirrored, as_drawn, mirrored},
    {3, true, true, as_drawn, mirrored, mirrored, mirrored, as_drawn},
};
constexpr int closed = 1, closed_mirrored = 3;

// Quarter turns by which the panel swings, by whether the door was open and whether it is mirrored.
constexpr int swings[2][2] = {{1, 3}, {3, 1}};

// One half of a door in one of its states, which count from 1.
struct Half {
  Name door;
  bool top;
  int number;
  // The number has to be from 1 to 4, or this reads outside the table.
  const State& state() const { return states[number - 1]; }
  // twin stays in the same node and goes from shut to open or back. other keeps the state and goes
  // to the half above or below. Either one applied twice leads back to the start.
  Half twin() const { return {door, top, state().twin}; }
  Half other() const { return {door, !top, number}; }
  // A closed bottom half is "kyr_doors:wooden_door_b_1". Comparing such a name checks door, half
  // and state in one go.
  Name name() const { return cat(door, top ? "_t_" : "_b_", number); }
  Pos other_pos(Pos pos) const { return top ? pos.below() : pos.above(); }
};

struct Noise {
  Name open, close;
};

// The other half has to be there in the same state.
void toggle(Pos pos, const Half& half, const Noise& noise) {
  // Here half is the state that the node at pos is about to leave, not the one it will get.
  const Pos other_pos = half.other_pos(pos);
  const Node other = get_node(other_pos);
  if (other.name != half.other().name()) return;
  Metadata &own_meta = meta(pos), &other_meta = meta(other_pos);
  const bool was_open = own_meta.whole("is_open") == 1, is_mirrored = other_meta.whole("is_mirrored") == 1;
  // The two turns of a door cancel out. Facing 0 opens to 1 and closes to (1 + 3) % 4 = 0;
  // mirrored, 0 opens to 3 and closes to (3 + 1) % 4 = 0.
  const int facing = (other.byte + swings[was_open][is_mirrored]) % 4;
  // swap_node keeps the metadata, where is_open and is_mirrored are stored. set_node would wipe
  // them.
  swap_node(other_pos, {half.other().twin().name(), facing});
  swap_node(pos, {half.twin().name(), facing});
  // Both halves are told, because toggle can start from either and reads is_open from the one it
  // starts from.
  for (Metadata* side : {&own_meta, &other_meta}) side->set("is_open", was_open ? 0 : 1);
  play_sound({was_open ? noise.close : noise.open}, {.pos = Vec(pos), .gain = 0.5, .distance = 16}, true);
}

// Signals choose the states by what the bottom half remembers.
void signal(Pos bottom, Name door, bool opens, const Noise& noise) {
  // The top half may still have power when the bottom has lost it, and then the door stays open.
  if (!opens && corvel::is_powered(bottom.above())) return;
  // toggle wants the state to leave: the shut one when opening, its open twin when closing. If the
  // door has already moved, the name of the top half does not match and toggle returns, so a
  // repeated signal changes nothing.
  const Half shut{door, false, meta(bottom).whole("is_mirrored") == 1 ? closed_mirrored : closed};
  toggle(bottom, opens ? shut : shut.twin(), noise);
}

corvel::Roles roles(const Half& half, const Noise& noise) {
  // A shut half answers to power coming on, an open half to power going off.
  const bool opens = !half.state().open;
  // half and noise are captured by value, because the action lives on in the node definition after
  // this call has returned.
  const auto action = [half, opens, noise](Pos pos) {
    const Pos bottom = half.top ? pos.below() : pos;
    // The counterpart of the check in signal: a top half that loses power does not close a door
    // whose bottom half still has some.
    if (half.top && !opens && corvel::is_powered(bottom)) return;
    signal(bottom, half.door, opens, noise);
  };
  corvel::Effector effector{};
  if (opens) effector.action_on = action;
  else effector.action_off = action;
  if (half.top) effector.rules = corvel::rules::flat;
  return {.effector = effector};
}

// The bottom half drops the door, however it went. The other half goes with the first, whoever may dig there.
void after_destruct(Pos pos, const Half& half) {
  if (!half.top) add_item(pos, ItemStack(half.door));
  if (node_name(pos) == half.twin().name()) return;
  const Pos other_pos = half.other_pos(pos);
  if (node_name(other_pos) != half.other().name()) return;
  // This sets off the other half's own after_destruct, which finds the first half gone and stops
  // there. When the top is dug, it is this step that makes the bottom drop the door, so one item
  // comes out either way.
  remove_node(other_pos);
  check_falling_soon(other_pos);
}

// Returns false, and turns nothing, for a mode other than ROTATE_FACE or a half without its
// partner. Otherwise both halves get the same byte, which toggle counts on when it takes the
// direction from the other half.
std::optional<bool> rotate(Pos pos, const Node& node, int mode, const Half& half) {
  const Pos other_pos = half.other_pos(pos);
  if (mode != screwdriver::ROTATE_FACE || node_name(other_pos) != half.other().name()) return false;
  const int byte = screwdriver::rotate.facedir(pos, node, mode);
  swap_node(pos, {node.name, byte});
  swap_node(other_pos, {half.other().name(), byte});
  return true;
}

struct Placing {
  Name door;
  Name sound;
  double gain;
};

// set_node does not run the callbacks for placed nodes, so place_door does it through this, once
// for each half.
void run_place_callbacks(Pos pos, Object placer, const Node& old, const ItemStack& stack, const Pointed& pointed) {
  engine::on_place.run("a callback for placed nodes", pos, get_node(pos), placer, old, stack, pointed);
}

Answer place_door(ItemStack& stack, Object placer, const Pointed& pointed, const Placing& door) {
  const Player player(placer);
  if (pointed.kind != Pointed::node || !player) return stack;
  const std::string& name = player.name();
  // A node that answers to clicks goes first, so that using it does not put a door against it.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  if (is_protected(pointed.under, name) && is_protected(pointed.above, name)) return stack;
  const Node under = get_node(pointed.under);
  const ItemDef* under_def = find_item(under.name);
  const Pos bottom = under_def && under_def->buildable_to ? pointed.under : pointed.above, top = bottom.above();
  // Both places are checked before either is filled, so a refusal leaves no half door behind and
  // the stack as it was.
  for (const Pos pos : {bottom, top}) {
    const ItemDef* there = find_item(node_name(pos));
    if ((there && !there->buildable_to) || is_protected(pos, name)) return stack;
  }
  // The neighbour on the left of the one who places, by facing: 0 looks towards +z, so left is -x.
  constexpr Pos left[] = {{-1, 0, 0}, {0, 0, 1}, {1, 0, 0}, {0, 0, -1}};
  int facing = direction_facing(player.look_dir());
  const Node beside = get_node(bottom + left[facing]);
  // The name of either half in any state begins with that of the door. Beside its own kind, a door
  // takes over the neighbour's direction and has its hinge on the other side, so the two make a
  // pair.
  const bool is_mirrored = beside.name.starts_with(door.door.text());
  if (is_mirrored) facing = beside.byte;
  const Half half{door.door, false, is_mirrored ? closed_mirrored : closed};
  set_node(bottom, {half.name(), facing});
  set_node(top, {half.other().name(), facing});
  if (!door.sound.empty()) play_sound({door.sound, door.gain}, {.pos = Vec(bottom)}, true);
  // This has to come after set_node, which clears metadata. A door that is not mirrored gets no
  // is_mirrored, and the readers test for 1.
  for (const Pos pos : {bottom, top}) {
    if (is_mirrored) meta(pos).set("is_mirrored", 1);
    meta(pos).set("is_open", 0);
  }
  if (!is_creative(name)) stack.take();
  run_place_callbacks(bottom, placer, under, stack, pointed);
  run_place_callbacks(top, placer, get_node(pointed.under.above()), stack, pointed);
  return stack;
}

std::string without_ending(Text image) {
  const std::string file = image.str();
  // Without a dot, rfind gives npos and the whole name is kept.
  return file.substr(0, file.rfind('.'));
}

// The faces are listed as top, bottom, +x, -x, +z, -z. Where the two halves meet, the image is
// blank.
List<Tile> tiles_of(const Half& half, const Door& door) {
  const State& state = half.state();
  // The other images are found by name: kyr_doors_door_birch_lower.png leads to
  // kyr_doors_door_birch_lower_side.png.
  const std::string base = without_ending(half.top ? door.tiles_top : door.tiles_bottom), main = base + ".png",
                    side = base + "_side.png";
  std::string edge = base + (half.top ? "_toppart.png" : "_bottompart.png");
  if (!half.top && half.number == closed_mirrored) edge = main;
  const Tile end = edge + state.end, blank = "blank.png";
  return {half.top ? end : blank, half.top ? blank : end, side + state.east, side + state.west, main + state.north,
      main + state.south};
}

struct Help {
  Text longdesc, usagehelp, tt_help;
};
Help usual_help(bool by_hand) {
  if (by_hand)
    return {
        S("This door is a 2-block high barrier which can be opened or closed by hand or by redstone power."),
        S("To open or close this door, rightclick it or send a redstone signal to its bottom half."),
        S("Openable by players and redstone power"),
    };
  return {
      S("This door is a 2-block high barrier which can only be opened by redstone power, not by hand."),
      S("To open or close this door, send a redstone signal to its bottom half."),
      S("Openable by redstone power"),
  };
}

}  // namespace

void register_door(Name name, const Door& door) {
  // Checked first, so that a door refused here has registered nothing.
  if (!door.groups.size() || door.tiles_bottom.empty() || door.tiles_top.empty())
    throw std::logic_error(cat("the door ", name, " needs groups and tiles"));
  const bool by_hand = !door.only_redstone_can_open;
  const Help usual = usual_help(by_hand);
  const Noise noise{door.sound_open.empty() ? Name("doors_door_open") : door.sound_open,
      door.sound_close.empty() ? Name("doors_door_close") : door.sound_close};
  Groups groups = door.groups;
  for (const Name group :
      {Name("not_in_creative_inventory"), Name("dig_by_piston"), Name("door"), Name("corvel_ignore_opaque_dig")})
    groups.set(group, 1);

  ItemDef item{
      .description = door.description,
      .groups = {{"corvel_conductor_craftable", 1}, {"deco_block", 1}},
      .inventory_image = door.inventory_image,
      .stack_max = 64,
      .on_place = [placing = Placing{name, door.sounds.place.name, door.sounds.place.gain}](ItemStack& stack,
                      Object placer, const Pointed& pointed) { return place_door(stack, placer, pointed, placing); },
      .fields =
          {
              _doc_items_longdesc(door.longdesc.empty() ? usual.longdesc : door.longdesc),
              _doc_items_usagehelp(door.usagehelp.empty() ? usual.usagehelp : door.usagehelp),
              _tt_help(door.tt_help.empty() ? usual.tt_help : door.tt_help),
          },
  };
  // Wooden doors have -1 here, which counts as set and is passed on to the item. 0 is left out.
  if (const int flammable = groups["flammable"]) item.groups.add({"flammable", flammable});
  // The leading colon allows names with the prefix of another module.
  register_craftitem(cat(":", name), item);

  // Within this function the name hides the state number closed. The box serves doors that bring
  // none of their own.
  const Boxes closed{panel};
  // Two halves in four states make eight nodes. They drop nothing as nodes, because after_destruct
  // puts the item down.
  for (int number = 1; number <= 4; ++number)
    for (const bool top : {false, true}) {
      const Half half{name, top, number};
      ItemDef def{
          .short_description = half.state().open ? Text(S("@1 (open)", door.description)) : door.description,
          .groups = groups,
          .sounds = door.sounds,
          .draw = Draw::boxes,
          .tiles = tiles_of(half, door),
          .alpha = Alpha::clip,
          .byte_kind = ByteKind::facing,
          .light_passes = true,
          .sunlight_passes = true,
          .ground_content = false,
          .node_box = door.node_box.kind ? door.node_box : closed,
          .selection_box = door.selection_box.kind ? door.selection_box : closed,
          .drop = nothing,
          .after_destruct = [half](Pos pos) { after_destruct(pos, half); },
          .fields = {_kyr_hardness(door.hardness), _kyr_blast_resistance(door.blast_resistance),
              corvel::corvels(roles(half, noise)),
              on_rotate([half](Pos pos, const Node& node, Object, int mode) { return rotate(pos, node, mode, half); })},
      };
      // Without this handler a click does not reach toggle, and signals alone move the door.
      if (by_hand) def.on_rightclick = [half, noise](Pos pos) { toggle(pos, half, noise); };
      register_node(cat(":", half.name()), def);
      doc::add_entry_alias("craftitems", name, "nodes", half.name());
    }
}

}  // namespace tarnwick::kyr_doors
