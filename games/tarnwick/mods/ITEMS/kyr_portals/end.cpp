// end.cpp: twelve frames with eyes around nine nodes open the way to the End. Its own portal leads back.
#include "doc/doc.h"
#include "engine/mapgen/mapgen.h"
#include "kyr_achievements/kyr_achievements.h"
#include "kyr_credits/kyr_credits.h"
#include "kyr_portals/parts.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_spawn/kyr_spawn.h"
#include "kyr_structures/kyr_structures.h"
#include "kyr_util/kyr_util.h"
#include "kyr_worlds/kyr_worlds.h"

namespace tarnwick::kyr_portals {
namespace {

constexpr Name end_portal = "kyr_portals:portal_end", frame = "kyr_portals:end_portal_frame",
               with_eye = "kyr_portals:end_portal_frame_eye", eye = "kyr_end:ender_eye";

// x and z are offsets from the corner of the 5×5 square around the ring, and facing is the
// parameter byte that the frame there must have.
struct Place {
  int x, z, facing;
};
// The ring is the rim of that square without its four corners, three frames a side. All of them
// face inward: those at x = 0 have facing 1, those at x = 4 have facing 3.
constexpr Place ep_scheme[] = {{0, 1, 1}, {0, 2, 1}, {0, 3, 1}, {1, 4, 2}, {2, 4, 2}, {3, 4, 2}, {4, 3, 3}, {4, 2, 3},
    {4, 1, 3}, {3, 0, 0}, {2, 0, 0}, {1, 0, 0}};

struct State {
  // True while a chain of check_platform calls is under way, so that a second traveller does not
  // start another.
  bool checks_platform = false;
};
PerGame<State> state;

// The corner of the nine nodes inside a finished ring.
std::optional<Pos> check_end_portal_frame(Pos pos) {
  // The given frame may be any of the twelve, so each place is tried as its own. A frame at (10,
  // 5, 20) taken as {4, 2, 3} puts the corner at (6, 5, 18), and the nodes inside would begin at
  // (7, 5, 19).
  for (const Place& own : ep_scheme) {
    const Pos corner = pos - Pos{own.x, 0, own.z};
    const auto fits = [&](const Place& place) {
      const Node node = get_node(corner + Pos{place.x, 0, place.z});
      // A frame without its eye, or one turned the wrong way, spoils the ring.
      return node.name == with_eye && node.byte == place.facing;
    };
    if (std::ranges::all_of(ep_scheme, fits)) return corner + Pos{1, 0, 1};
  }
  return {};
}

std::vector<Pos> area_inside(Pos corner) {
  std::vector<Pos> all;
  for (int x = 0; x < 3; ++x)
    for (int z = 0; z < 3; ++z) all.push_back(corner + Pos{x, 0, z});
  return all;
}

// Called after an eye is set and after a frame is placed, since a frame that already holds its eye
// can finish the ring too. The world must show the change by then, because the check reads the
// nodes themselves.
bool open_if_finished(Pos pos) {
  const auto inside = check_end_portal_frame(pos);
  if (!inside) return false;
  play_sound({"kyr_portals_open_end_portal", 0.8}, {}, true);
  for (const Pos place : area_inside(*inside)) {
    kyr_structures::clear_place(place);
    set_node(place, {end_portal});
  }
  return true;
}

Answer place_eye(ItemStack& stack, Object user, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, user, pointed)) return clicked;
  const Pos pos = pointed.under;
  const Node node = get_node(pos);
  // A frame that holds an eye has another name, so a second eye is refused here and not used up.
  if (node.name != frame || kyr_util::check_position_protection(pos, user)) return stack;
  // The byte is carried over, as the ring check compares the facing.
  set_node(pos, {with_eye, node.byte});
  doc::mark_entry_as_revealed(user.name(), "nodes", frame);
  play_sound({"default_place_node_hard", 0.5}, {.pos = Vec(pos), .distance = 16}, true);
  if (!is_creative(user.name())) stack.take();
  if (open_if_finished(pos)) doc::mark_entry_as_revealed(user.name(), "nodes", end_portal);
  return stack;
}

// The platform in the End

// What players have set up there stays.
bool may_replace(Name node) { return node == "air" || node == "kyr_end:end_stone"; }

// Covers 5×5 nodes in three layers: obsidian at the height of middle and two cleared layers above
// it. Obsidian is not replaceable, so calling this again fills gaps and leaves the rest alone.
void build_end_portal_destination(Pos middle) {
  for (int x = -2; x <= 2; ++x)
    for (int y = 0; y <= 2; ++y)
      for (int z = -2; z <= 2; ++z) {
        const Pos pos = middle + Pos{x, y, z};
        if (may_replace(get_node(pos).name) && kyr_structures::clear_place(pos) && !y) set_node(pos, {obsidian});
      }
}

// Until it stands, or somebody has built something of their own in its middle.
void check_platform(Pos middle) {
  const auto node = find_node(middle);
  // The platform's own obsidian ends the chain as well, as it is neither air nor end stone. The
  // flag is cleared so that a later arrival can start a new one.
  if (node && !may_replace(node->name)) {
    state->checks_platform = false;
    return;
  }
  if (node) build_end_portal_destination(middle);
  // Without a node yet, the next try comes after 1. After building it comes after 2 and finds out
  // whether the obsidian is still there; if it is gone, the platform is built again.
  after(node ? 2 : 1, [middle] { check_platform(middle); });
}
void check_and_build_end_portal_destination(Pos middle) {
  if (std::exchange(state->checks_platform, true)) return;
  check_platform(middle);
}

// Holds what both frames share. The caller changes the copy for the one with an eye.
ItemDef frame_def(Text description) {
  return {
      .description = description,
      .groups = {{"creative_breakable", 1}, {"deco_block", 1}, {"end_portal_frame", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .draw = Draw::boxes,
      .tiles = {"kyr_portals_endframe_top.png", "kyr_portals_endframe_bottom.png", "kyr_portals_endframe_side.png"},
      .alpha = Alpha::opaque,
      .byte_kind = ByteKind::facing,
      .light_passes = true,
      .light_source = 1,
      .ground_content = false,
      .node_box = {{-0.5, -0.5, -0.5, 0.5, 0.3125, 0.5}},
      .after_place =
          [](Pos pos) {  // to the one who places it
            const Node node = get_node(pos);
            // Half a turn, so byte 1 becomes 3, and the result stays within the 0 to 3 that
            // ep_scheme uses. It has to come before open_if_finished, which compares the facing.
            swap_node(pos, {node.name, (node.byte + 2) % 4});
            open_if_finished(pos);
            return false;
          },
      .fields = {_kyr_hardness(-1), _kyr_blast_resistance(36'000'000), _tt_help(S("Used to construct end portals")),
          on_rotate({})},
  };
}

void register_end_nodes() {
  const Text picture = "kyr_portals_end_portal.png";
  const Text unfinished = S("NOTE: The End dimension is currently incomplete and might change in future versions.");
  register_node(end_portal,
      ItemDef{
          .description = S("End Portal"),
          .groups = {{"portal", 1}, {"not_in_creative_inventory", 1}, {"disable_jump", 1}, {"catches_falling", 1}},
          .draw = Draw::boxes,
          .tiles = {Tile(picture, 16, 16, 1), Tile(picture, 16, 16, 6), "blank.png"},
          .alpha = Alpha::blend,
          .tint = 0xC0000000,
          .light_passes = true,
          .sunlight_passes = true,
          .light_source = 14,
          .walkable = false,
          .pointable = false,
          .diggable = false,
          .ground_content = false,
          .node_box = {{-0.5, -0.5, -0.5, 0.5, 0.25, 0.5}},
          .collision_box = {{-0.5, -0.5, -0.5, 0.5, -0.4375, 0.5}},
          .drop = nothing,
          .after_destruct =
              [](Pos pos) {
                // Each portal node removed here runs the same code for its own neighbours, so the
                // loss of one takes the whole sheet. It comes to an end because the node it runs
                // for is gone by then.
                for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}})
                  if (node_name(pos + side) == end_portal) remove_node(pos + side);
              },
          .fields = {_kyr_hardness(-1), _kyr_blast_resistance(3'600'000), _tt_help(S("Used to construct end portals")),
              _doc_items_longdesc(
                  S("An End portal teleports creatures and objects to the mysterious End dimension (and back!).")),
              _doc_items_usagehelp(S(
                  "Entering an End portal in the Overworld teleports you to a fixed position in the "
                  "End dimension and creates a 5×5 obsidian platform at your destination. End "
                  "portals in the End will lead back to your spawn point in the Overworld."))},
      });
  ItemDef empty = frame_def(S("End Portal Frame"));
  const Text longdesc =
      S("End portal frames are used in the construction of End portals. Each block has a socket for an eye of ender.");
  empty.fields.add(_doc_items_longdesc(cat(longdesc, "\n", unfinished)));
  empty.fields.add(_doc_items_usagehelp(S(
      "To create an End portal, you need 12 end portal frames and 12 eyes of ender. The end portal frames have to be "
      "arranged around a horizontal 3×3 area with each block facing inward. Any other arrangement will "
      "fail.\n\nPlace an eye of ender into each block. The end portal appears in the middle after placing the final "
      "eye.\n\nOnce placed, an eye of ender can not be taken back.")));
  register_node(frame, empty);

  ItemDef full = frame_def(S("End Portal Frame with Eye of Ender"));
  // This replaces the whole list from frame_def, so the shared groups are repeated.
  full.groups = {{"creative_breakable", 1}, {"deco_block", 1}, {"comparator_signal", 15}, {"end_portal_frame", 2},
      {"not_in_creative_inventory", 1}};
  full.tiles = {"kyr_portals_endframe_top.png^[lowpart:75:kyr_portals_endframe_eye.png",
      "kyr_portals_endframe_bottom.png", "kyr_portals_endframe_eye.png^kyr_portals_endframe_side.png"};
  full.node_box = {{-0.5, -0.5, -0.5, 0.5, 0.3125, 0.5}, {-0.25, 0.3125, -0.25, 0.25, 0.5, 0.25}};
  // The ring is recognised only while it is complete, so this must run before the frame
  // disappears; after_destruct would be too late. The name is checked for each place because the
  // first removal may already have taken the others along.
  full.on_destruct = [](Pos pos) {
    if (const auto inside = check_end_portal_frame(pos))
      for (const Pos place : area_inside(*inside))
        if (node_name(place) == end_portal) remove_node(place);
  };
  full.fields.add(_doc_items_create_entry(false));
  register_node(with_eye, full);
  doc::add_entry_alias("nodes", frame, "nodes", with_eye);
}

// Runs after the teleport, once for each player in the party. Those who leave the End are shown
// the credits, and those who arrive are turned to a fixed direction.
void welcome(Player player, Vec target, bool leaves_end) {
  kyr_achievements::unlock(player.name(), "kyr:enterEndPortal");
  if (leaves_end) kyr_credits::show(player);
  else player.set_look(M_PI / 2, player.look_pitch());
  kyr_worlds::dimension_change(player, kyr_worlds::pos_to_dimension(target));
  play_sound({"kyr_portals_teleport", 0.5}, {.pos = target, .distance = 16}, true);
}

}  // namespace

// Whoever sits on something comes along with it, to where that player belongs.
void end_teleport(Object object, std::optional<Vec> from) {
  if (!from) from = object.find_pos();
  if (!object || !from) return;
  // From here on the seat stands for the whole party: it is what gets moved, and the players on it
  // are collected just for their welcome.
  if (const Object seat = object.parent()) object = seat;
  std::vector<Player> travellers;
  for (const Object rider : object.children())
    if (rider.is_player()) travellers.push_back(rider);
  if (object.is_player()) travellers.push_back(object);

  const bool leaves = kyr_worlds::pos_to_dimension(*from) == "end";
  Vec target;
  // With several players on board, the spawn point of the first in the list counts for all.
  // Without a player, the world spawn is used.
  if (leaves) {
    target =
        travellers.empty() ? kyr_spawn::get_world_spawn_pos() : kyr_spawn::get_player_spawn_pos(travellers.front()).pos;
  } else {
    const Pos platform = vars().mg_end_platform_pos;
    // Not generated yet. The margin of 3 takes in the whole platform, which reaches 2 nodes to
    // each side and 2 up.
    if (load_node(platform).name == "ignore") emerge(platform - Pos{3, 3, 3}, platform + Pos{3, 3, 3});
    // Built at once, so that there is ground for the traveller now. The call after it keeps watch
    // over the platform later and does nothing if a watch is already running.
    build_end_portal_destination(platform);
    check_and_build_end_portal_destination(platform);
    // Nodes are centred on whole coordinates, so half a node up is the surface of the obsidian.
    target = place_to_stand(Vec(platform) + Vec{0, 0.5, 0});
  }
  // The pets are gathered while the object is still at its starting point, before the teleport
  // changes what is around it.
  const std::vector<Object> pets = pets_with(object);
  teleport(object, target);
  for (const Object pet : pets) teleport(pet, target);
  for (const Player player : travellers) welcome(player, target, leaves);
}

// Tries the four directions one step out, then two, so the nearest place wins. From an edge node
// of the nine, the opposite frame is 3 away and the ground behind it 4, so the search gets past
// the ring. If nothing is found, the portal's own position comes back.
Vec place_outside(Vec portal) {
  constexpr int farthest = 4;
  for (int far = 1; far <= farthest; ++far)
    for (const Vec side : {Vec{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}})
      if (const Vec place = place_to_stand(portal + side * far, 1); node_name(node_at(place)) != end_portal)
        return place;
  return portal;
}

// An animal that waits for its owner would fall through it into what lies below.
void end_portal_teleport(Pos pos) {
  // The radius also catches bodies beside the portal, so the node each one stands in is looked up
  // as well.
  for (const Object object : objects_near(Vec(pos), 1)) {
    Vec at = object.pos();
    // Feet within the sheet lie below the middle of the node or little above it. With a portal at
    // height 10, feet at 9.5 are raised to 10 and count, while feet at 10.2 go to 11 and do not.
    at.y = std::ceil(at.y);
    if (node_name(node_at(at)) != end_portal) continue;
    const bool leaves = kyr_worlds::pos_to_dimension(at) == "end";
    // The first case that fits wins: an animal goes to its owner, one that may not change
    // dimension is set down beside the portal, and the rest travel.
    if (const Player owner = owner_beside(object)) teleport(object, place_to_stand(owner.pos()));
    else if (stays_here(object, leaves ? "overworld" : "end")) teleport(object, place_outside(at));
    else end_teleport(object, at);
  }
}

void load_end() {
  register_end_nodes();
  // The eye is defined elsewhere and must be registered before load_end runs.
  edit_item(eye).on_place = place_eye;
  register_periodic({
      .label = "End portal teleportation",
      .nodes = {end_portal},
      .interval = 0.1,
      .action = [](Pos pos) { end_portal_teleport(pos); },
  });
}

}  // namespace tarnwick::kyr_portals
