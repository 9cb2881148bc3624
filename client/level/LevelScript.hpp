#pragma once
#include <exception>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "client/app/WellHistory.hpp"
#include "client/foundation/content/Tip.hpp"
#include "client/foundation/running/Scenes.hpp"
#include "client/level/SpillWatch.hpp"
#include "core/level/Level.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere {
class Replay;
}  // namespace Gushmere

namespace Gushmere::Client {

class ClipLevel;
class PlayedLevel;

// Runs a level in its scene: creates it from the data in SceneSwitcher, simulates its ticks, creates a view for each
// object, and records the result. Everything else in the scene accesses the level through this component.
class LevelScript : public Engine::Component {
public:
    LevelScript();
    ~LevelScript() override;
    // Throws if the scene has no LevelScript.
    static LevelScript& Of(Engine::Scene& scene) { return FindSingleton<LevelScript>(scene); }

    std::shared_ptr<Gushmere::Level> level;
    std::shared_ptr<WellHistory> Wells = std::make_shared<WellHistory>();
    std::string province;
    bool isFastForwarding = false;  // the player is holding the fast-forward button
    // Whether fast-forwarding is suspended because a rig is overflowing.
    bool IsFastForwardSuspended() const { return isFastForwardSuspended; }
    bool isReplaySkipping = false;  // true while ticks are skipped; views then omit sounds and particles

    bool IsGuided = false;  // a guided lesson takes place here, so marks in the ground lead to the oil that was found

    // If set before the scene starts, the level plays a clip silently and repeatedly. See TutorialReplayWindow.
    bool IsShowMeReplay = false;
    TutorialReplayData ReplayData;
    std::shared_ptr<ClipLevel> PreparedClip;  // optional; prepared before the scene was created

    bool IsReplay() const { return level->IsReplay; }
    bool justUpgradedPipe = false;                            // true for a moment after UpgradedPipe
    void UpgradedPipe() { StartRoutine(RememberUpgrade()); }  // must be called when a pipe's upgrade begins

    bool PlaySounds() const { return !isReplaySkipping && !IsShowMeReplay; }
    bool isDeepMode() const { return level->IsDeepMode(); }
    // Returns whether the player has continued an unfinished level.
    bool IsContinued() const { return isResumed && level->Data().CurrentTick > 0 && !level->Data().Done; }
    void PlaySound(std::string_view path, float volume = 1) const;
    // Plays a sound that many objects cause, at most once in `pause` seconds.
    void PlayRateLimitedSound(const std::string& path, double pause);
    void PlayAudioInvalidPlacement() const { PlaySound("level/invalid_placement"); }

    // Returns the name of the landscape, which is part of the names of its pictures and palettes.
    const std::string& GetBackgroundName() const { return backgroundName; }
    bool IsProvinceSnow() const { return backgroundName == "snow"; }
    bool IsProvincePetrol() const { return backgroundName == "valley" || backgroundName == "cliffs"; }
    Engine::Color IngameTextColor() const;
    Engine::Color CannotAffordButtonColor() const;  // for other editions

    // Saves the level, so that it can be continued. Returns false if that failed. Levels that have ended or failed with
    // an error aren't saved again.
    bool SaveLevelProgress(bool saveToCloud = true);

    // Simulates the level up to this tick without showing it.
    void SkipTo(int tick);

    // Returns whether developers can change the rules: only in single deep levels, whose results aren't compared.
    bool TakesOverrides() const;
    bool HasOverrides = false;  // if true, the level is neither saved nor recorded

    // Starts the level again in a new scene, with the current overrides. Clips create their scene themselves.
    void ResetScene();
    Base::Event<LevelScript, int> LevelResetEvent;

    void Created() override;
    void Start() override;
    void Update() override;
    void FixedStep() override;
    void Destroyed() override;

private:
    // Creates the views of all objects in the level. This function and the next ones are defined in LevelViews.cpp.
    void CreateViews();
    template <class T>
    void AddView(std::string_view layout, T& object);
    template <class List>
    void Show(std::string_view layout, List& objects);
    template <class List, class Event>
    void Show(std::string_view layout, List& objects, Event& added, const char* sound = nullptr);
    void CelebrateCheckpoint(int checkpoint);  // shows the reward at the deepest drill

    // These functions are defined in LevelSetup.cpp.
    void InitLevel();
    void SetupLevel();
    void Watch(std::shared_ptr<Gushmere::ReplayData> recorded, int estateCost);
    void Leave(const std::exception& error);
    void SetBackgroundForProvince();

    // Defined in LevelEnd.cpp:
    void OnLastMonthEnded();
    Engine::Routine EndLevel();
    Engine::Routine RecordScreenshot();

    Engine::Routine RememberUpgrade();
    void SaveDuringLevel();
    void ShowExit();
    void EarnPriceAchievements() const;

    std::unique_ptr<const PlayedLevel> played;
    std::shared_ptr<Replay> replay;  // controls a level that is only watched
    std::string backgroundName = "plains";
    // The tick and the number of commands at the last save. The next save follows after a new command or a few seconds,
    // so a crash loses little.
    struct {
        int Tick = 0;
        size_t Commands = 0;
    } saved;
    SpillWatch spills;
    Engine::VoiceId checkpointVoice{};
    bool isFastForwardSuspended = false;
    std::map<std::string, double> lastPlayedAt;  // when each rate-limited sound was last played
    bool isResumed = false;
    bool wasOver = false;  // whether the level was already over when it was resumed
    bool loadingError = false;
};

}  // namespace Gushmere::Client
