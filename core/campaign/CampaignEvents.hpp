#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Fields.hpp"

// Scripted events: a tree of conditions on a campaign, and the actions to perform when they hold. The caller decides
// when to check them. The game itself has no such events; they are there for other editions.
namespace Gushmere::Campaign {

class CampaignData;

class ICampaignCondition {
public:
    virtual ~ICampaignCondition() = default;
    virtual bool Check(const CampaignData& data) const = 0;
};

class ICampaignAction {
public:
    virtual ~ICampaignAction() = default;
    virtual void Perform(CampaignData& data) const = 0;
};

enum class CampaignOperator { All = 0, Not = 1, Any = 2 };

// A condition by name: "province_first_level" [province], "occasion_number" [number] or "landauction_finished".
struct SerializableCampaignCondition {
    GUSHMERE_MEMBERS((std::string, Name), (std::vector<std::string>, Values))
    std::unique_ptr<ICampaignCondition> Deserialize() const;  // throws if there is no condition with this name
};

// An action of a campaign event, given by its name and parameters: "give_player_money" [amount].
struct SerializableCampaignAction {
    GUSHMERE_MEMBERS((std::string, Name), (std::vector<std::string>, Values))
    std::unique_ptr<ICampaignAction> Deserialize() const;  // throws if there is no action with this name
};

// A node in a tree of conditions. By default its trigger and all its children must hold. Operator (case-insensitive)
// changes that: with "any" one child is enough; "not" negates the trigger, or the children if there is no trigger.
struct SerializableCampaignTriggerNode {
    GUSHMERE_MEMBERS((std::vector<SerializableCampaignTriggerNode>, Children),
                     (std::unique_ptr<SerializableCampaignCondition>, Trigger), (std::string, Operator))
};

struct SerializableCampaignEvent {
    GUSHMERE_MEMBERS((std::string, Name), (SerializableCampaignTriggerNode, Node),
                     (std::vector<SerializableCampaignAction>, Actions), (bool, Repeat))
};

struct SerializableCampaignEventSystem {
    GUSHMERE_MEMBERS((std::vector<SerializableCampaignEvent>, Events))
};

class CampaignEventSystem {
public:
    struct CampaignEvent {
        SerializableCampaignEvent Source;
        bool Triggered = false;
    };
    std::vector<CampaignEvent> Events;

    explicit CampaignEventSystem(SerializableCampaignEventSystem source);
    static CampaignEventSystem FromText(std::string_view json);

    // Performs the actions of every event whose conditions hold. Each event happens only once, unless it is marked as
    // repeating.
    void CheckAndPerformEvents(CampaignData& data);
};

bool Check(const SerializableCampaignTriggerNode& node, const CampaignData& data);

}  // namespace Gushmere::Campaign
