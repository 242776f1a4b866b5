// Ways to a place that somebody names by its numbers, however far.
#pragma once
#include <optional>
#include <string>
#include "engine/terminal/hand.h"

namespace engine {

// Goes there, or as near as one gets. Answers where that is, and why it goes no further.
std::string travel(Hand& hand, Vec place, bool has_height);

// Nobody sets out on a way round of half a day for a place that lies close by, nor into a pit, unless they say so once
// more. A creature may have gone on a little meanwhile.
void ask_about(Player player, Vec place);
Vec place_asked_about(Player player);  // the last one, also when they have gone elsewhere meanwhile
bool is_asked_about(Player player, Vec place);
// Who has gone elsewhere meanwhile is asked again.
void forget_question(Player player, std::optional<Vec> place);
std::string told_way_round(double length);  // "; the only way there is about 266 long: type it again to take it"
// Of a cart or boat that somebody has left there, when it has stopped them; else "".
std::string told_way_past(Player player, std::string_view told);
inline constexpr const char* told_pit = "; no way leads back from there: type it again to take it all the same";

}  // namespace engine
