// What every module of this game starts from: the engine, and the helpers that definitions share.
#pragma once
#include "engine/mapgen/biomes.h"
#include "engine/module_api.h"

namespace lumquist {
using namespace engine;

// Boxes are given in sixteenths of a node.
constexpr Box sixteenths(double x0, double y0, double z0, double x1, double y1, double z1) {
  return {x0 / 16, y0 / 16, z0 / 16, x1 / 16, y1 / 16, z1 / 16};
}

// Remainders of a floored division: from 0 to below n, also for negative numbers.
constexpr int floored_mod(int a, int n) { return (a % n + n) % n; }
inline double floored_mod(double a, double n) { return a - n * std::floor(a / n); }

}  // namespace lumquist
