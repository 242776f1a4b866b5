// beds.cpp: the two halves of a bed.
#include "beds/beds.h"
#include "beds/parts.h"
#include "default/default.h"
#include "engine/client/seen.h"

namespace brenmoor::beds {
namespace {

// The step from the foot to the head. The lowest two bits of the byte give the turn about the
// vertical axis; the rest is cut off, so 1 and 33 lead the same way.
Pos toward_head(int facing) { return node_at(facing_direction(facing % 4)); }

// Whether a half may stand there.
bool is_free(Pos pos) {
  // A node that isn't loaded, or whose name has no definition, counts as not free.
  const auto node = find_node(pos);
  const ItemDef* def = node ? find_item(node->name) : nullptr;
  // In a low room whoever stands there couldn't get out of the bed.
  const auto stands_there = [pos](Player player) { return player.health() > 0 && node_at(player.pos()) == pos; };
  return def && def->buildable_to && std::ranges::none_of(players(), stands_there);
}
bool refuses(Pos pos, Object placer) {
  if (!is_protected(pos, placer.name()) || has_privilege(placer.name(), "protection_bypass")) return false;
  record_violation(pos, placer.name());
  return true;
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed, Name name) {
  if (const Answer clicked = default_::click_pointed_node(stack, placer, pointed)) return clicked;
  if (pointed.kind != Pointed::node) return stack;
  // A pointed node that gives way is replaced by the foot; otherwise the foot goes against the
  // pointed face.
  const Pos foot = def_at(pointed.under).buildable_to ? pointed.under : pointed.above;
  const Player player(placer);
  const int facing = player ? direction_facing(player.look_dir()) : 0;
  const Pos head = foot + toward_head(facing);
  // Both halves are checked before either is written, so a refusal leaves no half bed behind and
  // the stack untouched.
  for (const Pos half : {foot, head})
    if (refuses(half, placer) || !is_free(half)) return stack;
  set_node(foot, {cat(name, "_bottom"), facing});
  set_node(head, {cat(name, "_top"), facing});
  if (!is_creative(placer.name())) stack.take();
  return stack;
}

// swap_node runs no handler, so the half is already air when remove_node clears what is kept
// there. With remove_node alone, destruct_bed would run for this half as well and turn back on the
// other one, which still stands.
void remove_no_destruct(Pos pos) {
  swap_node(pos, {"air"});
  remove_node(pos);  // its metadata too
  check_falling_around(pos);
}

// Runs for either half while its node still stands; the group "bed" tells them apart, 1 for the
// foot and 2 for the head. Sleepers are found by the foot, so wake_from gets that one.
void destruct_bed(Pos pos) {
  const Node node = get_node(pos);
  const bool is_head = group(node, "bed") == 2;
  const Pos way = toward_head(node.byte), other = is_head ? pos - way : pos + way;
  wake_from(is_head ? other : pos);
  // When rotate has taken the head away first, this ends here and the spawns stay.
  if (!group(get_node(other), "bed")) return;
  remove_no_destruct(other);
  remove_spawns_at(pos);
  remove_spawns_at(other);
}

std::optional<bool> rotate(Pos pos, const Node& node, Object user, int new_byte, Name name) {
  const std::string& player = user.name();
  const Pos old_head = pos + toward_head(node.byte), new_head = pos + toward_head(new_byte);
  // The head must be there and lie the same way, or the node at old_head could be half of another
  // bed.
  const auto head = find_node(old_head);
  if (!head || group(*head, "bed") != 2 || head->byte != node.byte) return false;
  if (is_protected(old_head, player)) {
    record_violation(old_head, player);
    return false;
  }
  // Above 3, the low five bits would tip the bed over instead of turning it: 4 is refused, while
  // 33 passes as a turn of 1.
  if (new_byte % 32 > 3 || !is_free(new_head)) return false;
  if (is_protected(new_head, player)) {
    record_violation(new_head, player);
    return false;
  }
  // The head goes first. Writing the foot then runs destruct_bed for the old one, which finds no
  // second half and leaves the spawns alone. In the other order they would be lost before
  // turn_spawns sees them.
  remove_no_destruct(old_head);
  set_node(pos, {node.name, new_byte});
  set_node(new_head, {cat(name, "_top"), new_byte});
  turn_spawns(pos, old_head);
  return true;
}

// One named sound among these four is enough for the bed's own set to be used; wood doesn't fill
// in the others.
bool is_given(const Sounds& sounds) {
  return std::ranges::any_of(std::initializer_list{sounds.footstep, sounds.dig, sounds.dug, sounds.place},
      [](const Sound& sound) { return !sound.name.empty(); });
}

constexpr const char* flipped = "^[transformFX";

// The node boxes are measured from the middle of their own half. The selection box is measured
// from the foot and reaches z 1.5, the far end of the head, whose middle lies one node further.
void register_fancy_bed() {
  const std::string side1 = "beds_bed_side1.png", side2 = "beds_bed_side2.png";
  constexpr Name wool = "wool:white", wood = "group:wood";
  register_bed("beds:fancy_bed",
      {
          .description = S("Fancy Bed"),
          .inventory_image = "beds_bed_fancy.png",
          .wield_image = "beds_bed_fancy.png",
          .tiles =
              {
                  .bottom = {"beds_bed_top1.png", "beds_bed_under.png", side1, side1 + flipped, "beds_bed_foot.png",
                      "beds_bed_foot.png"},
                  .top = {"beds_bed_top2.png", "beds_bed_under.png", side2, side2 + flipped, "beds_bed_head.png",
                      "beds_bed_head.png"},
              },
          .nodebox =
              {
                  .bottom = {{-0.5, -0.5, -0.5, -0.375, -0.065, -0.4375}, {0.375, -0.5, -0.5, 0.5, -0.065, -0.4375},
                      {-0.5, -0.375, -0.5, 0.5, -0.125, -0.4375}, {-0.5, -0.375, -0.5, -0.4375, -0.125, 0.5},
                      {0.4375, -0.375, -0.5, 0.5, -0.125, 0.5}, {-0.4375, -0.3125, -0.4375, 0.4375, -0.0625, 0.5}},
                  .top = {{-0.5, -0.5, 0.4375, -0.375, 0.1875, 0.5}, {0.375, -0.5, 0.4375, 0.5, 0.1875, 0.5},
                      {-0.5, 0, 0.4375, 0.5, 0.125, 0.5}, {-0.5, -0.375, 0.4375, 0.5, -0.125, 0.5},
                      {-0.5, -0.375, -0.5, -0.4375, -0.125, 0.5}, {0.4375, -0.375, -0.5, 0.5, -0.125, 0.5},
                      {-0.4375, -0.3125, -0.5, 0.4375, -0.0625, 0.4375}},
              },
          .selectionbox = {-0.5, -0.5, -0.5, 0.5, 0.06, 1.5},
          .recipe = {{"", "", "group:stick"}, {wool, wool, wool}, {wood, wood, wood}},
          .sounds = {},
      });
}

void register_simple_bed() {
  const std::string foot_side = "beds_bed_side_bottom_r.png", head_side = "beds_bed_side_top_r.png";
  constexpr Name wool = "wool:white", wood = "group:wood";
  // One box serves both halves, 9/16 of a node high from -0.5 to 0.0625. The faces where the
  // halves meet get a blank tile.
  constexpr Box half{-0.5, -0.5, -0.5, 0.5, 0.0625, 0.5};
  register_bed("beds:bed",
      {
          .description = S("Simple Bed"),
          .inventory_image = "beds_bed.png",
          .wield_image = "beds_bed.png",
          .tiles =
              {
                  .bottom = {"beds_bed_top_bottom.png^[transformR90", "beds_bed_under.png", foot_side,
                      foot_side + flipped, "blank.png", "beds_bed_side_bottom.png"},
                  .top = {"beds_bed_top_top.png^[transformR90", "beds_bed_under.png", head_side, head_side + flipped,
                      "beds_bed_side_top.png", "blank.png"},
              },
          .nodebox = {.bottom = {half}, .top = {half}},
          .selectionbox = {-0.5, -0.5, -0.5, 0.5, 0.0625, 1.5},
          .recipe = {{wool, wool, wool}, {wood, wood, wood}},
          .sounds = {},
      });
}

void load() {
  load_sleeping();
  register_fancy_bed();
  register_simple_bed();
  register_alias("beds:bed_bottom_red", "beds:bed_bottom");
  register_alias("beds:bed_top_red", "beds:bed_top");
  // Fuel is set for the foot, as the plain name of a bed is an alias of it.
  register_fuel("beds:fancy_bed_bottom", 13);
  register_fuel("beds:bed_bottom", 12);
  load_spawns();
  // Looks into spawn() at each call, so a bed slept in later counts too. Who has no entry there
  // gets nothing.
  engine::home_of.replace([](Player player) {
    const auto bed = spawn().find(player.name());
    return bed == spawn().end() ? std::nullopt : std::optional(bed->second);
  });
}

const Module module{"beds", {.needs = {"creative", "default", "player_api", "spawn", "wool"}}, load};

}  // namespace

void register_bed(Name name, const BedDef& bed) {
  // The head isn't pointable, so clicks reach the foot, whose selection box covers both. If the
  // head is dug all the same, it asks the foot for leave, since sleepers are kept by the foot, and
  // drops the foot's item.
  ItemDef top{
      .groups = {{"choppy", 2}, {"oddly_breakable_by_hand", 2}, {"flammable", 3}, {"bed", 2},
          {"not_in_creative_inventory", 1}},
      .sounds = is_given(bed.sounds) ? bed.sounds : default_::node_sound_wood_defaults(),
      .draw = Draw::boxes,
      .tiles = bed.tiles.top,
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .pointable = false,
      .ground_content = false,
      .node_box = {Boxes::fixed_, bed.nodebox.top},
      .drop = Name(cat(name, "_bottom")),
      .on_destruct = destruct_bed,
      .can_dig = [](Pos pos) { return can_dig(pos - toward_head(get_node(pos).byte)); },
  };
  // The copy takes over destruct_bed, the sounds and the way of drawing. What suits the head alone
  // must be set anew below: its groups, pointable, drop and can_dig. A change to `top` therefore
  // reaches the foot unless it is overridden here.
  ItemDef bottom = top;
  bottom.description = bed.description;
  bottom.groups = {{"choppy", 2}, {"oddly_breakable_by_hand", 2}, {"flammable", 3}, {"bed", 1}};
  bottom.inventory_image = bed.inventory_image;
  bottom.wield_image = bed.wield_image;
  bottom.stack_max = 1;
  bottom.on_place = [name](ItemStack& stack, Object placer, const Pointed& pointed) {
    return place(stack, placer, pointed, name);
  };
  bottom.tiles = bed.tiles.bottom;
  bottom.pointable = true;
  bottom.node_box = {Boxes::fixed_, bed.nodebox.bottom};
  bottom.selection_box = {bed.selectionbox};
  bottom.drop = {};
  bottom.can_dig = [](Pos pos) { return can_dig(pos); };
  bottom.on_rightclick = [](Pos pos, const Node&, Object clicker) {
    if (const Player player(clicker); player) on_rightclick(pos, player);
  };
  bottom.fields = {on_rotate([name](Pos pos, const Node& node, Object user, int, int new_byte) {
    return rotate(pos, node, user, new_byte, name);
  })};
  register_node(cat(name, "_bottom"), bottom);
  register_node(cat(name, "_top"), top);
  register_alias(name, cat(name, "_bottom"));
  register_shaped(name, bed.recipe);
}

}  // namespace brenmoor::beds
