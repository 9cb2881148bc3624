#include "client/level/LevelScript.hpp"

#include <array>

#include "base/Log.hpp"
#include "client/app/GameKind.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/app/TimeManager.hpp"
#include "client/foundation/looks/GushmereHelper.hpp"
#include "client/foundation/looks/Palettes.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/InputManager.hpp"
#include "client/foundation/running/Scenes.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/UITooltip.hpp"
#include "client/level/PlayedLevel.hpp"
#include "client/publisher/RichPresence.hpp"
#include "client/saves/AchievementManager.hpp"
#include "core/level/Replay.hpp"
#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(LevelScript);

// The names of all landscapes. A level uses the first one that its province's name contains.
constexpr std::array Looks{"island_dlc", "fertile", "desert",  "plains", "valley",
                           "snow",       "island",  "volcano", "cliffs", "deepmode"};

constexpr float TICK_MULT = 1.1f;  // a tick's duration on the screen, as a multiple of the rules' TickDelay
constexpr float FFW_TIME_SCALE = 3, FFW_TIME_SCALE_REPLAY = 5;

LevelScript::LevelScript() = default;
LevelScript::~LevelScript() = default;

void LevelScript::Created() {
    played = std::make_unique<PlayedLevel>(GameKind::Now());  // final now: the loading screen may have changed it
    RegisterSingleton(*this);
    InitLevel();
    GushmereHelper::Of(GetScene()).Config.LevelHalfWidth = level->Config().LevelHalfWidth.Float();
    SetBackgroundForProvince();
    const Palettes& colors = *Palettes::Instance();
    GetScene().Members.Add<LevelTextColors>(LevelTextColors{IngameTextColor(), colors.Get("level", "TextDefault"),
                                                            colors.Get("level", "GhostPriceNoMoney")});
    CreateViews();
    Listen(level->LastMonthEnded, &LevelScript::OnLastMonthEnded);
    wasOver = isResumed && level->Data().Done;
    Listen(GetApp().FocusLost, [this] { SaveLevelProgress(); });
}

void LevelScript::Start() {
    if (loadingError || IsShowMeReplay) return;
    if (wasOver) OnLastMonthEnded();
    auto& presence = Social::RichPresence::GetProvider();
    presence.SetAreaParameter(Social::RichPresence::AreaNameToParam(isDeepMode() ? "plains" : backgroundName));
    if (const auto& input = level->Data().SourceLevelGenInput) presence.SetSeedParameter(input->Seed);
    const bool isChallenge = GameKind::Now().IsChallenge();
    if (!isChallenge) presence.SetDetailParameter(Social::DetailParameter::Digging);
    if (isChallenge && !IsReplay()) presence.SetDetailParameter(Social::DetailParameter::Area);
}

void LevelScript::SetBackgroundForProvince() {
    for (const char* look : Looks) {
        if (province.find(look) == std::string::npos) continue;
        backgroundName = look;
        return;
    }
}

Engine::Color LevelScript::IngameTextColor() const {
    return Palettes::Instance()->Get("level", IsProvinceSnow() ? "TextSnow" : "TextDefault");
}

Engine::Color LevelScript::CannotAffordButtonColor() const {
    return Palettes::Instance()->Get("level", IsProvinceSnow() ? "CannotAffordButtonSnow" : "CannotAffordButton");
}

void LevelScript::PlaySound(std::string_view path, float volume) const {
    if (!PlaySounds()) return;
    Engine::Audio& audio = GetApp().Audio;
    audio.Play(audio.GetSound(path), {.Volume = volume});
}

void LevelScript::PlayRateLimitedSound(const std::string& path, double pause) {
    const double now = GetClock().RealTime;
    const auto [last, isFirst] = lastPlayedAt.try_emplace(path, now);
    if (!isFirst && now - last->second < pause) return;
    last->second = now;
    PlaySound(path);
}

Engine::Routine LevelScript::RememberUpgrade() {
    constexpr float upgradeInputPauseLength = 0.05f;
    justUpgradedPipe = true;
    co_await Engine::RealSeconds{upgradeInputPauseLength};
    justUpgradedPipe = false;
}

void LevelScript::SkipTo(int tick) {
    isReplaySkipping = true;
    while (level->Data().CurrentTick < tick && !level->Data().Done) {
        if (replay) {
            replay->DoReplayTick();
        } else {
            level->DoTick();
        }
    }
    isReplaySkipping = false;
}

void LevelScript::Update() {
    // Time runs `speed` times as fast and its steps are `speed` times shorter, so a level runs speed² times as fast.
    // Fast-forwarding has no effect while the game is paused.
    const bool isHeld = isFastForwarding || InputManager::Instance()->SpeedUp.IsPressed;
    isFastForwardSuspended = spills.SuspendsFastForward(*level, isHeld);
    const bool isFast = !GetScene().IsPaused() && isHeld && !isFastForwardSuspended;
    const float speed = IsShowMeReplay ? ReplayData.PlaybackSpeed
                        : !isFast      ? 1
                        : IsReplay()   ? FFW_TIME_SCALE_REPLAY
                                       : FFW_TIME_SCALE;
    Engine::SceneClock& clock = GetScene().Clock;
    clock.Scale = speed;
    // While the game is paused no tick records the wagon commands, so they are recorded here.
    if (GetScene().IsPaused() && !IsReplay()) level->StoreWagonAssignmentCommands();
    clock.FixedStep = level->Config().TickDelay.Float() / speed * TICK_MULT;
    SaveDuringLevel();
}

void LevelScript::EarnPriceAchievements() const {
    for (const Company& company : level->Data().Companies) {
        const float price = company.OilPrice().Float();
        if (price >= 2) AchievementManager::Instance()->EarnAchievement("ach_oilprice_200");
        if (price >= 2.5f) AchievementManager::Instance()->EarnAchievement("ach_oilprice_250");
        if (price >= 3.5f) AchievementManager::Instance()->EarnAchievement("ach_oilprice_350");
    }
}

void LevelScript::ShowExit() {
    GlobalPopupConfig config;
    config.BodyText = Localization::GetString("level_broken");
    config.HasOkButton = true;
    config.OkButtonText = Localization::GetString("intro_leave");
    config.OkButtonCallback = {this, [] { SceneSwitcher::Instance()->CloseExcerpt(); }};
    GlobalPopup::Display(std::move(config));
}

void LevelScript::FixedStep() {
    if (loadingError || GetScene().IsPaused() || level->Data().Done) return;
    if (replay) {
        try {
            // Throws if the recording never ends its level. Clips aren't checked, because they stop earlier.
            if (!IsShowMeReplay) replay->RequireEnd();
        } catch (const std::exception& error) {
            return Leave(error);
        }
        try {
            replay->DoReplayTick();
        } catch (const std::exception& error) {  // invalid parts of the recording are skipped
            constexpr Base::Log log("LevelScript");
            log.Error("Age: {}. {}", replay->Age(), error.what());
        }
        if (IsShowMeReplay && replay->Age() >= ReplayData.EndTick) ResetScene();
        return;
    }
    try {
        level->DoTick();
        EarnPriceAchievements();
    } catch (...) {
        loadingError = true;  // the level can't continue after an error
        ShowExit();
        throw;  // logged by the frame's error handler
    }
}

}  // namespace Gushmere::Client
