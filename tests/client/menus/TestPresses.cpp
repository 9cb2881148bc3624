#include <cstdlib>
#include <random>

#include "client/app/LoadingScreenManager.hpp"
#include "client/app/SceneSwitcher.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/scene/Scene.hpp"
#include "tests/client/menus/OnlineClient.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

namespace {

// The server inside, over a line that sometimes drops, refuses or garbles.
class BadLine : public Engine::HttpTransport {
public:
    BadLine(std::unique_ptr<HttpTransport> server, std::mt19937& random) : server(std::move(server)), random(random) {}
    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        switch (IsBad ? random() % 6 : 6) {
            case 0:
                return call->Answer(Engine::HttpResponse{0, {}, "", Engine::HttpFailure::Refused});
            case 1:
                return call->Answer(Engine::HttpResponse{400, {}, "no_such_text"});
            case 2:
                return call->Answer(Engine::HttpResponse{200, {}, "{\"a"});
            default:
                server->Send(std::move(call));
        }
    }
    void Step() override { server->Step(); }
    bool IsBad = false;

private:
    std::unique_ptr<HttpTransport> server;
    std::mt19937& random;
};

struct Fidget : OnlineClient {
    Fidget() {
        auto made = std::make_unique<BadLine>(
            Gushmere::Server::MakeInsideServer(App.Options.UserFolder / "server", App.Options.DataFolder), random);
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
        const auto point = App.Pointers.WhereIs(wanted);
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
        // Of the main menu's own buttons only the way here.
        if (id == "quit" || id == "server") return;
        Note(one.GetPath());
        Hand.Click(*App.Pointers.WhereIs(one));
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

    std::mt19937 random{11};
    BadLine* line;
    std::vector<std::string> done;
};

}  // namespace

TEST_CASE("Whoever presses anything in the online menu, also over a bad line, meets no error") {
    const bool isThorough = std::getenv("THOROUGH") != nullptr;
    const int presses = isThorough ? 30'000 : 1'500;
    Fidget game;
    game.LogIn("Ada");
    const std::string ada = std::to_string(game.Server.Session.UserID);
    for (const char* name : {"Bob", "Cyd", "Dot"}) {
        game.As(name, [&] { game.Get(game.Server.Ask(Endpoints::MakeFriendRequest, {{"friend", ada}})); });
    }
    for (int i = 0; i < 3; ++i) game.Get(game.Server.Ask(Endpoints::FindRoom));
    SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
    for (int i = 0; i < presses; ++i) {
        game.line->IsBad = i / 250 % 2 == 1;
        const auto* menu = game.App.FindScene(SceneNames::MenuSceneName);
        if (!menu && game.random() % 10 == 0) SceneSwitcher::Instance()->LoadMenu(MenuState::MULTIPLAYER);
        game.PressAnything();
        game.Hand.Step(1 + static_cast<int>(game.random() % 6));
        INFO(i << ", pressed:\n" << game.Tell());
        REQUIRE(game.TakeErrors() == "");
    }
}
