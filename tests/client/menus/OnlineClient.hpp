#pragma once
#include <functional>
#include <string>

#include "client/mpcampaign/CampaignLoader.hpp"
#include "client/publisher/HalvaneSdkHelper.hpp"
#include "client/saves/SavefileHelper.hpp"
#include "tests/client/ServedGame.hpp"

// A test game that is connected to a server. Other players on this server are identified by their names.
struct OnlineClient : ServedGame {
    explicit OnlineClient(const std::string& name = "Ada") {
        Gushmere::Client::CampaignLoader::Begin();
        if (!name.empty()) LogIn(name);  // without a name, nobody is logged in on this device
    }

    // Logs in as this player, and creates the account if necessary.
    void LogIn(const std::string& name) {
        using namespace Gushmere::Client;
        const std::string id = GetPublisherId(name);
        Get(Server.Ask(Endpoints::RequestHalvaneUser, {}, {id, "secret", "gushmere", ""}));
        Server.SetSession(Get(Server.Ask(Endpoints::AuthHalvaneUser, {}, {id, "secret", "gushmere", ""})));
        SavefileHelper::Instance()->SetUserID(Server.Session.UserID);  // each player has separate saves
        if (Server.Session.Username == name) return;
        Get(Server.Ask(Endpoints::RequestHalvaneUsername, {}, {name, 0, ""}));
        Server.ChangeUserName(name);
    }
    // Makes the publisher's services remember this player, as after a login through them.
    void KeepPublisherLogin(const std::string& name) {
        using namespace Gushmere;
        Client::HalvaneLoginCallback login;
        login.userId = GetPublisherId(name);
        login.token = "secret";
        login.game = "gushmere";
        Client::HalvaneSdkHelper::Instance()->ActiveLogin = login;
        Client::HalvaneSdkHelper::Instance()->TokenExpiration = {DateTime::Now().Ticks +
                                                                 3600 * DateTime::TicksPerSecond};
    }
    static std::string GetPublisherId(const std::string& name) {
        return std::to_string(std::hash<std::string>()(name) % 1'000'000 + 1);
    }
    // Logs in as another player, calls `act`, and logs in as the first player again.
    void As(const std::string& name, const std::function<void()>& act) {
        const std::string own = Server.Session.Username;
        LogIn(name);
        act();
        LogIn(own);
    }

    // Waits for the disk and the servers. Results are only sent once they are on the disk.
    void Settle() {
        Gushmere::Client::SavefileHelper::Instance()->FinishWriting();
        Hand.Step(2);
        CHECK(Until([this] { return Server.RequestCount == 0; }));
        Hand.Step(2);
    }
    template <class T>
    T Get(const Engine::Promise<T>& answer) {
        REQUIRE(Answers(answer));
        return answer.Take();
    }
};
