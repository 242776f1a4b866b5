/*
 * Plays through the behaviour of nodes in small worlds. Each test builds a Meadow of its own,
 * usually sets nodes around the shared position `at`, lets the player anna place, dig, click or
 * wait, and then reads back nodes, metadata, inventories or drops. The order of steps matters: the
 * ground must be there before something is placed on it, and waits must outlast the timers. Where
 * chance decides, the step is repeated until a wrong result by bad luck is very unlikely.
 */
#include "engine/terminal/picture.h"
#include "testing/meadow.h"

namespace brenmoor::default_ {
namespace {

constexpr Pos at = Meadow::at;

const Test placing{
    "trunks lean on what they are placed against; bricks never turn; placed leaves are marked", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      set_node(at, {"default:stone"});
      anna.go(at + Pos{0, 0, -3});
      anna.holds("default:tree").aim(at, {0, 0, -1}).place();
      // Bytes 0 to 3 mean upright. The trunk set against the side of the stone must lie, so it
      // gets 4 or more; the one set on top stays below 4.
      CHECK(get_node(at - Pos{0, 0, 1}).byte >= 4);
      anna.holds("default:tree").aim(at, {0, 1, 0}).place();
      CHECK(get_node(at.above()).byte < 4);
      anna.go(at + Pos{3, 0, 0});
      anna.holds("default:stonebrick").aim(at, {1, 0, 0}).place();
      SAME(int(get_node(at + Pos{1, 0, 0}).byte), 0);

      const Pos grass = at + Pos{3, -1, 3};
      anna.holds("default:snow").aim(grass, {0, 1, 0}).place();
      // The snow changes the very node that was clicked, so the check looks at the ground and not
      // at the place above it.
      SAME(node_name(grass), "default:dirt_with_snow");
    }};

const Test melting{
    "snow that falls into water is gone, and the spring stays", [] {
      Meadow meadow;
      set_node(at.below(), {"default:water_source"});
      set_node(at.above(2), {"default:pine_needles"});
      set_node(at.above(3), {"default:snow"});
      // The needles carry the snow. Digging them lets it drop through two empty nodes into the
      // water source.
      meadow.anna.holds("default:pick_diamond").aim(at.above(2)).dig();
      meadow.anna.wait(6, 0.1);
      SAME(node_name(at.above(3)), "air");
      SAME(node_name(at.below()), "default:water_source");
    }};

const Test drops{
    "nodes leave the right thing behind, rarely something better", [] {
      Meadow meadow;
      struct Row {
        Name node, usual, rare;
        double one_in;
      } rows[] = {
          {"default:stone", "default:cobble", "", 0},
          {"default:cave_ice", "default:ice", "", 0},
          {"default:dry_dirt_with_dry_grass", "default:dry_dirt", "", 0},
          {"default:grass_4", "default:grass_1", "farming:seed_wheat", 5},
          {"default:coral_brown", "default:coral_skeleton", "", 0},
          {"default:leaves", "default:leaves", "default:sapling", 20},
          {"default:pine_bush_needles", "default:pine_bush_needles", "default:pine_bush_sapling", 5},
      };
      // A row with one_in 0 has no rare drop: its expected count is 0 and so is the tolerance, and
      // every draw must give the usual item.
      for (const Row& row : rows) {
        int rare = 0;
        for (int i = 0; i < 4000; ++i) {
          const std::vector<ItemStack> drops = node_drops({row.node});
          SAME(drops.size(), 1u);
          rare += drops[0].name == row.rare;
          CHECK(drops[0].name == row.rare || drops[0].name == row.usual);
        }
        const double expected = row.one_in ? 4000 / row.one_in : 0;
        // A third either way is allowed. For one in 20 that means 200 expected and 134 to 266
        // accepted; the standard deviation is about 14, so chance alone hardly ever fails the
        // test.
        if (std::abs(rare - expected) > expected / 3)
          check_failed(__FILE__, __LINE__, cat(row.node, " dropped ", row.rare, " ", rare, " times"));
      }
    }};

const Test fruit{
    "apples and blueberries grow again after they were picked, as long as there is light", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      struct Row {
        Name fruit, waits;
      };
      constexpr Row rows[] = {{"default:apple", "default:apple_mark"},
          {"default:blueberry_bush_leaves_with_berries", "default:blueberry_bush_leaves"}};
      anna.go(at + Pos{2, 0, 0});
      for (const Row& row : rows) {
        // Both rows use the same spot; setting the second fruit overwrites the apple that has
        // grown back there.
        const Pos fruit = at.above(2);
        set_node(fruit.above(), {"default:leaves"});
        set_node(fruit, {row.fruit});
        CHECK(anna.aim(fruit).dig());
        SAME(node_name(fruit), row.waits);
        // Night falls after the picking, so growth has begun to wait. 1701 seconds of darkness
        // must change nothing, while 201 seconds of daylight are then enough: darkness postpones
        // growth but doesn't cancel it.
        set_time_of_day(0);
        anna.wait(1501 + 200, 10);
        SAME(node_name(fruit), row.waits);
        set_time_of_day(0.5);
        anna.wait(201, 10);
        SAME(node_name(fruit), row.fruit);
      }
      const Pos apple = at + Pos{0, 0, 2};
      anna.holds("default:apple").aim(apple.below(), {0, 1, 0}).place();
      // Byte 1 marks an apple placed by a player. Such an apple leaves air when it is dug, not the
      // mark from which a new one grows.
      SAME(int(get_node(apple).byte), 1);
      anna.aim(apple).dig();
      SAME(node_name(apple), "air");
    }};

const Test grasses{
    "grass is planted at any length, one for one", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      // 58 of the 60 are planted, which must leave 2. With five equally likely lengths, the chance
      // that one of them never turns up in 58 tries is about 1 in 80,000.
      anna.holds("default:grass_1 60");
      std::set<std::string> seen;
      for (int i = 0; i < 58; ++i) {
        anna.aim(at.below(), {0, 1, 0}).place();
        seen.insert(node_name(at).str());
        // Without this the next click would find grass already standing there, and the handler
        // would refuse it without taking an item.
        remove_node(at);
      }
      SAME(seen.size(), 5u);
      SAME(anna.player().wielded().to_text(), "default:grass_1 2");
    }};

const Test sea{
    "kelp takes root under deep water, and corals on their skeletons", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const Pos sand = at + Pos{0, -1, 0};
      // A glass case around one column keeps the water in. It reaches from below the sand to above
      // the sixth node that fill sets.
      Meadow::cover(at - Pos{1, 2, 1}, at + Pos{1, 6, 1}, "default:glass");
      const auto fill = [&](Name floor, int depth) {
        set_node(sand, {floor});
        for (int i = 1; i <= 6; ++i) set_node(sand.above(i), {i <= depth ? Name("default:water_source") : Name("air")});
      };
      // Returns what is left of five items: 5 means that placing was refused, 4 that it worked.
      const auto place = [&](Name item) {
        anna.holds({item, 5}).aim(sand, {0, 1, 0}).place();
        return anna.player().wielded().count;
      };
      fill("default:sand", 3);
      // Kelp picks a height of 4 to 6 and needs water at its tip, so in 3 nodes of water no try
      // may succeed. Nine tries make it likely that each height comes up.
      for (int i = 0; i < 9; ++i) SAME(place("default:sand_with_kelp"), 5);
      fill("default:sand", 6);
      SAME(place("default:sand_with_kelp"), 4);
      const int byte = get_node(sand).byte;
      // The byte is 16 times the height: 64, 80 or 96 for 4, 5 or 6 nodes.
      CHECK(byte == 64 || byte == 80 || byte == 96);
      anna.go(at + Pos{0, 1, 0});
      CHECK(dig_at(sand, anna.player()));
      SAME(node_name(sand), "default:sand");

      SAME(place("default:coral_pink"), 5);
      fill("default:coral_skeleton", 1);
      // Protects just the water above the skeleton, to show that this alone stops a coral although
      // the skeleton itself is free.
      is_protected.replace([](Pos pos, const std::string&) { return pos == at; });
      SAME(place("default:coral_pink"), 5);
      is_protected.replace([](Pos, const std::string&) { return false; });
      SAME(place("default:coral_pink"), 4);
      CHECK(dig_at(sand, anna.player()));
      SAME(node_name(sand), "default:coral_skeleton");
    }};

const Test reef{
    "kelp and corals are seen as high as they grow", [] {
      Meadow meadow;
      constexpr int width = 41, height = 1;  // what lies level with the eyes
      Meadow::cover(at - Pos{4, 0, 4}, at + Pos{4, 5, 4}, "default:water_source");
      // Compares a picture of bare sand with one of the plant from the same spot. The picture is a
      // single row of pixels, so a difference means that the plant reaches the level of the eyes,
      // `up` nodes above `at`; 1.47 is taken off to place the eyes there and not the feet.
      const auto is_seen = [&](Name node, int byte, int up) {
        meadow.anna.go(Vec(at) + Vec{2, up - 1.47, 0.1}).turn(90, 0);
        const auto seen = [&] { return take_picture(meadow.anna.player(), width, height).pixels; };
        set_node(at.below(), {"default:sand"});
        const auto before = seen();
        set_node(at.below(), {node, byte});
        return seen() != before;
      };
      // The plant is rooted one node below `at`, so kelp of height 4 (byte 64) ends at 3 and must
      // be out of sight at 4.
      CHECK(is_seen("default:sand_with_kelp", 64, 3) && !is_seen("default:sand_with_kelp", 64, 4));
      CHECK(is_seen("default:coral_pink", 0, 0) && !is_seen("default:coral_pink", 0, 2));
    }};

const Test cactus{
    "a large cactus grows from its seedling on sand; elsewhere it dies", [] {
      Meadow meadow;
      const auto wait_on = [&](Name ground) {
        set_node(at.below(), {ground});
        set_node(at, {"default:large_cactus_seedling"});
        CHECK(timer_at(at)->timeout >= 1859 && timer_at(at)->timeout <= 3719);
        // Longer than the longest timeout of 3719 seconds, so the timer has run out whatever
        // number was drawn.
        meadow.anna.wait(3721, 10);
      };
      wait_on("default:dirt");
      SAME(node_name(at), "air");
      wait_on("default:sand");
      SAME(count_nodes(at - Pos{3, 0, 3}, at + Pos{3, 6, 3}, {"default:cactus"}), 14);
    }};

const Test river{
    "river water flows two nodes far and makes no new sources, water does", [] {
      Meadow meadow;
      Meadow::cover(at - Pos{8, 1, 8}, at + Pos{8, 0, 8}, "default:stone");
      for (int x = -8; x <= 8; ++x) {
        // Cuts two parallel trenches into the stone, one for river water and one for water, so
        // that the liquids can spread along x alone.
        set_node(at + Pos{x, 0, 0}, {"air"});
        set_node(at + Pos{x, 0, 4}, {"air"});
      }
      // The source at -7 has free room to show how far it flows: -5 is reached, -4 is not. The
      // pair at 1 and 3 encloses the node at 2, which becomes a source between two of water but
      // stays flowing between two of river water.
      for (const int x : {-7, 1, 3}) {
        set_node(at + Pos{x, 0, 0}, {"default:river_water_source"});
        set_node(at + Pos{x, 0, 4}, {"default:water_source"});
      }
      meadow.anna.go(at + Pos{0, 1, 8}).wait(15);
      SAME(node_name(at + Pos{-5, 0, 0}), "default:river_water_flowing");
      SAME(node_name(at + Pos{-4, 0, 0}), "air");
      SAME(node_name(at + Pos{2, 0, 0}), "default:river_water_flowing");
      SAME(node_name(at + Pos{2, 0, 4}), "default:water_source");
    }};

// A stand-alone book for this test; the shelf accepts it by its group. The leading colon permits a
// name with a prefix other than the module's own.
void add_books() { register_craftitem(":try:book", ItemDef{.groups = {{"book", 1}}}); }
const Test shelf{
    "a bookshelf holds books alone, counts them, and gives them back when it is blown up", [] {
      Meadow meadow(add_books);
      Hand& anna = meadow.anna;
      anna.go(at + Pos{2, 0, 0});
      set_node(at, {"default:bookshelf"});
      SAME(meta(at).text("infotext"), S("Empty Bookshelf"));
      anna.aim(at).place();
      const std::string books = cat("node:", at.x, ",", at.y, ",", at.z, ":books");
      ItemStack written("try:book");
      // The text in its metadata is what makes this book count as written.
      written.meta().set("text", "a tale");
      anna.player().inventory().set("main", 1, written);
      anna.player().inventory().set("main", 2, "try:book 3");
      anna.player().inventory().set("main", 3, "default:dirt");
      clear_log();
      // A refused move throws. The two stacks of books must pass; slot 3 with the dirt is the one
      // that may be refused.
      for (int slot = 1; slot <= 3; ++slot) try {
          anna.move("main", slot, books, slot);
        } catch (const std::exception&) {
          SAME(slot, 3);
        }
      SAME(plain_text(meta(at).text("infotext")), "Bookshelf (1 written, 3 empty books)");
      CHECK(std::ranges::any_of(log_lines(), [](const LogLine& line) {
        return line.text == cat("anna moves try:book 3 to bookshelf at ", at);
      }));
      // 15 pieces mean that the slot image occurs 14 times while two stacks are in the shelf.
      SAME(split(meta(at).text("formspec"), "default_bookshelf_slot.png").size(), 15u);
      anna.line("move bookshelf");
      CHECK(inventory(at).empty("books"));
      anna.line("move all bookshelf");
      anna.close();
      // The books are back in the shelf, and a shelf that holds something can't be dug. The blast
      // then has to drop all 4 books and the shelf itself.
      CHECK(!anna.aim(at).dig());
      meadow.blast(at);
      SAME(values(meadow.lying("try:book"), meadow.lying("default:bookshelf"), node_name(at)), "4 1 air");
    }};

const Test sign{
    "signs keep up to 512 bytes of text without control characters, from who may write there", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      anna.go(at + Pos{3, 0, 0});
      set_node(at, {"default:sign_wall_wood", 1});
      const auto write = [&](const std::string& text) {
        anna.aim(at).place();
        anna.press({{"text", text}, {"quit", "true"}});
      };
      const auto text = [] { return meta(at).text("text"); };
      clear_log();
      // The string is split because a hex escape takes in every hex digit that follows: "\x1bd"
      // would be read as one character. The escape character must vanish from the text, while line
      // break and tab stay.
      write("a-b \"c\"\n\x1b"
            "d\te");
      SAME(text(), "a-b \"c\"\nd\te");
      SAME(plain_text(meta(at).text("infotext")), "\"a-b \"c\"\nd\te\"");
      // In the log, quotes and line breaks are escaped, so one sign makes one line; the tab is
      // kept as it is.
      SAME(log_lines().back().text, cat("anna wrote \"a-b \\\"c\\\"\\nd\te\" to the sign at ", at));
      // One byte over the limit: the text is refused as a whole, not cut, and the old one stays.
      write(std::string(513, 'x'));
      SAME(text(), "a-b \"c\"\nd\te");
      SAME(anna.told().back(), "Text too long");
      write(std::string(512, 'x'));
      SAME(text().size(), 512u);
      is_protected.replace([](Pos, const std::string&) { return true; });
      write("mine");
      // Still 512 bytes, so the four of "mine" were not written.
      SAME(text().size(), 512u);
      is_protected.replace([](Pos, const std::string&) { return false; });
      write("Home");
      CHECK(contains(anna.line("aim sign"), "Wooden Sign \"Home\" at"));
      write("");
      CHECK(!meta(at).has("infotext"));
    }};

}  // namespace
}  // namespace brenmoor::default_
