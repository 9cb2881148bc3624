#pragma once
#include <iterator>
#include <map>
#include <memory>
#include <nlohmann/json.hpp>
#include <random>
#include <string>
#include <vector>

#include "base/Binary.hpp"
#include "engine/net/Http.hpp"
#include "tests/server/TestServer.hpp"

namespace Gushmere::Client {

// The connection to a server whose host wants to harm the game. An ordinary server answers the requests, and a random
// generator falsifies its answers.
class Liar : public Engine::HttpTransport {
public:
    explicit Liar(unsigned seed) : random(seed) {}
    // How many of a hundred answers are falsified. 0: the server is honest.
    unsigned Share = 0;
    std::vector<std::string> Asked;  // the paths of all requests

    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        const Engine::HttpRequest& request = call->Request;
        std::string token;
        for (const auto& [name, value] : request.Headers) {
            if (name == "Authorization") token = value.substr(value.find(' ') + 1);
        }
        Asked.push_back(request.Url.substr(request.Url.find('/', 8)));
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
        // The network stops reading when an answer exceeds this limit.
        if (answer.Body.size() > request.MostBytes) answer = {.Body = "", .Failure = Engine::HttpFailure::TooLarge};
        onTheWay.push_back({std::move(call), std::move(answer), delay});
    }
    void Step() override {
        std::erase_if(onTheWay, [](Late& late) {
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

    std::vector<Engine::HttpResponse> former;
    std::vector<Late> onTheWay;
    std::mt19937 random;
};

}  // namespace Gushmere::Client
