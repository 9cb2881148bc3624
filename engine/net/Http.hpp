#pragma once
#include <algorithm>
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

// Limits what a server can cost the game. All requests that the server causes share its allowance, whatever addresses
// they are sent to. Once the allowance is empty, they all fail.
class HttpAllowance {
public:
    static constexpr int MostRequests = 16;  // the number of simultaneous requests; the others wait
    static constexpr double MostBytes = 10 << 20, BytesPerSecond = (4 << 20) / 60.0;
    bool IsEmpty() const { return left < 0; }
    double GetLeft() const { return left; }
    // Everything that arrives is counted twice, and the larger total counts, because a server can make either one
    // small: few packed bytes unpack to many, and any number of empty blocks unpack to nothing.
    void CountUnpacked(double bytes) { Count(unpacked, bytes); }
    void CountReceived(double bytes) { Count(received, bytes); }

private:
    friend class Http;
    friend class HttpCall;
    void Count(double& total, double bytes) {
        const double before = std::max(unpacked, received);
        total += bytes;
        left -= std::max(unpacked, received) - before;
    }
    double left = MostBytes, unpacked = 0, received = 0;
    int requests = 0;
};

struct HttpRequest {
    std::string Method = "GET";  // the HTTP method: GET, POST, PATCH ...
    std::string Url{};
    std::string Body{};
    std::string ContentType = "application/json";
    HttpHeaders Headers{};
    float TimeoutSeconds = 20;  // time limit for each attempt, from the name look-up to the last byte
    // How often the request is repeated after network errors. Requests other than GET and HEAD are only repeated if the
    // server can't have received them, or if IsSafeToRepeat is set.
    int Retries = 0;
    bool IsSafeToRepeat = false;  // whether the server recognises repeated requests
    float RetryDelaySeconds = 0.5f;
    size_t MostBytes = 64 << 20;  // size limit for the response after unpacking, with its headers
    // The allowance of the server that causes the request; may be null. Requests with an allowance follow no redirects.
    std::shared_ptr<HttpAllowance> Allowance{};
    bool IsAwaited =
        false;  // whether the player waits for the response; such requests leave the allowance's queue first
    // The expected key of a server without a recognised certificate: "sha256//" and a hash. If the server has another
    // key, nothing is sent. AnyKey accepts every server, for requests without secrets.
    std::string ServerKey{};
    static constexpr const char* AnyKey = "any";
    // Refuses connections to this machine and to private networks. Must be set for addresses that a server on the
    // internet has named, because it could otherwise control devices in the user's home.
    bool AvoidsPrivateNetworks = false;
};

// Why a request failed. TooLarge: the response was too large, or the server's allowance is empty. Unproven: the server
// couldn't prove its identity, so nothing was sent to it.
enum class HttpFailure { None, NotSent, Lost, TimedOut, TooLarge, Refused, Aborted, Unproven };

struct HttpResponse {
    int64_t Status = 0;  // the status code, possibly a non-standard one; 0 if there was no response
    HttpHeaders Headers{};
    std::string Body;  // the response's content, or an error message if there was no response
    HttpFailure Failure = HttpFailure::None;
    bool IsFromPrivateNetwork = false;  // whether the server (or proxy) is on this machine or in a private network
    std::string GetHeader(std::string_view name) const;  // case-insensitive; empty if there is no such header
};

// The exception with which the promise of a response is rejected.
class HttpError : public std::runtime_error {
public:
    HttpError(const std::string& message, HttpResponse response)
        : std::runtime_error(message), Response(std::move(response)) {}
    HttpResponse Response;
    // Returns whether there was no response. A response that was too large isn't a network error.
    bool IsNetworkError() const { return Response.Status == 0 && Response.Failure != HttpFailure::TooLarge; }
};

// Returns the status with which a server has refused a request, or 0 for any other error.
int64_t GetStatus(const std::exception& error);

// One attempt to send a request, as seen by transports. Only the first response counts.
class HttpCall {
public:
    explicit HttpCall(const HttpRequest& request) : Request(request), allowance(request.Allowance) {
        if (allowance) ++allowance->requests;
    }
    ~HttpCall() {
        if (allowance) --allowance->requests;
    }
    HttpCall(const HttpCall&) = delete;
    const HttpRequest& Request;  // valid while IsWanted is true
    bool IsWanted() const { return wanted; }
    // Must be called for each part of the response, with its size after unpacking. If it returns false, the server has
    // sent too much: the transport must stop reading and answer with TooLarge.
    bool Receive(size_t bytes) {
        received += bytes;
        if (allowance) allowance->CountUnpacked(static_cast<double>(bytes));
        return wanted && received <= Request.MostBytes && IsAllowed();
    }
    bool IsAllowed() const { return !allowance || !allowance->IsEmpty(); }  // whether the server may send more
    void Answer(HttpResponse response) {
        if (std::exchange(wanted, false)) answer = std::move(response);
    }

private:
    friend class Http;
    std::shared_ptr<HttpAllowance> allowance;
    size_t received = 0;
    bool wanted = true;
    HttpResponse answer;
};

// Sends requests over the network, or to a server inside the game.
class HttpTransport {
public:
    virtual ~HttpTransport() = default;
    // Sends a request and answers it immediately or in a later Step. Once IsWanted is false, the request should be
    // cancelled.
    virtual void Send(std::shared_ptr<HttpCall> call) = 0;
    virtual void Step() {}
};

// Sends HTTP requests and returns promises for the responses. Status codes from 200 to 299 fulfil them, all others
// reject them with an HttpError. Promises are settled in Step, never inside Send.
class Http {
public:
    Http();
    ~Http();

    // Uses another transport instead of the network for all addresses with this prefix, such as "local://".
    void SetTransport(std::string urlPrefix, std::unique_ptr<HttpTransport> transport);
    Promise<HttpResponse> Send(HttpRequest request);
    void Abort(const Promise<HttpResponse>& request);  // rejects the promise at once if the request is still pending
    std::shared_ptr<HttpAllowance> OpenAllowance();    // returns a full allowance; the former one is no longer refilled
    void Step(float realSeconds);                      // called by the app once a frame

private:
    struct Pending {
        HttpRequest Request;
        Promise<HttpResponse> Result;
        std::shared_ptr<HttpCall> Call;  // null before and between attempts
        float Left = 0;                  // seconds until the current attempt times out or the next one may begin
        int Attempts = 0;
    };
    void Begin(Pending& pending);
    void SendWaiting();
    static bool MayRepeat(const Pending& pending, HttpFailure failure);
    static void Settle(Pending& pending, HttpResponse response);

    // Each transport with the prefix of the addresses that it serves. The last entry is the network.
    std::vector<std::pair<std::string, std::unique_ptr<HttpTransport>>> transports;
    std::vector<std::unique_ptr<Pending>> pending;
    std::shared_ptr<HttpAllowance> allowance;
};

// Creates the transport for http and https addresses.
std::unique_ptr<HttpTransport> MakeNetwork();

}  // namespace Engine
