#pragma once
#include <optional>
#include <vector>

#include "client/foundation/content/Tip.hpp"
#include "client/foundation/widgets/Choosing.hpp"
#include "client/foundation/widgets/TipPicture.hpp"
#include "client/saves/SaveRecords.hpp"
#include "client/screens/TownScreen.hpp"
#include "client/screens/tips/MayorsTip.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// The last condition that a tip names decides: its upgrade, else its occasion, else its area.
bool IsLocked(const Tip& tip, const Campaign::CampaignData& data, int Tip::*area);

// Letters of advice from the mayor. More of them may be read as the campaign goes on.
class MayorsTips : public TownScreen {
public:
    using Roots = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((std::string, tipPrefab, "screens/tips/envelope"), (Roots, tipRoots),  // a row each
                     (int, tipsPerRow, 5), (Engine::Child<Engine::Node>, showTipPanel),
                     (Engine::Child<Engine::Node>, envelopes),  // the desk, with the mayor behind it
                     (Engine::Child<TipPicture>, picture), (Engine::Child<SwipeDetector>, letter),
                     (Engine::Child<Engine::Button>, leftButton), (Engine::Child<Engine::Button>, rightButton),
                     (Engine::Child<Engine::Button>, closeButton), (Engine::Child<Engine::Label>, mayorText),
                     (Engine::Child<Engine::Label>, closeUpText), (Engine::Child<Engine::Label>, tipCountText),
                     (Engine::Child<Engine::Label>, tipNameText), (const Engine::Sound*, hideClip),
                     (const Engine::Sound*, navClip), (const Engine::Sound*, zoomClip))

    void StartTipScreen(CampaignSave& save);
    int TotalTips() const { return static_cast<int>(tips.size()); }
    void MoveLeft() { Turn(-1); }
    void MoveRight() { Turn(1); }
    void OpenCard(int index);
    void BackButton();
    void Leave() override { BackButton(); }

    void Created() override;
    void Start() override;

private:
    void Turn(int way);
    std::optional<int> FindUnlocked(int from, int way) const;
    void ShowTip(int index);
    void MarkAsRead(int index);

    CampaignSave* data = nullptr;  // the current one, which outlives every screen of its town
    std::vector<const Tip*> tips;
    std::vector<Engine::Handle<MayorsTip>> tipObjects;
    int currentTip = -1;
};

}  // namespace Gushmere::Client
