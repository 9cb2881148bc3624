#include "server/inside/InsideServer.hpp"

#include <deque>
#include <mutex>
#include <thread>

#include "base/Log.hpp"
#include "core/multiplayer/RequestNumber.hpp"
#include "server/GameServer.hpp"
#include "server/Workers.hpp"
#include "server/inside/InsideFiles.hpp"

namespace Gushmere::Server {
namespace {

class InsideServer final : public Engine::HttpTransport {
public:
    InsideServer(std::string folder, std::string dataFolder, std::function<void(const char*)> tell, bool mayCheat)
        : folder(std::move(folder)), dataFolder(std::move(dataFolder)), tell(std::move(tell)), mayCheat(mayCheat) {}
    ~InsideServer() override {
        if (start.joinable()) start.join();
    }

    void Send(std::shared_ptr<Engine::HttpCall> call) override {
        if (!start.joinable()) start = std::thread([this] { Start(); });
        Request request{call->Request.Method,
                        call->Request.Url.substr(std::string(InsideAddress).size()),
                        "",
                        call->Request.Body,
                        "inside",
                        InsideAddress,
                        InsideAddress};
        for (const auto& [name, value] : call->Request.Headers) {
            if (name == "Authorization") request.Token = value.substr(value.find(' ') + 1);
            if (name == Multiplayer::RequestNumber) request.Number = value;
        }
        const std::lock_guard lock(mutex);
        waiting.push_back({std::move(request), std::move(call)});
        if (workers || hasFailed) ForwardWaitingRequests();
    }

    void Step() override {
        std::deque<Answered> ready;
        StoreState found;
        {
            const std::lock_guard lock(mutex);
            ready.swap(answered);
            found = std::exchange(opened, StoreState::Whole);
        }
        if (found != StoreState::Whole && tell) {
            tell(found == StoreState::Restored ? "games_inside_restored" : "games_inside_lost");
        }
        for (auto& [call, response] : ready) {
            const bool failed = response.Status == 0;
            call->Answer({response.Status,
                          {},
                          std::move(response.Body),
                          failed ? Engine::HttpFailure::Lost : Engine::HttpFailure::None});
        }
    }

private:
    struct Asked {
        Gushmere::Server::Request Request;
        std::shared_ptr<Engine::HttpCall> Call;
    };
    struct Answered {
        std::shared_ptr<Engine::HttpCall> Call;
        Response Answer;
    };

    void Start() {
        try {
            const StoreState found = RepairFiles(folder);
            Options options;
            options.Folder = folder;
            options.DataFolder = dataFolder;
            options.Database = GetStoreAddress(folder);
            options.Address = InsideAddress;
            options.IsInsideGame = true;
            options.AllowsCheats = mayCheat;
            options.Settings.Alone = true;
            options.Settings.Workers = 2;
            options.Settings.LevelWorkers = 1;
            auto made = std::make_unique<GameServer>(std::move(options));
            {
                const std::lock_guard lock(mutex);
                opened = found;
                server = std::move(made);
                workers = std::make_unique<Workers>(*server);
                ForwardWaitingRequests();
            }
            BackUpStore(folder);
        } catch (const std::exception& error) {
            Base::Log("Server").Error("The server inside the game doesn't start: {}", error.what());
            const std::lock_guard lock(mutex);
            hasFailed = true;
            ForwardWaitingRequests();
        }
    }

    void ForwardWaitingRequests() {
        for (auto& [request, call] : waiting) {
            if (hasFailed) {
                answered.push_back({std::move(call), {0, "The server inside the game doesn't start."}});
                continue;
            }
            workers->Answer(std::move(request), [this, call = std::move(call)](Response response) {
                const std::lock_guard lock(mutex);
                answered.push_back({call, std::move(response)});
            });
        }
        waiting.clear();
    }

    const std::string folder, dataFolder;
    const std::function<void(const char*)> tell;
    const bool mayCheat;
    StoreState opened = StoreState::Whole;  // the result of RepairFiles, until it was reported to the player
    std::recursive_mutex mutex;             // recursive, since Workers::Answer may answer before it returns
    std::deque<Asked> waiting;
    std::deque<Answered> answered;
    bool hasFailed = false;
    std::thread start;
    std::unique_ptr<GameServer> server;
    std::unique_ptr<Workers> workers;  // must be declared after `server`, which the workers use
};

}  // namespace

std::unique_ptr<Engine::HttpTransport> MakeInsideServer(std::string folder, std::string dataFolder,
                                                        std::function<void(const char*)> tell, bool mayCheat) {
    return std::make_unique<InsideServer>(std::move(folder), std::move(dataFolder), std::move(tell), mayCheat);
}

}  // namespace Gushmere::Server
