/*
 * Takes a picture of each wanted person offering the same deal in a running level, so that only
 * the person differs.
 */
#include "client/foundation/content/GuyMapping.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/guys/GuyManager.hpp"
#include "tools/gallery/game/level/Played.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

PICTURES(person) {
    GuyManager& guys = GuyManager::Of(Gallery::PlayLevel(stage));
    for (const GuyMap& guy : GuyMapping::Get().guyMaps) {
        if (!stage.IsWanted(guy.guyID)) continue;
        GuyDialog dialog(guy.guyID, {-20, 0}, {-20, 0});
        dialog.Dialog = Localization::GetString("company_deal_offer",
                                                {"price", "¥1'250", "company", Localization::GetString("right_inc")});
        dialog.HasOkButton = dialog.HasCancelButton = dialog.PauseGame = true;
        // The person doesn't walk, so half a second is enough before the picture.
        dialog.WalkGuy = false;
        guys.QueueGuyDialog(std::move(dialog));
        stage.Hand.Wait(0.5f);
        stage.Save(guy.guyID);
        // Empties the queue as well, so that the next person's dialog doesn't have to wait behind
        // this one.
        guys.EmptyQueueAndClosePanel();
        stage.Hand.Wait(0.2f);
    }
}
