#include "engine/items/inventory.h"
#include "engine/testing/definitions.h"

namespace engine {
namespace {

void define() {
  register_craftitem("a:stick", ItemDef{});
  register_craftitem("a:pearl", ItemDef{.stack_max = 16});
  register_tool("a:pick", ItemDef{});
}

std::string text_of(const Inventory& inventory, Name list) {
  std::string text;
  for (const ItemStack& stack : inventory.list(list)) text += stack.to_text() + ";";
  return text;
}

const Test adding{
    "items go onto equal stacks first, then into empty slots, and what finds no room comes back", [] {
      const Definitions game(define);
      Inventory inv;
      inv.set_list("main", {"a:pearl 10", {}, "a:stick 60", "a:pick 1 5"});
      CHECK(inv.has_room("main", "a:stick 68") && !inv.has_room("main", "a:stick 69"));
      CHECK(inv.has_room("main", "a:pearl 22") && !inv.has_room("main", "a:pearl 23"));
      SAME(inv.add("main", "a:stick 70").to_text(), "a:stick 2");
      SAME(text_of(inv, "main"), "a:pearl 10;a:stick 64;a:stick 64;a:pick 1 5;");
      SAME(inv.add("main", "a:pick").to_text(), "a:pick");
      SAME(inv.add("nowhere", "a:pick").to_text(), "a:pick");

      CHECK(inv.contains("main", "a:stick 128") && !inv.contains("main", "a:stick 129") &&
            inv.contains("main", "a:pick"));
      SAME(inv.remove("main", "a:stick 70").to_text(), "a:stick 70");
      SAME(inv.remove("main", "a:pearl 70").to_text(), "a:pearl 10");
      SAME(text_of(inv, "main"), ";a:stick 58;;a:pick 1 5;");
    }};

const Test sizes{
    "a list keeps its size and loses what lies beyond a smaller one", [] {
      const Definitions game(define);
      Inventory inv;
      inv.set_size("craft", 9);
      inv.set_width("craft", 3);
      inv.set_list("craft", {"a:stick", "a:pick"});
      inv.set("craft", 10, "a:stick");
      inv.set("craft", 0, "a:stick");
      inv.set("none", 1, "a:stick");
      SAME(text_of(inv, "craft"), "a:stick;a:pick;;;;;;;;");
      SAME(values(inv.get("craft", 2).name, inv.get("craft", 10).count, inv.get("none", 1).count), "a:pick 0 0");
      inv.set_size("craft", 1);
      SAME(values(text_of(inv, "craft"), inv.width("craft")), "a:stick; 3");
      inv.set_size("craft", 0);
      CHECK(!inv.has_list("craft") && inv.lists().empty() && inv.empty("craft"));
    }};

const Test detached{
    "a detached inventory is made anew under its name, and may go while somebody uses it", [] {
      const Definitions game(define);
      Inventory& trash = create_detached("trash", {}, "mia");
      trash.set_size("main", 1);
      trash.set("main", 1, "a:stick");
      SAME(detached_rules("trash")->viewer, "mia");
      CHECK(remove_detached("trash") && !remove_detached("trash") && !find_detached("trash") && trash.empty("main"));
      CHECK(&create_detached("trash") == &trash && !trash.has_list("main") && detached_rules("trash")->viewer.empty());
    }};

}  // namespace
}  // namespace engine
