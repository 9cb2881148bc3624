#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

// Finds the words of Chinese text, which has no spaces, so that lines can be broken between words. Uses a dictionary
// and the names of the game.
class Words {
public:
    Words();
    ~Words();

    // Sets names that aren't in the dictionary, as UTF-8. They replace the names of earlier calls.
    void SetUnbreakableNames(const std::vector<std::string>& names);
    static constexpr float Never = 1000;
    // Returns for each letter the cost of starting a new line with it, from 0 after punctuation to Never.
    std::vector<float> GetLineStartCosts(std::u32string_view letters) const;

private:
    std::vector<bool> FindWordStarts(std::u32string_view letters) const;

    struct Dictionary;
    std::unique_ptr<Dictionary> dictionary;
    std::vector<std::u32string> whole;  // names inside which a line must not be broken, longest first
};

}  // namespace Engine
