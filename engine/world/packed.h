// How the store packs what it keeps. A block is made flat at once, which is quick, and squeezed in the background.
#pragma once
#include "engine/base/packing.h"
#include "engine/world/store.h"

namespace engine {

void write_fields(Packer& to, const Metadata::Fields& fields);
Metadata::Fields read_fields(Unpacker& from);
void write_inventory(Packer& to, const Inventory& inventory);  // all lists
void read_inventory(Unpacker& from, Inventory& inventory);     // adds them; throws std::runtime_error at a damaged name

void flatten_block(Packer& to, const Block& block);
std::string squeeze_block(std::string_view flat);                    // from any thread; pack_block does both
std::optional<std::string> unsqueeze_block(std::string_view bytes);  // nothing when they are damaged
std::unique_ptr<Block> unflatten_block(Pos at, std::string_view flat);

}  // namespace engine
