#include <imgui/imgui.h>

#include "client/devtools/Panels.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "engine/app/App.hpp"
#include "engine/ui/Canvas.hpp"

namespace Gushmere::Client {

class LedgerPanel : public Panel {
public:
    Engine::Vec2 GetSize() const override { return {360, 130}; }
    void Draw() override {
        ImGui::TextWrapped("The ledger of an online campaign, with years that nobody has played.");
        if (!ImGui::Button("Open")) return;
        if (canvas) canvas->Destroy();
        canvas = GetRunningApp().GetOverlay().GetRoot().AddChild("ledger");
        canvas->Add<Engine::Canvas>();
        auto& ledger = canvas->AddTemplate<CampaignOverviewMenu>("mpcampaign/overview_test");
        ledger.Listen(ledger.Closed, [shown = canvas] { shown->Destroy(); });
    }

private:
    Engine::Handle<Engine::Node> canvas;
};
DEVELOPER_PANEL(LedgerPanel, "Ledger with made-up years", PanelPlace::Menu);

}  // namespace Gushmere::Client
