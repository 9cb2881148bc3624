#include "server/web/WebServer.hpp"

#include <arpa/inet.h>
#include <microhttpd.h>
#include <netinet/in.h>
#include <strings.h>
#include <sys/socket.h>

#include <chrono>
#include <cstdlib>
#include <set>
#include <stdexcept>
#include <utility>

#include "server/Workers.hpp"

namespace Gushmere::Server {
namespace {

constexpr unsigned NetworkThreads = 4;
constexpr unsigned MostConnections = 20000;
constexpr unsigned IdleSeconds = 30;
constexpr std::chrono::seconds LongestSending{60};  // so slow is no player's network, even with a whole cloud save

std::string GetPeer(MHD_Connection* connection) {
    const auto* info = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS);
    char text[INET6_ADDRSTRLEN] = "";
    const sockaddr* peer = info ? info->client_addr : nullptr;
    if (peer && peer->sa_family == AF_INET) {
        inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(peer)->sin_addr, text, sizeof text);
    } else if (peer && peer->sa_family == AF_INET6) {
        inet_ntop(AF_INET6, &reinterpret_cast<const sockaddr_in6*>(peer)->sin6_addr, text, sizeof text);
    }
    return text;
}

std::string GetHeader(MHD_Connection* connection, const char* name) {
    const char* value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
    return value ? value : "";
}

// What the last proxy wrote stands last, whether it added to a line or began another; all before may be made up.
std::string GetForwarded(MHD_Connection* connection, const char* name) {
    std::pair<const char*, std::string> last(name, "");
    const auto keep = [](void* to, MHD_ValueKind, const char* header, const char* value) {
        auto& [wanted, found] = *static_cast<std::pair<const char*, std::string>*>(to);
        if (strcasecmp(header, wanted) == 0) found = value ? value : "";
        return MHD_YES;
    };
    MHD_get_connection_values(connection, MHD_HEADER_KIND, keep, &last);
    return last.second.substr(last.second.find_last_of(", ") + 1);
}

std::string GetSender(MHD_Connection* connection, bool isBehindProxy) {
    const std::string forwarded = isBehindProxy ? GetForwarded(connection, "X-Forwarded-For") : "";
    return forwarded.empty() ? GetPeer(connection) : forwarded;
}

// A proxy is there for HTTPS. Not all keep the host that was asked.
std::string GetSite(MHD_Connection* connection, bool isBehindProxy) {
    const std::string host = GetHeader(connection, MHD_HTTP_HEADER_HOST);
    if (!isBehindProxy) return "http://" + host;
    const std::string forwarded = GetForwarded(connection, "X-Forwarded-Host");
    const bool isPlain = GetForwarded(connection, "X-Forwarded-Proto") == "http";
    return (isPlain ? "http://" : "https://") + (forwarded.empty() ? host : forwarded);
}

// Who stands between us and the client may have believed the other one, and take the rest for a request of its own.
bool HasTwoLengths(MHD_Connection* connection) {
    std::set<std::string> lengths;
    const auto collect = [](void* to, MHD_ValueKind, const char* name, const char* value) {
        if (strcasecmp(name, MHD_HTTP_HEADER_CONTENT_LENGTH) == 0) {
            static_cast<std::set<std::string>*>(to)->insert(value ? value : "");
        }
        return MHD_YES;
    };
    MHD_get_connection_values(connection, MHD_HEADER_KIND, collect, &lengths);
    return lengths.size() > 1;
}

std::string GetToken(MHD_Connection* connection) {
    const std::string header = GetHeader(connection, "Authorization");
    const size_t blank = header.find(' ');
    return blank == std::string::npos ? "" : header.substr(blank + 1);
}

// What a connection is about at the moment.
struct Talk {
    Request Asked;
    size_t MostBytes = 0;
    bool HasBegun = false, IsAnswered = false, IsTooLarge = false;
    std::chrono::steady_clock::time_point Started = std::chrono::steady_clock::now();
    Response Answer;
};

MHD_Result Send(MHD_Connection* connection, const Response& answer, bool isLast = false) {
    MHD_Response* response = MHD_create_response_from_buffer(answer.Body.size(), const_cast<char*>(answer.Body.data()),
                                                             MHD_RESPMEM_MUST_COPY);
    const bool isJson = answer.Status == 200 && !answer.Body.empty();
    MHD_add_response_header(response, "Content-Type", isJson ? "application/json" : "text/plain; charset=utf-8");
    if (isLast) MHD_add_response_header(response, MHD_HTTP_HEADER_CONNECTION, "close");
    const MHD_Result result = MHD_queue_response(connection, static_cast<unsigned>(answer.Status), response);
    MHD_destroy_response(response);
    return result;
}

}  // namespace

struct WebServer::Inner {
    explicit Inner(GameServer& server) : Server(server), Threads(server) {}
    ~Inner() {
        Threads.Stop();  // all connections have their answers then, as the library wants it
        if (Daemon) MHD_stop_daemon(Daemon);
    }

    // The library would undo the escapes and take the query apart: we do so ourselves, as clients put it together.
    static void* BeginTalk(void*, const char* target, MHD_Connection*) {
        auto talk = std::make_unique<Talk>();
        talk->Asked.Target = target;
        return talk.release();
    }
    static void EndTalk(void*, MHD_Connection*, void** state, MHD_RequestTerminationCode) {
        delete static_cast<Talk*>(*state);
        *state = nullptr;
    }

    // Called when the header has come, for each piece of the body, after its end, and once more with the answer.
    static MHD_Result Handle(void* self, MHD_Connection* connection, const char*, const char* method, const char*,
                             const char* data, size_t* size, void** state) {
        auto& inner = *static_cast<Inner*>(self);
        Talk& talk = *static_cast<Talk*>(*state);
        if (!std::exchange(talk.HasBegun, true)) return inner.ReadHeader(connection, method, talk);
        if (talk.IsAnswered) return Send(connection, talk.Answer);
        if (*size > 0) {
            talk.IsTooLarge |= talk.Asked.Body.size() + *size > talk.MostBytes;
            if (!talk.IsTooLarge) talk.Asked.Body.append(data, *size);
            *size = 0;
            return std::chrono::steady_clock::now() - talk.Started > LongestSending ? MHD_NO : MHD_YES;
        }
        if (talk.IsTooLarge) return Send(connection, {413, ""});
        MHD_suspend_connection(connection);
        inner.Threads.Answer(std::move(talk.Asked), [connection, &talk](Response answer) {
            talk.Answer = std::move(answer);
            talk.IsAnswered = true;
            MHD_resume_connection(connection);
        });
        return MHD_YES;
    }

    MHD_Result ReadHeader(MHD_Connection* connection, const char* method, Talk& talk) const {
        if (HasTwoLengths(connection)) return Send(connection, {400, ""}, true);
        talk.Asked.Method = method;
        talk.Asked.Token = GetToken(connection);
        talk.Asked.From = GetSender(connection, Server.Settings.BehindProxy);
        talk.Asked.Site = GetSite(connection, Server.Settings.BehindProxy);
        talk.MostBytes = GameServer::GetKind(method, talk.Asked.Target).MostBytes;
        const std::string length = GetHeader(connection, MHD_HTTP_HEADER_CONTENT_LENGTH);
        const bool isTooLarge = std::strtoull(length.c_str(), nullptr, 10) > talk.MostBytes;
        return isTooLarge ? Send(connection, {413, ""}) : MHD_YES;
    }

    GameServer& Server;
    Workers Threads;
    MHD_Daemon* Daemon = nullptr;
};

WebServer::WebServer(GameServer& server, int port) : inner(std::make_unique<Inner>(server)) {
    const auto perAddress =
        static_cast<unsigned>(server.Settings.BehindProxy ? 0 : server.Settings.ConnectionsPerAddress);
    const auto start = [&](unsigned networks) {
        return MHD_start_daemon(
            MHD_USE_EPOLL_INTERNAL_THREAD | MHD_ALLOW_SUSPEND_RESUME | networks, static_cast<uint16_t>(port), nullptr,
            nullptr, &Inner::Handle, inner.get(), MHD_OPTION_URI_LOG_CALLBACK, &Inner::BeginTalk, nullptr,
            MHD_OPTION_NOTIFY_COMPLETED, &Inner::EndTalk, nullptr, MHD_OPTION_THREAD_POOL_SIZE, NetworkThreads,
            MHD_OPTION_CONNECTION_LIMIT, MostConnections, MHD_OPTION_CONNECTION_TIMEOUT, IdleSeconds,
            MHD_OPTION_PER_IP_CONNECTION_LIMIT, perAddress, MHD_OPTION_LISTEN_BACKLOG_SIZE, 1024U, MHD_OPTION_END);
    };
    inner->Daemon = start(MHD_USE_DUAL_STACK);
    if (!inner->Daemon) inner->Daemon = start(0);  // a machine without IPv6
    if (!inner->Daemon) throw std::runtime_error("Port " + std::to_string(port) + " can't be opened.");
}

WebServer::~WebServer() = default;

int WebServer::Port() const { return MHD_get_daemon_info(inner->Daemon, MHD_DAEMON_INFO_BIND_PORT)->port; }

}  // namespace Gushmere::Server
