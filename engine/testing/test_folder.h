// A folder for one test, gone at its end.
#pragma once
#include <unistd.h>
#include <cstdlib>
#include <stdexcept>
#include "engine/base/files.h"

namespace engine {

class TestFolder {
 public:
  TestFolder() {
    if (!mkdtemp(path_.data())) throw std::runtime_error("no folder for the test");
  }
  ~TestFolder() { delete_folder(path_); }
  TestFolder(const TestFolder&) = delete;
  operator const std::string&() const { return path_; }
  std::string operator/(const char* file) const { return path_ + "/" + file; }

 private:
  std::string path_ = "/tmp/voxel-test-XXXXXX";
};

}  // namespace engine
