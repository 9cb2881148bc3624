#include "engine/net/Http.hpp"

namespace Engine {

void Http::SetTransport(std::string urlPrefix, std::unique_ptr<HttpTransport> transport) {
    std::erase_if(transports, [&](const auto& entry) { return entry.first == urlPrefix; });
    transports.emplace_back(std::move(urlPrefix), std::move(transport));
}

Promise<HttpResponse> Http::Send(HttpRequest request) {
    Promise<HttpResponse> result;
    const HttpTransport::Answer answer = [result, url = request.Url](HttpResponse response) mutable {
        if (response.Status >= 200 && response.Status < 300) return result.Resolve(std::move(response));
        const std::string what = response.Status == 0 ? "no answer" : "status " + std::to_string(response.Status);
        result.Reject(HttpError(what + " from " + url, std::move(response)));
    };
    for (const auto& [prefix, transport] : transports) {
        if (request.Url.starts_with(prefix)) {
            transport->Send(request, answer);
            return result;
        }
    }
    answer(HttpResponse{0, {}, "there is no network"});
    return result;
}

void Http::Step(float) {
    for (const auto& [prefix, transport] : transports) transport->Step();
}

}  // namespace Engine
