/*
 * Checks how objects made with add_entity wake, step, move, sleep and vanish. The handlers of
 * a:cow and a:bull write what they see into one shared string, while a:box is silent and physical.
 * Each test builds a Farm, acts on objects through their handles and compares that string or the
 * objects' state. Reading the string with heard() empties it, so a comparison covers what happened
 * since the last reading, and a bare heard() drops words that don't matter.
 */
#include "engine/objects/body.h"
#include "engine/testing/small_world.h"

namespace engine {
namespace {

std::string told;  // what the handlers saw, one word each
void tell(Object who, const std::string& what) {
  // The + 2 skips the "a:" of the name, so entities that tell something need a prefix of two
  // characters.
  told += cat(told.empty() ? "" : " ", who ? who.entity_name().text() + 2 : "nobody", ":", what);
}
std::string heard() { return std::exchange(told, ""); }

inline constexpr Field<double> speed{"speed"};
inline constexpr Field<std::vector<int>> list{"list"};

void define() {
  register_node("a:stone", {});
  const EntityDef cow{
      .properties = {.hp_max = 8, .collision_box = Box{-0.4, 0, -0.4, 0.4, 1, 0.4}},
      .on_activate =
          [](Object self, const std::string& data, double asleep) {
            tell(self, cat("wakes(", data, ",", asleep, ")"));
            if (data == "remove") self.remove();
          },
      .on_step = [](Object self) { tell(self, "step"); },
      .on_death = [](Object self) { tell(self, cat("dies(", self.health(), ")")); },
      .get_staticdata = [](Object self) -> std::string {
        tell(self, "asked");
        return "grown";
      },
      .on_deactivate =
          [](Object self, bool removed) {
            // No text expected below contains "nowhere": the position must still be readable while
            // this handler runs, for a removal as for sleep.
            tell(self, cat(removed ? "removed" : "sleeps", self.find_pos() ? "" : " nowhere"));
          },
      .on_attach_child = [](Object self, Object child) { tell(self, cat("holds-", child.entity_name())); },
      .on_detach_child = [](Object self, Object child) { tell(self, cat("frees-", child.entity_name())); },
      .fields = {speed(3)},
  };
  register_entity("a:cow", cow);
  EntityDef bull = cow;
  // Goes on using self after its removal. The setters must then have no effect, and the last line
  // reads zeros where a living object would give 3, (1,1,1) and 9.
  bull.on_step = [](Object self) {
    tell(self, "step");
    add_entity(self.pos(), "a:cow");
    self.remove();
    self.set_velocity({1, 1, 1});
    self.set_health(3);
    self.set(speed, 9);
    tell(self, cat(self.pos(), self.health(), self.velocity(), self[speed].value_or(0)));
  };
  register_entity("a:bull", bull);
  register_entity("a:box", {.properties = {.physical = true}});
}

struct Farm {
  SmallWorld world{define};
  Block& here = *find_block({0, 0, 0});
  Farm() {
    told = "";
    here.active = true;
  }
};

const Test life{
    "an entity wakes, takes its steps, sleeps with its block and wakes again", [] {
      Farm farm;
      const Object cow = add_entity({1, 2.25, 3}, "a:cow", "calf");
      SAME(heard(), "cow:wakes(calf,0) cow:asked");
      Object same = cow;
      same.set_yaw(1);
      same.set_velocity({0, 0, 0.5});
      same.set_health(5);
      same.set(speed, 4);
      step_entities(1);
      SAME(heard(), "cow:step");
      SAME(cow.pos(), Vec(1, 2.25, 3.5));

      save_entities(farm.here);
      CHECK(farm.here.asleep.size() == 1 && farm.here.asleep[0].data == "grown" && cow);
      farm.here.asleep.clear();
      heard();
      sleep_entities(farm.here);
      SAME(heard(), "cow:sleeps cow:asked");
      CHECK(!cow && all_entities().empty());

      wake_entities(farm.here, 12.5);
      SAME(heard(), "cow:wakes(grown,12.5)");
      const Object woken = all_entities().at(0);
      // Health and yaw come back from sleep, but the field doesn't: speed was set to 4 and is 3
      // again, as in the definition. The old handle stays gone, for the woken entity is another
      // object.
      CHECK(woken != cow && woken.health() == 5 && woken.yaw() == 1 && woken[speed] == 3 && farm.here.asleep.empty());
      SAME(woken.pos(), Vec(1, 2.25, 3.5));
      SAME(woken.velocity(), Vec(0, 0, 0.5));
    }};

const Test refused{
    "no entity comes of an unknown name or outside the generated land; a handler may remove it at once", [] {
      Farm farm;
      CHECK(
          !add_entity({0, 0, 0}, "a:horse") && !add_entity({0, 5000, 0}, "a:cow") && !add_entity({NAN, 0, 0}, "a:cow"));
      SAME(heard(), "");
      // The handle is already false when add_entity returns, and "asked" is missing from the
      // words: what removed itself on waking isn't asked for data.
      CHECK(!add_entity({0, 0, 0}, "a:cow", "remove") && all_entities().empty());
      SAME(heard(), "cow:wakes(remove,0) cow:removed");
    }};

const Test gone{
    "a gone object answers nothing and takes nothing, also inside its own step", [] {
      Farm farm;
      const Object first = add_entity({0, 0, 0}, "a:cow");
      add_entity({0, 0, 0}, "a:bull");
      heard();
      step_entities(0.1);  // what is added now takes its first step in the next one
      SAME(heard(), "cow:step bull:step cow:wakes(,0) cow:asked bull:removed nobody:(0,0,0)0(0,0,0)0");
      step_entities(0.1);
      SAME(heard(), "cow:step cow:step");

      Object dead = first;
      // A gone handle must still work as a key, so the 7 is found again after the removal.
      std::map<Object, int> by_object{{dead, 7}};
      dead.remove();
      dead.get(list).push_back(1);
      CHECK(!dead.find_pos() && dead.properties().hp_max == 10 && !dead.find_field("speed") && by_object.at(dead) == 7);
      dead.attach(all_entities().at(0));
      dead.punch({}, {}, ToolCaps{}, {0, 0, 1});
      dead.rightclick({});
      dead.set_bone("arm", {});
      CHECK(all_entities().at(0).children().empty());
    }};

const Test strays{
    "an entity sleeps at the end of the step in which it comes into a sleeping block", [] {
      Farm farm;
      Object cow = add_entity({14.4, 5, 5}, "a:cow");
      cow.set_velocity({10, 0, 0});
      // x goes from 14.4 to 15.4, which still rounds to a node of this block, and in the second
      // step to 16.4, which belongs to the next one.
      step_entities(0.1);
      CHECK(cow);
      step_entities(0.1);
      CHECK(!cow && farm.here.changed && find_block({1, 0, 0})->asleep.size() == 1);
    }};

const Test attachment{
    "an attached object stands where its parent holds it until either goes", [] {
      Farm farm;
      Object cow = add_entity({5, 5, 5}, "a:cow"), box = add_entity({0, 0, 0}, "a:box"),
             lid = add_entity({0, 0, 0}, "a:box");
      heard();
      box.attach(cow, {}, {0, 15, 5});
      lid.attach(box, {}, {0, 10, 0});
      // The lid hangs on the box and the box on the cow, so this would close a ring and must be
      // refused.
      cow.attach(lid);
      cow.attach(cow);                  // would hold itself
      box.attach(cow, {}, {0, 10, 0});  // the same parent: only another place
      CHECK(!cow.parent() && lid.parent() == box && cow.children() == std::vector{box});
      cow.set_velocity({0, 0, 10});
      step_entities(0.1);
      // Offsets count in tenths of a node: y is 5 + 1 for the box + 1 for the lid, and z is 5 + 10
      // * 0.1.
      SAME(lid.pos(), Vec(5, 7, 6));
      CHECK(objects_near({5, 7, 6}, 0) == std::vector{lid});
      lid.set_pos({0, 0, 0});
      SAME(lid.pos(), Vec(5, 7, 6));
      box.attach(cow, {}, {0, 10, -5});
      cow.set_yaw(M_PI / 2);  // westward: what it holds behind itself is in the east now
      SAME(lid.pos(), Vec(5.5, 7, 6));
      box.attach(cow, {}, {0, 10, 0});
      // The box was attached to the cow four times but is told once, as another place under the
      // same parent is no new attachment.
      SAME(heard(), "cow:holds-a:box cow:step");
      cow.remove();
      SAME(heard(), "cow:removed cow:frees-a:box");
      CHECK(box && !box.parent() && lid.parent() == box);
      SAME(box.pos(), Vec(5, 6, 6));
    }};

const Test search{
    "a search finds all within its radius, oldest first, and an object exactly there", [] {
      Farm farm;
      const Vec there{-3.1, 7.123456789012345, 15.9};
      const Object a = add_entity(there, "a:box"), b = add_entity(there + Vec{0, 0, 0.2}, "a:box"),
                   far = add_entity(there - Vec{0, 2, 0}, "a:box");
      CHECK(objects_near(*read_pos(pos_text(there)), 0) == std::vector{a});
      // The last object is exactly 2 away, so the radius itself still counts as within. The result
      // keeps the order in which they were added.
      CHECK(objects_near(there, 1) == std::vector{a, b} && objects_near(there, 2) == std::vector{a, b, far});
      CHECK(objects_near(there, -0.0001).empty() && objects_near({there.x, NAN, 0}, 5).empty());
      CHECK(objects_in(there + Vec{1, 1, 1}, there - Vec{1, 1, 1}) == std::vector{a, b});
    }};

const Test solid{
    "a box that falls comes to lie on another one", [] {
      Farm farm;
      farm.here.ids[cell_of({5, 0, 5})] = id_of("a:stone");
      add_entity({5, 1, 5}, "a:box");
      Object high = add_entity({5.3, 4, 5}, "a:box");
      high.set_acceleration({0, -9.81, 0});
      // The fall of 2 nodes takes about 0.64 of these 1.2 seconds. The lower box ends at 1.5, so
      // the upper one rests with its middle at 2, though it stands 0.3 aside.
      for (int i = 0; i < 12; ++i) step_entities(0.1);
      SAME(high.pos(), Vec(5.3, 2, 5));
      CHECK(high.velocity() == Vec(0, 0, 0));
    }};

const Test ceiling{
    "a box that is thrown against a ceiling falls down again", [] {
      Farm farm;
      for (const int y : {0, 4}) farm.here.ids[cell_of({5, y, 5})] = id_of("a:stone");
      Object box = add_entity({5, 1, 5}, "a:box");
      box.set_acceleration({0, -9.81, 0});
      // Unhindered, this speed would carry it 81 / 19.62, about 4.1 nodes, but the upper stone
      // begins at 3.5 and stops it after 2. It must lose its speed there to be down again within 2
      // seconds.
      box.set_velocity({0, 9, 0});
      for (int i = 0; i < 20; ++i) step_entities(0.1);
      SAME(box.pos(), Vec(5, 1, 5));
    }};

}  // namespace
}  // namespace engine
