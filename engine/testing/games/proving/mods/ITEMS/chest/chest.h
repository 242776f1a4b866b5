// A chest, and a bucket of milk for the grid.
#pragma once
#include "ground/ground.h"
