#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "client/campaign/RivalOverrides.hpp"
#include "core/campaign/CampaignTown.hpp"
#include "core/campaign/LevelAIConfig.hpp"

// What the three editors of rivals do, without their panels. Each edits a copy: of its override file if there is one, of
// the packaged rules else. What is saved holds for campaigns begun after it.
namespace Gushmere::Client {

template <class Record>
class RivalEditor {
public:
    std::string configName;  // of the campaign whose rivals are edited
    Record Packaged;
    Record currentData;
    std::string Problem;  // why the file there can't be used, or why it couldn't be written

    std::filesystem::path GetPath() const { return GetRivalOverridePath(kind, fileName); }
    bool IsOverridden() const { return std::filesystem::exists(GetPath()); }
    bool Save();      // false, and the file before it stays, when the disk refuses
    void Withdraw();  // deletes the file: the packaged rules hold again

protected:
    explicit RivalEditor(RivalRules kind) : kind(kind) {}
    void Load(const std::string& campaign);

private:
    RivalRules kind;
    std::string fileName;
};

// How rivals fare in levels.
class AiLevelConfigOverrideMenu : public RivalEditor<Gushmere::Campaign::LevelAIConfig> {
public:
    explicit AiLevelConfigOverrideMenu(const std::string& campaign) : RivalEditor(RivalRules::Levels) {
        Load(campaign);
    }
};

// What each invention does for a rival who owns it.
class AiUpgradeModifierOverrideMenu : public RivalEditor<std::vector<Gushmere::Campaign::CampaignUpgrade>> {
public:
    using Upgrade = Gushmere::Campaign::CampaignUpgrade;

    explicit AiUpgradeModifierOverrideMenu(const std::string& campaign) : RivalEditor(RivalRules::Upgrades) {
        Load(campaign);
    }
    static const std::vector<std::string>& GetPossibleConfigNames();  // what a modifier can change
    const Upgrade* FindPackaged(const Upgrade& upgrade) const;        // null for one that the packaged campaign lacks
    const SerializableModifier* FindPackaged(const Upgrade& upgrade, const SerializableModifier& modifier) const;
    static void AddModifier(Upgrade& upgrade);  // isn't saved before it names what it changes
    void Reset(Upgrade& upgrade) const;
    static bool IsShown(const Upgrade& upgrade, std::string_view filter);  // as written: "W" isn't "w"
};

// Which inventions a rival buys.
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
    void AddNewProfile(const std::string& name);  // that wants each invention equally little
    void RemoveProfile(int index);
};

}  // namespace Gushmere::Client
