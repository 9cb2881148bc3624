#pragma once
#include "client/foundation/widgets/HeldPress.hpp"
#include "client/level/LessonLocks.hpp"
#include "client/level/LevelView.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/motion/Particles.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Wheel.hpp"

namespace Gushmere::Client {

// A buyer at the surface: the house with its price sign, the wheel that assigns wagons, and the switch between oil and
// petrol if available. CompanyDealButton handles the buyer's contracts.
class UICompanyScript : public LevelView<Company> {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Figure>, figure), (Engine::Child<Engine::Label>, priceText),
                     (Engine::Child<Engine::Image>, product), (Engine::Child<Engine::Wheel>, wagonWheel),
                     (Engine::Child<Engine::Button>, wagonUp), (Engine::Child<Engine::Button>, wagonDown),
                     (Engine::Child<Engine::Button>, switchProduct), (Engine::Child<Engine::Node>, switchTip),
                     (Engine::Child<Engine::Node>, board), (Engine::Child<Engine::Node>, controls),
                     (Engine::Child<Engine::Node>, mouseScrollIconParent), (Engine::Child<Engine::Node>, offer),
                     (Engine::Child<Engine::Node>, companyPipe), (Engine::Child<Engine::Node>, gasSign),
                     (Engine::Child<Engine::Node>, lockedImage), (Engine::Child<Engine::Particles>, coins),
                     (float, flashDuration, 0.1f))  // half a period of the flashing, in seconds

    void Update() override;
    void Disabled() override;
    void AddWagon() { Assign(Level::WagonCompanyAction::More); }
    void RemoveWagon() { Assign(Level::WagonCompanyAction::Less); }
    bool IsLeft() const { return Shown().Position < Fix32::Zero(); }
    // Returns the buyer's id in content/guys.json.
    const char* GetBuyer() const { return IsLeft() ? "buyer_left" : "buyer_right"; }
    bool IsDragging() const { return isDragging; }
    // Returns how many wagons have been moved after holding a button for this many seconds.
    static int WagonAssignedAfterTime(float seconds) { return HeldPress::CountSteps(seconds); }
    static std::string FindOpeningDay(const Level& level, const Company& buyer);
    // Returns the price as shown on the sign, truncated to two decimals.
    static std::string GetPriceText(Fix32 price);

protected:
    void Bound() override;

private:
    void ShowHouse();
    void ShowProduct();
    bool TakesInput() const { return !GetLevel().IsReplay && !LessonLocks::Of(GetScene()).Any(&LessonLock::Wagons); }
    bool IsLocked() const { return IsBoardedUp(GetLevel().Data(), Shown()); }
    void Assign(Level::WagonCompanyAction action);
    void AssignUpTo(int count);
    void Press(Level::WagonCompanyAction action);
    void UpdateWheel();
    void TurnByMouseWheel();
    void UpdateGas();
    void UpdateBuyer();
    void BeginChange();
    void CountEarnings(Fix32 money);
    void ShowEarnings();

    HeldPress press;  // the button for more or fewer wagons, while it is held
    float coinsDue = 0;
    double soldAt = -100, earned = 0, earnsSince = 0;
    double wagonsHeardAt = -1;  // wagons that change their buyer in the same frame make a single sound
    bool isDragging = false;
    int wheelShows = -1;
    float notches = 0;  // how far the mouse wheel was turned since the last wagon
    Engine::VoiceId gasVoice = 0, changeVoice = 0;
};

}  // namespace Gushmere::Client
