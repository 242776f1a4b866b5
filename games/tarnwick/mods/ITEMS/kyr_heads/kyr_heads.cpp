/*
 * Registers every head as a pair of nodes: one for the ground, whose byte holds one of sixteen
 * directions, and one ending in "_wall", whose byte names the wall it hangs at. place_head chooses
 * between the two, and rotate turns one into the other. Both get from one name to the other by
 * adding or cutting "_wall", so register_head has to register the two under the same base name.
 * update_angled brings heads of old worlds, which kept part of the angle in the name, to the
 * ground node with its direction in the byte.
 */
#include "kyr_armor/kyr_armor.h"
#include "kyr_heads/kyr_heads.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"
#include "screwdriver/screwdriver.h"

namespace tarnwick::kyr_heads {
namespace {

constexpr int quarter = 60, sixteenth = 15;  // the byte counts 1.5 degrees

// The node that was clicked gets its own right-click first. After that the side decides: 0 and 1
// are vertical and give a ground head, 2 to 5 give a wall head with the side as its byte.
Answer place_head(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || !find_item(node_name(pointed.under))) return {};
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  const Name held = stack.name;
  const int side = direction_wall(Vec(pointed.under - pointed.above));
  ItemStack head = stack;
  int byte = side;
  // Yaw in radians times 8/pi counts sixteenths of a turn: pi/2 gives 4 and byte 60. The mask
  // wraps 16 to 0 and -1 to 15, so the byte stays within 0 to 225.
  if (side >= 2) head.rename(cat(held, "_wall"));
  else byte = sixteenth * (static_cast<int>(std::lround(placer.yaw() * 8 / std::numbers::pi)) & 15);
  ItemStack rest = place_node(head, placer, pointed, byte).stack;
  // What is left of the stack may carry the wall name, which must not end up in the player's hand.
  rest.rename(held);
  return rest;
}

// By quarter turns: towards which wall a head looks away from.
constexpr int walls[] = {5, 2, 4, 3};

// Ground to wall rounds to the nearest quarter: byte 45 gives (45 + 30) / 60 = 1 and wall 2, byte
// 225 gives 4, wrapped to 0, and wall 5. The way back yields the full quarter, so a slanted head
// loses its slant after two turns.
std::optional<bool> rotate(Pos pos, const Node& head, Object user, int mode) {
  if (!user.is_player() || mode != screwdriver::ROTATE_AXIS) return {};
  const std::string name = head.name.str();
  if (name.ends_with("_wall")) {
    // A byte that is not in walls gives index 4, which the remainder turns into 0.
    const int turn = static_cast<int>(std::ranges::find(walls, int{head.byte}) - walls) % 4;
    set_node(pos, {name.substr(0, name.size() - 5), turn * quarter});
  } else {
    set_node(pos, {name + "_wall", walls[(head.byte + quarter / 2) / quarter % 4]});
  }
  return true;
}

// A window of the head's image, from that pixel on.
std::string window(const std::string& texture, int x, int y) {
  return cat("[combine:16x16:-", x, ",-", y, "=", texture);
}

ItemDef any_head() {
  return {
      .groups = {{"handy", 1}, {"head", 1}, {"deco_block", 1}, {"dig_by_piston", 1}},
      .sounds = kyr_sounds::node_sound_defaults({.footstep = {"default_hard_footstep", 0.3}}),
      .alpha = Alpha::opaque,
      .light_passes = true,
      .sunlight_passes = true,
      .ground_content = false,
      .fields = {_kyr_hardness(1), _kyr_blast_resistance(1), on_rotate(rotate)},
  };
}

// Rows that stop after the long description have an empty range_mob, and register_head then adds
// no range fields.
constexpr HeadDef heads[] = {
    {"zombie", "kyr_heads_zombie.png", "Zombie Head",
        "A zombie head is a small decorative block which resembles the head of a zombie. It can also be worn as a "
        "helmet, which reduces the detection range of zombies by 50%.",
        "mobs_yrm:zombie", 0.5},
    {"stalker", "kyr_heads_stalker.png", "Stalker Head",
        "A stalker head is a small decorative block which resembles the head of a stalker. It can also be worn as a "
        "helmet, which reduces the detection range of stalkers by 50%.",
        "mobs_yrm:stalker", 0.5},
    {"morvik", "kyr_heads_morvik.png", "Human Head",
        "A human head is a small decorative block which resembles the head of a human. It can also be worn as a helmet "
        "for fun, but does not offer any protection."},
    {"skeleton", "kyr_heads_skeleton.png", "Skeleton Skull",
        "A skeleton skull is a small decorative block which resembles the skull of a skeleton. It can also be worn as "
        "a helmet, which reduces the detection range of skeletons by 50%.",
        "mobs_yrm:skeleton", 0.5},
    {"wither_skeleton", "kyr_heads_wither_skeleton.png", "Wither Skeleton Skull",
        "A wither skeleton skull is a small decorative block which resembles the skull of a wither skeleton. It can "
        "also be worn as a helmet for fun, but does not offer any protection."},
};

// The old byte counted quarter turns the other way round, and the ending added sixteenths.
// "kyr_heads:zombie22_5" with byte 0 becomes "kyr_heads:zombie" with 240 - 15 = 225; "67_5" with
// byte 3 becomes 60 - 45 = 15.
void update_angled(Pos pos, const Node& old) {
  std::string name = old.name.str();
  const int facing = old.byte % 4;
  // Index 0 is left out because every name ends with the empty ending.
  for (const int angle : {1, 3, 2})
    if (const char* ending = FLOOR_DEGREES[angle]; name.ends_with(ending)) {
      name = name.substr(0, name.size() - std::strlen(ending));
      set_node(pos, {name, (4 - facing) * quarter - angle * sixteenth});
      return;
    }
  constexpr int plain[] = {0, 180, 120, 60};
  // Old and new ground heads share the plain name. New bytes are multiples of 15, so a value below
  // 4 is either an old quarter turn or 0, which stays 0.
  if (old.byte < 4) set_node(pos, {name, plain[facing]});
}

void load() {
  std::vector<Name> old_names;
  const auto add_old = [&](const std::string& name) {
    for (const char* ending : FLOOR_DEGREES) old_names.push_back(name + ending);
  };
  // Works on a copy, because the table is constant and the texts are translated here.
  for (HeadDef head : heads) {
    head.description = S(head.description.c_str());
    head.longdesc = S(head.longdesc.c_str());
    register_head(head);
    add_old(cat("kyr_heads:", head.name));
  }
  // The aliases below are needed for the angled names too: update_angled cuts them to
  // "kyr_heads:skarrow", which the alias leads on to the stalker.
  add_old("kyr_heads:skarrow");
  register_alias("kyr_heads:skarrow", "kyr_heads:stalker");
  register_alias("kyr_heads:skarrow_wall", "kyr_heads:stalker_wall");
  register_load_action({
      .name = "kyr_heads:heads_update_angled",
      .label = "Update angled heads",
      .nodes = old_names,
      .action = update_angled,
  });
}

const Module module{"kyr_heads", {.needs = {"kyr_armor", "kyr_sounds", "kyr_util", "screwdriver"}}, load};

}  // namespace

ItemDef deftemplate_floor() {
  ItemDef def = any_head();
  for (const Name group : {Name("armor"), Name("armor_head"), Name("non_combat_armor"), Name("non_combat_armor_head")})
    def.groups.add({group, 1});
  def.draw = Draw::mesh;
  def.mesh = "kyr_heads_floor.obj";
  def.byte_kind = ByteKind::degrees;
  def.selection_box = {FLOOR_BOX};
  def.collision_box = {FLOOR_BOX};
  def.on_place = place_head;
  def.on_secondary_use = kyr_armor::equip_on_use;
  def.fields.add(kyr_armor::_kyr_armor_element("head"));
  return def;
}

ItemDef deftemplate_wall() {
  ItemDef def = any_head();
  def.groups.add({"not_in_creative_inventory", 1});
  def.draw = Draw::boxes;
  def.byte_kind = ByteKind::wall_mounted;
  def.node_box.kind = Boxes::wall_mounted;
  // The three boxes put the head against the floor, the ceiling or a wall. place_head and rotate
  // give this node bytes 2 to 5, which use the side box.
  def.node_box.bottom = {FLOOR_BOX};
  def.node_box.top = {{-0.25, 0, -0.25, 0.25, 0.5, 0.25}};
  def.node_box.side = {{-0.5, -0.25, -0.25, 0, 0.25, 0.25}};
  def.fields.add(_doc_items_create_entry(false));
  return def;
}

void register_head(const HeadDef& head) {
  const Name name = cat("kyr_heads:", head.name);
  ItemDef floor = deftemplate_floor();
  floor.description = head.description;
  floor.tiles = {head.texture};
  floor.fields.add(_doc_items_longdesc(head.longdesc));
  floor.fields.add(kyr_armor::_kyr_armor_texture(head.texture));
  if (!head.range_mob.empty()) {
    floor.fields.add(kyr_armor::_kyr_armor_mob_range_mob(head.range_mob));
    floor.fields.add(kyr_armor::_kyr_armor_mob_range_factor(head.range_factor));
  }
  // The leading colon lets a mod register a name that does not begin with its own, so other mods
  // can call register_head as well.
  register_node(cat(":", name), floor);

  const std::string image = head.texture.str(), front = window(image, 36, 0);
  // Six faces cut from the one head image. The last lays a second copy over the first, so that
  // image pixel (44, 0) lands at (0, 8) and the lower half of the tile shows the image's top rows
  // again.
  std::vector<Tile> tiles{window(image, 36, 4), window(image, 52, 4), window(image, 40, 4), window(image, 32, 4),
      cat("(", front, ")^[transformR180"), cat("[combine:16x16:-36,0=", image, ":-44,8=", image)};
  for (int i = 0; i < 4; ++i) tiles[i].align_world = true;
  ItemDef wall = deftemplate_wall();
  wall.tiles = tiles;
  wall.short_description = head.description;
  // Digging a wall head gives the ground head, the one that place_head can put up either way.
  wall.drop = name;
  register_node(cat(":", name, "_wall"), wall);
}

}  // namespace tarnwick::kyr_heads
