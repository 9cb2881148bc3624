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
    static constexpr float Never = 1000;
    // For each letter how badly a new line starts with it: from 0, after a comma, to Never.
    std::vector<float> FindStarts(std::u32string_view letters) const;

private:
    std::vector<bool> FindWords(std::u32string_view letters) const;

    struct Dictionary;
    std::unique_ptr<Dictionary> dictionary;
    std::vector<std::u32string> whole;  // the longest first
};

}  // namespace Engine
