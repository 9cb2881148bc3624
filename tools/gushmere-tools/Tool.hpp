#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "core/campaign/Campaign.hpp"

// Code that the subcommands share. To add a subcommand, write a .cpp file with its function, declare it below, and add
// a row to the table in Main.cpp.
namespace Gushmere::Tools {

// Thrown for wrong arguments. The message is printed together with the subcommand's usage.
class UsageError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// The arguments after the subcommand: "--name value" options in any position, and all other words in order.
class Arguments {
public:
    Arguments(std::span<const char* const> words, std::initializer_list<std::string_view> known);

    size_t Count() const { return plain.size(); }
    const std::string& operator[](size_t index) const { return plain[index]; }
    std::optional<int> Number(std::string_view option) const;
    std::optional<std::string> Text(std::string_view option) const;

private:
    std::vector<std::string> plain;
    std::map<std::string, std::optional<std::string>, std::less<>> options;
};

// Returns the seed with this number from a sequence of evenly distributed seeds. An even distribution is necessary
// because the core only uses 24 bits of a seed, and the first random number depends on them directly.
constexpr uint64_t SpreadSeed(size_t number) { return number * 10368889 & 0xFFFFFF; }

// Reads a file and decompresses it if it is a gzip file.
std::string ReadFile(const std::string& path);

// Loads a campaign definition. The file must be in a folder "campaign", with the texts that it refers to in the folders
// "level" and "ai" beside that one.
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
