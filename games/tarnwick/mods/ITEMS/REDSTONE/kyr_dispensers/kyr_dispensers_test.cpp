#include "testing/circuit.h"
#include "kyr_armor/kyr_armor.h"
#include "kyr_mobs/kyr_mobs.h"

namespace tarnwick::kyr_dispensers {
namespace {

constexpr Name source = "corvels_torch:redstoneblock";

void define() {
  using kyr_mobs::MobDef;
  for (const Name mob : {Name("mobs_yrm:sheep"), Name("mobs_yrm:mooshroom"), Name("mobs_yrm:cow")})
    kyr_mobs::register_mob(cat(":", mob),
        MobDef{.type = "animal", .textures = {{"a.png"}}, .drops = {{"kyr_core:stick"}, {"kyr_core:dirt"}}});
  register_craftitem(":try:cow", ItemDef{.groups = {{"spawn_egg", 1}}});
  register_entity(":try:cow", {});
  const auto withers = [](ItemStack&) { return Answer(ItemStack("kyr_core:stick")); };
  register_craftitem(":try:leaf", ItemDef{.fields = {_on_dispense(withers)}});
  register_craftitem(":try:gas", ItemDef{.fields = {_dispense_into_walkable(true)}});
  register_tool(":try:shears",
      ItemDef{
          .groups = {{"shears", 1}},
          .fields = {_kyr_diggroups({{.group = "shearsy", .level = 1, .uses = 238}})},
      });
  register_craftitem(":try:hat", ItemDef{.groups = {{"armor", 1}}});
}

struct Device : corvel::Circuit {
  const Pos front = at + Pos{0, 0, 1}, power = at - Pos{1, 0, 0};
  explicit Device(Name node = "kyr_dispensers:dispenser") : Circuit(define) {
    put(at, {node, 2});
    item_def(node).after_place(at, {}, *keep(ItemStack()), {});
  }
  void fill(std::initializer_list<ItemStack> stacks) { inventory(at).set_list("main", stacks); }
  void signal() {
    put(power, {source});
    wait(0.4);
    take(power);
    wait(0.2);
  }
  std::string contents() {
    std::string text;
    for (const ItemStack& stack : inventory(at).list("main"))
      if (!stack.empty()) text += stack.to_text() + ", ";
    return text;
  }
  // What it has thrown, and takes it away.
  std::string thrown() {
    std::string text;
    for (Object object : all_entities())
      if (const std::string* item = object[item_entity::itemstring]) text += *item + ", ", object.remove();
    return text;
  }
};

const Test uses{
    "a dispenser uses one item for each signal, by its kind and by what is in front", [] {
      Device d;
      struct Row {
        const char* item;
        Name front;
        const char *left, *thrown;
      };
      for (const Row& row :
          std::initializer_list<Row>{
              {"kyr_core:dirt 3", "air", "kyr_core:dirt 2, ", "kyr_core:dirt, "},
              {"kyr_core:dirt 3", "kyr_core:stone", "kyr_core:dirt 3, ", ""},
              {"kyr_core:dirt 3", "try:of_another_game", "kyr_core:dirt 3, ", ""},
              {"try:gas", "kyr_core:stone", "", "try:gas, "},
              {"try:leaf", "air", "kyr_core:stick, ", ""},
              {"try:leaf 2", "air", "try:leaf, kyr_core:stick, ", ""},
              {"try:leaf", "kyr_core:stone", "try:leaf, ", ""},
              {"try:hat 2", "air", "try:hat 2, ", ""},
              {"try:unknown", "air", "try:unknown, ", ""},
          }) {
        set_node(d.front, {row.front});
        d.fill({ItemStack(row.item)});
        d.signal();
        SAME(cat(row.item, ": ", d.contents()), cat(row.item, ": ", row.left));
        SAME(d.thrown(), row.thrown);
      }
      // Without room for it, what is left of an item flies out.
      set_node(d.front, {"air"});
      const ItemStack leaves("try:leaf 2");
      d.fill({leaves, leaves, leaves, leaves, leaves, leaves, leaves, leaves, leaves});
      d.signal();
      SAME(d.thrown(), "kyr_core:stick, ");

      d.fill({"try:cow 2"});
      d.signal();
      SAME(d.contents(), "try:cow, ");
      CHECK(all_entities().size() == 1 && all_entities()[0].is("try:cow"));
    }};

const Test flies{
    "what it throws flies ahead, and two signals at once count as one", [] {
      Device d;
      d.fill({"kyr_core:dirt 9"});
      const corvel::Effector& effector = *corvel::get_effector(node_name(d.at));
      effector.action_on(d.at, get_node(d.at), {});
      effector.action_on(d.at, get_node(d.at), {});
      SAME(d.contents(), "kyr_core:dirt 8, ");
      const Vec velocity = all_entities().front().velocity();
      CHECK(std::abs(velocity.z - 3) <= 0.3 && std::abs(velocity.x) <= 0.3 && std::abs(velocity.y) <= 0.3);
      d.wait(0.2);
      effector.action_on(d.at, get_node(d.at), {});
      SAME(d.contents(), "kyr_core:dirt 7, ");
    }};

const Test wears{
    "armour goes to those in front; heads and pumpkins that are left become blocks", [] {
      Device d;
      Hand anna(d.game, "anna");
      anna.go(Vec(d.front) - Vec{0, 0.5, 0});
      d.fill({"kyr_farming:pumpkin_face 3"});
      d.signal();
      SAME(d.contents(), "kyr_farming:pumpkin_face, ");
      SAME(anna.player().inventory().get("armor", 2).to_text(), "kyr_farming:pumpkin_face");
      SAME(corvel::there(d.front), "kyr_farming:pumpkin_face 2");
      d.signal();
      SAME(d.contents(), "kyr_farming:pumpkin_face, ");
    }};

const Test shears{
    "shears cut the first sheep that has wool, and wear", [] {
      Device d;
      const auto add_sheep = [&]() -> kyr_mobs::Mob& {
        return *kyr_mobs::mob_of(add_entity(d.front, "mobs_yrm:sheep"));
      };
      kyr_mobs::Mob &lamb = add_sheep(), &sheep = add_sheep();
      lamb.child = true;
      d.fill({"try:shears"});
      const corvel::Effector& effector = *corvel::get_effector(node_name(d.at));
      effector.action_on(d.at, get_node(d.at), {});
      CHECK(sheep.gotten && !lamb.gotten);
      SAME(sheep.field("color").text(), "unicolor_white");
      SAME(sheep.drops[0].name, "kyr_mobitems:mutton");
      CHECK(contains(d.thrown(), "kyr_core:dirt"));
      SAME(inventory(d.at).get("main", 1).wear, 65535 / 238);
      d.wait(0.2);
      effector.action_on(d.at, get_node(d.at), {});
      SAME(inventory(d.at).get("main", 1).wear, 65535 / 238);
      sheep.object.remove();
      Object mooshroom = add_entity(d.front, "mobs_yrm:mooshroom");
      d.wait(0.2);
      effector.action_on(d.at, get_node(d.at), {});
      CHECK(!mooshroom && d.thrown() == "kyr_mushrooms:mushroom_red 5, ");
      int cows = 0;
      for (const Object object : all_entities())
        if (object.is("mobs_yrm:cow")) cows += kyr_mobs::mob_of(object)->gotten;
      SAME(cows, 1);
    }};

const Test placing{
    "it faces its placer, up or down when seen steeply, and spills its contents when dug", [] {
      corvel::Circuit c;
      Hand anna(c.game, "anna");
      const Pos floor = c.at.below();
      struct Row {
        Vec from;
        const char* placed;
      };
      for (const Row& row :
          {Row{{0.2, -0.5, 0.4}, "kyr_dispensers:dispenser_up"}, {{0, -0.5, 3}, "kyr_dispensers:dispenser"}}) {
        anna.go(Vec(c.at) + row.from).holds("kyr_dispensers:dispenser").aim(floor, {0, 1, 0}).place();
        SAME(node_name(c.at), row.placed);
        anna.go(Vec(c.at) + Vec{0, -0.5, 3}).aim(c.at).place();
        CHECK(contains(plain_text(draw_form(anna.player())), "Dispenser"));
        anna.holds("kyr_core:dirt 5").move("main", anna.player().wield_slot(), "node:8,60,8:main", 4);
        SAME(inventory(c.at).get("main", 4).to_text(), "kyr_core:dirt 5");
        SAME(node_drops(get_node(c.at)).front().to_text(), "kyr_dispensers:dispenser");
        anna.close();
        anna.dig_now();
        bool spilt = false;
        for (Object object : all_entities())
          spilt |= *object[item_entity::itemstring] == "kyr_core:dirt 5", object.remove();
        CHECK(spilt);
      }
    }};

}  // namespace
}  // namespace tarnwick::kyr_dispensers
