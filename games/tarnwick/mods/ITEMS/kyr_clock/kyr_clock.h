// Clocks: an item for each position of the dial. Whoever shows a clock elsewhere takes the one of now.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_clock {

inline constexpr Name stereotype = "kyr_clock:clock";  // of the recipe and the help
std::vector<Text> images();                            // of the 64 dials; the first one shows noon
int get_clock_frame();                                 // 0 to 63, noon = 32
int old_time();                                        // the frame that the players' clocks show; -1 at first
int random_frame();                                    // where clocks don't work
void register_item(Name name, Text image, bool creative, int frame);

}  // namespace tarnwick::kyr_clock
