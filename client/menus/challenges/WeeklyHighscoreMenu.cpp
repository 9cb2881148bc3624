/*
 * Lets the player browse challenges and the pages of scores that belong to each one. Enabled
 * resets the state and loads challenges; SetCurrentChallenge then leads through ShowTab and
 * TurnPage to RequestScores, and the answer ends in ShowScores or ShowFailure. Two counters
 * discard late answers: `openings` guards the list of challenges and `visits` guards the scores.
 * The score requests use currentChallengeIndex to index the list, so they need a chosen challenge;
 * it is -1 until then. GetPlace records tab, page and challenge before a recording or profile
 * opens, and Enabled picks such a place up again.
 */
#include "client/menus/challenges/WeeklyHighscoreMenu.hpp"

#include <algorithm>
#include <array>
#include <ctime>

#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/running/PromiseTimer.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/menus/ChallengeTexts.hpp"
#include "client/menus/challenges/ScoreBans.hpp"
#include "client/menus/challenges/WatchChallenge.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/AnalyticsFactory.hpp"
#include "core/level/LevelQuestions.hpp"
#include "core/multiplayer/SingleGameMessages.hpp"
#include "engine/net/Http.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(WeeklyHighscoreMenu);

// A row of the leaderboard. It only shows the rank until its score has arrived.
class HighscoreEntry : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, backgroundImage),  // marks the player's own row
                     (Engine::Child<Engine::Image>, medal), (Engine::Child<Engine::Image>, laurel),
                     (Engine::Child<Engine::Label>, rank), (Engine::Child<Engine::Button>, profile),
                     (Engine::Child<Engine::Label>, username), (Engine::Child<Engine::Label>, depth),
                     (Engine::Child<Engine::Label>, money), (Engine::Child<Engine::Button>, replayButton),
                     (Engine::Child<Engine::Button>, banButton),
                     // the colours of the texts: of every second row, of the others, and of the player's own
                     (Engine::Color, evenColor), (Engine::Color, unevenColor), (Engine::Color, currentPlayer),
                     (Engine::Color, moneyColor))

    void ShowRank(int ranking) { Init(ranking, false); }

    // Leaves replayButton and banButton hidden, as Init does, because they depend on the challenge
    // and the user. ShowScores decides about them afterwards.
    void ShowScore(int ranking, const Multiplayer::Models::PlayerScore& score) {
        Init(ranking, score.UserID == MultiplayerManager::Instance()->Session.UserID);
        profile->GetNode().SetActive(true);
        username->Text = GetScorerName(score);
        money->Text = FormatMoney(score.Score);
        // A depth of 0 leaves the text empty, since Init has just cleared it.
        if (score.Depth != 0) depth->Text = FormatDepth(score.Depth / UnitsPerMetre);
    }

private:
    // Puts the row into a complete starting state, so that nothing remains from the rank or score
    // it showed before. `ranking` starts at 1: a 0 would count as a medal place and make Places.at
    // throw.
    void Init(int ranking, bool isPlayer) {
        constexpr std::array Places{"first", "second", "third"};
        const bool hasMedal = ranking <= static_cast<int>(Places.size());
        // Odd ranks get evenColor because rows are counted from 0: rank 1 is row 0. The player's
        // own colour takes precedence over both.
        const Engine::Color color = isPlayer ? currentPlayer : ranking % 2 == 1 ? evenColor : unevenColor;
        for (const auto& text : {rank, username, depth}) text->Tint = color;
        money->Tint = isPlayer ? currentPlayer : moneyColor;
        for (const auto& text : {username, depth, money}) text->Text.clear();
        rank->Text = FormatAmount(ranking);
        backgroundImage->SetActive(isPlayer);
        for (const auto& image : {medal, laurel}) image->GetNode().SetActive(hasMedal);
        for (const auto& button : {profile, replayButton, banButton}) button->GetNode().SetActive(false);
        auto& replay = replayButton->GetNode().Require<Engine::Image>();
        const auto picture = [&](const std::string& name) { return GetApp().Resources.GetSprite("board/" + name); };
        // A white tint keeps the medal pictures in their own colours, while the plain picture
        // takes the colour of the row's text.
        replay.Tint = hasMedal ? Engine::Color{1, 1, 1, 1} : color;
        replay.Picture = picture("replay");
        // Places has names for three ranks, so rank 4 and beyond must leave before the lookup.
        if (!hasMedal) return;
        const std::string place = Places.at(static_cast<size_t>(ranking - 1));
        medal->Picture = picture("medal_" + place);
        laurel->Picture = picture("laurel_" + place);
        replay.Picture = picture("replay_" + place);
    }
};
ENGINE_COMPONENT(HighscoreEntry);

// Bounds for a single request of challenges. Browsing uses the smaller one; returning to an old
// challenge may need more, and is split into several requests above the larger one.
constexpr int ChallengesAtOnce = 10, MostAtOnce = 100;

// Any tab other than MY_SCORE and TOP_SCORE ends at friendsTab, so a new tab needs its own case
// here.
static Engine::Toggle& GetToggle(const WeeklyHighscoreMenu& menu, LeaderBoardTab tab) {
    return tab == LeaderBoardTab::MY_SCORE    ? *menu.myScoreTab
           : tab == LeaderBoardTab::TOP_SCORE ? *menu.topTab
                                              : *menu.friendsTab;
}

void WeeklyHighscoreMenu::Created() {
    Listen(leftButtonChallenge->Clicked, &WeeklyHighscoreMenu::PrevChallenge);
    Listen(rightButtonChallenge->Clicked, &WeeklyHighscoreMenu::NextChallenge);
    Listen(leftButtonHighscore->Clicked, &WeeklyHighscoreMenu::PrevHighscorePage);
    Listen(rightButtonHighscore->Clicked, &WeeklyHighscoreMenu::NextHighscorePage);
    for (const auto tab : {LeaderBoardTab::MY_SCORE, LeaderBoardTab::TOP_SCORE, LeaderBoardTab::FRIENDS_SCORE}) {
        Listen(GetToggle(*this, tab).Changed, [this, tab](auto&, bool isOn) {
            // Ignores the tab that is switched off, which would otherwise select itself again.
            // MY_SCORE opens on the page with the player's own score, the others on their first
            // page.
            if (isOn) ShowTab(tab, tab == LeaderBoardTab::MY_SCORE ? OwnPage : 0);
        });
    }
    // The administrator's switches take effect with the next request.
    Listen(showBannedScoresOnly->Changed, [this] { totalAmountOfEntries = -1; });
    Listen(back->Clicked, [this] { GetNode().SetActive(false); });
    Listen(closeProfile->Clicked, [this] { profileMenu->SetActive(false); });
    Listen(MultiplayerManager::Instance()->ChangeLoginEvent, [this](auto&, bool isLoggedIn) {
        if (!isLoggedIn) GetNode().SetActive(false);
    });
}

void WeeklyHighscoreMenu::Enabled() {
    const MultiplayerManager& server = *MultiplayerManager::Instance();
    // The page from which the player has watched a recording, if there is one.
    const auto place = SceneSwitcher::Instance()->HandOver.PreReplayMenuState.TakeIf(
        [](const PreReplayMenuState& from) { return from.IsFromLeaderboard(); });
    // No challenge is chosen from here until LoadChallenges has its answer. With the index at -1,
    // ShowTab below selects the tab without requesting scores, and ShowArrows and ShowPager hide
    // their buttons.
    availableChallenges.clear();
    currentChallengeIndex = -1;
    // Both counters rise, since answers about challenges as well as scores may still be under way
    // from the last time the menu was open.
    ++openings;
    ++visits;
    moreChallengesAvailable = true;
    ShowTab(place ? place->leaderBoardTab : LeaderBoardTab::TOP_SCORE, 0);
    friendsTab->GetNode().SetActive(false);  // for other editions
    myScoreTab->GetNode().SetActive(server.LoggedIn());
    profileMenu->SetActive(false);
    titleLabel->Text = "<align=center>" + Localization::GetString("wait_load");
    for (const auto& picture : {areaImage, areaImageLeft, areaImageRight}) picture->GetNode().SetActive(false);
    noScoreText->Text = "";
    entryContainer->Show(0, {});
    loadingOverlay->SetActive(false);
    ShowArrows();
    ShowPager();
    // The number wanted is one more than the remembered index: index 34 needs 35 challenges.
    LoadChallenges(place ? place->leaderBoardChallengeIndex + 1 : 0, place);
}

// ---- Choosing a challenge

void WeeklyHighscoreMenu::LoadChallenges(int wanted, const std::optional<PreReplayMenuState>& place) {
    // Continues the list behind what is already known. Starting from an empty list, wanted = 251
    // leads to requests for 100, 100 and 51 challenges as long as the answers are full. With
    // wanted = 0 the difference is never positive, and the clamp raises it to 10.
    const int known = static_cast<int>(availableChallenges.size());
    const int limit = std::clamp(wanted - known, ChallengesAtOnce, MostAtOnce);
    requestActive = true;
    const auto ifOpen = IfUnchanged(openings);
    // The flag is cleared in Finally, ahead of Then, because Then may call LoadChallenges again,
    // which sets it for the next request.
    MultiplayerManager::Instance()
        ->Ask(Endpoints::GetChallenges, {{"offset", std::to_string(known)}, {"limit", std::to_string(limit)}})
        .Finally(this, ifOpen([this] { requestActive = false; }))
        .Then(this, ifOpen([=, this](const std::vector<Models::GetChallenge>& more) {
                  availableChallenges.insert(availableChallenges.end(), more.begin(), more.end());
                  // A shorter answer than requested marks the end of the list. If the list ends
                  // exactly with a full answer, one more request returns nothing and settles it.
                  moreChallengesAvailable = static_cast<int>(more.size()) == limit;
                  const int count = static_cast<int>(availableChallenges.size());
                  if (moreChallengesAvailable && count < wanted) return LoadChallenges(wanted, place);
                  // A challenge is already on screen, so this answer belongs to a request made
                  // while browsing. Choosing a challenge here would take the player away from
                  // their page; only the arrows need an update.
                  if (currentChallengeIndex >= 0) return ShowArrows();
                  if (!place || place->leaderBoardChallengeIndex >= count) return SetCurrentChallenge(0);
                  // SetCurrentChallenge turns to a default page and ShowTab at once to the
                  // remembered one. Both raise `visits`, so the first wait is dropped and only the
                  // second leads to a request. The profile comes last because OpenProfile records
                  // the page that is current by then.
                  SetCurrentChallenge(place->leaderBoardChallengeIndex);
                  ShowTab(place->leaderBoardTab, place->leaderBoardPage);
                  if (place->type == MenuReplayState::PROFILE_MENU)
                      OpenProfile(place->profileUserID, place->profileUserName);
              }))
        .Catch(this, ifOpen([this](const std::exception& error) {
                   // Reports the error only if no challenge is shown yet. Otherwise, the request is repeated when the
                   // player continues to browse.
                   if (currentChallengeIndex < 0) DisplayRefusal(error);
               }));
}

// Indexes outside the list are ignored, so the arrow handlers need no check of their own, and an
// empty list leaves no challenge chosen. The row count belongs to the previous challenge and must
// be forgotten before ShowTab, which draws the ranks from it.
void WeeklyHighscoreMenu::SetCurrentChallenge(int index) {
    constexpr int Ahead = 5;  // more challenges are loaded when the player gets this close to the end of the list
    const int count = static_cast<int>(availableChallenges.size());
    if (index < 0 || index >= count) return;
    currentChallengeIndex = index;
    const Models::GetChallenge& challenge = availableChallenges[static_cast<size_t>(index)];
    ShowTitle(challenge);
    // With 10 challenges loaded, index 6 is the first that exceeds 10 - 5. Without the check of
    // requestActive, a second request would use the same offset and add the same challenges twice.
    if (moreChallengesAvailable && !requestActive && index > count - Ahead) LoadChallenges(0, {});
    ShowArrows();
    totalAmountOfEntries = -1;
    ShowTab(currentTab, currentTab == LeaderBoardTab::MY_SCORE ? OwnPage : 0);
}

// Shows a single day between two pictures of the area, and the first and last day of longer challenges beside one.
void WeeklyHighscoreMenu::ShowTitle(const Models::GetChallenge& challenge) {
    // Converts both dates to the player's time zone, with the difference that applies at the start.
    const std::time_t start = challenge.startDate().UnixSeconds();
    // tm_gmtoff is in seconds: two hours ahead of UTC it is 7200, and a start at 23:00 UTC falls
    // on the next day. Using one shift for both dates keeps the challenge's length, even if the
    // clocks change in between.
    std::tm local{};
    localtime_r(&start, &local);
    const int64_t shift = local.tm_gmtoff * DateTime::TicksPerSecond;
    const ReplayInfo info = DescribeChallenge("", {challenge.StartDate + shift}, {challenge.EndDate + shift});
    const std::string first = ReplayInfo::FormatDay(info.challengeStartTime);
    // The tiny line height puts the last day on the same line as the first, but at the right edge.
    // The closing 1em restores the normal height.
    titleLabel->Text = info.LastsOneDay()
                           ? "<align=center>" + first
                           : first + "<line-height=0.001>\n<align=right>" + info.GetLastDay() + "<line-height=1em>";
    const std::string picture = "area/" + challenge.Province;
    const bool hasPicture = GetApp().Resources.HasSprite(picture);
    for (const auto& image : {areaImage, areaImageLeft, areaImageRight}) {
        // The comparison selects the two side pictures for a single day and areaImage otherwise.
        // If the province has no sprite, all three stay hidden.
        image->GetNode().SetActive(hasPicture && info.LastsOneDay() == (image != areaImage));
        if (hasPicture) image->ShowSprite(picture);
    }
}

void WeeklyHighscoreMenu::ShowArrows() {
    // Right leads to newer challenges at lower indexes, left to older ones. At the last loaded
    // challenge the left arrow disappears until LoadChallenges has added more and calls this
    // again.
    rightButtonChallenge->GetNode().SetActive(currentChallengeIndex > 0);
    leftButtonChallenge->GetNode().SetActive(currentChallengeIndex >= 0 &&
                                             currentChallengeIndex + 1 < static_cast<int>(availableChallenges.size()));
}

// ---- Choosing scores

void WeeklyHighscoreMenu::ShowTab(LeaderBoardTab tab, int wantedPage) {
    // The known row count is that of the old tab. Turning pages within a tab keeps it, which saves
    // a request.
    if (tab != currentTab) totalAmountOfEntries = -1;
    currentTab = tab;
    for (const auto one : {LeaderBoardTab::MY_SCORE, LeaderBoardTab::TOP_SCORE, LeaderBoardTab::FRIENDS_SCORE}) {
        GetToggle(*this, one).On = one == tab;
    }
    // Before a challenge is chosen there is nothing to request, so only the toggles change.
    if (currentChallengeIndex >= 0) TurnPage(wantedPage);
}

// Shows another page. If the player turns pages quickly, only the last one is requested.
void WeeklyHighscoreMenu::TurnPage(int wantedPage) {
    constexpr float LoadingTime = 0.2f;
    page = std::max(wantedPage, OwnPage);
    loadingOverlay->SetActive(true);
    ShowRanks();
    // Must rise before IfUnchanged reads it below. That way the new wait stays valid, while
    // earlier waits and requests are dropped.
    ++visits;
    PromiseTimer::Instance()->WaitFor(LoadingTime).Then(this, IfUnchanged(visits)([this] { RequestScores(); }));
}

void WeeklyHighscoreMenu::Reload() {
    if (currentChallengeIndex < 0) return;
    // A ban can change the number of rows, so they are counted again. If the player's own page is
    // still being looked up, `page` is negative and the first page is loaded instead.
    totalAmountOfEntries = -1;
    TurnPage(std::max(page, 0));
}

void WeeklyHighscoreMenu::RequestScores() {
    const auto ifShown = IfUnchanged(visits);
    // The count and the page are requested side by side and may arrive in either order, so both
    // answers update the pager. If the count fails, it stays unknown and the next page turn asks
    // again.
    if (totalAmountOfEntries == -1) {
        RequestRowCount()
            .Then(this, ifShown([this](const Models::RowCount& rows) {
                      totalAmountOfEntries = rows.Count;
                      ShowPager();
                  }))
            .Catch(this, [](const std::exception&) {});  // no message here: the page shows the error
    }
    RequestPage()
        .Finally(this, ifShown([this] { loadingOverlay->SetActive(false); }))
        .Then(this, ifShown([this](const Page& answer) { ShowScores(answer); }))
        .Catch(this, ifShown([this](const std::exception& error) { ShowFailure(error); }));
}

Engine::Promise<WeeklyHighscoreMenu::Page> WeeklyHighscoreMenu::RequestPage() const {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    // Page 3 starts at offset 30. OwnPage is sent as -1, and the answer then says which page it
    // is.
    const int offset = page < 0 ? OwnPage : page * ENTRIES_PER_PAGE;
    Multiplayer::Parameters which{
        {"challenge", std::to_string(availableChallenges[static_cast<size_t>(currentChallengeIndex)].Id)},
        {"offset", std::to_string(offset)},
        {"limit", std::to_string(ENTRIES_PER_PAGE)}};
    if (currentTab == LeaderBoardTab::MY_SCORE) return server.Ask(Endpoints::GetMyNearScores, which);
    // The other endpoints return bare scores, so the page is added here. It is copied at the time
    // of the request, because the member may have changed when the answer arrives.
    const auto asPage = [shown = page](const std::vector<Models::PlayerScore>& scores) { return Page{scores, shown}; };
    if (currentTab == LeaderBoardTab::FRIENDS_SCORE)
        return server.Ask(Endpoints::GetFriendScores, which).Then(Engine::NoOwner, asPage);
    if (showBannedScoresOnly->On) which.emplace_back("banned", "True");
    return server.Ask(Endpoints::GetTopScores, which).Then(Engine::NoOwner, asPage);
}

Engine::Promise<Models::RowCount> WeeklyHighscoreMenu::RequestRowCount() const {
    Multiplayer::Parameters which{
        {"challenge", std::to_string(availableChallenges[static_cast<size_t>(currentChallengeIndex)].Id)}};
    const bool isTop = currentTab == LeaderBoardTab::TOP_SCORE;
    // This filter must match the one in RequestPage, or the pager would count other rows than
    // those shown.
    if (isTop && showBannedScoresOnly->On) which.emplace_back("banned", "True");
    const auto& endpoint = isTop                                         ? Endpoints::GetTopScoresNumRows
                           : currentTab == LeaderBoardTab::FRIENDS_SCORE ? Endpoints::GetFriendScoresNumRows
                                                                         : Endpoints::GetMyScoresNumRows;
    return MultiplayerManager::Instance()->Ask(endpoint, which);
}

// Shows the ranks at once, while the scores are still being loaded.
void WeeklyHighscoreMenu::ShowRanks() {
    noScoreText->Text = "";
    // With 47 entries, page 4 gets 7 rows with the ranks 41 to 47. An unknown count gives a
    // negative difference, which the clamp turns into no rows. The player's own page also starts
    // without rows, as its ranks aren't known yet.
    const int count = page < 0 ? 0 : std::clamp(totalAmountOfEntries - page * ENTRIES_PER_PAGE, 0, ENTRIES_PER_PAGE);
    entryContainer->Show(static_cast<size_t>(count),
                         [first = page * ENTRIES_PER_PAGE + 1](Engine::ListRow& row, size_t i) {
                             row.Get<HighscoreEntry>(".").ShowRank(first + static_cast<int>(i));
                         });
    ShowPager();
}

void WeeklyHighscoreMenu::ShowScores(const Page& answer) {
    const MultiplayerManager& server = *MultiplayerManager::Instance();
    const Versions& versions = *Versions::Instance();
    // Replaces OwnPage with the real page, which ShowPager and GetPlace need.
    page = answer.Page;
    // Other players' recordings are only available after the player's own attempt.
    const bool mayWatch = currentChallengeIndex > 0 || server.HasSubmittedChallenge || server.UserIsAdmin();
    const bool mayBan = currentTab == LeaderBoardTab::TOP_SCORE && showBanButtons->On && server.UserIsAdmin();
    if (answer.Scores.empty() && page == 0) {
        const auto& shown = availableChallenges[static_cast<size_t>(currentChallengeIndex)];
        const bool isOver = shown.EndDate <= DateTime::Now().Ticks;
        noScoreText->Text = Localization::GetString(isOver ? "weekly_noscores_over" : "weekly_noscores");
    }
    entryContainer->Show(answer.Scores.size(), [=, this, &versions](Engine::ListRow& row, size_t i) {
        const Models::PlayerScore& score = answer.Scores[i];
        // Row 3 of page 2, both counted from 0, has rank 24.
        const int rank = answer.Page * ENTRIES_PER_PAGE + static_cast<int>(i) + 1;
        auto& entry = row.Get<HighscoreEntry>(".");
        entry.ShowScore(rank, score);
        // Has to follow ShowScore, which hides both buttons.
        entry.replayButton->GetNode().SetActive(mayWatch && versions.Plays(score.ReplayVersion));
        entry.banButton->GetNode().SetActive(mayBan);
        // The handlers keep copies of the score, because they run after this answer is gone.
        row.Listen(entry.replayButton->Clicked, [this, score] { LoadHighscoreReplay(score); });
        row.Listen(entry.banButton->Clicked,
                   [this, rank, score] { ShowReplayBanDialog(this, rank, score, [this] { Reload(); }); });
        row.Listen(entry.profile->Clicked, [this, score] {
            AnalyticsFactory::Instance()->CustomEvent("open_player_profile_other", "location", "leaderboard");
            OpenProfile(score.UserID, GetScorerName(score));
        });
    });
    ShowPager();
}

void WeeklyHighscoreMenu::ShowFailure(const std::exception& error) {
    const auto* refusal = dynamic_cast<const Engine::HttpError*>(&error);
    // This refusal means that the player has no score in the challenge. It becomes a text in place
    // of the rows, while other failures go to DisplayRefusal.
    if (!refusal || refusal->Response.Body != "challenge_not_submitted_score") return DisplayRefusal(error);
    entryContainer->Show(0, {});
    noScoreText->Text = Localization::GetString("weekly_you_have_no_score");
}

void WeeklyHighscoreMenu::ShowPager() {
    // On page 4 of 47 entries, first is 40 and last is 47: the text shows 41 to 47, and the right
    // arrow is hidden. An unknown count makes last -1 too, which hides the right arrow and the
    // text.
    const int first = page * ENTRIES_PER_PAGE, last = std::min(first + ENTRIES_PER_PAGE, totalAmountOfEntries);
    const bool isKnown = page >= 0 && currentChallengeIndex >= 0;
    leftButtonHighscore->GetNode().SetActive(isKnown && page > 0);
    rightButtonHighscore->GetNode().SetActive(isKnown && last < totalAmountOfEntries);
    const auto number = [](int value) { return FormatAmount(value); };
    pageText->Text = isKnown && totalAmountOfEntries > ENTRIES_PER_PAGE
                         ? Localization::GetString("weekly_page", {"first", number(first + 1), "last", number(last),
                                                                   "count", number(totalAmountOfEntries)})
                         : "";
}

// ---- Actions of a row

PreReplayMenuState WeeklyHighscoreMenu::GetPlace() const {
    return PreReplayMenuState::LeaderBoardMenuState(currentTab, page, currentChallengeIndex);
}

void WeeklyHighscoreMenu::LoadHighscoreReplay(const Models::PlayerScore& score) {
    const Models::GetChallenge& challenge = availableChallenges[static_cast<size_t>(currentChallengeIndex)];
    WatchChallenge(*this, challenge.Id, score.UserID,
                   DescribeChallenge(GetScorerName(score), challenge.startDate(), challenge.endDate()), GetPlace());
}

void WeeklyHighscoreMenu::OpenProfile(int userID, const std::string& name) {
    profileMenu->SetActive(true);
    // The profile receives the current place before it shows the player. When LoadChallenges
    // reopens a profile, this is the page that it has just restored.
    profilePage->Board = GetPlace();
    profilePage->ShowPlayer(userID, name);
}

}  // namespace Gushmere::Client
