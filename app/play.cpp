// The program: the launcher and the games in a terminal.
#include <cstdio>

int main() {
  std::puts("./play [--game NAME] [--world FOLDER] [--server] [--seed N] [--set KEY=VALUE]... [--script FILE]");
  return 1;
}
