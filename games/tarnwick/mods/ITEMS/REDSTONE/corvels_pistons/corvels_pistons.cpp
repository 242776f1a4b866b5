// corvels_pistons.cpp: powered pistons push what stands before them, sticky ones pull it back.
#include "corvels_pistons/corvels_pistons.h"
#include "corvels_mvps/corvels_mvps.h"
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::corvel {
namespace {

// The limit goes to both the push and the pull. A row of twelve nodes still moves, one of thirteen
// stops the piston.
constexpr int PISTON_MAXIMUM_PUSH = 12;

// Each pairing of sticky or not with 0, 1 and -1 needs its row here, because retracted() uses what
// it finds without checking that it found something.
constexpr Piston pistons[] = {
    {false, 0, "corvels_pistons:piston_normal_off", "corvels_pistons:piston_normal_on",
        "corvels_pistons:piston_pusher_normal"},
    {true, 0, "corvels_pistons:piston_sticky_off", "corvels_pistons:piston_sticky_on",
        "corvels_pistons:piston_pusher_sticky"},
    {false, 1, "corvels_pistons:piston_up_normal_off", "corvels_pistons:piston_up_normal_on",
        "corvels_pistons:piston_up_pusher_normal"},
    {true, 1, "corvels_pistons:piston_up_sticky_off", "corvels_pistons:piston_up_sticky_on",
        "corvels_pistons:piston_up_pusher_sticky"},
    {false, -1, "corvels_pistons:piston_down_normal_off", "corvels_pistons:piston_down_normal_on",
        "corvels_pistons:piston_down_pusher_normal"},
    {true, -1, "corvels_pistons:piston_down_sticky_off", "corvels_pistons:piston_down_sticky_on",
        "corvels_pistons:piston_down_pusher_sticky"},
};

// The retracted one of a kind; sideways it is the item.
Name retracted(bool sticky, int upwards) {
  return std::ranges::find_if(pistons, [&](const Piston& p) {
    return p.sticky == sticky && p.upwards == upwards;
  })->offname;
}

// Every side but the one that pushes takes power.
constexpr auto sideways_rules =
    by_facing(std::array<Rule, 5>{{{0, 0, 1}, {1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}}});
// Up leaves out {0, 1, 0} and down {0, -1, 0}. The sideways list leaves out {0, 0, -1}, the same
// unturned direction that piston_get_direction() starts from, so the two must change together.
constexpr std::array<Rule, 5> up_rules{{{0, 0, -1}, {0, 0, 1}, {-1, 0, 0}, {1, 0, 0}, {0, -1, 0}}};
constexpr std::array<Rule, 5> down_rules{{{0, 0, -1}, {0, 0, 1}, {-1, 0, 0}, {1, 0, 0}, {0, 1, 0}}};

// An upright piston has one fixed list. A sideways one gets a function instead, since its
// direction is known only once there is a node with a byte.
Rules rules_of(const Piston& piston) {
  if (piston.upwards) return piston.upwards > 0 ? up_rules : down_rules;
  return [](const Node& node) { return Rules(sideways_rules[node.byte % 4]); };
}

// Works for retracted and extended bases, which both carry the field. A head does not, so its
// callers must first go through corresponding_piston to the base.
const Piston& piston_of(Name base) { return *item_def(base).fields[corvels_piston]; }

void play(Name sound, Pos pos) { play_sound({sound}, {.pos = Vec(pos), .gain = 0.3, .distance = 31}, true); }

// The other half goes without a drop. Its own end then finds this one gone.
void remove_half(Pos pos, Name half, Pos heard_at) {
  // Comparing the exact name ends the chain in which each half removes the other, and spares
  // whatever else may stand there by now.
  if (node_name(pos) != half) return;
  remove_node(pos);
  check_falling_around(pos);
  play("piston_retract", heard_at);
}

// Tries the push first and changes the piston only if it succeeds. The push has to empty the node
// in front before the head can be set there.
void piston_on(Pos pos, const Node& node) {
  const Piston& piston = piston_of(node.name);
  const Pos direction = piston_get_direction(piston, node), front = pos + direction;
  const Push push = mvps_push(front, direction, PISTON_MAXIMUM_PUSH, meta(pos).text("owner"), pos);
  // A refused push, as against bedrock, leaves here before the piston has changed, so it stays
  // retracted, without head or sound.
  if (!push) return;
  // Swapped and not set anew, because the owner in the metadata is needed again when the piston
  // retracts and for its next push.
  swap_node(pos, {piston.onname, node.byte});
  // The head takes over the byte of the base, from which piston_remove_base() later works out the
  // way back.
  set_node(front, {piston.pusher, node.byte});
  // For a piston that pushes up, the node below the head is its own base, so this matches only
  // under sideways and downward heads.
  if (matches(node_name(front.below()), {"kyr_farming:soil", "kyr_farming:soil_wet"}))
    set_node(front.below(), {"kyr_core:dirt"});
  mvps_process_stack(push.stack);
  mvps_move_objects(front, direction, push.old_stack);
  play("piston_extend", pos);
}

void piston_off(Pos pos, const Node& node) {
  const Piston& piston = piston_of(node.name);
  const Pos direction = piston_get_direction(piston, node);
  // The base must change its name before the head goes. Removing the head runs
  // piston_remove_base(), which looks for the extended name; finding the retracted one, it leaves
  // the base alone.
  swap_node(pos, {piston.offname, node.byte});
  remove_half(pos + direction, piston.pusher, pos);
  if (!piston.sticky) return;
  // The head stood at distance 1 and is gone by now, so there is room for the node at distance 2
  // to come back by one. With stones at 2 and 3, the one at 3 stays.
  mvps_process_stack(
      mvps_pull_single(pos + direction * 2, -direction, PISTON_MAXIMUM_PUSH, meta(pos).text("owner"), pos).stack);
}

// Runs after the extended base is gone, so direction and kind come from the old node and not from
// the position.
void piston_remove_pusher(Pos pos, const Node& old) {
  const Piston& piston = piston_of(old.name);
  remove_half(pos + piston_get_direction(piston, old), piston.pusher, pos);
}
// The way back from head to base: the head names its base, the base's record gives the direction
// for the shared byte, and that is subtracted instead of added.
void piston_remove_base(Pos pos, const Node& old) {
  const Name base = *item_def(old).fields[corresponding_piston];
  remove_half(pos - piston_get_direction(piston_of(base), old), base, pos);
}

// Pistons push towards whoever places them.
void piston_orientate(Pos pos, Object placer, bool sticky) {
  if (!placer) return;
  // The look serves directly as the upwards value: whoever looks steeply down gets 1, a piston
  // that pushes up. At 0 the sideways node stays as it was placed. The owner is written
  // afterwards, so that it belongs to the final node.
  if (const int look = steep_look(placer)) set_node(pos, {retracted(sticky, look)});
  mvps_set_owner(pos, placer);
}

// Turning the axis replaces the node here. Turning the face is refused for upright pistons, and
// the empty answer leaves sideways ones to the screwdriver.
std::optional<bool> rotate(Pos pos, const Node& node, Object, int mode) {
  const Piston& piston = piston_of(node.name);
  // The index is upwards + 1, so sideways (0) reads next[1] = 1, up reads next[2] = -1 and down
  // reads next[0] = 0: a cycle through all three.
  constexpr int next[] = {0, 1, -1};  // from down, sideways and up
  if (mode == screwdriver::ROTATE_AXIS) return set_node(pos, {retracted(piston.sticky, next[piston.upwards + 1])});
  if (piston.upwards) return false;
  return {};
}

// A box around the middle that reaches so far in the direction of the push, and so far to the sides of it.
Box box_along(const Piston& piston, double from, double to, double beside) {
  if (piston.upwards > 0) return {-beside, from, -beside, beside, to, beside};
  // Down and unturned sideways pistons push towards negative coordinates, so both ends change sign
  // and places: 0.25 to 0.5 becomes -0.5 to -0.25.
  if (piston.upwards < 0) return {-beside, -to, -beside, beside, -from, beside};
  return {-beside, -beside, -to, beside, beside, -from};
}

List<Tile> tiles(const Piston& piston, const char* front, const char* back) {
  const std::string side = "corvels_pistons_side.png", turn = side + "^[transformR";
  if (piston.upwards > 0) return {front, back, side};
  if (piston.upwards < 0) return {back, front, turn + "180"};
  // Six tiles go +y, -y, +x, -x, +z, -z, so the front comes last, on the side to which an unturned
  // piston pushes. The shorter lists repeat their last tile on the remaining sides.
  return {turn + "180", side, turn + "90", turn + "270", back, front};
}

constexpr double plate = 4.0 / 16;  // thickness of the head

void describe(ItemDef& item, bool sticky) {
  item.description = sticky ? S("Sticky Piston") : S("Piston");
  item.fields.add(_tt_help(
      sticky ? S("Pushes or pulls block when powered by redstone power")
             : S("Pushes block when powered by redstone power")));
  item.fields.add(_doc_items_longdesc(
      sticky ? S("A sticky piston is a redstone component with a sticky pusher, which extends when it is supplied with "
                 "redstone power. It then pushes the block or blocks in front of it. When it retracts, it pulls back "
                 "the single block in front of it. Not every block can be pushed or pulled.")
             : S("A piston is a redstone component whose pusher pushes the block or blocks in front of it when it is "
                 "supplied with redstone power. Not every block can be pushed.")));
  item.fields.add(_doc_items_usagehelp(
      S("This block can have one of 6 possible orientations. It pushes towards whoever places it.")));
}

// Registers the three nodes of one row. Both bases start from one definition; the head has its
// own, without the piston record and without a drop.
void register_piston(const Piston& piston) {
  // The sideways retracted form stands for the whole kind: both bases drop it, and the help
  // entries of the other forms lead to it.
  const Name item = retracted(piston.sticky, 0);
  const char* const face = piston.sticky ? "corvels_pistons_head_sticky.png" : "corvels_pistons_head.png";
  const Sounds stone = kyr_sounds::node_sound_stone_defaults(), wood = kyr_sounds::node_sound_wood_defaults();
  const ItemDef base{
      .groups = {{"handy", 1}, {"piston", piston.sticky ? 2 : 1}, {"not_in_creative_inventory", 1}},
      .sounds = stone,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .ground_content = false,
      .drop = item,
      .fields = {_kyr_hardness(1.5), _kyr_blast_resistance(0.5), corvels_piston(piston)},
  };

  ItemDef off_form = base;
  off_form.tiles = tiles(piston, face, "corvels_pistons_back.png");
  // Only a retracted piston that points up has its wooden head on top, where people walk.
  if (piston.upwards > 0) off_form.sounds.footstep = wood.footstep;
  off_form.fields.add(corvels({.effector = Effector{.action_on = piston_on, .rules = rules_of(piston)}}));
  off_form.fields.add(on_rotate(rotate));
  // Only the item form is shown in the creative inventory and handles placing. The upright forms
  // come from piston_orientate() or the screwdriver.
  if (piston.offname == item) {
    off_form.groups.set("not_in_creative_inventory", 0);
    off_form.after_place = [sticky = piston.sticky](Pos pos, Object placer) { piston_orientate(pos, placer, sticky); };
    describe(off_form, piston.sticky);
  }
  engine::register_node(piston.offname, off_form);

  ItemDef on_form = base;
  on_form.tiles = tiles(piston, "corvels_pistons_open.png", "corvels_pistons_back.png");
  on_form.draw = Draw::boxes;
  // The extended base ends at 0.25. The rod of the head starts at -0.75 in its own node, which is
  // 0.25 in the base's node, so the two meet.
  on_form.node_box = on_form.selection_box = {box_along(piston, -0.5, 0.5 - plate, 0.5)};
  on_form.after_destruct = piston_remove_pusher;
  on_form.fields.add(corvels({.effector = Effector{.action_off = piston_off, .rules = rules_of(piston)}}));
  // The empty handler, here and on the head, keeps an extended piston from being turned, which
  // would part its halves.
  on_form.fields.add(on_rotate({}));
  engine::register_node(piston.onname, on_form);

  engine::register_node(piston.pusher,
      ItemDef{
          .short_description = piston.sticky ? S("Sticky Piston") : S("Piston"),
          .groups = {{"piston_pusher", piston.sticky ? 2 : 1}, {"not_in_creative_inventory", 1}},
          .sounds = wood,
          .draw = Draw::boxes,
          .tiles = tiles(piston, face, "corvels_pistons_head_back.png"),
          .byte_kind = ByteKind::facing,
          .light_passes = true,
          .diggable = false,
          .ground_content = false,
          .node_box = {box_along(piston, 0.5 - plate, 0.5, 0.5),
              box_along(piston, -0.5 - plate, 0.5 - plate, plate / 2)},
          .selection_box = {box_along(piston, 0.5 - plate, 0.5, 0.5),
              box_along(piston, -0.5 - plate, 0.5 - plate, plate / 2)},
          .drop = nothing,
          .after_destruct = piston_remove_base,
          .fields = {_kyr_blast_resistance(0.5), on_rotate({}), corresponding_piston(piston.onname)},
      });

  // Moving one half would tear the piston apart, so neither may be pushed or pulled. The retracted
  // form is not listed here.
  for (const Name stays : {piston.onname, piston.pusher}) register_mvps_stopper(stays);
  for (const Name form : {piston.offname, piston.onname, piston.pusher})
    if (form != item) doc::add_entry_alias("nodes", item, "nodes", form);
}

void load() {
  for (const Piston& piston : pistons) register_piston(piston);
  constexpr Name cobble = "kyr_core:cobble", wood = "group:wood";
  register_shaped("corvels_pistons:piston_normal_off",
      {{wood, wood, wood}, {cobble, "kyr_core:iron_ingot", cobble}, {cobble, "corvels:redstone", cobble}});
  register_shaped(
      "corvels_pistons:piston_sticky_off", {{"kyr_mobitems:slimeball"}, {"corvels_pistons:piston_normal_off"}});
}

const Module module{"corvels_pistons", {.needs = {"corvels_mvps", "kyr_sounds", "doc"}}, load};

}  // namespace

// Upright pistons ignore the byte. Sideways ones turn {0, 0, -1} by it: byte 1 pushes to -x, byte
// 3 to +x.
Pos piston_get_direction(const Piston& piston, const Node& node) {
  constexpr auto sideways = by_facing(std::array<Rule, 1>{{{0, 0, -1}}});
  return piston.upwards ? Pos{0, piston.upwards, 0} : Pos(sideways[node.byte % 4][0]);
}

}  // namespace tarnwick::corvel
