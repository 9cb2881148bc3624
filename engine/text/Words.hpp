#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Where a line may end. Chinese has no blanks between its words: a dictionary knows them, and the game its names.
class Words {
public:
    Words();
    ~Words();

    // Names that no dictionary has, as UTF-8. They replace those from before.
    void KeepWhole(const std::vector<std::string>& names);
    // For each letter whether a new line may start with it.
    std::vector<bool> FindStarts(std::u32string_view letters) const;

private:
    struct Dictionary;
    std::unique_ptr<Dictionary> dictionary;
    std::vector<std::u32string> whole;  // the longest first
};

}  // namespace Engine
