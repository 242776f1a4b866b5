/*
 * Checks the item and mob help from the player's side: a game is started, a player named anna
 * opens entries or category lists, and the text of the resulting form is searched. Tests about
 * wording and discovery register made-up items through define, so the expected numbers follow from
 * definitions in the same file. The tests for order, repeated titles and reach use the items of
 * the game itself. Each test starts its own game, so privileges and discovered pages do not carry
 * over.
 */
#include "doc_items/doc_items.h"
#include "engine/client/form_parse.h"
#include "engine/testing/check.h"
#include "engine/terminal/hand.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::doc::sub::items {
namespace {

// Opens the entry for the player and reads the form that arrives. Formatting and the backslashes
// that escape characters in forms are removed, so expected texts can be written as a reader sees
// them.
std::string shown(Hand& anna, Name category, Name item) {
  show_entry(anna.player().name(), category, item, true);
  return replace_all(plain_text(anna.form()), "\\", "");
}

// Each item here exists for one or two cases of the tests below; changing a number means changing
// the expected text with it.
void define() {
  // The second line of the description must not show up in the title.
  register_node(":try:plain", {.description = "Plain\nsecond line"});
  register_node(":try:pond",
      {
          .description = "Pond",
          .groups = {{"liquid", 3}},
          .walkable = false,
          .pointable = false,
          .liquid = Liquid::source,
          .viscosity = 1,
          .liquid_range = 0,
          .renewable = false,
      });
  // At most one drop is given and the entries are tried in order. The first has a chance of 1 in
  // 2, so the second is reached half of the time and then has 1 in 2 as well: 50% and 25%. One
  // pond and two more add up to 3×Pond.
  register_node(":try:box",
      {
          .description = "Box",
          .groups = {{"handy", 1}, {"pickaxey", 3}},
          .drop = Drop(1, {{.items = {"try:plain"}, .rarity = 2}, {.items = {"try:pond", "try:pond 2"}, .rarity = 2}}),
          .fields = {_kyr_hardness(3), _kyr_blast_resistance(1200), _doc_items_longdesc("A box.")},
      });
  // With a limit of 0 both drops stand independently. 1 in 8 is 12.5%, told as "ca. 12%", and 1 in
  // 250 is 0.4%, told as "<0.5%".
  register_node(":try:odd",
      {
          .description = "Odd",
          .drop = Drop(0, {{.items = {"try:plain"}, .rarity = 8}, {.items = {"try:pond"}, .rarity = 250}}),
      });
  // The first drop has no rarity and so always uses up the single place. The pond can never fall
  // and must be missing from the page.
  register_node(":try:sure",
      {
          .description = "Sure",
          .drop = Drop(1, {{.items = {"try:plain"}}, {.items = {"try:pond"}, .rarity = 5}}),
      });
  register_craftitem(":try:snack",
      {.description = "Snack", .groups = {{"eatable", 4}, {"food", 3}}, .fields = {_kyr_saturation(2.4)}});
  // Has neither description nor entry name, so has_entry refuses it.
  register_craftitem(":try:nameless", {});
  // An entry name alone is enough for an entry, even without a description.
  register_craftitem(":try:titled", {.fields = {_doc_items_entry_name("Title")}});
  // Has a description but declines an entry, which must win.
  register_craftitem(":try:denied", {.description = "Denied", .fields = {_doc_items_create_entry(false)}});
  register_tool(":try:pick",
      {
          .description = "Pick",
          .groups = {{"dig_speed_class", 3}},
          .tool = keep(ToolCaps{
              .damage = {{"fleshy", 5}},
              .groups = {{.group = "cracky", .times = {3.0}, .uses = 20, .max_level = 3}},
          }),
      });
  // Jumping is not set here, yet the page is expected to say "Can Jump", so this relies on the
  // default of the mob definition.
  kyr_mobs::register_mob(":try:beast",
      {
          .description = "Beast",
          .type = "animal",
          .spawn_class = "passive",
          .drops = {{"try:snack"}},
          .follow = {"try:snack"},
      });
  // Burning for exactly one second calls for the singular sentence.
  register_fuel("try:snack", 1);
  // Two factoids of the same kind check that both appear, each on its own line and in order of
  // registration. For other blocks they return nothing.
  register_factoid("nodes", "light", [](Name item) { return item == "try:plain" ? "First" : ""; });
  register_factoid("nodes", "light", [](Name item) { return item == "try:plain" ? "Second" : ""; });
}

const Test entries{
    "every item that has a name gets an entry", [] {
      Game game("tarnwick", define);
      SAME(get_entry_definition("nodes", "try:plain")->name, "Plain");
      SAME(get_entry_definition("craftitems", "try:titled")->name, "Title");
      for (const char* item : {"try:nameless", "try:denied"}) CHECK(!entry_exists("craftitems", item));
      // The hand is looked up under the tools, and air has to be visible from the start although
      // blocks are hidden by default.
      CHECK(!entry_exists("nodes", "ignore") && !*get_entry_definition("nodes", "air")->hidden &&
            entry_exists("tools", ""));
      // Mobs have no list of factoids, so registering one must report that there is no such
      // category.
      CHECK(!register_factoid("mobs", "use", {}));
    }};

const Test order{
    "tools stand by what they dig, the best ones first, and all others by their titles", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // Item categories hide their entries by default, so the list would lack tools that the
      // player has not discovered.
      mark_all_entries_as_revealed("anna");
      show_category("anna", "tools");
      const std::string list = plain_text(anna.form());
      // The commas are part of the check: these tools must follow each other directly, with
      // nothing in between.
      CHECK(contains(list, "Diamond Pickaxe,Iron Pickaxe,Stone Pickaxe,Wooden Pickaxe,Golden Pickaxe"));
      CHECK(contains(list, "Blue Shield,Brown Shield,Carrot on a Stick,Chain Boots"));
    }};

const Test once{
    "the help lists each thing once, whatever its shape or state", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      mark_all_entries_as_revealed("anna");
      for (const Name category : {"nodes", "tools", "craftitems"}) {
        show_category("anna", category);
        std::set<std::string> titles;
        // Each title may occur once per category. When one is repeated, SAME lets only "Music
        // Disc" pass, as discs share that name.
        for (const FormElement& e : parse_form(anna.form()))
          for (const std::string& line : e.items)
            if (const std::string title = plain_text(line); !titles.insert(title).second) SAME(title, "Music Disc");
        // Without this an empty list would pass, since it has no repeated titles.
        CHECK(titles.size() > 50);
      }
      struct Form {
        Name node;
        const char *title, *hardness;
      };
      // Mostly placed or altered forms that have no line of their own in the list. Asking for them
      // must lead to the page of the item that stands for them.
      for (const Form& form :
          {Form{"kyr_chests:chest", "Chest", "2.50"}, Form{"kyr_chests:chest_left", "Chest", "2.50"},
              Form{"kyr_chests:trapped_chest_on_right", "Trapped Chest", "2.50"},
              Form{"kyr_chests:ender_chest", "Ender Chest", "22.50"},
              Form{"kyr_chests:red_shulker_box", "Shulker Box", "2.00"},
              Form{"kyr_minecarts:golden_rail_v2_on_sloped", "Powered Rail", "0.70"},
              Form{"corvels_torch:corvel_torch_overheated_wall", "Redstone Torch", "0.00"},
              Form{"kyr_stairs:stair_concrete_black_inner", "Concrete Stairs", "1.80"}}) {
        const std::string page = shown(anna, "nodes", form.node);
        CHECK(contains(page, cat("> ", form.title)) && contains(page, cat("Hardness: ", form.hardness)));
      }
    }};

const Test pages{
    "pages tell what definitions say", [] {
      Game game({
          .game = "tarnwick",
          .server = true,
          .settings = {{"mg_name", "flat"}},
          .pass_errors_on = true,
          .define = define,
      });
      Hand anna(game, "anna");
      // Each row names an entry and pieces of text that must all occur on its page. The pieces
      // include line breaks, so they also fix the order of neighbouring sections.
      const struct {
        Name category, item;
        std::vector<const char*> texts;
      } all[] = {
          {"nodes", "try:plain",
              {"Maximum stack size: 64\nRange: Hand (4.5)\n\nCollidable: Yes\nPointable: Yes\n",
                  "\n\nFirst\nSecond\n\n", "completely silent when walked on, mined or built.", "Hardness: 0.00\n"}},
          {"nodes", "try:pond",
              {"Pointable: Only by special items\n\nThis block is a liquid with these properties:\n• Not renewable\n• "
               "No flowing\n• Viscosity: 1\n"}},
          {"nodes", "try:box",
              {"Description: A box.\n\n",
                  "This block can be mined by:\n• Diamond Pickaxe\n• Iron Pickaxe\n• Stone Pickaxe\n• "
                  "Hand\n\nHardness: 3.00\nThis block will not be destroyed by TNT explosions.",
                  "This block will randomly drop one of the following when mined: Plain (50%), 3×Pond (25%)."}},
          {"nodes", "try:odd", {"This block will drop the following items when mined: Plain (ca. 12%), Pond (<0.5%)."}},
          {"nodes", "try:sure", {"This block will randomly drop one of the following when mined: Plain (100%)."}},
          {"craftitems", "try:snack",
              {"To drink it, wield it, then hold the right mouse button (“place 2”).\nYou cannot drink this when your "
               "hunger bar is full.\nYou "
               "have to wait",
                  "Hunger points restored: 4\nSaturation points restored: 2.4\n",
                  "This item can serve as a smelting fuel with a burning time of 1 second."}},
          {"tools", "try:pick",
              {"This tool is capable of mining.\nMining speed: Slow\nDurability: 540 uses\nBlock breaking strength: "
               "0\n",
                  "Maximum damage: 5 HP\nFull punch interval: 1.0 s"}},
          {"mobs", "try:beast",
              {"Description: Beast\n\nType: animal\n\nspawn class: passive\n\nCan Jump\n\ndrops: \nSnack\n\nfollows "
               "player when these items are held:\nSnack\n"}},
          {"mobs", "mobs_yrm:rover", {"\n\nA rover attacks whoever looks it in the face"}},
      };
      // contains decides; SAME is called only after a miss, with the page and the missing text as
      // its values.
      for (const auto& [category, item, texts] : all) {
        const std::string page = shown(anna, category, item);
        for (const char* text : texts)
          if (!contains(page, text)) SAME(page, text);
      }
      // The itemstring appears only with a privilege. The same page is opened again after granting
      // it, which works because the text is built on each opening.
      CHECK(!contains(shown(anna, "nodes", "try:plain"), "Itemstring"));
      set_privileges("anna", {"give"});
      CHECK(contains(shown(anna, "nodes", "try:plain"), "Itemstring: \"try:plain\""));
    }};

const Test reach{
    "pages tell how far one's own hand reaches, in survival and in creative mode", [] {
      Game game("tarnwick");
      Hand anna(game, "anna");
      // Creative comes up twice so that the range has to change in both directions, which a value
      // remembered from an earlier page would not do.
      for (const char* mode : {"creative", "survival", "creative"}) {
        anna.say(cat("/gamemode ", mode));
        anna.wait(0.2);
        const std::string range = cat("Range: Hand (", mode == std::string("creative") ? "10" : "4.5", ")");
        const std::string page = shown(anna, "nodes", "kyr_core:dirt");
        if (!contains(page, range)) SAME(page, range);
      }
    }};

const Test discovery{
    "players discover the pages of what they dig, place and carry", [] {
      Game game("tarnwick", define);
      Hand anna(game, "anna");
      const Pos pos{2, 9, 0};
      force_node(pos);
      set_node(pos, {"try:plain"});
      // Makes sure that the page is still undiscovered, or the check after digging would prove
      // nothing.
      CHECK(!entry_revealed("anna", "nodes", "try:plain"));
      CHECK(dig_at(pos, anna.player()));
      CHECK(entry_revealed("anna", "nodes", "try:plain"));
      anna.give("try:snack");
      // Longer than the 8 seconds between two looks into the inventory, so the regular scan finds
      // the snack.
      anna.wait(8.5);
      CHECK(entry_revealed("anna", "craftitems", "try:snack"));
    }};

}  // namespace
}  // namespace tarnwick::doc::sub::items
