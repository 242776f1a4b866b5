/*
 * Puts monsters into a running game next to a simulated player and checks what they do to each
 * other. Most tests build a Plain, shape the land with set_node, place a mob and then let time
 * pass in short steps until something happens or a limit is reached. The ground ends at a height
 * of 8.5, so feet stand there and the first node above is at 9. A health below 20 is the usual
 * sign that a player was hit. Where a test runs through several cases, SAME compares them together
 * with their names, so that a failure tells which one it was.
 */
#include "engine/mapgen/biomes.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_armor/kyr_armor.h"
#include "kyr_burning/kyr_burning.h"
#include "kyr_potions/kyr_potions.h"
#include "kyr_weather/kyr_weather.h"
#include "mobs_yrm/parts.h"
#include "testing/flat_land.h"

namespace tarnwick::mobs_yrm {
namespace {

// The game stands before the hand that plays in it, because members are built in this order and
// the hand needs the game. Griefing says whether creatures may break nodes; the active range has
// to be raised for tests that happen farther from the player.
struct Plain {
  Game game;
  Hand anna{game, "anna"};
  explicit Plain(const char* griefing = "true", const char* active_range = "1")
      : game(GameOptions{
            .game = "tarnwick",
            .settings = {{"mg_name", "flat"}, {"active_block_range", active_range}, {"mobs_griefing", griefing}},
            .pass_errors_on = true,
        }) {
    force_node({3, 9, 3});
    anna.go({3, 8.5, 3});
  }
  // Only for names of mobs, since the result is used without a test. The reference is good as long
  // as the mob lives; a test that waits for its end keeps the Object instead and asks whether that
  // is still there.
  Mob& put(Name mob, Vec pos) { return *kyr_mobs::mob_of(add_entity(pos, mob)); }
  std::string heard() { return join(anna.heard(), "\n"); }
};

const Test ghasts{
    "a ghast rises and shoots at players; its own fireball, hit back, kills it", [] {
      Plain field;
      Mob& ghast = field.put("mobs_yrm:ghast", {3, 8.5, 15});
      // Up to a minute, but it ends with the first wound. The same pattern of a limit and a
      // condition keeps the other tests short when all goes well.
      for (int second = 0; second < 60 && field.anna.player().health() == 20; ++second) field.anna.wait(1);
      // The ghast starts on the ground at 8.5 and is to keep at least 7 above it, which is 15.5.
      // Asking for 13 leaves room for one that is still climbing.
      CHECK(ghast.object.pos().y > 13);
      CHECK(field.anna.player().health() < 20);

      // With so much left she outlives the ball itself, but not its blast.
      for (int second = 0; second < 60 && field.anna.player().health() > 0; ++second) {
        // The ball itself takes 6 and so leaves 2 of these 8; the blast has to do the rest.
        // Setting it anew each second keeps earlier wounds from adding up.
        field.anna.player().set_health(8);
        field.anna.wait(1);
      }
      CHECK(contains(join(field.anna.told(), "\n"), "anna was blown up by Ghast"));
      field.anna.player().respawn();

      // She waits for the next ones with her fist.
      const Object object = ghast.object;
      // 1200 steps of a tenth make two minutes at most. The ghast's Object turns false once it is
      // dead and gone, which ends the loop.
      for (int step = 0; step < 1200 && object; ++step) {
        field.anna.player().set_health(20);
        // Blasts push her about, so she is put back at each step.
        field.anna.go({3, 8.5, 3}).wait(0.1);
        // The middle of the search is about where her face is. A hit on a ball runs hit_back,
        // which turns it around and makes it hers.
        for (const Object ball : objects_near(field.anna.player().pos() + Vec{0, 1.5, 0}, 3.5))
          if (ball.is("mobs_yrm:fireball")) field.anna.aim(ball).hit();
      }
      // That the ghast is gone isn't enough: only the achievement shows that it was the returned
      // ball that killed it.
      CHECK(!object && has_achievement("anna", "kyr:fireball_redir_serv"));
    }};

const Test noon{
    "zombies burn at noon on the paths of a village, in a boat and in a cart as they do on grass", [] {
      Plain field;
      field.anna.line("clock 0.5");
      for (int x = -8; x <= 14; ++x)
        for (int z = -8; z <= 14; ++z) set_node({x, 8, z}, {"kyr_core:grass_path"});
      set_node({9, 9, 9}, {"kyr_minecarts:rail_v2"});
      // Zombies wear armour by chance, and a helmet would spoil the comparison, so new ones are
      // made until one has none. The others are taken away again.
      const auto put_bareheaded = [&](Vec pos) {
        for (;;) {
          const Mob& zombie = field.put("mobs_yrm:zombie", pos);
          if (zombie.armor_list.helmet.empty()) return &zombie;
          Object(zombie.object).remove();
        }
      };
      std::vector<const Mob*> zombies{put_bareheaded({9, 8.5, 0})};
      // The zombie is there first and the boat or cart is put on the same spot, for it to be taken
      // in.
      for (const auto& [seat, pos] :
          {std::pair{"kyr_boats:boat", Vec{3, 8.5, 9}}, {"kyr_minecarts:minecart", {9, 9, 9}}}) {
        zombies.push_back(put_bareheaded(pos));
        add_entity(pos, seat);
      }
      field.anna.wait(6, 0.1);
      // Gathers the places of those with full health, so a failure names the seat or path where
      // nobody burned.
      std::string unhurt;
      for (const Mob* zombie : zombies)
        if (zombie->health == zombie->hp_max) unhurt += cat(zombie->object.pos(), "; ");
      SAME(unhurt, "");
      // Without this the test would also pass with zombies standing beside their seats.
      CHECK(zombies[1]->object.parent() && zombies[2]->object.parent());
    }};

const Test blazes{
    "a blaze that comes out of tall grass hovers where it can fight, and doesn't rise into the sky", [] {
      Plain field;
      // The grass fills the very node in which the blaze starts, so at first it has something
      // other than air around it.
      set_node({3, 9, 9}, {"kyr_flowers:tallgrass"});
      const Mob& blaze = field.put("mobs_yrm:blaze", {3, 8.5, 9});
      field.anna.wait(15);
      // The plain ends at 8.5, so 13 leaves it some four nodes to hover in. That it still exists
      // is asked first.
      CHECK(blaze.object && blaze.object.pos().y < 13);
    }};

const Test dragons{
    "a dragon that rises to its prey stays at that height when the prey has died", [] {
      Plain field;
      // A pillar with its top at 19.5, on which the prey stands, 11 nodes above the dragon.
      for (int y = 9; y < 20; ++y) set_node({3, y, 3}, {"kyr_core:obsidian"});
      const Object dragon = field.put("mobs_yrm:enderdragon", {3, 8.5, 11}).object;
      field.anna.go({3, 19.5, 3});
      // Waits for a real climb, faster than one node per second, while she is healed and held in
      // place so that the fight doesn't end early.
      for (int step = 0; step < 600 && dragon.velocity().y < 1; ++step) {
        field.anna.player().set_health(20);
        field.anna.go({3, 19.5, 3}).wait(0.1);
      }
      CHECK(dragon.velocity().y > 1);
      field.anna.player().set_health(0);
      // A second for the dragon to notice that its prey is dead. Only then is the height taken
      // that it has to keep.
      field.anna.wait(1);
      const double height = dragon.pos().y;
      for (int step = 0; step < 50 && dragon; ++step) {  // it may fly away, out of what is awake
        // Checked at each step for 5 seconds, so a slow rise shows as well as a sudden one.
        CHECK(std::abs(dragon.pos().y - height) < 2);
        field.anna.wait(0.1);
      }
    }};

const Test circles{
    "small and fast creatures reach a player who stands still, instead of running in circles around them", [] {
      Plain field;
      set_time_of_day(0);
      // Six starts around the player at {8, 9, 8}: four straight ones 6 nodes away and two
      // slanting ones about 5.7 away, as circling depends on the angle of approach.
      for (const Name kind : {"mobs_yrm:endermite", "mobs_yrm:baby_husk"})
        for (const Pos from : {Pos{8, 9, 14}, {14, 9, 8}, {8, 9, 2}, {2, 9, 8}, {12, 9, 12}, {4, 9, 4}}) {
          field.anna.player().set_health(20);
          Object biter = field.put(kind, from - Vec{0, 0.5, 0}).object;
          // The mount of a baby comes only after its spawning, so there is nothing to remove
          // before this wait.
          field.anna.wait(0.1);
          if (Object mount = biter.parent()) mount.remove();  // some come riding, and go where that one likes
          // She is put back at each step, so that pushes don't help the biter to meet her.
          for (int step = 0; step < 200 && field.anna.player().health() == 20; ++step)
            field.anna.go({8, 8.5, 8}).wait(0.1);
          SAME(values(kind, from, field.anna.player().health() < 20), values(kind, from, true));
          biter.remove();
        }
    }};

const Test archers{
    "those with bows shoot along a low tunnel and through high grass, instead of only staring", [] {
      for (const Name kind : {"mobs_yrm:pillager", "mobs_yrm:skeleton"})
        for (const bool in_tunnel : {true, false}) {
          Plain field;
          set_time_of_day(0);
          // Walls two high on both sides and a roof at 11 leave a passage one wide and two high,
          // from the player to the archer.
          for (int z = 2; z < 15; ++z)
            for (const Pos pos : {Pos{2, 9, z}, {4, 9, z}, {2, 10, z}, {4, 10, z}, {3, 11, z}})
              if (in_tunnel) set_node(pos, {"kyr_core:stone"});
          // The other case has a hedge two nodes high, right in front of the player and too wide
          // to see around.
          for (int x = -4; x < 11 && !in_tunnel; ++x) {
            set_node({x, 9, 4}, {"kyr_flowers:double_grass"});
            set_node({x, 10, 4}, {"kyr_flowers:double_grass_top"});
          }
          const Object archer = field.put(kind, {3, 8.5, 14}).object;
          // The loop also ends when the archer comes to 6 or nearer. It has to hit from afar, and
          // one that only walks up fails its row.
          for (int step = 0; step < 300 && field.anna.player().health() == 20 && archer.pos().z > 6; ++step)
            field.anna.go({3, 8.5, 3}).wait(0.1);
          SAME(values(kind, in_tunnel, field.anna.player().health() < 20), values(kind, in_tunnel, true));
        }
    }};

const Test witches{
    "a witch comes as near as players throw bottles, and its own reach them", [] {
      Plain field;
      const Object witch = field.put("mobs_yrm:witch", {3, 8.5, 18}).object;
      const auto away = [&] { return distance(witch.pos(), field.anna.player().pos()); };
      // The witch herself is among the objects found near her, so a second one is the bottle that
      // has just left her hand.
      const auto has_thrown = [&] { return objects_near(witch.pos(), 3).size() > 1; };
      for (int step = 0; step < 600 && !has_thrown(); ++step) field.anna.wait(0.1);
      // She starts 15 nodes away, farther than she may throw. At her first throw she has to be
      // within the 10 of be_witch, with one node to spare.
      SAME(values(has_thrown(), away() < 11), values(true, true));
      for (int second = 0; second < 60 && field.anna.player().health() == 20; ++second) field.anna.wait(1, 0.1);
      CHECK(field.anna.player().health() < 20);
      // Nobody holds the player in place here. This makes sure that the bottle came to her and
      // that she wasn't moved towards the witch.
      CHECK(field.anna.player().pos().z < 6);
    }};

const Test piglins{
    "zombified piglins leave players alone until one of them is hit; then all of them come", [] {
      Plain field;
      Mob &first = field.put("mobs_yrm:zombified_piglin", {3, 8.5, 6}),
          &second = field.put("mobs_yrm:zombified_piglin", {6, 8.5, 6});
      // An ordinary piglin stands by as a check: since it attacks, the player can be seen, and the
      // calm of the other two is their own.
      Mob& piglin = field.put("mobs_yrm:piglin", {0, 8.5, 8});
      field.anna.wait(1);
      // An id of 0 means that there is no target.
      SAME(values(piglin.state, first.attack.id(), second.attack.id()), "attack 0 0");
      piglin.object.remove();
      // Only the first is hit. The second has to turn on her as well, through group_attack.
      field.anna.go(first.object.pos() + Vec{0, 0, 2}).aim(first.object).hit();
      CHECK(first.attack == field.anna.player() && second.attack == field.anna.player());
    }};

const Test rovers{
    "a rover slips away when it is hit; a dead one lies where it fell", [] {
      Plain field;
      const Vec start{3, 8.5, 5.5};
      // The same blow twice: once the rover lives on and has to be elsewhere, once it dies of it
      // and has to stay.
      for (const bool is_deadly : {false, true}) {
        Mob& mob = field.put("mobs_yrm:rover", start);
        Object rover = mob.object;  // it may slip away to where no land is awake
        field.anna.wait(0.1);
        // So little is left that a bare fist kills it.
        if (is_deadly) mob.health = 0.5;
        field.anna.aim(rover).hit();
        // Time for the leap, which is put off until the blow is over, to happen or not.
        field.anna.wait(0.3);
        // Nearer than one node to the start is right for the dead one and wrong for the living
        // one, so both cases fit in a single comparison.
        SAME(distance(rover.pos(), start) < 1, is_deadly);
        rover.remove();
      }
    }};

const Test rain{
    "a rover slips away from the rain, to where there is a roof", [] {
      // The roof begins 5 nodes from the rover and ends 11 away, so more land than usual has to be
      // awake.
      Plain field("true", "4");
      // Seven by fifteen nodes at a height of 13, within the 16 nodes that slip_away searches.
      for (int x = 8; x <= 14; ++x)
        for (int z = 0; z <= 14; ++z) set_node({x, 13, z}, {"kyr_core:stone"});
      clear_biomes();  // deserts have no rain
      const Object rover = field.put("mobs_yrm:rover", {3, 8.5, 8}).object;
      kyr_weather::change_weather("rain");
      field.anna.wait(60);
      // Being alive counts too, as water hurts a rover.
      CHECK(rover && !kyr_weather::is_outdoor(rover.pos()));
    }};

const Test turns_to_the_living{
    "a monster that has killed somebody turns to the living, though the dead one doesn't come back", [] {
      Plain field;
      set_time_of_day(0);
      Hand bert(field.game, "bert");
      // Bert is 9 nodes from the zombie and anna only 2, so she is the first one it goes for.
      bert.go({3, 8.5, 14});
      field.anna.player().set_health(1);
      field.put("mobs_yrm:zombie", {3, 8.5, 5});
      bert.wait(40);
      // A health of 0 shows that she died and hasn't come back, so the zombie has turned away from
      // a dead player who is still in the game.
      SAME(values(field.anna.player().health(), bert.player().health() < 20), values(0, true));
    }};

const Test no_cover{
    "a zombie strikes who stands on a slab or bed, at a ladder, chain, fence or open door, not behind a shut one", [] {
      struct Row {
        // The node she stands in or at. Feet is the height she stands at on it, 9 on a slab for
        // example instead of 8.5 on the ground.
        Node there;
        double feet = 8.5;
        int clicks = 0;    // on a door
        double aside = 0;  // as one leans on it
      };
      const Name door = "kyr_doors:wooden_door";
      for (const Row& row : {Row{{"kyr_stairs:slab_stone"}, 9}, Row{{"kyr_beds:bed_red_bottom"}, 9.1},
               Row{{"kyr_core:ladder", 4}}, Row{{"kyr_lanterns:chain"}, 8.5, 0, 0.42},
               Row{{"kyr_fences:fence"}, 8.5, 0, 0.43}, Row{{door}, 8.5, 1}, Row{{door}, 8.5, 2}}) {
        Plain field;
        set_time_of_day(0);
        set_node({3, 9, 4}, {"kyr_core:stone"});  // the ladder leans on it
        // Doors are placed by hand below, as a player would, since they take up two nodes and face
        // the one who sets them. Chains and fences, the rows with an offset, get a second node on
        // top.
        if (row.clicks == 0) set_node({3, 9, 3}, row.there);
        if (row.aside != 0) set_node({3, 10, 3}, row.there);
        if (row.clicks > 0) field.anna.go({1, 8.5, 3}).holds(door).aim({3, 8, 3}, {0, 1, 0}).place();
        // One click opens the door, two open and shut it again.
        for (int i = 0; i < row.clicks; ++i) {
          field.anna.aim({3, 9, 3}).place();
          field.anna.wait(0.5);
        }
        const bool is_shut = row.clicks == 2;
        // For the shut door a closet is built around her, two high, so that the door is the only
        // way in. Left out for the others, whom the zombie has to reach.
        for (const int y : {9, 10})
          for (const Pos wall : {Pos{3, y, 2}, {2, y, 2}, {1, y, 3}, {2, y, 4}, {3, y, 4}})
            if (is_shut) set_node(wall, {"kyr_core:stone"});
        field.anna.go({is_shut ? 2.2 : 3 + row.aside, row.feet, 3});
        field.put("mobs_yrm:zombie", {5, 8.5, 3});
        field.anna.wait(10);
        // The zombie has to wound her in each row but that of the shut door.
        SAME(values(row.there.name, row.clicks, field.anna.player().health() < 20),
            values(row.there.name, row.clicks, !is_shut));
      }
    }};

const Test ring{
    "nobody is struck or set on fire through a ring of panes, fences or slabs, wherever the monster stands", [] {
      constexpr Name slabs = "kyr_stairs:slab_stone_top";  // half a node lies open between them
      for (const Name wall : {Name("panes:pane_natural_flat"), Name("kyr_fences:fence"), slabs}) {
        Plain field;
        set_time_of_day(0);
        // Eight columns, two nodes high, around the one in the middle, where she stands.
        for (int x = 2; x <= 4; ++x)
          for (int z = 2; z <= 4; ++z)
            for (const int y : {9, 10})
              if (x == 3 && z == 3) continue;
              else if (wall == slabs) set_node({x, y, z}, {wall});
              else field.anna.go({3, 8.5, 3}).holds(wall).aim({x, y - 1, z}, {0, 1, 0}).place();
        // Some thirty places along one side of the ring, a tenth of a node apart, as a gap may
        // show only at a certain angle.
        for (double aside = -1.5; aside < 1.6; aside += 0.1) {
          const Object vindicator =
              field.put("mobs_yrm:vindicator", {wall == slabs ? 1.1 : 1.5, 8.5, 3 + aside}).object;
          // The vindicator burns for 10 seconds, longer than the 6 she spends at her three spots,
          // so fire gets its chance throughout.
          kyr_burning::set_on_fire(vindicator, 10);
          // The middle, a little away from the corner and as far towards it as the wall allows.
          // Slabs fill the whole width of their nodes, so there she stays farther in than with
          // thin panes.
          for (const double at : {3.0, 3.2, wall == slabs ? 2.8 : 2.45}) field.anna.go({at, 8.5, at}).wait(2, 0.1);
          Object(vindicator).remove();
        }
        SAME(values(wall, field.anna.player().health()), values(wall, 20));
      }
    }};

const Test narrow_ways{
    "monsters come through doorways, gates and tunnels, over bridges and round corners, lava and what is too narrow",
    [] {
      constexpr Vec prey{3, 8.5, 12};
      // Fills a box, both corners included. The rows below build walls with it, or with "air" dig
      // into what is there.
      const auto fill = [](Pos low, Pos high, Name node) {
        for (int x = low.x; x <= high.x; ++x)
          for (int y = low.y; y <= high.y; ++y)
            for (int z = low.z; z <= high.z; ++z) set_node({x, y, z}, {node});
      };
      for (const std::string way : {"doorway", "gate", "barn", "tunnel", "bridge", "corner", "gap", "lava"}) {
        Plain field("true", "2");
        set_time_of_day(0);
        const Name stone = "kyr_core:stone";
        // For the bridge, land is taken away on both sides and only x = 3 is left; the lava leaves
        // one dry path at x = 0. Whatever isn't named here starts as a block of stone, to be
        // hollowed out below.
        if (way == "corner") fill({3, 9, 3}, {3, 11, 11}, stone);
        else if (way == "bridge") fill({-12, 2, 6}, {2, 9, 9}, "air"), fill({4, 2, 6}, {15, 9, 9}, "air");
        else if (way == "lava")
          fill({-12, 8, 6}, {-1, 8, 7}, "kyr_core:lava_source"), fill({1, 8, 6}, {15, 8, 7}, "kyr_core:lava_source");
        else if (way == "gap")
          fill({-1, 9, 8}, {2, 13, 8}, "kyr_core:tree"), fill({4, 9, 8}, {7, 13, 8}, "kyr_core:tree");
        else fill({-2, 9, 9}, {8, 11, 15}, stone);
        if (way == "tunnel") fill({3, 9, 9}, {3, 10, 12}, "air");
        // A room with a roof at 11 and an opening at z = 9. It is one node wide, or two for the
        // barn.
        if (way == "doorway" || way == "gate" || way == "barn") {
          fill({-1, 9, 10}, {7, 10, 14}, "air");
          fill({3, 9, 9}, {way == "barn" ? 4 : 3, 10, 9}, "air");
        }
        // The gate is set into the doorway by hand and then opened, so its open leaves are what
        // the monsters have to pass.
        if (way == "gate") {
          field.anna.go({3, 8.5, 7}).turn(0, 0).holds("kyr_fences:fence_gate").aim({3, 8, 9}, {0, 1, 0}).place();
          field.anna.aim({3, 9, 9}).place();
        }
        // A spider is 1.4 wide. It fits through the two nodes of the barn but not through the
        // single one between the trees, and there has to go around them.
        const bool is_wide = way == "gap" || way == "barn";
        for (const Name kind : {is_wide ? "mobs_yrm:spider" : "mobs_yrm:zombie", "mobs_yrm:vindicator"})
          for (const double aside : {-1.5, 0.7, 2.0}) {
            const Vec start{3 + aside, 8.5, way == "corner" ? 8.0 : 3.0};
            const Mob& monster = field.put(kind, start);
            for (int step = 0; step < 30 && monster.state != "attack"; ++step)  // it sees her before she gets away
              field.anna.go(start + Vec{0, 0, 2.4}).wait(0.1);
            // A blow from before the chase must not count as an arrival.
            field.anna.player().set_health(20);
            // From here she is held behind the obstacle for up to 15 seconds, and only a monster
            // that has found its way can wound her.
            for (int step = 0; step < 150 && field.anna.player().health() == 20; ++step) field.anna.go(prey).wait(0.1);
            SAME(values(way, kind, aside, field.anna.player().health() < 20), values(way, kind, aside, true));
            Object(monster.object).remove();
          }
      }
    }};

const Test onto_bridge{
    "monsters that run after somebody onto a bridge one wide cross it, and don't stay on its edge", [] {
      for (const Name kind : {"mobs_yrm:vindicator", "mobs_yrm:spider", "mobs_yrm:zombie"})
        for (const double aside : {-1.0, 0.0, 1.0}) {
          Plain field("true", "2");
          set_time_of_day(0);
          // Takes the land away from 5 to 11, down to a height of 2, except for the strip at x =
          // 3.
          for (int x = -12; x <= 15; ++x)
            for (int z = 5; z <= 11; ++z)
              for (int y = 2; y <= 10 && x != 3; ++y) set_node({x, y, z}, {"air"});
          // It starts 7 nodes to the side, so it arrives at a slant and has to turn sharply to get
          // onto the bridge.
          const Object monster = field.put(kind, {-4, 8.5, 2 + aside}).object;
          // She waits just before the bridge until it is within 4 nodes, then is across at once.
          // That way it reaches the edge at full speed.
          for (int step = 0; step < 40 && distance(monster.pos(), {3, 8.5, 4}) > 4; ++step)
            field.anna.go({3, 8.5, 4}).wait(0.1);
          field.anna.player().set_health(20);
          for (int step = 0; step < 150 && field.anna.player().health() == 20; ++step)
            field.anna.go({3, 8.5, 14}).wait(0.1);
          SAME(values(kind, aside, field.anna.player().health() < 20), values(kind, aside, true));
        }
    }};

const Test duels{
    "a golem and a zombie that run at each other meet, and don't circle around each other for ever", [] {
      Plain field("true", "2");
      set_time_of_day(0);
      // She stands high up on a stone of her own, out of the fight but near enough for it to go
      // on.
      field.anna.go({3, 18, 20});
      set_node({3, 17, 20}, {"kyr_core:stone"});
      for (int duel = 0; duel < 8; ++duel) {
        const Object golem = field.put("mobs_yrm:iron_golem", {0, 8.5, 3}).object;
        // Each duel starts the zombie a tenth of a second later than the one before, up to 0.7, so
        // the two meet at different points of their steps.
        field.anna.wait(0.1 * duel, 0.1);
        const Object zombie = field.put("mobs_yrm:zombie", {5, 8.5, 3}).object;
        // The golem has 20 seconds. If the two circled each other, the zombie would still be
        // there.
        for (int step = 0; step < 200 && zombie; ++step) field.anna.wait(0.1);
        SAME(values(duel, !zombie), values(duel, true));
        Object(golem).remove();
        if (zombie) Object(zombie).remove();
      }
    }};

const Test out_of_reach{
    "a golem doesn't stand for ever before a chasm behind which a husk is while there are monsters on its side", [] {
      Plain field("true", "2");
      // Digs a square ditch and leaves an island of three by three nodes around {3, 8, 3}, with
      // five nodes of nothing on each side.
      for (int x = -3; x <= 9; ++x)
        for (int z = -3; z <= 9; ++z)
          for (int y = 2; y <= 8; ++y)
            if (std::max(std::abs(x - 3), std::abs(z - 3)) > 1) set_node({x, y, z}, {"air"});
      field.anna.go({12, 8.5, 12});
      field.put("mobs_yrm:husk", {3, 8.5, 3});
      Mob& golem = field.put("mobs_yrm:iron_golem", {3, 8.5, 12});
      field.anna.wait(5);
      // Makes sure that the golem has chosen the husk it can't get at; otherwise the rest would
      // prove nothing.
      SAME(golem.attack.entity_name(), "mobs_yrm:husk");
      std::vector<Object> spiders;  // by day they attack nobody
      for (const double x : {0, 3, 6}) spiders.push_back(field.put("mobs_yrm:spider", {x, 8.5, 14}).object);
      // The mob is looked up anew each time, because a spider may be gone by then and has no
      // health to ask for.
      const auto is_struck = [](Object spider) {
        const Mob* mob = kyr_mobs::mob_of(spider);
        return mob && mob->health < mob->hp_max;
      };
      for (int second = 0; second < 40 && std::ranges::none_of(spiders, is_struck); ++second) field.anna.wait(1);
      CHECK(std::ranges::any_of(spiders, is_struck));
    }};

const Test lowered_eyes{
    "who walks towards a rover keeps their eyes on the ground, also when they have come there", [] {
      Plain field("true", "3");
      // A path one node above the plain, which brings her eyes nearer to the height of the rover's
      // face.
      for (int x = 2; x <= 4; ++x)
        for (int z = -8; z <= 8; ++z) {
          force_node({x, 9, z});
          set_node({x, 9, z}, {"kyr_core:stone"});
        }
      field.anna.go({3, 9.5, -8}).turn(180, 0).wait(1);
      const Object rover = add_entity({3, 8.5, 20}, "mobs_yrm:rover");
      // If the rover strolled about, it could get into her look or out of it by chance.
      kyr_mobs::mob_of(rover)->walk_chance = 0;
      field.anna.line("walk 3 7");
      field.anna.wait(3);
      // She has to have come along the path, not have stayed behind, and still be unhurt.
      SAME(values(field.anna.player().pos().z > 6, field.anna.player().health()), values(true, 20));
    }};

const Test eyes_on_slope{
    "who walks down a slope doesn't look a rover below in the face", [] {
      Plain field("true", "3");
      constexpr int top = 40, far = 20;
      // Goes down two nodes in every three: 40 at the start, and at 20 it is 40 - 13, so 27,
      // because the division drops the rest.
      const auto height = [](int z) { return top - std::max(z, 0) * 2 / 3; };
      for (int z = -1; z <= far + 2; ++z)
        for (int x = 2; x <= 4; ++x)
          for (int deep = 0; deep < 2; ++deep) {
            force_node({x, height(z), z});
            set_node({x, height(z) - deep, z}, {"kyr_core:stone"});
          }
      field.anna.go({3, top + 0.5, 0}).wait(1);
      Mob& rover = field.put("mobs_yrm:rover", {3, height(far) + 0.5, far});
      rover.walk_chance = 0;
      // She stops 5 nodes before the rover, at 15, after looking down towards it all the way.
      field.anna.line(cat("walk 3 ", far - 5));
      field.anna.wait(1);
      SAME(values(field.anna.player().pos().z > far - 6, rover.state == "attack"), values(true, false));
    }};

const Test bare_plain{
    "a rover lives through the rain where there is neither a roof nor a tree", [] {
      // Built without Plain, as it needs a flag of its own that keeps trees and other growth out
      // of the land.
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"mg_flags", "nodecorations"}}});
      Hand anna(game, "anna");
      anna.go({3, 8.5, 3});
      clear_biomes();
      const Object rover = add_entity({3, 8.5, 8}, "mobs_yrm:rover");
      kyr_weather::change_weather("rain");
      anna.wait(60);
      // Still outdoors means that no shelter has saved it: it has lived through the minute in the
      // rain.
      CHECK(rover && kyr_weather::is_outdoor(rover.pos()));
    }};

const Test shields{
    "what comes with a blow reaches also those whose armour takes the wound, but not those with a raised shield", [] {
      const struct {
        Name monster;
        double away;
        bool has_shield;
        const char* gets;
      } rows[] = {
          {"mobs_yrm:cave_spider", 1.5, true, "nothing"},
          {"mobs_yrm:cave_spider", 1.5, false, "poison"},
          {"mobs_yrm:shulker", 8, true, "nothing"},
          {"mobs_yrm:shulker", 8, false, "levitation"},
          {"mobs_yrm:blaze", 8, false, "fire"},
      };
      for (const auto& row : rows) {
        Plain field;
        set_time_of_day(0);
        const Player anna = field.anna.player();
        // Full diamond armour with protection takes most of each wound, so what is left to notice
        // is the effect that comes with it.
        for (const kyr_armor::Element& piece : kyr_armor::elements)
          anna.inventory().set("armor", piece.index,
              kyr_enchanting::enchant(ItemStack(cat("kyr_armor:", piece.name, "_diamond")), "protection", 4));
        // Both hold something and press the same key towards the monster; only the shield is
        // raised by it. So the rows differ in nothing else.
        field.anna.holds({row.has_shield ? Name("kyr_shields:shield") : Name("kyr_core:stick")})
            .turn(0, 0)
            .keys({Key::place})
            .wait(1);
        Object monster = field.put(row.monster, {3, 8.5, 3 + row.away}).object;
        std::string gets = "nothing";
        for (int step = 0; step < 80 && gets == "nothing"; ++step) {
          // Held at its distance and straight in front of her, so that nothing gets past the
          // shield from the side.
          monster.set_pos({3, 8.5, 3 + row.away});
          field.anna.wait(0.1);
          if (kyr_burning::is_burning(anna)) gets = "fire";
          for (const char* effect : {"poison", "levitation"})
            if (kyr_potions::has_effect(anna, effect)) gets = effect;
        }
        SAME(values(row.monster, row.has_shield, gets), values(row.monster, row.has_shield, row.gets));
      }
    }};

const Test jockeys{
    "a skeleton that rides a spider still does so after a restart", [] {
      // The folder outlives the game in it, so the restarted one finds the same world.
      const TestFolder folder;
      Game game(flat_land(folder));
      Hand anna(game, "anna");
      anna.go({9, 8.5, 9}).wait(0.2);
      set_time_of_day(0);
      // Mounts it directly with the same height as be_skeleton, instead of waiting for the one in
      // a hundred.
      kyr_mobs::mob_of(add_entity({3, 8.5, 3}, "mobs_yrm:skeleton"))->jock_to("mobs_yrm:spider", {0, 7, 0}, {0, 0, 0});
      // Names each rider with its mount, and those that have neither mount nor rider. A mount is
      // only named through its rider, so a pair that has come apart or been doubled gives another
      // text.
      const auto look = [] {
        std::string all;
        for (const Object object : all_entities())
          if (const Object mount = object.parent()) all += cat(object.entity_name(), " on ", mount.entity_name());
          else if (object.children().empty()) all += cat(object.entity_name(), " alone");
        return all;
      };
      anna.wait(0.3);
      // Looked at before the restart as well, to show that the pair was there to be saved.
      SAME(look(), "mobs_yrm:skeleton on mobs_yrm:spider");
      anna.restart();
      anna.join("anna");
      anna.wait(0.3);
      SAME(look(), "mobs_yrm:skeleton on mobs_yrm:spider");
    }};

const Test left_by_rider{
    "a chicken whose rider has gone is still there after a restart", [] {
      const TestFolder folder;
      Game game(flat_land(folder));
      Hand anna(game, "anna");
      anna.go({9, 8.5, 9}).wait(0.2);
      set_time_of_day(0);
      const Object rider = add_entity({3, 8.5, 3}, "mobs_yrm:baby_zombie");
      kyr_mobs::mob_of(rider)->jock_to("mobs_yrm:chicken", {0, 5, 0}, {0, 0, 0});
      anna.wait(0.3);
      // Takes the rider away but leaves the chicken, which is no monster.
      anna.say("/clearmobs monster");
      anna.restart();
      anna.join("anna");
      anna.wait(0.3);
      // Exactly one: it must be neither lost with its rider nor there twice.
      SAME(std::ranges::count(all_entities(), Name("mobs_yrm:chicken"), &Object::entity_name), 1);
    }};

const Test carried{
    "a chicken carries its rider to the prey", [] {
      Plain field;
      set_time_of_day(0);
      // The baby starts 12 nodes off on its mount, and within 20 seconds the two have to get near
      // enough to strike.
      field.put("mobs_yrm:baby_husk", {3, 8.5, 15}).jock_to("mobs_yrm:chicken", {0, 5, 0}, {0, 0, 0});
      field.anna.wait(20);
      CHECK(field.anna.player().health() < 20);
    }};

const Test embers{
    "a piglin gets off the magma that burns its feet", [] {
      Plain field;
      // Five by five nodes with the piglin in the middle, so a single step doesn't bring it off
      // them.
      for (int x = 1; x <= 5; ++x)
        for (int z = 8; z <= 12; ++z) set_node({x, 8, z}, {"kyr_nether:magma"});
      constexpr Pos cave{12, 4, 12};  // nobody to run to
      for (const Pos pos : {cave, cave.above()}) set_node(pos, {"air"});
      field.anna.go(Vec(cave) - Vec{0, 0.5, 0});
      const Object piglin = field.put("mobs_yrm:piglin", {3, 8.5, 10}).object;
      field.anna.wait(25);
      // It has to be alive, and the node under it must be something else.
      CHECK(piglin && node_name(node_at(piglin.pos()).below()) != "kyr_nether:magma");
    }};

const Test stares{
    "a rover minds a look into its face, and none that passes beside it", [] {
      Plain field;
      constexpr double away = 20, face = 2.6;
      Mob& rover = field.put("mobs_yrm:rover", {3, 8.5, 3 + away});
      // The angle from her eyes up to the face, 2.6 above the rover's feet as in mind_looks.
      // Turned that way she looks exactly into it.
      const double up = std::atan2(face - field.anna.player().eye_height(), away) * 180 / M_PI;
      constexpr double beside = 4;  // degrees
      // At 20 nodes, 4 degrees are about 1.4 nodes, more than three times the 0.4 that counts as
      // the face.
      field.anna.turn(beside, -up).wait(0.3);
      CHECK(rover.state != "attack");
      field.anna.turn(0, -up).wait(0.3);
      CHECK(rover.state == "attack");
    }};

const Test fuses{
    "a stalker hisses before it explodes, long enough to run", [] {
      Plain field;
      Mob& stalker = field.put("mobs_yrm:stalker", {3, 8.5, 5});
      const Object object = stalker.object;
      double until_fuse = 0, until_blast = 0;
      // Counts the time until the fuse is heard, then the next loop goes on from there until the
      // stalker is gone.
      for (; until_fuse < 5 && !contains(field.heard(), "tnt_ignite"); until_fuse += 0.1) field.anna.wait(0.1);
      for (; until_blast < 5 && object; until_blast += 0.1) field.anna.wait(0.1);
      // The fuse has to start soon, and between it and the bang there must be more than 1.2
      // seconds to get away but less than 2.
      CHECK(until_fuse < 2 && until_blast > 1.2 && until_blast < 2);
    }};

const Test cell{
    "whoever stands in a cell whose walls touch only by their edges is safe from what lurks at its corner", [] {
      for (const char* name : {"mobs_yrm:stalker", "mobs_yrm:zombie"}) {
        Plain field;
        for (int y = 9; y <= 10; ++y)
          for (const Pos wall : {Pos{6, y, 5}, {4, y, 5}, {5, y, 6}, {5, y, 4}}) set_node(wall, {"kyr_core:stone"});
        set_node({5, 11, 5}, {"kyr_core:stone"});
        field.anna.go({5, 8.5, 5});
        // Just outside that corner, about 1.1 nodes from her and well within reach if nothing were
        // between them.
        field.put(name, {5.8, 8.5, 5.8});
        field.anna.wait(8);
        SAME(field.anna.player().health(), 20);
      }
    }};

const Test bangs{
    "a stalker hurts players with a bang even where creatures may break nothing", [] {
      Plain field("false");
      const Object object = field.put("mobs_yrm:stalker", {3, 8.5, 5}).object;
      for (int step = 0; step < 50 && object; ++step) field.anna.wait(0.1);
      // Where nothing may be broken, the sound has to come from the one set in be_stalker.
      CHECK(contains(field.heard(), "tnt_explode"));
      CHECK(field.anna.player().health() < 20);
      // The ground between the two must be whole, though she is wounded.
      SAME(node_name({3, 8, 4}).text(), "kyr_core:dirt_with_grass");
    }};

const Test past_pillars{
    "no pillar keeps the dragon away from whom it fights, also in a hole in the ground", [] {
      Game game({.game = "tarnwick", .settings = {{"mg_name", "flat"}, {"active_block_range", "3"}}});
      Hand anna(game, "anna");
      anna.go({0, 7.5, -9});
      // A hole one node deep, in which her feet are at 7.5. She waits beside it first and goes in
      // only once the dragon is after her.
      set_node({0, 8, -9}, {"air"});
      anna.go({0, 8.5, -7});
      for (int x = -6; x <= -1; ++x)  // it sees past it, but is too broad
        for (int z = 0; z <= 3; ++z)
          for (int y = 9; y <= 30; ++y) set_node({x, y, z}, {"kyr_core:obsidian"});
      // She has to last through 40 seconds of the dragon, as only its way to her matters here.
      kyr_potions::give_effect_by_level("resistance", anna.player(), 5, 10000);
      const Object dragon = add_entity({0, 9, 10}, "mobs_yrm:enderdragon");
      anna.wait(0.5);  // it sees her on her way into the hole
      anna.go({0, 7.5, -9});
      double nearest = 100;
      for (int i = 0; i < 400 && nearest > 3; ++i) {
        anna.wait(0.1);
        nearest = std::min(nearest, distance(dragon.pos(), anna.player().pos()));
      }
      // Her wounds say nothing here, so its nearest approach is measured instead.
      CHECK(nearest <= 3);
    }};

// Walls and a lid of the given node around a room of two by two, three nodes high. With "air" the
// same call takes the cage away again.
void set_cage(Name node) {
  for (int x = 2; x <= 5; ++x)
    for (int z = 2; z <= 5; ++z)
      for (int y = 9; y <= 12; ++y)
        if (y == 12 || x == 2 || x == 5 || z == 2 || z == 5) set_node({x, y, z}, {node});
}

const Test cage{
    "raiders turn from a golem in a cage to a player, or let it be", [] {
      for (const char* raider : {"mobs_yrm:pillager", "mobs_yrm:vindicator"})
        for (const bool is_she_there : {true, false}) {
          Game game("tarnwick");
          Hand anna(game, "anna");
          force_node({3, 9, 3});
          set_cage("kyr_fences:dark_oak_fence");
          add_entity({3.5, 8.5, 3.5}, "mobs_yrm:iron_golem");
          // At 20 she is 12 nodes from the raider, at 30 she is 22 away and merely keeps the game
          // going there.
          anna.go({3, 8.5, is_she_there ? 20.0 : 30.0});
          const Mob& mob = *kyr_mobs::mob_of(add_entity({3.5, 8.5, 8}, raider));
          anna.wait(5);
          CHECK(mob.attack && mob.attack.is("mobs_yrm:iron_golem"));
          // With her near, the raider has to wound her. With her far off, it is enough that it
          // stops attacking.
          const auto is_well = [&] { return is_she_there ? anna.player().health() < 20 : mob.state != "attack"; };
          for (int i = 0; i < 250 && !is_well(); ++i) anna.wait(0.1);  // later the one that let it be is gone for good
          SAME(values(raider, is_she_there, is_well()), values(raider, is_she_there, true));
        }
    }};

const Test under_a_branch{
    "a raider whose arrows all stick in the branch before a villager on a tower goes on to a player", [] {
      Plain field("true", "2");
      Hand& anna = field.anna;
      anna.go({30, 8.5, 3});
      // A tower of four nodes, with the villager on top at 12.5.
      for (int y = 9; y < 13; ++y) set_node({3, y, 14}, {"kyr_core:stone"});
      set_node({4, 10, 5}, {"kyr_core:leaves"});  // an arrow is broader than the look that passes beside it
      add_entity({3, 12.5, 14}, "mobs_yrm:villager");
      add_entity({3.45, 8.5, 3}, "mobs_yrm:pillager");
      anna.wait(2, 0.1);
      // Until now she was some 27 nodes away, so the raider took the villager first. Here she is
      // about 9 away and in the open.
      anna.go({-6, 8.5, 3});
      for (int i = 0; i < 400 && anna.player().health() == 20; ++i) anna.wait(0.1);
      CHECK(anna.player().health() < 20);
    }};

const Test held_up{
    "a golem isn't held up for long by monsters that it can't get at, also when there are many", [] {
      for (const int monsters : {2, 5}) {
        Game game("tarnwick");
        Hand anna(game, "anna");
        set_time_of_day(0);
        force_node({3, 9, 3});
        set_cage("kyr_fences:dark_oak_fence");
        for (int i = 0; i < monsters; ++i) add_entity({3.2 + 0.15 * i, 8.5, 3.2 + 0.15 * i}, "mobs_yrm:zombie");
        anna.go({3, 8.5, 30});
        const Object golem = add_entity({3.5, 8.5, 9}, "mobs_yrm:iron_golem");
        double busy = 0;
        for (int i = 0; i < 600; ++i) {
          anna.wait(0.1);
          // Adds up the time the golem spends attacking, over a whole minute.
          if (golem && kyr_mobs::mob_of(golem)->state == "attack") busy += 0.1;
        }
        // More than 5 seconds show that it has tried at all, less than 20 that it gives up, and
        // five monsters must not take it longer than two.
        SAME(values(monsters, busy > 5, busy < 20), values(monsters, true, true));
      }
    }};

const Test let_out{
    "a raider that has let a golem in a cage be fights it when it comes out", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      force_node({3, 9, 3});
      set_cage("kyr_fences:dark_oak_fence");
      const Object golem = add_entity({3.5, 8.5, 3.5}, "mobs_yrm:iron_golem");
      anna.go({3, 8.5, 30});
      const Object raider = add_entity({3.5, 8.5, 8}, "mobs_yrm:vindicator");
      const auto fights = [&] { return raider && kyr_mobs::mob_of(raider)->attack == golem; };
      // Goes on for at least 5 seconds, since before its first look the raider isn't fighting
      // either, and then until it lets the golem be.
      for (int i = 0; i < 300 && (i < 50 || fights()); ++i) anna.wait(0.1);
      CHECK(raider && !fights());
      set_cage("air");
      for (int i = 0; i < 100 && !fights(); ++i) anna.wait(0.1);
      // Having given up on the golem once must not last when the way to it is open.
      CHECK(fights());
    }};

}  // namespace
}  // namespace tarnwick::mobs_yrm
