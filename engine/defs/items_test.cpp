#include <stdexcept>
#include "engine/defs/item_def.h"
#include "engine/defs/loading.h"
#include "engine/testing/check.h"

namespace engine {
namespace {

struct Running {
  Running() { begin_keeping(); }
  ~Running() { end_keeping(); }
};

const Test aliases{"an alias stands in for a missing item, a forced one wins over a registered one", [] {
  Running game;
  register_node("a:new", ItemDef{.groups = {{"wool", 2}}});
  register_alias("old text", "a:older");
  register_alias("a:older", "a:new");
  SAME(item_def("old text").name, "a:new");
  SAME(resolve("old text"), "a:new");
  CHECK(matches("old text", "group:wool") && matches("a:new", "old text"));

  register_node("a:older", ItemDef{});
  SAME(item_def("old text").name, "a:older");
  const std::uint16_t id = id_of("a:older");
  force_alias("a:older", "a:new");
  SAME(item_def("old text").name, "a:new");
  SAME(item_of_id(id).name, "a:new");
}};

const Test unknown{"a node without a definition keeps its name", [] {
  Running game;
  const std::uint16_t id = id_of_stored("gone:node");
  CHECK(!find_item("gone:node"));
  SAME(item_of_id(id).name, "gone:node");
  CHECK(id_of("gone:node") == unknown_id);
  register_node("gone:node", ItemDef{.walkable = false});
  CHECK(!item_of_id(id).walkable && id_of("gone:node") == id);
}};

}  // namespace
}  // namespace engine
