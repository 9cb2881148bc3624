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

// Looks at the screen as it would be drawn and tells what a player couldn't read or press, whatever is open and however
// large the window.
class Inspector {
public:
    // Where players from elsewhere are about, their names may be in any language.
    explicit Inspector(Engine::App& app, bool expectsOneLanguage = false)
        : app(app), expectsOneLanguage(expectsOneLanguage) {}

    // What is wrong and where, each with what it says there.
    std::map<std::string, std::string> Look();

private:
    struct Text {
        Engine::Label* Label;
        Engine::Rect Box;  // what is seen of it, in pixels
        size_t Order;      // what comes later lies over it
    };
    void Read(Engine::Label& label, const Engine::Rect& box);
    void LookAtButton(size_t place);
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
