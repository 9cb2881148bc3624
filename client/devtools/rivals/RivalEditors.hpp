#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "client/campaign/RivalOverrides.hpp"
#include "core/campaign/CampaignTown.hpp"
#include "core/campaign/LevelAIConfig.hpp"

// The data and functions of the developers' editors for rivals. Each editor changes a copy of its override file or, if
// there is none, of the original rules. Saved changes apply to campaigns that begin afterwards.
namespace Gushmere::Client {

template <class Record>
class RivalEditor {
public:
    std::string configName;  // the campaign whose rivals are edited
    Record Packaged;
    Record currentData;
    std::string Problem;  // why the file can't be read or written

    std::filesystem::path GetPath() const { return GetRivalOverridePath(kind, fileName); }
    bool IsOverridden() const { return std::filesystem::exists(GetPath()); }
    bool Save();            // if writing fails, returns false and keeps the previous file
    void DeleteOverride();  // deletes the override file, so that the original rules apply again

protected:
    explicit RivalEditor(RivalRules kind) : kind(kind) {}
    void Load(const std::string& campaign);

private:
    RivalRules kind;
    std::string fileName;
};

// Edits how successful rivals are in levels.
class AiLevelConfigOverrideMenu : public RivalEditor<Gushmere::Campaign::LevelAIConfig> {
public:
    explicit AiLevelConfigOverrideMenu(const std::string& campaign) : RivalEditor(RivalRules::Levels) {
        Load(campaign);
    }
};

// Edits the effect of each upgrade on a rival who owns it.
class AiUpgradeModifierOverrideMenu : public RivalEditor<std::vector<Gushmere::Campaign::CampaignUpgrade>> {
public:
    using Upgrade = Gushmere::Campaign::CampaignUpgrade;

    explicit AiUpgradeModifierOverrideMenu(const std::string& campaign) : RivalEditor(RivalRules::Upgrades) {
        Load(campaign);
    }
    static const std::vector<std::string>& GetPossibleConfigNames();  // the fields that a modifier can change
    // Returns the upgrade from the original rules, or null if they don't contain it.
    const Upgrade* FindPackaged(const Upgrade& upgrade) const;
    const SerializableModifier* FindPackaged(const Upgrade& upgrade, const std::string& modifier) const;
    static void AddModifier(Upgrade& upgrade);  // adds an empty modifier, which isn't saved until a field is selected
    void Reset(Upgrade& upgrade);
    void DeleteOverride();
    // The names that an upgrade's modifiers had when they were first shown, in their order. A reset restores them.
    std::map<std::string, std::vector<std::string>> OldNames;
    // Returns whether an upgrade matches the filter, which is case-sensitive.
    static bool IsShown(const Upgrade& upgrade, std::string_view filter);
};

// Edits which upgrades a rival buys.
class AiUpgradeProfileOverrideMenu : public RivalEditor<std::vector<Gushmere::Campaign::AIUpgradeProfile>> {
public:
    using Profile = Gushmere::Campaign::AIUpgradeProfile;

    explicit AiUpgradeProfileOverrideMenu(const std::string& campaign) : RivalEditor(RivalRules::Profiles) {
        Load(campaign);
    }
    int selectedProfileIndex = -1;  // -1: none
    Profile* GetSelected();
    void SelectProfile(int index) { selectedProfileIndex = index; }
    void BackToProfileSelection() { selectedProfileIndex = -1; }
    void AddNewProfile(const std::string& name);  // adds a profile with the same low priority for every upgrade
    void RemoveProfile(int index);
};

}  // namespace Gushmere::Client
