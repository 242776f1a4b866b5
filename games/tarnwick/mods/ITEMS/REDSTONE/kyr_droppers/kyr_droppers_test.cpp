#include "testing/circuit.h"
#include "kyr_droppers/kyr_droppers.h"

namespace tarnwick::kyr_droppers {
namespace {

void define() {
  register_node(":try:chest", ItemDef{.groups = {{"container", 2}}});
  register_node(":try:rail", ItemDef{.walkable = false});
  const auto takes_rail = [](const ItemStack&, Pos front) { return node_name(front) == "try:rail"; };
  register_craftitem(":try:cart", ItemDef{.fields = {_kyr_dropper_on_drop(takes_rail)}});
}

const Test drops{
    "a dropper fills containers, else lets one item fall where there is room", [] {
      corvel::Circuit c(define);
      const Pos front = c.at.below();
      remove_node(front);
      c.put(c.at, {"kyr_droppers:dropper_down"});
      struct Row {
        const char* item;
        Name front;
        int left;
        const char *inside, *thrown;
      };
      for (const Row& row : std::initializer_list<Row>{
               {"kyr_core:dirt", "try:chest", 4, "kyr_core:dirt", ""},
               {"kyr_core:dirt", "kyr_core:stone", 5, "", ""},
               {"kyr_core:dirt", "air", 4, "", "kyr_core:dirt"},
               {"try:cart", "air", 4, "", "try:cart"},
               {"try:cart", "try:rail", 4, "", ""},
           }) {
        set_node(front, {row.front});
        Inventory& own = inventory(c.at);
        own.set_size("main", 9);
        own.set("main", 5, ItemStack(row.item, 5));
        if (row.front == "try:chest") inventory(front).set_size("main", 1);
        c.put(c.at.above(), {"corvels_torch:redstoneblock"});
        c.wait(0.4);
        c.take(c.at.above());
        SAME(inventory(c.at).get("main", 5).count, row.left);
        SAME(inventory(front).get("main", 1).to_text(), row.inside);
        std::string thrown;
        for (Object object : all_entities()) thrown += *object[item_entity::itemstring], object.remove();
        SAME(thrown, row.thrown);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_droppers
