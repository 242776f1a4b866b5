// What a newcomer reads and types first.
#include "engine/base/files.h"
#include "engine/terminal/person.h"

namespace tarnwick {
namespace {

// The lines in the first column of the table under a heading: "| `walk 3` | goes ahead |".
std::vector<std::string> lines_under(const std::string& heading) {
  const std::string readme = read_file(project_folder() + "/README.md").value_or("");
  std::vector<std::string> lines;
  bool is_here = false;
  for (const std::string& line : split(readme, "\n")) {
    // Each line that starts with # decides anew, so the part ends at the next heading, a smaller
    // one included.
    if (line.starts_with("#")) is_here = line.ends_with(heading);
    const std::size_t end = line.find("` |");
    // In "| `walk 3` | goes ahead |" the typed line starts at 3 and its closing mark is at 9, so 6
    // characters are taken: "walk 3".
    if (is_here && line.starts_with("| `") && end != line.npos) lines.push_back(line.substr(3, end - 3));
  }
  return lines;
}

const Test first_minutes{
    "the first minutes go as the readme says", [] {
      // A fixed seed gives the same world in each run, so the table and the berries lie where the
      // readme's lines lead.
      Game game(GameOptions{.game = "tarnwick", .seed = 5, .pass_errors_on = true});
      Person person(game);
      person.hand().join("singleplayer");
      std::string all;
      for (const std::string& line : lines_under("The first minutes")) {
        const std::string answer = person.line(line);
        // Keeps what was typed and answered for the message of a failure; the answers to "look"
        // are left out.
        all += cat("\n> ", line, "\n", line == "look" ? "" : answer);
      }
      const bool has_table =
          find_node_near(person.hand().player().pos(), 32, {"kyr_crafting_table:crafting_table"}).has_value();
      const bool has_berries = person.hand().player().inventory().contains("main", "kyr_farming:sweet_berry");
      // The lines have to work together: none is refused, they lead to a crafting table within 32
      // nodes and to berries in the inventory, and they end with the wish to stop.
      const bool goes_well = !contains(all, "can't:") && has_table && has_berries && game.wants_to_stop();
      SAME(goes_well ? "" : all, "");
    }};

}  // namespace
}  // namespace tarnwick
