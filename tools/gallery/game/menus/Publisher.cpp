/*
 * Takes pictures of the windows that the publisher's side shows: legal pages, account centre,
 * help, a failed login and the limits on playing time. The first block opens the start screen and
 * then calls the wrapper directly instead of clicking buttons. It changes the stored account and
 * the simulated phone's answers on the way, so the order of its pictures matters. The second block
 * shows its messages above a running level.
 */
#include "client/app/ChinaAntiAddiction.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/publisher/HalvaneWrapper.hpp"
#include "client/publisher/InstallationAccount.hpp"
#include "client/publisher/sdk/HalvaneActivity.hpp"
#include "tools/gallery/game/level/Played.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

PICTURES(publisher) {
    HalvaneWrapper& publisher = *HalvaneWrapper::Instance();
    stage.App.OpenScene(SceneNames::StartupSceneName);
    stage.Hand.Step(2);
    stage.Hand.Click(Engine::PixelPoint{400, 250});  // skips the opening titles
    stage.Hand.Wait(1);
    // Closes the window again after the picture, so that the next one doesn't appear on top of it.
    const auto save = [&](const char* state) {
        stage.Hand.Step(2);
        stage.Save(state);
        stage.ClosePopups();
        stage.Hand.Step();
    };
    stage.ClosePopups();
    for (const char* page : {"Privacy", "License", "Protocol"}) {
        publisher.Start(page, "", "");
        save(page);
    }
    publisher.AccountCenter();
    save("account");
    std::filesystem::remove_all(stage.App.Options.UserFolder / "account");  // makes the server create another account
    // The folder must be gone before this call, as a kept account would simply be opened again.
    // The account centre is then shown a second time with the new account in use.
    InstallationAccount::Open();
    publisher.AccountCenter();
    save("former_account");
    publisher.Helper();
    save("help");
    HalvaneActivity& phone = *HalvaneActivity::Instance();
    // The phone is a shared instance, so its usual answers are kept here and put back after the
    // failed login.
    const HalvaneActivity::Answers usual = phone.Says;
    phone.Says.Status = std::string("0");
    phone.Says.Memo = Localization::GetString("publisher_login_failed");
    // The failure is what the picture needs, so the handler swallows the exception. Nothing waits
    // for the login itself; the steps in save give it time to fail.
    MultiplayerManager::Instance()->LogIn().Catch(Engine::NoOwner, [](const std::exception&) {});
    save("login_failed");
    phone.Says = usual;
}

// The message about limited playing time for minors and players who haven't identified themselves.
PICTURES(play_time) {
    Gallery::PlayLevel(stage);
    for (const char* reason : {"play_time_night", "play_time_guest", "play_time_minor"}) {
        stage.App.GetOverlay().GetRoot().AddChild().Add<ChinaAntiAddiction>().QuitGame(reason);
        stage.Hand.Step(2);
        // Moves the pointer past the ten characters of the common prefix, so play_time_night is
        // saved as night. All reasons in the list must therefore begin with that prefix.
        stage.Save(reason + std::string_view("play_time_").size());
        stage.ClosePopups();
        stage.Hand.Step(2);
    }
}
