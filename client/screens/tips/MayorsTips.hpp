#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "client/foundation/content/Tip.hpp"
#include "client/foundation/widgets/Choosing.hpp"
#include "client/foundation/widgets/TipPicture.hpp"
#include "client/saves/SaveRecords.hpp"
#include "client/screens/TownScreen.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// An envelope on the mayor's desk, either sealed or ready to be read.
class MayorsTip : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, buyEnvelope), (Engine::Child<Engine::Button>, boughtEnvelope),
                     (Engine::Child<Engine::Label>, tipNumber), (Engine::Child<Engine::Node>, unreadMark))

    bool hidden = false;  // true while the tip isn't available yet
    bool bought = false;

    void SetupTip(const CampaignSave& data, bool isHidden, bool isBought, int index, std::function<void(int)> onClick);
    void ShowRead(bool isRead) { unreadMark->SetActive(!hidden && !isRead); }
};

// Returns whether a tip is still locked. It is unlocked by its upgrade if it has one, otherwise by its year, otherwise
// by its area.
bool IsLocked(const Tip& tip, const Campaign::CampaignData& data, int Tip::*area);

// The mayor's letters with tips. More of them become available in the course of a campaign.
class MayorsTips : public TownScreen {
public:
    using Roots = std::vector<Engine::Handle<Engine::Node>>;
    // tipRoots: one node for each row of tips.
    GUSHMERE_MEMBERS((std::string, tipPrefab, "screens/tips/envelope"), (Roots, tipRoots), (int, tipsPerRow, 5),
                     (Engine::Child<Engine::Node>, showTipPanel),
                     (Engine::Child<Engine::Node>, envelopes),  // shows the mayor at his desk with the envelopes
                     (Engine::Child<TipPicture>, picture), (Engine::Child<SwipeDetector>, letter),
                     (Engine::Child<Engine::Button>, leftButton), (Engine::Child<Engine::Button>, rightButton),
                     (Engine::Child<Engine::Button>, closeButton), (Engine::Child<Engine::Label>, mayorText),
                     (Engine::Child<Engine::Label>, closeUpText), (Engine::Child<Engine::Label>, tipCountText),
                     (Engine::Child<Engine::Label>, tipNameText), (const Engine::Sound*, hideClip),
                     (const Engine::Sound*, navClip), (const Engine::Sound*, showClip),
                     (const Engine::Sound*, zoomClip))

    void StartTipScreen(CampaignSave& save);
    int TotalTips() const { return static_cast<int>(tips.size()); }
    void MoveLeft() { Turn(-1); }
    void MoveRight() { Turn(1); }
    void ShowTip(int index);
    void OpenCard();  // shows the current tip again, for other editions
    void BackButton();
    void Leave() override { BackButton(); }

    void Created() override;
    void Start() override;

private:
    void Turn(int way);
    std::optional<int> FindUnlocked(int from, int way) const;
    void MarkAsRead(int index);

    CampaignSave* data = nullptr;  // the current save; stays valid while any screen of the town is open
    std::vector<const Tip*> tips;
    std::vector<Engine::Handle<MayorsTip>> tipObjects;
    int currentTip = -1;
};

}  // namespace Gushmere::Client
