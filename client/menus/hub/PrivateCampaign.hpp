#pragma once
#include <algorithm>
#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "core/multiplayer/RoomLimits.hpp"

namespace Gushmere::Client {

// The campaign and its settings for a private game.
struct PrivateCampaign {
    struct Kind {
        std::string_view Name;
        const char* Province;  // determines the campaign's picture
    };
    static constexpr std::array<Kind, 3> Kinds{
        {{"gushmere_mpmap", "plains"}, {"gushmere", "fertile"}, {"vantrel", "volcano"}}};
    static constexpr std::array<int, 3> Difficulties{10, 20, 30};  // how well the AIs play

    size_t Chosen = 0;
    int Difficulty = 20;
    bool EnableAI = true;  // whether AIs take the free seats
    int StartingMoney = 20000;
    int TurnHours = 48;  // 0: no time limit

    static const char* FindProvince(const std::string& name) {
        const auto kind = std::ranges::find(Kinds, name, &Kind::Name);
        return kind == Kinds.end() ? "" : kind->Province;
    }
    // Returns the difficulty in these settings, or the usual one if they contain none that this game knows.
    static int FindDifficulty(const Multiplayer::Models::MpCampaignSettings& settings) {
        const int given = settings.Difficulty.value_or(0);
        return std::ranges::count(Difficulties, given) ? given : Difficulties[1];
    }
    void Read(const Multiplayer::Models::MpCampaignSettings& wish) {
        const Multiplayer::Models::MpCampaignSettings settings = Multiplayer::Limit(wish);
        const auto kind = std::ranges::find(Kinds, settings.CampaignName.Value, &Kind::Name);
        if (kind != Kinds.end()) Chosen = static_cast<size_t>(kind - Kinds.begin());
        Difficulty = FindDifficulty(settings);
        StartingMoney = settings.StartingMoney.value_or(StartingMoney);
        EnableAI = !settings.WithoutAI.Value;
        TurnHours = settings.TurnTimerMinutes.value_or(TurnHours * 60) / 60;
    }

    std::string GetName() const { return std::string(Kinds[Chosen].Name); }
    Multiplayer::Models::MakePrivateRoom ToRequest(std::vector<int32_t> userIDs) const {
        return {std::move(userIDs), GetName(), Difficulty, StartingMoney, TurnHours * 60, EnableAI};
    }
};

}  // namespace Gushmere::Client
