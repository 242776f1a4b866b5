/*
 * Places, crafts and burns stairs and slabs in running games and compares the nodes, items and
 * times that come of it. For placing, a player in a Meadow aims at ground, wall, ceiling or
 * another slab, and there() reads the result back as name and byte: 0 to 3 stand, 20 to 23 hang
 * upside down. Recipes, textures and the conversion of old nodes need no meadow and start a Game
 * with settings or registrations of their own. Where a test runs through rows, it removes what was
 * placed before the next one, which would otherwise find its place taken.
 */
#include "testing/meadow.h"
#include "stairs/stairs.h"

namespace brenmoor::stairs {
namespace {

// The byte is made an int so that it is written as a number and not as a character.
std::string there(Pos pos) { return cat(get_node(pos).name, " ", int{get_node(pos).byte}); }

const Test placing{
    "stairs turn their high side away from the placer, and hang where the aim is high", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // `at` hangs one node over the ground's upper side: the wall is behind it towards +z, the
      // ground two below and the ceiling three above.
      const Pos at = meadow.at.above(), ground = at.below(2), wall = at + Pos{0, 0, 1}, ceiling = at.above(3);
      set_node(wall, {"default:stone"});
      set_node(ceiling, {"default:stone"});
      struct Row {
        Vec from;   // where the placer stands, seen from `at`
        Pos under;  // what the placer looks at, and
        Vec aim;    // where on it
        Pos placed;
        const char* stands;
      };
      const Vec south{0, -1, -2};
      for (const Row& row : {
               // From -z the facing is 0, from +x it is 3. The underside of the ceiling makes the
               // stair hang, and on the wall 0.2 above its middle does so too, while 0.2 below
               // leaves it standing.
               Row{south, ground, {0, 0.5, 0}, ground.above(), "stairs:stair_cobble 0"},
               Row{{2, -1, 0}, ground, {0, 0.5, 0}, ground.above(), "stairs:stair_cobble 3"},
               Row{{0, -1, -2}, ceiling, {0, -0.5, 0}, ceiling.below(), "stairs:stair_cobble 20"},
               Row{{-2, -1, 0}, ceiling, {0, -0.5, 0}, ceiling.below(), "stairs:stair_cobble 23"},
               Row{south, wall, {0, 0.2, -0.5}, at, "stairs:stair_cobble 20"},
               Row{south, wall, {0, -0.2, -0.5}, at, "stairs:stair_cobble 0"},
               Row{{0, 1, 0.4}, wall, {0, -0.3, -0.495}, at, "stairs:stair_cobble 0"},  // from the edge above it
               Row{{0, 0, 0.7}, wall, {0, 0.5, 0}, wall.above(), "stairs:stair_cobble 0"},
           }) {
        anna.go(Vec(at) + row.from).holds("stairs:stair_cobble");
        const Vec way = direction(anna.player().eye_pos(), Vec(row.under) + row.aim);
        // Yaw and pitch in degrees, with the pitch counted downwards: a way whose y is -0.5 gives
        // asin(0.5), 30 degrees down.
        anna.turn(yaw_of(way) * 180 / M_PI, std::asin(-way.y) * 180 / M_PI).place();
        // The row's start is written on both sides, so that a failure tells which row it was.
        SAME(cat(row.from, ": ", there(row.placed)), cat(row.from, ": ", row.stands));
        remove_node(row.placed);
      }
    }};

const Test middle{
    "a stair aimed at the very middle of a wall stands, at every height", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // The computed height of a middle is off by a tiny amount that changes with the height and
      // the side, now above and now below the whole number. One wall alone could pass by luck.
      for (int height = 1; height <= 12; ++height)
        for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}}) {
          const Pos wall = meadow.at.above(height), target = wall + side;
          set_node(wall, {"default:stone"});
          anna.go(Vec(wall) + Vec(side) * 3.3 - Vec{0, 1, 0}).holds("stairs:stair_cobble").aim(wall, side).place();
          // Any byte under 4 will do, as the question is whether the stair stands and not which
          // way it faces.
          SAME(values(wall, side, node_name(target), get_node(target).byte < 4),
              values(wall, side, "stairs:stair_cobble", true));
          remove_node(target);
          remove_node(wall);
        }
    }};

const Test row{
    "a row of stairs faces one way, up to its ends", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // Two nodes in front of the player. The ends of the row are 3 to the side, more than they
      // are ahead, so a facing worked out for each node alone would turn them.
      const Pos at = meadow.at + Pos{0, 0, 2};
      anna.go(Vec(meadow.at)).holds("stairs:stair_cobble 9");
      anna.line(cat("place ", at.x - 3, " ", at.y, " ", at.z, " ", at.x + 3, " ", at.y, " ", at.z));
      for (int x = -3; x <= 3; ++x) SAME(there(at + Pos{x, 0, 0}), "stairs:stair_cobble 0");
    }};

const Test textures{
    "slabs look like the block that they are cut from", [] {
      const Game game("brenmoor");
      const std::string start = "stairs:slab_";
      int count = 0;
      for (const ItemDef* slab : all_items()) {
        const std::string name = slab->name.str();
        // Takes the name after the prefix, so "stairs:slab_wood" is held against "default:wood".
        // Slabs without such a block are passed over.
        const ItemDef* block =
            name.starts_with(start) ? find_item(cat("default:", name.substr(start.size()))) : nullptr;
        if (!block) continue;
        ++count;
        // The first tile, without the changes that may follow the file name after "^".
        const auto picture = [](const ItemDef* def) { return split(def->tiles[0].image.str(), "^")[0]; };
        SAME(cat(name, " ", picture(slab)), cat(name, " ", picture(block)));
      }
      // The 34 rows of sets and the two kinds of glass make 36. The count also keeps the test from
      // passing when no slab was compared.
      CHECK(count >= 36);
    }};

const Test slabs{
    "a slab at a slab takes its half, or the one that touches it", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at.above(3);
      anna.go(Vec(at) + Vec{0, -1, -3});
      struct Row {
        int byte;
        Pos side;
        int placed;
      };
      // In order: on top of a hanging slab the new one stands, below a standing one it hangs, at
      // the side of a hanging one it takes the same byte, and on top of a standing one it keeps
      // the byte 2.
      for (const Row& row :
          {Row{20, {0, 1, 0}, 0}, Row{0, {0, -1, 0}, 20}, Row{21, {1, 0, 0}, 21}, Row{2, {0, 1, 0}, 2}}) {
        const Pos beside = at + row.side;
        set_node(at, {"stairs:slab_stone", row.byte});
        anna.holds("stairs:slab_wood 2").aim(at, row.side).place();
        SAME(there(beside), cat("stairs:slab_wood ", row.placed));
        // The place is taken now, so this second try must cost nothing: of two slabs one is left.
        anna.place();
        SAME(anna.player().wielded().count, 1);
        remove_node(beside);
      }
    }};

const Test recipes{
    "shapes burn for their share of the material and have its light", [] {
      Game game({
          .game = "brenmoor",
          .define =
              [] {
                register_node(":try:coal",
                    {.sounds = {.dug = {"crack"}}, .alpha = Alpha::clip, .sunlight_passes = true, .light_source = 5});
                // Has to come before the shapes, which read the material's burning time as they
                // are registered.
                register_fuel("try:coal", 7);
                // The third text, for the inner corner, is left empty and the fourth is given, so
                // both ways of naming a corner are tried.
                register_stair_and_slab(
                    {.subname = "coal", .recipeitem = "try:coal", .groups = {{"cracky", 1}}, .images = {"coal.png"}},
                    {"Coal Stair", "Coal Slab", {}, Text("Corner")});
                // Without a recipeitem there is no material, and so neither recipes nor fuel,
                // which the last check of this test looks at.
                register_slab({.subname = "air", .images = {"air.png"}});
              },
      });
      const auto burns = [](Name item) { return craft_result(Method::fuel, 1, {ItemStack(item)}).seconds; };
      // From 7 seconds: 5.25, 6.125 and 4.375, rounded down. The slab's 3.5 gives 3.
      SAME(values(burns("stairs:stair_coal"), burns("stairs:stair_inner_coal"), burns("stairs:stair_outer_coal")),
          "5 6 4");
      SAME(burns("stairs:slab_coal"), 3);
      const ItemDef& inner = item_def("stairs:stair_inner_coal");
      CHECK(inner.sunlight_passes && inner.alpha == Alpha::clip && inner.sounds.dug.name == "crack");
      SAME(inner.light_source, 5);
      SAME(values(inner.description, item_def("stairs:stair_outer_coal").description), "Inner Coal Stair Corner");
      const ItemStack r("default:cobble"), none, slab("stairs:slab_cobble");
      // The list is the grid row by row, three cells wide: one block, then two, then three.
      SAME(craft_result(Method::normal, 3, {none, none, r, none, r, r, r, r, r}).output.to_text(),
          "stairs:stair_cobble 8");
      SAME(craft_result(Method::normal, 3, {none, r, none, r, none, r, r, r, r}).output.to_text(),
          "stairs:stair_inner_cobble 7");
      SAME(craft_result(Method::normal, 1, {slab, slab}).output.to_text(), "default:cobble");
      // Cobble doesn't burn, so its share is 0 and the stair isn't a fuel.
      CHECK(recipes_of("stairs:slab_air").empty() && burns("stairs:stair_cobble") == 0);
    }};

const Test conversion{
    "upside-down slabs of old worlds become turned ones when that is wanted", [] {
      // The setting has to be there from the start, since the old nodes are registered while the
      // game loads or not at all. The generator "singlenode" keeps land out of the way.
      Game game({.game = "brenmoor", .settings = {{"enable_stairs_replace_abm", "true"}, {"mg_name", "singlenode"}}});
      Hand anna(game, "anna");
      const Pos at{8, 20, 8};
      anna.go(at);
      set_node(at.below(), {"default:stone"});
      set_node(at, {"stairs:slab_woodupside_down", 1});
      set_node(at.above(), {"stairs:stair_woodupside_down", 0});
      // The replacing runs every 16 seconds, so 17 see it at least once.
      game.run(17);
      // The slab's old byte 1 becomes 23 and the stair's 0 becomes 20.
      SAME(there(at) + there(at.above()), "stairs:slab_wood 23stairs:stair_wood 20");
    }};

}  // namespace
}  // namespace brenmoor::stairs
