#include "client/screens/tips/MayorsTips.hpp"

#include <algorithm>

#include "client/campaign/CampaignKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/saves/AchievementManager.hpp"
#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(MayorsTip);
ENGINE_COMPONENT(MayorsTips);

bool IsLocked(const Tip& tip, const Campaign::CampaignData& data, int Tip::*area) {
    if (!tip.UnlockUpgrade.empty()) return !data.ActivePlayer().OwnsUpgrade(tip.UnlockUpgrade);
    if (tip.unlockOccasion >= 0) return data.Occasion < tip.unlockOccasion;
    // GetCurrentAreaIndex returns -1 after the last area; all tips are available then.
    const int current = data.GetCurrentAreaIndex();
    return current >= 0 && current < tip.*area;
}

void MayorsTip::SetupTip(const CampaignSave& data, bool isHidden, bool isBought, int index,
                         std::function<void(int)> onClick) {
    hidden = isHidden;
    bought = isBought;
    StopListening();
    const bool isOpen = !hidden && bought;
    buyEnvelope->GetNode().SetActive(!isOpen);
    ButtonTip::Refuse(*buyEnvelope, hidden ? "refusal_sealed" : nullptr);
    boughtEnvelope->GetNode().SetActive(isOpen);
    tipNumber->Text = isOpen ? std::to_string(index + 1) : "";
    ShowRead(data.OpenedMayorsTips.at(static_cast<size_t>(index)));
    if (!hidden) Listen((isOpen ? boughtEnvelope : buyEnvelope)->Clicked, [index, onClick] { onClick(index); });
}

// ---- The desk

void MayorsTips::Created() {
    Listen(leftButton->Clicked, &MayorsTips::MoveLeft);
    Listen(rightButton->Clicked, &MayorsTips::MoveRight);
    Listen(letter->OnSwipeRight, &MayorsTips::MoveLeft);
    Listen(letter->OnSwipeLeft, &MayorsTips::MoveRight);
    Listen(closeButton->Clicked, &MayorsTips::BackButton);
}

void MayorsTips::Start() { StartTipScreen(CampaignManager::Instance()->CampaignSave.value()); }

void MayorsTips::StartTipScreen(CampaignSave& save) {
    data = &save;
    const auto area = CampaignKind::Now().TipArea;
    tips = GetMayorTips(area);
    if (save.OpenedMayorsTips.size() < tips.size()) save.OpenedMayorsTips.resize(tips.size());
    showTipPanel->SetActive(false);
    mayorText->Text = Localization::GetString("mayorstips_intro");
    for (int i = 0; i < TotalTips(); ++i) {
        MayorsTip& tip = tipRoots.at(static_cast<size_t>(i / tipsPerRow))->AddTemplate<MayorsTip>(tipPrefab);
        const Tip& written = *tips[static_cast<size_t>(i)];
        tip.SetupTip(save, IsLocked(written, *save.CampaignData, area), true, i, [this](int index) {
            ShowTip(index);
            GetApp().Audio.Play(zoomClip);
        });
        tipObjects.emplace_back(tip);
    }
}

// ---- Reading a letter

void MayorsTips::OpenCard() {
    GetApp().Audio.Play(showClip);
    ShowTip(currentTip);
}

void MayorsTips::ShowTip(int index) {
    currentTip = index;
    const Tip& tip = *tips.at(static_cast<size_t>(index));
    tipCountText->Text = Localization::GetString(
        "mayorstip_n_of_n", {"index", std::to_string(index + 1), "count", std::to_string(TotalTips())});
    tipNameText->Text = tip.NameLocalizationKey.empty() ? "" : Localization::GetString(tip.NameLocalizationKey);
    closeUpText->Text = Localization::GetString(tip.BodyLocalizationKey);
    leftButton->GetNode().SetActive(FindUnlocked(index, -1).has_value());
    rightButton->GetNode().SetActive(FindUnlocked(index, 1).has_value());
    envelopes->SetActive(false);
    showTipPanel->SetActive(true);
    picture->Show(tip);
    MarkAsRead(index);
}

void MayorsTips::MarkAsRead(int index) {
    auto& opened = data->OpenedMayorsTips;
    opened.at(static_cast<size_t>(index)) = true;
    tipObjects.at(static_cast<size_t>(index))->ShowRead(true);
    if (opened.size() == CampaignSave::MAXTIPS && std::ranges::all_of(opened, [](bool isRead) { return isRead; })) {
        AchievementManager::Instance()->EarnAchievement("ach_mayorstips_bought_all");
    }
}

std::optional<int> MayorsTips::FindUnlocked(int from, int way) const {
    for (int i = from + way; i >= 0 && i < TotalTips(); i += way) {
        if (!tipObjects[static_cast<size_t>(i)]->hidden) return i;
    }
    return std::nullopt;
}

void MayorsTips::Turn(int way) {
    const auto next = FindUnlocked(currentTip, way);
    if (!next) return;
    GetApp().Audio.Play(navClip);
    ShowTip(*next);
}

void MayorsTips::BackButton() {
    if (!showTipPanel->IsActive()) {
        GetApp().Audio.Play(hideClip);
        return Close();
    }
    picture->clip->SetReplayData(nullptr);
    showTipPanel->SetActive(false);
    envelopes->SetActive(true);
}

}  // namespace Gushmere::Client
