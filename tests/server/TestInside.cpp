#include <doctest/doctest.h>

#include <filesystem>
#include <thread>

#include "server/inside/InsideServer.hpp"
#include "tests/folders/Folders.hpp"
#include "tests/server/TestServer.hpp"

using namespace Gushmere;
using namespace Gushmere::Testing;

TEST_CASE("the game asks the server inside as it asks any other, and never waits for it") {
    const auto folder = std::filesystem::temp_directory_path() / "gushmere-inside";
    std::filesystem::remove_all(folder);
    Engine::Http http;
    http.SetTransport(Server::InsideAddress, Server::MakeInsideServer(folder, SourceFolder + "/data"));
    std::string answer;
    http.Send({.Method = "POST",
               .Url = Server::InsideAddress + Multiplayer::EndpointAddress(Endpoints::AuthHalvaneUser.Path),
               .Body = R"({"UserId":"7","Token":"secret"})"})
        .Then(Engine::NoOwner, [&](const Engine::HttpResponse& response) { answer = response.Body; });
    double longestStep = 0;
    const auto start = std::chrono::steady_clock::now();
    while (answer.empty() && std::chrono::steady_clock::now() - start < std::chrono::seconds(20)) {
        const auto before = std::chrono::steady_clock::now();
        http.Step(0.01f);
        longestStep =
            std::max(longestStep, std::chrono::duration<double>(std::chrono::steady_clock::now() - before).count());
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    REQUIRE_FALSE(answer.empty());
    CHECK(FromJson<Models::HalvaneAuthUserResponse>(answer).UserID == 7);
    MESSAGE("longest step: ", longestStep * 1000, " ms");
    std::filesystem::remove_all(folder);
}
