#pragma once
#include <memory>

#include "client/report/ExcerptGraphs.hpp"
#include "client/report/PieGraph.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/Texture.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// The report that closes a level: what SceneSwitcher keeps of it, on five pages. The town shows it, too, over its
// street ("Prefabs/LevelExcerpt"): of the last level, or of the whole campaign.
class LevelExcerpt : public Engine::Component {
public:
#define LEVEL_EXCERPT_FIELDS(F)                                \
    F(Engine::Child<Engine::Toggle>, summaryTab, {})           \
    F(Engine::Child<Engine::Toggle>, graphsTab, {})            \
    F(Engine::Child<Engine::Toggle>, earningsTab, {})          \
    F(Engine::Child<Engine::Toggle>, spendingsTab, {})         \
    F(Engine::Child<Engine::Toggle>, screenshotTab, {})        \
    F(Engine::Child<Engine::Node>, summaryPage, {})            \
    F(Engine::Child<Engine::Node>, graphsPage, {})             \
    F(Engine::Child<Engine::Node>, earningsPage, {})           \
    F(Engine::Child<Engine::Node>, spendingsPage, {})          \
    F(Engine::Child<Engine::Node>, screenshotPage, {})         \
    F(Engine::Child<Engine::List>, summaryRoot, {})            \
    F(Engine::Child<Engine::Label>, resultCaption, {})         \
    F(Engine::Child<Engine::Node>, landRemark, {})             \
    F(Engine::Child<Engine::Label>, resultAmount, {})          \
    F(Engine::Child<Engine::Node>, depthReached, {})           \
    F(Engine::Child<Engine::Image>, summaryPicture, {})        \
    F(Engine::Child<ExcerptGraphs>, graphs, {})                \
    F(Engine::Child<Engine::List>, earningsRoot, {})           \
    F(Engine::Child<Engine::Label>, earningsNothingEarned, {}) \
    F(Engine::Child<PieGraph>, pieGraph, {})                   \
    F(Engine::Child<Engine::Image>, levelScreenshot, {})       \
    F(Engine::Child<Engine::Label>, noScreenshotText, {})      \
    F(Engine::Child<Engine::Node>, table, {})                  \
    F(Engine::Child<Engine::Node>, shaft, {})                  \
    F(Engine::Child<Engine::Label>, headingText, {})           \
    F(Engine::Child<Engine::Button>, replayButton, {})         \
    F(Engine::Child<Engine::Button>, leaveButton, {})
    GUSHMERE_FIELDS(LEVEL_EXCERPT_FIELDS)
#undef LEVEL_EXCERPT_FIELDS

    static Engine::Handle<LevelExcerpt> instance;  // the one that is open
    void CloseExcerpt();

    void Created() override;
    void Start() override;

private:
    bool IsOverScene() const;  // as the town shows it
    void ShowTitles();
    void ShowDepth();
    void ShowSummary(const LevelReport& report);
    void ShowEarnings(const LevelReport& report);
    void ShowScreenshot(const std::vector<uint8_t>& png);
    void DrawEarth(Engine::Node& node, const Engine::Rect& area, float cell);
    void DrawShaft();

    std::unique_ptr<Engine::Texture> photo;
    Engine::Sprite photoSprite;
};

}  // namespace Gushmere::Client
