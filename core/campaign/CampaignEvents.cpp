#include "core/campaign/CampaignEvents.hpp"

#include <algorithm>
#include <cctype>
#include <optional>
#include <stdexcept>

#include "base/ParseNumber.hpp"
#include "core/campaign/CampaignData.hpp"
#include "core/records/JsonFields.hpp"

GUSHMERE_JSON_RECORD(Gushmere::Campaign::SerializableCampaignEventSystem)

namespace Gushmere::Campaign {
namespace {

int ToInt(const std::string& text) {
    const auto value = Base::ParseNumber<int>(text);
    if (!value) throw std::invalid_argument("'" + text + "' isn't a whole number");
    return *value;
}

struct ProvinceFirstLevel : ICampaignCondition {
    explicit ProvinceFirstLevel(std::string province) : province(std::move(province)) {}
    bool Check(const CampaignData& data) const override { return data.CurrentProvince() == province; }
    std::string province;
};

struct OccasionNumber : ICampaignCondition {
    explicit OccasionNumber(int occasion) : occasion(occasion) {}
    bool Check(const CampaignData& data) const override { return data.Occasion == occasion; }
    int occasion;
};

struct LandAuctionFinished : ICampaignCondition {
    bool Check(const CampaignData& data) const override { return data.LandAuctionFinished(); }
};

struct GivePlayerMoney : ICampaignAction {
    explicit GivePlayerMoney(int amount) : Amount(amount) {}
    void Perform(CampaignData& data) const override { data.ActivePlayer().AddMoney(Amount); }
    int Amount;
};

std::optional<CampaignOperator> ReadOperator(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    if (text == "all") return CampaignOperator::All;
    if (text == "any") return CampaignOperator::Any;
    if (text == "not") return CampaignOperator::Not;
    return std::nullopt;
}

}  // namespace

std::unique_ptr<ICampaignCondition> SerializableCampaignCondition::Deserialize() const {
    if (Name == "province_first_level") return std::make_unique<ProvinceFirstLevel>(Values.at(0));
    if (Name == "occasion_number") return std::make_unique<OccasionNumber>(ToInt(Values.at(0)));
    if (Name == "landauction_finished") return std::make_unique<LandAuctionFinished>();
    throw std::invalid_argument("Unknown EventTrigger '" + Name + "'");
}

std::unique_ptr<ICampaignAction> SerializableCampaignAction::Deserialize() const {
    if (Name == "give_player_money") return std::make_unique<GivePlayerMoney>(ToInt(Values.at(0)));
    throw std::invalid_argument("Unknown EventAction '" + Name + "'");
}

bool Check(const SerializableCampaignTriggerNode& node, const CampaignData& data) {
    const CampaignOperator how = ReadOperator(node.Operator).value_or(CampaignOperator::All);
    const auto holds = [&data](const SerializableCampaignTriggerNode& child) { return Check(child, data); };
    const bool isInverted = how == CampaignOperator::Not;
    if (node.Trigger && node.Trigger->Deserialize()->Check(data) == isInverted) return false;
    if (node.Children.empty()) return true;
    if (how == CampaignOperator::Any) return std::ranges::any_of(node.Children, holds);
    if (isInverted && !node.Trigger) return std::ranges::none_of(node.Children, holds);
    return std::ranges::all_of(node.Children, holds);
}

CampaignEventSystem::CampaignEventSystem(SerializableCampaignEventSystem source) {
    for (SerializableCampaignEvent& event : source.Events) Events.push_back({std::move(event)});
}

CampaignEventSystem CampaignEventSystem::FromText(std::string_view json) {
    return CampaignEventSystem(FromJson<SerializableCampaignEventSystem>(json));
}

void CampaignEventSystem::CheckAndPerformEvents(CampaignData& data) {
    for (CampaignEvent& event : Events) {
        if ((event.Triggered && !event.Source.Repeat) || !Check(event.Source.Node, data)) continue;
        for (const SerializableCampaignAction& action : event.Source.Actions) {
            action.Deserialize()->Perform(data);
            event.Triggered = true;
        }
    }
}

}  // namespace Gushmere::Campaign
