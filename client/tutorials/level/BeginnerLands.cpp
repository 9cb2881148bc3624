#include "client/tutorials/level/BeginnerLands.hpp"

#include <algorithm>

#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/PlacementMode.hpp"
#include "client/tutorials/level/FirstLand.hpp"
#include "client/tutorials/level/SecondLand.hpp"

namespace Gushmere::Client {

using namespace Engine;

// The lesson of the third land, which is leased for half a year. Explains the second buyer and the valve below a rig.
class ThirdLand : public Lesson {
protected:
    // Guides the player through the third land. Players who return to it only hear the explanations that they haven't
    // finished.
    Engine::Routine Teach() override {
        const LevelData& land = GetLevel().Data();
        if (!HasHeardText("tut_company_right")) {
            PointWithoutTask(Button("calendar"));
            Say("william", "tut_year_half");
            co_await Answer();
            PointWithoutTask(GamePosition(land.Companies[1].Position, Fix32(-30)));
            Say("buyer_right", "tut_company_right");
            co_await Answer();
            Learn("tut_company_right");
        }
        SuspendLesson();
        if (HasHeardText("tut_close_valve_4")) co_return;
        // Waits for a rig and its first finished pipe, because closing a valve makes more sense when there is oil
        // behind it. If the player doesn't start a pipe, the lesson only waits for a short time.
        co_await Until([&] { return !land.Rigs.Empty(); });
        const int built = land.CurrentTick;
        co_await Until([&] {
            constexpr double Patience = 12;
            const auto pipes = GetConnectedPipes(land.Rigs[0].Elbow());
            if (!pipes.empty()) return std::ranges::any_of(pipes, &Pipe::Done);
            return (land.CurrentTick - built) * GetLevel().Config().TickDelay.Double() > Patience;
        });
        co_await Turn(Pause);
        Routine valve = TryValve();
        co_await valve;
        Learn("tut_close_valve_4");
    }

private:
    Engine::Routine TryValve() {
        constexpr float Reach = 15;  // half the width of the area that stays clickable, in game units
        Elbow& joint = GetLevel().Data().Rigs[0].Elbow();
        const GamePosition place = joint.Position;
        const double price = GetLevel().Config().ElbowWrapPrice.Double();
        SpeakNear(place);
        Pointer().Mark(place, 10);
        Say("mayor", "tut_close_valve_1");
        co_await Answer();

        PlacementMode::Of(GetScene()).End();
        CameraController& camera = CameraController::Of(GetScene());
        // Moves the view sideways, so that the speech doesn't cover the place that the player should click.
        const float aside = place.I > Fix32::Zero() ? -11 : 11;
        camera.ZoomIn(ToWorld({place.I, Fix32(10)}) + Vec2{aside, 2});
        LessonLocks::Held locked = LessonLocks::Of(GetScene()).Hold({.Pipes = true, .View = true, .Prices = true});
        Say("mayor", "tut_close_valve_2", Talk::Waits);
        co_await Until([&] { return !camera.isZooming; });  // otherwise, the joint would move away under the finger
        Ask({.Where = [place] { return LessonSpot(place); },
             .Gesture = "Hold",
             .Reach = Reach,
             .Price = [price] { return price; },
             .IsFree = true});
        co_await Until([&] { return joint.Closed; });
        Cheer();
        Say("mayor", "tut_close_valve_3", Talk::Waits);
        co_await Until([&] { return !joint.Closed; });
        Cheer();
        EndStep();
        locked = {};
        SayText("mayor", Localization::GetString("tut_close_valve_4", {"price", FormatPrice(price)}));
        co_await Answer();
        if (camera.isZoomedIn) camera.ZoomOut();
    }
};

// The lesson of the fourth land, which is leased for a whole year. Explains how to return the remaining months for a
// refund.
class FourthLand : public Lesson {
protected:
    Engine::Routine Teach() override {
        constexpr int FullYear = 12;
        std::vector<const char*> news{"tut_withdraw"};
        if (GetLevel().Data().LastMonth == FullYear) news.insert(news.begin(), "tut_year_full");
        for (const char* words : news) {
            if (HasHeardText(words)) continue;
            PointWithoutTask(Button("calendar"));
            Say("william", words);
            co_await Answer();
            Learn(words);
        }
        Routine waiting = ShowFastForward();
        co_await waiting;
    }
};

class FirstGasLand : public Lesson {
protected:
    Engine::Routine Teach() override {
        if (HasHeardText("tut_gas")) co_return;
        Say("mayor", "tut_gas");
        co_await Answer();
        Learn("tut_gas");
    }
};

void AddBeginnerLesson(Node& node) {
    constexpr int Gas = 2;  // the index of the area where the lesson about gas takes place
    CampaignManager& campaigns = *CampaignManager::Instance();
    bool& isGuided = LevelScript::Of(node.GetScene()).IsGuided;
    if (campaigns.IsInitialTutorial()) {
        isGuided = true;
        node.Find("skip")->SetActive(true);
        node.Add<FirstLand>();
        return;
    }
    if (!campaigns.CampaignSave || !campaigns.CampaignSave->TutorialData.BeginnerTutorialEnabled) return;
    const int year = campaigns.CampaignData()->Occasion;
    Scene& scene = node.GetScene();
    if (campaigns.IsLeaseReturnLocked()) LessonLocks::Of(scene).LockForLevel({.Lease = true});
    isGuided = year <= 2;  // after that, players search without help
    if (year == 1) node.Add<SecondLand>();
    if (year == 2) node.Add<ThirdLand>();
    constexpr int Fourth = CampaignManager::YearsOfLearning;
    if (year == Fourth || year == Fourth + 1) node.Add<FourthLand>();
    if (year == campaigns.Campaign()->GetFirstOccasionForProvince(Gas)) node.Add<FirstGasLand>();
}

}  // namespace Gushmere::Client
