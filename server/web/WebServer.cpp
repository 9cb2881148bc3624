#include "server/web/WebServer.hpp"

#include <arpa/inet.h>
#include <microhttpd.h>
#include <netdb.h>
#include <netinet/in.h>
#include <strings.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <climits>
#include <cstdlib>
#include <optional>
#include <set>
#include <stdexcept>
#include <utility>
#include <vector>

#include "base/Log.hpp"
#include "core/multiplayer/RequestNumber.hpp"
#include "core/multiplayer/Sites.hpp"
#include "server/Workers.hpp"
#include "server/web/Connections.hpp"

namespace Gushmere::Server {
namespace {

constexpr unsigned NetworkThreads = 4;
constexpr size_t MostConnections = 16000;
constexpr size_t OtherFiles = 200;  // the number of open files reserved for databases, logs and libraries
constexpr unsigned IdleSeconds = 30;
// Requests up to this size don't count towards the limit for large requests, because the number of connections is
// limited anyway.
constexpr size_t SmallBytes = 4 << 10;
// If a request is refused, the server still reads and discards up to this much of its body. Otherwise a client that is
// still sending wouldn't see the answer.
constexpr size_t MostDiscardedBytes = 64 << 20;
// After this time, requests are cancelled if the client sends too slowly to finish within LongestSending.
constexpr std::chrono::seconds FirstSeconds{10};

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

// Returns the last entry of a forwarding header, which this server's own proxy has added. Clients can invent all
// earlier entries.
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

// Returns the address and port at which the client reached this machine, such as "192.0.2.7" and ":8190".
std::pair<std::string, std::string> GetOwnAddress(MHD_Connection* connection) {
    const auto* info = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD);
    sockaddr_storage own{};
    socklen_t size = sizeof own;
    char text[NI_MAXHOST] = "", port[NI_MAXSERV] = "";
    if (info && getsockname(info->connect_fd, reinterpret_cast<sockaddr*>(&own), &size) == 0) {
        getnameinfo(reinterpret_cast<const sockaddr*>(&own), size, text, sizeof text, port, sizeof port,
                    NI_NUMERICHOST | NI_NUMERICSERV);
    }
    const std::string address = text, mapped = "::ffff:";
    const bool isWide = address.find(':') != std::string::npos;
    return {address.starts_with(mapped) ? address.substr(mapped.size())
            : isWide                    ? "[" + address + "]"
                                        : address,
            std::string(":") + port};
}

// Returns whether the Host header names this server. This prevents DNS rebinding, by which a web page in a player's
// browser could send requests to a server in their home network. With TLS the browser rejects the certificate; without
// TLS, only the server's own names are accepted. The port is compared too, because another program on this machine may
// be hostile, but a proxy may omit the port.
bool IsOwnName(MHD_Connection* connection, const std::string& host, const Settings& settings) {
    using Multiplayer::GetHostName, Multiplayer::NormalizeAddress;
    char machine[HOST_NAME_MAX + 1] = "";
    gethostname(machine, sizeof machine - 1);
    const auto [address, port] = GetOwnAddress(connection);
    std::vector<std::string> sites;
    for (const std::string& name :
         {address, std::string("localhost"), std::string(machine), machine + std::string(".local")})
        sites.push_back("http://" + name + port);
    if (!NormalizeAddress(settings.PublicAddress).empty()) sites.push_back(settings.PublicAddress);
    return std::ranges::any_of(sites, [&](const std::string& own) {
        const std::string asked = own.substr(0, own.find("//") + 2) + host;
        return settings.BehindProxy ? GetHostName(asked) == GetHostName(own)
                                    : NormalizeAddress(asked) == NormalizeAddress(own);
    });
}

// Returns whether a request states two different lengths. Such requests are rejected: a proxy in front of this server
// may have used the other length, and would treat the rest as a separate request.
bool HasConflictingLengths(MHD_Connection* connection) {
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

// Raises the limit of open files as far as possible and returns the number of connections that the new limit allows.
size_t RaiseOpenFileLimit() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = std::max(files.rlim_cur, std::min<rlim_t>(files.rlim_max, MostConnections + OtherFiles));
    setrlimit(RLIMIT_NOFILE, &files);
    getrlimit(RLIMIT_NOFILE, &files);
    const size_t most =
        std::min<size_t>(MostConnections, files.rlim_cur - std::min<rlim_t>(files.rlim_cur, OtherFiles));
    if (most < MostConnections) {
        Base::Log("Server").Warn(
            "Programs may open only {} files on this machine, so the server accepts at most {} connections at once. "
            "\"ulimit -n\" raises this limit.",
            files.rlim_cur, most);
    }
    return most;
}

sockaddr_storage ReadAddress(const std::string& text, int port) {
    sockaddr_storage address{};
    auto& narrow = reinterpret_cast<sockaddr_in&>(address);
    auto& wide = reinterpret_cast<sockaddr_in6&>(address);
    if (inet_pton(AF_INET, text.c_str(), &narrow.sin_addr) == 1) {
        narrow.sin_family = AF_INET;
        narrow.sin_port = htons(static_cast<uint16_t>(port));
    } else if (inet_pton(AF_INET6, text.c_str(), &wide.sin6_addr) == 1) {
        wide.sin6_family = AF_INET6;
        wide.sin6_port = htons(static_cast<uint16_t>(port));
    } else {
        throw std::runtime_error("\"ListenAddress\" must be an IP address such as 127.0.0.1 or ::1, not " + text + ".");
    }
    return address;
}

// Returns a message for the host that explains why a port can't be opened. The library doesn't report the reason.
std::string ExplainClosedPort(const std::string& address, int port) {
    const sockaddr_storage wanted = ReadAddress(address.empty() ? "0.0.0.0" : address, port);
    const int socket = ::socket(wanted.ss_family, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int fault = bind(socket, reinterpret_cast<const sockaddr*>(&wanted), sizeof wanted) == 0 ? 0 : errno;
    close(socket);
    const std::string name = "Port " + std::to_string(port);
    if (fault == EADDRINUSE) {
        return name + " is taken: another server runs there already, perhaps this one. --port chooses another.";
    }
    if (fault == EACCES) return name + " is for root alone. --port chooses another, from 1024 on.";
    if (fault == EADDRNOTAVAIL)
        return "This machine hasn't the address " + address + ", which \"ListenAddress\" names.";
    return name + " can't be opened.";
}

// The request that a connection is currently processing.
struct Talk {
    explicit Talk(const char* target) { Asked.Target = target; }
    Request Asked;
    size_t MostBytes = 0, Announced = 0, Received = 0;
    // What this request uses of the client's limits. `Heavy` stands for one of the few large requests that a client can
    // send at once, `Bytes` for the request's body and its answer.
    std::optional<Limits::Taken> Heavy, Bytes;
    // The HTTP status if the request is refused. It is sent after the body has been received and discarded, since the
    // client might not see an earlier answer.
    int Refusal = 0;
    bool HasBegun = false, IsAnswered = false;
    const std::chrono::steady_clock::time_point Started = std::chrono::steady_clock::now();
    Response Answer;

    void Refuse(int status) {
        Refusal = status;
        Asked.Body = {};
        if (Bytes) Bytes->Take(0);
    }
    bool ReserveBytes(size_t size) { return Bytes->Take(size > SmallBytes ? static_cast<int64_t>(size) : 0); }
    void Keep(const char* data, size_t size) {
        if (Asked.Body.size() + size > MostBytes) return Refuse(413);
        if (!ReserveBytes(Asked.Body.size() + size)) return Refuse(503);
        Asked.Body.append(data, size);
    }
    // Returns whether the client sends too slowly to finish within the time limit.
    bool IsTooSlow() const {
        using Seconds = std::chrono::duration<double>;
        const Seconds passed = std::chrono::steady_clock::now() - Started;
        const double expected = static_cast<double>(Announced) * (passed / Seconds(LongestSending));
        return passed > LongestSending || (passed > FirstSeconds && static_cast<double>(Received) < expected);
    }
};

// Creates a response that owns the text; the library frees the text after sending it.
MHD_Response* MakeResponse(std::string text) {
    auto kept = std::make_unique<std::string>(std::move(text));
    const auto free = [](void* sent) { delete static_cast<std::string*>(sent); };
    MHD_Response* response =
        MHD_create_response_from_buffer_with_free_callback_cls(kept->size(), kept->data(), free, kept.get());
    if (response) kept.release();
    return response;
}

MHD_Result Send(MHD_Connection* connection, Response answer, bool isLast = false) {
    const bool isJson = answer.Status == 200 && !answer.Body.empty();
    MHD_Response* response = MakeResponse(std::move(answer.Body));
    if (!response) return MHD_NO;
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
        Threads.Stop();  // must come first, since MHD_stop_daemon requires that all requests are answered
        if (Daemon) MHD_stop_daemon(Daemon);
    }

    // Prevents the library from decoding the path and the query. The server decodes them itself, in the same way as
    // clients encode them.
    static void* BeginTalk(void*, const char* target, MHD_Connection*) {
        return std::make_unique<Talk>(target).release();
    }
    static void EndTalk(void* self, MHD_Connection* connection, void** state, MHD_RequestTerminationCode) {
        delete static_cast<Talk*>(*state);
        *state = nullptr;
        auto& inner = *static_cast<Inner*>(self);
        auto* line = GetLine(connection);
        if (!line) return;
        inner.Lines.End(*line);
        if (inner.Server.Settings.BehindProxy) inner.Lines.TakeBack(*line);
    }

    static void NoteConnection(void* self, MHD_Connection* connection, void** line,
                               MHD_ConnectionNotificationCode what) {
        auto& inner = *static_cast<Inner*>(self);
        if (what == MHD_CONNECTION_NOTIFY_STARTED) {
            const int socket = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
            Connections::Line& opened = *inner.Lines.Open(socket, inner.MostOpen * 9 / 10);
            *line = &opened;
            // Behind a proxy, a connection carries the requests of many clients, so each request is counted instead.
            if (inner.Server.Settings.BehindProxy) return;
            const bool hasRoom = inner.Lines.Give(opened, inner.Server.Limits, Owner::At(GetPeer(connection)));
            if (!hasRoom) inner.Lines.Refuse(opened);
        } else if (*line) {
            inner.Lines.Close(*static_cast<Connections::Line*>(*line));
            *line = nullptr;
        }
    }
    static Connections::Line* GetLine(MHD_Connection* connection) {
        const auto* info = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_SOCKET_CONTEXT);
        return info ? static_cast<Connections::Line*>(info->socket_context) : nullptr;
    }

    // Catches all exceptions, because the library can't handle them.
    static MHD_Result Handle(void* self, MHD_Connection* connection, const char*, const char* method, const char*,
                             const char* data, size_t* size, void** state) {
        try {
            return HandleRequest(self, connection, method, data, size, state);
        } catch (const std::exception& error) {
            Base::Log("Server").Error("A request can't be accepted: {}", error.what());
            return MHD_NO;
        }
    }

    // Receives a request. Called when the header has arrived, for each part of the body, at its end, and finally when
    // the answer is ready.
    static MHD_Result HandleRequest(void* self, MHD_Connection* connection, const char* method, const char* data,
                                    size_t* size, void** state) {
        auto& inner = *static_cast<Inner*>(self);
        Talk& talk = *static_cast<Talk*>(*state);
        if (!std::exchange(talk.HasBegun, true)) return inner.ReadHeader(connection, method, talk);
        if (talk.IsAnswered) {
            if (auto* line = GetLine(connection)) inner.Lines.Answer(*line);
            return Send(connection, std::move(talk.Answer));
        }
        if (*size > 0) {
            talk.Received += *size;
            if (!talk.Refusal) talk.Keep(data, *size);
            *size = 0;
            return talk.IsTooSlow() ? MHD_NO : MHD_YES;
        }
        if (talk.Refusal) return Send(connection, {talk.Refusal, ""});
        if (auto* line = GetLine(connection)) inner.Lines.Ask(*line);
        MHD_suspend_connection(connection);
        inner.Threads.Answer(std::move(talk.Asked), [connection, &talk](Response answer) {
            // From here until the client has read the answer, the client's limit counts the memory of the answer
            // instead of that of the request.
            talk.Answer = talk.ReserveBytes(answer.Body.size()) ? std::move(answer) : Response{503, ""};
            talk.IsAnswered = true;
            MHD_resume_connection(connection);
        });
        return MHD_YES;
    }

    MHD_Result ReadHeader(MHD_Connection* connection, const char* method, Talk& talk) {
        if (HasConflictingLengths(connection)) return Send(connection, {400, ""}, true);
        const std::string host = GetHeader(connection, MHD_HTTP_HEADER_HOST);
        const bool isPage = !GetHeader(connection, MHD_HTTP_HEADER_ORIGIN).empty();
        if (isPage || (IsPlain && !IsOwnName(connection, host, Server.Settings)))
            return Send(connection, {421, ""}, true);
        talk.Asked.Method = method;
        talk.Asked.Token = GetToken(connection);
        talk.Asked.From = GetSender(connection, Server.Settings.BehindProxy);
        SetSite(talk.Asked, host);
        talk.Asked.Number = GetHeader(connection, Multiplayer::RequestNumber);
        const GameServer::Kind kind = Server.Look(talk.Asked);
        talk.MostBytes = kind.MostBytes;
        const std::string header = GetHeader(connection, MHD_HTTP_HEADER_CONTENT_LENGTH);
        const uint64_t length = std::strtoull(header.c_str(), nullptr, 10);
        if (length > MostDiscardedBytes) return Send(connection, {413, ""});
        const bool isChunked = !GetHeader(connection, MHD_HTTP_HEADER_TRANSFER_ENCODING).empty();
        talk.Announced = isChunked ? kind.MostBytes : static_cast<size_t>(length);
        Admit(talk, kind, GetLine(connection));
        return MHD_YES;
    }

    // Sets the address by which the client knows this server, and the one for which its login is valid.
    void SetSite(Request& asked, const std::string& host) const {
        const bool isBehindProxy = Server.Settings.BehindProxy;
        asked.Site = isBehindProxy ? Server.Settings.PublicAddress : (IsPlain ? "http://" : "https://") + host;
        asked.Login = IsPlain || isBehindProxy ? Multiplayer::NormalizeAddress(asked.Site) : Pin;
    }

    // Checks the limits for a request. Called before any part of the body is stored.
    void Admit(Talk& talk, const GameServer::Kind& kind, Connections::Line* line) {
        talk.Bytes.emplace(Server.Limits, Limits::Use::Bytes, kind.ClientOwner);
        if (Server.Settings.BehindProxy && line && !Lines.Give(*line, Server.Limits, kind.ClientOwner))
            return talk.Refuse(429);
        if (!kind.IsAuthorized) return talk.Refuse(401);
        if (talk.Announced > kind.MostBytes) return talk.Refuse(413);
        if (kind.IsLarge && !talk.Heavy.emplace(Server.Limits, Limits::Use::LargeRequests, kind.ClientOwner).Take())
            return talk.Refuse(429);
    }

    GameServer& Server;
    const bool IsPlain = IsUnencrypted(Server.Settings);
    const Base::SigningKey::TlsIdentity Tls = Server.Key.MakeTlsIdentity();
    const std::string Pin = Base::GetPin(Server.Key.Public);
    const size_t MostOpen = RaiseOpenFileLimit();
    Connections Lines;
    Workers Threads;
    MHD_Daemon* Daemon = nullptr;
};

WebServer::WebServer(GameServer& server, int port) : inner(std::make_unique<Inner>(server)) {
    const std::string address = GetListenAddress(server.Settings);
    sockaddr_storage chosen = address.empty() ? sockaddr_storage{} : ReadAddress(address, port);
    std::vector<MHD_OptionItem> more;
    if (!address.empty()) more.push_back({MHD_OPTION_SOCK_ADDR, 0, &chosen});
    if (!inner->IsPlain) {
        const auto text = [](const std::string& from) { return const_cast<char*>(from.c_str()); };
        static const std::string versions = "NORMAL:-VERS-ALL:+VERS-TLS1.3";
        more.push_back({MHD_OPTION_HTTPS_MEM_KEY, 0, text(inner->Tls.Key)});
        more.push_back({MHD_OPTION_HTTPS_MEM_CERT, 0, text(inner->Tls.Certificate)});
        more.push_back({MHD_OPTION_HTTPS_PRIORITIES, 0, text(versions)});
    }
    more.push_back({MHD_OPTION_END, 0, nullptr});
    // With epoll, the library would keep the processor fully busy while a client stalls during the TLS handshake.
    const unsigned way = inner->IsPlain ? MHD_USE_EPOLL_INTERNAL_THREAD : MHD_USE_POLL_INTERNAL_THREAD | MHD_USE_TLS;
    const auto start = [&](unsigned networks) {
        return MHD_start_daemon(way | MHD_ALLOW_SUSPEND_RESUME | networks, static_cast<uint16_t>(port), nullptr,
                                nullptr, &Inner::Handle, inner.get(), MHD_OPTION_URI_LOG_CALLBACK, &Inner::BeginTalk,
                                nullptr, MHD_OPTION_NOTIFY_COMPLETED, &Inner::EndTalk, inner.get(),
                                MHD_OPTION_NOTIFY_CONNECTION, &Inner::NoteConnection, inner.get(),
                                MHD_OPTION_THREAD_POOL_SIZE, NetworkThreads, MHD_OPTION_CONNECTION_LIMIT,
                                static_cast<unsigned>(inner->MostOpen), MHD_OPTION_CONNECTION_TIMEOUT, IdleSeconds,
                                MHD_OPTION_LISTEN_BACKLOG_SIZE, 1024U, MHD_OPTION_ARRAY, more.data(), MHD_OPTION_END);
    };
    if (address.empty()) {
        inner->Daemon = start(MHD_USE_DUAL_STACK);
        if (!inner->Daemon) inner->Daemon = start(0);  // tries again without IPv6, which the machine may not support
    } else {
        const unsigned both = address == "::" ? MHD_USE_DUAL_STACK : MHD_USE_IPv6;
        inner->Daemon = start(chosen.ss_family == AF_INET6 ? both : 0);
    }
    if (!inner->Daemon) throw std::runtime_error(ExplainClosedPort(address, port));
}

WebServer::~WebServer() = default;

int WebServer::Port() const { return MHD_get_daemon_info(inner->Daemon, MHD_DAEMON_INFO_BIND_PORT)->port; }

}  // namespace Gushmere::Server
