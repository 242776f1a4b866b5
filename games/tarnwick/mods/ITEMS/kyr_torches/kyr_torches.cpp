// kyr_torches.cpp: torches stand on blocks and hang at walls, but never from ceilings.
#include "doc/doc.h"
#include "kyr_particles/kyr_particles.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_torches/kyr_torches.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_torches {
namespace {

// The byte tells which side the torch is fixed to; 2 to 5 are the walls.
enum { ceiling = 0, floor = 1 };  // wall-mounted bytes

// These hold a torch on top and at their sides, those in top_supports on top alone.
constexpr Name full_supports[] = {"kyr_core:ice", "kyr_nether:soul_sand", "kyr_mobspawners:spawner", "kyr_core:barrier",
    "kyr_end:chorus_flower", "kyr_end:chorus_flower_dead", "group:glass", "group:solid,opaque"};
constexpr Name top_supports[] = {
    "kyr_end:dragon_egg", "kyr_portals:end_portal_frame_eye", "group:wall", "group:anvil", "group:pane"};

// The order matters: unknown nodes and ceilings are refused before anything else, and full
// supports are settled before the floor is looked at. A piston that matches them is therefore
// refused on top as well.
bool supports(const Node& node, int side) {
  const ItemDef* def = find_item(node.name);
  if (!def || side == ceiling) return false;
  if (def->buildable_to) return true;
  if (matches(node.name, full_supports)) return !group(node, "piston");
  return side == floor &&
         (matches(node.name, top_supports) || group(node, "fence") == 1 || group(node, "slab_top") == 1 ||
             (group(node, "stair") == 1 && node.byte >= 20));
}

// The node that was clicked may use the click itself before a torch is placed. Refusals after that
// hand the stack back unchanged.
Answer place_torch(ItemStack& stack, Object placer, const Pointed& pointed, Name standing) {
  if (pointed.kind != Pointed::node || !find_item(node_name(pointed.under))) return {};
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  // Points from the torch to its support: a click on the top of a block gives {0, -1, 0}, which is
  // floor.
  const int side = direction_wall(Vec(pointed.under - pointed.above));
  if (!supports(get_node(pointed.under), side)) return stack;
  // The player carries the standing torch, while a wall needs the other node. A copy is renamed
  // for the placing and gets its old name back afterwards, or the rest of the stack would turn
  // into wall torches.
  const Name held = stack.name;
  ItemStack torch = stack;
  torch.rename(side == floor ? standing : Name(cat(standing, "_wall")));
  Placed placed = place_node(torch, placer, pointed, side);
  placed.stack.rename(held);
  // Sounds only if a node was really placed.
  if (const Sound& sound = item_def(held).sounds.place; placed.pos && !sound.name.empty())
    play_sound({sound.name, 1.0}, {.pos = Vec(pointed.under)}, true);
  return placed.stack;
}

// Two corners of a box, relative to the middle of the node.
struct Place {
  Vec low, high;
};
// Where it burns, by the side that the torch is fixed to.
std::optional<Place> flame_place(const Node& torch) {
  if (group(torch, "torch") == 1) return Place{{-0.1, 0.05, -0.1}, {0.1, 0.15, 0.1}};
  // The flame leans towards the wall: bytes 2 and 3 are +x and -x, 4 and 5 are +z and -z. A wall
  // torch with another byte gets no place, and show_flames then does nothing.
  switch (torch.byte) {
    case 2: return Place{{0.2, 0.24, -0.1}, {0.38, 0.34, 0.1}};
    case 3: return Place{{-0.38, 0.24, -0.1}, {-0.2, 0.34, 0.1}};
    case 4: return Place{{-0.1, 0.24, 0.2}, {0.1, 0.34, 0.38}};
    case 5: return Place{{-0.1, 0.24, -0.38}, {0.1, 0.34, -0.2}};
    default: return {};
  }
}

// Runs when a torch is built and again whenever its part of the map is loaded, so it must be able
// to replace its own spawners.
void show_flames(Pos pos) {
  const Node torch = get_node(pos);
  const auto place = flame_place(torch);
  if (!place) return;
  kyr_particles::delete_node_particlespawners(pos);  // those of the last time that it was loaded
  kyr_particles::add_node_particlespawner(pos,
      {
          .pos = {Vec(pos) + place->low, Vec(pos) + place->high},
          .velocity = {{-0.01, 0, -0.01}, {0.01, 0.1, 0.01}},
          .life = {0.3, 0.6},
          .size = {0.7, 2},
          .amount = 8,
          .seconds = 0,
          .texture = group(torch, "flame_type") == 2 ? "kyr_particles_soul_fire_flame.png" : "kyr_particles_flame.png",
          .glow = item_def(torch).light_source,
      },
      "low");
  const bool standing = group(torch, "torch") == 1;
  // The flames above get positions in the world, but the smoke gets its range relative to pos, so
  // Vec(pos) must not be added here.
  kyr_particles::spawn_smoke(pos, "torch",
      {
          .pos = standing ? Range{{-1.0 / 16, 0.04, -1.0 / 16}, {1.0 / 16, 0.06, 1.0 / 16}}
                          : Range{place->low, place->high},
          .velocity = {{0, 0.5, 0}, {0, 0.6, 0}},
          .life = {0, 2},
          .size = 1.5,
          .amount = 0.5,
      });
}

void load() {
  // on_construct covers torches that are newly built; this covers those already in the map. The
  // group is set for torches with particles, so others are passed over.
  register_load_action({
      .name = "kyr_torches:flames",
      .label = "Torch flame particles",
      .nodes = {"group:torch_particles"},
      .every_time = true,
      .action = [](Pos pos) { show_flames(pos); },
  });
  register_torch({
      .name = "torch",
      .description = S("Torch"),
      .doc_items_longdesc =
          S("Torches are light sources which can be placed at the side or on the top of most blocks."),
      .doc_items_hidden = false,
      .icon = "default_torch_on_floor.png",
      .tiles = {Tile("default_torch_on_floor_animated.png", 16, 16, 3.3)},
      .groups = {{"dig_immediate", 3}, {"deco_block", 1}},
      .sounds = kyr_sounds::node_sound_wood_defaults(),
      .particles = true,
  });
  register_shaped("kyr_torches:torch 4", {{"group:coal"}, {"kyr_core:stick"}});
}

const Module module{"kyr_torches", {.needs = {"kyr_particles", "kyr_sounds", "kyr_util", "doc"}}, load};

}  // namespace

// Makes two nodes of one description: the standing torch, which is also the item that players
// hold, and its "_wall" twin. The names start with the module that is loading, so call it from a
// load function. Both share def until the standing one is copied from it, and the changes after
// that concern the wall.
void register_torch(const Torch& torch) {
  const Name standing = cat(loading_module(), ":", torch.name), wall = cat(standing, "_wall");
  Groups groups = torch.groups;
  // Set after the caller's groups were copied, so these values win.
  for (const Name group :
      {Name("attached_node"), Name("torch"), Name("dig_by_water"), Name("destroy_by_lava_flow"), Name("dig_by_piston")})
    groups.set(group, 1);
  if (torch.particles) groups.set("torch_particles", 1);
  groups.set("flame_type", torch.flame_type);
  ItemDef def{
      .groups = groups,
      .sounds = torch.sounds,
      .placement_prediction = Text(""),
      .draw = Draw::mesh,
      .tiles = torch.tiles,
      .alpha = Alpha::clip,
      .byte_kind = ByteKind::wall_mounted,
      .light_passes = true,
      .sunlight_passes = true,
      .light_source = torch.light,
      .walkable = false,
      .ground_content = false,
      .drop = torch.drop.kind == Drop::itself ? Drop(standing) : torch.drop,
      .fields = {on_rotate({})},
  };
  def.selection_box.kind = Boxes::wall_mounted;
  // There is a box for the floor and one for walls, but none for ceilings, where supports allows
  // no torch.
  def.selection_box.bottom = {{-2.0 / 16, -0.5, -2.0 / 16, 2.0 / 16, 1.0 / 16, 2.0 / 16}};
  def.selection_box.side = {{-0.5, -0.3, -0.1, -0.2, 0.325, 0.1}};
  if (torch.particles) {
    def.on_construct = show_flames;
    def.on_destruct = [](Pos pos) { kyr_particles::delete_node_particlespawners(pos); };
  }

  ItemDef item = def;
  item.description = torch.description;
  item.inventory_image = item.wield_image = torch.icon;
  item.mesh = torch.mesh_floor.empty() ? Text("kyr_torches_torch_floor.obj") : torch.mesh_floor;
  // standing is captured by value because the handler outlives this call. The wall node gets no
  // such handler.
  item.on_place = [standing](ItemStack& stack, Object placer, const Pointed& pointed) {
    return place_torch(stack, placer, pointed, standing);
  };
  if (!torch.doc_items_longdesc.empty()) item.fields.add(_doc_items_longdesc(torch.doc_items_longdesc));
  if (!torch.doc_items_usagehelp.empty()) item.fields.add(_doc_items_usagehelp(torch.doc_items_usagehelp));
  // Left out unless the caller decided it, so an explicit false is still passed on.
  if (torch.doc_items_hidden) item.fields.add(_doc_items_hidden(*torch.doc_items_hidden));
  if (torch.doc_items_create_entry) item.fields.add(_doc_items_create_entry(*torch.doc_items_create_entry));
  register_node(standing, item);

  def.short_description = torch.description;
  // flame_place and show_flames tell the two apart by this: 1 stands, 2 hangs.
  def.groups.set("torch", 2);
  def.mesh = torch.mesh_wall.empty() ? Text("kyr_torches_torch_wall.obj") : torch.mesh_wall;
  register_node(wall, def);
  // Leads the wall node to the help entry of the standing torch, as it has no help texts of its
  // own.
  doc::add_entry_alias("nodes", standing, "nodes", wall);
}

}  // namespace tarnwick::kyr_torches
