/*
 * Shows an item as an entity that can't be pointed at. The item's name travels as serialized text:
 * create_item_entity packs it into a table, and on_activate reads it back and changes what is
 * seen.
 */
#include "wex_held_item/wex_held_item.h"

namespace tarnwick::wex_held_item {
namespace {

constexpr Name entity = "wex_held_item:held_item_entity";
constexpr Field<std::string> data{"data"};

void load() {
  register_entity(entity,
      EntityDef{
          .properties =
              {
                  .hp_max = 1,
                  .physical = true,
                  .collision_box = Box{-0.5, -0.5, -0.5, 0.5, 0.5, 0.5},
                  .pointable = false,
                  .visual = Visual::wielditem,
                  .saved = false,
                  .item = "kyr_core:dirt_with_grass",
              },
          .armor = {{"immortal", 1}},  // it only shows something: explosions leave it
          .on_activate =
              [](Object self, const std::string& text) {
                // The text is kept as it came, so that get_staticdata can return the very same
                // one.
                self.set(data, text);
                const std::string item = deserialize(text)["itemname"].text();
                // With an empty name the entity goes on showing the dirt with grass from its
                // properties.
                if (!item.empty()) self.change_properties([&](Properties& p) { p.item = item; });
              },
          .get_staticdata = [](Object self) { return self[data] ? *self[data] : std::string(); },
      });
}

const Module module{"wex_held_item", {.needs = {"kyr_core"}}, load};

}  // namespace

Object create_item_entity(Vec pos, Name item) {
  return add_entity(pos, entity, serialize(Value::table({{"itemname", item}})));
}

}  // namespace tarnwick::wex_held_item
