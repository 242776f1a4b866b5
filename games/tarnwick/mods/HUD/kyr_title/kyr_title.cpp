#include "kyr_title/kyr_title.h"

namespace tarnwick::kyr_title {
namespace {

const Module module{"kyr_title"};

}  // namespace

bool set(Player, Name, const Title&) { return true; }
void remove(Player, Name) {}
void clear(Player) {}
void params_set(Player, const Params&) {}
const Params* params_get(Player) { return nullptr; }

}  // namespace tarnwick::kyr_title
