/*
 * Sets up a campaign's street as it looks at a given occasion. Each building's own occasion is
 * compared with the given one to decide whether it stands, is being built or is hidden; then the
 * door, name, statue and year follow.
 */
#include "tools/pictures/Streets.hpp"

#include <algorithm>

#include "client/foundation/texts/Localization.hpp"
#include "core/campaign/Campaign.hpp"
#include "engine/app/App.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/Label.hpp"

using namespace Engine;
using Gushmere::Client::Localization;

namespace {

constexpr const char* Parts[] = {"body", "doorClosed", "plate"};

// At occasion 4, a building of occasion 4 stands, one of 5 shows only its construction site, and
// one of 6 is hidden whole.
void ShowState(Node& building, bool stands, bool isBuilt) {
    building.SetActive(stands || isBuilt);
    building.Find("underConstruction")->SetActive(!stands);
    for (const char* part : Parts) building.Find(part)->SetActive(stands);
}

// Must come after ShowState, which turns the closed door on again.
void OpenDoor(Node& building) {
    building.Find("doorClosed")->SetActive(false);
    building.Find("door")->SetActive(true);
    building.Find("buildingPointer")->SetActive(true);
}

}  // namespace

void Pictures::ShowStreet(Node& canvas, const Gushmere::Campaign::Campaign& campaign, int occasion) {
    Node& street = canvas.AddTemplate("town/street_" + campaign.Name);
    for (const auto& record : campaign.Buildings) {
        // The street's template needs a node named after each building of the campaign.
        Node& building = *street.Find(record.Name);
        const bool stands = record.Occasion <= occasion;
        ShowState(building, stands, record.Occasion == occasion + 1);
        if (stands && record.Occasion == occasion && occasion > 1) OpenDoor(building);
        // The new saloon takes the old one's place.
        if (stands && (record.Name == "saloon2" || record.Name == "saloon3")) street.Find("saloon")->SetActive(false);
        building.Find<Label>("buildingName")->Text = Localization::GetString(record.Name);
    }
    if (Node* statue = street.Find("statue")) {
        // The stage rises every three occasions and stops at 3: occasion 2 gives 0, 7 gives 2 and
        // 12 gives 3.
        const int stage = std::min(3, occasion / 3);
        statue->Require<Image>().Picture =
            canvas.GetScene().GetApp().Resources.GetSprite("street/statue_" + std::to_string(stage));
    }
    street.Find<Label>("townhall/yearText")->Text = std::to_string(1900 + occasion);
}
