// What a world keeps: blocks by place, all else as bytes by kind and key, in one file. Everything put since the last
// commit becomes lasting together or not at all. Only the game's own thread calls this.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>
#include "engine/world/map.h"

namespace engine {

class Store {
 public:
  enum Kind : std::uint8_t { player, account, module, world };
  // "" = in memory. Throws std::runtime_error when the folder can't be used; says so when another program has it open.
  explicit Store(const std::string& folder);
  ~Store();            // commits and waits
  bool lasts() const;  // not only in memory

  std::optional<std::string> get(Kind kind, const std::string& key);  // also what isn't committed yet
  std::vector<std::string> keys(Kind kind);                           // sorted
  void put(Kind kind, const std::string& key, std::string bytes);
  void remove(Kind kind, const std::string& key);
  // For those who can't make sense of what they got: it is kept under another name, and the key is free.
  void set_aside(Kind kind, const std::string& key);

  // Blocks are copied at once, packed and written in the background.
  std::unique_ptr<Block> get_block(Pos at);  // nothing when there is none, or when it is damaged: then it is set aside
  void put_block(Block& block);              // from then on it counts as unchanged
  void put_flat_block(Pos at, std::string_view flat);  // as flatten_block has made it of an unchanged block
  void remove_block(Pos at);
  bool has_block(Pos at);
  bool has_land();  // in its file, any block at all

  void commit();  // in the background; returns at once. What can't be written is tried again with the next commit
  void finish();  // waits until everything committed is written; throws when that fails

  long long next_number(const std::string& counter);                // 1, 2, 3, ...: in this world never the same again
  int number_of(const std::string& list, const std::string& name);  // 1, 2, 3, ...: in this world always the same

 private:
  struct Inside;
  std::unique_ptr<Inside> inside_;
};

Store& store();                              // of the running game
void open_store(const std::string& folder);  // at its start
void close_store();                          // at its end; throws when something couldn't be written

// A lost or damaged file of the world's folder, as the store remembers it. What is left of it is kept beside it.
void put_back_file(const std::string& path, const std::string& text);

std::string pack_block(const Block& block);  // names, not ids, so that nodes without a definition survive
std::unique_ptr<Block> unpack_block(Pos at, std::string_view bytes);  // nothing when damaged

}  // namespace engine
