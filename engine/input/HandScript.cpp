/*
 * Runs a text script line by line, translating each command into calls of Hand's methods. Play
 * reads the lines, PlayLine chooses the command by its first word, and ToPoint turns ids, world
 * places and pixel places into one kind of position. Failures are exceptions, and the first one
 * ends the script.
 */
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "base/ParseNumber.hpp"
#include "engine/input/Hand.hpp"
#include "engine/scene/Node.hpp"
#include "engine/text/Label.hpp"

namespace Engine {
namespace {

float ToNumber(const std::string& word) {
    const auto number = Base::ParseNumber<float>(word);
    if (!number) throw std::runtime_error("not a number: " + word);
    return *number;
}

std::string Rest(std::istringstream& words) {
    std::string text;
    // Skips the blanks after the previous word but keeps those inside the text and at its end.
    std::getline(words >> std::ws, text);
    return text;
}

}  // namespace

PixelPoint Hand::ToPoint(const std::string& word) {
    if (word.empty() || (word[0] != '@' && word[0] != '#')) return FindVisibleCentre(word);
    const size_t comma = word.find(',');
    if (comma == std::string::npos) throw std::runtime_error("not a point: " + word);
    // In "@12,-3" the comma has index 3, so x is read from "12" and y from "-3".
    const float x = ToNumber(word.substr(1, comma - 1)), y = ToNumber(word.substr(comma + 1));
    return word[0] == '@' ? ToPixels(Vec2{x, y}) : PixelPoint{x, y};
}

void Hand::PlayLine(const std::string& line) {
    std::istringstream words(line);
    std::string verb, first, second, third;
    // Skips blank lines and remarks. A # only starts a remark as the first word; in later words it
    // marks pixels.
    if (!(words >> verb) || verb[0] == '#') return;
    if (verb == "type") return Type(Rest(words));
    words >> first;
    if (verb == "click") {
        // Ids go to the overload that throws if the widget is covered; points are clicked without
        // this check.
        return first.starts_with('@') || first.starts_with('#') ? Click(ToPoint(first)) : Click(first);
    }
    if (verb == "drag") {
        words >> second >> third;
        const PixelPoint from = ToPoint(first);
        // A third word means that the last two are a distance in pixels; otherwise the second word
        // is the target.
        return Drag(from, third.empty() ? ToPoint(second) : from + PixelPoint{ToNumber(second), ToNumber(third)});
    }
    if (verb == "press") return Press(ToPoint(first));
    if (verb == "move") return Move(ToPoint(first));
    if (verb == "release") return Release(ToPoint(first));
    if (verb == "turn") {
        words >> second;
        return Turn(ToPoint(first), ToNumber(second));
    }
    if (verb == "key") {
        const Key key = FindKey(first);
        if (key == Key::None) throw std::runtime_error("there is no key \"" + first + "\"");
        return Type(key);
    }
    if (verb == "wait") return Wait(ToNumber(first));
    // Fractions are cut off: "step 2.5" runs two frames.
    if (verb == "step") return Step(static_cast<int>(ToNumber(first)));
    if (verb == "save") return Save(first);
    if (verb != "expect") throw std::runtime_error("unknown command \"" + verb + "\"");
    const std::string wanted = Rest(words), &found = Find(first).Require<Label>().Text;
    if (found != wanted)
        throw std::runtime_error("\"" + first + "\" shows \"" + found + "\", expected \"" + wanted + "\"");
}

void Hand::Play(const std::filesystem::path& script) {
    std::ifstream file(script);
    if (!file) throw std::runtime_error("missing file " + script.string());
    std::string line;
    for (int number = 1; std::getline(file, line); ++number) {
        try {
            PlayLine(line);
        } catch (const std::exception& error) {
            throw std::runtime_error(script.string() + ":" + std::to_string(number) + ": " + line + ": " +
                                     error.what());
        }
    }
}

}  // namespace Engine
