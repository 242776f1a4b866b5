/*
 * Writes a world with old chests and torches in one game, then opens the same folder in brenmoor
 * and checks what has become of them. The first game defines the old nodes plainly, so they are
 * saved as they were; between the two runs the world file is changed to name the other game.
 * Nodes, their bytes, metadata and inventories are then compared, since contents must survive the
 * change.
 */
#include "testing/meadow.h"
#include "engine/testing/test_folder.h"

namespace brenmoor::default_ {
namespace {

// The land of a world in which nobody knew yet what this game does to old nodes.
void define_old_nodes() {
  // These names belong to other modules, hence the leading colon.
  for (const Name node :
      {Name("default:chest"), Name("default:chest_open"), Name("default:torch"), Name("torches:wall")})
    register_node(cat(":", node), ItemDef{.byte_kind = ByteKind::wall_mounted});
}

const Test upgrades{
    "chests and torches of older worlds are brought up to date; lids that were left open close", [] {
      constexpr Pos chest = Meadow::at, open = chest + Pos{1, 0, 0}, torch = chest + Pos{3, 0, 0},
                    wall = chest + Pos{5, 0, 0};
      const TestFolder folder;
      const auto options = [&](const char* game, void (*define)() = nullptr) {
        return GameOptions{
            .game = game,
            .world = folder,
            .settings = {{"mg_name", "singlenode"}, {"active_block_range", "1"}},
            .pass_errors_on = true,
            .define = define,
        };
      };
      {
        // The enclosing block ends this game before the world file is edited and the second game
        // opens the folder.
        Game game(options("proving", define_old_nodes));
        force_node(chest);
        set_node(chest, {"default:chest"});
        set_node(open, {"default:chest_open", 2});
        set_node(torch, {"default:torch", 0});
        set_node(torch.above(), {"default:torch", 1});
        set_node(wall, {"torches:wall", 4});
        meta(chest).set("formspec", "size[1,1]");
        inventory(chest).set_size("default:chest", 32);
        // The old chest keeps its items in a list named after the node; they must turn up in the
        // same slot of "main".
        inventory(chest).set("default:chest", 5, "default:chest 9");
        inventory(open).set_size("main", 32);
        inventory(open).set("main", 1, "default:chest 5");
        game.step();
      }
      Settings world(folder / "world.vq");
      world.set("gameid", "brenmoor");
      world.write();
      Game game(options("brenmoor"));
      Hand anna(game, "anna");
      // Brings a player close to the old nodes and gives the world a moment to convert them.
      anna.go(chest + Pos{0, 0, 2}).wait(0.3);
      const auto node = [](Pos pos) { return cat(node_name(pos), " ", int(get_node(pos).byte)); };
      SAME(inventory(chest).at("main", 5).to_text(), "default:chest 9");
      CHECK(!inventory(chest).has_list("default:chest") && !meta(chest).has("formspec"));
      SAME(node(open), "default:chest 2");
      SAME(inventory(open).at("main", 1).to_text(), "default:chest 5");
      // The byte decides what an old torch becomes: 0 a ceiling torch, 1 a standing one.
      SAME(node(torch), "default:torch_ceiling 0");
      SAME(node(torch.above()), "default:torch 1");
      SAME(node(wall), "default:torch_wall 4");
    }};

}  // namespace
}  // namespace brenmoor::default_
