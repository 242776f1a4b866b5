// Nodes that fall, and nodes that hang on others.
#pragma once
#include "ground/ground.h"
