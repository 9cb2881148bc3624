#include "client/devtools/level/LevelCheats.hpp"

#include <fmt/format.h>
#include <ifaddrs.h>
#include <link.h>
#include <malloc.h>
#include <net/if.h>

#include <cstring>

#include "client/app/GameKind.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/campaign/TownEvents.hpp"
#include "client/foundation/running/Edition.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/running/Scenes.hpp"
#include "client/foundation/start/DisplaySettings.hpp"
#include "client/foundation/start/Versions.hpp"
#include "client/level/LevelScript.hpp"
#include "client/level/ground/GroundForegroundScript.hpp"
#include "client/level/ground/GroundPanels.hpp"
#include "client/screens/map/AuctionEstate.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

static Engine::Node* FindFog(const LevelScript& level) {
    const auto fogs = level.GetScene().GetRoot().GetAllBelow<GroundForegroundScript>();
    return fogs.empty() ? nullptr : &fogs.front()->GetNode();
}

// Returns the build id that the linker has given to this program.
static std::string GetBuildGuid() {
    std::string guid;
    const auto read = [](dl_phdr_info* program, size_t, void* result) {
        constexpr ElfW(Word) BuildId = 3;
        for (int i = 0; i < program->dlpi_phnum; ++i) {
            const auto& part = program->dlpi_phdr[i];
            if (part.p_type != PT_NOTE) continue;
            const char* at = reinterpret_cast<const char*>(program->dlpi_addr + part.p_vaddr);
            const char* end = at + part.p_memsz;
            while (at + sizeof(ElfW(Nhdr)) <= end) {
                ElfW(Nhdr) note;
                std::memcpy(&note, at, sizeof note);
                const char* name = at + sizeof note;
                const char* bytes = name + ((note.n_namesz + 3) & ~3u);
                at = bytes + ((note.n_descsz + 3) & ~3u);
                if (note.n_type != BuildId || note.n_namesz != 4 || std::memcmp(name, "GNU", 4) != 0) continue;
                for (unsigned k = 0; k < note.n_descsz; ++k) {
                    *static_cast<std::string*>(result) += fmt::format("{:02x}", static_cast<uint8_t>(bytes[k]));
                }
                return 1;
            }
        }
        return 1;  // stops after the first entry, which is the program itself
    };
    dl_iterate_phdr(read, &guid);
    return guid;
}

static bool IsInAnyNetwork() {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return false;
    bool isIn = false;
    for (const ifaddrs* one = all; one; one = one->ifa_next) {
        isIn |= (one->ifa_flags & IFF_RUNNING) && !(one->ifa_flags & IFF_LOOPBACK) && one->ifa_addr;
    }
    freeifaddrs(all);
    return isIn;
}

static bool IsOwnCampaign() {
    return GameKind::Now().Type == GameType::Campaign && !CampaignManager::Instance()->DrillfestChallenge();
}

static void AddToCampaign(float money) {
    CampaignManager::Instance()->CampaignData()->ActivePlayer().AddMoney(static_cast<int64_t>(money));
}

LevelScript* FindOpenLevel() {
    Engine::Scene* scene = GetRunningApp().FindScene(SceneNames::LevelSceneName);
    return scene ? TryFindSingleton<LevelScript>(*scene) : nullptr;
}

std::string LevelCheats::GetRefusal(const LevelScript& level) {
    if (level.IsReplay()) return "A recording is what it is: cheats don't work.";
    const GameType type = GameKind::Now().Type;
    if (type == GameType::Plain || type == GameType::SingleGame || IsOwnCampaign()) return {};
    return "Results are compared here: cheats don't work.";
}

// Adds money directly to the campaign, since a level's result doesn't include money from cheats.
void LevelCheats::AddMoney(LevelScript& level) const {
    if (!GetRefusal(level).empty()) return;
    level.level->CheatMoney(Fix32(moneyToAdd));
    if (IsOwnCampaign()) AddToCampaign(moneyToAdd);
}

bool LevelCheats::IsInOwnTown() {
    return GetRunningApp().FindScene(SceneNames::TownSceneName) && IsOwnCampaign() &&
           CampaignManager::Instance()->CampaignData();
}

void LevelCheats::AddMoneyInTown() const {
    if (!IsInOwnTown()) return;
    AddToCampaign(moneyToAdd);
    TownEvents& town = TownEvents::Of(*GetRunningApp().FindScene(SceneNames::TownSceneName));
    town.Raise(town.Changed);
}

void LevelCheats::ShowAllOil() {
    Engine::Scene* town = GetRunningApp().FindScene(SceneNames::TownSceneName);
    if (!town || !CampaignManager::Instance()->CampaignData()) return;
    for (AuctionEstate* estate : town->GetRoot().GetAllBelow<AuctionEstate>()) {
        if (estate->GetEstate()) estate->DebugDisplayOil(*CampaignManager::Instance()->CampaignData());
    }
}

void LevelCheats::ToggleFog(LevelScript& level) {
    Engine::Node* fog = FindFog(level);
    if (!fog || !GetRefusal(level).empty()) return;
    bool& isShown = Fog::Of(level.GetScene()).IsShown;
    isShown = !isShown;
    fog->SetOpacity(isShown ? 1 : 0);
    level.level->TilesUncovered().Raise(level.level->Data().Ground,
                                        {std::vector<GroundPanel>()});  // an empty list only redraws wells and lava
}

void LevelCheats::ToggleGroundHeight(LevelScript& level) {
    if (GetRefusal(level).empty()) level.level->CheatShowGround();
}

void LevelCheats::ToggleFrameRate() { DisplaySettings::SetFrameRate(DisplaySettings::GetFrameRate() == 30 ? 60 : 30); }

std::string GetBuildInformation() {
    const Engine::App& app = GetRunningApp();
    const Versions& versions = *Versions::Instance();
    const auto languages = Engine::Device::GetLanguages();
    const struct mallinfo2 memory = mallinfo2();
    const auto name = [](bool answer) { return answer ? "True" : "False"; };
    return fmt::format(
        "GUID: {} / \nEngine Version: {}\nApplication version: {}\nSystem Language: {}\nStats:\n"
        "Instancing supported: {}\nBatch Mode: {}\nInternet reachability: {}\nHeap size: {}\n"
        "Total allocated memory: {}",
        GetBuildGuid(), versions.GameVersion, ApplicationVersion, languages.empty() ? "unknown" : languages.front(),
        name(false), name(!app.Window), IsInAnyNetwork() ? "Reachable" : "NotReachable", memory.arena + memory.hblkhd,
        memory.uordblks + memory.hblkhd);
}

}  // namespace Gushmere::Client
