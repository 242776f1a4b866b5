// chests.cpp: kinds of chests. A double one is two nodes that know each other by their places; each keeps its own slots.
#include "doc/doc.h"
#include "kyr_chests/parts.h"
#include "kyr_formspec/kyr_formspec.h"
#include "kyr_util/containers.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_chests {
namespace {

struct Family {
  Name form;                                                 // the beginning of its forms' names
  Name small, left, right;                                   // the kind's own
  Name canonical_left, canonical_right;                      // by which partners are known
  Text small_title, double_title;
  Handler<void(Pos, const Node&)> on_open;
};
constexpr Field<Family> family{"chest_family"};

const Family& family_of(const Node& node) { return *item_def(node).fields[family]; }
bool is_left(const Node& node) { return family_of(node).left == node.name; }
std::optional<Pos> partner_of(Pos pos, const Node& node) { return kyr_util::get_double_container_neighbor_pos(pos, node.byte, is_left(node)); }

// Both halves with their places, the left one first. Nothing when the other one isn't there.
struct Pair { Pos left, right; };
std::optional<Pair> pair_at(Pos pos) {
  const Node node = get_node(pos);
  const auto other = partner_of(pos, node);
  if (!other || node_name(*other) != (is_left(node) ? family_of(node).right : family_of(node).left)) return {};
  return is_left(node) ? Pair{pos, *other} : Pair{*other, pos};
}

std::string form_name(const Family& of, Pos pos) { return cat(of.form, "_", pos.x, "_", pos.y, "_", pos.z); }
std::string place(Pos pos) { return cat("node:", pos.x, ",", pos.y, ",", pos.z); }

void size_lists(Pos pos) {
  inventory(pos).set_size("main", 27);
  inventory(pos).set_size("input", 1);
}

void construct_small(Pos pos) {
  size_lists(pos);
  const Node node = get_node(pos);
  const Family& own = family_of(node);
  for (const bool left : {false, true}) {
    const auto other = kyr_util::get_double_container_neighbor_pos(pos, node.byte, left);
    if (!other || node_name(*other) != own.small) continue;
    swap_node(pos, {left ? own.left : own.right, node.byte});
    swap_node(*other, {left ? own.right : own.left, node.byte});
    const Pos first = left ? pos : *other;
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
  if (other && node_name(*other) == (is_left(node) ? own.canonical_right : own.canonical_left)) return;
  swap_node(pos, {own.small});
  create_entity(pos, get_node(pos));
}

void destruct(Pos pos) {
  const Node node = get_node(pos);
  const Family& own = family_of(node);
  kyr_util::close_forms_near(pos, form_name(own, pos));
  if (node.name == own.small) return;
  const auto both = pair_at(pos);
  if (!both) return;
  const Pos other = both->left == pos ? both->right : both->left;
  kyr_util::close_forms_near(other, form_name(own, other));
  swap_node(other, {own.small, node.byte});
  create_entity(other, get_node(other));
}

void open_small(Pos pos, const Node& node, Object clicker) {
  const Player player(clicker);
  if (!player || is_covered(pos)) return;
  const Family& own = family_of(node);
  const std::string& name = meta(pos).text("name");
  show_form(player, form_name(own, pos), chest_form(name.empty() ? own.small_title : Text(name), place(pos), "main"));
  own.on_open(pos, node);
  player_chest_open(player, pos, node);
}

bool blocks_double(Pos pos) { return !find_item(get_node(pos.above()).name) || is_covered(pos); }

void open_double(Pos pos, const Node& node, Object clicker) {
  const Player player(clicker);
  const auto both = pair_at(pos);
  if (!player || !both || blocks_double(both->left) || blocks_double(both->right)) return;
  const Family& own = family_of(node);
  const Pos other = both->left == pos ? both->right : both->left;
  std::string title = meta(pos).text("name");
  if (title.empty()) title = meta(other).text("name");
  using namespace kyr_formspec;
  const std::string left = place(both->left), right = place(both->right);
  show_form(player, form_name(own, pos),
            cat(container_form(title.empty() ? own.double_title : Text(title), 14.15), slots(left, "main", 0.375, 0.75, 9, 3), slots(right, "main", 0.375, 4.5, 9, 3),
                player_slots(14.15), "listring[current_player;main]listring[", place(pos), ";input]listring[current_player;main]listring[", left,
                ";main]listring[current_player;main]listring[", right, ";main]"));
  const Node left_node = get_node(both->left);
  own.on_open(pos, node);
  player_chest_open(player, both->left, left_node);
}

// A stack that arrives in the list "input" goes into both halves.
int room(Pos pos, const ItemStack& stack) {
  int free = 0;
  for (const ItemStack& in : inventory(pos).list("main")) free += in.empty() ? stack.stack_max() : in.same_kind(stack) ? in.free_space() : 0;
  return free;
}
int allow_put_half(Pos pos, Name list, int, const ItemStack& stack, Player player) {
  if (kyr_util::check_position_protection(pos, player)) return 0;
  const auto both = pair_at(pos);
  if (list != "input" || !both) return list == "input" ? 0 : stack.count;
  return std::min(stack.count, room(both->left, stack) + room(both->right, stack));
}
void distribute(Pos pos, ItemStack stack) {
  const auto both = pair_at(pos);
  if (!both) return;
  for (const Pos half : {both->left, both->right}) {
    Inventory& own = inventory(half);
    own.set("input", 1, {});
    for (int slot = 1; slot <= own.size("main") && !stack.empty(); ++slot) {
      ItemStack in = own.get("main", slot);
      if (in.empty() || !in.same_kind(stack)) continue;
      stack = in.add(stack);
      own.set("main", slot, in);
    }
  }
  for (const Pos half : {both->left, both->right}) stack = inventory(half).add("main", stack);
}

// Hoppers see both halves as one container, the left one first.
kyr_util::HopperSlot hopper_pull_double(Pos pos, Pos, Inventory& hopper, Name list) {
  const auto both = pair_at(pos);
  if (!both) return {};
  for (const Pos half : {both->left, both->right})
    if (const int slot = kyr_util::select_stack(inventory(half), "main", hopper, list)) return {&inventory(half), "main", slot};
  return {};
}
kyr_util::HopperSlot hopper_push_double(Pos pos, Pos, Inventory& hopper, Name list) {
  const auto both = pair_at(pos);
  if (!both) return {};
  for (const Pos half : {both->left, both->right})
    if (const int slot = kyr_util::select_stack(hopper, list, inventory(half), "main", {}, 1)) return {&inventory(half), "main", slot};
  return {};
}

Text or_else(Text given, const Text& otherwise) { return given.empty() ? otherwise : given; }
Name or_else(Name given, Name otherwise) { return given.empty() ? otherwise : given; }

}  // namespace

Text chest_texture(Name base, bool is_double) {
  if (!kyr_util::is_it_christmas()) return cat(base, ".png");
  return cat(base, is_double ? "_present.png^kyr_chests_noise_double.png" : "_present.png^kyr_chests_noise.png");
}

bool is_covered(Pos pos) {
  const ItemDef* above = find_item(get_node(pos.above()).name);
  return above && above->groups["opaque"] == 1;
}

std::string chest_form(Text title, const std::string& place, Name list) {
  using namespace kyr_formspec;
  return cat(container_form(title), slots(place, list, 0.375, 0.75, 9, 3), player_slots(), "listring[", place, ";", list, "]listring[current_player;main]");
}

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
      .fields = {_chest_entity_textures(texture), _chest_entity_sound(sound), _chest_entity_mesh(mesh), _chest_entity_animation_type(animation), on_rotate(simple_rotate)},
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
      .on_construct = [](Pos pos) { const Node node = get_node(pos); set_node(pos, {Name(cat(node.name, "_small")), node.byte}); },
  };
}

void register_chest(Name base_name, const ChestKind& kind) {
  const Name item = cat("kyr_chests:", base_name), canonical = cat("kyr_chests:", or_else(kind.canonical_basename, base_name));
  const auto named = [](Name base, const char* which) { return Name(cat(base, which)); };
  const Text title = or_else(kind.title.small, kind.desc);
  const Family own{canonical, named(item, "_small"), named(item, "_left"), named(item, "_right"), named(canonical, "_left"), named(canonical, "_right"),
                   title, or_else(kind.title.double_, Text(cat("Large ", title))), kind.on_open};
  const auto take_name = [](Pos pos, Object, ItemStack& stack) { meta(pos).set("name", stack.meta().text("name")); };

  ItemDef held = chest_item(kind.tiles.small);
  for (const Group& group : kind.groups) held.groups.set(group.name, group.rating);
  held.description = kind.desc;
  held.sounds = kind.sounds;
  held.after_place = take_name;
  const Fields help = {_tt_help(kind.tt_help), _doc_items_longdesc(kind.longdesc), _doc_items_usagehelp(kind.usagehelp), _doc_items_hidden(kind.hidden)};
  held.fields = help;
  register_node(item, held);

  const Name lid_sound = or_else(kind.lid_sound, "default_chest");
  const auto placed = [&](const Text& texture, const Box& box, int double_chest) {
    ItemDef def = placed_chest(texture, lid_sound);
    Groups groups = kind.groups;
    for (const Group& group : def.groups) groups.set(group.name, group.rating);
    groups.set("container", 2);
    if (double_chest) groups.set("double_chest", double_chest);
    def.groups = groups;
    def.sounds = kind.sounds;
    def.node_box = {box};
    def.drop = Name(cat("kyr_chests:", or_else(kind.drop, base_name)));
    def.on_construct = double_chest ? construct_half : construct_small;
    def.on_destruct = destruct;
    def.after_place = take_name;
    def.on_rightclick = double_chest ? open_double : open_small;
    kyr_util::guard_container(def, "chest", "to");
    kyr_util::spill_contents(def);
    // What lay in the list "input" would be lost with the next stack that arrives there.
    def.allow_move = [](Pos pos, Name, int, Name to, int, int count, Player player) { return kyr_util::check_position_protection(pos, player) || to == "input" ? 0 : count; };
    for (const FieldValue& field : {_kyr_hardness(kind.hardness), _kyr_blast_resistance(kind.hardness), family(own)}) def.fields.add(field);
    if (!kind.corvels.name.empty()) def.fields.add(kind.corvels);
    return def;
  };

  ItemDef small = placed(kind.tiles.small, {-0.4375, -0.5, -0.4375, 0.4375, 0.375, 0.4375}, 0);
  small.description = kind.desc;
  for (const FieldValue& field : help) small.fields.add(field);
  small.allow_put = [](Pos pos, Name list, int, const ItemStack& stack, Player player) { return kyr_util::check_position_protection(pos, player) || list == "input" ? 0 : stack.count; };
  register_node(own.small, small);

  const auto half = [&](Name name, const Box& box, int which) {
    ItemDef def = placed(kind.tiles.double_, box, which);
    def.allow_put = allow_put_half;
    def.on_put = [](Pos pos, Name list, int, const ItemStack& stack, Player player) {
      log_action(player.name(), " moves stuff to chest at ", pos);
      if (list == "input") distribute(pos, stack);
    };
    def.fields.set(on_rotate(screwdriver::disallow));
    def.fields.add(kyr_util::_kyr_hoppers_on_try_pull(hopper_pull_double));
    def.fields.add(kyr_util::_kyr_hoppers_on_try_push(hopper_push_double));
    if (which == 2) {
      def.groups.set("chest_entity", 0);
      for (const Name field : {"_chest_entity_textures", "_chest_entity_sound", "_chest_entity_mesh", "_chest_entity_animation_type"}) def.fields.remove(field);
    }
    register_node(name, def);
    doc::add_entry_alias("nodes", own.small, "nodes", name);
  };
  half(own.left, {-0.4375, -0.5, -0.4375, 0.5, 0.375, 0.4375}, 1);
  half(own.right, {-0.5, -0.5, -0.4375, 0.4375, 0.375, 0.4375}, 2);
}

void register_chests() {
  // Former versions left the items themselves in the world.
  register_load_action({
      .name = "kyr_chests:replace_old", .label = "Replace old chest nodes",
      .nodes = {"kyr_chests:chest", "kyr_chests:trapped_chest", "kyr_chests:trapped_chest_on", "kyr_chests:ender_chest", "group:old_shulker_box_node"}, .every_time = true,
      .action = [](Pos pos, const Node& node) {
        swap_node(pos, {Name(cat(node.name, "_small"))});
        find_or_create_entity(pos, get_node(pos));
        if (node.name == "kyr_chests:ender_chest") meta(pos).set("formspec", formspec_ender_chest());
        if (node.name != "kyr_chests:trapped_chest_on") return;
        log_action("[kyr_chests] Disabled active trapped chest on load: ", pos);
        chest_update_after_close(pos);
      },
  });
}

}  // namespace tarnwick::kyr_chests
