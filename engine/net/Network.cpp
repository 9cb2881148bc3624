#include <arpa/inet.h>
#include <curl/curl.h>
#include <linux/tcp.h>  // unlike netinet/tcp.h, it has tcpi_bytes_received
#include <netinet/in.h>
#include <strings.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstring>
#include <map>
#include <optional>
#include <stdexcept>

#include "engine/net/Http.hpp"

namespace Engine {
namespace {

// Returns whether an IP address belongs to this machine or a private network.
bool IsPrivate(const char* address) {
    in6_addr wide{};
    in_addr narrow{};
    if (inet_pton(AF_INET6, address, &wide) == 1) {
        if (!IN6_IS_ADDR_V4MAPPED(&wide)) {
            const bool isUniqueLocal = (wide.s6_addr[0] & 0xfe) == 0xfc;
            return isUniqueLocal || IN6_IS_ADDR_LOOPBACK(&wide) || IN6_IS_ADDR_LINKLOCAL(&wide) ||
                   IN6_IS_ADDR_UNSPECIFIED(&wide);
        }
        std::memcpy(&narrow, wide.s6_addr + 12, sizeof narrow);
    } else if (inet_pton(AF_INET, address, &narrow) != 1) {
        return false;
    }
    struct Range {
        uint32_t First;
        int Bits;
    };
    // 0.0.0.0, 10.0.0.0, 100.64.0.0, 127.0.0.0, 169.254.0.0, 172.16.0.0 and 192.168.0.0
    constexpr Range Ranges[]{{0, 8},           {0x0a000000, 8},  {0x64400000, 10}, {0x7f000000, 8},
                             {0xa9fe0000, 16}, {0xac100000, 12}, {0xc0a80000, 16}};
    return std::ranges::any_of(Ranges, [ip = ntohl(narrow.s_addr)](const Range& range) {
        return (ip ^ range.First) >> (32 - range.Bits) == 0;
    });
}

// Keeps track of the open connections of transfers, to notice those that are dead, and to count what they receive.
class Connections {
public:
    // Returns whether a connection is dead: the other side no longer acknowledges sent data, for example after a change
    // of network. A server that only responds slowly still acknowledges data.
    bool IsDead(curl_socket_t one) {
        return open.contains(one) && IsUnacknowledged(one, open[one].UnacknowledgedSince);
    }
    bool HasDeadConnection() {
        return std::ranges::any_of(
            open, [](auto& one) { return IsUnacknowledged(one.first, one.second.UnacknowledgedSince); });
    }

    void Add(curl_socket_t one, std::shared_ptr<HttpAllowance> payer) { open[one] = {std::move(payer)}; }
    void CountReceived() {
        for (auto& [socket, connection] : open) {
            tcp_info state{};
            if (!connection.Payer || !ReadState(socket, state)) continue;
            const uint64_t before = std::exchange(connection.Received, state.tcpi_bytes_received);
            connection.Payer->CountReceived(static_cast<double>(connection.Received - before));
        }
    }
    static int Close(void* user, curl_socket_t one) {
        auto& self = *static_cast<Connections*>(user);
        self.CountReceived();  // the last bytes may have come together with the end of the connection
        self.open.erase(one);
        return ::close(one);
    }

private:
    using Clock = std::chrono::steady_clock;
    struct Connection {
        std::shared_ptr<HttpAllowance> Payer{};  // the allowance of the request that opened the connection
        uint64_t Received = 0;                   // the number of bytes counted so far
        std::optional<Clock::time_point> UnacknowledgedSince{};
    };
    static bool ReadState(curl_socket_t one, tcp_info& state) {
        socklen_t size = sizeof state;
        return ::getsockopt(one, IPPROTO_TCP, TCP_INFO, &state, &size) == 0;
    }
    // Returns whether the other side hasn't acknowledged any data for too long. `since` is the time at which the oldest
    // unacknowledged data was sent.
    static bool IsUnacknowledged(curl_socket_t one, std::optional<Clock::time_point>& since) {
        int unconfirmed = 0;
        tcp_info state{};
        if (::ioctl(one, TIOCOUTQ, &unconfirmed) != 0 || unconfirmed == 0 || !ReadState(one, state)) {
            since.reset();
            return false;
        }
        if (!since) since = Clock::now();
        // Connections with long round trips get more time.
        const auto most = std::chrono::milliseconds(3000 + 4 * state.tcpi_rtt / 1000);
        return Clock::now() - *since > most && std::chrono::milliseconds(state.tcpi_last_ack_recv) > most;
    }
    std::map<curl_socket_t, Connection> open;
};

class Transfer {
public:
    // Delegates to another constructor, so that the destructor also runs if libcurl refuses a setting.
    Transfer(std::shared_ptr<HttpCall> given, Connections& known)
        : Transfer(std::move(given), known, curl_easy_init()) {
        const HttpRequest& request = Call->Request;
        Body = request.Body;
        Set(CURLOPT_URL, request.Url.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        // An encrypted request is never redirected to an unencrypted address.
        Set(CURLOPT_REDIR_PROTOCOLS_STR, request.Url.starts_with("http:") ? "http,https" : "https");
        Set(CURLOPT_FOLLOWLOCATION, request.Allowance ? 0L : 1L);
        Set(CURLOPT_MAXREDIRS, 5L);
        if (!request.ServerKey.empty()) SetServerKey(request.ServerKey);
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_QUICK_EXIT, 1L);  // doesn't wait for an unfinished name look-up after a time-out
        Set(CURLOPT_OPENSOCKETFUNCTION, &Transfer::Open);
        Set(CURLOPT_OPENSOCKETDATA, this);
        Set(CURLOPT_SOCKOPTFUNCTION, &Transfer::NoteConnection);
        Set(CURLOPT_SOCKOPTDATA, this);
        Set(CURLOPT_CLOSESOCKETFUNCTION, &Connections::Close);
        Set(CURLOPT_CLOSESOCKETDATA, &known);
        Set(CURLOPT_ACCEPT_ENCODING, "");
        Set(CURLOPT_TIMEOUT_MS, static_cast<long>(request.TimeoutSeconds * 1000));
        Set(CURLOPT_CONNECTTIMEOUT, 20L);  // a server that answers slowly still accepts connections at once
        Set(CURLOPT_ERRORBUFFER, error);
        Set(CURLOPT_WRITEFUNCTION, &Transfer::Write);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_HEADERFUNCTION, &Transfer::ReadHeader);
        Set(CURLOPT_HEADERDATA, this);
        // Requests that aren't safe to repeat get a new connection: if a reused connection breaks before the response,
        // curl would repeat the request by itself.
        if (request.Method != "GET" && request.Method != "HEAD") Set(CURLOPT_FRESH_CONNECT, 1L);
        if (request.Method == "HEAD") {
            Set(CURLOPT_NOBODY, 1L);
        } else if (request.Method != "GET" || !Body.empty()) {
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(Body.size()));
            Set(CURLOPT_POSTFIELDS, Body.c_str());
            // Keeps the request's method after a redirection. For POST, curl's default is right: it continues with a
            // GET, as is usual.
            if (request.Method != "POST") Set(CURLOPT_CUSTOMREQUEST, request.Method.c_str());
        }
        headers = curl_slist_append(headers, "Expect:");  // avoids a delay with servers that don't support this header
        if (request.Method != "GET" && request.Method != "HEAD") AddHeader("Content-Type", request.ContentType);
        for (const auto& [name, value] : request.Headers) AddHeader(name, value);
        Set(CURLOPT_HTTPHEADER, headers);
    }
    ~Transfer() {
        curl_easy_cleanup(Handle);
        curl_slist_free_all(headers);
    }
    Transfer(const Transfer&) = delete;

    void Finish(CURLcode code) {
        if (code == CURLE_OK) {
            long status = 0;
            curl_easy_getinfo(Handle, CURLINFO_RESPONSE_CODE, &status);
            Answer.Status = status;
        } else {
            Answer = {0, {}, error[0] ? error : curl_easy_strerror(code), Explain(code)};
        }
        Call->Answer(std::move(Answer));
    }

    // Returns whether the connection is dead. For a reused connection, returns whether any kept connection is dead,
    // because they usually die together.
    bool IsUnacknowledged() const {
        return connection == CURL_SOCKET_BAD ? connections.HasDeadConnection() : connections.IsDead(connection);
    }

    std::shared_ptr<HttpCall> Call;
    CURL* Handle;
    std::string Body;
    HttpResponse Answer;

private:
    Transfer(std::shared_ptr<HttpCall> given, Connections& known, CURL* handle)
        : Call(std::move(given)), Handle(handle), connections(known) {}

    // Opens a socket, unless the request must avoid private networks, or a server outside of them has redirected it
    // there.
    static curl_socket_t Open(void* user, curlsocktype, curl_sockaddr* to) {
        const auto& self = *static_cast<Transfer*>(user);
        std::array<char, INET6_ADDRSTRLEN> text{};
        const void* address =
            to->family == AF_INET6
                ? static_cast<const void*>(&reinterpret_cast<const sockaddr_in6*>(&to->addr)->sin6_addr)
                : &reinterpret_cast<const sockaddr_in*>(&to->addr)->sin_addr;
        inet_ntop(to->family, address, text.data(), text.size());
        const bool isRedirected = !self.Answer.Headers.empty();
        const bool avoidsPrivate =
            self.Call->Request.AvoidsPrivateNetworks || (isRedirected && !self.Answer.IsFromPrivateNetwork);
        if (avoidsPrivate && IsPrivate(text.data())) return CURL_SOCKET_BAD;
        return ::socket(to->family, to->socktype, to->protocol);
    }

    static int NoteConnection(void* user, curl_socket_t made, curlsocktype) {
        auto& self = *static_cast<Transfer*>(user);
        self.connection = made;
        self.connections.Add(made, self.Call->Request.Allowance);
        return CURL_SOCKOPT_OK;
    }

    template <class T>
    void Set(CURLoption option, T value) {
        const CURLcode code = curl_easy_setopt(Handle, option, value);
        if (code != CURLE_OK) throw std::runtime_error(curl_easy_strerror(code));
    }

    void SetServerKey(const std::string& key) {
        Set(CURLOPT_FOLLOWLOCATION, 0L);
        Set(CURLOPT_SSL_VERIFYPEER, 0L);
        Set(CURLOPT_SSL_VERIFYHOST, 0L);
        Set<const char*>(CURLOPT_CAINFO,
                         nullptr);  // no certificates are loaded, since they aren't needed here and load slowly
        Set<const char*>(CURLOPT_CAPATH, nullptr);
        if (key != HttpRequest::AnyKey) Set(CURLOPT_PINNEDPUBLICKEY, key.c_str());
    }

    void AddHeader(const std::string& name, const std::string& value) {
        // Curl removes a header that ends with a colon; to send an empty header, a semicolon is needed.
        const std::string line = value.empty() ? name + ";" : name + ": " + value;
        if (line.find_first_of("\r\n") != std::string::npos) throw std::runtime_error("a header contains a line break");
        headers = curl_slist_append(headers, line.c_str());
    }

    HttpFailure Explain(CURLcode code) const {
        if (isTooLarge) return HttpFailure::TooLarge;
        switch (code) {
            case CURLE_COULDNT_RESOLVE_HOST:
            case CURLE_COULDNT_RESOLVE_PROXY:
            case CURLE_COULDNT_CONNECT:
                return HttpFailure::NotSent;
            case CURLE_PEER_FAILED_VERIFICATION:
            case CURLE_SSL_PINNEDPUBKEYNOTMATCH:
            case CURLE_SSL_CACERT_BADFILE:  // this machine has no certificates of certificate authorities
                return HttpFailure::Unproven;
            case CURLE_OPERATION_TIMEDOUT:
                return HttpFailure::TimedOut;
            case CURLE_URL_MALFORMAT:
            case CURLE_UNSUPPORTED_PROTOCOL:
            case CURLE_TOO_MANY_REDIRECTS:
                return HttpFailure::Refused;
            default:
                return HttpFailure::Lost;
        }
    }

    // Returns whether a response is compressed more than once. Unpacking a few bytes could then take hours.
    bool IsPackedTwice(const std::string& header, const std::string& value) {
        const auto is = [](const std::string& text, const char* other) {
            return ::strcasecmp(text.c_str(), other) == 0;
        };
        const bool isPacked =
            is(header, "Content-Encoding") || (is(header, "Transfer-Encoding") && !is(value, "chunked"));
        if (isPacked) layers += 1 + std::ranges::count(value, ',');
        return layers > 1;
    }

    bool Receive(size_t bytes) {
        isTooLarge = !Call->Receive(bytes);
        return !isTooLarge;
    }

    static size_t Write(const char* bytes, size_t size, size_t count, void* user) {
        auto& self = *static_cast<Transfer*>(user);
        if (!self.Receive(size * count)) return 0;
        self.Answer.Body.append(bytes, size * count);
        return size * count;
    }

    static size_t ReadHeader(const char* bytes, size_t size, size_t count, void* user) {
        auto& self = *static_cast<Transfer*>(user);
        auto& answer = self.Answer;
        std::string_view line(bytes, size * count);
        if (!self.Receive(line.size() + sizeof(HttpHeaders::value_type))) return 0;  // counts what is stored
        // A status line begins a new response. Earlier headers belong to a redirection.
        if (line.starts_with("HTTP/")) {
            answer.Headers.clear();
            const char* server = nullptr;
            curl_easy_getinfo(self.Handle, CURLINFO_PRIMARY_IP, &server);
            answer.IsFromPrivateNetwork = server && IsPrivate(server);
        }
        const size_t colon = line.find(':');
        if (colon != std::string_view::npos) {
            const auto trim = [](std::string_view text) {
                const size_t first = text.find_first_not_of(" \t"), last = text.find_last_not_of(" \t\r\n");
                return first == std::string_view::npos || last == std::string_view::npos
                           ? std::string()
                           : std::string(text.substr(first, last - first + 1));
            };
            const auto& [name, value] =
                answer.Headers.emplace_back(trim(line.substr(0, colon)), trim(line.substr(colon + 1)));
            if (self.Call->Request.Allowance && self.IsPackedTwice(name, value)) return 0;
        }
        return size * count;
    }

    Connections& connections;
    curl_socket_t connection = CURL_SOCKET_BAD;
    curl_slist* headers = nullptr;
    char error[CURL_ERROR_SIZE] = {};
    bool isTooLarge = false;
    ptrdiff_t layers = 0;  // how many times the response is compressed
};

// A group of transfers that share their connections.
class Line {
public:
    Line() {
        [[maybe_unused]] static const CURLcode started = curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
    }
    ~Line() {
        while (!transfers.empty()) Drop(transfers.begin()->first);
        curl_multi_cleanup(multi);
    }
    Line(const Line&) = delete;

    void Send(std::shared_ptr<HttpCall> call) {
        try {
            auto transfer = std::make_unique<Transfer>(call, connections);
            CURL* handle = transfer->Handle;
            curl_multi_add_handle(multi, handle);
            transfers.emplace(handle, std::move(transfer));
        } catch (const std::exception& error) {
            call->Answer({0, {}, error.what(), HttpFailure::Refused});
        }
    }

    // Continues all transfers. Returns false if one of them has failed or was aborted.
    bool Step() {
        if (transfers.empty()) return true;
        bool isSound = true;
        for (auto at = transfers.begin(); at != transfers.end();) {
            CURL* handle = at->first;
            HttpCall& call = *at->second->Call;
            if (at->second->IsUnacknowledged()) call.Answer({0, {}, "the connection is dead", HttpFailure::Lost});
            if (!call.IsAllowed()) call.Answer({0, {}, "the server has sent too much", HttpFailure::TooLarge});
            ++at;
            if (call.IsWanted()) continue;
            Drop(handle);
            isSound = false;
        }
        int running = 0, left = 0;
        curl_multi_perform(multi, &running);
        connections.CountReceived();
        while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            CURL* handle = message->easy_handle;
            isSound = isSound && message->data.result == CURLE_OK;
            transfers.at(handle)->Finish(message->data.result);
            Drop(handle);
        }
        return isSound;
    }
    bool IsIdle() const { return transfers.empty(); }

private:
    void Drop(CURL* handle) {
        curl_multi_remove_handle(multi, handle);
        transfers.erase(handle);
    }

    Connections connections;
    CURLM* multi = nullptr;
    std::map<CURL*, std::unique_ptr<Transfer>> transfers;
};

// Sends requests over the network. After a failed transfer, all open connections may be dead, so the next request opens
// new ones.
class Network final : public HttpTransport {
public:
    void Send(std::shared_ptr<HttpCall> call) override {
        // A new allowance also begins with new connections, because each of them is counted for the one that opened it.
        const auto& next = call->Request.Allowance;
        if (next && std::exchange(allowance, next) != next && line) formerLines.push_back(std::move(line));
        if (!line) line = std::make_unique<Line>();
        line->Send(std::move(call));
    }

    void Step() override {
        std::erase_if(formerLines, [](const auto& former) {
            former->Step();
            return former->IsIdle();
        });
        if (line && !line->Step()) formerLines.push_back(std::move(line));
    }

private:
    std::unique_ptr<Line> line;
    std::shared_ptr<HttpAllowance> allowance;        // that of the last request which had one
    std::vector<std::unique_ptr<Line>> formerLines;  // connections that finish their transfers but get no new ones
};

}  // namespace

std::unique_ptr<HttpTransport> MakeNetwork() { return std::make_unique<Network>(); }

}  // namespace Engine
