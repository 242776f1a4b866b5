// Music discs, and the box that plays them to whoever puts one in.
#pragma once
#include "tarnwick.h"

namespace tarnwick::kyr_jukebox {
struct Record {
  Text title, author;
  Name identifier;
  Text image;
  Name sound;
};
const std::map<Name, Record>& registered_records();  // by item, "kyr_jukebox:record_" and the identifier
void register_record(Text title, Text author, Name identifier, Text image, Name sound);
}  // namespace tarnwick::kyr_jukebox
