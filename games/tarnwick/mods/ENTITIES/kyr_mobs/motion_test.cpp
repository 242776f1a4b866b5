/*
 * Drops, turns, pushes, crowds and names mobs in a running game and checks where they end up and
 * in what state. A test starts a Game, moves a player through a Hand, places mobs, lets time pass
 * with wait and then reads the mobs' fields and objects. Positions hang on one another: nodes are
 * centred on whole numbers, so the flat ground ends at 8.5 and a block laid on it at 9.5. Fields
 * such as order, state or walk_chance are set by hand where a mob's own wandering would spoil the
 * measure.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

void define() {
  register_mob(":try:cow",
      {
          .textures = {{"cow.png"}},
          .collisionbox = {-0.4, 0, -0.4, 0.4, 1.4, 0.4},
          .rotate = 90,
          .animation = {{{"stand", 0, 20}, {"walk", 20, 40}}},
      });
  // Its food is the same as that held out to the cow in the turning test, so noyaw alone can
  // account for its standing still.
  register_mob(":try:post", {.noyaw = true, .follow = {"kyr_farming:wheat_item"}});
  register_node(":try:hay", ItemDef{.groups = {{"fall_damage_add_percent", -80}}});
  register_node(":try:slime", ItemDef{.groups = {{"fall_damage_add_percent", -100}}});
}

// The position is forced before the entity is added. The reference is good only while the mob
// exists: after removal or unloading, fetch it anew through mob_of.
Mob& put(Vec pos, Name mob) {
  force_node(node_at(pos));
  return *mob_of(add_entity(pos, mob));
}

const Test falls{
    "a fall hurts by what lies below; water breaks it", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      anna.go({9, 8.5, 9});
      force_node({3, 9, 0});
      force_node({3, 17, 0});
      anna.wait(0.2);
      struct Row {
        Name ground;
        double height, damage;
      };
      // Five nodes are free and each further one costs a point: a fall of 10 onto stone hurts by
      // 5, hay takes 80 percent off that and leaves 1, slime takes off all of it.
      for (const Row& row : {Row{"kyr_core:stone", 5, 0}, Row{"kyr_core:stone", 10, 5}, Row{"try:hay", 10, 1},
               Row{"try:slime", 10, 0}, Row{"kyr_core:water_source", 10, 0}}) {
        // The ring of stone keeps the water source from flowing away and gives every kind of
        // ground the same surroundings.
        for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}})
          set_node(Pos{3, 9, 0} + side, {"kyr_core:stone"});
        set_node({3, 9, 0}, {row.ground});
        // The top of the ground node is at 9.5, so the mob falls exactly the height of the row.
        Mob& mob = put({3, 9.5 + row.height, 0}, "try:cow");
        mob.health = mob.old_health = mob.hp_max = 50;
        mob.order = "stand";
        anna.wait(3);
        SAME(50 - mob.health, row.damage);
        if (row.ground != "kyr_core:water_source") SAME(mob.object.pos().y, 9.5);
        remove_node({3, 9, 0});  // also when it has ground under its feet again
        anna.wait(1);
        // The mob drops one more node, to 8.5. That short fall must add nothing, so the damage is
        // still that of the row.
        SAME(cat(50 - mob.health, " ", mob.object.pos().y), cat(row.damage, " 8.5"));
        // All rows share one game and one spot, so the mob has to go before the next one falls
        // there.
        mob.object.remove();
      }
    }};

const Test turning{
    "a mob turns the short way to who holds its food, and not at once; some kinds never turn", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      const Mob &cow = put({3, 8.5, 3}, "mobs_yrm:cow"), &post = put({9, 8.5, 3}, "try:post");
      const double yaw_of_post = post.object.yaw();
      // From the cow she stands 0.7 to the side and 2 ahead, which makes a yaw of about 0.34; her
      // next place mirrors it to about -0.34.
      anna.holds("kyr_farming:wheat_item").go({2.3, 8.5, 5}).wait(3);
      anna.go({3.7, 8.5, 5});
      int on_the_way = 0;
      for (int step = 0; step < 10; ++step) {
        // The remainder brings the yaw between -pi and pi, so the short way leads through 0, while
        // the long way round would pass beyond 1 and fail the check.
        const double yaw = std::remainder(cow.object.yaw(), 2 * M_PI);
        on_the_way += std::abs(yaw) < 0.3;
        CHECK(std::abs(yaw) < 1);
        anna.wait(0.1);
      }
      // At least one sample must catch the cow between the two directions, or it turned at once;
      // five or more would mean that it turns too slowly.
      CHECK(on_the_way > 0 && on_the_way < 5 && std::remainder(cow.object.yaw(), 2 * M_PI) < -0.3);
      SAME(post.object.yaw(), yaw_of_post);
    }};

const Test walking{
    "a mob that wanders goes where it looks", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      anna.go({8, 8.5, 8});
      const Mob& mob = put({3, 8.5, 3}, "try:cow");
      int ahead = 0, steps = 0;
      for (int step = 0; step < 300; ++step) {
        anna.wait(0.1);
        const Vec v = mob.object.velocity();
        // Standing or barely moving, it has no direction worth comparing.
        if (std::hypot(v.x, v.z) < 0.5) continue;
        ++steps;
        // The quarter turn makes up for the rotate of 90 with which try:cow is registered. A
        // product over 0.9 allows about 26 degrees between the way it goes and the way it looks.
        ahead += dot(normalize({v.x, 0, v.z}), yaw_direction(mob.object.yaw() + M_PI / 2)) > 0.9;
      }
      // Without a least number of moving steps, a cow that never walked would pass.
      CHECK(steps > 100 && ahead > steps * 0.9);
    }};

const Test pushed{
    "whoever stands close to a mob pushes it aside, a player more than others, and catches its fire", [] {
      const struct {
        bool by_player, burns, pushable;
        double pushed;  // so far at least
      } rows[] = {
          {false, false, true, 0.1}, {true, false, true, 0.3}, {true, true, true, 0.3}, {true, false, false, 0}};
      for (const auto& row : rows) {
        Game game("tarnwick", define);
        Hand anna(game, "anna");
        anna.go({8, 8.5, 8});
        Mob& mob = put({3, 8.5, 3}, "try:cow");
        mob.order = "stand";
        mob.pushable = row.pushable;
        if (row.burns) kyr_burning::set_on_fire(mob.object, 10);
        // The other one stands 0.8 away towards positive x, so the mob gives way towards negative
        // x. Two cows, each 0.4 wide to either side, just touch at that distance.
        if (row.by_player) anna.go({3.8, 8.5, 3});
        else put({3.8, 8.5, 3}, "try:cow").order = "stand";
        anna.wait(4);
        const double pushed = 3 - mob.object.pos().x;
        // The upper bound matters too: it tells the push of a mob from that of a player, and keeps
        // the unpushable one within 0.2 of its place.
        CHECK(pushed >= row.pushed && pushed < row.pushed + 0.2);
        SAME(kyr_burning::is_burning(anna.player()), row.burns);
      }
    }};

const Test far{
    "a mob with nobody around stands still, but one in the air goes on falling", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "2"}, {"kyr_mob_active_range", "10"}},
          .pass_errors_on = true,
          .define = define,
      });
      Hand anna(game, "anna");
      anna.go({-5, 8.5, 0});
      for (int y = 9; y <= 20; ++y)
        for (int x = 8; x <= 12; ++x)
          for (int z = 3; z <= 7; ++z) set_node({x, y, z}, {"air"});
      // Both are at least 15 from the player, beyond the mob range of 10, yet near enough to stay
      // loaded.
      Mob &walks = put({10, 8.5, 0}, "try:cow"), &drops = put({10, 14, 5}, "try:cow");
      // State, speed, animation and velocity are all set to walking, so that the standstill found
      // below must come from the mob's own step.
      walks.state = "walk";
      walks.set_speed(2);
      walks.set_animation("walk");
      walks.object.set_velocity({2, 0, 0});
      drops.health = 50;
      anna.wait(0.1);
      // An animation ending at frame 0 is neither the stand range, which ends at 20, nor the walk
      // range, which ends at 40: the model is frozen as well.
      SAME(cat(walks.object.velocity(), " ", walks.object.animation().last), "(0,0,0) 0");
      anna.wait(4);
      CHECK(drops.object.pos().y < 9.5);
    }};

const Test crowd{
    "of more than 24 mobs in one place only so many live", [] {
      // The first row shows that 24 are still allowed, the others that the surplus goes and no
      // more than that.
      for (const auto& [count, left] : {std::pair(24, 24), {25, 24}, {30, 24}}) {
        Game game("tarnwick");
        Hand anna(game, "anna");
        force_node({3, 9, 3});
        // Glass on four sides, three nodes high, keeps the hens together in one column.
        for (const int y : {9, 10, 11})
          for (const Pos side : {Pos{1, 0, 0}, Pos{-1, 0, 0}, Pos{0, 0, 1}, Pos{0, 0, -1}})
            set_node(Pos{3, y, 3} + side, {"kyr_core:glass"});
        for (int i = 0; i < count; ++i) add_entity({3, 8.5, 3}, "mobs_yrm:chicken");
        anna.wait(8);
        int alive = 0, hurt = 0;
        for (const Object object : all_entities())
          if (const Mob* hen = mob_of(object)) {
            ++alive;
            // The survivors must be unhurt: the surplus dies without the rest losing health.
            hurt += hen->health < hen->hp_max;
          }
        SAME(values(count, alive, hurt), values(count, left, 0));
      }
    }};

const Test hanging{
    "a mob of a certain name hangs upside down, its feet on the ground", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      anna.go({3, 8.5, 5});
      put({3, 8.5, 3}, "try:cow");
      // Looked up anew each time, since the cow is unloaded and comes back as another object in
      // the midst of the test.
      const auto cow = [] { return all_entities().at(0); };
      const auto look = [&] {
        anna.wait(0.1);
        const Box box = cow().collision_box();
        // Half a turn is pi, which times 10 rounds to 31. The box is added to the position because
        // only their sum tells where feet and back are: 8.5, and 1.4 above it 9.9.
        return cat(std::lround(cow().rotation().z * 10), " ", cow().pos().y + box.y0, " ", cow().pos().y + box.y1);
      };
      ItemStack tag("kyr_mobs:nametag");
      tag.meta().set("name", "Brillowmarch");
      anna.holds(tag).aim(cow()).place();
      SAME(look(), "31 8.5 9.9");
      // A second look makes sure that further steps neither turn it back nor shift it.
      SAME(look(), "31 8.5 9.9");
      anna.go({3, 8.5, 300}).wait(3);
      CHECK(all_entities().empty());
      anna.go({3, 8.5, 5});
      SAME(look(), "31 8.5 9.9");
      // Growing up changes its size, which must not undo the hanging. The timer starts just short
      // of the end of childhood.
      mob_of(cow())->child = true;
      mob_of(cow())->hornytimer = 59;
      anna.wait(2.5);  // it has grown up
      SAME(look(), "31 8.5 9.9");
      tag.meta().set("name", "Bert");
      anna.holds(tag).aim(cow()).place();
      SAME(look(), "0 8.5 9.9");
    }};

const Test noticing{
    "monsters notice players as far as they see; who wears the head of their kind can come nearer", [] {
      struct Row {
        const char* worn;
        double away;
        bool notices;
      };
      // Sight ends between 15 and 17. The zombie's own head brings that down to between 7 and 9,
      // while a skeleton's head leaves a zombie's sight as it was.
      for (const Row& row : {Row{"", 15, true}, Row{"", 17, false}, Row{"kyr_heads:zombie", 7, true},
               Row{"kyr_heads:zombie", 9, false}, Row{"kyr_heads:skeleton", 9, true}}) {
        Game game({
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", "2"}, {"time_speed", "0"}},
            .pass_errors_on = true,
        });
        Hand anna(game, "anna");
        // With time_speed at 0 it stays midnight throughout.
        set_time_of_day(0);
        if (*row.worn) {
          anna.give(row.worn);
          anna.move("main", 1, "armor", 1);
        }
        anna.go({3 + row.away, 8.5, 3}).wait(0.1);
        Mob& zombie = put({3, 8.5, 3}, "mobs_yrm:zombie");
        // If it wandered, the distance would no longer be that of the row.
        zombie.walk_chance = 0;
        anna.wait(1);
        SAME(values(row.worn, row.away, zombie.attack == anna.player()), values(row.worn, row.away, row.notices));
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
