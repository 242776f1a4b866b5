#include "kyr_core/meadow.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::kyr_brewing {
namespace {

constexpr Name water = "kyr_potions:water", wart = "kyr_nether:nether_wart_item", powder = "kyr_mobitems:blaze_powder",
               awkward = "kyr_potions:awkward";

struct Brewery : kyr_core::Meadow {
  const std::string node = cat("node:", at.x, ",", at.y, ",", at.z, ":");
  Brewery() {
    set_node(at, {"kyr_brewing:stand_000"});
    anna.go(Vec(at) + Vec{0, 0, -2}).aim(at).place();
  }
  void put(const ItemStack& stack, const char* list, int slot = 1) {
    anna.holds(stack).move("main", anna.player().wield_slot(), node + list, slot);
  }
  std::string state() {
    std::string text = node_name(at).str().substr(18);
    for (const auto& [list, slot] : {std::pair("fuel", 1), {"input", 1}, {"stand", 1}, {"stand", 2}, {"stand", 3}})
      text += cat(", ", inventory(at).at(list, slot).to_text());
    return text;
  }
};

const Test brewing{"one ingredient changes all bottles in 20 seconds, and powder lasts for ten brews", [] {
  Brewery brewery;
  const Pos at = brewery.at;
  brewery.put({powder, 2}, "fuel");
  brewery.put({wart, 2}, "input");
  brewery.put(water, "stand", 1), brewery.put(water, "stand", 3);
  SAME(brewery.state(), cat("101, ", powder, " 2, ", wart, " 2, ", water, ", , ", water));
  brewery.anna.heard();
  brewery.anna.wait(1.1);
  SAME(brewery.state(), cat("101, ", powder, ", ", wart, " 2, ", water, ", , ", water));
  SAME(meta(at).real("stand_timer"), 0);
  brewery.anna.wait(15);
  CHECK(meta(at).real("stand_timer") > 14 && contains(meta(at).text("formspec"), "bubbles_active"));

  brewery.anna.holds({}).move(brewery.node + "input", 1, "main", brewery.anna.player().wield_slot());
  brewery.anna.wait(10);  // nothing brews, but the progress stays
  Inventory hopper;
  hopper.set_size("main", 1);
  const auto& pull = *item_def("kyr_brewing:stand_000").fields[kyr_util::_kyr_hoppers_on_try_pull];
  CHECK(!pull(at, at.below(), hopper, "main").slot);
  ItemStack named(wart, 2);
  named.meta().set("name", "Best");
  brewery.put(named, "input");
  brewery.anna.wait(6.5);
  SAME(inventory(at).at("input", 1).meta().text("name"), "Best");  // what is left of it
  inventory(at).set("input", 1, wart);
  SAME(brewery.state(), cat("101, ", powder, ", ", wart, ", ", awkward, ", , ", awkward));
  SAME(pull(at, at.below(), hopper, "main").slot, 1);
  brewery.anna.move(brewery.node + "stand", 1, "main", 20);
  CHECK(has_achievement("anna", "kyr:localBrewery"));
  SAME(brewery.state().substr(0, 3), "001");

  meta(at).set("fuel_timer", 199.5);
  brewery.put(water, "stand", 2);
  brewery.anna.wait(1.1);
  CHECK(meta(at).real("fuel") == 0 && !inventory(at).empty("fuel"));
  brewery.anna.wait(1);
  CHECK(meta(at).real("fuel") == 1 && inventory(at).empty("fuel"));

  brewery.anna.holds("kyr_tools:pick_iron").aim(at).dig();
  SAME(cat(brewery.lying(water), brewery.lying(wart), brewery.lying(awkward), brewery.lying("kyr_brewing:stand_000")),
      "1111");
}};

const Test hoppers{"hoppers fill in ingredients from above, powder and bottles from the side", [] {
  Brewery brewery;
  const Pos at = brewery.at;
  const auto& push = *item_def("kyr_brewing:stand_000").fields[kyr_util::_kyr_hoppers_on_try_push];
  Inventory source;
  source.set_size("main", 3);
  source.set("main", 1, water), source.set("main", 2, wart), source.set("main", 3, powder);
  const auto goes = [&](Pos from) {
    const auto to = push(at, from, source, "main");
    return cat(to.list, " ", to.slot);
  };
  SAME(cat(goes(at.above()), ", ", goes(at + Pos{1, 0, 0})), "input 2, fuel 3");
  source.set("main", 3, {});
  SAME(goes(at + Pos{1, 0, 0}), "stand 1");
}};

}  // namespace
}  // namespace tarnwick::kyr_brewing
