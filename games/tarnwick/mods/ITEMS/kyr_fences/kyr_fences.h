// Fences and their gates, registered while the game loads under the name of the loading module.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_fences {

struct Fence {
  const char* id;  // "MODULE:ID", "MODULE:ID_gate" and "MODULE:ID_gate_open"
  Text fence_name, fence_gate_name;
  Text texture, texture_fence_gate;  // the gate looks like the fence unless told otherwise
  Groups groups;
  double hardness, blast_resistance;
  List<Name> connects_to;
  Sounds sounds;
  Name sound_open, sound_close;
  Default<0.3> sound_gain_open, sound_gain_close;
};
Name register_fence(const Fence& fence);
struct Gate {
  Name closed, open;
};
Gate register_fence_gate(const Fence& fence);
struct FenceAndGate {
  Name fence, gate, open_gate;
};
FenceAndGate register_fence_and_fence_gate(const Fence& fence);

// Both of a wood, with their recipes of planks and sticks. What is left out is as with oak.
FenceAndGate register_wooden_fence_and_gate(Fence fence, Name planks);

}  // namespace tarnwick::kyr_fences
