#pragma once
#include <cstdint>
#include <filesystem>
#include <span>
#include <string>

#include "base/Binary.hpp"

namespace Base {

// These functions return the whole contents of a file. They throw a std::system_error with the file's name if the file
// can't be read.
std::string ReadText(const std::filesystem::path& file);
Bytes ReadBytes(const std::filesystem::path& file);

// Renames a damaged file to "save.corrupted", "save_2.corrupted" and so on, without overwriting any existing file. The
// game never deletes these files. Returns the new path, throws if the file can't be renamed.
std::filesystem::path SetAside(const std::filesystem::path& file);
// Returns the path that SetAside would give the file.
std::filesystem::path GetAsideName(const std::filesystem::path& file);

uint32_t Checksum(std::span<const uint8_t> bytes);

}  // namespace Base
