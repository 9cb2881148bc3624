#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/level/LevelScript.hpp"
#include "engine/input/Hand.hpp"

namespace Pictures {

// Rules under which all that buildings can have is offered.
void WithOffers(Gushmere::LevelConfig& rules);

// Rows of all that a level can show, in each state and tier, without a game that would have to bring them about: the
// views are given things that no rule touches. Each kind has a layout in data/layouts/level; one that is on none of the
// pages below is complained of.
class Exhibition {
public:
    using Change = std::function<void(Gushmere::LevelConfig&)>;
    using Open = std::function<Engine::Scene&(const std::string& province, const Change&)>;
    using Save = std::function<void(const std::string& name)>;

    Exhibition(Engine::Hand& hand, Open open, Save save) : hand(hand), open(std::move(open)), save(std::move(save)) {}

    // Only pages that are wanted; each is one or more pictures whose names begin with the page's.
    void Show(const std::string& province, const std::function<bool(const std::string& name)>& isWanted);

private:
    struct Page {
        const char* Name;
        std::vector<const char*> Kinds;  // layouts that it shows
        void (Exhibition::*Fill)();
        Change Rules{};
        bool IsDeep = false, ShowsLand = false;
    };
    static const std::vector<Page>& GetPages();
    static void FindForgotten();

    void ShowRigs();
    void ShowSilos();
    void ShowSuperSilos();
    void ShowRefineries();
    void ShowWagons();
    void ShowBuyers();
    void ShowDowsers();
    void ShowDiggers();
    void ShowScanners();
    void ShowFinds();
    void ShowGem();
    void ShowPipes();
    void ShowEffects();

    // A view of something made for it.
    template <class View, class Thing>
    View& Add(const char* layout, std::shared_ptr<Thing> thing);
    void TakePicture(const std::string& name = {}, float seconds = 1);
    void Clear();
    // The places of so many things side by side, in game units.
    static Gushmere::Fix32 GetPlace(int number, int count, int apart);
    Gushmere::Level& TheLevel() const { return *Gushmere::Client::LevelScript::Of(*scene).level; }

    Engine::Hand& hand;
    Open open;
    Save save;
    Engine::Scene* scene = nullptr;
    std::string page;
    Engine::Rect frame;  // of the world
    std::vector<std::shared_ptr<void>> things;
    std::vector<Engine::Handle<Engine::Node>> shown;
};

}  // namespace Pictures
