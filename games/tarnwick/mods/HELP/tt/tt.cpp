#include "tt/tt.h"

namespace tarnwick::tt {
namespace {

const Module module{"tt"};

}  // namespace
}  // namespace tarnwick::tt
