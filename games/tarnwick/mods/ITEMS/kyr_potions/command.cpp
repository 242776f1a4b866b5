// command.cpp: /effect, for whoever runs the server.
#include "kyr_potions/parts.h"

namespace tarnwick::kyr_potions {
namespace {

CommandAnswer refuse(const std::string& why) { return {false, why}; }
CommandAnswer refuse_effect(const std::string& name) {
  return refuse(S("@1 is not an available status effect.", name));
}

// A missing or unreadable number becomes 0 and is refused like a typed 0. Otherwise the sign of
// the amount decides between healing and harming, both done by healing_func.
CommandAnswer heal_or_harm(const std::string& caller, const std::string& word) {
  const double amount = read_number(word).value_or(0);
  if (amount == 0) return refuse(S("Missing or invalid heal amount parameter!").str());
  const Player player = find_player(caller);
  const double before = player.health();
  healing_func(player, amount);
  // Health is read before the call, so a harm that took nothing is told as a failure. A heal at
  // full health still counts as done, since only negative amounts are compared.
  if (before <= 0 || (amount < 0 && player.health() == before))
    return refuse(S("Giving effect @1 to player @2 failed.", "heal", caller));
  // The answer names at least one whole point: 0.3 is told as 1, and -0.5 in the line below as -1.
  // The amount given to healing_func stays as typed.
  if (amount > 0) return {true, S("Player @1 healed by @2 HP.", caller, std::max(1.0, amount))};
  return {true, S("Player @1 harmed by @2 HP.", caller, std::min(-1.0, amount))};
}

// EFFECT SECONDS|INF [LEVEL | F FACTOR] [NOPART]
CommandAnswer give(const std::string& caller, const std::vector<std::string>& words) {
  // Counts words from 1 and gives an empty string past the end, so the optional words below need
  // no size checks of their own.
  const auto word = [&](std::size_t n) { return n <= words.size() ? words[n - 1] : ""; };
  const std::string duration = word(2), level = word(3), factor = word(4);
  const std::optional<double> seconds = duration == "INF" ? INF : read_number(duration);
  // The third word has three readings: F announces a factor in the fourth word, nothing or NOPART
  // means the default strength of 1, and anything else must be a level.
  const bool by_factor = level == "F", plain = level.empty() || level == "NOPART";
  if (!seconds || *seconds <= 0) return refuse(S("Missing or invalid duration parameter!").str());
  // This check has to stand before the next one, which dereferences the same number. Level 0
  // passes both; only negative levels are refused.
  if (!plain && !by_factor && !read_number(level)) return refuse(S("Invalid level parameter!").str());
  if (!plain && !by_factor && *read_number(level) < 0) return refuse(S("Invalid level parameter!").str());
  if (by_factor && !read_number(factor)) return refuse(S("Missing or invalid factor parameter when level is F!").str());
  const Effect* effect = find_effect(words[0]);
  if (!effect) return refuse_effect(words[0]);

  const Player player = find_player(caller);
  // NOPART moves with the words before it: third in "poison 30 NOPART", fourth in "poison 30 2
  // NOPART", fifth in "poison 30 F 0.6 NOPART".
  const bool no_particles = level == "NOPART" || word(by_factor ? 5 : 4) == "NOPART";
  // Both dereferences rely on the refusals above, which have already turned away words that are no
  // numbers.
  const double strength = by_factor ? *read_number(factor) : plain ? 1 : *read_number(level);
  const bool given =
      (by_factor ? give_effect : give_effect_by_level)(effect->name, player, strength, *seconds, no_particles);
  const Text what = effect->description;
  if (!given) return refuse(S("Giving effect @1 to player @2 failed.", what, caller));
  // Effects that use no factor are answered without a level, even if the caller typed one.
  if (!effect->uses_factor) return {true, S("@1 effect given to player @2 for @3 seconds.", what, caller, duration)};
  if (by_factor)
    return {true, S("@1 effect given to player @2 for @3 seconds with factor of @4.", what, caller, duration, factor)};
  return {
      true, S("@1 effect on level @2 given to player @3 for @4 seconds.", what, plain ? "1" : level, caller, duration)};
}

// The special words are compared before any effect name is looked up, so an effect registered
// under one of them could not be given here. Each branch acts on the caller alone.
CommandAnswer run(const std::string& caller, const std::string& parameter) {
  const std::vector<std::string> words = split(parameter, " ");
  // Everything below, give included, reads words[0] without checking again.
  if (words.empty()) return refuse(S("Missing effect parameter!").str());
  if (words[0] == "list") {
    std::string all = "heal";
    for (const Effect* effect : registered_effects()) all += cat(", ", effect->name);
    return {true, all};
  }
  if (words[0] == "heal") return heal_or_harm(caller, words.size() > 1 ? words[1] : "");
  if (words[0] == "clear") {
    _reset_effects(find_player(caller));
    return {true, S("Effects cleared for player @1", caller)};
  }
  if (words[0] == "remove") {
    if (words.size() < 2) return refuse(S("Missing effect parameter!").str());
    // Only unknown names are refused. Removing a known effect gives the same answer whether or not
    // the player had it.
    if (!find_effect(words[1])) return refuse_effect(words[1]);
    clear_effect(find_player(caller), words[1]);
    return {true, S("Removed effect @1 from player @2", words[1], caller)};
  }
  return give(caller, words);
}

}  // namespace

void load_command() {
  register_command("effect",
      {
          .parameters =
              S("<effect>|heal|list|clear|remove <duration|heal-amount|effect>|INF [<level>] [<factor>] [NOPART]"),
          .description = S(
              "Add a status effect to yourself. Arguments: <effect>: name of status effect. Passing \"list\" as "
              "effect name lists available effects. Passing \"heal\" as effect name heals (or harms) by amount "
              "designed by the next parameter. Passing \"clear\" as effect name removes all effects. Passing "
              "\"remove\" as effect name removes the effect named by the next parameter. <duration>: duration in "
              "seconds. Passing \"INF\" as duration makes the effect infinite. (<heal-amount>: amount of healing "
              "when the effect is \"heal\", passing a negative value subtracts health. <effect>: name of a status "
              "effect to be removed when using \"remove\" as the previous parameter.) <level>: effect power "
              "determinant, bigger level results in more powerful effect for effects that depend on the level (no "
              "changes for other effects), defaults to 1, pass F to use low-level factor instead. <factor>: effect "
              "strength modifier, can mean different things depending on the effect, no changes for effects that do "
              "not depend on level/factor. NOPART at the end means no particles will be shown for this effect."),
          .privileges = {"server"},
          .run = run,
      });
}

}  // namespace tarnwick::kyr_potions
