#include "client/level/LevelScript.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>
#include <utility>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/helpers/GushmereHelper.hpp"
#include "client/foundation/helpers/Settings.hpp"
#include "client/foundation/input/InputManager.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/widgets/UITooltip.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/Palettes.hpp"
#include "client/saves/AchievementManager.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/Json.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Camera.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(LevelScript);

namespace {

// The first that a province's name contains is its look.
constexpr std::array Looks{"island_dlc", "fertile", "desert",  "plains", "valley",
                           "snow",       "island",  "volcano", "cliffs"};

constexpr float TICK_MULT = 1.1f;  // a tick lasts so much longer than the rules say
constexpr float FFW_TIME_SCALE = 3, FFW_TIME_SCALE_REPLAY = 5;

}  // namespace

LevelScript& LevelScript::Of(Engine::Scene& scene) {
    const auto* found = scene.Members.Get<Engine::Handle<LevelScript>>();
    if (!found) throw std::logic_error("scene \"" + scene.GetName() + "\" has no level");
    return **found;
}

void LevelScript::Created() {
    GetScene().Members.Add<Engine::Handle<LevelScript>>(this);
    saveType = SceneSwitcher::Instance()->GetSaveType();
    challengeID = SceneSwitcher::Instance()->ChallengeID;
    InitLevel();
    GushmereHelper::Of(GetScene()).Config.LevelHalfWidth = level->Config().LevelHalfWidth.Float();
    SetBackgroundForProvince();
    const Palettes& colors = *Palettes::Instance();
    GetScene().Members.Add<LevelTextColors>(LevelTextColors{IngameTextColor(), colors.Get("level", "TextDefault"),
                                                            colors.Get("level", "GhostPriceNoMoney")});
    CreateViews();
    Listen(level->LastMonthEnded, [this] {
        isFastForwarding = false;
        if (isReplaySkipping) return;
        PlaySound("level/end");
        if (!IsReplay()) BookResult();
        StartRoutine(EndLevel());
    });
    Listen(GetApp().FocusLost, [this] {
        if (!level->Data().Done && !loadingError) SaveLevelProgress();
    });
}

// The saved level goes only once its result is on the disk. Until then it is kept as it was just before its end: gone
// on with, it ends and is booked again.
void LevelScript::BookResult() {
    SavefileHelper& saves = *SavefileHelper::Instance();
    const int profit = isDeepMode()   ? static_cast<int>(level->Data().Money.Double())
                       : level->Stats ? level->Stats->CalcMoneyEarned()
                                      : 0;
    bool isBooked = true;
    if (saveType != SingleGameSaveType::SingleGame) SaveLevelProgress();
    switch (saveType) {
        case SingleGameSaveType::SingleGame:
            break;
        case SingleGameSaveType::WeeklyChallenge:
            isBooked =
                saves.SaveChallengeSubmission({.ChallengeID = challengeID,
                                               .Profit = profit,
                                               .Depth = isDeepMode() ? static_cast<int>(level->GetDepthReached()) : 0,
                                               .ReplayVersion = Level::LATEST_REPLAY_VERSION,
                                               .ReplayCommands = level->Replay->Commands});
            break;
        case SingleGameSaveType::DrillfestChallenge:
            if (!level->Data().SourceLevelGenInput) break;
            saves.DrillfestScores().BookSeedScore(level->Data().SourceLevelGenInput->Seed, profit);
            isBooked = saves.SaveScores();
            break;
        case SingleGameSaveType::MultiplayerSingleGame:
            isBooked = false;  // that's for its server to say
            break;
    }
    if (isBooked) saves.DeleteSingleGameSave(saveType);
}

Engine::Routine LevelScript::EndLevel() {
    if (level->Stats) {
        Engine::Routine photo = RecordScreenshot();
        co_await photo;
    }
    SceneSwitcher::Instance()->FinishLevel(*level);
}

// All of the land, without what lies over it on the screen.
Engine::Routine LevelScript::RecordScreenshot() {
    co_await Engine::NextFrame{};  // the camera follows the last tick
    const Engine::Camera& seen = CameraController::Of(GetScene()).GetCamera();
    const Engine::PixelRect pixels = seen.GetPixelRect();
    const int width = std::min(pixels.Width, static_cast<int>(std::lround(pixels.Height * 16 / 9.f)));
    Engine::RenderTarget target(width, pixels.Height, 4);
    Engine::Node& node = GetNode().AddChild("photographer");
    node.SetWorldPosition({0, seen.GetNode().GetWorldPosition().Y});
    Engine::Camera& camera = node.Add<Engine::Camera>();
    camera.HalfHeight = seen.HalfHeight;
    camera.ClearColor = seen.ClearColor;
    camera.Target = &target;
    co_await Engine::EndOfFrame{};
    level->Stats->Screenshot = GetApp().Renderer.Capture(target).ToPng();
    camera.Target = nullptr;
    camera.SetEnabled(false);
    node.Destroy();
}

void LevelScript::Destroyed() {
    if (level && !level->Data().Done && !loadingError) SaveLevelProgress();
}

bool LevelScript::SaveLevelProgress() {
    if (!level->ReplayRecordingEnabled) return true;
    level->StoreWagonAssignmentCommands();
    const LevelData& data = level->Data();
    LevelProgressData progress;
    progress.Commands = level->Replay->Commands;
    progress.LastTick = level->Replay->LastTick;
    progress.IsFinishedLevel = data.Done;
    if (data.Done) progress.LastTick = std::min(progress.LastTick, data.CurrentTick - 1);
    if (data.Done && level->Stats) {
        progress.Score = level->Stats->CalcMoneyEarned();
        progress.FoundDiamond = level->Stats->FoundDiamond;
        progress.FoundArtifact = level->Stats->FoundArtifact;
    }
    progress.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    progress.EstateCost = data.EstatePrice;
    progress.SingleGameLevelInput = data.SourceLevelGenInput;
    progress.IsDeepMode = isDeepMode();
    progress.DeepModeLevelGenInput = data.SourceDeepModeLevelGenInput;
    progress.TenantLevelInput = data.TenantLevelInput.value_or(TenantLevelInput{});
    return SavefileHelper::Instance()->SaveSingleGameSave({saveType, {}, std::move(progress)});
}

bool LevelScript::ResumeLevel() {
    auto resumed = std::exchange(SceneSwitcher::Instance()->levelProgressReplay, nullptr);
    if (!resumed) return false;
    try {
        level = LevelProgressData::Resume(std::move(resumed), SceneSwitcher::Instance()->EstateCost);
        const LevelData& data = level->Data();
        province =
            data.SourceLevelGenInput ? data.SourceLevelGenInput->Province : data.SourceDeepModeLevelGenInput->Province;
        return true;
    } catch (const std::exception& error) {
        static const auto log = Base::GetLog("LevelScript");
        log->error("The level that was left can't be gone on with and is set aside: {}", error.what());
        SavefileHelper::Instance()->SetAsideSingleGameSave(saveType);
        GlobalPopup::Display(Localization::GetString("progress_load_error_body"));
        return false;
    }
}

void LevelScript::InitLevel() {
    if (!SceneSwitcher::Instance()->HasReplay()) return MakeLevel();
    try {
        MakeLevel();
    } catch (const std::exception& error) {  // it may come from anyone
        const auto rules = FromJson<LevelConfig>(GetApp().Resources.GetText("rules/Configs/level/classic"));
        level = Level::Create(rules, LevelGenConfig::Classic(), LevelGenInput::SampleInput(1), TenantLevelInput{},
                              false, false, false, Level::LATEST_REPLAY_VERSION);  // the scene can't be without
        level->IsReplay = true;
        LeaveBrokenReplay(error);
    }
}

void LevelScript::LeaveBrokenReplay(const std::exception& error) {
    static const auto log = Base::GetLog("LevelScript");
    log->error("The replay can't be shown: {}", error.what());
    loadingError = true;
    GlobalPopup::Display(Localization::GetString("replay_load_error_body"));
    StartRoutine(LeaveReplay());
}

Engine::Routine LevelScript::LeaveReplay() {
    co_await Engine::NextFrame{};
    SceneSwitcher::Instance()->CloseExcerpt();
}

void LevelScript::MakeLevel() {
    if (ResumeLevel()) return;
    const SceneSwitcher& given = *SceneSwitcher::Instance();
    const bool isDeep = given.DeepModeLevelGenInput.has_value();
    const char* rules = isDeep ? "rules/Configs/level/levelconfig_deep_mode" : "rules/Configs/level/classic";
    const LevelConfig config =
        given.LevelConfig ? *given.LevelConfig : FromJson<LevelConfig>(GetApp().Resources.GetText(rules));
    constexpr int version = Level::LATEST_REPLAY_VERSION;
    const TenantLevelInput tenant = given.TenantLevelInput.value_or(TenantLevelInput{});
    if (config.IsDeepMode) {
        const DeepModeLevelGenInput input = given.DeepModeLevelGenInput.value_or(DeepModeLevelGenInput{});
        province = input.Province;
        if (given.HasReplay()) {
            replay = Replay::FromCommands(given.ReplayVersion, config, DeepModeLevelGenConfig::Classic(), input,
                                          given.ReplayCommands, tenant, given.EstateCost, false);
            level = {replay, &replay->Level()};
            return;
        }
        level = Level::Create(config, DeepModeLevelGenConfig::Classic(), input, tenant, true, true, false, version);
        return;
    }
    LevelGenInput input = LevelGenInput::SampleInput(42424242);
    input.Province = "plains";
    if (given.LevelGenInput) input = *given.LevelGenInput;
    province = input.Province;
    if (given.HasReplay()) {
        replay = Replay::FromCommands(given.ReplayVersion, config, LevelGenConfig::Classic(), input,
                                      given.ReplayCommands, tenant, given.EstateCost, false);
        level = {replay, &replay->Level()};
        return;
    }
    level = Level::Create(config, LevelGenConfig::Classic(), input, tenant, true, true, false, version);
}

void LevelScript::SetBackgroundForProvince() {
    if (isDeepMode()) return;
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
    // Faster play makes more steps of scaled time, and shorter ones. Nothing is fast while the game stands.
    const bool isFast = !GetScene().IsPaused() && (isFastForwarding || InputManager::Instance()->SpeedUp.IsPressed);
    const float speed = !isFast ? 1 : IsReplay() ? FFW_TIME_SCALE_REPLAY : FFW_TIME_SCALE;
    Engine::SceneClock& clock = GetScene().Clock;
    clock.Scale = speed;
    if (!GetScene().IsPaused() && !IsReplay()) AssignWagonsByWheel();
    clock.FixedStep = level->Config().TickDelay.Float() / speed * TICK_MULT;
}

// The wheel over a buyer's half of the land sends it wagons or takes them away.
void LevelScript::AssignWagonsByWheel() {
    const float turn = InputManager::Instance()->CompanyScroll.Value;
    auto& companies = level->Data().Companies;
    if (turn == 0 || companies.Empty() || GetBool("Settings.Accessibility.CompanyMousewheel", false)) return;
    const Engine::Camera* camera = GetScene().GetMainCamera();
    const bool isRight = camera && camera->ToWorld(GetApp().Input.GetPointer()).X > 0;
    Company& company = companies[companies.Count() > 1 && isRight ? 1 : 0];
    const auto action = turn > 0 ? Level::WagonCompanyAction::More : Level::WagonCompanyAction::Less;
    if (level->CanAssignWagon(company, action)) level->SetWagonCompanyTask(company, action);
}

void LevelScript::EarnPriceAchievements() const {
    for (const Company& company : level->Data().Companies) {
        const float price = company.OilPrice().Float();
        if (price >= 2) AchievementManager::Instance()->EarnAchievement("ach_oilprice_200");
        if (price >= 2.5f) AchievementManager::Instance()->EarnAchievement("ach_oilprice_250");
        if (price >= 3.5f) AchievementManager::Instance()->EarnAchievement("ach_oilprice_350");
    }
}

void LevelScript::OfferWayOut() {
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
            replay->RequireEnd();
        } catch (const std::exception& error) {
            return LeaveBrokenReplay(error);
        }
        try {
            replay->DoReplayTick();
        } catch (const std::exception& error) {  // what doesn't hold is left out
            static const auto log = Base::GetLog("LevelScript");
            log->error("Age: {}. {}", replay->Age(), error.what());
        }
        return;
    }
    try {
        level->DoTick();
        EarnPriceAchievements();
    } catch (...) {
        loadingError = true;  // it can't go on from here
        OfferWayOut();
        throw;  // the frame's guard logs it
    }
}

}  // namespace Gushmere::Client
