// What all modules share. Each part has a header of its own.
#pragma once
#include "kyr_util/containers.h"
#include "kyr_util/general.h"
#include "kyr_util/objects.h"
#include "kyr_util/placing.h"
