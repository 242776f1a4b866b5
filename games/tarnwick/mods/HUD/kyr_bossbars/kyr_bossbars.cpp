#include "kyr_bossbars/kyr_bossbars.h"

namespace tarnwick::kyr_bossbars {
namespace {

struct State { std::vector<std::string> colors; };
PerGame<State> state;

const Module module{"kyr_bossbars"};

}  // namespace

int add_bar(Player, const Bar&, bool, double) { return 0; }
void remove_bar(int) {}
void update_bar(int, const Change&, std::optional<double>) {}
void update_boss(Object, const std::string&, const std::string&) {}
std::vector<std::string>& colors() { return state->colors; }
void recalculate_colors() {}

}  // namespace tarnwick::kyr_bossbars
