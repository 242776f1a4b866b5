/*
 * Checks the nodes of rooms in running games, from their names and recipes to what portals, water
 * and crates do with players. Each Test pairs a sentence about the expected behaviour with a
 * function that starts its own Game, so nothing built in one test is left for the next. Typically
 * a place is loaded with force_node, nodes are set there, a Hand acts for a named player, and the
 * game runs on for a moment because portals work in its steps. SAME and CHECK then look at the
 * nodes, positions or inventories that result.
 */
#include "testing/levels.h"
#include "zadevarur/br_core.h"
#include "zadevarur/nodes/loot.h"
#include "zadevarur/nodes/nodes.h"
#include "zadevarur/nodes/rifts.h"

namespace lumquist::br_core {
namespace {

// The tests that build here call force_node on it before they set a node.
constexpr Pos here{0, 600, 0};

// All that rooms are drawn with is there.
const Test names{
    "every colour comes in all materials, and rooms name only what exists", [] {
      const Game game(with_levels());
      int count = 0;
      for (const ItemDef* def : all_items()) count += def->name.starts_with("br_core:") && def->kind == ItemKind::node;
      // The 797 are 12 colours times 65, plus 17 base nodes. A colour has 8 families of a block
      // with five shapes, which is 48, then ceiling tiles, 4 skirted walls, a pipe connector and
      // 11 decals. A new colour or family changes this sum.
      SAME(count, 797 + 67 + 2 + 9 + 12);  // surfaces, fixtures, water, portals, loot
      std::set<Name> drawn;
      // Going through a set reads a biome once for each level, however often the level lists it.
      for (const auto& [_, level] : level())
        for (const LevelBiomeDefinition* const biome : std::set(level.biome.begin(), level.biome.end()))
          for (const BiomeSchematicEntry& entry : biome->schems)
            for (const auto& cell : read_schematic(entry.name)->cells) {
              // The two strings differ, so this SAME fails on purpose and reports which schematic
              // holds which unknown name. Cells without a name are passed over.
              if (!cell.name.empty() && !find_item(cell.name)) SAME(entry.name, cell.name);
              drawn.insert(cell.name);
            }
      // The check the other way round: these fixtures must occur in at least one schematic,
      // otherwise the name of the absent one is reported.
      for (const char* fixture : {"portal_0", "portal_1", "portal_1_invis", "portal_2", "catwalk_stair", "handrail",
               "sign_exit", "sign_x", "sign_phone", "sign_no_entry", "fire_alarm", "power_socket", "skirting_0",
               "door_handle_0_outer", "door_handle_1", "doorframe_0", "ceiling_light_1", "ceiling_light_3",
               "emergency_light_0", "emergency_light_1", "decal_yellow_1", "invis_light_14"})
        if (!drawn.contains(cat("br_core:", fixture))) SAME(fixture, "seen in some room");
      SAME(item_def("br_core:ceiling_tiles_0").name, "br_core:ceiling_tiles_yellow");
      SAME(item_def("br_core:concrete_red_ls_slab").description, "br_core:concrete_red slab");
      const auto crafted = [](const char* from) {
        return craft_result(Method::normal, 1, {ItemStack(from)}).output.to_text();
      };
      SAME(crafted("br_core:wallpaper_red_2"), "br_core:wallpaper_red_2_skirting");
      // Dirty concrete has a skirting variant but no recipe, so crafting gives an empty stack.
      SAME(crafted("br_core:concrete_dirty_red"), "");
      CHECK(!find_item("br_core:ceiling_tiles_red_slab"));
    }};

const Test doors{
    "a door frame closes the opening between walls, and handles sit where they are put", [] {
      Game game(with_levels());
      force_node(here);
      set_node(here, {"br_core:doorframe_0"});
      // Standing alone, the frame has no boxes. It gets its four once there are walls on both
      // sides along x, although they are set after it.
      SAME(node_boxes(here).size(), 0);
      set_node(here + Pos{1, 0, 0}, {"br_core:concrete_grey"});
      set_node(here - Pos{1, 0, 0}, {"br_core:concrete_grey"});
      SAME(node_boxes(here).size(), 4);

      Hand anna(game, "anna");
      game.run(0.5);
      anna.go(Vec(here) - Vec{0, 0.5, 2}).slot(2);
      for (const bool special : {false, true}) {
        // Controls takes a bit mask, so the number of the key has to be shifted into its bit.
        anna.keys(special ? Controls{1 << static_cast<int>(Key::aux1)} : Controls{});
        game.run(0.1);
        anna.go(Vec(here) - Vec{0, 0.5, 2}).holds("br_core:door_handle_0").aim(here + Pos{1, 0, 0}, {0, 0, -1}).place();
        // The handle is put against the -z face of the right-hand wall, so it lands one node in
        // front of that wall, not in the frame.
        const Pos at = here + Pos{1, 0, -1};
        SAME(node_name(at), special ? "br_core:door_handle_0_outer" : "br_core:door_handle_0");
        // A facing byte holds the axis times four plus a turn of 0 to 3. Axis 2 means 8 to 11, a
        // base towards -z, with any turn allowed.
        CHECK(get_node(at).byte / 4 == 2);
        // Both forms give back the same item, so the outer one never ends up in an inventory by
        // digging.
        SAME(node_drops(get_node(at))[0].name, "br_core:door_handle_0");
        remove_node(at);
      }
    }};

const Test water{
    "only the top layer of a pool shows a surface", [] {
      Game game(with_levels());
      force_node(here);
      for (int y = 0; y < 3; ++y)
        set_node(here.above(y), {y == 2 ? "br_core:water_source_top" : "br_core:water_source"});
      Hand anna(game, "anna");
      game.run(0.5);
      anna.go(Vec(here.above(3)));
      CHECK(!refuses([&] { anna.aim(here.above(2), {0, 1, 0}); }));
      dig_at(here.above(2), anna.player());
      remove_node(here.above(2));
      // The layer below becomes the surface only after the game has run, while the lowest one has
      // water above it and stays plain.
      game.run(0.5);
      SAME(node_name(here.above(1)), "br_core:water_source_top");
      SAME(node_name(here), "br_core:water_source");
      // The water above has to be there first. The top piece set below it is then turned into
      // plain water at once, without a step in between.
      set_node(here.above(2), {"br_core:water_source"});
      set_node(here.above(1), {"br_core:water_source_top"});
      SAME(node_name(here.above(1)), "br_core:water_source");
    }};

const Test building{
    "who builds digs water and fog, and places things on them", [] {
      for (const char* thing : {"br_core:water_source", "br_core:water_source_top", "br_core:fog_blue"}) {
        Game game(with_levels({{"creative_mode", "true"}}));
        Hand anna(game, "anna");
        game.run(0.5);
        force_node(here);
        set_node(here, {thing});
        // Placing against the upper face must put the carpet above the liquid. If the liquid could
        // be built into, the carpet would replace it and the next check would find nothing there.
        anna.go(Vec(here) + Vec{0, 2, 2}).slot(2).holds("br_core:carpet_0").aim(here, {0, 1, 0}).place();
        SAME(node_name(here.above()), "br_core:carpet_0");
        remove_node(here.above());
        anna.slot(3).aim(here, {0, 1, 0});
        CHECK(anna.dig() && node_name(here) == "air");
      }
    }};

const Test out_of_portals{
    "a portal leads to a place with room, not into a wall", [] {
      Game game("lumquist");
      Hand anna(game, "anna");
      for (int i = 0; i < 30; ++i)
        for (const Name portal : {"br_core:portal_0", "br_core:portal_1", "br_core:portal_2"}) {
          // Taken anew in each round, since the player has moved. The portal stands one node above
          // the feet, where step_rifts looks for it.
          const Pos head = node_at(anna.player().pos()).above();
          set_node(head, {portal});
          anna.wait(0.3);
          set_node(head, {"air"});
          // The portal's name is in both values, so a failure says which of the three led into a
          // wall.
          SAME(values(portal, has_place(anna.player().pos()) ? "room" : "a wall"), values(portal, "room"));
          anna.wait(1);
        }
    }};

const Test not_down_shafts{
    "a portal to the high halls leads to one of their floors, and not down to the ground between them", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      game.run(0.5);
      // Arrival places are drawn at random, hence the many rounds.
      for (int i = 0; i < 40; ++i) {
        anna.say("/level 17");
        anna.wait(3);
        const Pos head = node_at(anna.player().pos()).above();
        set_node(head, {"br_core:portal_0"});
        anna.wait(0.3);
        set_node(head, {"air"});
        anna.wait(4);
        SAME(get_level(anna.player().pos()), 31);
        // The level alone isn't enough, as the ground between the halls belongs to it too. The
        // height must be less than 11 below the arrival height.
        CHECK(anna.player().pos().y > br_spawn::get_level_y(31) - 11);
      }
    }};

const Test out_of_walls{
    "a portal over a thick wall leads to the room beside it", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      game.run(0.5);
      const Pos door{300, level_bottom(5) + 100, 0};
      const int floor = static_cast<int>(br_spawn::get_level_y(12));
      // The block covers every place that somewhere_near can draw from x 300 and z 0: x from 298
      // to 306 and z from -4 to 4, with two nodes to spare on each side. All its tries end in
      // concrete, so the way out has to come from place_to_stand.
      for (int x = 296; x <= 308; ++x)
        for (int z = -6; z <= 6; ++z)
          for (int y = floor - 1; y <= floor + 4; ++y) {
            if (y == floor - 1) force_node({x, y, z});
            set_node({x, y, z}, {"br_core:concrete_grey"});
          }
      force_node(door);
      set_node(door, {"br_core:concrete_grey"});
      set_node(door.above(2), {"br_core:portal_0_slab"});
      // This records level 5 for the player, which is what a portal counts on from, before she is
      // put at the door by hand.
      br_spawn::relocate_player(anna.player(), 5);
      anna.go(Vec(door) + Vec{0, 0.5, 0}).wait(0.3);
      SAME(get_level(anna.player().pos()), 12);
      CHECK(has_place(anna.player().pos()));
    }};

const Test portals{
    "a portal opens a rift, through which others follow for half a minute", [] {
      Game game(with_levels());
      Hand anna(game, "anna"), bob(game, "bob");
      game.run(0.5);
      const Pos door{0, level_bottom(167) + 100, 0};
      force_node(door);
      const auto enter = [&](Hand& hand) {
        set_node(door, {"br_core:concrete_grey"});
        // The player stands half a node above the door's centre, and one more up gives 1.5, which
        // rounds to the second node above. The slab has to carry the portal group just as the full
        // node does.
        set_node(door.above(2), {"br_core:portal_0_slab"});
        hand.go(Vec(door) + Vec{0, 0.5, 0});
        game.run(0.3);
        return hand.player().pos();
      };
      br_spawn::relocate_player(anna.player(), 167);
      br_spawn::relocate_player(bob.player(), 167);
      const Vec first = enter(anna);
      SAME(get_level(first), 180);
      game.run(10);
      const RiftRecord* const rift = relocator_get_rift_or_nil(door);
      // After ten of its thirty seconds about 20 are left.
      CHECK(rift && rift->to_level == 180 && rift->timer < 21);
      br_spawn::relocate_player(bob.player(), 167);
      SAME(get_level(enter(bob)), 180);
      // With the ten seconds before, more than thirty have passed, so the rift is gone.
      game.run(21);
      CHECK(!relocator_get_rift_or_nil(door));

      br_spawn::relocate_player(anna.player(), 180);
      set_node(door, {"br_core:concrete_grey"});
      anna.say("/creative on");
      // Creative players aren't moved by portals, so she is still at the door on level 167.
      CHECK(get_level(enter(anna)) == 167);
    }};

const Test loot{
    "crates are filled alike at the same place, and are gone where they aren't wanted", [] {
      for (const bool wanted : {false, true}) {
        Game game(with_levels({{"br_enable_loot_crates", wanted ? "true" : "false"}}, [] {
          set_loot_table(3, 2,
              {
                  .node_names = {"br_core:loot_crate_white"},
                  .max_items = 2,
                  .items = {{{"br_core:flashlight"}}, {{"br_core:concrete_grey 3", "br_core:carpet_0"}},
                      {{"br_core:black"}}},
              });
        }));
        const Pos at{5, level_bottom(3) + 10, 7};
        force_node(at);
        std::string found[2];
        // The crate is filled twice at one position, and the contents must match. Where crates
        // aren't wanted, both strings stay empty.
        for (std::string& all : found) {
          set_node(at, {"br_core:loot_crate_2"});
          loot_crate_init(at);
          SAME(node_name(at), wanted ? "br_core:loot_crate_white" : "air");
          for (const ItemStack& stack : inventory(at).list("main")) all += cat(stack.to_text(), ",");
        }
        SAME(found[0], found[1]);
        // max_items is 2, so the third entry, black, is left out.
        if (wanted)
          CHECK(contains(found[0], "flashlight") && contains(found[0], "concrete_grey 3") &&
                !contains(found[0], "black"));
      }
    }};

const Test numbered{
    "what is called by a number is placed by its whole name, also at a place", [] {
      Game game(with_levels());
      Hand anna(game, "anna");
      game.run(0.5);
      force_node(here);
      set_node(here.below(), {"br_core:concrete_grey"});
      anna.go(Vec(here) + Vec{0, -0.5, 2});
      anna.line("give br_core:carpet_0");
      // This reads "place carpet 0 0 600 0": the first 0 belongs to the name, and the last three
      // numbers are the position.
      anna.line(cat("place carpet 0 ", here.x, " ", here.y, " ", here.z));
      SAME(node_name(here), "br_core:carpet_0");
    }};

const Test crates{
    "what players put into a crate lies there when it is dug, and it opens again elsewhere; they keep the relocator",
    [] {
      Game game(with_levels({{"br_enable_loot_crates", "true"}}));
      Hand anna(game, "anna");
      game.run(0.5);
      force_node(here);
      set_node(here.below(), {"br_core:concrete_grey"});
      set_node(here, {"br_core:loot_crate_0"});
      loot_crate_init(here);
      anna.go(Vec(here) + Vec{0, -0.5, 2}).aim(here).place();
      const std::string in_crate = cat("node:", here.x, ",", here.y, ",", here.z, ":main");
      // Moving this stack into the crate must be refused, while the next move takes one item from
      // another slot.
      CHECK(refuses([&] { anna.move("main", 6, in_crate, 1); }));
      SAME(anna.move("main", 1, in_crate, 1), 1);
      anna.close();
      anna.say("/creative on");
      CHECK(anna.slot(3).aim(here).dig());
      CHECK(std::ranges::any_of(all_entities(), [](Object thing) {
        return contains(thing.properties().item, "flashlight");
      }));
      anna.holds("br_core:loot_crate").aim(here.below()).place();
      anna.aim(here).place();
      // The new crate stands on the same node as the dug one, so in_crate still names its
      // inventory.
      CHECK(anna.move("main", 1, in_crate, 1) > 0);
    }};

}  // namespace
}  // namespace lumquist::br_core
