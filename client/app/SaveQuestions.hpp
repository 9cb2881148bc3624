#pragma once
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/online/CloudSaver.hpp"
#include "engine/async/Promise.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Keeps the player's games the same on all devices. Before play goes on, the saves are synchronised, and the player is
// asked about conflicts. If the open game was continued on another device, it is reopened from there.
//
//   SaveQuestions::Instance().BeforePlay().Then(this, [this] { StartLevel(); });
class SaveQuestions : public Engine::Component {
public:
    static SaveQuestions& Instance();  // returns the only instance, which survives changes of scenes
    // Resolved as soon as play can go on. If the saves can't be synchronised, this takes a few seconds at most. The
    // caller's scene no longer exists if the open game was reopened.
    Engine::Promise<> BeforePlay();
    Engine::Promise<> Ask();  // asks the player; resolved when all questions are answered

    void Created() override;
    void Update() override;

private:
    bool HasMessage() const;
    void ShowNotice(const std::string& key);
    Engine::Routine AskAll(Engine::Promise<> done);
    Engine::Routine ResolveCampaignConflict(SavefileHelper::CampaignConflict contested);
    Engine::Routine CloseGame(CloudSaveData there, std::function<void()>& resume);
    Engine::Promise<> asking = Engine::Promise<>::Resolved();
    Engine::Handle<GlobalPopup> notice;  // the open message of SavefileHelper::Notices
};

}  // namespace Gushmere::Client
