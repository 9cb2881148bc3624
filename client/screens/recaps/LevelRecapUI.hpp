#pragma once
#include <vector>

#include "client/screens/recaps/RecapIntro.hpp"
#include "client/screens/recaps/RecapTenantUI.hpp"
#include "client/screens/recaps/YearRecap.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

// What everybody made of a year, the worst first and the best with a laurel.
class LevelRecapUI : public RecapView {
public:
#define LEVEL_RECAP_FIELDS(F)                             \
    F(Engine::Child<Engine::Node>, tenantsRoot, {})       \
    F(std::string, tenantPrefab, "screens/recaps/tenant") \
    F(Engine::Child<Engine::Label>, currentYearText, {})  \
    F(Engine::Child<RecapIntro>, intro, {})               \
    F(Engine::Child<Engine::Button>, nextButton, {})      \
    F(Engine::Child<Engine::Touchable>, skipOverlay, {})  \
    F(float, sheetIntroItemDelay, 0.7f)                   \
    F(float, endingDelay, 0.8f)
    GUSHMERE_FIELDS(LEVEL_RECAP_FIELDS)
#undef LEVEL_RECAP_FIELDS

    void ShowRecap(const RecapOrder& order) override;
    void Created() override;

private:
    Engine::Routine Display();
    void SkipAnimations();
    void Finish();
    std::vector<Engine::Handle<RecapTenantUI>> TenantUIs;
};

}  // namespace Gushmere::Client
