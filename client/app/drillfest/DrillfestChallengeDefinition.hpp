#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/foundation/content/AreaDefinition.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/level/LevelGenInput.hpp"

namespace Gushmere::Client {

// A score above this many earns the medal.
struct MedalStep {
    GUSHMERE_MEMBERS((int, score), (const Engine::Sprite*, medal))
};
using MedalMap = std::vector<MedalStep>;

// One challenge of the Drillfest: fair-ground games of a kind that anybody can play alone, as often as he likes.
class DrillfestChallengeDefinition {
public:
    GUSHMERE_MEMBERS((std::string, challengeName),                                    // texts' keys
                     (std::string, challengeDescription), (bool, isAlwaysAvailable),  // whatever the player has reached
                     (MedalMap, mapping))
    virtual ~DrillfestChallengeDefinition() = default;

    // The one that is played; null outside the Drillfest.
    static const DrillfestChallengeDefinition* GetCurrentChallenge();

    virtual bool IsAvailable() const { return isAlwaysAvailable; }
    virtual bool IsCampaign() const = 0;
    virtual const std::string& GetProvince() const = 0;  // how it looks there
    virtual bool IsCurrentChallengeSave() const = 0;     // the run that is kept is one of it
    virtual bool CanGoOn() const { return IsCurrentChallengeSave(); }
    virtual bool IsPlayed() const = 0;
    virtual void ContinueDrillfest() const = 0;
    virtual void StartDrillfest() const = 0;
    virtual std::optional<int> GetScore() const = 0;  // the best so far
    // Null: none yet.
    const Engine::Sprite* GetMedal() const { return GetMedalFor(GetScore()); }
    const Engine::Sprite* GetMedalFor(std::optional<int> score) const;
    const MedalStep* GetNextStep() const;  // what may still be won

private:
    const MedalStep* FindStep(std::optional<int> score) const;
};

// A whole campaign, with limits of its own. All of them share one save.
class DrillfestCampaignChallenge : public DrillfestChallengeDefinition {
public:
    GUSHMERE_DERIVED_MEMBERS(DrillfestChallengeDefinition, (std::string, campaignConfig),  // its definition
                             (std::string, currentTenant),                                 // who the player is
                             (std::string, province), (int, noLoansPeriod),                // years without loans
                             (int, upgradeBuyPeriod))  // years in which each invention is sold; 0: for ever

    DrillfestCampaignValues GetValues() const { return {noLoansPeriod, upgradeBuyPeriod}; }
    bool IsCampaign() const override { return true; }
    const std::string& GetProvince() const override { return province; }
    bool IsCurrentChallengeSave() const override;
    bool CanGoOn() const override;
    bool IsPlayed() const override;
    void ContinueDrillfest() const override;
    void StartDrillfest() const override;
    std::optional<int> GetScore() const override;
};

// One level, the same for everybody. All of them share one save.
class DrillfestSeedChallenge : public DrillfestChallengeDefinition {
public:
    GUSHMERE_DERIVED_MEMBERS(DrillfestChallengeDefinition, (std::string, seedString),
                             (AreaDefinition, areaData))  // the least of each supply lies in the ground

    uint64_t GetSeed() const;
    LevelGenInput GetInput() const;
    LevelConfig GetRules() const;  // with the area's inventions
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
