#include "kyr_info/kyr_info.h"

namespace tarnwick::kyr_info {
namespace {

const Module module{"kyr_info"};

}  // namespace

void register_debug_field(const std::string&, std::optional<int>, Handler<std::string(Player, Vec)>) {}

}  // namespace tarnwick::kyr_info
