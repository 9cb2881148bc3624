#pragma once
#include "core/multiplayer/CheatEndpoints.hpp"
#include "server/Call.hpp"

// Every endpoint is a function with the name of its row in core/multiplayer/Endpoints.hpp:
//   Answer Name(Call& call, const Request& request)
// If the row says Nothing, the request parameter is omitted or the return type is void. The function returns the answer
// or throws a Refusal. The sender's login and rights have already been checked.
namespace Gushmere::Server {

using Multiplayer::Nothing;
using Multiplayer::RawBytes;

template <class Answer>
using Returned = std::conditional_t<std::is_same_v<Answer, Nothing>, void, Answer>;
template <class Request, class Answer>
struct EndpointFunction {
    using Type = Returned<Answer>(Call&, const Request&);
};
template <class Answer>
struct EndpointFunction<Nothing, Answer> {
    using Type = Returned<Answer>(Call&);
};

#define GUSHMERE_DECLARE_FUNCTION(Name, Method, Path, May, Request, Answer) \
    EndpointFunction<Request, Answer>::Type Name;
GUSHMERE_ENDPOINTS(GUSHMERE_DECLARE_FUNCTION)
GUSHMERE_CHEAT_ENDPOINTS(GUSHMERE_DECLARE_FUNCTION)
#undef GUSHMERE_DECLARE_FUNCTION

}  // namespace Gushmere::Server
