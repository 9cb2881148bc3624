#pragma once
#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>

#include "base/Binary.hpp"

namespace Base {

// These functions return the whole contents of a file. They throw a std::system_error with the file's name if the file
// can't be read.
std::string ReadText(const std::filesystem::path& file);
Bytes ReadBytes(const std::filesystem::path& file);

// Replaces a file atomically: writes a temporary file, syncs and renames it. Throws if that fails, as on a full disk.
// If `previous` is given, the old file is kept under that name, and at least one of the two files is complete at any
// time.
void WriteFileSafely(const std::filesystem::path& file, std::string_view bytes,
                     const std::filesystem::path& previous = {});

// Renames a damaged file to "save.corrupted", "save_2.corrupted" and so on, without overwriting any existing file. The
// game never deletes these files. Returns the new path, throws if the file can't be renamed.
std::filesystem::path SetAside(const std::filesystem::path& file);
// Returns the path that SetAside would give the file.
std::filesystem::path GetAsideName(const std::filesystem::path& file);

uint32_t Checksum(std::span<const uint8_t> bytes);

}  // namespace Base
