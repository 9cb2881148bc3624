#include "client/menus/hub/NewPrivateGameMenu.hpp"

#include <fmt/format.h>

#include <algorithm>

#include "base/Chance.hpp"
#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/hub/ResourceSliders.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(NewPrivateGameMenu);

constexpr size_t MostPlayers = 4;

void NewPrivateGameMenu::Created() {
    Listen(randomSeed->Clicked, [this] {
        DrawSeed();
        Show();
    });
    Listen(seedInput->Changed, [this](auto&, const std::string& typed) {
        level.SetSeed(typed);
        Show();
    });
    Listen(campaignTab->Changed, [this] { Show(); });
    Listen(campaignSettings->Changed, [this] { ShowGuests(); });
    Listen(startButton->Clicked, &NewPrivateGameMenu::StartLobby);
    Listen(backToSettings->Clicked, [this] { ShowSettings(true); });
}

void NewPrivateGameMenu::DrawSeed() { level.Draw(Base::RandomBelow); }

void NewPrivateGameMenu::Enabled() {
    invited.clear();
    replacedLobby = 0;
    singleGameTab->Set(true);
    ShowSettings(true);
    if (!level.IsSeedValid()) DrawSeed();
    Show();
}

void NewPrivateGameMenu::Repeat(const LobbyNote::Invite& invite) {
    if (const auto& land = invite.SingleGameLevelInfo) {
        level.SetSeed(fmt::format("{:0{}}", land->Seed, PrivateLevel::SeedLength));
    } else if (invite.MpCampaignSettings) {
        campaignSettings->Wish.Read(*invite.MpCampaignSettings);
        campaignTab->Set(true);
    }
    replacedLobby = invite.ID;
    for (const auto& user : invite.Users) {
        const bool isGuest = user.UserID > 0 && user.UserID != MultiplayerManager::Instance()->Session.UserID;
        if (isGuest && !user.Declined) invited.push_back({user.Username, user.UserID, "", Relationship::Friend});
    }
    Show();
    const auto asked = MultiplayerManager::Instance()
                           ->Ask(Endpoints::GetFriends, {}, {}, {.ShowSpinner = false})
                           .Then(this, [this](const std::vector<Models::Friend>& friends) { MarkStrangers(friends); });
    // Some servers answer that nothing was found if the list is empty. After other failures, the guests can be invited
    // without knowing who is a friend.
    OnNotFound(asked, this, [this] { MarkStrangers({}); }).Catch(this, [](const std::exception&) {});
}

// Offers friend requests to the guests who aren't friends yet.
void NewPrivateGameMenu::MarkStrangers(const std::vector<Models::Friend>& friends) {
    for (Person& guest : invited) {
        const bool isFriend = std::ranges::find(friends, guest.UserID, &Models::Friend::UserID) != friends.end();
        if (!isFriend && guest.Relationship == Relationship::Friend) guest.Relationship = Relationship::Stranger;
    }
    ShowGuests();
}

bool NewPrivateGameMenu::GoBack() {
    if (!friendsWindow->IsActive()) return false;
    ShowSettings(true);
    return true;
}

void NewPrivateGameMenu::ShowSettings(bool isShown) {
    settings->SetActive(isShown);
    friendsWindow->SetActive(!isShown);
}

void NewPrivateGameMenu::Show() {
    if (!seedInput->IsEditing() || level.IsSeedValid()) seedInput->Text = level.Seed;
    singleGameInstructionText->SetActive(!level.IsSeedValid());
    startButton->Interactable = IsReady();
    const bool isAlone = MultiplayerManager::Instance()->BaseURL == InternalServerAddress;
    noGuestsText->SetActive(invited.empty());
    noGuestsText->Require<Engine::Label>().Text = Localization::GetString(isAlone ? "private_alone" : "private_nobody");
    singleGameSettings->SetActive(singleGameTab->On);
    campaignSettings->GetNode().SetActive(campaignTab->On);
    areas->Show(PrivateLevel::AreaCount, [this](Engine::ListRow& row, size_t i) {
        row.Get<Engine::Image>("picture").ShowSprite("area/" + AreaDefinitions::Get()[i].provinceName);
        row.Get<Engine::Label>("name").Text =
            Localization::GetString("province_name_" + AreaDefinitions::Get()[i].provinceName);
        row.GetNode().Find("chosen")->SetActive(i == level.Area);
        row.Listen(row.Get<Engine::Button>("choose").Clicked, [this, i] {
            level.Choose(i);
            if (!level.IsSeedValid()) DrawSeed();
            Show();
        });
    });
    ShowResources();
    ShowGuests();
}

void NewPrivateGameMenu::ShowResources() {
    ShowResourceSliders(*resources, level, [this] { seedInput->Text = level.Seed; });
    sliderMaxImage->SetActive(level.GetArea().isBonusIsland);  // all its amounts are fixed at their maximum
}

void NewPrivateGameMenu::ShowGuests() {
    guests->Show(MostPlayers,
                 [this](Engine::ListRow& row, size_t i) { i == 0 ? SetHost(row) : ShowGuest(row, i - 1); });
}

// Shows the player, who is always the first one.
void NewPrivateGameMenu::SetHost(Engine::ListRow& row) {
    const LoginSession& session = MultiplayerManager::Instance()->Session;
    for (const char* part : {"remove", "befriend", "bot"}) row.GetNode().Find(part)->SetActive(false);
    row.Get<Engine::Button>("invite").Interactable = false;
    row.Get<FrameCosmeticData>("portrait").UpdateCosmetics(session.UserID);
    row.Get<Engine::Label>("name").Text =
        session.Username.empty() ? Localization::GetString("lobby_you") : session.Username;
    row.Get<Engine::Label>("botName").Text = Localization::GetString("private_host");
}

void NewPrivateGameMenu::ShowGuest(Engine::ListRow& row, size_t i) {
    const bool isTaken = i < invited.size();
    const PrivateCampaign& campaign = campaignSettings->Wish;
    const bool isForBot = !isTaken && campaignTab->On && campaign.EnableAI;
    const auto show = [&row](const char* part, bool isShown) { row.GetNode().Find(part)->SetActive(isShown); };
    show("portrait", isTaken);
    show("remove", isTaken);
    show("befriend", isTaken && invited[i].Relationship == Relationship::Stranger);
    show("bot", isForBot);
    row.Get<Engine::Label>("name").Text = isTaken ? invited[i].Name : Localization::GetString("private_invite");
    show("botName", isForBot);
    row.Get<Engine::Label>("botName").Text =
        Localization::GetString("mp_ai_desc_" + std::to_string(campaign.Difficulty));
    auto& invite = row.Get<Engine::Button>("invite");
    invite.Interactable = !isTaken;
    row.Listen(invite.Clicked, [this] { Invite(); });
    if (!isTaken) return;
    row.Get<FrameCosmeticData>("portrait").UpdateCosmetics(invited[i].UserID);
    row.Listen(row.Get<Engine::Button>("befriend").Clicked, [this, i] { RequestFriendship(invited[i]); });
    row.Listen(row.Get<Engine::Button>("remove").Clicked, [this, i] {
        invited.erase(invited.begin() + static_cast<std::ptrdiff_t>(i));
        Show();
    });
}

void NewPrivateGameMenu::RequestFriendship(Person& guest) {
    guest.Relationship = Relationship::AskedByPlayer;
    MultiplayerManager::Instance()
        ->Ask(Endpoints::MakeFriendRequest, {{"friend", std::to_string(guest.UserID)}})
        .Catch(this, [](const std::exception& error) { DisplayRefusal(error); });
    ShowGuests();
}

void NewPrivateGameMenu::Invite() {
    ShowSettings(false);
    std::vector<int> ids{MultiplayerManager::Instance()->Session.UserID};
    for (const Person& one : invited) ids.push_back(one.UserID);
    inviteFriends->InitForInvite(
        [this](const Person& person) {
            if (invited.size() + 1 < MostPlayers) invited.push_back(person);
            ShowSettings(true);
            Show();
        },
        ids);
}

bool NewPrivateGameMenu::IsReady() const {
    return !invited.empty() && !isSending && (campaignTab->On || level.IsSeedValid());
}

void NewPrivateGameMenu::StartLobby() {
    isSending = true;
    Show();
    Send()
        .Then(this, [this] { Started.Raise(*this, 0); })
        .Catch(this, [](const std::exception& error) { DisplayRefusal(error); })
        .Then(this, [this] {
            isSending = false;
            Show();
        });
}

Engine::Promise<> NewPrivateGameMenu::Send() {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    std::vector<int32_t> ids{server.Session.UserID};
    for (const Person& one : invited) ids.push_back(one.UserID);
    Multiplayer::Parameters instead;
    if (replacedLobby) instead.emplace_back("replaces", std::to_string(replacedLobby));
    if (campaignTab->On) {
        return server.Ask(Endpoints::MakePrivateRoom, instead, campaignSettings->Wish.ToRequest(std::move(ids)),
                          {.Retries = 0});
    }
    return server.Ask(Endpoints::MakePrivateSingleGame, instead, level.ToRequest(std::move(ids)), {.Retries = 0});
}

}  // namespace Gushmere::Client
