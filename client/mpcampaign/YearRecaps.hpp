#pragma once
#include <memory>
#include <string>

#include "client/screens/recaps/YearRecap.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// What an online town tells of the years that all players have finished.
class YearRecaps : public Engine::Component {
public:
    void Created() override;
    void Start() override;
    void ShowDue();  // of a year that all have finished and the player hasn't seen

private:
    RecapOrder FindLatest() const;
    void ShowLatest();  // the town hall's ticket
    Engine::Routine Tell(RecapOrder order, bool isIntroduced);
    void Announce(const std::string& text, const std::shared_ptr<int>& untold);
    void NameAbsent(int occasion, const std::shared_ptr<int>& untold);

    int shown = -1;  // last: an occasion
};

}  // namespace Gushmere::Client
