#pragma once
#include <optional>
#include <vector>

#include "client/foundation/content/Tip.hpp"
#include "client/foundation/widgets/ClipWindow.hpp"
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
#define MAYORS_TIPS_FIELDS(F)                                                              \
    F(std::string, tipPrefab, "screens/tips/envelope")                                     \
    F(Roots, tipRoots, {}) /* a row each */                                                \
    F(int, tipsPerRow, 5)                                                                  \
    F(Engine::Child<Engine::Node>, showTipPanel, {})                                       \
    F(Engine::Child<Engine::Node>, envelopes, {}) /* the desk, with the mayor behind it */ \
    F(Engine::Child<Engine::Image>, tipImage, {})                                          \
    F(Engine::Child<ClipWindow>, tipReplayWindow, {})                                      \
    F(Engine::Child<Engine::Button>, leftButton, {})                                       \
    F(Engine::Child<Engine::Button>, rightButton, {})                                      \
    F(Engine::Child<Engine::Button>, closeButton, {})                                      \
    F(Engine::Child<Engine::Label>, mayorText, {})                                         \
    F(Engine::Child<Engine::Label>, closeUpText, {})                                       \
    F(Engine::Child<Engine::Label>, tipCountText, {})                                      \
    F(Engine::Child<Engine::Label>, tipNameText, {})                                       \
    F(const Engine::Sound*, hideClip, nullptr)                                             \
    F(const Engine::Sound*, navClip, nullptr)                                              \
    F(const Engine::Sound*, zoomClip, nullptr)
    GUSHMERE_FIELDS(MAYORS_TIPS_FIELDS)
#undef MAYORS_TIPS_FIELDS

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
