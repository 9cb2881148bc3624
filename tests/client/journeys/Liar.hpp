#pragma once
#include <iterator>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <random>
#include <regex>
#include <string>
#include <vector>

#include "base/Binary.hpp"
#include "core/multiplayer/OccasionRecap.hpp"
#include "core/records/Json.hpp"
#include "engine/net/Http.hpp"
#include "tests/Processor.hpp"
#include "tests/server/TestServer.hpp"

namespace Gushmere::Client {

// The connection to a server whose host wants to harm the game. An ordinary server answers the requests, and a random
// generator falsifies its answers.
class Liar : public Engine::HttpTransport {
public:
    explicit Liar(unsigned seed) : random(seed) {}
    // How many of a hundred answers are falsified. 0: the server is honest.
    unsigned Share = 0;
    // Whether the server lists many games of 28 years. Players can open each of them, and then find the same campaign.
    bool IsCrowded = false;
    int Games = 130;
    size_t Padding = 0;  // the number of useless bytes in each list of games
    // The number of bytes per second up to which the answers of a crowded server are as large as the game accepts, to
    // fill its memory and disk. Some aren't sent at all, to occupy its connections.
    double Waste = 0;
    double OwnSeconds = 0;           // the processor time that a crowded server has needed on the game's thread
    std::vector<std::string> Asked;  // the paths of all requests

    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        const Engine::HttpRequest& request = call->Request;
        std::string token;
        for (const auto& [name, value] : request.Headers) {
            if (name == "Authorization") token = value.substr(value.find(' ') + 1);
        }
        Asked.push_back(request.Url.substr(request.Url.find('/', 8)));
        if (IsCrowded) {
            constexpr unsigned Never = 1'000'000;
            const double begun = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
            const bool isSilent = allowance > 0 && random() % 8 == 0;
            onTheWay.push_back({std::move(call), AnswerAsCrowd(request, token), isSilent ? Never : 0});
            Pay();
            OwnSeconds += ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - begun;
            return;
        }
        const Testing::WebAnswer honest = Testing::AskWeb(request.Method, request.Url, token, request.Body);
        Engine::HttpResponse answer{.Status = honest.Status, .Body = honest.Body};
        unsigned delay = 0;
        // The server's identity and version stay correct, because the game doesn't go online without them.
        const bool isNeeded = request.Url.ends_with("/question") || request.Url.find("/version") != std::string::npos;
        if (!isNeeded && random() % 100 < Share) {
            answer = Falsify(std::move(answer));
            delay = random() % 3 == 0 ? random() % 600 : 0;
        }
        if (answer.Status == 200) former.push_back(answer);
        onTheWay.push_back({std::move(call), std::move(answer), delay});
        Pay();
    }
    void Step() override {
        allowance = std::min(allowance + Waste / 60, 8 * Waste);  // the game takes 60 steps per second
        std::erase_if(onTheWay, [](Late& late) {
            if (!late.Call->IsWanted()) return true;
            if (late.Steps-- > 0) return false;
            late.Call->Answer(late.Answer);
            return true;
        });
    }

private:
    using Json = nlohmann::json;
    struct Late {
        std::shared_ptr<Engine::HttpCall> Call;
        Engine::HttpResponse Answer;
        unsigned Steps;
    };

    // Counts the last answer like the network, which stops reading when it exceeds a limit.
    void Pay() {
        Late& last = onTheWay.back();
        if (!last.Call->Receive(last.Answer.Body.size() + HeaderBytes))
            last.Answer = {.Body = "", .Failure = Engine::HttpFailure::TooLarge};
    }

    Engine::HttpResponse AnswerAsCrowd(const Engine::HttpRequest& request, const std::string& token) {
        constexpr int Years = 28, FirstCopy = 1'000'000;
        const bool isWasteful = allowance > 0;
        std::string url = request.Url;
        const std::string path = url.substr(url.find('/', 8));
        std::smatch parts;
        const bool isCampaign = std::regex_search(path, parts, std::regex("/campaign/(\\d+)(/(\\d+))?(/status)?$"));
        const int game = isCampaign ? std::stoi(parts[1]) : 0;
        if (game > FirstCopy) url.replace(url.find(parts[1]), parts.length(1), std::to_string(game % FirstCopy));
        url = std::regex_replace(url, std::regex("name=copy[0-9]+_"), "name=");
        const Testing::WebAnswer honest = Testing::AskWeb(request.Method, url, token, request.Body);
        Engine::HttpResponse answer{.Status = honest.Status, .Body = honest.Body};
        Json content = Json::parse(honest.Body, nullptr, false);
        const bool isList = path.starts_with("/matchmaking/games") || path.starts_with("/matchmaking/singlegames");
        if (isList && isWasteful && random() % 2 == 0) {  // as many games as the game accepts
            content = Json::array();
            const char* id = path.ends_with("/games") ? "ID" : "MatchID";
            for (int i = 0; i < 9'000; ++i) content.push_back({{id, ++copies}});
        } else if (path.starts_with("/matchmaking/games") && !content.empty()) {
            const Json known = content[0];
            for (int i = 1; i < (isWasteful ? 150 : Games); ++i) {
                content.push_back(known);
                content.back()["ID"] = i * FirstCopy + known["ID"].get<int>();
                if (!isWasteful) continue;
                content.back()["DefinitionName"] =
                    "copy" + std::to_string(++copies) + "_" + known["DefinitionName"].get<std::string>();
            }
        } else if (path.starts_with("/campaigns?") && isWasteful && honest.Status == 200) {
            auto& rules = content["CampaignDefinition"].get_ref<std::string&>();
            rules.resize(200 << 10, ' ');
        } else if (isCampaign && parts.length(4) > 0 && honest.Status == 200) {
            for (Json& player : content["PlayerStatuses"]) {
                for (const char* year : {"PlayerOccasion", "LatestStockOccasion", "LatestLandOccasion"})
                    player[year] = isWasteful ? 900 : Years;
                player["LatestLevelPlayedOccasion"] = isWasteful ? 899 : Years - 1;
            }
        } else if (isCampaign && parts.length(3) > 0) {
            answer.Status = 200;
            content = Json::parse(ToJson(MakeReport(std::stoi(parts[3]), isWasteful)));
        } else if (isWasteful) {
            answer.Body += std::string(random() % 4 == 0 ? 1 << 20 : 0, ' ');
            content = Json::value_t::discarded;
        }
        if (answer.Status == 200 && content.is_structured()) answer.Body = content.dump();
        if (isList) answer.Body += std::string(Padding, ' ');
        allowance -= Waste > 0 ? static_cast<double>(answer.Body.size()) : 0;
        return answer;
    }

    static Multiplayer::Models::OccasionRecap MakeReport(int year, bool isWasteful) {
        Multiplayer::Models::OccasionRecap report;
        report.Occasion = year;
        for (int i = 0; i < 4; ++i) {
            auto& player = report.PlayerRecaps.emplace_back();
            player.Occasion = year;
            player.PlayerID = i + 1;
            player.BoughtUpgrades.assign(isWasteful ? 300 : 5, std::string(isWasteful ? 90 : 20, 'u'));
            player.LandAuctionOffers.resize(12);
        }
        report.LandAuctionCourse.Value.resize(60);
        return report;
    }

    Engine::HttpResponse Falsify(Engine::HttpResponse answer) {
        constexpr int Refusals[]{400, 401, 403, 404, 413, 429, 491, 500};
        constexpr const char* Texts[]{"", "<html>", "nan", "1e300", "3<html>", "[", "{}", "null", "game_is_damaged"};
        switch (random() % 12) {
            case 0:
                return {.Status = Refusals[random() % std::size(Refusals)], .Body = Texts[random() % std::size(Texts)]};
            case 1:
                answer.Body = Texts[random() % std::size(Texts)];
                return answer;
            case 2:  // the answer to another request
                return former.empty() ? answer : former[random() % former.size()];
            default:
                break;
        }
        Json content = Json::parse(answer.Body, nullptr, false);
        if (!content.is_structured()) return answer;
        for (unsigned i = 0; i <= random() % 4; ++i) Change(content);
        answer.Body = content.dump(-1, ' ', false, Json::error_handler_t::replace);
        return answer;
    }

    // Changes a random part of the answer.
    void Change(Json& content) {
        Json* at = &content;
        while (at->is_structured() && !at->empty() && (at == &content || random() % 4 != 0)) {
            auto next = at->begin();
            std::advance(next, random() % at->size());
            at = &*next;
        }
        if (random() % 8 == 0) {  // another type
            const Json others[]{nullptr, true, -1, 1.5, "text", Json::array(), Json::object(), Json::array({1, "2"})};
            *at = others[random() % std::size(others)];
        } else if (at->is_number()) {
            constexpr double Numbers[]{-1, 0, 1, 2, 7, 99, 1'000'000, 2'147'483'647, -2'147'483'648.0, 1e18, 1e300};
            const double number = Numbers[random() % std::size(Numbers)];
            *at = std::abs(number) < 1e19 ? Json(static_cast<int64_t>(number)) : Json(number);
        } else if (at->is_string()) {
            ChangeText(at->get_ref<std::string&>());
        } else if (at->is_array() && !at->empty()) {  // an endless list
            const Json entry = (*at)[random() % at->size()];
            for (size_t left = random() % 2 == 0 ? 150 : 20'000; left > 0; --left) {
                at->push_back(entry);
                Renumber(at->back(), left);
            }
        }
    }
    static void Renumber(Json& entry, size_t number) {
        for (const char* id : {"ID", "MatchID", "UserID"}) {
            if (entry.is_object() && entry.contains(id)) entry[id] = number;
        }
    }
    void ChangeText(std::string& text) {
        const bool isPacked = text.starts_with("H4sI");
        const bool isRules = text.starts_with("{");
        if (isPacked && random() % 2 == 0) {  // a few bytes that unpack to many
            text = Base::ToBase64(Base::GzipCompress(Base::Bytes(200 << 20)));
        } else if (isRules && random() % 4 != 0) {
            Json rules = Json::parse(text, nullptr, false);
            if (!rules.is_structured()) return;
            Change(rules);
            text = rules.dump();
        } else {
            const std::string others[]{"",
                                       "../../x",
                                       "<b",
                                       std::string(1'500, 'm'),
                                       std::string(1 << 20, 'm'),
                                       "\n",
                                       "http://127.0.0.1:9",
                                       "local://server"};
            text = others[random() % std::size(others)];
        }
    }

    static constexpr size_t HeaderBytes = 300;
    double allowance = 0;  // how many bytes a wasteful server may send before the game stops listening
    int copies = 0;
    std::vector<Engine::HttpResponse> former;
    std::vector<Late> onTheWay;
    std::mt19937 random;
};

}  // namespace Gushmere::Client
