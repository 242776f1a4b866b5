/*
 * Checks what the module offers to others: sounds, the look of forms, fences, copying of metadata,
 * the log, locks and the old names. Apart from the sounds, which are plain values, each test
 * starts a game of its own, so nothing it registers or replaces there reaches the next one. Items
 * made up for a test are called "try:" something and are registered by a function handed to the
 * game, before the test goes on to use them.
 */
#include "default/legacy.h"
#include "testing/meadow.h"

namespace brenmoor::default_ {
namespace {

constexpr Pos at = Meadow::at;

const Test sounds{
    "a node's own sounds stay, the others are those of its material", [] {
      // Writes name and gain of four sounds in a fixed order. A question mark follows a gain that
      // nobody gave, so that it differs from a given 1.
      const auto text = [](const Sounds& s) {
        std::string all;
        for (const Sound& sound : {s.footstep, s.dig, s.dug, s.place})
          all += cat(sound.name, " ", double{sound.gain}, sound.gain.given() ? "" : "?", ", ");
        return all;
      };
      SAME(text(node_sound_defaults()), " 1,  1?, default_dug_node 0.25, default_place_node_hard 1, ");
      // The own sound for digging stays with its gain of 0.7, while the three others are filled in
      // around it.
      SAME(text(node_sound_wood_defaults({.dig = {"own", 0.7}})),
          "default_wood_footstep 0.15, own 0.7, default_wood_footstep 1, default_place_node_hard 1, ");
      SAME(text(node_sound_dirt_defaults({.footstep = {"default_grass_footstep", 0.25}})),
          "default_grass_footstep 0.25, default_dig_crumbly 0.4, default_dirt_footstep 1, default_place_node 1, ");
    }};

const Test look{
    "forms and the hotbar have the look of the game", [] {
      Meadow meadow;
      const Player anna = meadow.anna.player();
      // The background9 expected here means that the player of the meadow has a form version above
      // 1.
      SAME(form_prefix(anna),
          cat("bgcolor[#080808BB;true]listcolors[#00000069;#5A5A5A;#141318;#30434C;#FFF]",
              "background9[5,5;1,1;gui_formbg.png;true;10]"));
      SAME(hotbar(anna).selected_image, "gui_hotbar_selected.png");
      CHECK(get_hotbar_bg(0.5, 4.25).starts_with("image[0.5,4.25;1,1;gui_hb_bg.png]image[1.5,4.25;"));
    }};

const Test fences{
    "fences join wood, and their recipe follows from it; what the caller says about them stays", [] {
      Meadow meadow([] {
        // The leading colon lets a name with another module's prefix be registered; the node
        // itself is then called "try:fence". The collision box reaches only up to the middle,
        // unlike the usual one.
        register_fence(":try:fence",
            {"try.png", "default:dirt",
                {.groups = {{"choppy", 2}}, .collision_box = {{-0.5, -0.5, -0.5, 0.5, 0, 0.5}}}});
        register_fence_rail(":try:rail", {"try.png", {}, {}});
      });
      SAME(item_def("try:fence").groups["choppy"], 2);
      SAME(item_def("try:fence").groups["fence"], 1);
      SAME(recipes_of("try:fence").at(0).output.to_text(), "try:fence 4");
      // No material was given, so there is nothing to make a recipe from.
      CHECK(recipes_of("try:rail").empty());

      set_node(at, {"try:fence"});
      // Standing alone, a fence is just its post. The tree beside it adds an upper and a lower arm
      // on that side, which makes three boxes.
      SAME(node_boxes(at, BoxKind::node).size(), 1u);
      set_node(at + Pos{1, 0, 0}, {"default:tree"});
      SAME(node_boxes(at, BoxKind::node).size(), 3u);
      // The top at 0 is that of the caller's own box; the usual barrier would reach 0.5 or higher.
      SAME(node_boxes(at)[0].y1, 0);
      set_node(at, {"try:rail"});
      SAME(node_boxes(at, BoxKind::node).size(), 2u);  // rails don't join trees
    }};

void add_books() {
  for (const Name book : {Name("try:book"), Name("try:written")})
    register_craftitem(cat(":", book), ItemDef{.stack_max = 1});
  register_craft_metadata_copy("try:book", "try:written");
}
const Test copying{
    "copying an item takes over what it remembers and leaves the original in the grid", [] {
      Meadow meadow(add_books);
      Inventory& inventory = meadow.anna.player().inventory();
      ItemStack original("try:written");
      original.meta().set("text", "once");
      // The two items lie in different corners of the grid, since the recipe must not depend on
      // their places.
      inventory.set("craft", 1, ItemStack("try:book"));
      inventory.set("craft", 5, original);
      meadow.anna.wait(0.2);
      meadow.anna.move("craftpreview", 1, "main", 3);
      SAME(inventory.at("main", 3).meta().text("text"), "once");
      // Only the ingredient is used up. The original must come back with its metadata, hence the
      // comparison of the whole text.
      SAME(inventory.at("craft", 5).to_text(), original.to_text());
      CHECK(inventory.at("craft", 1).empty());
    }};

const Test log{
    "the log says what players do, and of others only when a setting wants it", [] {
      // The setting is given when a game starts, so each value gets its own game.
      for (const bool wanted : {false, true}) {
        Game game{GameOptions{
            .game = "brenmoor",
            .settings = {{"mg_name", "singlenode"}, {"log_non_player_actions", wanted ? "true" : "false"}},
        }};
        Hand anna(game, "anna");
        const Object other = add_entity(anna.player().pos(), "__builtin:item", "default:dirt");
        clear_log();
        // Pieces of several types go in. Spaces come between them, but not before the full stop.
        log_player_action(anna.player(), "moves", "default:dirt", 5, "to", "chest", "at", Pos{1, 2, 3}, ".");
        SAME(log_lines().back().text, "anna moves default:dirt 5 to chest at (1,2,3).");
        log_player_action(other, "digs", "default:stone");
        // When the line isn't wanted, the last one in the log is still that of anna. When it is,
        // "(*)" marks an actor who is no player.
        SAME(log_lines().back().text,
            wanted ? "(*) digs default:stone" : "anna moves default:dirt 5 to chest at (1,2,3).");
      }
    }};

const Test locks{
    "what is locked opens for its owner, for whoever may do all, and for the right key", [] {
      Game game{GameOptions{
          .game = "brenmoor",
          .server = true,
          .settings = {{"mg_name", "singlenode"}},
          .pass_errors_on = true,
          .define =
              [] {
                register_craftitem(":try:key", ItemDef{.groups = {{"key", 1}}});
              },
      }};
      Hand hand(game, "anna");
      const Player anna = hand.player();
      force_node(at);
      set_privileges("anna", {"interact"});
      // The node has no owner yet, so the right to interact is enough. From the next line on it
      // belongs to ben, and anna needs a key.
      CHECK(can_interact_with_node(anna, at));
      meta(at).set("owner", "ben");
      meta(at).set("key_lock_secret", "1234");
      // Puts a key with a single metadata field into the hand and asks again, so each check below
      // starts with a fresh key.
      const auto opens_with = [&](const char* key, const char* secret) {
        ItemStack stack("try:key");
        stack.meta().set(key, secret);
        hand.holds(stack);
        return can_interact_with_node(anna, at);
      };
      CHECK(opens_with("secret", "1234"));
      CHECK(!opens_with("secret", "99"));
      // The secret may also stand inside a JSON text; JSON without that entry opens nothing.
      CHECK(opens_with("", "{\"secret\":\"1234\"}"));
      CHECK(!opens_with("", "{\"other\":1}"));
      // Once the node has no secret, a key is no help to anna, who still isn't the owner.
      meta(at).remove("key_lock_secret");
      CHECK(!opens_with("", "{\"secret\":\"\"}"));
      CHECK(!can_interact_with_node({}, at));
      // Dirt replaces the key, so that only the privilege can open the node now.
      hand.holds("default:dirt");
      set_privileges("anna", {"protection_bypass"});
      CHECK(can_interact_with_node(anna, at));
    }};

const Test legacy{
    "old names still do what they did", [] {
      Meadow meadow([] { register_falling_node("default:clay"); });
      SAME(group(Name("default:clay"), "falling_node"), 1);
      SAME(gui_suvival_form(), gui_survival_form());
      SAME(LAVA_VISC(), 7);
      // Protects just the plane x = 4. Both corners of the box asked for next lie outside it, so
      // looking at corners alone would find nothing.
      is_protected.replace([](Pos pos, const std::string&) { return pos.x == 4; });
      SAME(*intersects_protection({0, 0, 0}, {8, 1, 1}, "anna"), Pos{4, 0, 0});
      // Starts three nodes up and has two seconds to come down and turn into a node again.
      spawn_falling_node(at.above(3), "default:clay");
      meadow.anna.wait(2);
      SAME(node_name(at), "default:clay");
    }};

}  // namespace
}  // namespace brenmoor::default_
