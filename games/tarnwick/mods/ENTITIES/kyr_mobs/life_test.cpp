/*
 * Runs whole games with two small kinds of mob, a cow and a zombie, and looks at what becomes of
 * them. Most tests put a mob near the player Anna, change its fields directly, let time pass and
 * compare. Saving is tested by sending her far away, by restarting, or by opening a second game on
 * the same folder. A pointer or reference to a mob doesn't outlive its sleep, so it has to be
 * fetched again afterwards.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/parts.h"
#include "kyr_potions/kyr_potions.h"
#include "testing/flat_land.h"

namespace tarnwick::kyr_mobs {
namespace {

Object put(Vec pos, Name mob, const std::string& data = "") {
  force_node(node_at(pos));
  return add_entity(pos, mob, data);
}

// Fields of the test's own, one for each kind of value: text, number, position and object. The
// first three are expected to be saved, the last is not.
constexpr Field<std::string> color{"color"};
constexpr Field<double> strength{"strength"};
constexpr Field<Vec> portal{"portal"};
constexpr Field<Object> beam{"beam"};

// The cow has two textures, so that a draw can be told from a fixed choice, and its health has a
// range to check. Its on_spawn succeeds for a child alone, which shows whether it is asked again
// after a failure.
void define() {
  register_mob(":try:cow",
      {
          .type = "animal",
          .spawn_class = "passive",
          .mesh = "cow.obj",
          .textures = {{"brown.png"}, {"white.png"}},
          .child_texture = {"calf.png"},
          .gotten_texture = {"bare.png"},
          .visual_size = {3, 3, 3},
          .collisionbox = {-0.5, 0, -0.5, 0.5, 1.5, 0.5},
          .hp_min = 8,
          .hp_max = 12,
          .drops = {{"kyr_core:stick"}, {"kyr_core:apple", 2}},
          .on_spawn = [](Mob& mob) { return mob.child; },
      });
  register_mob(":try:zombie", {.type = "monster", .spawn_class = "hostile", .textures = {{"zombie.png"}}});
}

const Test born{
    "a mob draws its health and looks; a young one is half as big", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      std::set<std::string> looks;
      // With two looks, the chance that forty draws all give the same one is 2 in 2^40, so the
      // check for both below is dependable.
      for (int i = 0; i < 40; ++i) {
        Object cow = put({2, 9, 0}, "try:cow");
        const Mob& mob = *mob_of(cow);
        CHECK(mob.health >= 8 && mob.health <= 12 && mob.health == cow[tarnwick::health] && mob.breath == 15);
        looks.insert(cow.properties().textures[0].str());
        cow.remove();
      }
      SAME(looks.size(), 2);
      anna.go({0, 8.5, 0});
      Mob* mob = mob_of(put({2, 9, 0}, "try:cow"));
      // Otherwise it could despawn when Anna goes away, and there would be nothing to wake.
      mob->persistent = true;
      // After it has slept, while nobody was near.
      const auto look = [&] {
        // At 300 nodes the cow is put to sleep, which the empty list confirms. Coming back makes a
        // new Mob from the saved data, so mob is set again.
        anna.go({0, 8.5, 300}).wait(3);
        CHECK(all_entities().empty());
        anna.go({0, 8.5, 0}).wait(0.1);
        mob = mob_of(all_entities().at(0));
        const Properties& p = mob->object.properties();
        return cat(p.textures[0], " ", p.visual_size->x, " ", p.collision_box->y1, " ", p.selection_box->y1);
      };
      mob->gotten = true;
      // Texture, width, and the upper ends of both boxes. A gotten cow changes its texture but not
      // its size.
      SAME(look(), "bare.png 3 1.5 1.5");
      mob->child = true;
      // Both rounds must give 1.5, half of the base size 3. Halving the present size instead would
      // give 0.75 in the second.
      for (int i = 0; i < 2; ++i) SAME(look(), "calf.png 1.5 0.75 0.75");  // it doesn't shrink with each waking
      // It was false while the cow was grown, and became true at the first waking as a child.
      SAME(mob->on_spawn_run, true);
    }};

// Two games share one folder, and the inner block closes the first before the second opens. The
// second also changes the definition, so that saved values and defined ones can be told apart.
const Test kept{
    "what changed about a mob lasts; what didn't follows its definition", [] {
      const TestFolder folder;
      const auto options = [&](void (*define)()) {
        return GameOptions{
            .game = "tarnwick",
            .world = folder,
            .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
            .pass_errors_on = true,
            .define = define,
        };
      };
      {
        Game game(options(define));
        Hand anna(game, "anna");
        anna.wait(0.2);
        Mob& mob = *mob_of(put({2, 9, 0}, "try:cow"));
        // Both are needed: choose_look keeps a look if the number is valid and the texture is
        // there.
        mob.texture_selected = 2;
        mob.base_texture = {"white.png"};
        mob.health = 3;
        mob.walk_chance = 0;
        mob.jump = false;
        mob.tamed = true;
        mob.owner = "anna";
        mob.order = "sit";
        mob._home = Vec{1, 2, 3};
        mob.drops = {{"kyr_core:stone", 1, 2, 3, Looting::common}};
        mob.sounds.random = {"moo", 0.5};
        mob.state = "attack";
        mob.attack = anna.player();
        mob.object.set(color, "red");
        mob.object.set(strength, 2.5);
        mob.object.set(portal, Vec{4, 5, 6});
        mob.object.set(beam, anna.player());
        game.save();
        SAME(cat(mob.state, " ", mob.attack == anna.player()), "attack true");  // saving alone changes nothing about it
      }
      Game game(options([] {
        define();
        // The mob never had its own run_velocity, so it follows the new 7. Its walk_chance was set
        // to 0, which must win over the new 30.
        find_mob("try:cow")->run_velocity = 7;
        find_mob("try:cow")->walk_chance = 30;
      }));
      Hand anna(game, "anna");
      anna.wait(0.2);
      std::vector<Object> all = all_entities();
      SAME(all.size(), 1);
      const Mob& mob = *mob_of(all.at(0));
      SAME(cat(mob.health, " ", mob.walk_chance, " ", mob.run_velocity, " ", mob.jump), "3 0 7 false");
      SAME(values(mob.tamed, mob.owner, mob.order, *mob._home, mob.sounds.random.name), "true anna sit (1,2,3) moo");
      const MobDrop& drop = mob.drops[0];
      SAME(values(mob.drops.size(), drop.name, drop.max, drop.looting == Looting::common), "1 kyr_core:stone 3 true");
      // The fight isn't carried over: the mob wakes standing and without a target, though it was
      // saved while attacking.
      SAME(cat(mob.state, " ", mob.attack.id(), " ", mob.object.properties().textures[0]), "stand 0 white.png");
      SAME(values(*mob.object[color], *mob.object[strength], *mob.object[portal], mob.object[beam] == nullptr),
          "red 2.5 (4,5,6) true");
    }};

// The restart falls half a second after the deadly blow. Afterwards exactly one stick may lie
// there: none would mean that the drop was lost, two that it died twice.
const Test dying{
    "a mob that is saved while it dies finishes dying, and leaves what it has", [] {
      const TestFolder folder;
      Game game(flat_land(folder, define));
      Hand anna(game, "anna");
      anna.go({2, 8.5, 4}).wait(0.2);
      Mob& cow = *mob_of(put({2, 8.5, 2}, "try:cow"));
      cow.drops = {{"kyr_core:stick"}};
      cow.damage_mob("fall", cow.health);
      anna.wait(0.5);
      anna.restart();
      anna.join("anna");
      anna.go({9, 8.5, 9}).wait(2.5);
      const std::vector<Object> left = all_entities();
      const auto sticks = std::ranges::count_if(left, [](Object object) { return object[item_entity::itemstring]; });
      SAME(values(sticks, std::ranges::any_of(left, [](Object object) { return object.is("try:cow"); })), "1 false");
    }};

// The saved mesh decides. If it differs, old.png is stripped but the number 2 stays, which gives
// white.png, the second of the cow's textures. If it agrees, old.png is kept. With 5 the number is
// beyond the two textures, so a new look is drawn.
const Test new_look{
    "a mob of a new model draws its looks anew, unless those that it had are still there", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      const auto look_of = [](Value data) {
        Object cow = put({2, 9, 0}, "try:cow", serialize(data));
        const std::string look = cat(cow.properties().textures[0], " ", cow.properties().mesh);
        cow.remove();
        return look;
      };
      Value old =
          Value::table({{"texture_selected", 2}, {"base_texture", Value::list({"old.png"})}, {"base_mesh", "old.obj"}});
      SAME(look_of(old), "white.png cow.obj");
      old.set("base_mesh", "cow.obj");
      SAME(look_of(old), "old.png cow.obj");
      old.set("texture_selected", 5);
      CHECK(!look_of(old).starts_with("old.png"));
    }};

const Test step_order{
    "a step calls everything in its order, and ends early for the dead and for those who say so", [] {
      Game game("tarnwick", [] {
        register_mob(":try:busy",
            {
                .textures = {{"a.png"}},
                .do_custom = [](Mob& mob, double) -> std::optional<bool> {
                  mob.object.set(strength, mob.object[strength].value_or(0) + 1);
                  if (mob.tamed) return false;
                  return {};
                },
            });
      });
      Hand anna(game, "anna");
      Mob& mob = *mob_of(put({2, 9, 0}, "try:busy"));
      mob.pause_timer = 10;
      anna.wait(1);
      SAME(cat(*mob.object[strength], " ", mob.pause_timer), "10 9");
      mob.tamed = true;
      anna.wait(1);
      SAME(cat(*mob.object[strength], " ", mob.pause_timer), "20 9");
      mob.state = "die";
      anna.wait(1);
      SAME(*mob.object[strength], 20);
    }};

// pass_errors_on isn't set here, since on_step would then hand the error on instead of reporting
// it.
const Test errors{
    "an error in the step of a mob is reported and ends that step alone", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"active_block_range", "1"}},
          .define =
              [] {
                const auto fail = [](Mob&, double) -> bool { throw std::runtime_error("no such cow"); };
                register_mob(":try:broken", {.textures = {{"a.png"}}, .do_custom = fail});
                define();
              },
      });
      Hand anna(game, "anna");
      const Object broken = put({2, 9, 0}, "try:broken");
      Mob& cow = *mob_of(put({-2, 9, 0}, "try:cow"));
      cow.pause_timer = 1;
      clear_log();
      anna.wait(0.2);
      const auto count = [](std::string_view text) {
        // Two steps fail in 0.2 seconds, so there are two reports but one notice, which is held
        // back for a minute. The cow's pause has gone from 1 to about 0.8, so the other mob wasn't
        // stopped.
        return std::ranges::count_if(log_lines(), [&](const LogLine& line) { return contains(line.text, text); });
      };
      SAME(values(count("A game crashing bug was prevented."), count("Error: \"no such cow\""),
               count("--- Bug report end ---")),
          "1 2 2");
      CHECK(broken && cow.pause_timer < 0.9);
      SAME(anna.told().size(), 0);
    }};

const Test alive{
    "players keep the mobs around them in the world", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      Mob& mob = *mob_of(put({2, 9, 0}, "try:zombie"));
      mob.lifetimer = 3;
      mob.despawn_immediately = true;
      mob.persistent = true;
      // Just long enough for keep_alive to fill its second. The lifetimer is raised from 3 to 20
      // and may have run down a little since.
      anna.wait(1.1);
      CHECK(mob.lifetimer > 18 && !mob.despawn_immediately);
    }};

const Test gathered{
    "monsters that have stood about near a player for more than a day go away", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      const Object there[] = {put({5, 9, 0}, "try:zombie"), put({5, 9, 4}, "try:cow")};
      // An attack would start the monster's clock again, and it would stay.
      mob_of(there[0])->passive = true;
      // Walls form two pens side by side, one for each mob, so that neither can wander off or
      // reach the other.
      for (int x = 3; x <= 7; ++x)
        for (int z = -2; z <= 6; ++z)
          for (int y = 9; y <= 11; ++y)
            if (x == 3 || x == 7 || z == -2 || z == 2 || z == 6) set_node({x, y, z}, {"kyr_core:stone"});
      const auto stay = [&] { return values(bool(there[0]), bool(there[1])); };
      // 1000 seconds are still less than the 1200 of a day, and the next 600 go beyond it. The cow
      // stays, because the limit applies to monsters.
      anna.wait(1000, 0.5);
      SAME(stay(), "true true");
      anna.wait(600, 0.5);
      SAME(stay(), "false true");
    }};

const Test peaceful{
    "monsters don't come into a peaceful world", [] {
      Game game(GameOptions{
          .game = "tarnwick",
          .settings = {{"mg_name", "flat"}, {"only_peaceful_mobs", "true"}},
          .define = define,
      });
      Hand anna(game, "anna");
      SAME(plain_text(join(anna.told(), "")), "Peaceful mode active! No monsters will spawn.");
      CHECK(!put({2, 9, 0}, "try:zombie") && put({2, 9, 0}, "try:cow"));
    }};

const Test clearmobs{
    "an admin removes mobs by kind, name, tag or distance", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      anna.go({0, 8.5, 0});
      set_privileges("anna", {"maphack"});
      struct Row {
        const char *parameter, *left;
      };
      // Each row gives a parameter and the mobs that must be left, in the order in which they are
      // put. The last two have a second part or name that is no plain word, so the command does
      // nothing.
      for (const Row& row : {Row{"", "cow far wild tame"}, Row{"all", "zombie tame"}, Row{"all 5", "zombie far tame"},
               Row{"passive", "zombie tame"}, Row{"zombie", "cow far wild tame"},
               Row{"all nametagged", "cow far wild tame"}, Row{"all tamed", "cow zombie far wild"},
               Row{"try:cow", "cow zombie far wild tame"}, Row{"all  5", "cow zombie far wild tame"}}) {
        for (Object old : all_entities()) old.remove();
        struct Kind {
          const char *word, *name;
          Vec pos;
        };
        std::vector<std::pair<const char*, Object>> mobs;
        for (const Kind& kind : {Kind{"cow", "try:cow", {2, 9, 0}}, Kind{"zombie", "try:zombie", {2, 9, 2}},
                 Kind{"far", "try:cow", {10, 9, 0}}, Kind{"wild", "try:cow", {1, 9, 0}},
                 Kind{"tame", "try:cow", {1, 9, 1}}})
          mobs.emplace_back(kind.word, put(kind.pos, kind.name));
        // Asks whether the parameter occurs in "zombie", which holds for "zombie" and for the
        // empty text. In those rows the zombie has no nametag and can be removed; in the others
        // "Zora" protects it, unless nametagged mobs are meant.
        mob_of(mobs[1].second)->nametag = contains("zombie", row.parameter) ? "" : "Zora";
        mob_of(mobs[4].second)->tamed = true;
        SAME(anna.say(cat("/clearmobs ", row.parameter)), "");
        std::vector<std::string> left;
        for (const auto& [word, mob] : mobs)
          if (mob) left.push_back(word);
        SAME(join(left, " "), row.left);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
