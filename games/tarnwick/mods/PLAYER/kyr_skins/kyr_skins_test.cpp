/*
 * Tests the skins from two sides: directly, through compile_skin and the stored Skin, and as a
 * player who presses the editor's buttons and reads its form. The function define() runs while a
 * test game loads and puts a small known wardrobe in place of the game's parts, so that pages,
 * layers and texture strings can be foretold. The tests then change what a player wears and
 * compare the stored skin with the form or with the texture on the body.
 */
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_player/kyr_player.h"
#include "kyr_skins/kyr_skins.h"

namespace tarnwick::kyr_skins {
namespace {

// Few things to wear, so that pages and layers can be told.
void define() {
  // The whole skins in simple_skins stay as the game registered them; the test of the editor picks
  // number 1 of them.
  Looks& all = looks();
  for (std::vector<std::string>& textures : all.textures) textures.clear();
  all.capes.clear();
  all.masks.clear();
  all.ranks.clear();
  register_item({.type = "base", .texture = "body.png", .mask = "body_mask.png"});
  register_item({.type = "top", .texture = "shirt.png", .mask = "shirt_mask.png"});
  // Rank 5 is less than the 10 that bases get when none is given, so this hair is drawn below the
  // body.
  register_item({.type = "hair", .texture = "hair.png", .rank = 5});
  // One more than the 16 that fit on a page of the editor, so that a second page is needed.
  for (int i = 1; i <= 17; ++i) register_item({.type = "eye", .texture = cat("eye", i, ".png")});
  // "nocape" takes the first place on the page and four capes follow it, so cape5 and cape6 come
  // to the second page.
  for (int i = 1; i <= 6; ++i)
    register_item({.type = "cape", .mask = cat("cape", i, "_body.png"), .name = cat("cape", i)});
  register_item({
      .type = "cape",
      .mask = "king_body.png",
      .name = "king",
      .selector_func = [](Player player) { return player.name() == "king"; },
  });
  for (Skin& skin : all.templates) {
    skin.textures[top] = "shirt.png";
    skin.textures[base] = "body.png";
    skin.textures[eye] = "eye1.png";
    // Parts that the game's own registrations put here would no longer be in the lists cleared
    // above.
    skin.textures[hair] = skin.textures[mouth] = skin.textures[footwear] = skin.textures[bottom] = "";
  }
}

const Test layers{
    "a skin is made of layers by rank, coloured where they have a mask", [] {
      Game game("tarnwick", define);
      Skin skin;
      SAME(compile_skin(skin), "");
      skin.textures[base] = "body.png";
      skin.textures[eye] = "eye1.png";
      skin.textures[hair] = "hair.png";
      skin.textures[cape] = "cape1_body.png";
      skin.colors[base] = 0x80112233;
      skin.colors[hair] = 0xFF000000;
      // Hair comes first by its rank of 5. Its colour changes nothing, as it has no mask. The
      // base's 0x80112233 becomes #11223380, because the alpha moves from the front to the end.
      SAME(compile_skin(skin), "hair.png^(body_mask.png^[colorize:#11223380:alpha)^body.png^eye1.png^cape1_body.png");
      skin.simple_skins_id = "robot.png";
      SAME(compile_skin(skin), "robot.png");
      try {
        register_item({.type = "tail"});
        // Reached only when nothing was thrown: a negated string literal is false, so the check
        // fails and shows its text.
        CHECK(!"an unknown type is refused");
      } catch (const std::runtime_error& error) {
        SAME(error.what(), "Skin item type tail does not exist.");
      }
    }};

const Test choosing{
    "players choose their skin in the editor: parts, capes, colours, arms and whole skins", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      // Looked up anew at each use, since anna leaves and joins again further down.
      const auto skin = [&]() -> Skin& { return player_skins(anna.player()); };
      const auto shows = [&](const char* part) { return contains(anna.form(), part); };
      CHECK(skin().colors[top] && skin().textures[cape] == "blank.png");
      anna.press("__kyr_skins");
      SAME(anna.form_name(), "kyr_skins:skins");

      anna.press("eye", "Eyes");
      CHECK(shows(";eye16.png;") && !shows(";eye17.png;") && shows("1 / 2") && !shows("scrollbar"));
      anna.press("next_page");
      CHECK(shows(";eye17.png;") && shows("2 / 2"));
      anna.press("eye17.png");
      CHECK(contains(kyr_player::player_get_skin(anna.player()), "^eye17.png^"));

      anna.press("cape", "Capes");
      CHECK(shows(";nocape;") && shows(";cape4;") && !shows(";cape5;"));
      anna.press("next_page");
      CHECK(shows(";cape5;") && shows(";cape6;") && !shows(";king;"));
      anna.press("cape5", "Select");
      SAME(skin().textures[cape], "cape5_body.png");

      anna.press("top", "Tops");
      // The buttons of the palette are named by the colour as a decimal number.
      anna.press("4279389575");  // 0xFF124D87
      SAME(color_string(*skin().colors[top]), "#124D87FF");
      // Three moves of the red bar in quick succession. The old colour still holds after 0.1
      // seconds; 0.3 seconds later the last values count: 255, 16 and 0 give #FF1000FF.
      for (const char* red : {"CHG:1", "CHG:100", "CHG:255"})
        anna.press({{"red", red}, {"green", "VAL:16"}, {"blue", "VAL:0"}});
      anna.wait(0.1);
      SAME(color_string(*skin().colors[top]), "#124D87FF");
      anna.wait(0.3);
      SAME(color_string(*skin().colors[top]), "#FF1000FF");

      anna.press("arm", "Arm size");
      anna.press("slim_arms");
      CHECK(skin().slim_arms);
      anna.press("thick_arms");
      CHECK(!skin().slim_arms);

      anna.press("skin", "Skins");
      anna.press("1");
      CHECK(skin().simple_skins_id == "kyr_skins_character_1.png" && !shows(";cape;"));
      // "-1" leaves the whole skin. Joining both texts checks two things at once: the id is empty,
      // and the eyes chosen before are still there.
      anna.press("-1");
      SAME(skin().simple_skins_id + skin().textures[eye], "eye17.png");
      anna.close();
      anna.leave();
      anna.join("anna");
      SAME(values(skin().textures[eye], skin().textures[cape], color_string(*skin().colors[top])),
          "eye17.png cape5_body.png #FF1000FF");
      anna.say("/skin");
      anna.press("template", "Templates");
      anna.press("template2", "Select");
      CHECK(skin().slim_arms && skin().textures[cape] == "blank.png");
      const std::string seen = skin().textures[eye];
      anna.leave();  // with the editor open: it ends, and what is chosen stays
      anna.join("anna");
      SAME(skin().textures[eye], seen);
    }};

const Test hands{
    "there is a hand to dig with, also for who wears what the game doesn't know any more", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // Neither this texture nor the colour 5 is registered. They are written past the editor, so
      // save() has to be called before anna leaves.
      player_skins(anna.player()).textures[base] = "gone.png";
      player_skins(anna.player()).colors[base] = 5;
      save(anna.player());
      anna.leave();
      anna.join("anna");
      anna.wait(0.3);
      CHECK(find_item(anna.player().inventory().get("hand", 1).name));
    }};

const Test wings{
    "wings hide the cape on the body", [] {
      Game game("tarnwick", [] { define(), register_craftitem(":try:wings", {.groups = {{"elytra", 1}}}); });
      Hand anna(game, "anna");
      player_skins(anna.player()).textures[cape] = "cape1_body.png";
      Inventory& inventory = anna.player().inventory();
      inventory.set_size("armor", 5);
      const auto shows_cape = [&] {
        // The texture on the body is built anew here; a change in the inventory alone isn't relied
        // on.
        update_player_skin(anna.player());
        return contains(kyr_player::player_get_skin(anna.player()), "cape1_body.png");
      };
      CHECK(shows_cape());
      inventory.set("armor", 3, "try:wings");
      CHECK(!shows_cape());
      SAME(player_skins(anna.player()).textures[cape], "cape1_body.png");
    }};

}  // namespace
}  // namespace tarnwick::kyr_skins
