#pragma once
#include <vector>

#include "client/screens/recaps/RecapIntro.hpp"
#include "client/screens/recaps/RecapTenantUI.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// Shows all players' results of a year. The lowest appears first, and the best gets a laurel wreath.
class LevelRecapUI : public RecapView {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, tenantsRoot), (std::string, tenantPrefab, "screens/recaps/tenant"),
                     (Engine::Child<Engine::Label>, currentYearText), (Engine::Child<RecapIntro>, intro),
                     (Engine::Child<Engine::Button>, nextButton), (Engine::Child<Engine::Label>, nextText),
                     (Engine::Child<Engine::Touchable>, skipOverlay), (float, sheetIntroItemDelay, 0.7f),
                     (float, endingDelay, 0.8f))

    void ShowRecap(const RecapOrder& order) override;
    void Created() override;

private:
    Engine::Routine Display();
    void SkipAnimations();
    void Finish();
    std::vector<Engine::Handle<RecapTenantUI>> TenantUIs;
};

}  // namespace Gushmere::Client
