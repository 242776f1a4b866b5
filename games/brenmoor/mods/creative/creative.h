// Who plays in creative mode, and the endless store of items that they have.
#pragma once
#include "brenmoor.h"

namespace brenmoor::creative {

// The same as engine::is_creative: by privilege, or because the whole world is creative ("" asks only for that).
bool is_enabled_for(const std::string& player);

struct Record {
  int size = 0;                             // of the player's list
  std::string filter{};                     // what they search for
  int start_i = 0;                          // the first item shown, from 0
  std::optional<std::string> old_filter{};  // what the list was last built from
  const std::vector<Name>* old_content = nullptr;
};
Record& init_creative_inventory(Player player);
// The items must stay where they are as long as the game runs.
void update_creative_inventory(const std::string& player, const std::vector<Name>& items);
void register_tab(const std::string& name, Text title, const std::vector<Name>& items);
std::string& formspec_add();  // stands on every page

}  // namespace brenmoor::creative
