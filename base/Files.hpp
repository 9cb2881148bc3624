#pragma once
#include <filesystem>
#include <string>

#include "base/Binary.hpp"

namespace Base {

// All that a file holds. Throws a std::system_error with its name if it can't be read.
std::string ReadText(const std::filesystem::path& file);
Bytes ReadBytes(const std::filesystem::path& file);

}  // namespace Base
