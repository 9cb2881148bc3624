#pragma once
#include <memory>
#include <string>

#include "client/screens/recaps/YearRecap.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Shows the recaps of years that all players of an online campaign have finished.
class YearRecaps : public Engine::Component {
public:
    void Created() override;
    void Start() override;
    void ShowDue();  // shows the recap of a finished year that the player hasn't seen yet

private:
    RecapOrder FindLatest() const;
    void ShowLatest();  // shows the latest recap; called by the town hall's ticket
    Engine::Routine Tell(RecapOrder order, bool isIntroduced);
    Engine::Routine Introduce(RecapOrder order);
    void Open(const RecapOrder& order);
    void Announce(const std::string& text, const std::shared_ptr<int>& unread);
    void AnnounceAbsentPlayers(int occasion, const std::shared_ptr<int>& unread);

    int shown = -1;  // the last year whose recap was shown
};

}  // namespace Gushmere::Client
