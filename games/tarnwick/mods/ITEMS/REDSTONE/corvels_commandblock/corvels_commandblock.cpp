// corvels_commandblock.cpp: the blocks themselves.
#include "corvels/corvels.h"
#include "corvels_commandblock/parts.h"
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::corvel {
namespace {

constexpr Name idle = "corvels_commandblock:commandblock_off", active = "corvels_commandblock:commandblock_on";

struct State {
  // Set in load() from the setting that also governs the editor, and read by run().
  bool enabled;
};
PerGame<State> state;

// The functions keep only the position, so each call works on whatever stands there at that
// moment, not on the block that was there when the memory was made.
commandblock::Memory memory_of(Pos pos) {
  return {
      .read = [pos](const char* key) { return meta(pos).text(key); },
      .write =
          [pos](const char* key, const std::string& text) {
            // An open editor can outlast its block. Without this check its answer would leave
            // metadata on the node that took the place. Both forms count, since a block may be
            // running while somebody edits it.
            if (!matches(load_node(pos).name, {idle, active})) return false;
            meta(pos).set(key, text);
            return true;
          },
  };
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  // What is pointed at gets the click first, before the privilege matters, so somebody without
  // “maphack” can still use that node while holding a command block.
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  if (has_privilege(placer.name(), "maphack")) return place_node(stack, placer, pointed, Byte()).stack;
  tell(placer.name(), S("Placement denied. You need the “maphack” privilege to place command blocks.").str());
  return stack;
}

void click(Pos pos, const Node&, Object clicker) {
  // Passing the node along is what makes show_editor() ask whether the place is protected.
  commandblock::handle_rightclick(memory_of(pos), clicker, {.node = pos});
}

void run(Pos pos) {
  if (!state->enabled) return;
  // Swapping keeps the metadata, and with it commands and commander. It comes before the commands
  // run: one of them may replace this very block, and a later swap would bring it back.
  swap_node(pos, {active});
  commandblock::action_on(memory_of(pos), pos);
}

void load() {
  commandblock::load_commands();
  state->enabled = settings().flag("kyr_enable_commandblocks", true);
  // Both forms share this, so texts are set up, shown and edited in the same way whether the block
  // is idle or running.
  const ItemDef common{
      .groups = {{"creative_breakable", 1}},
      .sounds = kyr_sounds::node_sound_stone_defaults(),
      .on_place = place,
      .tiles = {Tile("vossel_commandblock_off.png", 32, 32, 2)},
      .ground_content = false,
      .drop = nothing,
      .on_construct = [](Pos pos) { commandblock::initialize(memory_of(pos)); },
      .after_place = [](Pos pos, Object placer) { commandblock::place(memory_of(pos), placer); },
      .on_rightclick = click,
      .fields = {_kyr_hardness(-1), _kyr_blast_resistance(3'600'000), on_blast({})},
  };
  ItemDef block = common;
  block.description = S("Command Block");
  block.groups.set("corvel_effector_off", 1);
  // Only the idle form has an action for power coming on, and run() leaves that form at once. A
  // signal that stays, or a second source beside the first, therefore doesn't run the commands
  // again.
  block.fields.add(corvels({.effector = Effector{.action_on = run, .rules = rules::alldirs}}));
  block.fields.add(_tt_help(S("Executes server commands when powered by redstone power")));
  block.fields.add(_doc_items_longdesc(S(
      "Command blocks are mighty redstone components that can alter reality. They "
      "make the server execute server commands when they get redstone power.")));
  // In S() an “@” with a number marks a place for a value, so a plain “@” is written twice: “@@c”
  // is shown as “@c”, and “@@@@” as “@@”.
  block.fields.add(_doc_items_usagehelp(S(
      "Everyone can run a command block and read its commands, but only players in Creative Mode with the privilege "
      "“maphack” can place and edit one. Use the block to see its commands.\n"
      "A signal runs them once. To run them again, it has to go off and on again. Each line holds one command, typed "
      "without the leading slash, and the lines run from top to bottom. They run on behalf of the player who has "
      "placed the block or changed its commands last: its commander.\n"
      "In commands these signs stand for other texts:\n"
      "• “@@c”: the commander\n• “@@n” or “@@p”: the nearest player\n• “@@f”: the farthest player\n"
      "• “@@r”: a random player\n• “@@@@”: the sign “@@”\n"
      "Examples:\n“time 12000” sets the clock to noon\n“give @@n kyr_core:apple 5” gives the nearest player five "
      "apples")));
  engine::register_node(idle, block);

  ItemDef running = common;
  running.short_description = S("Command Block (on)");
  running.groups.set("corvel_effector_on", 1);
  running.groups.set("not_in_creative_inventory", 1);
  const auto rest = [](Pos pos) { swap_node(pos, {idle}); };
  // The running form waits only for the power to go. It then becomes idle and is ready for the
  // next signal.
  running.fields.add(corvels({.effector = Effector{.action_off = rest, .rules = rules::alldirs}}));
  engine::register_node(active, running);
  doc::add_entry_alias("nodes", idle, "nodes", active);
}

const Module module{"corvels_commandblock", {.needs = {"corvels", "kyr_sounds", "doc", "kyr_privs"}}, load};

}  // namespace
}  // namespace tarnwick::corvel
