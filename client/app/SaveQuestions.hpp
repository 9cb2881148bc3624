#pragma once
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/online/CloudSaver.hpp"
#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Asks the player what reading the copy of his saves has left to him: at the start, before he goes on from older ones,
// and when he comes back to a game that was open while he played elsewhere; then as soon as he is in town or menu.
//
//   auto asking = SaveQuestions::Instance().Ask();
//   co_await asking;
class SaveQuestions : public Engine::Component {
public:
    static SaveQuestions& Instance();  // lives over all scenes
    Engine::Promise<> Ask();           // holds once he has answered all

    void Created() override;
    void Update() override;

private:
    Engine::Routine AskAll(Engine::Promise<> done);
    Engine::Routine AskForCampaign(SavefileHelper::Contested contested);
    Engine::Promise<> LeaveCampaign();
    Engine::Promise<> asking = Engine::Promise<>::Resolved();
};

// Whether the player agrees. Waits as long as he thinks; there is room for long answers.
Engine::Promise<bool> AskPlayer(const Engine::Component& owner, GlobalPopupConfig popup);
GlobalPopupConfig MakeQuestion(const char* text, const char* ok, const char* cancel);  // keys of texts

}  // namespace Gushmere::Client
