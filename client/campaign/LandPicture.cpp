#include "client/campaign/LandPicture.hpp"

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "client/campaign/CampaignManager.hpp"
#include "client/saves/Save.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/level/BinaryRecords.hpp"

namespace Gushmere::Client {

// Each campaign on this device has one picture. Online campaigns share one, because players join new ones for ever.
static std::filesystem::path GetPictureFile() {
    const CampaignManager& campaigns = *CampaignManager::Instance();
    const std::string user = std::to_string(SavefileHelper::Instance()->GetUserID());
    return GetRunningApp().Options.UserFolder / "pictures" /
           (user + "_" + (campaigns.IsOnline() ? "online" : campaigns.CurrentSaveName) + ".land");
}

// Returns a number that differs between years. The file begins with it.
static int32_t Identify(const LevelStats& year) {
    Base::BinaryWriter writer;
    Write(writer, year);
    return static_cast<int32_t>(Base::Checksum(writer.Data()));
}

void KeepLandPicture(const LevelStats& year) {
    Base::BinaryWriter writer;
    writer.Int32(Identify(year));
    writer.Raw(year.Screenshot);
    const auto write = [](const std::filesystem::path& file, std::string_view contents) {
        try {
            Base::WriteFileSafely(file, contents);
        } catch (const std::exception& error) {  // isn't repeated, because the saves would have to wait for it
            Base::Log("LandPicture").Warn("The land's picture can't be stored: {}", error.what());
        }
    };
    GetFileWriter().Write(GetPictureFile(), std::string(writer.Data().begin(), writer.Data().end()), write);
}

void RestoreLandPicture(LevelStats& year) {
    const std::filesystem::path file = GetPictureFile();
    if (std::error_code none; !year.Screenshot.empty() || !std::filesystem::exists(file, none)) return;
    try {
        const Base::Bytes contents = Base::ReadBytes(file);
        Base::BinaryReader reader(contents);
        if (reader.Int32() != Identify(year)) return;
        const auto picture = reader.Raw(reader.Left());
        year.Screenshot.assign(picture.begin(), picture.end());
    } catch (const std::exception& error) {
        Base::Log("LandPicture").Warn("The land's picture can't be read: {}", error.what());
    }
}

}  // namespace Gushmere::Client
