/*
 * Reads lines from the terminal with libedit, with history, completion on Tab, and news printed
 * while nobody types. The constructor hangs a Parts on the edit line as client data, and libedit's
 * plain callbacks find their way back to the Editor through it. line() runs el_gets, which takes
 * its characters from read_character. That one wakes regularly to look at the shared interrupted
 * flag and to call idle, and its 0 ends el_gets, so that line() decides whether to ask again or
 * give up.
 */
#include "engine/terminal/editor.h"
#include <histedit.h>
#include <poll.h>
#include <unistd.h>
#include <algorithm>
#include <clocale>
#include <cstdio>
#include <cwchar>
#include "engine/base/interrupt.h"
#include "engine/base/text.h"

namespace engine {
namespace {

constexpr int history_size = 1000, look_up_every = 200;  // ms

// What a person would rather not find in a file.
bool is_secret(std::string_view line) { return contains(lower(std::string(line)), "password"); }

// The words must not be empty, as front() is read; complete() checks that first. "recipe book" and
// "red" give "re".
std::string common_start(const std::vector<std::string>& words) {
  std::string start = words.front();
  for (const std::string& word : words) {
    const auto [end, _] = std::ranges::mismatch(start, word);
    start.erase(end, start.end());
  }
  while (!start.empty() && (static_cast<unsigned char>(start.back()) & 0xc0) == 0x80) start.pop_back();
  return start;
}

}  // namespace

struct Editor::Parts {
  Editor* editor;
  std::string history_file;
  EditLine* line = nullptr;
  History* history = nullptr;
  HistEvent event{};

  static Parts& of(EditLine* line) {
    void* data = nullptr;
    el_get(line, EL_CLIENTDATA, &data);
    return *static_cast<Parts*>(data);
  }

  void show_above(const std::string& text) const {
    std::printf("\r\x1b[K%s\n", text.c_str());
    std::fflush(stdout);
    el_set(line, EL_REFRESH);
  }

  // One character of UTF-8 from the terminal.
  static int read_character(EditLine* line, wchar_t* answer) {
    // Polls before reading, since a blocking read would keep news waiting until the next key. News
    // comes after 200 ms without input.
    const Parts& parts = of(line);
    std::mbstate_t state{};
    for (;;) {
      pollfd input{STDIN_FILENO, POLLIN, 0};
      const int ready = poll(&input, 1, look_up_every);
      if (interrupted) return 0;
      if (ready == 0 && parts.editor->idle)
        if (const std::string news = parts.editor->idle(); !news.empty()) parts.show_above(news);
      if (ready <= 0) continue;
      char byte = 0;
      const ssize_t size = read(STDIN_FILENO, &byte, 1);
      if (size < 0 && errno == EINTR) continue;
      if (size <= 0) return 0;
      // Bytes come singly and state keeps the unfinished character: of the two bytes of "é" the
      // first gives -2, the second fills answer. After -1 the state must be cleared, or later
      // bytes would be judged by a broken one.
      const std::size_t used = std::mbrtowc(answer, &byte, 1, &state);
      if (used == static_cast<std::size_t>(-2)) continue;  // more of it follows
      if (used == static_cast<std::size_t>(-1)) {
        state = {};
        continue;
      }
      return 1;
    }
  }

  static unsigned char complete(EditLine* line, int) {
    constexpr std::size_t most_shown = 60;
    const Parts& parts = of(line);
    const LineInfo* now = el_line(line);
    const std::string before(now->buffer, now->cursor);
    if (!parts.editor->complete) return CC_ERROR;
    const Completion found = parts.editor->complete(before);
    if (found.words.empty()) return CC_ERROR;
    const std::string start = common_start(found.words);
    const bool is_only = found.words.size() == 1;
    // typed counts the bytes already there. With "re" typed, "recipe" and "recipes" insert "cipe";
    // "recipe" alone inserts "cipe" and a space; "recipe" and "red" add nothing, so they are
    // listed.
    if (start.size() > found.typed || is_only) {
      el_insertstr(line, (start.substr(std::min(found.typed, start.size())) + (is_only ? " " : "")).c_str());
      return CC_REFRESH;
    }
    std::vector<std::string> shown = found.words;
    shown.resize(std::min(shown.size(), most_shown));
    std::printf("\n%s%s\n", join(shown, ", ").c_str(), shown.size() < found.words.size() ? ", ..." : "");
    std::fflush(stdout);
    return CC_REDISPLAY;
  }
};

Editor::Editor(const std::string& history_file) : parts_(new Parts{this, history_file}) {
  // mbrtowc follows this locale; a single-byte one such as "C" couldn't join the bytes of UTF-8.
  if (std::setlocale(LC_CTYPE, ""); MB_CUR_MAX == 1) std::setlocale(LC_CTYPE, "C.UTF-8");
  Parts& p = *parts_;
  p.history = history_init();
  history(p.history, &p.event, H_SETSIZE, history_size);
  history(p.history, &p.event, H_SETUNIQUE, 1);
  if (!history_file.empty()) history(p.history, &p.event, H_LOAD, history_file.c_str());
  p.line = el_init("play", stdin, stdout, stderr);
  el_set(p.line, EL_CLIENTDATA, &p);
  // libedit sets no signal handlers of its own, so Ctrl-C reaches line() through interrupted.
  el_set(p.line, EL_SIGNAL, 0);
  el_set(p.line, EL_EDITOR, "emacs");
  el_set(p.line, EL_HIST, history, p.history);
  el_set(p.line, EL_GETCFN, Parts::read_character);
  el_set(
      p.line, EL_PROMPT, +[](EditLine*) {
        static char prompt[] = "> ";
        return prompt;
      });
  // The name must be known before a key is bound to it.
  el_set(p.line, EL_ADDFN, "complete", "completes what was begun", Parts::complete);
  el_set(p.line, EL_BIND, "\t", "complete", nullptr);
  el_set(p.line, EL_BIND, "^R", "em-inc-search-prev", nullptr);
}

Editor::~Editor() {
  el_end(parts_->line);
  history_end(parts_->history);
}

std::optional<std::string> Editor::line() {
  const Parts& p = *parts_;
  int size = 0;
  const char* typed = nullptr;
  for (bool was_asked = false;;) {
    // Without libedit's signal handling a changed window size is picked up here.
    el_resize(p.line);
    typed = el_gets(p.line, &size);
    // An empty line still has its newline, so size 0 means an interrupt or the end of input.
    if (typed && size > 0) break;
    const LineInfo* half = el_line(p.line);
    const bool drops_it = half->lastchar > half->buffer, is_slip = interrupted == 1 && (drops_it || !was_asked);
    // Cleared before the next el_gets, or read_character would return 0 at once. Other values stay
    // and end the input.
    if (interrupted == 1) interrupted = 0;
    std::printf(is_slip && !drops_it ? "\nCtrl-C once more leaves, as \"quit\" does.\n" : "\n");
    std::fflush(stdout);
    if (!is_slip) return {};
    // Ctrl-C on a half-typed line drops it and starts the count anew; two in a row on an empty
    // line leave.
    was_asked = !drops_it;
  }
  std::string line(typed, static_cast<std::size_t>(size));
  while (line.ends_with('\n') || line.ends_with('\r')) line.pop_back();
  // A line that isn't remembered is still returned.
  if (remembers && !trim(line).empty() && !is_secret(line)) {
    history(p.history, &parts_->event, H_ENTER, line.c_str());
    if (!p.history_file.empty()) history(p.history, &parts_->event, H_SAVE, p.history_file.c_str());
  }
  return line;
}

}  // namespace engine
