#pragma once
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "core/campaign/Campaign.hpp"

// What the subcommands share. A new one is a .cpp with its function, declared below, and a row in Main.cpp's table.
namespace Gushmere::Tools {

// Wrong arguments: the message and the subcommand's usage are shown.
class UsageError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Arguments after the subcommand: "--name value" options in any place, the rest in order.
class Arguments {
public:
    Arguments(std::span<const char* const> words, std::initializer_list<std::string_view> known);

    size_t Count() const { return plain.size(); }
    const std::string& operator[](size_t index) const { return plain[index]; }
    std::optional<int> Number(std::string_view option) const;
    std::optional<std::string> Text(std::string_view option) const;

private:
    std::vector<std::string> plain;
    std::vector<std::pair<std::string, std::string>> options;
};

// One of many levels or campaigns to compare. The core draws from 24 bits of a seed, the first time from the number
// itself: these lie evenly over all of them.
constexpr uint64_t SpreadSeed(size_t number) { return number * 10368889 & 0xFFFFFF; }

// Unpacked where it is gzip.
std::string ReadFile(const std::string& path);

// The definition lies in a folder "campaign"; the texts that it names, in "level" and "ai" beside it.
Gushmere::Campaign::Campaign ReadDefinition(const std::string& path);

using Words = std::span<const char* const>;
int Balance(Words words);
int Campaign(Words words);
int Dump(Words words);
int OnlineStats(Words words);
int Play(Words words);
int Seasons(Words words);
int Trace(Words words);

}  // namespace Gushmere::Tools
