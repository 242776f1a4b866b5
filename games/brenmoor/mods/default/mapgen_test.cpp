/*
 * Starts the game with chosen map generators and inspects what it has registered for the land. The
 * first test counts biomes, ores and decorations per generator, then follows the names in the
 * decorations to biomes, nodes and schematic files. The second groups the biomes of v7 by heat and
 * humidity and checks that the layers of a group join up.
 */
#include "testing/meadow.h"
#include "engine/mapgen/registered.h"

namespace brenmoor::default_ {
namespace {

const Test sets{
    "each kind of world gets its own biomes, ores and decorations", [] {
      struct Row {
        const char *generator, *chunksize;
        std::size_t biomes, ores, decorations;
      };
      constexpr Row rows[] = {{"v6", "5", 0, 27, 8}, {"v7", "5", 43, 33, 42}, {"flat", "4", 43, 33, 41}};
      for (const Row& row : rows) {
        Game game{
            GameOptions{.game = "brenmoor", .settings = {{"mg_name", row.generator}, {"chunksize", row.chunksize}}}};
        const Registered& land = registered_land();
        SAME(land.biomes.size(), row.biomes);
        SAME(land.ores.size(), row.ores);
        const auto own = std::ranges::count_if(land.decorations, [](const RegisteredDecoration& d) {
          const Name name = d.decoration.name;
          // Unnamed decorations and those named default: count, except the water lily, so a
          // decoration with another prefix leaves these numbers alone.
          return name.empty() || (name.starts_with("default:") && name != "default:waterlily");
        });
        SAME(own, static_cast<long>(row.decorations));
        for (const auto& [decoration, id] : land.decorations) {
          const auto missing = [&](Name what) {
            check_failed(__FILE__, __LINE__, cat(decoration.name, " needs ", what));
          };
          // With v6 no biomes are registered, so the biome names can't be looked up there and are
          // skipped.
          for (const Name biome : decoration.biomes)
            if (row.biomes && !find_biome(biome)) missing(biome);
          for (const Name node : decoration.nodes)
            if (!find_item(node)) missing(node);
          if (!decoration.file.empty() && !read_schematic(decoration.file.str())) missing(decoration.file.str());
        }
      }
    }};

const Test climates{
    "every climate reaches from the deep rock to the sky without a gap", [] {
      Game game{GameOptions{.game = "brenmoor", .settings = {{"mg_name", "v7"}}}};
      std::map<std::pair<double, double>, std::vector<const Biome*>> climates;
      for (const Biome* biome : all_biomes()) climates[{biome->heat, biome->humidity}].push_back(biome);
      SAME(climates.size(), 12u);
      for (const auto& [climate, layers] : climates) {
        SAME(*layers.front()->max_y, 31000);
        SAME(*layers.back()->min_y, -31000);
        // Relies on all_biomes() giving the layers of a climate topmost first: below a layer with
        // min_y 5 the next needs max_y 4. The name on both sides shows which biome failed.
        for (std::size_t i = 1; i < layers.size(); ++i)
          SAME(cat(layers[i]->name, " ", *layers[i]->max_y), cat(layers[i]->name, " ", *layers[i - 1]->min_y - 1));
      }
    }};

}  // namespace
}  // namespace brenmoor::default_
