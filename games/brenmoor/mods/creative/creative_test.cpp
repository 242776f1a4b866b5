/*
 * Plays creative mode through the eyes of a player, anna, who presses buttons, moves stacks,
 * places and digs. Three tests run on a Meadow, where she starts without the privilege and
 * receives it through grant; the last one starts a Game of its own whose settings make the whole
 * world creative. The checks read the form she sees, her lists and the nodes around her, so they
 * cover the pages, the detached lists and the hooks on placing and digging together.
 */
#include "br_pages/br_pages.h"
#include "creative/creative.h"
#include "testing/meadow.h"

namespace brenmoor::creative {
namespace {

// The 65 leaves fill two pages of 32 and put one item on a third. Their rating of 2 doesn't hide
// them, as cache_of leaves out only a rating of 1 and items without a description, like the last
// two here.
void define() {
  for (int i = 0; i < 65; ++i)
    register_craftitem(cat(":try:leaf", i), {.description = "Leaf", .groups = {{"not_in_creative_inventory", 2}}});
  register_craftitem(":try:leaf_hidden", {.description = "Leaf", .groups = {{"not_in_creative_inventory", 1}}});
  register_craftitem(":try:leaf_nameless", {});
}

constexpr const char *items = "detached:creative_anna:main", *trash = "detached:trash:main";

// The wait is needed because refresh does its work through after(0); without it the form would
// still be the old one.
void grant(Hand& hand, bool yes = true) {
  Privileges privileges = privileges_of("anna");
  if (yes) privileges.insert("creative");
  else privileges.erase("creative");
  set_privileges("anna", privileges);
  hand.wait(0.1);
}

const Test mode{
    "who is granted creative mode finds its pages at once, and loses them with it", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      CHECK(!is_enabled_for("anna") && !contains(anna.form(), "Nodes"));
      grant(anna);
      CHECK(is_enabled_for("anna") && contains(plain_text(anna.form()), "Crafting,All,Nodes,Tools,Items"));
      // A grant adds the new tabs but leaves her on the page she was reading.
      SAME(br_pages::get_page(anna.player()), "br_pages:crafting");
      br_pages::set_page(anna.player(), "creative:tools");
      CHECK(anna.player().inventory().empty("main"));
      // Taken away while she is on creative:tools, a page she may no longer see, so refresh has to
      // send her home.
      grant(anna, false);
      SAME(br_pages::get_page(anna.player()), "br_pages:crafting");
      // Her list still exists, but allow_take now answers 0.
      CHECK(refuses([&] { anna.move(items, 1, "main", 1); }));
    }};

const Test store{
    "creative players search, turn pages, take without end and throw away", [] {
      Meadow meadow(define);
      Hand& anna = meadow.anna;
      grant(anna);
      br_pages::set_page(anna.player(), "creative:all");
      const auto page = [&] {
        const std::string form = anna.form();
        // Cuts out five characters such as "1 / 3", which works as long as both numbers have one
        // digit.
        return form.substr(form.find(" / ") - 1, 5);
      };
      anna.press({{"creative_filter", "TRY:leaf"}, {"creative_search", ""}});
      std::string seen = page();
      for (const char* button : {"creative_next", "creative_next", "creative_next", "creative_prev"}) {
        anna.press(button);
        seen += ", " + page();
      }
      // Next on the last page leads to the first, and previous on the first to the last: start_i
      // goes 0, 32, 64, 0, 64.
      SAME(seen, "1 / 3, 2 / 3, 3 / 3, 1 / 3, 3 / 3");
      // The filter belongs to the player and not to the page, so the search for leaves goes on
      // here and finds no node; an empty list still counts as one page.
      br_pages::set_page(anna.player(), "creative:nodes");
      CHECK(contains(anna.form(), "No items to show."));
      SAME(page(), "1 / 1");
      br_pages::set_page(anna.player(), "creative:tools");
      anna.press({{"creative_filter", "binocular"}, {"creative_search", ""}});
      SAME(anna.stacks(items)[0].to_text(), "binoculars:binoculars");
      anna.move(items, 1, "main", 2);
      CHECK(!anna.stacks(items)[0].empty() && !anna.player().inventory().get("main", 2).empty());
      // The list rings of the form lead from the main list to the trash, which empties itself at
      // once.
      anna.move("main", 2);  // with shift
      CHECK(anna.player().inventory().empty("main") && anna.stacks(trash)[0].empty());
      CHECK(contains(anna.line("form"), "list trash slot 1\n"));

      // The closest names come first.
      br_pages::set_page(anna.player(), "creative:nodes");
      anna.press({{"creative_filter", "stone"}, {"creative_search", ""}});
      // The description "Stone" is exactly as long as the filter, which gives the best value, 0.
      SAME(anna.stacks(items)[0].name, "default:stone");
      SAME(anna.line("move stone main"), "Stone: main");
      anna.line("move 3 stone main");
      // One from the move before and three from this one.
      SAME(anna.stacks("main")[0].count, 4);
      anna.line("move 20 stone main 9");
      SAME(anna.stacks("main")[8].count, 20);
    }};

const Test building{
    "creative players keep what they place and get only what they lack", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      grant(anna);
      const Pos at = meadow.at;
      anna.go(at + Pos{2, 0, 0}).holds("default:cobble").aim(at.below(), {0, 1, 0}).place();
      SAME(cat(node_name(at), " ", anna.player().wielded().count), "default:cobble 1");
      anna.aim(at).dig_now();
      // She still holds the cobble she placed, so the dug one is neither added nor dropped on the
      // ground.
      SAME(anna.player().inventory().get("main", 1).count + meadow.lying("default:cobble"), 1);
      anna.aim(at.below()).dig_now();
      // Dirt was not in her list yet, so it comes into the next free slot.
      SAME(anna.player().inventory().get("main", 2).name, "default:dirt");
    }};

// No privilege is granted here; the setting alone must open the pages and change the hand.
const Test world{
    "in a creative world the hand digs far and fast", [] {
      Game game(GameOptions{
          .game = "brenmoor",
          .settings = {{"mg_name", "singlenode"}, {"creative_mode", "true"}},
          .pass_errors_on = true,
      });
      Hand anna(game, "anna");
      SAME(br_pages::get_page(anna.player()), "creative:all");
      SAME(reach(anna.player()), 10);
      const DigParams dig = dig_params(item_def("default:stone").groups, *item_def("").tool);
      CHECK(dig.diggable && dig.time > 0.16 && dig.time < 0.17);
    }};

}  // namespace
}  // namespace brenmoor::creative
