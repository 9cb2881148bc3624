#include "engine/app/Clipboard.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Copies the text of a label to the clipboard and confirms it. In a layout:
//
//   { "id": "copy", "template": "menus/people/copy_button", "components": { "CopyButton": { "text": "friendCode" } } }
class CopyButton : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Handle<Engine::Label>, text), (Engine::Child<Engine::Image>, icon),
                     (Engine::Child<Engine::Node>, said), (float, SaidSeconds, 1.5f))

    void Created() override {
        Listen(GetNode().Require<Engine::Button>().Clicked, [this] {
            if (!text || text->Text.empty()) return;
            telling.Stop();
            telling = StartRoutine(Copy());
        });
    }

    void Disabled() override { ShowCopied(false); }

private:
    Engine::Routine Copy() {
        Engine::SetClipboard(text->Text);
        ShowCopied(true);
        co_await Engine::RealSeconds{SaidSeconds};
        ShowCopied(false);
    }

    void ShowCopied(bool isCopied) {
        icon->ShowSprite(isCopied ? "mark/tick" : "mark/copy");
        said->SetActive(isCopied);
    }

    Engine::RoutineHandle telling;
};
ENGINE_COMPONENT(CopyButton);

}  // namespace Gushmere::Client
