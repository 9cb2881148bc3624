#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/render/DrawList.hpp"
#include "engine/render/Painter.hpp"

namespace Engine {
class App;
class Label;
}  // namespace Engine

namespace Gallery {

// Examines what is currently on screen and reports texts that can't be read and buttons that can't be pressed, for any
// screen and any window size.
class Inspector {
public:
    // Pass false for `expectsOneLanguage` where names of foreign players can appear.
    explicit Inspector(Engine::App& app, bool expectsOneLanguage = false)
        : app(app), expectsOneLanguage(expectsOneLanguage) {}

    // Returns the problems by location, each with the text that is shown at that location.
    std::map<std::string, std::string> Look();

private:
    struct Text {
        Engine::Label* Label;
        Engine::Rect Box;  // the visible part, in pixels
        size_t Order;      // items with a higher order are drawn on top
    };
    void Read(Engine::Label& label, const Engine::Rect& box);
    void CheckButton(size_t place);
    void Compare(const Text& low, const Text& high);
    bool IsCovered(const Text& text, size_t end, const Engine::Rect& where) const;
    void Tell(const std::string& what, const Engine::Node& node, const std::string& text, const Engine::Rect& box);
    Engine::Rect GetWindow() const;
    Engine::Rect FindBox(const Engine::DrawItem& item);

    Engine::App& app;
    const bool expectsOneLanguage;
    std::map<std::string, std::string> wrong;
    Engine::DrawList list;
    Engine::FrameData frame;
    Engine::Painter painter;
};

}  // namespace Gallery
