/*
 * Takes pictures of the settings pages, a speech in large letters, the account forms and the
 * message of the day. The settings block keeps one menu open and switches its pages, first without
 * saves and then with some, before it builds the menu again as on a phone. Display settings and
 * the kind of device are shared, so the blocks put them back after the pictures that need them.
 */
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/running/Desktop.hpp"
#include "client/foundation/start/DisplaySettings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/settings/AccountForms.hpp"
#include "client/menus/settings/SettingsMenu.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "core/records/Json.hpp"
#include "tools/gallery/Stage.hpp"
#include "tools/gallery/game/menus/FakeSave.hpp"
#include "tools/gallery/game/menus/FakeServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

PICTURES(settings) {
    Gallery::FakeServer::Open(stage.App, {});
    Engine::Node& canvas = stage.OpenCanvas();
    canvas.AddTemplate("menus/country");
    auto& menu = canvas.AddTemplate<SettingsMenu>("menus/settings");
    stage.Hand.Step(2);
    for (const char* page : {"game", "graphics", "mouse", "accessibility", "language", "user", "credits", "licences"}) {
        menu.Open(page);
        stage.Hand.Step(3);
        stage.Save(page);
    }
    // This must come before the calls to Keep, while the list of saves is still empty.
    menu.Open("saves");
    stage.Hand.Step(3);
    stage.Save("no_saves");
    // Leaves the page while the saves are added, so that opening it again below builds the list
    // with them.
    menu.Open("game");
    SavefileHelper& saves = *SavefileHelper::Instance();
    // Two saves of the same campaign from different years give the list more than one entry under
    // one name.
    for (const int year : {4, 17}) saves.Keep("vantrel", Gallery::MakeSave("vantrel_expert", year, year));
    SingleGameSave land;
    // The progress is optional and has to be created before its parts can be set. The tenant's
    // input is then given an empty value, so that it counts as present too.
    land.LevelProgressData.emplace().SingleGameLevelInput = LevelGenInput::SampleInput(7);
    land.LevelProgressData->SingleGameLevelInput->Province = "snow";
    land.LevelProgressData->TenantLevelInput = TenantLevelInput{};
    saves.Keep(GetLevelName(land.Type), land);
    menu.Open("saves");
    stage.Hand.Step(3);
    stage.Save("saves");
    menu.Open("licences");
    stage.Hand.Step(3);
    stage.Hand.Click("Vollkorn");
    stage.Hand.Step(3);
    stage.Save("licence");
    menu.Open("privacy");
    stage.Hand.Step(3);
    stage.Save("privacy");
    // The readable font may already be on, for instance because the chosen language needs it, so
    // its former state is restored. Large texts are simply switched off again.
    const bool wasReadable = Settings::ReadableFont.IsOn();
    DisplaySettings::SetReadableFont(true);
    DisplaySettings::SetLargeTexts(true);
    menu.Open("accessibility");
    stage.Hand.Step(3);
    stage.Save("easy_to_read");
    DisplaySettings::SetReadableFont(wasReadable);
    DisplaySettings::SetLargeTexts(false);
    // The old menu is removed and the device changed before the template is added, as the new menu
    // adapts to the device when it's created. The flag is set back afterwards for the pictures
    // that follow.
    menu.GetNode().Destroy();
    Desktop::Instance()->IsDesktop = false;
    canvas.AddTemplate("menus/settings");
    stage.Hand.Step(3);
    stage.Save("phone");
    Desktop::Instance()->IsDesktop = true;
}

PICTURES(large_speech) {
    // Large texts are switched on before the panel exists, so it's laid out with them from the
    // start.
    DisplaySettings::SetLargeTexts(true);
    auto& panel = stage.OpenCanvas().AddTemplate<GuyPanel>("widgets/guy_panel");
    // The mapping must contain the mayor, as the result of the search is dereferenced at once.
    panel.SetGuy(*GuyMapping::Get().Find("mayor"));
    panel.Dialog->Text = Localization::GetString("gallery_speech_long");
    stage.Hand.Step(3);
    stage.Save();
    DisplaySettings::SetLargeTexts(false);
}

PICTURES(account_forms) {
    Engine::Node& canvas = stage.OpenCanvas();
    auto& login = canvas.AddTemplate("Prefabs/LoginMenu");
    stage.Hand.Step(2);
    stage.Save("login");
    login.Destroy();
    auto& form = canvas.AddTemplate<RegisterMenu>("menus/settings/register");
    // Shows the error directly, without filling in two different passwords.
    form.ShowError(Localization::GetString("passwords_no_match"));
    stage.Hand.Step(2);
    stage.Save("register");
}

PICTURES(message_of_the_day) {
    // The messages run from tick 0 to the last possible one, so they are valid whenever the
    // pictures are taken. The first one holds an English and a Chinese text, separated by a number
    // sign.
    constexpr int64_t Never = DateTime::MaxTicks;
    Gallery::FakeServer::Open(stage.App,
                              {{"/motd",
                                {ToJson(Models::GetLatestMotd{
                                    {{"Sunday at eight: everybody on the island!#星期天晚上八点，岛上见！", 0, Never},
                                     {"The old messages have been painted over.", 0, Never}}})}}});
    stage.OpenCanvas().AddTemplate("menus/motd");
    stage.Hand.Step(3);
    stage.Save();
}
