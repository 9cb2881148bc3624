#include "client/publisher/RichPresence.hpp"

#include <span>
#include <utility>

#include "base/Log.hpp"

namespace Gushmere::Client::Social {

template <class Parameter>
static Parameter Find(std::span<const std::pair<std::string_view, Parameter>> table, std::string_view name,
                      std::string_view what) {
    for (const auto& [known, parameter] : table) {
        if (known == name) return parameter;
    }
    Base::Log("RichPresence").Error("[RichPresence] Unknown {} name: '{}'", what, name);
    return Parameter{};
}

IRichPresence& RichPresence::GetProvider() {
    static DummyRichPresence provider;
    return provider;
}

CampaignParameter RichPresence::CampaignNameToParam(std::string_view name) {
    using enum CampaignParameter;
    static constexpr std::pair<std::string_view, CampaignParameter> Names[] = {
        {"gushmere", Gushmere},       {"gushmere_expert", GushmereExpert},
        {"vantrel", Vantrel},         {"vantrel_expert", VantrelExpert},
        {"underground", Underground}, {"underground_expert", UndergroundExpert}};
    // Removes the suffix, because a Drillfest campaign uses the town of the campaign on which it is based.
    name = name.substr(0, name.find("_drillfest"));
    return Find<CampaignParameter>(Names, name, "campaign");
}

AreaParameter RichPresence::AreaNameToParam(std::string_view name) {
    using enum AreaParameter;
    static constexpr std::pair<std::string_view, AreaParameter> Names[] = {
        {"fertile", Fertile},   {"desert", Desert},   {"plains", Plains}, {"snow", Snow},     {"island", Island},
        {"island_dlc", Island}, {"volcano", Volcano}, {"valley", Valley}, {"cliffs", Cliffs}, {"deepmode", DeepMode}};
    return Find<AreaParameter>(Names, name, "area");
}

}  // namespace Gushmere::Client::Social
