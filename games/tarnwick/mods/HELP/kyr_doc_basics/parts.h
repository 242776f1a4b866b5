// What the files of the module share: entries as rows of a table.
#pragma once
#include "doc/doc.h"

namespace tarnwick::kyr_doc_basics {

// Each line of a text is translated by itself.
struct Row {
  Name id;
  const char *title, *text, *images = "";  // images: names with a blank between them
};
void add_entries(Name category, const Row* rows, std::size_t count);
template <std::size_t n> void add_entries(Name category, const Row (&rows)[n]) { add_entries(category, rows, n); }

void load_basics();
void load_advanced();
void load_kyr_extension();

inline constexpr Name engine_entry = "voxel games";  // what all games run on

}  // namespace tarnwick::kyr_doc_basics
