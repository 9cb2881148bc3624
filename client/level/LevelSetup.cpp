#include <stdexcept>
#include <utility>

#include "base/Log.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/foundation/content/Rules.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/level/ClipLevel.hpp"
#include "client/level/LevelScript.hpp"
#include "client/level/PlayedLevel.hpp"
#include "client/online/Refusals.hpp"
#include "core/level/LevelBuilder.hpp"
#include "core/level/PlayableRules.hpp"
#include "core/level/Replay.hpp"
#include "core/records/Json.hpp"
#include "engine/text/Label.hpp"

// Creates levels for all game modes and for replays.
namespace Gushmere::Client {

// Creates the data of a level outside campaigns from the data in SceneSwitcher, for playing or watching.
static ReplayData MakeLand(const HandOver& given) {
    const bool isDeep = given.LevelConfig ? given.LevelConfig->IsDeepMode : given.DeepModeLevelGenInput.has_value();
    ReplayData made;
    made.ReplayVersion = given.ReplayVersion;
    made.Configuration = given.LevelConfig ? *given.LevelConfig : GetUsualRules(isDeep);
    made.TenantLevelInput = given.TenantLevelInput.value_or(TenantLevelInput{});
    if (isDeep) {
        made.DeepModeGenConfig = DeepModeLevelGenConfig::Classic();
        made.DeepModeGenInput = given.DeepModeLevelGenInput.value_or(DeepModeLevelGenInput{});
        return made;
    }
    made.GenConfig = LevelGenConfig::Classic();
    made.GenInput = given.LevelGenInput;
    if (made.GenInput) return made;
    made.GenInput = LevelGenInput::SampleInput(42424242);
    made.GenInput->Province = "plains";
    return made;
}

// Creates a level with the version of the rules for which its land was created. In online levels, all players and the
// server that checks the result must use the same rules.
static std::unique_ptr<Level> Play(const ReplayData& made, bool isRecorded = true) {
    const int version = made.ReplayVersion > 0 ? made.ReplayVersion : Level::LATEST_REPLAY_VERSION;
    return made.IsDeepMode() ? Level::Create(made.Configuration, *made.DeepModeGenConfig, *made.DeepModeGenInput,
                                             made.TenantLevelInput, isRecorded, true, false, version)
                             : Level::Create(made.Configuration, *made.GenConfig, *made.GenInput, made.TenantLevelInput,
                                             isRecorded, true, false, version);
}

static bool IsStandalone(const GameKind& kind) {
    return kind.Type == GameType::Plain || kind.Type == GameType::SingleGame;
}

// Applies the overrides for settings of type Config. Returns whether they have changed a value.
template <class Config>
static bool Override(Config& config) {
    ConfigOverrides& overrides = SceneSwitcher::Instance()->configOverrides;
    if (overrides.GetOverrides<Config>().empty()) return false;
    const std::string usual = ToJson(config);
    overrides.ApplyConfigOverrides(config);
    return ToJson(config) != usual;
}

static std::unique_ptr<Level> MakeSingleLevel(bool& isOverridden) {
    ReplayData made = MakeLand(SceneSwitcher::Instance()->HandOver);
    if (made.IsDeepMode() && IsStandalone(GameKind::Now())) {
        isOverridden |= Override(made.Configuration);
        isOverridden |= Override(*made.DeepModeGenConfig);
        isOverridden |= Override(*made.DeepModeGenInput);
    }
    if (made.GenInput) Base::Log("LevelScript").Info("HardRockAmount: {}", made.GenInput->HardRockAmount);
    return Play(made);
}

// Creates a simple level with only one buyer and one well, for players without any experience.
static std::unique_ptr<Level> MakeTutorialLevel(const Campaign::CampaignData& campaign) {
    ReplayData made;
    made.Configuration = campaign.Campaign->Config;
    made.GenConfig = campaign.Campaign->GenConfig;
    made.GenConfig->CompanyAmount = 1;
    made.GenInput.emplace();
    made.GenInput->StartingMoney = 2000;
    made.GenInput->Province = "fertile";
    made.TenantLevelInput = campaign.ActivePlayer().GetLevelInput();
    auto level = Play(made, false);
    LevelBuilder::AddWell(*level, campaign.Campaign->GenConfig, Fix32(50), {-200, 60});
    return level;
}

static std::unique_ptr<Level> MakeCampaignLevel() {
    const HandOver& given = SceneSwitcher::Instance()->HandOver;
    CampaignManager& campaigns = *CampaignManager::Instance();
    if (!campaigns.CampaignInitialized()) throw std::logic_error("There is no campaign to play a level of.");
    Campaign::CampaignData& campaign = *campaigns.CampaignData();
    const Campaign::TenantData& player = campaign.ActivePlayer();
    if (given.Kind.DeepMode) return campaign.CreateCampaignDeepModeLevel(player, true, true);
    if (given.LevelGenInput) {  // only set for campaigns whose server creates the land
        auto level = Play(MakeLand(given));
        level->Data().EstatePrice = given.EstateCost;
        return level;
    }
    if (campaigns.IsInitialTutorial()) return MakeTutorialLevel(campaign);
    if (std::exchange(campaigns.GiftedBonusIsland, false) && !campaign.BonusIslandPlayed) {
        return campaign.CreateBonusIslandLevel(player, true, true);
    }
    if (!campaigns.IsBeginnerLevel()) return campaign.CreateCampaignLevel(player, true, true);
    const Campaign::Estate* estate = player.GetCurrentEstate(campaign);
    if (!estate) throw std::logic_error("The player has no land.");
    ReplayData made;
    made.Configuration = campaigns.GetLevelConfig();
    made.GenConfig = campaigns.GetLevelGenConfig();
    made.GenInput = campaign.CreateLevelGenInput(player);
    made.TenantLevelInput = player.GetLevelInput();
    auto level = Play(made);
    level->Data().EstatePrice = estate->Price;
    return level;
}

void LevelScript::SetupLevel() {
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    HandOver& given = scenes.HandOver;
    if (IsShowMeReplay) {
        if (!PreparedClip) PreparedClip = std::make_shared<ClipLevel>(ReplayData);
        PreparedClip->Prepare(ReplayData.StartTick);
        replay = PreparedClip->Recording;
        level = {replay, &replay->Level()};
        Wells = PreparedClip->Wells;
    } else if (given.StartMode == LevelStartMode::ContinueLevel) {
        const auto left = given.TakeLeftLevel();
        isResumed = true;
        Wells = left->Wells;
        level = left->Resume();
    } else if (given.HasReplay()) {
        if (!given.LevelConfig) throw std::logic_error("SceneSwitcher.LevelConfig cannot be null");
        auto recorded = std::make_shared<Gushmere::ReplayData>(MakeLand(given));
        recorded->Commands = given.ReplayCommands;
        Watch(std::move(recorded), given.EstateCost);
        if (scenes.ReplayReel) {
            GetNode().AddTemplate("level/replay_reel").Find<Engine::Label>("userName")->Text =
                Engine::PlainText(scenes.ReplayReelUserName);
        }
    } else {
        level = given.Kind.IsCampaign() ? MakeCampaignLevel() : MakeSingleLevel(HasOverrides);
        if (!HasOverrides) played->MakeRoom();
        Wells->Follow(*level);
    }
}

void LevelScript::Watch(std::shared_ptr<Gushmere::ReplayData> recorded, int estateCost) {
    replay = Replay::FromData(std::move(recorded), estateCost);
    level = {replay, &replay->Level()};
    Wells->Follow(*level);
}

// Opens the level. If that fails, shows a message and leaves the scene; saves aren't deleted.
void LevelScript::InitLevel() {
    try {
        SetupLevel();
    } catch (const std::exception& error) {
        // Uses an empty level until the scene closes, because the scene's components need one.
        level = Level::Create(GetUsualRules(false), LevelGenConfig::Classic(), LevelGenInput::EmptyInput(),
                              TenantLevelInput{}, false, true, false, Level::LATEST_REPLAY_VERSION);
        level->IsReplay = SceneSwitcher::Instance()->HasReplay();
        Wells->Follow(*level);
        Leave(error);
    }
    const LevelData& data = level->Data();
    province =
        data.SourceLevelGenInput ? data.SourceLevelGenInput->Province : data.SourceDeepModeLevelGenInput->Province;
}

void LevelScript::Leave(const std::exception& error) {
    constexpr Base::Log log("LevelScript");
    const bool isWatched = SceneSwitcher::Instance()->HasReplay();
    loadingError = true;
    log.Error("The {} can't be shown: {}", isWatched ? "replay" : "level", error.what());
    if (IsShowMeReplay) return;
    if (isResumed) played->ArchiveProgress();
    const bool areRulesBad = dynamic_cast<const UnplayableRules*>(&error) != nullptr;
    GlobalPopupConfig config = GlobalPopupConfig::Notice(
        areRulesBad ? ExplainRefusal(error)
                    : Localization::GetString(isWatched ? "replay_load_error_body" : "progress_load_error_body"));
    config.HeaderText = Localization::GetString(isWatched ? "replay_load_error_header" : "progress_load_error_header");
    config.PopupClosedCallback = {this, [] {
                                      SceneSwitcher& scenes = *SceneSwitcher::Instance();
                                      if (scenes.HandOver.Kind.IsCampaign()) return scenes.BackToTown();
                                      scenes.LoadMenu(MenuState::START);
                                  }};
    GlobalPopup::Display(std::move(config));
}

bool LevelScript::TakesOverrides() const {
    return isDeepMode() && !IsReplay() && !IsShowMeReplay && IsStandalone(GameKind::Now());
}

void LevelScript::ResetScene() {
    LevelResetEvent.Raise(*this, 0);
    if (IsShowMeReplay) return;
    SceneSwitcher& scenes = *SceneSwitcher::Instance();
    if (!IsReplay() && level->Replay && !TakesOverrides()) {
        auto anew = std::make_shared<Gushmere::ReplayData>(*level->Replay);
        anew->Commands.clear();
        anew->LastTick = 0;
        scenes.HandOver.ContinueLevel(std::move(anew), level->Data().EstatePrice);
    } else if (!IsReplay()) {
        scenes.HandOver.StartMode = LevelStartMode::Begin;
    }
    scenes.LoadLevel();
}

}  // namespace Gushmere::Client
