#pragma once
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/online/CloudSaver.hpp"
#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Asks the player about conflicts between the saves on this device and their copy on the server. This happens when the
// game starts, and when the player returns to an open game after playing on another device. In that case, the questions
// wait until the town or the menu is open.
//
//   auto asking = SaveQuestions::Instance().Ask();
//   co_await asking;
class SaveQuestions : public Engine::Component {
public:
    static SaveQuestions& Instance();  // returns the only instance, which survives changes of scenes
    Engine::Promise<> Ask();           // asks the player; resolved when all questions are answered

    void Created() override;
    void Update() override;

private:
    Engine::Routine AskAll(Engine::Promise<> done);
    Engine::Routine ResolveCampaignConflict(SavefileHelper::CampaignConflict contested);
    Engine::Promise<> asking = Engine::Promise<>::Resolved();
};

// Shows a question and returns whether the player agrees. The popup has room for long texts.
Engine::Promise<bool> AskPlayer(const Engine::Component& owner, GlobalPopupConfig popup);
// Creates a question from the keys of its texts.
GlobalPopupConfig MakeQuestion(const char* text, const char* ok, const char* cancel);

}  // namespace Gushmere::Client
