// What a world keeps: bytes by kind and key, in one file. Everything put since the last commit becomes lasting together
// or not at all.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>
#include "engine/world/map.h"

namespace engine {

class Store {
 public:
  enum Kind : std::uint8_t { block, player, account, module, world };
  // "" = in memory. Throws std::runtime_error when the folder can't be used; says so when another program has it open.
  explicit Store(const std::string& folder);
  ~Store();  // commits

  std::optional<std::string> get(Kind kind, const std::string& key);  // also what isn't committed yet
  std::vector<std::string> keys(Kind kind);
  void put(Kind kind, const std::string& key, std::string bytes);
  void remove(Kind kind, const std::string& key);

  // Blocks are copied at once, packed and written in the background.
  std::unique_ptr<Block> get_block(Pos at);  // nothing when there is none, or when it is damaged: then it is set aside
  void put_block(const Block& block);
  void remove_block(Pos at);
  bool has_block(Pos at);

  void commit();  // in the background; returns at once
  void finish();  // waits until everything is written; throws when that failed

 private:
  struct Inside;
  std::unique_ptr<Inside> inside_;
};

Store& store();                                // of the running game
void open_store(const std::string& folder);    // at its start

std::string pack_block(const Block& block);    // names, not ids, so that nodes without a definition survive
std::unique_ptr<Block> unpack_block(Pos at, std::string_view bytes);  // nothing when damaged

}  // namespace engine
