/*
 * Builds a table of routes from the endpoint lists on first use and finds the entry for a
 * request's method and target. Each route handles a request in three stages: parsing the body
 * gives a piece of work, running that with a Call gives a writer, and the writer produces the
 * answer's text. The caller decides when each stage runs.
 */
#include "server/Routes.hpp"

#include <algorithm>
#include <memory>

#include "core/multiplayer/EndpointTexts.hpp"
#include "server/endpoints/Endpoints.hpp"

namespace Gushmere::Server {
namespace {

using Multiplayer::Verb;

constexpr size_t SmallBody = 64 << 10, LevelBody = 1 << 20;
// The maximum size of a request that uploads saves: several times the usual size. The limit is needed because other
// requests have to wait while saves are stored.
constexpr size_t SaveBody = 2 << 20;

// Detected by member name: a request type that gains this member also gets the 1 MiB body limit,
// and its route is marked as large.
template <class Request>
constexpr bool HoldsLevel = requires(Request request) {
    request.ReplayCommandsBase64;
};

template <class Request>
constexpr size_t MostBytes = HoldsLevel<Request>                 ? LevelBody
                             : std::is_same_v<Request, RawBytes> ? SaveBody
                                                                 : SmallBody;

// Calls the endpoint's function at once, even in the capture below, so its exceptions arise here
// and not in the writer. The writer owns the answer and only turns it into text.
template <class Answer, class Asked>
Route::Writer Ask(Asked ask) {
    if constexpr (std::is_same_v<Answer, Nothing>) {
        ask();
        return [] { return std::string(); };
    } else {
        return [answer = ask()] { return Multiplayer::EndpointText<Answer>::Write(answer); };
    }
}

template <class Request, class Answer, class Function>
Route::Work Read(Function function, const std::string& body) {
    if constexpr (std::is_same_v<Request, Nothing>) {
        return [function](Call& call) { return Ask<Answer>([&] { return function(call); }); };
    } else {
        // The body is parsed before any work exists, so a parsing error needs no Call. Copies of
        // the work share this one request.
        auto request = std::make_shared<const Request>(Multiplayer::EndpointText<Request>::Read(body));
        return [function, request = std::move(request)](Call& call) {
            return Ask<Answer>([&] { return function(call, *request); });
        };
    }
}

// Skips empty parts, so "/friends//find/" gives "friends" and "find". The parts are views into the
// text, which must outlive them.
std::vector<std::string_view> Split(std::string_view text, char by) {
    std::vector<std::string_view> parts;
    while (!text.empty()) {
        const size_t end = std::min(text.find(by), text.size());
        if (end > 0) parts.push_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return parts;
}

template <class Request, class Answer, class Function>
Route MakeRoute(const Multiplayer::Endpoint<Request, Answer>& endpoint, Function function) {
    const std::string_view method = endpoint.Method == Verb::Post    ? "POST"
                                    : endpoint.Method == Verb::Patch ? "PATCH"
                                                                     : "GET";
    // These values are matched to Route's fields by position, so their order matters. An endpoint
    // that answers with a cloud save counts as large even if its request is small.
    return {endpoint.Name,
            method,
            Split(endpoint.Path.substr(0, endpoint.Path.find('?')), '/'),
            endpoint.RequiredRole,
            endpoint.Method != Verb::Get,
            HoldsLevel<Request>,
            HoldsLevel<Request> || std::is_same_v<Request, RawBytes> ||
                std::is_same_v<Answer, std::optional<Models::GetCloudSave>>,
            MostBytes<Request>,
            [function](const std::string& body) { return Read<Request, Answer>(function, body); }};
}

const std::vector<Route>& AllRoutes() {
// Pairs each listed endpoint with the function of the same name, so an entry without such a
// function doesn't compile.
#define GUSHMERE_ROUTE(Name, Method, Path, RequiredRole, Request, Answer) \
    MakeRoute(Multiplayer::Endpoints::Name, &Name),
    static const std::vector<Route> routes{GUSHMERE_ENDPOINTS(GUSHMERE_ROUTE) GUSHMERE_CHEAT_ENDPOINTS(GUSHMERE_ROUTE)};
#undef GUSHMERE_ROUTE
    return routes;
}

bool IsName(std::string_view part) { return part.starts_with('{'); }

// Both paths must also have the same number of parts: "/friends" doesn't fit "/friends/{friend}".
bool Fits(const Route& route, const std::vector<std::string_view>& path) {
    return std::ranges::equal(route.Path, path,
                              [](std::string_view own, std::string_view asked) { return IsName(own) || own == asked; });
}

}  // namespace

const Route* FindRoute(std::string_view method, std::string_view target, Multiplayer::Parameters& parameters) {
    const size_t mark = std::min(target.find('?'), target.size());
    const auto path = Split(target.substr(0, mark), '/');
    const Route* found = nullptr;
    for (const Route& route : AllRoutes()) {
        if (route.Method != method || !Fits(route, path)) continue;
        // "/friends/find" also matches "/friends/{friend}"; the route with fewer parameters is chosen.
        if (!found || std::ranges::count_if(route.Path, IsName) < std::ranges::count_if(found->Path, IsName)) {
            // On a tie, the earlier route in the table stays.
            found = &route;
        }
    }
    // Nothing has been added to the parameters yet, so a failed search leaves them unchanged.
    if (!found) return nullptr;
    for (size_t i = 0; i < path.size(); ++i) {
        const std::string_view name = found->Path[i];
        // Drops the braces, so "{friend}" becomes "friend". Unescaping comes after splitting, so
        // an escaped slash stays inside its value.
        if (IsName(name))
            parameters.emplace_back(name.substr(1, name.size() - 2), Multiplayer::UnescapeFromUrl(path[i]));
    }
    // The query still begins with its question mark: "?a=1&b" gives "a" with "1" and "b" with an
    // empty value.
    for (const std::string_view part : Split(target.substr(mark), '&')) {
        const std::string_view pair = part.starts_with('?') ? part.substr(1) : part;
        const size_t equals = std::min(pair.find('='), pair.size());
        parameters.emplace_back(Multiplayer::UnescapeFromUrl(pair.substr(0, equals)),
                                Multiplayer::UnescapeFromUrl(pair.substr(std::min(equals + 1, pair.size()))));
    }
    return found;
}

}  // namespace Gushmere::Server
