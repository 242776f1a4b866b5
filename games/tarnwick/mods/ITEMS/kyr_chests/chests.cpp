// chests.cpp: kinds of chests. A double one is two nodes that know each other by their places. Each has its own slots.
#include "doc/doc.h"
#include "kyr_chests/parts.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_util/containers.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_chests {
namespace {

// One of a kind's placed nodes. The number is its rating in the group `double_chest`.
enum class Side { alone = 0, left = 1, right = 2 };

// What a placed chest has to know about its kind. It is stored as a field in the definitions of
// the small chest and both halves, so one set of handlers serves many kinds and finds the right
// names through the node.
struct Family {
  // Built from the canonical name, so two kinds that share one also share the names of their forms
  // at a place.
  Name form;                             // the beginning of its forms' names
  Name small, left, right;               // the kind's own
  Name canonical_left, canonical_right;  // by which partners are known
  Text small_title, double_title;
  Handler<void(Pos, const Node&, Player)> on_open, on_open_left, on_open_right;
};
constexpr Field<Family> family{"chest_family"};

// Works just for nodes whose definition came from standing_chest. Others, such as air or the held
// item, don't have the field, so check what stands at a place before asking.
const Family& family_of(const Node& node) { return *item_def(node).fields[family]; }
bool is_left(const Node& node) { return family_of(node).left == node.name; }
// Works out the place from the facing and the side alone. Whether the other half really stands
// there is for the caller to check, as pair_at does.
std::optional<Pos> partner_of(Pos pos, const Node& node) {
  return kyr_util::get_double_container_neighbor_pos(pos, node.byte, is_left(node));
}

// Both halves with their places, the left one first. Nothing when the other one isn't there.
struct Pair {
  Pos left, right;
};
// Reads the world afresh at each call, so the answer holds until a node changes. The node at `pos`
// must be a chest of a family.
std::optional<Pair> pair_at(Pos pos) {
  const Node node = get_node(pos);
  if (node.name == family_of(node).small) return {};
  const auto other = partner_of(pos, node);
  // Both halves must be of the very same kind here, whereas construct_half goes by the canonical
  // names.
  if (!other || node_name(*other) != (is_left(node) ? family_of(node).right : family_of(node).left)) return {};
  return is_left(node) ? Pair{pos, *other} : Pair{*other, pos};
}

std::string form_name(const Family& of, Pos pos) { return cat(of.form, "_", pos.x, "_", pos.y, "_", pos.z); }
std::string place(Pos pos) { return cat("node:", pos.x, ",", pos.y, ",", pos.z); }

void size_lists(Pos pos) {
  // 27 slots are the 9 by 3 that the forms show. The single slot of `input` is where stacks land
  // before distribute spreads them over a double chest.
  inventory(pos).set_size("main", 27);
  inventory(pos).set_size("input", 1);
}

// Runs when a small chest is set. It looks for a small chest of the same kind on either side and
// joins with it into a double one, or else stays small and gets an entity of its own.
void construct_small(Pos pos) {
  size_lists(pos);
  const Node node = get_node(pos);
  const Family& own = family_of(node);
  // The new chest is tried as the right half first, then as the left one. With fitting neighbours
  // on both sides it joins the first and leaves the other small.
  for (const bool left : {false, true}) {
    const auto other = kyr_util::get_double_container_neighbor_pos(pos, node.byte, left);
    if (!other || node_name(*other) != own.small) continue;
    swap_node(pos, {left ? own.left : own.right, node.byte});
    // The neighbour takes over this chest's facing. Both must face the same way, because
    // partner_of derives the other's place from it.
    swap_node(*other, {left ? own.right : own.left, node.byte});
    const Pos first = left ? pos : *other;
    // The node is read again, since the swap has changed its name and the entity belongs to the
    // left half.
    create_entity(first, get_node(first));
    return;
  }
  create_entity(pos, node);
}

// Written by itself, as pieces of buildings are.
void construct_half(Pos pos) {
  const Node node = get_node(pos);
  const Family& own = family_of(node);
  size_lists(pos);
  const auto other = partner_of(pos, node);
  // Goes by canonical names, so a half counts as complete beside a partner of the canonical kind,
  // even when its own kind is another.
  if (other && node_name(*other) == (is_left(node) ? own.canonical_right : own.canonical_left)) return;
  swap_node(pos, {own.small});
  create_entity(pos, get_node(pos));
}

// Of a double chest the other half stays, as a small one into which nobody looks.
void destruct(Pos pos) {
  // Needs the chest still standing at `pos`, since pair_at reads its name and facing from there. A
  // small chest has no pair and is done at once.
  const auto both = pair_at(pos);
  if (!both) return;
  const Pos other = both->left == pos ? both->right : both->left;
  // Comes before the swap: an open form still shows the slots of the half that is about to go.
  close_forms_of(other);
  const Node half = get_node(other);
  swap_node(other, {family_of(half).small, half.byte});
  // The half that stays may have been the right one, which has no entity, so it gets one as a
  // small chest.
  create_entity(other, get_node(other));
  chest_update_after_close(other);
}

void open_small(Pos pos, const Node& node, Object clicker) {
  const Player player(clicker);
  // Anything that clicks without being a player is turned away, and so is a player when an opaque
  // node lies on the lid.
  if (!player || cover_of(pos)) return;
  const Family& own = family_of(node);
  const std::string& name = meta(pos).text("name");
  // A name kept in the node's metadata takes the place of the kind's title.
  show_form(player, form_name(own, pos), chest_form(name.empty() ? own.small_title : Text(name), place(pos), "main"),
      {.node = pos});
  own.on_open(pos, node, player);
  player_chest_open(player, pos, node);
}

// Stricter than cover_of: a node above whose name has no definition also blocks a double chest,
// while it leaves a small one free.
bool blocks_double(Pos pos) { return !find_item(get_node(pos.above()).name) || cover_of(pos); }
// Gives the place above the first blocked half, the left one being asked first. Either half keeps
// the whole chest shut, whichever was clicked.
std::optional<Pos> cover_of_double(Pos pos) {
  if (const auto both = pair_at(pos))
    for (const Pos half : {both->left, both->right})
      if (blocks_double(half)) return half.above();
  return {};
}

void open_double(Pos pos, const Node& node, Object clicker) {
  const Player player(clicker);
  const auto both = pair_at(pos);
  if (!player || !both || cover_of_double(pos)) return;
  const Family& own = family_of(node);
  const Pos other = both->left == pos ? both->right : both->left;
  // The clicked half's own name comes first, then the other's, then the kind's title for double
  // chests.
  std::string title = meta(pos).text("name");
  if (title.empty()) title = meta(other).text("name");
  using namespace kyr_formspec;
  const std::string left = place(both->left), right = place(both->right);
  // The left half's rows stand above the right half's. The rings lead from the player's list to
  // `input`, so a stack sent over by shortcut is spread over both halves, and from either half's
  // `main` back to the player.
  show_form(player, form_name(own, pos),
      cat(container_form(title.empty() ? own.double_title : Text(title), 14.15), slots(left, "main", 0.375, 0.75, 9, 3),
          slots(right, "main", 0.375, 4.5, 9, 3), player_slots(14.15), "listring[current_player;main]listring[",
          place(pos), ";input]listring[current_player;main]listring[", left,
          ";main]listring[current_player;main]listring[", right, ";main]"),
      {.node = pos});
  const Node left_node = get_node(both->left);
  (is_left(node) ? own.on_open_left : own.on_open_right)(pos, node, player);
  // The lid belongs to the left half's entity, so that place is opened whichever half was clicked,
  // while the handler above gets the clicked one.
  player_chest_open(player, both->left, left_node);
}

// A stack that arrives in the list "input" goes into both halves.
int room(Pos pos, const ItemStack& stack) {
  // Counts items, not slots. For a stack of up to 64, an empty slot and one holding 60 of the same
  // kind give 64 + 4 = 68.
  int free = 0;
  for (const ItemStack& in : inventory(pos).list("main")) {
    if (in.empty()) free += stack.stack_max();
    else if (in.same_kind(stack)) free += in.free_space();
  }
  return free;
}
int allow_put_small(Pos pos, Name list, int slot, const ItemStack& stack, Player player) {
  const int allowed = protection_check_put_take(pos, list, slot, stack, player);
  // A small chest has no handler that would empty `input`, so nothing may be put there.
  return list == "input" ? 0 : allowed;
}
int allow_put_half(Pos pos, Name list, int, const ItemStack& stack, Player player) {
  if (kyr_util::check_position_protection(pos, player)) return 0;
  if (list != "input") return stack.count;
  const auto both = pair_at(pos);
  // Lets in no more than both halves can take together: of 64 items with room for 10, just 10 are
  // accepted. distribute relies on this, as it has no place for a remainder.
  return both ? std::min(stack.count, room(both->left, stack) + room(both->right, stack)) : 0;
}
// Works in two rounds: it first tops up stacks of the same kind in both halves, then puts the rest
// wherever there is room, left half first. So no new stack is begun on the left while one on the
// right could still grow.
void distribute(Pos pos, ItemStack stack) {
  const auto both = pair_at(pos);
  if (!both) return;
  for (const Pos half : {both->left, both->right}) {
    Inventory& own = inventory(half);
    // Cleared in both halves, so it doesn't matter through which one the stack came. The items
    // themselves live on in `stack`.
    own.set("input", 1, {});
    for (int slot = 1; slot <= own.size("main") && !stack.empty(); ++slot) {
      ItemStack in = own.get("main", slot);
      if (in.empty() || !in.same_kind(stack)) continue;
      // What doesn't fit comes back and goes on to the next slot. With 50 arriving at a slot that
      // holds 40 of 64, 24 go in and 26 remain.
      stack = in.add(stack);
      own.set("main", slot, in);
    }
  }
  for (const Pos half : {both->left, both->right}) stack = inventory(half).add("main", stack);
}
void put_into_half(Pos pos, Name list, int, const ItemStack& stack, Player player) {
  log_action(player.name(), " moves stuff to chest at ", pos);
  if (list == "input") distribute(pos, stack);
}
// What lay in the list "input" would be lost with the next stack that arrives there.
int allow_move(Pos pos, Name from, int from_slot, Name to, int to_slot, int count, Player player) {
  const int allowed = protection_check_move(pos, from, from_slot, to, to_slot, count, player);
  return to == "input" ? 0 : allowed;
}

// Hoppers see both halves as one container, the left one first.
kyr_util::HopperSlot hopper_pull_double(Pos pos, Pos, Inventory& hopper, Name list) {
  const auto both = pair_at(pos);
  if (!both) return {};
  // The right half is asked just when the left one has nothing that fits the hopper. Slots count
  // from 1, so 0 means none was found.
  for (const Pos half : {both->left, both->right})
    if (const int slot = kyr_util::select_stack(inventory(half), "main", hopper, list))
      return {&inventory(half), "main", slot};
  return {};
}
kyr_util::HopperSlot hopper_push_double(Pos pos, Pos, Inventory& hopper, Name list) {
  const auto both = pair_at(pos);
  if (!both) return {};
  // Here the stack goes from the hopper to the chest, so the arguments of select_stack are the
  // other way round than in hopper_pull_double.
  for (const Pos half : {both->left, both->right})
    if (const int slot = kyr_util::select_stack(hopper, list, inventory(half), "main", {}, 1))
      return {&inventory(half), "main", slot};
  return {};
}

Text or_else(Text given, const Text& otherwise) { return given.empty() ? otherwise : given; }
Name or_else(Name given, Name otherwise) { return given.empty() ? otherwise : given; }

// Kinds

// The kind with all that it leaves out.
ChestKind complete(Name base_name, ChestKind kind) {
  // Has to come before the double title, which is made from it. With the description "Chest" and
  // no titles, they become "Chest" and "Large Chest".
  kind.title.small = or_else(kind.title.small, kind.desc);
  kind.title.double_ = or_else(kind.title.double_, Text(cat("Large ", kind.title.small)));
  kind.lid_sound = or_else(kind.lid_sound, "default_chest");
  kind.drop = or_else(kind.drop, base_name);
  kind.canonical_basename = or_else(kind.canonical_basename, base_name);
  // A kind that gives one handler gets it for both halves too; a side with its own keeps that.
  if (!kind.on_open_left) kind.on_open_left = kind.on_open;
  if (!kind.on_open_right) kind.on_open_right = kind.on_open;
  return kind;
}

// For the item `kyr_chests:chest` the nodes end in `_small`, `_left` and `_right`. `item` already
// has the module's prefix, while canonical_basename gets it here.
Family family_named(Name item, const ChestKind& kind) {
  const Name canonical = cat("kyr_chests:", kind.canonical_basename);
  return {
      .form = canonical,
      .small = cat(item, "_small"),
      .left = cat(item, "_left"),
      .right = cat(item, "_right"),
      .canonical_left = cat(canonical, "_left"),
      .canonical_right = cat(canonical, "_right"),
      .small_title = kind.title.small,
      .double_title = kind.title.double_,
      .on_open = kind.on_open,
      .on_open_left = kind.on_open_left,
      .on_open_right = kind.on_open_right,
  };
}

Fields help_on(const ChestKind& kind) {
  return {_tt_help(kind.tt_help), _doc_items_longdesc(kind.longdesc), _doc_items_usagehelp(kind.usagehelp),
      _doc_items_hidden(kind.hidden)};
}

// The item in the hand. Once set down it turns into the `_small` node through chest_item's
// handler, so it has no help entry of its own.
ItemDef held_chest(const ChestKind& kind) {
  ItemDef def = chest_item(kind.tiles.small);
  for (const Group& group : kind.groups) def.groups.set(group.name, group.rating);
  if (kind.hidden) def.groups.set("not_in_creative_inventory", 1);
  def.description = kind.desc;
  def.sounds = kind.sounds;
  kyr_util::keep_given_name(def);
  def.fields = help_on(kind);
  def.fields.set(_doc_items_create_entry(false));
  return def;
}

// What the small chest and both halves share.
ItemDef standing_chest(const ChestKind& kind, const Family& own, Side side) {
  ItemDef def = placed_chest(side == Side::alone ? kind.tiles.small : kind.tiles.double_, kind.lid_sound);
  Groups groups = kind.groups;
  // The groups of placed_chest are laid over the kind's, so they win where both name the same one.
  for (const Group& group : def.groups) groups.set(group.name, group.rating);
  groups.set("container", 2);
  if (side != Side::alone) groups.set("double_chest", static_cast<int>(side));
  def.groups = groups;
  def.sounds = kind.sounds;
  // The kind's `drop` has no prefix and by default is the base name, so a broken chest gives the
  // held item and not one of the placed nodes.
  def.drop = Name(cat("kyr_chests:", kind.drop));
  def.on_destruct = destruct;
  kyr_util::keep_given_name(def);
  kyr_util::guard_container(def, "chest", "to");
  kyr_util::spill_contents(def);
  // Set after the helpers above, so it is this handler that holds. small_chest and half_chest set
  // allow_put later for the same reason.
  def.allow_move = allow_move;
  def.fields.add(_kyr_hardness(kind.hardness));
  def.fields.add(_kyr_blast_resistance(kind.hardness));
  def.fields.add(family(own));
  if (!kind.corvels.name.empty()) def.fields.add(kind.corvels);
  return def;
}

ItemDef small_chest(const ChestKind& kind, const Family& own) {
  ItemDef def = standing_chest(kind, own, Side::alone);
  def.description = kind.desc;
  def.on_construct = construct_small;
  def.on_rightclick = open_small;
  def.fields.add(kept_shut_by(cover_of));
  def.allow_put = allow_put_small;
  for (const FieldValue& field : help_on(kind)) def.fields.add(field);
  return def;
}

// The left half carries the entity of both.
ItemDef half_chest(const ChestKind& kind, const Family& own, Side side) {
  ItemDef def = standing_chest(kind, own, side);
  // Each box reaches the node's edge on the side of its partner and stops 1/16 short on the other,
  // so the two meet without a gap.
  if (side == Side::left) def.node_box = {{-0.4375, -0.5, -0.4375, 0.5, 0.375, 0.4375}};
  else def.node_box = {{-0.5, -0.5, -0.4375, 0.4375, 0.375, 0.4375}};
  def.on_construct = construct_half;
  def.on_rightclick = open_double;
  def.fields.add(kept_shut_by(cover_of_double));
  def.allow_put = allow_put_half;
  def.on_put = put_into_half;
  // Turning one half alone would make partner_of look in the wrong place. `set` replaces the
  // simple_rotate that placed_chest put in.
  def.fields.set(on_rotate(no_rotate));
  def.fields.add(kyr_util::_kyr_hoppers_on_try_pull(hopper_pull_double));
  def.fields.add(kyr_util::_kyr_hoppers_on_try_push(hopper_push_double));
  if (side == Side::left) return def;
  // placed_chest gave the entity's group and fields to this half as well. They are taken away, or
  // the right half would ask for a second entity.
  def.groups.set("chest_entity", 0);
  for (const Name field :
      {"_chest_entity_textures", "_chest_entity_sound", "_chest_entity_mesh", "_chest_entity_animation_type"})
    def.fields.remove(field);
  return def;
}

Tiles wrap_tiles() {
  // Asked when the State is made and kept with it, so a change of date during a game doesn't
  // change the textures.
  const bool festive = kyr_util::is_it_christmas();
  const Text small = festive ? "_present.png^kyr_chests_noise.png" : ".png";
  const Text large = festive ? "_present.png^kyr_chests_noise_double.png" : ".png";
  return {
      .chest_normal_small = cat("kyr_chests_normal", small),
      .chest_normal_double = cat("kyr_chests_normal_double", large),
      .chest_trapped_small = cat("kyr_chests_trapped", small),
      .chest_trapped_double = cat("kyr_chests_trapped_double", large),
      .chest_ender_small = cat("kyr_chests_ender", small),
      .ender_chest_texture = cat("kyr_chests_ender", small),
  };
}

struct State {
  Tiles tiles = wrap_tiles();
};
PerGame<State> state;

}  // namespace

const Tiles& tiles() { return state->tiles; }

// The count returned is how many items may move: 0 where the place is protected against the
// player, otherwise as many as were asked for.
int protection_check_move(Pos pos, Name, int, Name, int, int count, Player player) {
  return kyr_util::check_position_protection(pos, player) ? 0 : count;
}
int protection_check_put_take(Pos pos, Name, int, const ItemStack& stack, Player player) {
  return kyr_util::check_position_protection(pos, player) ? 0 : stack.count;
}

std::optional<Pos> cover_of(Pos pos) {
  const ItemDef* above = find_item(get_node(pos.above()).name);
  // Just a defined node with the rating 1 in `opaque` covers a chest.
  return above && above->groups["opaque"] == 1 ? std::optional(pos.above()) : std::nullopt;
}

std::string chest_form(Text title, const std::string& place, Name list) {
  using namespace kyr_formspec;
  return cat(container_form(title), slots(place, list, 0.375, 0.75, 9, 3), player_slots(), "listring[", place, ";",
      list, "]listring[current_player;main]");
}

// The node itself is drawn with a blank tile; the look comes from the entity that the
// `_chest_entity` fields describe. The box stands for its shape, 14/16 wide and deep and 14/16
// high.
ItemDef placed_chest(const Text& texture, Name sound, Name mesh, Name animation) {
  return {
      .groups = {{"chest_entity", 1}, {"deco_block", 1}, {"not_in_creative_inventory", 1}},
      .draw = Draw::boxes,
      .tiles = {"blank.png^[resize:16x16"},
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .ground_content = false,
      .node_box = {{-0.4375, -0.5, -0.4375, 0.4375, 0.375, 0.4375}},
      .fields = {_chest_entity_textures(texture), _chest_entity_sound(sound), _chest_entity_mesh(mesh),
          _chest_entity_animation_type(animation), on_rotate(simple_rotate)},
  };
}

ItemDef chest_item(const Text& texture, Text mesh) {
  return {
      .groups = {{"deco_block", 1}},
      .draw = Draw::mesh,
      .tiles = {texture},
      .mesh = mesh,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .ground_content = false,
      .on_construct =
          [](Pos pos) {
            const Node node = get_node(pos);
            // The name is derived from the node, so any item that uses this needs a registered
            // node with `_small` added to its name. The facing is kept.
            set_node(pos, {Name(cat(node.name, "_small")), node.byte});
          },
  };
}

// Makes four nodes of one kind: the held item, the small chest and the two halves. The kind is
// completed first, since the names and definitions are built from its filled fields.
void register_chest(Name base_name, const ChestKind& given) {
  const ChestKind kind = complete(base_name, given);
  const Name item = cat("kyr_chests:", base_name);
  const Family own = family_named(item, kind);
  const Name told = cat(own.form, "_small");  // the help shows the chest as it stands, with its hardness
  ItemDef small = small_chest(kind, own);
  // A kind with another canonical name gets no entry of its own; its nodes point to the canonical
  // small chest, which must be registered as a kind itself.
  if (own.small != told) small.fields.set(_doc_items_create_entry(false));
  register_node(item, held_chest(kind));
  register_node(own.small, small);
  register_node(own.left, half_chest(kind, own, Side::left));
  register_node(own.right, half_chest(kind, own, Side::right));
  for (const Name other : {item, own.small, own.left, own.right})
    if (other != told) doc::add_entry_alias("nodes", told, "nodes", other);
}

void register_chests() {
  // Former versions left the items themselves in the world.
  register_load_action({
      .name = "kyr_chests:replace_old",
      .label = "Replace old chest nodes",
      .nodes = {"kyr_chests:chest", "kyr_chests:trapped_chest", "kyr_chests:trapped_chest_on", "kyr_chests:ender_chest",
          "group:old_shulker_box_node"},
      .every_time = true,
      .action =
          [](Pos pos, const Node& node) {
            swap_node(pos, {Name(cat(node.name, "_small"))});
            // Comes after the swap and reads the node again, so the entity is chosen for the new
            // name.
            select_and_spawn_entity(pos, get_node(pos));
            if (node.name == "kyr_chests:ender_chest") meta(pos).set("formspec", formspec_ender_chest());
            if (node.name != "kyr_chests:trapped_chest_on") return;
            log_action("[kyr_chests] Disabled active trapped chest on load: ", pos);
            chest_update_after_close(pos);
          },
  });
}

}  // namespace tarnwick::kyr_chests
