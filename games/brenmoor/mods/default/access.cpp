// access.cpp: who may open what, and the log of who did.
#include "default/parts.h"

namespace brenmoor::default_ {
namespace {

struct ActionLog {
  bool logs_others = settings().flag("log_non_player_actions", false);
};
PerGame<ActionLog> action_log;

}  // namespace

// Builds one log line from the name and the pieces. Actions of machines and fake players are
// dropped unless the setting asks for them; if logged, the name is followed by a mark in brackets.
void log_player_action_pieces(Object actor, const Piece* const* pieces, std::size_t count) {
  std::string line = actor.name();
  const FieldValue* fake = actor.find_field(is_fake_player.name);
  // The field marks a fake player only if it holds an object or a number other than 0.
  if (!actor.is_player() || (fake && (fake->other || fake->number))) {
    if (!action_log->logs_others) return;
    // A field that holds something else than a string gives a null pointer here, and the mark
    // becomes "*".
    const std::string* tag = fake && fake->other ? std::any_cast<std::string>(fake->other) : nullptr;
    line += cat("(", tag ? tag->c_str() : "*", ")");
  }
  for (std::size_t i = 0; i < count; ++i) {
    const std::string_view part = pieces[i]->view();
    // No space goes before punctuation: the pieces "opens", "a chest" and ", again" give "anna
    // opens a chest, again".
    if (part.empty() || !std::strchr(";,.", part[0])) line += ' ';
    line += part;
  }
  log_action(line);
}

// Call it after the definition has its own handlers: they are copied into before and run after the
// logging. A handler assigned later would replace the logger.
void set_inventory_action_loggers(ItemDef& def, Text container) {
  def.on_move =
      [=, before = def.on_move](Pos pos, Name from, int from_slot, Name to, int to_slot, int count, Player player) {
        log_player_action(player, "moves stuff in", container, "at", pos);
        before(pos, from, from_slot, to, to_slot, count, player);
      };
  def.on_put = [=, before = def.on_put](Pos pos, Name list, int slot, const ItemStack& stack, Player player) {
    log_player_action(player, "moves", stack.name, stack.count, "to", container, "at", pos);
    before(pos, list, slot, stack, player);
  };
  def.on_take = [=, before = def.on_take](Pos pos, Name list, int slot, const ItemStack& stack, Player player) {
    log_player_action(player, "takes", stack.name, stack.count, "from", container, "at", pos);
    before(pos, list, slot, stack, player);
  };
}

// An empty answer means that the node had no say, because the player sneaks or it has no
// on_rightclick, and the caller may go on with the item's own use.
Answer click_pointed_node(ItemStack& stack, Object user, const Pointed& pointed) {
  if (pointed.kind != Pointed::node || Player(user).holds(Key::sneak)) return {};
  const Node node = get_node(pointed.under);
  const ItemDef* def = find_item(node.name);
  if (!def || !def->on_rightclick) return {};
  const Answer answer = def->on_rightclick(pointed.under, node, user, stack, pointed);
  // Falls back to the stack, so a handler that returns nothing still counts as having taken the
  // click.
  return answer ? answer : stack;
}

// A node without an owner is open to every player; one with an owner opens to them, to holders of
// protection_bypass and to whoever wields a fitting key.
bool can_interact_with_node(Object player, Pos pos) {
  if (!player.is_player()) return false;
  if (has_privilege(player.name(), "protection_bypass")) return true;
  const std::string owner = has_meta(pos) ? meta(pos).text("owner") : "";
  if (owner.empty() || owner == player.name()) return true;

  const ItemStack key = player.wielded();
  if (group(key.name, "key") != 1) return false;
  const std::string secret = secret_of(key);
  // An empty secret must not fit, or a blank key would open any owned node that has no
  // key_lock_secret.
  return !secret.empty() && secret == meta(pos).text("key_lock_secret");
}

std::string secret_of(const ItemStack& key) {
  const std::string& secret = key.meta().text("secret");
  return secret.empty() ? read_json(key.meta().text(""))["secret"].text() : secret;  // the second one of an old key
}

}  // namespace brenmoor::default_
