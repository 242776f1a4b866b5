/*
 * Holds the one device description, made with its defaults at the first call and shared by all
 * callers.
 */
#include "engine/menu/device.h"

namespace engine {

MenuDevice& menu_device() {
  static MenuDevice device;
  return device;
}

}  // namespace engine
