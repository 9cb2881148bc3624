#include <algorithm>

#include "client/foundation/texts/Localization.hpp"
#include "client/guys/GuyManager.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Repeats the last explanations of this level beside the pause menu, for players who closed them too quickly.
class LastHints : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, words), (float, MaxHeight, 620),
                     (float, Edges, 70))  // the space that the paper needs beside and above the text

    void Enabled() override {
        const auto& said = GuyManager::Of(GetScene()).GetRecentExplanations();
        words->Text.clear();
        for (const GuyManager::Explanation& one : said) {
            if (!words->Text.empty()) words->Text += "<br><size=50%><br></size>";
            words->Text +=
                "<color=red>" + Localization::GetString(one.Guy->GetNameLocalizationKey()) + "</color><br>" + one.Text;
        }
        GetNode().SetOpacity(said.empty() ? 0.f : 1.f);
        const float width = GetNode().GetSize().X;
        GetNode().SetSize({width, std::min(MaxHeight, words->GetPreferredSize(width - Edges).Y + Edges)});
    }
};
ENGINE_COMPONENT(LastHints);

}  // namespace Gushmere::Client
