/*
 * Checks what registration makes of a mob's definition, and what clicks with a name tag do to a
 * live mob. Tests register small kinds in a game of their own and compare the results, mostly
 * joined into one text. Where several cases differ by settings, each row of a table starts a fresh
 * game, so nothing carries over.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_mobs {
namespace {

Object put(Vec pos, Name mob, const std::string& data = "") {
  force_node(node_at(pos));
  return add_entity(pos, mob, data);
}

Game start(void (*define)(), std::map<std::string, std::string> settings) {
  // insert leaves keys that are there already, so a test's own settings win over these two.
  settings.insert({{"mg_name", "flat"}, {"active_block_range", "1"}});
  return Game(GameOptions{.game = "tarnwick", .settings = settings, .pass_errors_on = true, .define = define});
}

const Test difficulty{
    "a mob is as strong as the difficulty says, but for what is usual", [] {
      struct Row {
        const char* difficulty;
        double hp_min, hp_max, damage;
        const char* becomes;
      };
      // With 2, the maximum 11 becomes 22 and the damage 3 becomes 6, while the usual 5 and 10
      // stay. With 0.1, a minimum of 6 would be 0.6 and is raised to 1.
      for (const Row& row :
          {Row{"2", 5, 10, 0, "5 10 0"}, Row{"2", 5, 11, 3, "5 22 6"}, Row{"0.1", 6, 10, 3, "1 10 0.3"}}) {
        Game game = start(nullptr, {{"mob_difficulty", row.difficulty}});
        register_mob(":try:cow", {.hp_min = row.hp_min, .hp_max = row.hp_max, .damage = row.damage});
        const MobDef& mob = *find_mob("try:cow");
        SAME(cat(mob.hp_min, " ", mob.hp_max, " ", mob.damage), row.becomes);
      }
    }};

const Test defaults{
    "what a definition leaves out follows from the rest", [] {
      Game game("tarnwick", [] {
        register_mob(
            ":try:fish", {.spawn_class = "water", .collisionbox = {-0.2, 0, -0.2, 0.2, 0.5, 0.2}, .rotate = 90});
        register_mob(":try:pig",
            {
                .spawn_class = "passive",
                .collisionbox = {-0.2, 0, -0.2, 0.2, 1.2, 0.2},
                .fly_in = {"kyr_core:water_source"},
            });
        register_mob(":try:tame", {.spawn_class = "passive", .can_despawn = true});
      });
      const MobDef &fish = *find_mob("try:fish"), &pig = *find_mob("try:pig");
      // A water mob's box of 0.5 is raised to 0.79, and the selection box follows it, also in the
      // entity's own properties. The pig's 1.2 stays.
      SAME(values(
               fish.collisionbox.y1, fish.selectionbox->y1, find_entity_def("try:fish")->properties.selection_box->y1),
          "0.79 0.79 0.79");
      SAME(values(pig.collisionbox.y1, pig.selectionbox->y1), "1.2 1.2");
      // A passive kind stays unless its definition says otherwise, as the third one does.
      SAME(values(*fish.can_despawn, *pig.can_despawn, *find_mob("try:tame")->can_despawn), "true false true");
      SAME(fish.rotate, M_PI / 2);
      SAME(cat(fish.fly_in[0], " ", pig.fly_in[0], " ", fish.armor["fleshy"]), "air kyr_core:water_source 100");
    }};

// Anna clicks with a tag of that name, and the cow's own handler notes that it ran.
struct State {
  // The handlers go in through a plain function pointer, which can't capture, so they write here.
  std::string log;
};
PerGame<State> state;

const Test clicks{
    "a name tag names a mob and is used up; every other click is the mob's own", [] {
      struct Row {
        const char *name, *creative, *kind, *expected;
      };
      const std::string long_name(40, 'x');
      // In creative mode the tag isn't used up, and 40 letters are cut to 30. An empty name, or a
      // kind that ignores tags, leaves the click to the mob's own handler.
      for (const Row& row :
          {Row{"Berta", "false", "try:cow", "Berta, tags 1"}, Row{"", "false", "try:cow", ", tags 2 own click"},
              Row{long_name.c_str(), "true", "try:cow", "xxxxxxxxxxxxxxxxxxxxxxxxxxxxxx, tags 2"},
              Row{"Berta", "false", "try:boss", ", tags 2 own click"}}) {
        Game game = start(
            [] {
              const auto own = [](Mob&, Object) { state->log += " own click"; };
              register_mob(":try:cow", {.on_rightclick = own});
              register_mob(":try:boss", {.ignores_nametag = true, .on_rightclick = own});
            },
            {{"creative_mode", row.creative}});
        Hand anna(game, "anna");
        const Object cow = put({2, 9, 0}, row.kind);
        ItemStack tags("kyr_mobs:nametag", 2);
        tags.meta().set("name", row.name);
        anna.holds(tags).aim(cow).place();
        // Unnamed mobs must have this field too, as empty text, since it is read without a check.
        const std::string* shown = cow[tarnwick::nametag];
        SAME(cat(*shown, ", tags ", anna.player().wielded().count, state->log), row.expected);
        SAME(cow.properties().nametag, *shown);
        // Taken after the first click, which may have used up a tag; the second must cost none.
        const int left = anna.player().wielded().count;
        anna.aim(cow).place();  // it is called so already
        SAME(anna.player().wielded().count, left);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_mobs
