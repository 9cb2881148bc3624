#pragma once
#include <optional>
#include <string>

#include "client/screens/TownScreen.hpp"

namespace Gushmere::Client {

// The pages of the recap of a finished year in an online campaign, in this order. The auctions are those for the next
// year.
enum class RecapPage { Level, Land, Stocks };
// Returns the page after or before this one, or nothing if there is none. Skips the land auction if `isLastYear` is
// true, because no land is sold then.
std::optional<RecapPage> FindNextPage(RecapPage page, bool isForward, bool isLastYear);

struct RecapOrder {
    int Occasion = 0;
    RecapPage Page = RecapPage::Level;
    bool IsEndgame = false;  // if true, only the share auction is shown
    bool WasSeen = false;    // if true, the page appears without animations
};

// Returns whether shares were sold after this year. In the first years, none are sold.
bool WereSharesSold(int occasion);

// Base class for the pages of a recap. `Turned` is raised when the player wants to turn the page or to close the recap.
class RecapView : public Engine::Component {
public:
    enum class Way { Back, Next, Close };
    Base::Event<RecapView, Way> Turned;

    // Shows the page's content. Called once, when the page is visible.
    virtual void ShowRecap(const RecapOrder& order) = 0;

protected:
    void Turn(Way way) { Turned.Raise(*this, way); }
};

// Shows the recap of a year, page by page. After the last page the player returns to the street.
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
