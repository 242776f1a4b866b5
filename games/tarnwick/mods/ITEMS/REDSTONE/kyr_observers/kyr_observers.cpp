// kyr_observers.cpp: every node write of the game is looked at by the observers around it.
#include "corvels/power.h"
#include "corvels/queue.h"
#include "engine/server/saving.h"
#include "kyr_init/kyr_vars.h"
#include "kyr_observers/kyr_observers.h"
#include "kyr_sounds/kyr_sounds.h"

namespace tarnwick::kyr_observers {
namespace {

// It looks at the node on one side and sends from the opposite one.
struct Observer {
  Name base, off, on;
  int upwards;  // where it looks: 1, -1 or 0 for sideways
};
constexpr Observer observers[] = {
    {"kyr_observers:observer", "kyr_observers:observer_off", "kyr_observers:observer_on", 0},
    {"kyr_observers:observer_down", "kyr_observers:observer_down_off", "kyr_observers:observer_down_on", -1},
    {"kyr_observers:observer_up", "kyr_observers:observer_up_off", "kyr_observers:observer_up_on", 1},
};

constexpr Name all_observers[] = {
    observers[0].off, observers[0].on, observers[1].off, observers[1].on, observers[2].off, observers[2].on};

constexpr auto outputs = corvel::by_facing(std::array<corvel::Rule, 1>{{{0, 0, -1, true}}});
constexpr std::array<corvel::Rule, 1> up{{{0, 1, 0, true}}}, down{{{0, -1, 0, true}}};

corvel::Links output(const Observer& observer, const Node& node) {
  if (observer.upwards) return observer.upwards < 0 ? up : down;
  return outputs[node.byte % 4];
}

constexpr const char* stored_calls = "called";

struct State {
  // They have seen something and will send, once for each time; stored, or a machine would stop at a restart.
  std::multiset<Pos> called;
  std::set<Pos> silent;  // since their land was loaded
  Metadata& storage = module_storage("kyr_observers");
};
PerGame<State> state;

void switch_on(Pos pos) {
  if (const auto call = state->called.find(pos); call != state->called.end()) state->called.erase(call);
  const Node node = load_node(pos);  // circuits go on while nobody is near
  for (const Observer& observer : observers) {
    if (node.name != observer.off) continue;
    state->silent.erase(pos);
    set_node(pos, {observer.on, node.byte});
    corvel::receptor_on(pos, output(observer, node));
  }
}

// While circuits rest, pulses do, too: all that begin would go out at once.
void switch_on_with_circuits(Pos pos) {
  if (corvel::queue::rests()) after(corvel::queue::rest_left(), [pos] { switch_on(pos); });
  else switch_on(pos);
}

// Those that look at a place.
std::vector<Pos> watchers_of(Pos pos) {
  std::vector<Pos> watchers;
  for (const Pos side : {Pos{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, -1, 0}, {0, 1, 0}}) {
    const Pos at = pos + side;
    const Name name = node_name(at);
    const Observer& observer = observers[!side.y ? 0 : side.y > 0 ? 1 : 2];
    if (name != observer.off && name != observer.on) continue;
    if (observer.upwards || node_at(facing_direction(get_node(at).byte)) == -side) watchers.push_back(at);
  }
  return watchers;
}

void notice(Pos pos) {
  for (const Pos watcher : watchers_of(pos)) observer_activate(watcher);
}

// Whether a pulse that it has sent still runs through its circuit, from observer to observer.
bool waits_for_pulse(Pos pos) {
  std::vector<Pos> senders{pos};
  for (std::size_t i = 0; i < senders.size(); ++i)
    for (const Pos place : corvel::places_fed_by(senders[i])) {
      if (corvel::queue::is_waiting(place)) return true;
      for (const Pos watcher : watchers_of(place)) {
        if (state->called.contains(watcher)) return true;
        if (!std::ranges::count(senders, watcher)) senders.push_back(watcher);
      }
    }
  return false;
}

// Clocks of observers go on after their area was away. One more pulse from all observers at once can stop a machine
// that goes on by itself, so only those pulse that have stayed silent for a second. In a slow clock they may be silent
// for longer, and another pulse would run in it for ever.
void look_again(Pos pos) {
  state->silent.insert(pos);
  after(corvel::queue::rest_left() + 1, [pos] {
    if (state->silent.erase(pos) && !waits_for_pulse(pos)) observer_activate(pos);
  });
}

bool is_on(Name node) {
  return std::ranges::any_of(observers, [&](const Observer& observer) { return observer.on == node; });
}

void keep_calls() {
  const Value calls = deserialize(state->storage.text(stored_calls));
  for (std::size_t i = 1; i <= calls.size(); ++i) {
    const auto pos = calls[i].pos();
    if (!pos) continue;
    state->called.insert(node_at(*pos));
    after(corvel::queue::rest_left(), [at = node_at(*pos)] { switch_on(at); });
  }
  on_saving.add([] {
    Value all = Value::table();
    for (const Pos pos : state->called)
      if (!is_on(node_name(pos))) all.add(pos);  // else it comes too early
    state->storage.set(stored_calls, serialize(all));
  });
}

bool switch_off(Pos pos, const Observer& observer) {
  if (corvel::queue::pulse_lasts(pos)) return true;
  const Node node = get_node(pos);
  set_node(pos, {observer.off, node.byte});
  corvel::receptor_off(pos, output(observer, node));
  return false;
}

// Masses of nodes are written where land is made, and seldom has anybody put up an observer there.
void notice_all(const std::vector<Pos>& positions) {
  constexpr std::size_t mass = 100;
  if (positions.size() > mass) {
    Pos low = positions[0], high = low;
    for (const Pos pos : positions) {
      low = low_corner(low, pos);
      high = high_corner(high, pos);
    }
    if (!count_nodes(low - Pos{1, 1, 1}, high + Pos{1, 1, 1}, all_observers)) return;
  }
  for (const Pos pos : positions) notice(pos);
}

void watch_writes() {
  const auto write = [](auto previous, Pos pos, const Node& node) {
    const bool written = previous(pos, node);
    notice(pos);
    return written;
  };
  for (auto* operation : {&add_node, &set_node, &swap_node}) operation->wrap(write);
  remove_node.wrap([](auto previous, Pos pos) {
    const bool written = previous(pos);
    notice(pos);
    return written;
  });
  set_nodes.wrap([](auto previous, const std::vector<Pos>& positions, const Node& node) {
    const bool written = previous(positions, node);
    notice_all(positions);
    return written;
  });
}

// It looks away from whoever places it.
void observer_orientate(Pos pos, Object placer) {
  const int look = corvel::steep_look(placer);
  if (look) set_node(pos, {observers[look > 0 ? 1 : 2].off});
}

List<Tile> tiles(const Observer& observer, bool on) {
  const std::string
      face = "kyr_observers_front.png",
      back = on ? "kyr_observers_back_lit.png" : "kyr_observers_back.png", top = "kyr_observers_top.png",
      side = "kyr_observers_side.png", turned = "^[transformR90", flipped = "^[transformR180";
  if (observer.upwards > 0) return {face, back, side + turned, side + turned, top + flipped, top + flipped};
  if (observer.upwards < 0) return {back, face, side + turned, side + turned, top, top};
  return {top + flipped, top, side, side, face, back};
}

void register_observer(const Observer& observer) {
  ItemDef common{
      .groups = {{"pickaxey", 1}, {"material_stone", 1}, {"not_opaque", 1}, {"not_in_creative_inventory", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .byte_kind = observer.upwards ? ByteKind::none : ByteKind::facing,
      .ground_content = false,
      .drop = "kyr_observers:observer_off",
      .fields = {_kyr_hardness(3), _kyr_blast_resistance(3), on_rotate({})},
  };
  const auto sends = [&observer](Name state) {
    const auto rules = [&observer](const Node& node) { return corvel::Rules(output(observer, node)); };
    return corvel::corvels({.receptor = corvel::Receptor{state, rules}});
  };
  corvel::register_node(
      observer.base, common,
      [&](ItemDef& off) {
        off.tiles = tiles(observer, false);
        off.fields.add(sends(corvel::off));
        if (observer.upwards) return;
        off.groups.set("not_in_creative_inventory", 0);
        off.after_place = observer_orientate;
        off.description = S("Observer");
        off.fields.add(_tt_help(S("Emits redstone pulse when block in front changes")));
        off.fields.add(_doc_items_longdesc(S(
            "An observer is a redstone component that observes the block in front of "
            "it and sends a very short redstone pulse whenever that block changes.")));
        off.fields.add(_doc_items_usagehelp(S(
            "Place the observer with its face looking at the block that you want to observe: it "
            "looks where you look. The arrow points to the output on the side opposite the "
            "face. Redstone dust or another component goes there.")));
      },
      [&](ItemDef& on) {
        on.tiles = tiles(observer, true);
        on.on_construct = [](Pos pos) { corvel::queue::start_pulse(pos, kyr_vars::redstone_tick); };
        on.on_timer = [&observer](Pos pos) { return switch_off(pos, observer); };
        on.fields.add(sends(corvel::on));
        on.fields.add(_doc_items_create_entry(false));
      });
}

void load() {
  for (const Observer& observer : observers) register_observer(observer);
  constexpr Name cobble = "kyr_core:cobble", quartz = "kyr_nether:quartz", redstone = "corvels:redstone";
  const List<Name> stones{cobble, cobble, cobble};
  register_shaped("kyr_observers:observer_off", {stones, {quartz, redstone, redstone}, stones});
  register_shaped("kyr_observers:observer_off", {stones, {redstone, redstone, quartz}, stones});
  register_load_action({
      .name = "kyr_observers:activate_lbm",
      .label = "Observers look again",
      .nodes = {observers[0].off, observers[0].on, observers[1].off, observers[1].on, observers[2].off,
          observers[2].on},
      .every_time = true,
      .action = look_again,
  });
  keep_calls();
  watch_writes();
}

const Module module{"kyr_observers", {.needs = {"corvels", "kyr_sounds", "doc"}}, load};

}  // namespace

void observer_activate(Pos pos) {
  state->called.insert(pos);
  after(kyr_vars::redstone_tick, [pos] { switch_on_with_circuits(pos); });
}

}  // namespace tarnwick::kyr_observers
