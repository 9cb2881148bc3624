#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/foundation/content/AreaDefinition.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/level/LevelGenInput.hpp"

namespace Gushmere::Client {

// A medal and the score that must be exceeded to earn it.
struct MedalStep {
    GUSHMERE_MEMBERS((int, score), (const Engine::Sprite*, medal))
};
using MedalMap = std::vector<MedalStep>;

// A challenge of the Drillfest, a collection of single-player games that can be repeated any number of times.
class DrillfestChallengeDefinition {
public:
    // The text keys of the challenge's name and description.
    GUSHMERE_MEMBERS((std::string, challengeName), (std::string, challengeDescription),
                     // Whether the challenge is available regardless of the player's progress.
                     (bool, isAlwaysAvailable), (MedalMap, mapping))
    virtual ~DrillfestChallengeDefinition() = default;

    // Returns the challenge that is currently being played, or null.
    static const DrillfestChallengeDefinition* GetCurrentChallenge();

    virtual bool IsAvailable() const { return isAlwaysAvailable; }
    virtual bool IsCampaign() const = 0;
    // The challenge's province, which determines how its list entry looks.
    virtual const std::string& GetProvince() const = 0;
    virtual bool IsCurrentChallengeSave() const = 0;  // whether the saved run belongs to this challenge
    virtual bool CanContinue() const { return IsCurrentChallengeSave(); }
    virtual bool IsPlayed() const = 0;
    virtual void ContinueDrillfest() const = 0;
    virtual void StartDrillfest() const = 0;
    virtual std::optional<int> GetScore() const = 0;  // returns the player's best result, if there is any
    // Returns the best medal that the player has won, or null.
    const Engine::Sprite* GetMedal() const { return GetMedalFor(GetScore()); }
    const Engine::Sprite* GetMedalFor(std::optional<int> score) const;
    const MedalStep* GetNextStep() const;  // returns the next medal to win, or null if there is none

private:
    const MedalStep* FindStep(std::optional<int> score) const;
};

// A challenge to play a campaign with special limits. All campaign challenges share one save.
class DrillfestCampaignChallenge : public DrillfestChallengeDefinition {
public:
    // The name of the campaign's definition.
    GUSHMERE_DERIVED_MEMBERS(DrillfestChallengeDefinition, (std::string, campaignConfig),
                             (std::string, currentTenant),  // the player's character
                             // noLoansPeriod: the number of years without loans.
                             (std::string, province), (int, noLoansPeriod),
                             (int, upgradeBuyPeriod))  // for how many years each upgrade is sold; 0: for ever

    DrillfestCampaignValues GetValues() const { return {noLoansPeriod, upgradeBuyPeriod}; }
    bool IsCampaign() const override { return true; }
    const std::string& GetProvince() const override { return province; }
    bool IsCurrentChallengeSave() const override;
    bool CanContinue() const override;
    bool IsPlayed() const override;
    void ContinueDrillfest() const override;
    void StartDrillfest() const override;
    std::optional<int> GetScore() const override;
};

// A challenge to play a single level, which is the same for all players. All level challenges share one save.
class DrillfestSeedChallenge : public DrillfestChallengeDefinition {
public:
    GUSHMERE_DERIVED_MEMBERS(DrillfestChallengeDefinition, (std::string, seedString),
                             // The land on which the level is played. The level contains the minimum amount of each
                             // resource that is possible on this land.
                             (AreaDefinition, areaData))

    uint64_t GetSeed() const;
    LevelGenInput GetInput() const;
    LevelConfig GetRules() const;  // returns the level's rules, which include the area's upgrades
    bool IsAvailable() const override;
    bool IsCampaign() const override { return false; }
    const std::string& GetProvince() const override { return areaData.provinceName; }
    bool IsCurrentChallengeSave() const override;
    bool IsPlayed() const override;
    void ContinueDrillfest() const override;
    void StartDrillfest() const override;
    std::optional<int> GetScore() const override;

private:
    void LoadDrillfestChallengeProgress() const;
};

struct DrillfestChallenges {
    GUSHMERE_MEMBERS((std::vector<DrillfestSeedChallenge>, levels),
                     (std::vector<DrillfestCampaignChallenge>, campaigns))

    static const DrillfestChallenges& Get() { return GetContent<DrillfestChallenges>("drillfest"); }
    std::vector<const DrillfestChallengeDefinition*> GetAll() const;
};

}  // namespace Gushmere::Client
