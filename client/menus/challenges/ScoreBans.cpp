/*
 * Removes scores and opens recordings by number. The dialog sends one or two requests, depending
 * on the button pressed, and tells its caller only after they have succeeded. The button component
 * asks for a score's number, fetches that recording and hands it either to the scene switcher or
 * to a text file. On both paths the promise of the request goes to BadRequestPopup.
 */
#include "client/menus/challenges/ScoreBans.hpp"

#include <fmt/format.h>

#include <utility>

#include "base/Files.hpp"
#include "base/Log.hpp"
#include "base/ParseNumber.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/PromiseExtensions.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/menus/ChallengeTexts.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "core/multiplayer/LevelCheck.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/text/RichText.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

static Engine::Promise<> BanScore(const Multiplayer::Models::PlayerScore& score) {
    return MultiplayerManager::Instance()->Ask(Endpoints::BanScore, {{"scoreid", std::to_string(score.ID)}});
}
static Engine::Promise<> BanPlayer(const Multiplayer::Models::PlayerScore& score) {
    return MultiplayerManager::Instance()->Ask(Endpoints::BanUser, {{"userid", std::to_string(score.UserID)}});
}

void ShowReplayBanDialog(Engine::PromiseOwner owner, int rank, const Multiplayer::Models::PlayerScore& score,
                         std::function<void()> onBanned) {
    // These values serve both the question and the notice of success. The name is text that a
    // player chose, so it passes through PlainText before it is put into a message.
    const Localization::Values which{"rank",  std::to_string(rank),
                                     "score", std::to_string(score.Score),
                                     "name",  Engine::PlainText(score.Username),
                                     "id",    std::to_string(score.UserID)};
    // The common ending of both answers. The request has already been started when its promise
    // arrives here. onBanned runs before the notice is shown, and neither happens if the request
    // fails.
    const auto ban = [owner, which, onBanned = std::move(onBanned)](const Engine::Promise<>& done,
                                                                    const char* success) {
        BadRequestPopup(done.Then(owner, [which, success, onBanned] {
            onBanned();
            GlobalPopupConfig notice =
                GlobalPopupConfig::Notice(Localization::GetStringWithOptionalValues(success, which));
            notice.HeaderText = Localization::GetString("ban_success");
            GlobalPopup::Display(std::move(notice));
        }));
    };
    GlobalPopupConfig question = GlobalPopupConfig::Question(
        Localization::GetStringWithOptionalValues("ban_question", which), "ban_player", "ban_score");
    question.HeaderText = Localization::GetString("ban_header");
    // The cancel button is an answer of its own here, as it removes the single score. The close
    // button is therefore needed as the way out that bans nothing.
    question.HasCloseButton = question.HighlightsOk = question.HighlightsCancel = true;
    // Both requests are joined into one promise, so onBanned is called once and not per request.
    // The score is captured by copy, since the reference may be gone by the time a button is
    // pressed.
    question.OkButtonCallback = {owner, [ban, score] {
                                     ban(Engine::All({BanPlayer(score), BanScore(score)}), "ban_player_done");
                                 }};
    question.CancelButtonCallback = {owner, [ban, score] { ban(BanScore(score), "ban_score_done"); }};
    GlobalPopup::Display(std::move(question));
}

// ---- Recordings by their number

// Opens the recording of any score by the score's number. It can be watched, or saved as a text file with one command
// per line.
class AdminReplayButton : public Engine::Component {
public:
    // Decides which question OnPress asks and what Load does with the recording: true writes it to
    // a file, false plays it.
    GUSHMERE_MEMBERS((bool, saves))
    void Created() override { Listen(GetNode().Require<Engine::Button>().Clicked, &AdminReplayButton::OnPress); }

private:
    void OnPress() {
        GlobalPopupConfig question = GlobalPopupConfig::Notice(
            Localization::GetString(saves ? "admin_save_replay_ask" : "admin_load_replay_ask"));
        question.HeaderText = Localization::GetString("admin_load_replay");
        question.InputPlaceholderText = Localization::GetString("admin_replay_id");
        question.HasInputField = question.HasCloseButton = true;
        question.OkButtonCallback = {this, [this](const GlobalPopupOutput& output) {
                                         // If no number can be read from the input, no request is
                                         // sent.
                                         if (const auto score = Base::ParseNumber<int>(output.textboxOutput))
                                             Load(*score);
                                     }};
        GlobalPopup::Display(std::move(question));
    }

    void Load(int score) {
        const auto use = [this, score](const Models::GetChallengeReplay& replay) {
            if (saves) return Save(score, replay);
            SceneSwitcher::Instance()->LoadChallengeReplay(replay, DescribeChallenge("", {}, {}));
        };
        BadRequestPopup(MultiplayerManager::Instance()
                            ->Ask(Endpoints::GetChallengeReplayByID, {{"score", std::to_string(score)}})
                            .Then(this, use));
    }

    void Save(int score, const Multiplayer::Models::GetChallengeReplay& replay) const {
        std::string lines;
        for (const LevelCommand& command : Multiplayer::LevelCheck::Unpack(replay.ReplayCommandsBase64)) {
            // The age is padded on the left to ten places, so that the commands line up: an age of
            // 250 becomes seven spaces and 250, followed by the dash and the command's name.
            lines += fmt::format("{:>10} - {}\n", command.Age, CommandName(command.CommandID));
        }
        const auto folder = GetApp().Options.UserFolder / "challengereplays";
        // Has to come before the writing, as the folder may not exist yet. Missing parents are
        // created too, and a folder that is already there is no error. The score's number alone
        // names the file, so saving the same score again leads to the same path.
        std::filesystem::create_directories(folder);
        const auto path = folder / (std::to_string(score) + ".txt");
        Base::WriteFileSafely(path, lines);
        Base::Log("AdminSaveReplayButton").Info("Stored replay as '{}'", path.string());
    }
};
ENGINE_COMPONENT(AdminReplayButton);

}  // namespace Gushmere::Client
