#include <stdexcept>
#include "engine/defs/entity_def.h"
#include "engine/defs/id_set.h"
#include "engine/testing/definitions.h"
#include "engine/testing/refusal.h"

namespace engine {
namespace {

const Test names{
    "a module registers names of its own, others with a leading colon", [] {
      const Definitions game([] {
        set_loading_module("a");
        register_node("a:stone", ItemDef{.description = "Stone"});
        register_node(":b:stone", ItemDef{});
        register_node("a:stone", ItemDef{.description = "Better stone"});
        SAME(refusal([] { register_tool("b:pick", ItemDef{}); }),
            "b:pick: what a registers begins with \"a:\", or with a colon to lift this");
        register_entity("a:cow", EntityDef{});
        register_alias("old cow", "a:cow");
        set_loading_module("");
      });
      SAME(item_def("a:stone").description, "Better stone");
      // The module is the one that was loading, not the prefix of the name.
      SAME(item_def("b:stone").module, "a");
      // The second a:stone takes over the entry of the first and the refused pick never reaches
      // the registry, so two stones join the four built-in items.
      SAME(all_items().size(), 6);  // with "ignore", "air", "unknown" and the hand
      SAME(find_entity_def("old cow")->name, "a:cow");
    }};

const Test aliases{
    "an alias stands in for a missing item, a forced one wins over a registered one at any time", [] {
      const Definitions game([] {
        register_node("a:new", ItemDef{.groups = {{"wool", 2}}});
        register_alias("old text", "a:older");
        register_alias("a:older", "a:new");
        // These two form a ring: follow gives up after 32 steps and update at the same depth, so
        // registering ends and the name finds nothing.
        register_alias("round", "and round");
        register_alias("and round", "round");
        SAME(item_def("old text").name, "a:new");
        // From here a:older has an item of its own, so its unforced alias gives way and "old text"
        // stops there instead of going on to a:new.
        register_node("a:older", ItemDef{});
      });
      SAME(resolve("old text"), "a:older");
      CHECK(!find_item("round"));
      const std::uint16_t id = id_of("a:older");
      const IdSet& wool = ids_of({"group:wool"});
      CHECK(!wool[id] && !matches("old text", "a:new"));
      // The id taken above stays valid, but now answers with the definition of a:new, whose wool
      // group must show in the set fetched afterwards.
      force_alias("a:older", "a:new");
      SAME(item_def("old text").name, "a:new");
      SAME(item_of_id(id).name, "a:new");
      CHECK(ids_of({"group:wool"})[id] && matches("old text", "a:new"));
    }};

const Test unknown{
    "a node without a definition keeps its name and can be searched for", [] {
      const Definitions game([] { register_node("a:stone", ItemDef{}); });
      // Fetched before the stored name has an id: the set must also take in ids that are claimed
      // later.
      const IdSet& lost = ids_of({"lost:node"});
      const std::uint16_t id = id_of_stored("lost:node");
      CHECK(lost[id] && !lost[id_of("a:stone")] && !find_item("lost:node") && id_of("lost:node") == unknown_id);
      SAME(item_of_id(id).name, "lost:node");
    }};

const Test filters{
    "filters name items, groups and several groups at once", [] {
      const Definitions game([] {
        register_node("a:red", ItemDef{.groups = {{"wool", 1}, {"red", 1}}});
        register_node("a:blue", ItemDef{.groups = {{"wool", 1}}});
        register_node("a:odd", ItemDef{.groups = {{"wool", -1}}});
        CHECK(matches("a:blue", "group:wool") && !matches("a:blue", "group:red"));  // while the game loads, too
        // Groups changed in place count as well, since the index of groups is made only when
        // loading ends.
        edit_item("a:odd").groups.set("red", 3);
        edit_item("a:red").groups.set("wool", 0);
      });
      // A negative rating still makes a member, so a:odd with wool -1 and red 3 fits both groups.
      // An unregistered name fits itself but no group.
      const struct {
        Name item, filter;
        bool fits;
      } cases[] = {{"a:blue", "group:wool", true}, {"a:odd", "group:wool,red", true}, {"a:red", "group:wool", false},
          {"a:blue", "group:wool,red", false}, {"a:blue", "a:blue", true}, {"a:blue", "a:red", false},
          {"a:none", "a:none", true}, {"a:none", "group:wool", false}, {"a:blue", "group:nothing", false}};
      for (const auto& c : cases)
        SAME(cat(c.item, " ", c.filter, " ", matches(c.item, c.filter)), cat(c.item, " ", c.filter, " ", c.fits));
      CHECK(matches("a:blue", {"a:red", "group:wool"}) && !matches("a:red", {"air", "group:wool"}));
    }};

const Test faults{
    "a fault in a definition names the item and what is wrong", [] {
      const Definitions game([] {
        SAME(refusal([] { register_node("a:sun", ItemDef{.light_source = 15}); }),
            "a:sun has a light source of 15, which isn't between 0 and 14");
        // A Default given as 0 stays 0 rather than falling back to 1, so this rarity reaches the
        // check.
        SAME(refusal([] {
          register_node("a:ore", ItemDef{.drop = {1, {{.items = {"a:lump"}, .rarity = 0}}}});
        }),
            "a:ore has a drop with a rarity that isn't above 0");
        SAME(refusal([] { edit_item("a:none").light_source = 3; }),
            "a:none can't be changed: no such item is registered");
        // A definition is checked before its name claims an id, so a refused one leaves nothing
        // behind.
        CHECK(!find_item("a:sun"));
      });
      // Assigning a whole record also wipes its name and id. The id 0 no longer agrees with the
      // item's slot, which the check at the end of loading notices; the message starts with a
      // space because the name is empty.
      SAME(refusal([] {
        register_node("a:stone", ItemDef{});
        edit_item("a:stone") = ItemDef{.description = "Stone"};
        finish_definitions();
      }),
          " was put in the place of another item: change single fields, or register it again");
    }};

}  // namespace
}  // namespace engine
