#pragma once
#include <cstdint>
#include <filesystem>
#include <span>
#include <string>

#include "base/Binary.hpp"

namespace Base {

// All that a file holds. Throws a std::system_error with its name if it can't be read.
std::string ReadText(const std::filesystem::path& file);
Bytes ReadBytes(const std::filesystem::path& file);

// Takes a damaged file out of the way, and never over another: "save.corrupted", "save_2.corrupted" and so on. There it
// stays until a person deletes it. Returns where it is now, throws if it can't be moved.
std::filesystem::path SetAside(const std::filesystem::path& file);
// The name that it would get.
std::filesystem::path GetAsideName(const std::filesystem::path& file);

uint32_t Checksum(std::span<const uint8_t> bytes);

}  // namespace Base
