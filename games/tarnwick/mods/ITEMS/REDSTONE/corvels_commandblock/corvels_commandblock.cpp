// corvels_commandblock.cpp: the blocks themselves.
#include "corvels/corvels.h"
#include "corvels_commandblock/corvels_commandblock.h"
#include "doc/doc.h"
#include "kyr_sounds/kyr_sounds.h"
#include "kyr_util/kyr_util.h"

namespace tarnwick::corvel {
namespace {

constexpr Name idle = "corvels_commandblock:commandblock_off", active = "corvels_commandblock:commandblock_on";

struct State { const bool enabled = settings().flag("kyr_enable_commandblocks", true); };
PerGame<State> state;

commandblock::Memory memory_of(Pos pos) {
  return {
      .read = [pos](const char* key) { return meta(pos).text(key); },
      .write = [pos](const char* key, const std::string& text) {
        if (!matches(load_node(pos).name, {idle, active})) return false;
        meta(pos).set(key, text);
        return true;
      },
  };
}

Answer place(ItemStack& stack, Object placer, const Pointed& pointed) {
  if (pointed.kind != Pointed::node) return stack;
  if (const Answer clicked = kyr_util::call_on_rightclick(stack, placer, pointed)) return clicked;
  if (has_privilege(placer.name(), "maphack")) return place_node(stack, placer, pointed, Byte()).stack;
  tell(placer.name(), S("Placement denied. You need the “maphack” privilege to place command blocks.").str());
  return stack;
}

void click(Pos pos, const Node&, Object clicker) {
  if (state->enabled) commandblock::handle_rightclick(memory_of(pos), clicker, pos);
  else tell(clicker.name(), S("Command blocks are not enabled on this server").str());
}

void run(Pos pos) {
  if (!state->enabled) return;
  swap_node(pos, {active});
  commandblock::action_on(memory_of(pos), pos);
}

void load() {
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
  block.fields.add(corvels({.effector = Effector{.action_on = run, .rules = rules::alldirs}}));
  block.fields.add(_tt_help(S("Executes server commands when powered by redstone power")));
  block.fields.add(_doc_items_longdesc(S("Command blocks are mighty redstone components which are able to alter reality itself. In other words, they cause the "
                                         "server to execute server commands when they are supplied with redstone power.")));
  block.fields.add(_doc_items_usagehelp(S(
      "Everyone can activate a command block and look at its commands, but not everyone can edit and place them.\n\n"
      "To view the commands in a command block, use it. To activate the command block, just supply it with redstone power. This will execute the commands "
      "once. To execute the commands again, turn the redstone power off and on again.\n\n"
      "To be able to place a command block and change the commands, you need to be in Creative Mode and must have the “maphack” privilege. A new command "
      "block does not have any commands and does nothing. Use the command block (in Creative Mode!) to edit its commands. Read the help entry “Advanced usage > "
      "Server Commands” to understand how commands work. Each line contains a single command. You enter them like you would in the console, but without the "
      "leading slash. The commands will be executed from top to bottom.\n\n"
      "All commands will be executed on behalf of the player who placed the command block, as if the player typed in the commands. This player is said to be "
      "the “commander” of the block.\n\n"
      "Command blocks support placeholders, insert one of these placeholders and they will be replaced by some other text:\n"
      "• “@@c”: commander of this command block\n• “@@n” or “@@p”: nearest player from the command block\n• “@@f” farthest player from the command block\n"
      "• “@@r”: random player currently in the world\n• “@@@@”: literal “@@” sign\n\n"
      "Example 1:\n    time 12000\nSets the game clock to 12:00\n\n"
      "Example 2:\n    give @@n kyr_core:apple 5\nGives the nearest player 5 apples")));
  engine::register_node(idle, block);

  ItemDef running = common;
  running.groups.set("corvel_effector_on", 1);
  running.groups.set("not_in_creative_inventory", 1);
  running.fields.add(corvels({.effector = Effector{.action_off = [](Pos pos) { swap_node(pos, {idle}); }, .rules = rules::alldirs}}));
  engine::register_node(active, running);
  doc::add_entry_alias("nodes", idle, "nodes", active);
}

const Module module{"corvels_commandblock", {.needs = {"corvels", "kyr_sounds"}, .after = {"doc", "kyr_privs"}}, load};

}  // namespace
}  // namespace tarnwick::corvel
