/*
 * Defines the module and its replaceable get, which is constant-initialised and so exists before
 * any dynamic initialiser runs.
 */
#include "player_info/player_info.h"

namespace lumquist::player_info {
namespace {

const Module module{"player_info"};

}  // namespace

constinit Replaceable<PlayerInfoRecord*(Object)> get;

}  // namespace lumquist::player_info
