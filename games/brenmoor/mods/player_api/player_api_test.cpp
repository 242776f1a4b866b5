/*
 * Drives a player through keys, attachment, death and changes of model, and reads back what the
 * engine was told: frames, speed, eye height and box. The first test relies on the step to choose
 * animations, so it waits after each change of keys; the second calls the setters directly and
 * checks the result at once.
 */
#include "testing/meadow.h"
#include "player_api/player_api.h"

namespace brenmoor::player_api {
namespace {

std::string shown(Player player) {
  const Object::Animation now = player.animation();
  return cat(
      now.first, "-", now.last, " ", now.speed, " eyes ", player.eye_height(), " top ", player.collision_box().y1);
}

const Test moves{
    "bodies move as their players do, unless something holds them", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      Player player = anna.player();
      SAME(player.properties().mesh, "character.b3d");
      const Key up = Key::up, dig = Key::dig, sneak = Key::sneak;
      struct Row {
        std::initializer_list<Key> keys;
        const char* expected;
      };
      // Speed 15 is half of 30 for sneaking. The last row takes another direction and the place
      // key, which must count just like up and dig.
      for (const Row& row : {Row{{}, "0-79 30 eyes 1.47 top 1.7"}, {{up}, "168-187 30 eyes 1.47 top 1.7"},
               {{up, sneak}, "168-187 15 eyes 1.47 top 1.7"}, {{dig}, "189-198 30 eyes 1.47 top 1.7"},
               {{Key::left, Key::place}, "200-219 30 eyes 1.47 top 1.7"}}) {
        anna.aim_at_nothing().keys(row.keys).wait(0.2);
        SAME(shown(player), row.expected);
      }
      // Set before the animation, or the next step would put "stand" in place of "sit".
      player_attached()["anna"] = true;
      set_animation(player, "sit", 12, false);
      anna.wait(0.2);
      SAME(shown(player), "81-160 12 eyes 0.8 top 1");
      // "sit" overrides the local animations, so the client's walk has no frames.
      CHECK(!player.animation().loop && player.animations().walk.last == 0);
      SAME(knockback(player, {}, {}, {}, {1, 0, 0}, 1, 10), 0);
      player_attached()["anna"] = false;
      CHECK(knockback(player, {}, {}, {}, {1, 0, 0}, 1, 10) > 0);
      anna.keys({}).wait(0.2);
      SAME(player.animations().walk.last, 187);
      player.set_health(0);
      anna.keys({up, sneak}).wait(0.2);
      // Death goes before the keys, and "lay" is played at the model's speed, so sneaking doesn't
      // halve it.
      SAME(shown(player), "162-166 30 eyes 0.3 top 0.3");
    }};

const Test looks{
    "players change their look; strangers to the game have none", [] {
      Meadow meadow;
      Player player = meadow.anna.player();
      set_texture(player, 1, "anna.png");
      SAME(player.properties().textures[0], "anna.png");
      register_model("frog.b3d",
          {
              .textures = {"frog.png"},
              .animations = {{"stand", {1, 2}}, {"hop", {3, 4, 1.47}}, {"sleep", {5, 6, 0.2}}},
          });
      const auto& frog = registered_models()["frog.b3d"].animations;
      // "hop" names 1.47, which is also the default that "stand" gets, so the two share a class;
      // 0.2 sets "sleep" apart.
      CHECK(frog.at("stand")._equals == frog.at("hop")._equals && frog.at("stand")._equals != frog.at("sleep")._equals);
      set_model(player, "frog.b3d");
      // The player's own texture outlasts the change of model.
      SAME(player.properties().textures[0], "anna.png");
      set_textures(player, {});
      SAME(player.properties().textures[0], "frog.png");
      set_model(player, "no such model");
      CHECK(player.properties().visual == Visual::upright_sprite);
      set_animation(player, "stand", {}, {});
      // Without a known model the call returns before it records anything.
      SAME(get_animation(player)->animation, "");
      meadow.anna.leave();
      clear_log();
      // Leaving has erased the record; the log was emptied so that its last line comes from this
      // call.
      CHECK(!get_animation(player));
      SAME(log_lines().back().text, "get_animation called on offline player");
    }};

}  // namespace
}  // namespace brenmoor::player_api
