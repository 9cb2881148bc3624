#pragma once
#include "core/multiplayer/CheatEndpoints.hpp"
#include "server/Call.hpp"

// Every endpoint is a function with the name of its row in core/multiplayer/Endpoints.hpp:
//   Answer Name(Call& call, const Request& request)
// If the row says Nothing, the request parameter is omitted or the return type is void. The function returns the answer
// or throws a Refusal. The sender's login and rights have already been checked.
namespace Gushmere::Server {

template <class Request, class Answer>
struct EndpointFunction {
    using Type = Answer(Call&, const Request&);
};
template <class Answer>
struct EndpointFunction<Multiplayer::Nothing, Answer> {
    using Type = Answer(Call&);
};
template <class Request>
struct EndpointFunction<Request, Multiplayer::Nothing> {
    using Type = void(Call&, const Request&);
};
template <>
struct EndpointFunction<Multiplayer::Nothing, Multiplayer::Nothing> {
    using Type = void(Call&);
};

using Multiplayer::Nothing;
using Multiplayer::RawBytes;

#define GUSHMERE_DECLARE_FUNCTION(Name, Method, Path, May, Request, Answer) \
    EndpointFunction<Request, Answer>::Type Name;
GUSHMERE_ENDPOINTS(GUSHMERE_DECLARE_FUNCTION)
GUSHMERE_CHEAT_ENDPOINTS(GUSHMERE_DECLARE_FUNCTION)
#undef GUSHMERE_DECLARE_FUNCTION

}  // namespace Gushmere::Server
