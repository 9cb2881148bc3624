#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Covers each link in the text of a Label with an invisible button, so that links can also be chosen with the keyboard.
class PageLinks : public Engine::Component {
public:
    std::function<void(const std::string& link)> Open;  // by default, opens the publisher's page that the link names

    void Created() override;
    void LateUpdate() override;

private:
    std::vector<Engine::Label::Link> links;
    std::vector<Engine::Handle<Engine::Node>> buttons;  // one for each link
};

}  // namespace Gushmere::Client
