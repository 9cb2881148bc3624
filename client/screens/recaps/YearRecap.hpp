#pragma once
#include <optional>
#include <string>

#include "client/screens/TownScreen.hpp"
#include "engine/scene/Fields.hpp"

namespace Gushmere::Client {

// What is told of a year that all players of an online campaign have finished, in this order. The auctions are those
// held afterwards, for the next year.
enum class RecapPage { Level, Land, Stocks };
// The page before or after this one; none at the ends. After the last ordinary year no land is sold.
std::optional<RecapPage> TurnRecap(RecapPage page, bool isForward, bool isLastYear);

struct RecapOrder {
    int Occasion = 0;
    RecapPage Page = RecapPage::Level;
    bool IsEndgame = false;  // only stocks are left to tell of
    bool WasSeen = false;    // who comes back finds it as he left it
};

// In the first years none are: nobody writes letters then.
bool WereSharesSold(int occasion);

// One page: a layout with its own component. It says when the player has seen enough.
class RecapView : public Engine::Component {
public:
    enum class Way { Back, Next, Close };
    Base::Event<RecapView, Way> Turned;

    // Once, when it has come.
    virtual void ShowRecap(const RecapOrder& order) = 0;

protected:
    void Turn(Way way) { Turned.Raise(*this, way); }
};

// Tells of a year, page by page. The street is entered again when the last one is closed.
class YearRecap : public TownScreen {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Node>, pageRoot), (std::string, levelPage, "screens/recaps/level"),
                     (std::string, landPage, "screens/recaps/land"), (std::string, stocksPage, "screens/recaps/stocks"))

    void Show(const RecapOrder& next);
    std::string_view GetTune() const override { return "music/going_once"; }

private:
    void Turn(RecapView::Way way);
    RecapOrder order;
    Engine::Handle<RecapView> view;
};

}  // namespace Gushmere::Client
