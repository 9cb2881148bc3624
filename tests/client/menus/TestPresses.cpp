#include <random>

#include "client/app/LoadingScreenManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/net/Http.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/scene/Scene.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/client/menus/OnlineClient.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// The internal server behind a simulated connection that is slow and sometimes loses, refuses or damages answers.
class BadLine : public Engine::HttpTransport {
public:
    BadLine(const Engine::AppOptions& options, std::mt19937& random) : server(options), random(random) {}
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        switch (IsBad ? random() % 6 : 6) {
            case 0:
                return call->Answer(Engine::HttpResponse{0, {}, "", Engine::HttpFailure::Refused});
            case 1:
                return call->Answer(Engine::HttpResponse{400, {}, "no_such_text"});
            case 2:
                return call->Answer(Engine::HttpResponse{200, {}, "{\"a"});
            default:
                onTheWay.push_back({std::move(call), random() % (IsBad ? 100 : 5)});
        }
    }
    void Step() override {
        std::erase_if(onTheWay, [this](Late& late) {
            if (late.Steps-- > 0) return false;
            if (late.Call->IsWanted()) server.Send(std::move(late.Call));
            return true;
        });
        server.Step();
    }
    bool IsBad = false;

private:
    struct Late {
        std::shared_ptr<Engine::HttpCall> Call;
        unsigned long Steps;
    };
    std::vector<Late> onTheWay;
    PromptServer server;
    std::mt19937& random;
};

struct Fidget : OnlineClient {
    explicit Fidget(unsigned seed) : random(seed) {
        auto made = std::make_unique<BadLine>(App.Options, random);
        line = made.get();
        App.Http.SetTransport(Gushmere::Server::InsideAddress, std::move(made));
    }
    std::vector<const Engine::Node*> FindTouchables() {
        std::vector<const Engine::Node*> found;
        for (Engine::Scene* scene : App.GetScenes()) {
            if (!scene->IsActive()) continue;
            for (auto* one : scene->GetRoot().GetAllBelow<Engine::Touchable>()) {
                if (one->GetNode().IsActiveInScene() && one->IsInteractable() && IsOnTop(one->GetNode()))
                    found.push_back(&one->GetNode());
            }
        }
        return found;
    }
    bool IsOnTop(const Engine::Node& wanted) {
        const auto point = App.Pointers.FindVisibleCentre(wanted);
        if (!point) return false;
        const auto& hits = App.Renderer.HitTest(*point);
        const Engine::Node* at = hits.empty() ? nullptr : hits.front().At;
        while (at && at != &wanted) at = at->GetParent();
        return at != nullptr;
    }
    void PressAnything() {
        const auto things = FindTouchables();
        if (random() % 30 == 0 || things.empty()) return Note("Escape"), Hand.Type(Engine::Key::Escape);
        const Engine::Node& one = *things[random() % things.size()];
        const std::string id = one.GetId();
        // Skips the buttons that quit the game or choose another server.
        if (id == "quit" || id == "server" || id == "serverButton") return;
        Note(one.GetPath());
        Hand.Click(*App.Pointers.FindVisibleCentre(one));
        if (id.find("nput") != std::string::npos) Hand.Type("K7PM2XQA");
    }
    void Note(const std::string& what) {
        done.push_back(what);
        if (done.size() > 20) done.erase(done.begin());
    }
    std::string TakeErrors() {
        std::erase_if(Lines, [](const std::string& line) { return line.find("Error") == std::string::npos; });
        const std::string errors = GetLines();
        Lines.clear();
        return errors;
    }
    std::string Tell() const {
        std::string all;
        for (const auto& one : done) all += one + "\n";
        return all;
    }

    std::mt19937 random;
    BadLine* line;
    std::vector<std::string> done;
};

}  // namespace

// Environment variables: FIDGET=12 sets the seed, PRESSES=30000 the number of clicks.
TEST_CASE("Random clicks in the online menu, even over a bad connection, cause no errors") {
    const unsigned seed = ReadSeed(11, "FIDGET"), presses = ReadNumber("PRESSES", 1500);
    Fidget game(seed);
    game.LogIn("Ada");
    const std::string ada = std::to_string(game.Server.Session.UserID);
    for (const char* name : {"Bob", "Cyd", "Dot"}) {
        game.As(name, [&] { game.Get(game.Server.Ask(Endpoints::MakeFriendRequest, {{"friend", ada}})); });
    }
    for (int i = 0; i < 3; ++i) game.Get(game.Server.Ask(Endpoints::FindRoom));
    SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
    for (unsigned i = 0; i < presses; ++i) {
        game.line->IsBad = i / 250 % 2 == 1;
        const auto* menu = game.App.FindScene(SceneNames::MenuSceneName);
        if (!menu && game.random() % 10 == 0) SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
        game.PressAnything();
        game.Hand.Step(1 + static_cast<int>(game.random() % 6));
        INFO(i << ", pressed:\n" << game.Tell());
        REQUIRE(game.TakeErrors() == "");
    }
}
