#pragma once
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Copies the text of a label to the clipboard and confirms it. In a layout:
//
//   { "id": "copy", "template": "menus/people/copy_button", "components": { "CopyButton": { "text": "friendCode" } } }
class CopyButton : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Label>, text), (Engine::Child<Engine::Image>, icon),
                     (Engine::Child<Engine::Node>, said), (float, SaidSeconds, 1.5f))

    void Created() override;
    void Disabled() override { ShowCopied(false); }

private:
    Engine::Routine Copy();
    void ShowCopied(bool isCopied);
    Engine::RoutineHandle telling;
};

}  // namespace Gushmere::Client
