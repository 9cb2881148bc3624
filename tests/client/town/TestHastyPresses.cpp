#include <map>
#include <random>

#include "client/foundation/widgets/AuctionScroll.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/screens/underground/ArtifactUI.hpp"
#include "client/town/cards/InventionScroll.hpp"
#include "client/town/cards/MainStreetTenant.hpp"
#include "client/town/cards/TenantCards.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "engine/text/Label.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/OnlineGame.hpp"
#include "tests/client/TownGame.hpp"
#include "tests/client/journeys/Fingers.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// Simulates a player who presses whatever looks available, at random moments, and sometimes twice. A press is lost if
// nothing changes on the screen afterwards.
template <class Game>
struct HastyPlayer : Fingers<Game> {
    using Game::App;
    using Game::Hand;
    using Game::Street;

    template <class... Args>
    explicit HastyPlayer(unsigned seed, const Args&... args) : Fingers<Game>(args...), random(seed) {}

    int Any(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    float Between(float a, float b) { return a + (b - a) * static_cast<float>(Any(1000)) / 1000; }
    bool IsInTown() {
        auto* town = App.FindScene("town");
        return town && town->IsActive() && !town->IsClosing();
    }

    // Presses something up to `count` times. Stops when the player leaves the town.
    void Press(int count) {
        for (int i = 0; i < count && IsInTown(); ++i) {
            Hand.Wait(Any(3) ? Between(0, 1) : Between(1, 4));
            const auto things = FindThings();
            if (things.empty()) continue;
            const Engine::Handle<Engine::Touchable> thing =
                *things[static_cast<size_t>(Any(static_cast<int>(things.size())))];
            Hand.Wait(Between(0.3f, 0.8f));  // the player's reaction time
            if (!IsInTown() || !thing || !IsOffered(*thing)) continue;
            const std::string path = thing->GetNode().GetPath();
            const auto* house = thing->GetNode().Get<MainStreetBuilding>();
            const BuildingType type = house && house->IsConstructed() ? house->type : BuildingType::NONE;
            const Engine::PixelPoint at = *App.Pointers.FindVisibleCentre(thing->GetNode());
            const std::string before = Look();
            story = path + " while " + before.substr(0, before.find('\n'));
            ++Pressed;
            Hand.Click(at);
            const int gap = Any(4) == 0 ? 1 + Any(5) : -1;
            bool hasChanged = false;
            for (int step = 0; step < (house ? 40 : 8) && !hasChanged; ++step) {
                if (step == gap) Hand.Click(at);  // a double click
                hasChanged = Look() != before;
                Hand.Wait(0.1f);
            }
            if (!hasChanged) Lost.push_back(story);
            if (type != BuildingType::NONE && Any(2) && IsInTown()) CheckVisit(type);
        }
    }

    int Pressed = 0;
    std::vector<std::string> Lost;

private:
    std::vector<Engine::Touchable*> FindThings() {
        std::vector<Engine::Touchable*> found;
        for (Engine::Scene* scene : App.GetScenes()) {
            if (!scene->IsActive()) continue;
            for (auto* one : scene->GetRoot().GetAllBelow<Engine::Touchable>()) {
                if (IsOffered(*one)) found.push_back(one);
            }
        }
        return found;
    }
    bool IsOffered(const Engine::Touchable& one) {
        return one.GetNode().IsActiveInScene() && one.Clicked && this->IsOnTop(one) && !IsIdle(one);
    }
    // Returns whether a press has no effect that this test can see, for example because it only plays a sound or
    // repeats an explanation.
    bool IsIdle(const Engine::Touchable& one) {
        const Engine::Node& node = one.GetNode();
        const auto* house = node.Get<MainStreetBuilding>();
        const Engine::Node* selected = node.Find("selected");
        const auto* card = node.GetId() == "card" ? node.GetInParents<MainStreetTenant>() : nullptr;
        const bool isMachine = card && TownState::Now()->GetUserOf(card->GetTenant()) < 0;
        const bool isSilent = std::ranges::count(Silent, node.GetId()) > 0 || node.Get<ArtifactUI>() || isMachine;
        const bool isClosed =
            (house && TownState::Now()->AwaitsTrain()) || (node.Get<Jill>() && !Street().IsWagonOpen());
        const bool isExplained = house && !house->IsConstructed() && Street().guyManager->HasActivePanel();
        const bool isOpen = house                      ? house->type == Street().activePanel || isExplained
                            : node.Get<Jill>()         ? Street().GetJill()->IsPanelOpen()
                            : node.GetId() == "scroll" ? Street().cards->IsReading()
                                                       : selected && selected->IsActive();
        return isSilent || isClosed || isOpen || (node.Get<ButtonTip>() && ButtonTipBox::IsOpen(App));
    }
    // Describes everything on the screen that a press may change.
    std::string Look() {
        if (!IsInTown()) return "away";
        MainStreet& street = Street();
        std::string seen = "open " + NameOf(street.activePanel) + ", guy " +
                           (street.guyManager->HasActivePanel() ? "active" : "none") + ", speech " +
                           (street.guyManager->IsPanelOpen() ? street.guyManager->guyPanel->Dialog->Text : "") +
                           (street.GetJill()->IsPanelOpen() ? ", asked" : "") +
                           (street.GetOpenScreen() ? ", screen " + street.GetOpenScreen()->GetNode().GetId() : "") +
                           "\n";
        for (const auto& [type, name, kind, thanks] : Campaign::TownBuildings)
            seen += street.IsAwaited(type) ? '1' : '0';
        for (const auto* one : street.GetNode().GetAllBelow<AuctionScroll>()) seen += one->isOpen() ? '1' : '0';
        for (const auto* one : street.panel->GetNode().GetAllBelow<Engine::Button>()) {
            const Engine::Node* mark = one->GetNode().Find("selected");
            if (mark) seen += mark->IsActive() ? '1' : '0';
        }
        for (int i = 0; i < street.cards->GetCount(); ++i)
            seen += street.cards->GetCard(i).scroll->IsOpen() ? '1' : '0';
        std::vector<Engine::Scene*> scenes = App.GetScenes();
        scenes.push_back(&App.GetOverlay());
        for (Engine::Scene* scene : scenes) {
            for (const auto* one : scene->GetRoot().GetAllBelow<Engine::Label>()) {
                if (scene->IsActive() && one->GetNode().IsActiveInScene()) seen += one->Text + '\n';
            }
        }
        return seen;
    }
    void CheckVisit(BuildingType type) {
        MainStreet& street = Street();
        for (int i = 0; i < 60; ++i) {
            if (!IsInTown() || street.panel->IsShowing(type) || street.GetOpenScreen()) return;
            Hand.Wait(0.1f);
        }
        Lost.push_back("no visit after " + story + " -> " + Look().substr(0, 200));
    }

    // Objects on which a press may have no visible effect. The last three belong to screens that wait for a server,
    // which doesn't answer in this test.
    static constexpr std::string_view Silent[]{"ground",
                                               "strings",
                                               "needle",
                                               "slider",
                                               "window",
                                               "cup",
                                               "stampRoot",
                                               "upgradeRoot",
                                               "copyFriendCodeButton",
                                               "sendFriendRequestButton",
                                               "toMenuButton"};
    std::mt19937 random;
    std::string story;
};

}  // namespace

TEST_CASE("Every press in town has an effect, at any moment") {
    const unsigned first = ReadNumber("LIFE", 1), count = ReadNumber("LIVES", 1);
    int pressed = 0;
    std::map<std::string, int> lost;
    const auto press = [&](auto& player, const std::string& where) {
        player.OpenTown();
        player.Press(30);
        pressed += player.Pressed;
        for (const std::string& one : player.Lost) ++lost[where + ": " + one];
    };
    for (const int year : {1, 2, 3, 5, 9}) {
        for (unsigned life = first; life < first + count; ++life) {
            const unsigned seed = life * 100 + static_cast<unsigned>(year);
            for (const char* campaign : {"gushmere", "vantrel", "underground"}) {
                for (const bool hasPlayed : {false, true}) {
                    HastyPlayer<TownGame> player(seed, campaign);
                    Settings::ShowTutorials.Set(true);
                    player.Data().Occasion = year;
                    if (life % 2) player.Player().CurrentEstateID = 0;
                    player.Scenes.HandOver.Town = {.HasPlayed = hasPlayed && year > 1};
                    press(player, campaign + std::to_string(year));
                }
            }
            if (year == 1) continue;
            HastyPlayer<OnlineGame> player(seed, year);
            press(player, "online" + std::to_string(year));
        }
    }
    std::string all;
    for (const auto& [what, times] : lost) all += std::to_string(times) + " x " + what + "\n";
    MESSAGE(lost.size() << " kinds of " << pressed << " presses lost\n" << all);
    // Allows for a few presses that this test can't judge, such as one on the land that was already chosen.
    CHECK(static_cast<int>(lost.size()) <= 1 + pressed / 200);
}
