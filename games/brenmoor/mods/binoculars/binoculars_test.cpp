#include "testing/meadow.h"

namespace brenmoor::binoculars {
namespace {

const Test zoom{
    "binoculars and creative mode let players look far away", [] {
      Meadow meadow;
      Hand& anna = meadow.anna;
      const auto fov = [&] { return anna.player().properties().zoom_fov; };
      SAME(fov(), 0);
      anna.holds("binoculars:binoculars").aim_at_nothing().use();
      SAME(fov(), 10);
      is_creative.replace([](const std::string&) { return true; });
      anna.holds({}).wait(5);
      SAME(fov(), 15);
    }};

}  // namespace
}  // namespace brenmoor::binoculars
