/*
 * Keeps the chat lines of each player in a field of that player until take_chat hands them over
 * and leaves the list empty. Text is translated when it is told, so a later change of language
 * doesn't touch lines that wait.
 */
#include "engine/client/chat.h"
#include <algorithm>
#include "engine/base/text.h"
#include "engine/client/records.h"

namespace engine {
namespace {

constexpr std::size_t lines_kept = 1000;
constexpr Field<std::vector<std::string>> told{"client:told"};

void tell(Player player, const std::string& text) {
  auto& lines = player.get(told);
  // At 1000 waiting lines the oldest 500 go at once, so the shift isn't paid for with each new
  // line.
  if (lines.size() == lines_kept) lines.erase(lines.begin(), lines.begin() + lines_kept / 2);
  lines.push_back(translate(text, player.language()));
}

}  // namespace

void tell(const std::string& player, const std::string& text) {
  if (const Player to = find_player(player)) tell(to, text);
}
void tell_all(const std::string& text) {
  for (const Player player : players()) tell(player, text);
}
std::vector<std::string> take_chat(Player player) { return std::exchange(player.get(told), {}); }

constinit Replaceable<std::string(const std::string&, const std::string&)> format_chat{
    [](const std::string& player, const std::string& text) { return cat("<", player, "> ", text); }};
constinit Callbacks<bool(const std::string&, const std::string&)> on_chat;

}  // namespace engine
