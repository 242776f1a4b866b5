/*
 * Plays with signs as a player would and compares nodes, metadata and the entity that shows the
 * letters. The first test follows one wall sign from placing to digging, so its steps build on
 * each other and can't be reordered. The second turns a post through a full circle, and the third
 * registers kinds of its own while the game loads. Two helpers find the letters at a sign and read
 * their image.
 */
#include "testing/meadow.h"
#include "kyr_signs/kyr_signs.h"

namespace tarnwick::kyr_signs {
namespace {

using kyr_core::Meadow;

// Other things may lie within half a node, so only the letters are kept. A list is returned so
// that missing or doubled letters show up.
std::vector<Object> texts(Pos pos) {
  std::vector<Object> texts = objects_near(pos, 0.5);
  std::erase_if(texts, [](Object object) { return !object.is("kyr_signs:text"); });
  return texts;
}
// Unless there is exactly one entity, the count is returned, so a failed comparison says "0 texts"
// or "2 texts".
std::string image(Pos pos) {
  return texts(pos).size() == 1 ? texts(pos)[0].properties().textures[0].str() : cat(texts(pos).size(), " texts");
}

const Test writing{
    "a sign is placed, written, dyed, made to glow, turned and taken down with its text", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at, wall = at + Pos{0, 1, 2}, on_wall = wall + Pos{0, 0, -1};
      set_node(wall, {"kyr_core:stone"});
      anna.go(at + Pos{0, 0, -2}).holds("kyr_signs:wall_sign_birchwood 5");
      // The underside of the block is tried first: signs don't hang from ceilings, so the place
      // below must stay air.
      anna.aim(wall, {0, -1, 0}).place();
      SAME(node_name(wall.below()).text(), "air");
      anna.aim(wall, {0, 0, -1}).place();
      // The carrying block lies to the north, (0, 0, 1) from the sign, which is direction 4.
      SAME(cat(node_name(on_wall), " ", int{get_node(on_wall).byte}), "kyr_signs:wall_sign_birchwood 4");
      anna.press({{"text", "Hi\n\xc3\xa9\xe2\x82\xac"}, {"submit", "Done"}});
      anna.holds({}).aim(on_wall).place();
      // Typed but never sent with the button, so the earlier text must still be stored after
      // closing.
      anna.press("text", "Nope");
      anna.told();
      anna.close();
      SAME(join(anna.told(), "|"), "What you wrote is lost.");
      SAME(meta(on_wall).text("text"), "Hi\n\xc3\xa9\xe2\x82\xac");
      // "Hi" is 2 * 6 - 1 = 11 wide and starts at (115 - 11) / 2 = 52. The second line has one
      // known letter of two bytes and one unknown of three, each byte shown by its own _rc: four
      // images, 23 wide, from 46.
      SAME(image(on_wall),
          "[combine:115x115:52,30=_0048.png:58,30=_0069.png:46,44=_00e9.png:52,44=_rc.png:58,44=_rc.png:"
          "64,44=_rc.png^[multiply:#000000");
      CHECK(timer_at(on_wall).has_value());
      anna.holds("kyr_dye:red 2").aim(on_wall).place();
      CHECK(image(on_wall).ends_with("#CC0000"));
      anna.holds("kyr_mobitems:glow_ink_sac 2").place();
      SAME(texts(on_wall)[0].properties().glow, 6);
      anna.place();
      SAME(anna.player().wielded().count, 1);  // it glows already
      // With the entity gone, the timer has to bring the letters back in their colour; 41 seconds
      // is just past its interval.
      texts(on_wall)[0].remove();
      meadow.wait(41);
      CHECK(image(on_wall).ends_with("#CC0000"));
      anna.holds({}).aim(on_wall).dig_now();
      CHECK(texts(on_wall).empty());
      SAME(meadow.lying("kyr_signs:wall_sign_birchwood"), 1);
    }};

const Test turning{
    "a standing sign faces whoever placed it, and comes round in sixteen turns", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos at = meadow.at;
      const auto there = [&] { return cat(node_name(at), " ", int{get_node(at).byte}); };
      anna.go(Vec(at) + Vec{0, 0, -2}).holds("kyr_signs:wall_sign").aim(at.below(), {0, 1, 0}).place();
      anna.close();
      const std::string first = there();
      // Someone looking north has yaw 0, which is level 0.
      SAME(first, "kyr_signs:standing_sign 0");
      std::set<double> yaws;
      for (int i = 0; i < 16; ++i) {
        anna.holds("screwdriver:screwdriver").aim(at).use();
        // Rounded to hundredths, so that tiny differences don't count as new directions; real
        // steps are about 0.39 apart. A missing entity makes at(0) throw, so letters must hang
        // there even without a text.
        yaws.insert(std::round(texts(at).at(0).yaw() * 100));
      }
      SAME(yaws.size(), 16u);
      SAME(there(), first);
      anna.holds("kyr_dye:black").aim(at).place();
      // There is no text to colour, so the dye must be kept.
      SAME(anna.player().wielded().count, 1);
    }};

const Test kinds{
    "a kind that is registered again looks new; without a colour the usual images are white", [] {
      // No module is named for these kinds, so they are registered in any case.
      Meadow meadow([] {
        register_sign({.suffix = "_try", .description = "Plain"});
        register_sign_custom(
            {.suffix = "_own", .tile = "own.png", .inventory_image = "item.png", .description = "Old"});
        reregister_sign_custom({
            .suffix = "_own",
            .tile = "new.png",
            .color = "#123456",
            .inventory_image = "item.png",
            .description = "New",
        });
      });
      SAME(item_def("kyr_signs:standing_sign45_try").tiles[0].image, "kyr_signs_sign.png^[multiply:#FFFFFF");
      SAME(item_def("kyr_signs:wall_sign_own").tiles[0].image, "new.png^[multiply:#123456");
      CHECK(item_def("kyr_signs:wall_sign_own").description.str().starts_with("New"));
      SAME(get_rotation_level(3, "kyr_signs:standing_sign67_5_own"), 15);
    }};

}  // namespace
}  // namespace tarnwick::kyr_signs
