// Translated texts that come from data instead of code.
#pragma once
#include <string>
#include <string_view>

namespace engine {

// A text that each reader sees as the files in FOLDER/locale translate it. The folder lies in that of the project.
std::string text_of_folder(const std::string& folder, std::string_view text);

// Of whoever sits before this computer: the setting "language", or without one what the system speaks.
std::string own_language();

}  // namespace engine
