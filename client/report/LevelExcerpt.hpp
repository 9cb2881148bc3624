#pragma once
#include <memory>

#include "client/report/ExcerptGraphs.hpp"
#include "client/report/PieGraph.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/Texture.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// Shows the report after a level on five pages. The data comes from SceneSwitcher. The town can also show the report
// over the street ("Prefabs/LevelExcerpt"), for the last level or the whole campaign.
class LevelExcerpt : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Toggle>, summaryTab), (Engine::Child<Engine::Toggle>, graphsTab),
                     (Engine::Child<Engine::Toggle>, earningsTab), (Engine::Child<Engine::Toggle>, spendingsTab),
                     (Engine::Child<Engine::Toggle>, screenshotTab), (Engine::Child<Engine::Node>, summaryPage),
                     (Engine::Child<Engine::Node>, graphsPage), (Engine::Child<Engine::Node>, earningsPage),
                     (Engine::Child<Engine::Node>, spendingsPage), (Engine::Child<Engine::Node>, screenshotPage),
                     (Engine::Child<Engine::List>, summaryRoot), (Engine::Child<Engine::Node>, ledgerEngraving),
                     (Engine::Child<Engine::Label>, resultCaption), (Engine::Child<Engine::Label>, landRemark),
                     (Engine::Child<Engine::Label>, resultAmount), (Engine::Child<Engine::Node>, depthReached),
                     (Engine::Child<Engine::Label>, unsoldText), (Engine::Child<Engine::Image>, summaryPicture),
                     (Engine::Child<ExcerptGraphs>, graphs), (Engine::Child<Engine::List>, earningsRoot),
                     (Engine::Child<Engine::Node>, engraving),  // fills the space if there is only one buyer
                     (Engine::Child<Engine::Label>, earningsNothingEarned), (Engine::Child<PieGraph>, pieGraph),
                     (Engine::Child<Engine::Image>, levelScreenshot), (Engine::Child<Engine::Label>, noScreenshotText),
                     (Engine::Child<Engine::Image>, table), (const Engine::Sprite*, deepModeBackground),
                     (Engine::Child<Engine::Label>, headingText), (Engine::Child<Engine::Button>, replayButton),
                     (Engine::Child<Engine::Button>, leaveButton))

    static Engine::Handle<LevelExcerpt> instance;  // the report that is currently open
    void CloseExcerpt();

    void Created() override;
    void Start() override;
    void Update() override;
    void Disabled() override;

private:
    bool IsOverScene() const { return GetNode().GetParent() != nullptr; }  // whether the report is shown over the town
    double GetDeduction() const;
    int SumLandPrices() const;
    void ShowTitles();
    void ShowDepth();
    void ShowSummary(const LevelReport& report);
    void WriteSummary();
    void ShowEarnings(const LevelReport& report);
    void ShowScreenshot(const std::vector<uint8_t>& png);

    bool isWriting = false;  // while the summary's lines appear
    std::unique_ptr<Engine::Texture> photo;
    Engine::Sprite photoSprite;
    Engine::VoiceId music = 0;
};

}  // namespace Gushmere::Client
