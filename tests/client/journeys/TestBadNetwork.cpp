#include <cstdlib>
#include <map>
#include <nlohmann/json.hpp>
#include <random>
#include <set>

#include "engine/net/Http.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/journeys/OnlineTourist.hpp"

namespace Gushmere::Client {
namespace {

// The internal server behind a simulated connection that loses, damages and reorders answers after the server has
// processed the requests.
class BadNetwork : public Engine::HttpTransport {
public:
    BadNetwork(const Engine::AppOptions& options, unsigned seed) : random(seed) {
        server.SetTransport(Server::InsideAddress, std::make_unique<PromptServer>(options));
    }
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        const bool isCampaign = call->Request.Url.find("/campaign/") != std::string::npos;
        if (IsBad && isCampaign && random() % 20 == 0) return call->Answer({491, {}, ""});
        Engine::HttpRequest request = call->Request;
        request.Retries = 0;
        server.Send(request)
            .Then(Engine::NoOwner,
                  [this, call, request](const Engine::HttpResponse& answer) {
                      if (request.Method == "POST") ++Done[request.Url + " " + request.Body];
                      Arrive(call, answer);
                  })
            .Catch(Engine::NoOwner, [this, call](const std::exception& error) {
                Arrive(call, dynamic_cast<const Engine::HttpError&>(error).Response);
            });
    }
    void Step() override {
        server.Step(0);
        std::erase_if(onTheWay, [](Late& late) {
            if (late.Steps-- > 0) return false;
            late.Call->Answer(late.Answer);
            return true;
        });
    }
    long CountDone(const std::string& part) const {
        long count = 0;
        for (const auto& [what, times] : Done) count += what.find(part) == std::string::npos ? 0 : times;
        return count;
    }

    bool IsBad = false;
    bool Lies = false;                // whether some valid answers refer to objects that don't exist
    std::map<std::string, int> Done;  // for each request, how often it has changed data

private:
    struct Late {
        std::shared_ptr<Engine::HttpCall> Call;
        Engine::HttpResponse Answer;
        unsigned Steps;
    };
    void Arrive(const std::shared_ptr<Engine::HttpCall>& call, Engine::HttpResponse answer) {
        // Falsifies some of the answers. Answers about estates stay correct, because different amounts in the ground
        // would create a different land.
        const bool isChosen =
            call->Request.Method == "GET" && !call->Request.Url.ends_with("/estate") && random() % 3 == 0;
        if (Lies && isChosen && answer.Status == 200) answer.Body = Falsify(answer.Body);
        if (!IsBad) return call->Answer(answer);
        switch (random() % 16) {
            case 0:
                answer = {.Body = "cut", .Failure = Engine::HttpFailure::Lost};
                break;
            case 1:
                answer = {500, {}, "broken"};
                break;
            case 2:
                answer = {200, {}, "{\"a"};
                break;
            default:
                break;
        }
        onTheWay.push_back({call, answer, static_cast<unsigned>(random() % 40)});
    }

    std::string Falsify(const std::string& body) {
        nlohmann::json answer = nlohmann::json::parse(body, nullptr, false);
        if (!answer.is_structured()) return body;
        constexpr int Numbers[]{-1, -7, 0, 99, 1'000'000, 2'147'483'647};
        constexpr const char* Names[]{"", "nobody", "../../x", "<b"};
        for (unsigned i = 0; i <= random() % 3; ++i) {
            nlohmann::json* at = &answer;
            while (at->is_structured() && !at->empty()) {
                auto next = at->begin();
                std::advance(next, random() % at->size());
                at = &*next;
            }
            if (at->is_number()) *at = Numbers[random() % std::size(Numbers)];
            if (at->is_string()) *at = Names[random() % std::size(Names)];
        }
        return answer.dump();
    }

    Engine::Http server;
    std::vector<Late> onTheWay;
    std::mt19937 random;
};

struct BadNetworkPlayer : OnlineTourist {
    explicit BadNetworkPlayer(unsigned seed) {
        auto made = std::make_unique<BadNetwork>(App.Options, seed);
        Line = made.get();
        App.Http.SetTransport(Server::InsideAddress, std::move(made));
        LogIn("Ada");
        Open();
    }
    // Plays until `levels` levels are finished. Returns false if there is nothing left to do.
    bool PlayTo(int levels) {
        for (int idle = 0, deeds = 0; Levels < levels; ++deeds) {
            if (IsIn(SceneSwitcher::MenuSceneName) && !PressAny({"okButton", "yesButton", "closeButton"})) ComeBack();
            const int before = Levels;
            const int year = IsIn("level") ? CampaignManager::Instance()->CampaignData()->Occasion : 0;
            const bool isBusy = Act();
            if (Levels > before) Years.push_back(year);
            if (isBusy && Last == "loanButton") ++Loans, Last = "";
            idle = isBusy ? 0 : idle + 1;
            if (idle > 0) Hand.Wait(0.2f);
            if (idle > 200 || Returns > 60 || deeds > 3000) return false;
        }
        return true;
    }
    void ComeBack() {
        ++Returns;
        const auto& online = *MultiplayerCampaign::Instance();
        const auto opened = online.LoadCampaign(GameID, online.CampaignServerUrl, online.QueueType, online.UserNameMap);
        opened.Catch(Engine::NoOwner, [](const std::exception&) {});
        Answers(opened);
        Hand.Wait(1);
    }
    std::string Tell() {
        std::string seen = "last pressed " + Last + ", levels " + std::to_string(Levels) + ", could press:\n";
        for (const auto* button : GetButtons()) seen += button->GetNode().GetPath() + "\n";
        for (const auto* popup : App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>())
            seen += "before him: " + popup->bodyText->Text + popup->noHeaderBodyText->Text + "\n";
        const auto& online = *MultiplayerCampaign::Instance();
        if (online.LastCampaignStatus && online.LastOccasionData && CampaignManager::Instance()->CampaignData()) {
            seen += "shown " + std::to_string(Data().Occasion) + ", known " +
                    std::to_string(online.LastOccasionData->PlayerOccasion) + "\n";
            for (const auto& one : online.LastCampaignStatus->PlayerStatuses) {
                seen += std::to_string(one.UserID) + ": year " + std::to_string(one.PlayerOccasion) + ", played " +
                        std::to_string(one.LatestLevelPlayedOccasion) + ", land " +
                        std::to_string(one.LatestLandOccasion) + ", stocks " + std::to_string(one.LatestStockOccasion) +
                        "\n";
            }
        }
        if (IsIn("town") && CampaignManager::Instance()->CampaignData()) {
            seen += "screen " + std::to_string(Street().GetOpenScreen() != nullptr) + ", wagon away " +
                    std::to_string(Street().GetJill()->StartedLevel) + ", calm " + std::to_string(Street().IsCalm()) +
                    ", panel " + std::to_string(static_cast<int>(Street().activePanel)) + ", estate " +
                    std::to_string(Data().ActivePlayer().CurrentEstateID) + "\n";
        }
        return seen + GetLines();
    }
    std::string GetErrors() const {
        std::string errors;
        for (const std::string& line : Lines) {
            if (line.find("Error") != std::string::npos) errors += line + "\n";
        }
        return errors;
    }

    BadNetwork* Line;
    std::vector<int> Years;  // the years in which the player finished a level
    int Loans = 0, Returns = 0;
};

}  // namespace

// The environment variables BAD_RUNS=1000 and BAD_RUN=7 set the number of runs and the first random seed.
TEST_CASE("over a bad connection nothing is paid twice, no finished level is lost, and no screen blocks the player") {
    const unsigned first = ReadSeed(1, "BAD_RUN"), end = first + ReadNumber("BAD_RUNS", 3);
    for (unsigned seed = first; seed < end; ++seed) {
        BadNetworkPlayer game(seed);
        game.Line->IsBad = true;
        const bool isThrough = game.PlayTo(3);
        INFO("run " << seed << ", " << game.Tell());
        REQUIRE(isThrough);
        game.Line->IsBad = false;
        const bool goesOn = game.PlayTo(4);
        INFO("then " << game.Tell());
        REQUIRE(goesOn);
        CHECK(game.GetErrors() == "");
        CHECK(std::set(game.Years.begin(), game.Years.end()).size() == game.Years.size());
        CHECK(game.Line->CountDone("/loanmoney") <= game.Loans);
        for (const auto& [what, times] : game.Line->Done) {
            INFO(what);
            if (what.find("upgrade") != std::string::npos) CHECK(times == 1);
        }
    }
}

TEST_CASE("impossible data from a server doesn't damage the player's game") {
    const unsigned first = ReadSeed(1, "BAD_RUN"), end = first + ReadNumber("BAD_RUNS", 3);
    for (unsigned seed = first; seed < end; ++seed) {
        BadNetworkPlayer game(seed);
        game.Line->Lies = true;
        for (int i = 0; i < 150; ++i) {
            if (game.IsIn(SceneSwitcher::MenuSceneName)) game.ComeBack();
            if (!game.Act()) game.Hand.Wait(0.5f);
        }
        game.Line->Lies = false;
        const int levels = game.Levels;
        const bool goesOn = game.PlayTo(levels + 2);
        INFO("run " << seed << ", " << game.Tell());
        REQUIRE(goesOn);
        CHECK(game.GetErrors().find("[Engine]") == std::string::npos);  // no scene has caught an exception
    }
}

}  // namespace Gushmere::Client
