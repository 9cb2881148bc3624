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
    std::string Url;
    std::string Body;
    std::string ContentType = "application/json";
    HttpHeaders Headers{};
    float TimeoutSeconds = 20;  // for the whole request
    // Of network failures alone. Requests that change something are sent again only if this is set for them.
    int Retries = 0;
    float RetryDelaySeconds = 0.5f;
};

struct HttpResponse {
    int64_t Status = 0;
    HttpHeaders Headers{};
    std::string Body;
};

// What a promise of a response fails with.
class HttpError : public std::runtime_error {
public:
    HttpError(const std::string& message, HttpResponse response)
        : std::runtime_error(message), Response(std::move(response)) {}
    HttpResponse Response;
    bool IsNetworkError() const { return Response.Status == 0; }  // no answer came at all
};

// The seam below the requests: the network, or a server that lives inside the game.
class HttpTransport {
public:
    using Answer = std::function<void(HttpResponse)>;  // status 0: no network, with the reason as body
    virtual ~HttpTransport() = default;
    virtual void Send(const HttpRequest& request, Answer answer) = 0;
    virtual void Step() {}
};

// Requests as records and promises. Statuses from 200 to 299 resolve, all others reject with an HttpError.
class Http {
public:
    // Takes all addresses that begin so from the network to another transport, e.g. "local://".
    void SetTransport(std::string urlPrefix, std::unique_ptr<HttpTransport> transport);
    Promise<HttpResponse> Send(HttpRequest request);
    void Step(float realSeconds);  // the app, once a frame

private:
    std::vector<std::pair<std::string, std::unique_ptr<HttpTransport>>> transports;
};

}  // namespace Engine
