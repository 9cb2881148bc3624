/*
 * Keeps two looks side by side, the one being tried on and the one known from the server, and
 * treats a difference as unsaved. A click on an option changes the first and redraws both lists;
 * saving sends it and, once accepted, makes it the known one. The name goes its own way: typed,
 * checked by the server, confirmed and posted, with Save remembered if it is pressed during the
 * check. Checks and loads are numbered, so a late answer can't overwrite newer input. The save
 * button depends on all this state and must be updated after it changes.
 */
#include "client/menus/people/CosmeticsMenu.hpp"

#include <cmath>
#include <utility>

#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/people/NameChange.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/Refusals.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "core/multiplayer/UserNames.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(CosmeticsMenu);

static const std::string& GetOwnName() { return MultiplayerManager::Instance()->Session.Username; }
static std::string GetOwnID() { return std::to_string(MultiplayerManager::Instance()->Session.UserID); }

void CosmeticsMenu::Created() {
    usernameInput->MostUnits = Multiplayer::LongestUserName;
    Listen(usernameInput->Changed, [this] {
        usernameError = false;  // the error belongs to the previous input; the new name may be valid
        UpdateSaveChangesButton();
    });
    Listen(usernameInput->Ended, &CosmeticsMenu::OnEnteredNewUsername);
    Listen(resetUsernameButton->Clicked, &CosmeticsMenu::ResetUsername);
    Listen(confirmationButton->Clicked, &CosmeticsMenu::SaveChanges);
    // Skipped if Initialize has already run, since its LoadLook has raised `loads` above 0.
    if (loads == 0) Initialize();
}

void CosmeticsMenu::Enabled() {
    if (!HasChanges()) ResetUsername();  // unsaved input is kept while the player looks at other pages
    ShowLook();
    CheckIfUsernameChangeTimerAllows();
}

// ---- The look

CosmeticsMenu::Look CosmeticsMenu::ReadLook(const CosmeticsManager::Ids& ids) {
    return {CosmeticsManager::GetCosmeticWithType(ids, CosmeticType::PORTRAIT).id,
            CosmeticsManager::GetCosmeticWithType(ids, CosmeticType::PORTRAIT_FRAME).id};
}

void CosmeticsMenu::ShowUser() {
    if (userID != MultiplayerManager::Instance()->Session.UserID) return Initialize();
    ResetUsername();
}

void CosmeticsMenu::Initialize() {
    userID = MultiplayerManager::Instance()->Session.UserID;
    // An empty set of ids yields the default look. Both looks start equal, so nothing counts as
    // changed until the player chooses something.
    current = previous = ReadLook({});
    hasLoadedCosmetics = false;
    ResetUsername();
    ShowLook();
    LoadLook().Catch(this,
                     // If the request fails, the default look stays visible. The player's look is then requested again
                     // before saving.
                     [](const std::exception&) {});
}

// Requests the player's current look. Parts that the player has already changed are kept.
Engine::Promise<> CosmeticsMenu::LoadLook() {
    const int load = ++loads;
    return CosmeticsManager::Instance()->GetCosmeticIds(userID).Then(
        this, [this, load](const CosmeticsManager::Ids& ids) {
            // SaveLook raises `loads` too, so an answer that is older than a save is dropped here.
            if (load != loads) return;
            const Look worn = ReadLook(ids);
            // A part counts as untouched if it still equals `previous`. With `previous` {0, 4},
            // `current` {7, 4} and {2, 9} from the server, `current` becomes {7, 9}: the chosen
            // portrait stays and the frame is updated. `previous` must be replaced after the loop,
            // because the comparison needs its old value.
            for (int Look::*part : {&Look::Portrait, &Look::Frame}) {
                if (current.*part == previous.*part) current.*part = worn.*part;
            }
            previous = worn;
            hasLoadedCosmetics = true;
            ShowLook();
        });
}

void CosmeticsMenu::ShowLook() {
    for (const int id : {current.Portrait, current.Frame}) {
        currentFrameData->Wear(CosmeticsManager::GetDefinitions().at(static_cast<size_t>(id)));
    }
    ShowOptions(*portraits, CosmeticType::PORTRAIT, &Look::Portrait);
    ShowOptions(*frames, CosmeticType::PORTRAIT_FRAME, &Look::Frame);
    UpdateSaveChangesButton();
}

// Shows all portraits or all frames, each combined with the current choice of the other type.
void CosmeticsMenu::ShowOptions(Engine::List& list, CosmeticType type, int Look::*chosen) {
    std::vector<const Cosmetic*> options;
    for (const Cosmetic& one : CosmeticsManager::GetDefinitions()) {
        if (one.Is(type)) options.push_back(&one);
    }
    // The callback keeps its own copy of `options`, whose pointers lead into the definitions, so
    // these must stay in place while the list uses them.
    list.Show(options.size(), [this, options, chosen](Engine::ListRow& row, size_t i) {
        const Cosmetic& option = *options[i];
        Look look = current;
        look.*chosen = option.id;
        for (const int id : {look.Portrait, look.Frame}) {
            row.Get<FrameCosmeticData>("portrait").Wear(CosmeticsManager::GetDefinitions().at(static_cast<size_t>(id)));
        }
        row.Get<Engine::Label>("textObject").Text = Localization::GetString(option.lzName);
        const bool isChosen = current.*chosen == option.id;
        row.Get<Engine::Image>("selected").GetNode().SetActive(isChosen);
        auto& button = row.Get<Engine::Button>(".");
        button.Interactable = !isChosen;
        row.Listen(button.Clicked, [this, chosen, id = option.id] {
            current.*chosen = id;
            // Both lists are redrawn, since the options of the other type are previewed with this
            // choice.
            ShowLook();
        });
    });
}

// ---- The name

void CosmeticsMenu::CheckIfUsernameChangeTimerAllows() {
    MultiplayerManager& server = *MultiplayerManager::Instance();
    const auto forbid = [this](const std::string& wait) {
        usernameError = true;
        usernameInput->Interactable = false;
        usernameErrorText->Text = Localization::GetString("not_allowed_to_change_yet") + wait;
        UpdateSaveChangesButton();
    };
    server.Ask(Endpoints::GetTimerAllowsUsernameChange, {{"userid", GetOwnID()}})
        .Then(this,
              [this, &server, forbid](bool isAllowed) {
                  usernameInput->Interactable = isAllowed;
                  if (isAllowed) return Engine::Promise<>::Resolved();
                  // Blocks the name at once with a message that has no number of days; this
                  // message stays if the second request fails.
                  forbid("");
                  return server.Ask(Endpoints::GetUsernameChangeTimeRemaining, {{"userid", GetOwnID()}})
                      .Then(this, [forbid](double days) {
                          // Rounds up, so that 2.1 days are shown as 3 and the last hours as 1
                          // rather than 0.
                          const std::string left = std::to_string(static_cast<int>(std::ceil(days)));
                          forbid("<br>" + Localization::GetString("change_username_days_left", {"daysLeft", left}));
                      });
              })
        // Ignores errors. When the player saves a new name, the server checks again whether it can be changed.
        .Catch(this, [](const std::exception&) {});
}

void CosmeticsMenu::OnEnteredNewUsername() {
    const std::string name = usernameInput->Text;
    // An empty name has no character other than a space either, so it is reset too.
    if (name.find_first_not_of(' ') == std::string::npos || name == GetOwnName()) return ResetUsername();
    const int check = ++checks;
    usernameError = isChecking = true;  // the name counts as invalid until the server has checked it
    savesWhenChecked = false;
    usernameErrorText->Text.clear();
    usernameLoadingIndicator->SetActive(true);
    UpdateSaveChangesButton();
    const auto conclude = [this, check](const std::string& error) {
        // A later entry or a reset has raised `checks`, so this answer is about a name that no
        // longer matters.
        if (check != checks) return;
        usernameError = !error.empty();
        usernameErrorText->Text = error;
        usernameLoadingIndicator->SetActive(false);
        isChecking = false;
        // The flag is cleared before the button is updated, which would otherwise stay disabled.
        // Only then does a Save pressed during the check go on.
        const bool saves = std::exchange(savesWhenChecked, false);
        UpdateSaveChangesButton();
        if (saves) usernameError ? ShowNameError(error) : SaveName();
    };
    MultiplayerManager::Instance()
        ->Ask(Endpoints::UsernameValid,
              {{"Username", name}, {"ChannelNo", HalvaneSdkHelper::Instance()->ChannelNumber}, {"OS", "1"}})
        .Then(this, [conclude](bool) { conclude(""); })
        .Catch(this, [conclude](const std::exception& error) { conclude(ExplainRefusal(error)); });
}

void CosmeticsMenu::ResetUsername() {
    // Makes the answer to a running check outdated, so that it can't bring back an error for the
    // discarded name.
    ++checks;
    usernameInput->Text = GetOwnName();
    friendCodeText->Text = MultiplayerManager::Instance()->Session.FriendCode;
    usernameErrorText->Text.clear();
    usernameLoadingIndicator->SetActive(false);
    usernameError = isChecking = savesWhenChecked = false;
    UpdateSaveChangesButton();
}

// ---- Saving

bool CosmeticsMenu::HasChanges() const {
    // During a check `usernameError` is true, so the typed name counts as a change only through
    // `isChecking`.
    return current != previous || isChecking || (!usernameError && usernameInput->Text != GetOwnName());
}

void CosmeticsMenu::UpdateSaveChangesButton() {
    confirmationButton->Interactable = HasChanges() && saving == 0 && !savesWhenChecked;
    saveChangesLoadingIndicator->SetActive(saving > 0 || savesWhenChecked);
    resetUsernameButton->GetNode().SetActive(usernameInput->Text != GetOwnName());
}

// Saves the name and the look independently, so that an invalid name doesn't affect the look.
void CosmeticsMenu::SaveChanges() {
    if (current != previous) SaveLook();
    // SaveName is called even if only the look has changed; it returns by itself if the name is
    // the same or invalid.
    if (!isChecking) return SaveName();
    savesWhenChecked = true;
    UpdateSaveChangesButton();
}

void CosmeticsMenu::SaveName() {
    const std::string name = usernameInput->Text;
    if (usernameError || name == GetOwnName()) return;
    ConfirmNewName(this, name, [this, name] { ChangeName(name); });
}

void CosmeticsMenu::ChangeName(const std::string& name) {
    CountSaving(1);
    PostNewName(name)
        .Then(this,
              [this] {
                  ResetUsername();
                  CheckIfUsernameChangeTimerAllows();
                  Saved.Raise(*this, userID);
              })
        .Catch(this, [this](const std::exception& error) { ShowNameError(ExplainRefusal(error)); })
        .Finally(this, [this] { CountSaving(-1); });
}

// Shows why a name is invalid, in a popup if the player has left the page.
void CosmeticsMenu::ShowNameError(const std::string& error) {
    usernameErrorText->Text = error;
    if (!GetNode().IsActiveInScene()) GlobalPopup::Display(error);
}

// A number is kept instead of a flag because name and look can be saved at once: it goes to 1,
// then 2, back to 1 after the first answer, and only at 0 can the indicator disappear.
void CosmeticsMenu::CountSaving(int more) {
    saving += more;
    UpdateSaveChangesButton();
}

// Saves the player's portrait and frame. The server only accepts both together, so the saved look is loaded first if
// necessary.
void CosmeticsMenu::SaveLook() {
    CountSaving(1);
    const auto done = [this] { CountSaving(-1); };
    if (!hasLoadedCosmetics) {
        // After loading, the inner SaveLook counts itself before `done` lowers the outer count, so
        // `saving` doesn't drop to 0 in between. If `hasLoadedCosmetics` is still false because
        // the answer was outdated, the look is loaded once more.
        LoadLook()
            .Then(this, [this] { SaveLook(); })
            .Catch(this, [](const std::exception& error) { DisplayRefusal(error); })
            .Finally(this, done);
        return;
    }
    // The player can go on choosing while the request runs. `previous` becomes what was sent, not
    // `current`, so a later choice still counts as unsaved.
    const Look sent = current;
    ++loads;
    MultiplayerManager::Instance()
        ->Ask(Endpoints::SetEquippedCosmetics, {}, {{sent.Portrait, sent.Frame}})
        .Then(this,
              [this, sent, user = userID](const Models::EquippedCosmetics&) {
                  // Uses the user at the time of sending, since `userID` may have changed by now.
                  CosmeticsManager::Instance()->SetCosmeticIds(user, {sent.Portrait, sent.Frame});
                  previous = sent;
                  Saved.Raise(*this, user);
              })
        .Catch(this, [](const std::exception& error) { DisplayRefusal(error); })
        .Finally(this, done);
}

void CosmeticsMenu::RevertChanges() {
    current = previous;
    ResetUsername();
    ShowLook();
}

void CosmeticsMenu::CloseMenu() {
    if (!HasChanges()) return Closed.Raise(*this, 0);
    GlobalPopupConfig question =
        GlobalPopupConfig::Question(Localization::GetString("cosmetics_save_changes_popup"), "cosmetics_save");
    question.HasCloseButton = true;
    question.OkButtonCallback = {this, [this] {
                                     // The page may close before the answers arrive; ShowNameError
                                     // then reports a refused name in a popup.
                                     SaveChanges();
                                     Closed.Raise(*this, 0);
                                 }};
    question.CancelButtonCallback = {this, [this] {
                                         // Needed before leaving, because Enabled keeps unsaved
                                         // input and would show it again.
                                         RevertChanges();
                                         Closed.Raise(*this, 0);
                                     }};
    GlobalPopup::Display(std::move(question));
}

}  // namespace Gushmere::Client
