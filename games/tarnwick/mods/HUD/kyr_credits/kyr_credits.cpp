#include "kyr_credits/kyr_credits.h"

namespace tarnwick::kyr_credits {
namespace {

const Module module{"kyr_credits"};

}  // namespace

void show(Player) {}
void hide(Player) {}

}  // namespace tarnwick::kyr_credits
