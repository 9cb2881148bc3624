/*
 * Brings the saves in other users' folders under "userdata" into those of the current user. One
 * GatherSaves picks the folders and calls the other for each; that one switches the helper to the
 * former user, reads his saves, switches back, settles campaigns that exist on both sides and
 * stores the result. The switch changes state that the whole helper uses, so it has to be undone
 * on failure too.
 */
#include <algorithm>
#include <charconv>

#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/saves/AnonymousSaves.hpp"
#include "client/saves/SavefileHelper.hpp"

// Saves used to lie by the id that a server gives: whoever went to a friend's server found none of his there, and began
// anew. Once, all of them come together. Nothing is deleted.
namespace Gushmere::Client {
namespace {

namespace fs = std::filesystem;

constexpr const char* IsDone = "saves_gathered";

constexpr int Nobody = -1;

// The whole name must be a number: "12" gives 12, while "12a" and an empty name give Nobody.
int GetUser(const fs::path& folder) {
    const std::string name = folder.filename().string();
    int user = 0;
    const auto [rest, error] = std::from_chars(name.data(), name.data() + name.size(), user);
    return error == std::errc() && rest == name.data() + name.size() ? user : Nobody;
}

int GetYear(const CampaignSave& save) { return save.CampaignData ? save.CampaignData->Occasion : 0; }

}  // namespace

void SavefileHelper::GatherSaves() {
    Engine::Preferences& preferences = GetRunningApp().Preferences;
    if (preferences.Has(IsDone)) return;
    std::vector<int> former;
    std::error_code none;
    for (const auto& entry : fs::directory_iterator(GetRunningApp().Options.UserFolder / "userdata", none)) {
        const int user = entry.is_directory(none) ? GetUser(entry.path()) : Nobody;
        const bool isTaken = user == 0 && AnonymousSaves::AreTaken();
        if (user != Nobody && user != GetUserID() && !isTaken) former.push_back(user);
    }
    try {
        for (const int user : former) GatherSaves(user);
        // Reached if no folder has thrown; otherwise the mark stays unset and the next call tries
        // again.
        preferences.SetInt(IsDone, 1);
    } catch (const std::exception& error) {
        Base::Log("SavefileHelper").Error("Former saves can't be brought here yet: {}", error.what());
    }
}

// Of two campaigns the one that went further is gone on with, and the other is kept.
void SavefileHelper::GatherSaves(int formerUser) {
    const CloudSaveData own = GetCloudSaveData({});
    const auto lookAt = [this](std::optional<int> user) {
        progress.reset();
        scores.reset();
        lookedAt = user;
    };
    // Written out before lookAt drops the loaded progress and scores.
    SaveProgress();
    SaveScores();
    CloudSaveData former;
    lookAt(formerUser);
    // Has to be worked out while the former user is looked at, because UserDirectory() is the
    // current user's again further down.
    const fs::path levels = UserDirectory() / "LevelProgress";
    try {
        former = GetCloudSaveData({});
    } catch (...) {
        lookAt({});
        throw;
    }
    lookAt({});
    bool hasKept = false;
    for (size_t i = 0; i < former.CampaignSaves.size(); ++i) {
        CampaignSave& save = former.CampaignSaves[i];
        const auto name = std::ranges::find(own.CampaignSaveNames, former.CampaignSaveNames[i]);
        if (name == own.CampaignSaveNames.end()) continue;
        const CampaignSave& here = own.CampaignSaves[static_cast<size_t>(name - own.CampaignSaveNames.begin())];
        if (save.Timestamp == here.Timestamp) continue;  // copied together
        const bool isFurther = GetYear(save) > GetYear(here);
        Keep(*name, isFurther ? here : save);
        hasKept = true;
        // If the save here has the stamp 500, the former one gets 501 when it is further and 499
        // otherwise, whatever its real stamp was. Equal years count as not further, so the save
        // here stays.
        save.Timestamp = {here.Timestamp.Ticks + (isFurther ? 1 : -1)};  // the later one stays
    }
    StoreCloudSaveData(former);
    if (hasKept) GlobalPopup::Display(Localization::GetString("save_set_aside"));
    std::error_code none;
    fs::create_directories(UserDirectory() / "LevelProgress", none);
    fs::copy(levels, UserDirectory() / "LevelProgress", fs::copy_options::skip_existing, none);
}

}  // namespace Gushmere::Client
