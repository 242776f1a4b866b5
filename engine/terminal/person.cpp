#include "engine/terminal/person.h"
#include <algorithm>
#include <stdexcept>
#include "engine/client/captions.h"
#include "engine/client/records.h"
#include "engine/server/server.h"
#include "engine/terminal/called.h"
#include "engine/terminal/look.h"

namespace engine {
namespace {

// Who does one of these has finished reading.
constexpr std::string_view doings[] = {"walk", "go", "keys", "dig", "hit", "place", "use", "drop", "close"};

// What is carried after these is known to who did them.
constexpr std::string_view handling[] = {"move", "press", "close", "give"};

std::map<std::string, int> count_carried(Player player) {
  std::map<std::string, int> carried;
  const Inventory& inventory = player.inventory();
  for (int slot = 1; slot <= inventory.size("main"); ++slot)
    if (const ItemStack& stack = inventory.at("main", slot); !stack.empty()) carried[called(stack.name)] += stack.count;
  return carried;
}

int sum(const std::map<std::string, int>& carried) {
  int all = 0;
  for (const auto& [item, count] : carried) all += count;
  return all;
}

std::string first_word(std::string_view line) {
  line = trim(line);
  return std::string(line.substr(0, line.find_first_of(" \t#")));
}

// The form itself is shown to a person, so its name says nothing more.
std::string without_form_name(const std::string& answer, const std::string& form, bool is_shown) {
  std::vector<std::string> lines = split(answer, "\n", true);
  std::erase(lines, cat("form ", quoted(form)));
  if (is_shown) std::erase(lines, "pressed");
  return join(lines, "\n");
}

// A clock or a counter that runs isn't new each time.
std::string without_numbers(std::string text) {
  std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
  return text;
}
bool has_letters(std::string_view text) {
  return std::ranges::any_of(text, [](unsigned char c) { return std::isalpha(c) || c >= 128; });
}

}  // namespace

std::string Person::line(const std::string& line) {
  const std::string word = first_word(line), form_before = open_form_name();
  if (word.empty()) return "";
  if (word == "pause" && single_player()) {
    pauses_ = !pauses_;
    return pauses_ ? "time stands until you do something, or type pause again" : "time goes on";
  }
  if (std::ranges::count(doings, word)) reads_ = pauses_ = false;

  std::string answer;
  try {
    answer = hand_.line(line);
  } catch (const std::exception& error) {
    answer = cat("can't: ", error.what());
  }
  if (game_->wants_to_stop()) return answer;
  game_->step();  // forms follow what was done at once

  const std::string form_now = open_form_name();
  if (word == "form" || (form_now != form_before && !form_now.empty())) reads_ = true;
  else if (form_now.empty() && !form_before.empty()) reads_ = false;
  if (word == "form" && player_) {  // it has just been shown
    form_name_ = form_now;
    form_ = hand_.form();
  }
  if (player_ && std::ranges::count(handling, word)) carried_ = count_carried(player_);
  std::vector<std::string> all = news(true);
  answer = without_form_name(answer, form_now, !all.empty());
  // A command answers in the chat as well, and who speaks reads it there.
  const bool is_told = word == "say" && (answer == "said" || std::ranges::count(all, answer));
  if (!is_told && !answer.empty()) all.insert(all.begin(), answer);
  return join(all, "\n");
}

std::string Person::pass_time(double seconds) {
  if (!time_stands()) game_->step(seconds);
  return join(news(false), "\n");
}

std::string Person::open_form_name() const {
  const OpenForm* form = player_ ? open_form(player_) : nullptr;
  return form ? form->name : "";
}

bool Person::time_stands() const {
  if (!single_player() || !(reads_ || pauses_)) return false;
  const OpenForm* form = player_ ? open_form(player_) : nullptr;
  const bool is_at_work = form && form->node && timer_at(*form->node);
  return pauses_ || !is_at_work;
}

std::vector<std::string> Person::news(bool after_line) {
  std::vector<std::string> news;
  try {
    for (const std::string& line : hand_.told()) news.push_back(plain_text(line));
    const Player player = hand_.player();
    if (player != player_) meet(player);
    for (const std::string& caption : take_captions(player)) news.push_back(plain_text(caption));
    tell_finds(player, news);
    tell_wounds(player, news);
    tell_texts(player, news);
    tell_form(player, after_line, news);
  } catch (const std::runtime_error&) {  // nobody is told anything after "leave"
  }
  return news;
}

// Who comes has seen nothing yet, but isn't told what is always there.
void Person::meet(Player player) {
  player_ = player;
  health_ = player.health();
  breath_ = player.breath();
  carried_ = count_carried(player);
  form_name_.clear();
  texts_.clear();
  std::vector<std::string> usual;
  tell_texts(player, usual);
}

// Such as what they walk over. Where one thing turns into another, as a bucket that is filled, the line has told it.
void Person::tell_finds(Player player, std::vector<std::string>& news) {
  const std::map<std::string, int> before = std::exchange(carried_, count_carried(player));
  if (sum(carried_) <= sum(before)) return;
  for (const auto& [item, count] : carried_) {
    const auto old = before.find(item);
    const int more = old == before.end() ? count : count - old->second;
    if (more > 0) news.push_back(cat("you get ", more > 1 ? cat(more, " ") : "", item));
  }
}

void Person::tell_wounds(Player player, std::vector<std::string>& news) {
  const double health = std::exchange(health_, player.health()), breath = std::exchange(breath_, player.breath());
  if (health_ < health) news.push_back(cat("health ", rounded(health_), " of ", player.hp_max()));
  if (breath_ < breath) news.push_back(cat("breath ", rounded(breath_), " of ", player.properties().breath_max));
}

// Each once when it appears. What one holds isn't new to anybody.
void Person::tell_texts(Player player, std::vector<std::string>& news) {
  std::set<std::string> now;
  const std::string held = called(player.wielded());
  for (const OverView& seen : over_view(player)) {
    const std::string text = without_numbers(seen.words);
    if (seen.is_bar || !has_letters(text)) continue;
    if (!texts_.contains(text) && now.insert(text).second && !contains(held, seen.words)) news.push_back(seen.words);
    now.insert(text);
  }
  texts_ = now;
}

// One that opens by itself, and one that looks different after a line.
void Person::tell_form(Player player, bool after_line, std::vector<std::string>& news) {
  const std::string name = hand_.form_name(), form = hand_.form();
  const bool opens = !name.empty() && name != form_name_,
             changes = after_line && (reads_ || !name.empty()) && form != form_;
  if (opens || changes) news.push_back(draw_form(player));
  form_name_ = name;
  if (opens || after_line) form_ = form;
}

}  // namespace engine
