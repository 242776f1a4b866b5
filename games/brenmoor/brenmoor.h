// What every module of this game starts from: the engine, and the fields that definitions share.
#pragma once
#include "engine/module_api.h"

namespace brenmoor {
using namespace engine;

// The names in a row of a constexpr table, which ends with the first one that isn't given.
template <std::size_t n> List<Name> names_in(const Name (&row)[n]) {
  std::size_t size = 0;
  while (size < n && !row[size].empty()) ++size;
  return {row, size};
}

// An explosion leaves the node to its handler, which answers what drops. An empty handler makes it blast-proof.
inline constexpr Field<Handler<std::vector<ItemStack>(Pos, double intensity)>> on_blast{"on_blast"};

// In place of the flame that an igniter puts beside the node, and of the node's removal when fire consumes it.
inline constexpr Field<Handler<void(Pos, Object igniter)>> on_ignite{"on_ignite"};
inline constexpr Field<Handler<void(Pos)>> on_burn{"on_burn"};

// The screwdriver asks: true = the handler has turned the node itself, false = it may not be turned, nothing = the
// screwdriver may write the new byte. An empty handler also refuses.
using RotateHandler = Handler<std::optional<bool>(Pos, const Node&, Object user, int mode, int new_byte)>;
inline constexpr Field<RotateHandler> on_rotate{"on_rotate"};

// Nodes with a lock. The skeleton key offers a new secret and gets what the lock says; nothing = refused.
struct Lock {
  std::string secret, description, owner;
};
inline constexpr Field<Handler<void(Pos, Object user)>> on_key_use{"on_key_use"};
using SkeletonKeyHandler = Handler<std::optional<Lock>(Pos, Object user, const std::string& new_secret)>;
inline constexpr Field<SkeletonKeyHandler> on_skeleton_key_use{"on_skeleton_key_use"};

// What a hoe makes of a soil, and what water makes of that.
struct Soil {
  Name base, dry, wet;
};
inline constexpr Field<Soil> soil{"soil"};

// On entities that act for a player: true, or a text that the log shows behind the name.
inline constexpr Field<bool> is_fake_player{"is_fake_player"};

}  // namespace brenmoor
