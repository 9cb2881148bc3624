/*
 * Loads, saves and resets the rules behind the rivals' editors. Load fills Packaged from the
 * campaign's definition, copies it to currentData and then replaces that copy with the override
 * file, if there is one that can be read. The panels change currentData directly, Save converts it
 * with the matching ToFile, and DeleteOverride returns it to Packaged. Each derived menu has to
 * call Load in its constructor, because the base constructor only sets the kind of rules.
 */
#include "client/devtools/rivals/RivalEditors.hpp"

#include <algorithm>
#include <stdexcept>
#include <type_traits>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "core/records/JsonFields.hpp"

namespace Gushmere::Client {

using namespace Gushmere::Campaign;

// The returned reference doesn't keep the campaign alive, so callers copy what they need from it
// at once.
static const Gushmere::Campaign::Campaign& GetDefinition(const std::string& name) {
    const CampaignPtr definition = CampaignManager::Instance()->FindCampaign(name);
    if (!definition) throw std::invalid_argument("There is no campaign \"" + name + "\".");
    return *definition;
}

// Each ToFile function converts one kind of rules to the JSON content of its file.
static JsonFields::OrderedJson ToFile(const LevelAIConfig& config) { return JsonFields::Write(config); }
static JsonFields::OrderedJson ToFile(const std::vector<AIUpgradeProfile>& profiles) {
    return JsonFields::Write(profiles);
}
static JsonFields::OrderedJson ToFile(const std::vector<CampaignUpgrade>& upgrades) {
    auto list = JsonFields::OrderedJson::array();
    // Iterates by value, so that dropping modifiers without a chosen field changes only what is
    // written, not the list in the editor.
    for (CampaignUpgrade upgrade : upgrades) {
        std::erase_if(upgrade.AIConfigModifiers, [](const auto& modifier) { return modifier.Name.empty(); });
        auto& json = list.emplace_back(JsonFields::Write(upgrade));
        json["IntroductionLocalization"] = upgrade.IntroductionLocalization();
        json["NameLocalization"] = upgrade.NameLocalization();
        json["DescriptionLocalization"] = upgrade.DescriptionLocalization();
    }
    return list;
}

template <class Record>
void RivalEditor<Record>::Load(const std::string& campaign) {
    const auto& definition = GetDefinition(configName = campaign);
    if constexpr (std::is_same_v<Record, LevelAIConfig>) {
        Packaged = definition.AIConfig;
        // The path depends only on the kind of rules and this name, so campaigns with the same
        // AIConfigName share one override file for levels.
        fileName = definition.AIConfigName;
    } else {
        if constexpr (std::is_same_v<Record, std::vector<CampaignUpgrade>>) {
            Packaged = definition.Upgrades;
        } else {
            Packaged = definition.AIUpgradeProfiles;
        }
        fileName = definition.Name;
    }
    currentData = Packaged;
    if (!IsOverridden()) return;
    try {
        // Read into a separate record, so that a file that fails halfway leaves currentData equal
        // to Packaged.
        Record read;
        JsonFields::Reader(false).Read(nlohmann::json::parse(Base::ReadText(GetPath())), read);
        currentData = std::move(read);
    } catch (const std::exception& error) {
        Problem = "The file there can't be used, so campaigns play by the packaged rules: " + std::string(error.what());
        Base::Log("RivalEditor").Error("{}: {}", GetPath().string(), error.what());
    }
}

template <class Record>
bool RivalEditor<Record>::Save() {
    try {
        std::filesystem::create_directories(GetPath().parent_path());
        // The conversion happens before the write begins, so an exception from it leaves the
        // existing file alone.
        Base::WriteFileSafely(GetPath(), ToFile(currentData).dump());
        Problem.clear();
        return true;
    } catch (const std::exception& error) {
        Problem = "Not saved: " + std::string(error.what());
        Base::Log("RivalEditor").Error("{}", Problem);
        return false;
    }
}

template <class Record>
void RivalEditor<Record>::DeleteOverride() {
    std::error_code error;
    // A missing file isn't an error for this overload of remove, so currentData is reset in that
    // case too. After a real error the edits are kept and Problem tells why.
    std::filesystem::remove(GetPath(), error);
    Problem = error ? "Not deleted: " + error.message() : "";
    if (!error) currentData = Packaged;
}

// The member templates are defined in this source file, so each record type that an editor uses
// has to be instantiated here, or linking fails.
template class RivalEditor<LevelAIConfig>;
template class RivalEditor<std::vector<CampaignUpgrade>>;
template class RivalEditor<std::vector<AIUpgradeProfile>>;

// ---- The effects of upgrades

const std::vector<std::string>& AiUpgradeModifierOverrideMenu::GetPossibleConfigNames() {
    // Built once, at the first call, by visiting a default config. Only Fix32 fields are listed,
    // so flags or texts in LevelAIConfig can't be chosen for a modifier.
    static const auto names = [] {
        std::vector<std::string> found;
        const LevelAIConfig config;
        Base::VisitFields(config, [&]<class Field>(const char* name, const Field&) {
            if constexpr (std::is_same_v<Field, Fix32>) found.emplace_back(name);
        });
        return found;
    }();
    return names;
}

const CampaignUpgrade* AiUpgradeModifierOverrideMenu::FindPackaged(const Upgrade& upgrade) const {
    const auto found = std::ranges::find(Packaged, upgrade.Name, &Upgrade::Name);
    // Points into Packaged, so it is valid only until Load fills that again.
    return found == Packaged.end() ? nullptr : &*found;
}

const SerializableModifier* AiUpgradeModifierOverrideMenu::FindPackaged(const Upgrade& upgrade,
                                                                        const std::string& modifier) const {
    const Upgrade* packaged = FindPackaged(upgrade);
    if (!packaged) return nullptr;
    const auto& modifiers = packaged->AIConfigModifiers;
    const auto found = std::ranges::find(modifiers, modifier, &SerializableModifier::Name);
    return found == modifiers.end() ? nullptr : &*found;
}

void AiUpgradeModifierOverrideMenu::AddModifier(Upgrade& upgrade) {
    upgrade.AIConfigModifiers.emplace_back().Type = "additive";
}

void AiUpgradeModifierOverrideMenu::Reset(Upgrade& upgrade) {
    // The old names belong to the list that is replaced below. Without them, DrawUpgrade collects
    // new ones from the restored modifiers.
    OldNames.erase(upgrade.Name);
    const Upgrade* packaged = FindPackaged(upgrade);
    upgrade.AIConfigModifiers = packaged ? packaged->AIConfigModifiers : std::vector<SerializableModifier>();
}

void AiUpgradeModifierOverrideMenu::DeleteOverride() {
    // Must be done here, because the base function replaces currentData but doesn't know about
    // OldNames.
    OldNames.clear();
    RivalEditor::DeleteOverride();
}

bool AiUpgradeModifierOverrideMenu::IsShown(const Upgrade& upgrade, std::string_view filter) {
    // A filter of only spaces and tabs shows everything. Otherwise it is searched for as typed, so
    // "Drill " with a trailing space doesn't find "Drill".
    return filter.find_first_not_of(" \t") == filter.npos || upgrade.Name.find(filter) != std::string::npos;
}

// ---- The upgrades that rivals buy

AIUpgradeProfile* AiUpgradeProfileOverrideMenu::GetSelected() {
    const auto index = static_cast<size_t>(selectedProfileIndex);
    // The sign is tested first, since -1 becomes a huge number as size_t. The pointer is valid
    // only until profiles are added or removed.
    return selectedProfileIndex >= 0 && index < currentData.size() ? &currentData[index] : nullptr;
}

void AiUpgradeProfileOverrideMenu::AddNewProfile(const std::string& name) {
    Profile& profile = currentData.emplace_back();
    profile.Name = name;
    // Takes the upgrades from the campaign's definition, so changes made in the inventions editor
    // have no influence here.
    for (const CampaignUpgrade& upgrade : GetDefinition(configName).Upgrades)
        profile.Upgrades.push_back({upgrade.Name, 0});
}

void AiUpgradeProfileOverrideMenu::RemoveProfile(int index) {
    currentData.erase(currentData.begin() + index);
    // Later profiles have moved down by one, so a kept index could select a different profile.
    BackToProfileSelection();
}

}  // namespace Gushmere::Client
