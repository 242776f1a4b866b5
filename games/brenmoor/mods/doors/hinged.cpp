// hinged.cpp: doors two nodes high. The lower node is the door, an invisible one above it keeps the place free.
#include "doors/parts.h"

namespace brenmoor::doors {
namespace {

// By state: odd ones are open, 2 and 3 have their hinge on the right.
// Opening turns the leaf by a quarter about the hinge.
struct Variant {
  const char *suffix, *mesh;
  // Quarters added to the facing on entering this state. A left-hinged door with facing 0 opens to
  // (0 + 1) % 4 = 1 and closes to (1 + 3) % 4 = 0, so the two turns of a pair must add up to four.
  int turn;
};
// The index is the state that placed doors keep in their metadata, so the rows can't change
// places.
constexpr Variant variants[] = {
    {"_a", "door_a.b3d", 3},
    {"_c", "door_b.b3d", 1},
    {"_b", "door_b.b3d", 1},
    {"_d", "door_a.b3d", 3},
};
// One box covers the height of both nodes and is an eighth thick; the hidden node adds only its
// small block.
constexpr Box leaf{-0.5, -0.5, -0.5, 0.5, 1.5, -6.0 / 16};

void place_top(Pos pos, int facing, bool right_hinged) {
  set_node(pos, {"doors:hidden", right_hinged ? (facing + 3) % 4 : facing});
}

// Runs after digging and after other removals, so the upper node may be gone already or something
// else may stand there; only a hidden one is taken away.
void remove_top(Pos pos) {
  if (is_doors_upper_node(pos.above())) remove_node(pos.above());
}

// Nobody digs the upper node, but something may be built in its place.
void lose_door_below(Pos pos) {
  // When the door goes first, the node below is no longer a door and nothing more happens. When
  // another node takes the upper place, the door below has to give way.
  if (node_name(pos) != "doors:hidden" && item_def(get_node(pos.below())).fields[door]) make_room(pos.below());
}

// A place that isn't loaded or holds an unknown node doesn't count as free.
bool free_for_door(Pos pos) {
  const auto node = find_node(pos);
  const ItemDef* def = node ? find_item(node->name) : nullptr;
  return def && def->buildable_to;
}

// Copied into the placing callback of the item, which lives on after register_ has returned.
struct Placing {
  Name door;
  Text description;
  Sound sound;
  bool protected_;
};

// Returns the stack, less one when a door was set. No door is set before both places have proved
// free and unprotected, so a refusal costs no item.
Answer place_door(ItemStack& stack, Object placer, const Pointed& pointed, const Placing& placing) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = default_::click_pointed_node(stack, placer, pointed)) return clicked;
  // A pointed node that may be built over is replaced; otherwise the door stands in front of the
  // pointed face.
  const Pos bottom = free_for_door(pointed.under) ? pointed.under : pointed.above, top = bottom.above();
  const std::string& name = placer.name();
  if (!free_for_door(bottom) || !free_for_door(top) || is_protected(bottom, name) || is_protected(top, name))
    return stack;

  const Player player(placer);
  const int facing = player ? direction_facing(player.look_dir()) : 0;
  // The place to the left of the placer, by facing: 0 looks along +z, so its left is -x. A door
  // there makes this one the second leaf, with the hinge on the right.
  constexpr Pos beside[] = {{-1, 0, 0}, {0, 0, 1}, {1, 0, 0}, {0, 0, -1}};
  const bool is_second_leaf = group(get_node(bottom + beside[facing]), "door") == 1;
  const int state = is_second_leaf ? 2 : 0;
  // The old node has to be read before set_node, because the callbacks at the end receive it.
  const Node old = get_node(bottom), placed{cat(placing.door, variants[state].suffix), facing};
  set_node(bottom, placed);
  place_top(top, facing, is_second_leaf);
  // Comes after set_node, which starts the place with fresh metadata; the same holds for the
  // owner.
  meta(bottom).set("state", state);
  if (placing.protected_) set_owner(bottom, placer, placing.description);
  if (!is_creative(name)) stack.take();
  play_sound(placing.sound, {.pos = Vec(bottom)}, true);
  // The item isn't a node itself, so the callbacks for placed nodes have to be run by hand.
  on_place.run("a callback for placed nodes", bottom, get_node(bottom), placer, old, stack, pointed);
  return stack;
}

// Doors of an earlier kind: "_b_1" was closed, "_b_2" open, and their metadata said on which side the hinge was.
void replace_old(Pos pos, const Node& old, Name name) {
  const bool was_open = ends_with(old.name, "2"), right_hinged = meta(pos).whole("right") == 1;
  constexpr int states[2][2] = {{0, 3}, {1, 2}};  // closed, open; by the side of the hinge
  const int state = states[was_open][right_hinged];
  // The suffix picks the mesh, the metadata hold the state. State 3 gets "_a", which shows the
  // same mesh as "_d", and state 1 gets "_b" in place of "_c". The next toggle goes by the state
  // and sets the regular suffix.
  swap_node(pos, {cat(name, was_open ? "_b" : "_a"), old.byte});
  meta(pos).set("state", state);
  place_top(pos.above(), old.byte, state == 1 || state == 2);
}

}  // namespace

void load_hidden_node() {
  ItemDef hidden = default_::unseen_node("doors_hidden_segment.png");
  hidden.description = S("Hidden Door Segment");
  hidden.byte_kind = ByteKind::facing;
  hidden.walkable = true;
  // A small block at the hinge, on which falling nodes come to rest.
  hidden.collision_box = {{-15.0 / 32, 13.0 / 32, -15.0 / 32, -13.0 / 32, 0.5, -13.0 / 32}};
  hidden.after_destruct = lose_door_below;
  hidden.fields = {on_blast({})};
  register_node("doors:hidden", hidden);
}

void register_(Name given, const DoorDef& from) {
  const Name name = with_module(given);
  // A copy that changes step by step: the item is made from it before the image is cleared and the
  // groups of the nodes are added.
  ItemDef def = from.node;
  def.sounds = or_wooden(def.sounds);
  const Placing placing{name, def.description, def.sounds.place, from.protected_};
  register_craftitem(cat(":", name),
      ItemDef{
          .description = def.description,
          .groups = def.groups,
          .inventory_image = def.inventory_image,
          .on_place = [placing](ItemStack& stack, Object placer,
                          const Pointed& pointed) { return place_door(stack, placer, pointed, placing); },
      });
  if (from.recipe.size()) register_shaped(name, from.recipe);

  def.inventory_image = {};
  def.groups.set("not_in_creative_inventory", 1);
  def.groups.set("door", 1);
  def.draw = Draw::mesh;
  if (def.alpha == Alpha::automatic) def.alpha = Alpha::clip;
  def.byte_kind = ByteKind::facing;
  def.light_passes = def.sunlight_passes = true;
  def.walkable = true;
  def.buildable_to = false;
  def.ground_content = false;
  def.selection_box = def.collision_box = {leaf};
  def.drop = name;
  // A definition that brings its own right click keeps it.
  if (!def.on_rightclick)
    def.on_rightclick = [](Pos pos, const Node& node, Object clicker) { door_toggle(pos, node, clicker); };
  // What rests on the door can fall only when the upper node is gone, so that is removed before
  // the check.
  def.after_dig = [](Pos pos) {
    remove_top(pos);
    check_falling_around(pos.above());
  };
  def.after_destruct = remove_top;
  def.fields.set(door(door_field(name, from)));
  // An empty callback: facing, state and upper node belong together, and turning the lower node
  // alone would part them.
  def.fields.set(on_rotate({}));
  if (from.protected_) protect(def, {"You do not own this locked door.", "a locked door"});
  else
    def.fields.set(on_blast([name](Pos pos) {
      remove_node(pos);
      return std::vector<ItemStack>{ItemStack(name)};
    }));
  for (const Variant& variant : variants) {
    const Name node = cat(name, variant.suffix);
    def.mesh = variant.mesh;
    register_node(cat(":", node), def);
    // The function get recognises a door by these names alone.
    known_doors().insert(node);
  }

  register_load_action({
      .name = cat(":doors:replace_", replace_all(name.str(), ":", "_")),
      .nodes = {cat(name, "_b_1"), cat(name, "_b_2")},
      .action = [name](Pos pos, const Node& node) { replace_old(pos, node, name); },
  });
}

void register_door(Name name, DoorDef door, bool only_placer_can_open) {
  const std::string_view text = name.text();
  const std::size_t colon = text.find(':');
  if (colon == text.npos) throw std::logic_error(cat(name, ": the name of a door begins with that of its module"));
  // Turns protection on but never off, and before the fallback tiles are chosen, which depend on
  // it.
  if (only_placer_can_open) door.protected_ = true;
  if (!door.node.tiles.size()) {
    door.node.tiles = {door.protected_ ? "doors_door_steel.png" : "doors_door_wood.png"};
    log_warning(text.substr(0, colon), " registered door \"", name,
        "\" using deprecated API method \"doors.register_door()\"",
        " but did not provide the \"tiles\" parameter. A fallback tiledef will be used instead.");
  }
  register_(name, door);
}

bool door_toggle(Pos pos, const std::optional<Node>& given, Object clicker) {
  const Node node = given ? *given : get_node(pos);
  const DoorField* kind = item_def(node).fields[door];
  if (!kind) return false;
  // Doors set without metadata, as from drawings of buildings, have no state yet; the suffix "_b"
  // then stands for state 2.
  const std::string stored = meta(pos).text("state");
  int state = !stored.empty() ? static_cast<int>(meta(pos).whole("state")) : ends_with(node.name, "_b") ? 2 : 0;
  // Has to come before the question of the right, which goes by the owner.
  replace_old_owner_information(pos);
  if (clicker && !default_::can_interact_with_node(clicker, pos)) return false;
  // Flips between closed and open and keeps the hinge: 0 with 1, 2 with 3.
  state ^= 1;
  // Outside these ranges neither the table nor the turn below would fit. Neither the node nor its
  // state has been touched yet.
  if (state < 0 || state > 3 || node.byte > 3) return false;
  const Variant& now = variants[state];
  play_move(pos, *kind, state % 2 == 1);
  swap_node(pos, {cat(kind->name, now.suffix), (node.byte + now.turn) % 4});
  meta(pos).set("state", state);
  return true;
}

}  // namespace brenmoor::doors
