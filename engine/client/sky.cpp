/*
 * Hands out a player's view settings, made with defaults on first use.
 */
#include "engine/client/sky.h"

namespace engine {
namespace {
constexpr Field<View> kept_view{"client:view"};
}

View& view(Player player) { return player.get(kept_view); }

}  // namespace engine
