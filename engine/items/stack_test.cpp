#include "engine/base/random.h"
#include "engine/items/stack.h"
#include "engine/testing/definitions.h"

namespace engine {
namespace {

void define() {
  register_craftitem("a:stick", ItemDef{.description = "Stick\nGood for fires"});
  register_tool("a:pick", ItemDef{.tool = keep(ToolCaps{.groups = {{"cracky", {-1, 2, 1}, 20}}})});
  register_alias("old stick", "a:stick");
}

const Test item_strings{
    "an item string gives the same stack back", [] {
      const Definitions game(define);
      const struct {
        const char *text, *written;
      } cases[] = {{"a:stick", "a:stick"}, {"a:stick 1", "a:stick"}, {"  a:stick   12 ", "a:stick 12"},
          {"a:pick 1 500", "a:pick 1 500"}, {"\"old stick\" 3", "a:stick 3"}, {"lost:item 200", "lost:item 200"},
          {"a:stick 0", ""}, {"", ""}, {"a:stick x", ""}, {"a:stick -1", ""}, {"a:pick 1 70000", ""},
          {"a:stick 99999999999999", ""}, {"a:stick 70000", "a:stick 70000"}, {"\"lost", ""}};
      for (const auto& c : cases)
        SAME(cat(c.text, "->", ItemStack::read(c.text).to_text()), cat(c.text, "->", c.written));
      SAME(ItemStack::read("a:stick 1 0 \"an old text\"").meta().text(""), "an old text");

      ItemStack stack("a:pick 1 7");
      stack.rename("some \"odd\\ name");
      std::string bytes;
      for (int c = 1; c < 256; ++c) bytes += static_cast<char>(c);
      stack.meta().set("bytes", bytes);
      stack.meta().set("", "{}");
      stack.meta().set("number", 0.1);
      CHECK(ItemStack::read(stack.to_text()) == stack);

      Random random(7);
      const std::string text = stack.to_text();
      for (int i = 0; i < 20000; ++i) {
        std::string broken = text;
        for (int n = 0; n < 3; ++n)
          broken[static_cast<std::size_t>(random.next(0, static_cast<std::int64_t>(text.size()) - 1))] =
              static_cast<char>(random.next(0, 255));
        const ItemStack read = ItemStack::read(broken.substr(0, static_cast<std::size_t>(random.next(0, 300))));
        CHECK(ItemStack::read(read.to_text()) == read);
      }
    }};

const Test joining{
    "stacks of one kind join up to the maximum, and nothing is lost or doubled", [] {
      const Definitions game(define);
      ItemStack stack("a:stick 60");
      SAME(stack.add("a:stick 10").to_text(), "a:stick 6");
      SAME(stack.to_text(), "a:stick 64");
      SAME(stack.add("a:pick").to_text(), "a:pick");
      stack.count = 500;  // legal where it lies, but nothing joins it
      SAME(stack.add("a:stick").to_text(), "a:stick");
      SAME(stack.take(499).to_text(), "a:stick 499");
      ItemStack named("a:stick");
      named.meta().set("description", "Wand");
      CHECK(!stack.fits(named) && stack.fits("a:stick 63") && !stack.fits("a:stick 64"));
      SAME(cat(named.description(), ", ", named.short_description(), ", ", stack.short_description()),
          "Wand, Wand, Stick");
      named.meta().remove("description");
      CHECK(named == stack && stack.take(5) == named && stack.empty() && stack == ItemStack());
      SAME(stack.add("a:pick 3").to_text(), "a:pick 2");
    }};

const Test wear{
    "a tool breaks at exactly its last use, however many it has", [] {
      const Definitions game(define);
      for (int uses = 1; uses <= 65536; uses += uses < 3000 ? 1 : 911) {
        ItemStack tool("a:pick");
        int used = 0;
        while (!tool.empty()) {
          tool.wear_by_uses(uses);
          ++used;
        }
        if (used != uses) SAME(used, uses);
      }
      ItemStack bow("a:pick");
      int shots = 0;
      while (!bow.empty()) {
        bow.wear_by_uses(326, 3);
        ++shots;
      }
      SAME(shots, 109);
      ItemStack for_ever("a:pick");
      for_ever.wear_by_uses(0);
      SAME(for_ever.wear, 0);
    }};

const Test digging{
    "the quickest dig group of a tool counts, when it reaches the node's level", [] {
      const Definitions game(define);
      const ToolCaps caps{.groups = {{"cracky", {-1, 2, 1}, 20}, {"crumbly", {3, 1.5}, 10, 3}, {"hard", {9}, 0, 0}}};
      const struct {
        Groups groups;
        const char* text;
      } cases[] = {{{{"cracky", 2}}, "cracky 2 wear 1092"},  // a third of a use: one level above the node's
          {{{"cracky", 2}, {"level", 1}}, "cracky 2 wear 3276"}, {{{"cracky", 1}}, "no"}, {{{"cracky", 4}}, "no"},
          {{{"cracky", 3}, {"level", 2}}, "no"}, {{{"cracky", 2}, {"crumbly", 1}}, "crumbly 1 wear 242"},
          {{{"hard", 1}}, "hard 9 wear 0"}, {{{"dig_immediate", 3}, {"cracky", 1}}, "dig_immediate 0 wear 0"},
          {{{"dig_immediate", 2}}, "dig_immediate 0.5 wear 0"}, {{}, "no"}};
      for (const auto& c : cases) {
        const DigParams p = dig_params(c.groups, caps);
        SAME(p.diggable ? cat(p.group, " ", p.time, " wear ", p.wear) : "no", c.text);
      }
      SAME(dig_params({{"dig_immediate", 2}}, {.groups = {{"dig_immediate", {0.2, 0.1}}}}).time, 0.1);
    }};

const Test own_caps{
    "capabilities of its own travel with a stack and replace those of the definition", [] {
      const Definitions game(define);
      ItemStack pick("a:pick");
      ToolCaps quick = pick.tool_caps();
      quick.interval = 0.1;
      quick.damage.add({"fleshy", 3.5});
      quick.groups = {{"cracky", {1.0 / 3, -1}, 7, 0}};
      pick.set_tool_caps(&quick);
      const ItemStack read = ItemStack::read(pick.to_text());
      CHECK(read.tool_caps() == quick && read == pick);
      SAME(punch_damage({{"fleshy", 50}}, read.tool_caps(), 0.05), 0.875);
      SAME(punch_damage({{"fleshy", 50}, {"immortal", 1}}, read.tool_caps(), {}), 0);
      pick.meta().set("tool_capabilities", "return {interval = 1/0}");  // from a damaged file
      CHECK(pick.tool_caps().groups[0].uses == 20);
      pick.set_tool_caps(nullptr);
      CHECK(pick == ItemStack("a:pick") && pick.tool_caps().groups[0].uses == 20);
    }};

const Test drops{
    "what a node drops depends on the tool, on luck and on its colour", [] {
      const Definitions game([] {
        define();
        register_node("a:wool", ItemDef{.byte_kind = ByteKind::color_wall_mounted});
        register_node("a:leaves",
            ItemDef{
                .byte_kind = ByteKind::color,
                .drop = {1, {{.items = {"a:leaves"}, .tools = {"~shears"}, .inherit_color = true},
                                {.items = {"a:sapling"}, .rarity = 4}, {.items = {"a:stick 2", "a:apple"}}}},
            });
        register_node("a:glass", ItemDef{.drop = nothing});
        register_node(
            "a:all", ItemDef{.drop = {0, {{.items = {"a:stick"}}, {.items = {"a:stick 2"}, .tools = {"a:pick"}}}}});
      });
      const auto drops = [](const Node& node, Name tool = {}) {
        std::string text;
        for (const ItemStack& item : node_drops(node, tool)) text += item.to_text() + ";";
        return text;
      };
      SAME(drops({"a:wool", 19}), "a:wool 1 0 {\"palette_index\":\"16\"};");
      SAME(drops({"a:wool", 3}), "a:wool;");
      SAME(drops({"a:leaves", 5}, "tools:shears_iron"), "a:leaves 1 0 {\"palette_index\":\"5\"};");
      SAME(drops({"a:glass"}), "");
      SAME(drops({"a:all"}, "a:pick"), "a:stick;a:stick 2;");
      SAME(drops({"lost:node"}), "lost:node;");
      int saplings = 0;
      seed_random(1);
      for (int i = 0; i < 4000; ++i) saplings += drops({"a:leaves"}) == "a:sapling;";
      CHECK(saplings > 900 && saplings < 1100);
    }};

}  // namespace
}  // namespace engine
