// commands.cpp: /enchant keeps to the rules of the game, /forceenchant only to what is possible at all.
#include "kyr_enchanting/parts.h"

namespace tarnwick::kyr_enchanting {
namespace {

// A level of 255 still passes `force`, 256 is refused.
constexpr int highest_forced = 255;  // names write levels out in Roman numerals

struct Request {
  Player target;
  Name id;
  std::string word;          // the level as it was typed
  std::optional<int> level;  // nothing when that is no whole number
};

// A level that was left out counts as 1. A fraction such as 2.5 gives nothing, which becomes
// "level invalid" later. The clamp must come before the cast, because a double outside the range
// of int has no defined result there: 5000000000 becomes 1000000000 and then fails as too high.
std::optional<int> read_level(const std::string& word) {
  if (word.empty()) return 1;
  const auto number = read_number(word);
  if (!number || *number != std::floor(*number)) return {};
  return static_cast<int>(std::clamp(*number, -1e9, 1e9));
}

constexpr const char *too_big = "The number you have entered (@1) is too big, it must be at most @2.",
                     *too_small = "The number you have entered (@1) is too small, it must be at least @2.";

// Turns the error of a check into an answer for the player. What is left at the end is
// "incompatible", and there `request.level` is read without a test. That holds because
// `can_enchant` looks at the level before it looks for conflicts, and `force` hands in none but
// errors that are answered above.
CommandAnswer refuse(const Request& request, const Check& check) {
  if (check.error == "enchantment invalid") return {false, S("There is no such enchantment '@1'.", request.id)};
  if (check.error == "item missing") return {false, S("The target doesn't hold an item.")};
  if (check.error == "item not supported")
    return {false, S("The selected enchantment can't be added to the target item.")};
  if (check.error == "level invalid") return {false, S("'@1' is not a valid number", request.word)};
  if (check.error == "level too high") return {false, S(too_big, request.word, check.extra)};
  if (check.error == "level too small") return {false, S(too_small, request.word, check.extra)};
  return {
      false, S("@1 can't be combined with @2.", get_enchantment_description(request.id, *request.level), check.extra)};
}

CommandAnswer keep_to_rules(const Request& request, const ItemStack& item) {
  const Check check = can_enchant(item, request.id, request.level);
  return check ? CommandAnswer() : refuse(request, check);
}

// Leaves out what `can_enchant` asks about supported items, highest levels and conflicts, so
// sharpness 200 can go onto an item that has no use for it. Level 0 passes here, while
// `can_enchant` wants at least 1.
CommandAnswer force(const Request& request, const ItemStack& item) {
  if (!find_enchantment(request.id)) return refuse(request, {"enchantment invalid"});
  if (item.empty()) return refuse(request, {"item missing"});
  if (!is_enchantable(item.name)) return {false, S("The target item is not enchantable.")};
  if (!request.level || *request.level < 0) return {false, S("'@1' is not a valid number.", request.word)};
  if (*request.level > highest_forced) return refuse(request, {"level too high", cat(highest_forced)});
  return {};
}

using Rules = CommandAnswer(const Request&, const ItemStack&);

void register_enchanting(Name command, Text description, Text usage, Rules& check) {
  register_command(command,
      {
          .parameters = S("<player> <enchantment> [<level>]"),
          .description = description,
          .privileges = {"give"},
          .run = [usage, check = &check](const std::string&, const std::string& parameter) -> CommandAnswer {
            const std::vector<std::string> words = split(parameter, " ");
            if (words.size() < 2) return {false, usage};
            const std::string level = words.size() > 2 ? words[2] : "";
            // A missing level is kept as "1" in `word`, so that a refusal can still quote a
            // number; `read_level` gets the empty word and makes the same 1 of it.
            const Request request{find_player(words[0]), words[1], level.empty() ? "1" : level, read_level(level)};
            if (!request.target) return {false, S("Player '@1' cannot be found.", words[0])};
            ItemStack item = request.target.wielded();
            // The check has to pass before `*request.level` is read below, as both rules refuse a
            // request without a level.
            if (const CommandAnswer refused = check(request, item); !refused.success) return refused;
            // One item is taken off the stack and enchanted, the rest is handed back. The hand is
            // filled first: were the rest given before, it could land in the wielded slot and be
            // overwritten.
            Object(request.target).set_wielded(enchant(item.take(), request.id, *request.level));
            give_or_drop(request.target, request.target.pos(), item);
            return {true, S("Enchanting succeded.")};
          },
      });
}

}  // namespace

void load_commands() {
  register_enchanting(
      "enchant", S("Enchant an item"), S("Usage: /enchant <player> <enchantment> [<level>]"), keep_to_rules);
  register_enchanting("forceenchant", S("Forcefully enchant an item"),
      S("Usage: /forceenchant <player> <enchantment> [<level>]"), force);
}

}  // namespace tarnwick::kyr_enchanting
