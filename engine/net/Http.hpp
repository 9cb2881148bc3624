#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include "engine/async/Promise.hpp"

namespace Engine {

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    std::string Method = "GET";  // GET, POST, PATCH ...
    std::string Url{};
    std::string Body{};
    std::string ContentType = "application/json";
    HttpHeaders Headers{};
    float TimeoutSeconds = 20;  // for all of it, from the name look-up to the last byte; anew for each attempt
    // Attempts after the first, if the network failed. What changes something (all but GET and HEAD) is only sent again
    // if it surely never arrived.
    int Retries = 0;
    float RetryDelaySeconds = 0.5f;
    size_t MostBytes = 64 << 20;  // of the answer
    // By which a server is known that has no recognised certificate: "sha256//" and the hash of its key. Nothing is
    // sent to any other. AnyKey: whoever answers, for questions that anybody may hear.
    std::string ServerKey{};
    static constexpr const char* AnyKey = "any";
};

// Unproven: whoever answers there can't show that it is the one that is meant, and got nothing of the request.
enum class HttpFailure { None, NotSent, Lost, TimedOut, TooLarge, Refused, Aborted, Unproven };

struct HttpResponse {
    int64_t Status = 0;  // any number that the server gives, as 491; 0: no answer came
    HttpHeaders Headers{};
    std::string Body;  // or why there is none
    HttpFailure Failure = HttpFailure::None;
    std::string GetHeader(std::string_view name) const;  // whatever the case of its letters; empty if absent
};

// What a promise of a response fails with.
class HttpError : public std::runtime_error {
public:
    HttpError(const std::string& message, HttpResponse response)
        : std::runtime_error(message), Response(std::move(response)) {}
    HttpResponse Response;
    bool IsNetworkError() const { return Response.Status == 0; }  // no answer came at all
};

// One attempt, as a transport sees it. It is answered once; later answers are ignored.
class HttpCall {
public:
    explicit HttpCall(const HttpRequest& request) : Request(request) {}
    const HttpRequest& Request;  // while it is wanted
    bool IsWanted() const { return wanted; }
    void Answer(HttpResponse response) {
        if (std::exchange(wanted, false)) answer = std::move(response);
    }

private:
    friend class Http;
    bool wanted = true;
    HttpResponse answer;
};

// The seam below the requests: the network, or a server that lives inside the game.
class HttpTransport {
public:
    virtual ~HttpTransport() = default;
    // Answers at once or in a later Step. Drops it once it isn't wanted any more.
    virtual void Send(std::shared_ptr<HttpCall> call) = 0;
    virtual void Step() {}
};

// Requests as records and promises. Statuses from 200 to 299 resolve, all others reject with an HttpError. Promises are
// settled in Step, never inside Send.
class Http {
public:
    Http();
    ~Http();

    // Takes all addresses that begin so from the network to another transport, e.g. "local://".
    void SetTransport(std::string urlPrefix, std::unique_ptr<HttpTransport> transport);
    Promise<HttpResponse> Send(HttpRequest request);
    void Abort(const Promise<HttpResponse>& request);  // it fails at once, if it is still under way
    void Step(float realSeconds);                      // the app, once a frame

private:
    struct Pending {
        HttpRequest Request;
        Promise<HttpResponse> Result;
        std::shared_ptr<HttpCall> Call;  // null while it waits for the next attempt
        float Left = 0;                  // seconds of the attempt, or until the next one
        int Attempts = 0;
    };
    void Begin(Pending& pending);
    static bool MayRepeat(const Pending& pending, HttpFailure failure);
    static void Settle(Pending& pending, HttpResponse response);

    std::vector<std::pair<std::string, std::unique_ptr<HttpTransport>>> transports;  // the network is the last
    std::vector<std::unique_ptr<Pending>> pending;
};

// http and https addresses, by the system's network.
std::unique_ptr<HttpTransport> MakeNetwork();

}  // namespace Engine
