#include "client/tutorials/town/TownMessages.hpp"

#include <algorithm>
#include <limits>
#include <utility>

namespace Gushmere::Client {

TownMessage Once(TownMessage message) {
    message.OncePerCampaign = true;
    return message;
}

TownMessage Introduction(BuildingType building, TownCondition when, Sequel then) {
    TownMessage message{TownMoment::Street, building, "narrative_new_" + NameOf(building), std::move(when), then};
    message.IsIntroduction = true;
    return message;
}

TownMessage IntroduceShopkeeper(BuildingType building, const std::string& text) {
    TownMessage message{TownMoment::Street, building, text, All({OpensShop(building), HasLand})};
    message.IsIntroduction = true;
    return Once(message);
}

TownMessage IntroduceBankWithoutLoans() {
    TownMessage message{TownMoment::TrainArrived, BuildingType::BANK, "fest_no_loans", Not(Lends)};
    message.IsIntroduction = true;
    return message;
}

TownMessage AnnounceLoans() {
    const auto isFirst = [](const TownState& town) {
        const int without = town.Definition().YearsWithoutLoans;
        return without > 0 && town.Data.Occasion == without + 1;
    };
    return Once({TownMoment::Street, BuildingType::BANK, "fest_loans_begin", isFirst});
}

TownMessage ExplainRichRival() {
    const auto isOutdone = [](const TownState& town) {
        constexpr float Least = 4000, Much = 1.5f;
        return town.Data.Occasion <= town.Definition().GetMaxOccasions() &&
               FindBestRival(town).LastProfit >= std::max(Least, Much * town.Player().LastProfit);
    };
    return Once({TownMoment::Street, BuildingType::BANK, "introduce_rich_rival", All({isOutdone, IsLandless})});
}

const Campaign::TenantData& FindBestRival(const TownState& town) {
    return *std::ranges::max_element(town.Data.Tenants.begin() + 1, town.Data.Tenants.end(), {},
                                     &Campaign::TenantData::LastProfit);
}

TownMessage AnnounceLandEndInAdvance() {
    return Once({TownMoment::Street, BuildingType::TOWNHALL, "introduce_land_ends_soon",
                 All({YearsBeforeLandEnds(1), HasLand, Not(HasWinner)})});
}

TownMessage AnnounceLandEnd() {
    return Once({TownMoment::Street, BuildingType::TOWNHALL, "introduce_land_ends_now",
                 All({YearsBeforeLandEnds(0), HasLand, Not(HasWinner)})});
}

TownMessage AnnounceWholeYear() {
    const auto isFirst = [](const TownState& town) {
        constexpr int Whole = 12;
        const auto& months = town.Definition().LevelLengths;
        const auto year = static_cast<size_t>(town.Data.Occasion);
        return year > 1 && year <= months.size() && months[year - 1] == Whole && months[year - 2] < Whole;
    };
    return Once({TownMoment::Street, BuildingType::NONE, "introduce_whole_year", All({isFirst, HasLand})});
}

TownMessage Visitor(std::string guest, TownMoment when, std::string text, TownCondition condition, Sequel then) {
    TownMessage message{when, BuildingType::NONE, std::move(text), std::move(condition), then};
    message.Guest = std::move(guest);
    return message;
}

bool Always(const TownState&) { return true; }
bool HasLand(const TownState& town) { return town.Player().HasEstate(); }
bool IsLandless(const TownState& town) { return !town.Player().HasEstate(); }
bool IsExpert(const TownState& town) { return town.Definition().IsExpert; }
bool IsFirstVisit(const TownState& town) { return town.IsInitialTutorial; }
bool Lends(const TownState& town) { return town.HasLoans(); }
bool SellsStocks(const TownState& town) { return town.Data.GetStocks() > 0; }
bool ExplainsStocks(const TownState& town) {
    return SellsStocks(town) && (HasLand(town) || town.Data.Occasion > town.GetFirstSaleOccasion());
}

bool HasWinner(const TownState& town) {
    return std::ranges::any_of(town.Data.Tenants, &Campaign::TenantData::HasMajority);
}

bool MissesGoalExplanation(const TownState& town) {
    constexpr int Lessons = 2;  // the number of years at the start in which other messages explain the goal
    return town.Data.Occasion > Lessons && HasLand(town) && town.Data.Occasion < town.GetFirstShareOccasion();
}

TownCondition Year(int occasion) {
    return [occasion](const TownState& town) { return town.Data.Occasion == occasion; };
}

TownCondition YearsBeforeLandEnds(int years) {
    return [years](const TownState& town) { return town.Data.Occasion + years == town.Definition().GetMaxOccasions(); };
}

TownCondition AreaBegins(int area) {
    return [area](const TownState& town) {
        return area < town.Definition().ProvinceAmount() &&
               town.Data.Occasion == town.Data.GetStartingOccasionForArea(area);
    };
}

TownCondition AreaIsHalfway(int area) {
    return [area](const TownState& town) {
        return area < town.Definition().ProvinceAmount() &&
               town.Data.Occasion ==
                   town.Data.GetStartingOccasionForArea(area) + town.Data.GetOccasionsForArea(area) / 2;
    };
}

TownCondition Opens(BuildingType building) {
    return [building](const TownState& town) {
        return town.IsNew(building) && town.GetStage(building) == BuildingStage::Open;
    };
}

TownCondition SellsInvention(const std::string& name) {
    return [name](const TownState& town) {
        const Campaign::CampaignUpgrade* upgrade = town.Definition().FindUpgrade(name);
        return upgrade && upgrade->Occasion == town.Data.Occasion;
    };
}

TownCondition OpensShop(BuildingType building) {
    return [building](const TownState& town) {
        int first = std::numeric_limits<int>::max();
        for (const auto& upgrade : town.Definition().Upgrades) {
            if (upgrade.Building == NameOf(building)) first = std::min(first, upgrade.Occasion);
        }
        return first == town.Data.Occasion;
    };
}

TownCondition All(std::vector<TownCondition> conditions) {
    return [conditions = std::move(conditions)](const TownState& town) {
        return std::ranges::all_of(conditions, [&](const TownCondition& holds) { return holds(town); });
    };
}

TownCondition Not(TownCondition condition) {
    return [condition = std::move(condition)](const TownState& town) { return !condition(town); };
}

std::vector<const TownMessage*> ChooseMessages(const std::vector<TownMessage>& messages, TownMoment when,
                                               const TownState& town, std::vector<std::string>& told) {
    const auto& heard = town.Save.TutorialData.CompletedTutorials;
    const auto holds = [](const std::vector<std::string>& list, const std::string& text) {
        return std::ranges::find(list, text) != list.end();
    };
    // Older saves record every message by the key of its text.
    const auto wasHeard = [&](const TownMessage& message) {
        return message.IsToldOnce() && (holds(heard, message.GetRecord()) || holds(heard, message.Text));
    };
    std::vector<const TownMessage*> chosen;
    for (const TownMessage& message : messages) {
        if (message.When != when || holds(told, message.Text)) continue;
        if (wasHeard(message) || !message.If(town)) continue;
        chosen.push_back(&message);
        told.push_back(message.Text);
    }
    return chosen;
}

}  // namespace Gushmere::Client
