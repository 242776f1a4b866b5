// One program at a time may use the folder of a world. The lock goes with the program, however it ends.
#pragma once
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>
#include <cerrno>
#include <stdexcept>
#include "engine/base/text.h"

namespace engine {

class FolderLock {
 public:
  explicit FolderLock(const std::string& folder) : file_(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {
    if (file_ < 0) throw std::runtime_error(cat("The folder ", folder, " can't be opened."));
    if (::flock(file_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
      ::close(file_);
      throw std::runtime_error(cat("The world ", folder, " is in use by another program."));
    }
  }
  ~FolderLock() { ::close(file_); }
  FolderLock(const FolderLock&) = delete;

 private:
  int file_;
};

}  // namespace engine
