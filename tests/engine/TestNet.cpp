#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <map>
#include <mutex>
#include <thread>

#include "base/Binary.hpp"
#include "engine/net/Http.hpp"
#include "tests/Test.hpp"

using namespace Engine;

namespace {

// A simulated server that answers each connection with the next text. An empty text closes the connection without an
// answer.
class Server {
public:
    // If `keeps` is true, connections stay open after an answer, and only GET requests are answered.
    explicit Server(std::vector<std::string> given, bool keeps = false) : answers(std::move(given)), keeps(keeps) {
        listening = ::socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        REQUIRE(::bind(listening, reinterpret_cast<sockaddr*>(&address), size) == 0);
        REQUIRE(::listen(listening, 8) == 0);
        ::getsockname(listening, reinterpret_cast<sockaddr*>(&address), &size);
        Url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
        thread = std::thread([this] { Serve(); });
    }
    ~Server() {
        ::shutdown(listening, SHUT_RDWR);
        thread.join();
        ::close(listening);
    }
    std::string Heard() {
        const std::lock_guard lock(mutex);
        return heard;
    }
    std::string Url;
    std::atomic<int> Calls = 0;
    std::atomic<size_t> Deaf = 0;  // connections with a number up to this one get no further answers

private:
    void Serve() {
        if (keeps) return ServeKeepAlive();
        for (int client; (client = ::accept(listening, nullptr, nullptr)) >= 0; ::close(client)) {
            char text[4096];
            const ssize_t count = ::recv(client, text, sizeof text, 0);
            const std::string answer = answers[std::min<size_t>(Calls++, answers.size() - 1)];
            {
                const std::lock_guard lock(mutex);
                heard.assign(text, static_cast<size_t>(std::max<ssize_t>(count, 0)));
            }
            if (!answer.empty()) ::send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
        }
    }
    void ServeKeepAlive() {
        std::vector<pollfd> open{{listening, POLLIN, 0}};
        std::map<int, size_t> numbers;
        while (::poll(open.data(), open.size(), -1) > 0) {
            if (open[0].revents) {
                const int client = ::accept(listening, nullptr, nullptr);
                if (client < 0) break;
                open.push_back({client, POLLIN, 0});
                numbers[client] = ++accepted;
            }
            for (size_t i = open.size(); --i > 0;) {
                if (!open[i].revents) continue;
                char text[4096];
                const ssize_t count = ::recv(open[i].fd, text, sizeof text, 0);
                if (count > 0) ++Calls;
                if (count > 0 && numbers[open[i].fd] <= Deaf) continue;
                if (count > 0 && std::string_view(text, static_cast<size_t>(count)).starts_with("GET")) {
                    ::send(open[i].fd, answers[0].data(), answers[0].size(), MSG_NOSIGNAL);
                    continue;
                }
                ::close(open[i].fd);
                open.erase(open.begin() + static_cast<std::ptrdiff_t>(i));
            }
        }
        for (size_t i = 1; i < open.size(); ++i) ::close(open[i].fd);
    }
    std::vector<std::string> answers;
    const bool keeps;
    size_t accepted = 0;
    std::mutex mutex;
    std::string heard;
    std::thread thread;
    int listening = -1;
};

std::string Answer(const std::string& status, const std::string& body) {
    return "HTTP/1.1 " + status +
           "\r\nX-Kind: test\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
           body;
}

struct Result {
    HttpResponse Response;
    bool Resolved = false, Settled = false;
};

Result WaitFor(Http& http, HttpRequest request) {
    Result result;
    auto promise = http.Send(std::move(request));
    promise.Then(NoOwner,
                 [&](const HttpResponse& response) {
                     result = {response, true, true};
                 })
        .Catch(NoOwner, [&](const std::exception& error) {
            result = {dynamic_cast<const HttpError&>(error).Response, false, true};
        });
    for (int i = 0; i < 10'000 && !result.Settled; ++i) {
        http.Step(0.005f);
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    CHECK(result.Settled);
    return result;
}

}  // namespace

TEST_CASE("Answers arrive completely, with any status") {
    struct Case {
        const char* Status;
        bool Resolves;
        int64_t Number;
    };
    for (const Case& one : {Case{"200 OK", true, 200}, Case{"204 None", true, 204}, Case{"400 Bad", false, 400},
                            Case{"491 Moved Servers", false, 491}, Case{"500 Ouch", false, 500}}) {
        CAPTURE(one.Status);
        Server server({Answer(one.Status, one.Number == 204 ? "" : "{\"a\":1}")});
        Http http;
        const Result result = WaitFor(http, {.Method = "POST",
                                             .Url = server.Url + "game?x=1",
                                             .Body = "{}",
                                             .Headers = {{"Authorization", "Bearer x"}},
                                             .Retries = 2});
        CHECK(result.Resolved == one.Resolves);
        CHECK(result.Response.Status == one.Number);
        CHECK(result.Response.GetHeader("x-kind") == "test");
        if (one.Number != 204) CHECK(result.Response.Body == "{\"a\":1}");
        CHECK(server.Calls == 1);
        const std::string heard = server.Heard();
        for (const char* part : {"POST /game?x=1 ", "Content-Type: application/json", "Authorization: Bearer x"}) {
            CHECK(heard.find(part) != std::string::npos);
        }
    }
}

TEST_CASE("Only requests that are safe to repeat are sent again after network errors") {
    Http http;
    Server flaky({"", "", Answer("200 OK", "fine")});
    CHECK(WaitFor(http, {.Url = flaky.Url, .Retries = 2, .RetryDelaySeconds = 0.01f}).Response.Body == "fine");
    CHECK(flaky.Calls == 3);
    Server once({"", Answer("200 OK", "twice")});
    const Result lost =
        WaitFor(http, {.Method = "POST", .Url = once.Url, .Body = "pay", .Retries = 2, .RetryDelaySeconds = 0.01f});
    CHECK(lost.Response.Failure == HttpFailure::Lost);
    CHECK(once.Calls == 1);
    Server numbered({"", Answer("200 OK", "once")});
    const HttpRequest again{
        .Method = "POST", .Url = numbered.Url, .Retries = 2, .IsSafeToRepeat = true, .RetryDelaySeconds = 0.01f};
    CHECK(WaitFor(http, again).Response.Body == "once");
}

TEST_CASE("A changing request takes effect once, even if a reused connection breaks before the answer") {
    const std::string answer = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok";
    Server server({answer}, true);
    Http http;
    for (const char* method : {"POST", "PATCH"}) {
        CHECK(WaitFor(http, {.Url = server.Url}).Response.Body == "ok");
        const int before = server.Calls;
        CHECK(WaitFor(http, {.Method = method, .Url = server.Url, .Body = "pay"}).Response.Failure ==
              HttpFailure::Lost);
        CHECK(server.Calls == before + 1);
    }
}

TEST_CASE("After a change of network the second attempt uses a new connection") {
    constexpr size_t Kept = 3;
    Server server({"HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok"}, true);
    Http http;
    std::vector<Promise<HttpResponse>> first;
    for (size_t i = 0; i < Kept; ++i) first.push_back(http.Send({.Url = server.Url}));
    while (!std::ranges::all_of(first, &Promise<HttpResponse>::IsSettled)) http.Step(0.001f);
    server.Deaf = Kept;
    const Result second =
        WaitFor(http, {.Url = server.Url, .TimeoutSeconds = 0.3f, .Retries = 1, .RetryDelaySeconds = 0.01f});
    CHECK(second.Response.Body == "ok");
}

TEST_CASE("Too long, too large, or not a web address") {
    Server server({Answer("200 OK", std::string(5000, 'x'))});
    Http http;
    CHECK(WaitFor(http, {.Url = server.Url, .MostBytes = 4000}).Response.Failure == HttpFailure::TooLarge);
    for (const char* url : {"file:///etc/passwd", "nonsense", "ftp://127.0.0.1/"}) {
        const Result result = WaitFor(http, {.Url = url, .Retries = 3});
        CHECK(result.Response.Status == 0);
        CHECK(result.Response.Body.find("root") == std::string::npos);
    }
    const Result split = WaitFor(http, {.Url = server.Url, .Headers = {{"A", "b\r\nC: d"}}});
    CHECK(split.Response.Failure == HttpFailure::Refused);
}

TEST_CASE("A request that avoids private networks isn't sent to this machine") {
    Server server({Answer("200 OK", "fine")});
    Http http;
    const Result found = WaitFor(http, {.Url = server.Url});
    CHECK(found.Response.IsFromPrivateNetwork);
    const std::string port = server.Url.substr(server.Url.rfind(':'));
    for (const std::string host : {"127.0.0.1", "localhost", "[::ffff:127.0.0.1]", "0.0.0.0", "2130706433"}) {
        CAPTURE(host);
        const Result result = WaitFor(http, {.Url = "http://" + host + port, .AvoidsPrivateNetworks = true});
        CHECK(result.Response.Failure == HttpFailure::NotSent);
    }
    CHECK(server.Calls == 1);
    // A server in a private network may redirect to another one there.
    Server other({"HTTP/1.1 302 Found\r\nLocation: " + server.Url + "\r\nContent-Length: 0\r\n\r\n"});
    CHECK(WaitFor(http, {.Url = other.Url}).Response.Body == "fine");
}

TEST_CASE("The internal server is used like any other one") {
    struct Local : HttpTransport {
        std::vector<std::shared_ptr<HttpCall>> Calls;
        void Send(std::shared_ptr<HttpCall> call) override {
            Calls.push_back(call);
            if (call->Request.Url == "local://now") call->Answer({200, {}, "here"});
            if (call->Request.Url == "local://full" && Calls.size() > 1) call->Answer({200, {}, "second"});
        }
    };
    Http http;
    auto made = std::make_unique<Local>();
    Local& local = *made;
    http.SetTransport("local://", std::move(made));
    CHECK(WaitFor(http, {.Url = "local://now"}).Response.Body == "here");

    local.Calls.clear();
    std::string heard;
    const auto tell = [&](const std::exception& error) { heard = error.what(); };
    auto late = http.Send({.Url = "local://later", .TimeoutSeconds = 20});
    late.Catch(NoOwner, tell);
    http.Step(19);
    CHECK(heard.empty());
    http.Step(1.1f);
    CHECK(heard == "no answer in time (GET local://later)");
    local.Calls[0]->Answer({200, {}, "too late"});
    http.Step(1);

    auto aborted = http.Send({.Url = "local://later", .Retries = 5});
    aborted.Catch(NoOwner, tell);
    http.Abort(aborted);
    CHECK(heard == "aborted (GET local://later)");
    CHECK_FALSE(local.Calls.back()->IsWanted());
    http.Abort(aborted);

    local.Calls.clear();  // The next request times out at first, and is then repeated successfully.
    auto again = http.Send({.Url = "local://full", .Retries = 1});
    for (int i = 0; i < 5; ++i) http.Step(i == 0 ? 21 : 0.3f);
    REQUIRE(again.IsSettled());
    CHECK(again.Take().Body == "second");
}

TEST_CASE("A server's requests wait for each other, and those that the player waits for are sent first") {
    struct Silent : HttpTransport {
        std::vector<std::shared_ptr<HttpCall>> Calls;
        void Send(std::shared_ptr<HttpCall> call) override { Calls.push_back(std::move(call)); }
        void Step() override {
            std::erase_if(Calls, [](const auto& call) { return !call->IsWanted(); });
        }
    };
    Http http;
    auto made = std::make_unique<Silent>();
    Silent& host = *made;
    http.SetTransport("http://", std::move(made));
    const auto allowance = http.OpenAllowance();
    const auto send = [&](const std::string& url, bool isAwaited = false) {
        auto sent = http.Send({.Url = url, .TimeoutSeconds = 20, .Allowance = allowance, .IsAwaited = isAwaited});
        sent.Watch();
        return sent;
    };
    for (int i = 0; i < 60; ++i) send("http://host" + std::to_string(i));
    http.Step(0.1f);
    CHECK(host.Calls.size() == HttpAllowance::MostRequests);
    const auto move = send("http://host/move", true);
    http.Send({.Url = "http://publisher"}).Watch();
    CHECK(host.Calls.back()->Request.Url == "http://publisher");
    host.Calls.pop_back();

    http.Step(19.5f);
    CHECK_FALSE(move.IsSettled());
    http.Step(1);  // the first requests time out
    http.Step(0.1f);
    http.Step(0.1f);
    REQUIRE(host.Calls.size() == HttpAllowance::MostRequests);
    CHECK(host.Calls.front()->Request.Url == "http://host/move");
    http.Step(19);  // its time limit began when it was sent
    host.Calls.front()->Answer({200, {}, "done"});
    http.Step(0.1f);
    CHECK(move.Take().Body == "done");
}

TEST_CASE("A server can't send more than its allowance holds, in whatever form") {
    constexpr size_t Much = 12 << 20;
    const std::string ok = "HTTP/1.1 200 OK\r\nConnection: close\r\n";
    const Base::Bytes packed = Base::GzipCompress(Base::Bytes(Much));
    std::string trailers;
    while (trailers.size() < Much) trailers += "X-More: " + std::string(1000, 'x') + "\r\n";
    std::string emptyBlocks = "\x1f\x8b\b" + std::string(7, '\0'), extensions;
    while (emptyBlocks.size() < Much) emptyBlocks += std::string("\0\0\0\xff\xff", 5);
    while (extensions.size() < Much) extensions += "2;" + std::string(1000, 'x') + "\r\nok\r\n";
    const std::string answers[]{
        ok + "\r\n" + std::string(Much, 'x'),
        ok + "Content-Encoding: gzip\r\n\r\n" + std::string(packed.begin(), packed.end()),
        ok + "Transfer-Encoding: chunked\r\n\r\n2\r\nok\r\n0\r\n" + trailers + "\r\n",
        ok + "Content-Encoding: gzip\r\n\r\n" + emptyBlocks,
        ok + "Transfer-Encoding: chunked\r\n\r\n" + extensions + "0\r\n\r\n",
    };
    for (const std::string& answer : answers) {
        CAPTURE(answer.substr(0, 90));
        Server server({answer});
        Http http;
        const auto allowance = http.OpenAllowance();
        CHECK(WaitFor(http, {.Url = server.Url, .Allowance = allowance}).Response.Failure == HttpFailure::TooLarge);
        CHECK(allowance->IsEmpty());
        http.Step(3600);  // an empty allowance isn't refilled
        CHECK(WaitFor(http, {.Url = server.Url, .Retries = 3, .Allowance = allowance}).Response.Failure ==
              HttpFailure::TooLarge);
        CHECK(server.Calls == 1);
        CHECK(WaitFor(http, {.Url = server.Url}).Resolved);  // requests without an allowance have other limits
    }
    // Each of these answers arrives as a whole, together with the end of its connection.
    Server hasty({ok + "Content-Encoding: gzip\r\n\r\n" + emptyBlocks.substr(0, 60'000)});
    Http patient;
    const auto allowance = patient.OpenAllowance();
    for (size_t i = 0; i < Much / 60'000; ++i) WaitFor(patient, {.Url = hasty.Url, .Allowance = allowance});
    CHECK(allowance->IsEmpty());

    Server redirecting({"HTTP/1.1 302 Found\r\nLocation: http://127.0.0.1:9/\r\nContent-Length: 0\r\n\r\n"});
    Http http;
    CHECK(WaitFor(http, {.Url = redirecting.Url, .Allowance = http.OpenAllowance()}).Response.Status == 302);
}
