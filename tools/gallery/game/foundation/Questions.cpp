/*
 * Takes pictures of the questions and messages that can appear over a level. The first set opens
 * popups one after another in a single level, and the second makes a save fail for real to show
 * the note and the question about unsaved progress.
 */
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/NoConnectionPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/publisher/CloseApplicationDialog.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "client/saves/UnsavedSign.hpp"
#include "tools/gallery/game/level/Played.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

PICTURES(popup) {
    // Each popup is closed before the next one opens, so that they don't pile up in the pictures.
    const auto show = [&](const std::string& name, const std::function<void()>& open) {
        open();
        stage.Save(name);
        stage.ClosePopups();
        stage.Hand.Step();
    };
    Gallery::PlayLevel(stage);
    show("quit", [] { CloseApplicationDialog::DisplayPopup(); });
    show("no-connection", [] { NoConnectionPopup::Display(); });
    show("result_unsaved", [] { NoConnectionPopup::Display().SetBodyText(Localization::GetString("result_unsaved")); });
    for (const char* key : {"level_save_failed", "progress_load_error_body", "level_broken", "save_made_room",
                            "account_brought", "games_inside_restored", "games_inside_lost"})
        show(key, [&] { GlobalPopup::Display(Localization::GetString(key)); });
    show("loan", [] {
        GlobalPopupConfig config;
        config.BodyText = Localization::GetString("loan_confirmation", {"amount", "¥1'000"});
        config.HasOkButton = config.HasCancelButton = config.HasCloseButton = true;
        config.OkButtonText = Localization::GetString("ok");
        config.CancelButtonText = Localization::GetString("cancel");
        GlobalPopup::Display(std::move(config));
    });
}

PICTURES(unsaved) {
    SavefileHelper& saves = *SavefileHelper::Instance();
    // The folder inside keeps the blocking folder from being empty, because an empty one could be
    // removed or replaced like a file.
    const auto refuses = stage.App.Options.UserFolder / "userdata" / std::to_string(saves.GetUserID()) /
                         "LevelProgress/singleGameProgress.bin.new/full";
    std::filesystem::create_directories(refuses);  // a folder at the file's path makes saving fail
    Gallery::PlayLevel(stage);
    stage.App.GetOverlay().GetRoot().AddTemplate("widgets/unsaved_note");
    saves.SaveSingleGameSave({});
    stage.Save("note");
    // The action for leaving is empty, since the picture needs only the question.
    UnsavedSign::Leave([] {});
    stage.Save("question");
    // Removes the blocking folder together with its content. If it stayed, later saves of this
    // user would fail too.
    std::filesystem::remove_all(refuses.parent_path());
}
