#include "doc/doc.h"

namespace tarnwick::doc {
namespace {

const Module module{"doc"};

}  // namespace
}  // namespace tarnwick::doc
