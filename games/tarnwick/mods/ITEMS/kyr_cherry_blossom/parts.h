// The files of the module, in the order in which they load.
#pragma once
#include "kyr_cherry_blossom/kyr_cherry_blossom.h"

namespace tarnwick::kyr_cherry_blossom {
inline constexpr Name
    log = "kyr_cherry_blossom:cherrytree",
    stripped = "kyr_cherry_blossom:stripped_cherrytree", planks = "kyr_cherry_blossom:cherrywood",
    leaves = "kyr_cherry_blossom:cherryleaves", sapling = "kyr_cherry_blossom:cherrysapling";

void load_nodes();
void load_recipes();
void load_growth();  // and the petals
}  // namespace tarnwick::kyr_cherry_blossom
