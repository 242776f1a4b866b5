#include "kyr_structures/kyr_structures.h"

namespace tarnwick::kyr_structures {
namespace {

struct State { std::map<std::string, StructureDefinition> registered; };
PerGame<State> state;

const Module module{"kyr_structures"};

}  // namespace

std::map<std::string, StructureDefinition>& registered_structures() { return state->registered; }
constinit Replaceable<bool(Pos, const StructureDefinition&, Random&, std::int64_t)> place_structure;

}  // namespace tarnwick::kyr_structures
