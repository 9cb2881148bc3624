#include "engine/net/Http.hpp"

#include <algorithm>

#include "base/IgnoringCase.hpp"
#include "base/Log.hpp"
#include "engine/app/Guard.hpp"

namespace Engine {

std::string HttpResponse::GetHeader(std::string_view name) const {
    for (const auto& [header, value] : Headers) {
        if (Base::EqualsIgnoringCase(header, name)) return value;
    }
    return {};
}

int64_t GetStatus(const std::exception& error) {
    const auto* refusal = dynamic_cast<const HttpError*>(&error);
    return refusal ? refusal->Response.Status : 0;
}

Http::Http() { transports.emplace_back("", MakeNetwork()); }

Http::~Http() = default;

void Http::SetTransport(std::string urlPrefix, std::unique_ptr<HttpTransport> transport) {
    std::erase_if(transports, [&](const auto& entry) { return entry.first == urlPrefix; });
    transports.emplace(transports.begin(), std::move(urlPrefix), std::move(transport));
}

Promise<HttpResponse> Http::Send(HttpRequest request) {
    Pending& added = *pending.emplace_back(std::make_unique<Pending>());
    added.Request = std::move(request);
    const Promise<HttpResponse> result = added.Result;
    if (!added.Request.Allowance) Begin(added);
    return result;
}

std::shared_ptr<HttpAllowance> Http::OpenAllowance() { return allowance = std::make_shared<HttpAllowance>(); }

void Http::Begin(Pending& one) {
    ++one.Attempts;
    one.Left = one.Request.TimeoutSeconds;
    one.Call = std::make_shared<HttpCall>(one.Request);
    if (!one.Call->IsAllowed()) return one.Call->Answer({0, {}, "the server has sent too much", HttpFailure::TooLarge});
    for (const auto& entry : transports) {
        if (!one.Request.Url.starts_with(entry.first)) continue;
        CallGuarded("An HTTP request", [&] { entry.second->Send(one.Call); });
        return;
    }
}

// Begins the attempts that are due and have room in their allowances, first those that the player waits for.
void Http::SendWaiting() {
    for (const bool isAwaited : {true, false}) {
        for (size_t i = 0; i < pending.size(); ++i) {  // by index, since the internal server may add requests meanwhile
            Pending& one = *pending[i];
            const HttpAllowance* payer = one.Request.Allowance.get();
            const bool hasRoom = !payer || payer->requests < HttpAllowance::MostRequests;
            if (!one.Call && one.Left <= 0 && hasRoom && one.Request.IsAwaited == isAwaited) Begin(one);
        }
    }
}

void Http::Abort(const Promise<HttpResponse>& request) {
    const auto found = std::ranges::find_if(pending, [&](const auto& one) { return one && one->Result == request; });
    if (found == pending.end()) return;
    const std::unique_ptr<Pending> aborted = std::move(*found);
    pending.erase(found);
    if (aborted->Call) aborted->Call->Answer({});
    Settle(*aborted, {0, {}, "aborted", HttpFailure::Aborted});
}

bool Http::MayRepeat(const Pending& one, HttpFailure failure) {
    if (one.Attempts > one.Request.Retries) return false;
    if (failure == HttpFailure::NotSent) return true;
    const bool isSafe = one.Request.Method == "GET" || one.Request.Method == "HEAD" || one.Request.IsSafeToRepeat;
    return isSafe && (failure == HttpFailure::Lost || failure == HttpFailure::TimedOut);
}

void Http::Settle(Pending& one, HttpResponse response) {
    if (response.Status >= 200 && response.Status < 300) return one.Result.Resolve(std::move(response));
    const std::string what = response.Status == 0 ? response.Body : "status " + std::to_string(response.Status);
    // The message contains the address without its query, which may be secret.
    const std::string address = one.Request.Url.substr(0, one.Request.Url.find('?'));
    Base::Log("RestClient").Info("Exception for {} request at \"{}\". {}", one.Request.Method, address, what);
    one.Result.Reject(HttpError(what + " (" + one.Request.Method + " " + address + ")", std::move(response)));
}

void Http::Step(float realSeconds) {
    if (allowance && !allowance->IsEmpty())
        allowance->left =
            std::min(allowance->left + realSeconds * HttpAllowance::BytesPerSecond, HttpAllowance::MostBytes);
    for (const auto& one : pending) one->Left -= realSeconds;
    SendWaiting();
    for (const auto& [prefix, transport] : transports) {
        CallGuarded("The HTTP transport", [&, &transport = transport] { transport->Step(); });
    }
    // Finished requests are removed from the list before their promises are settled, since continuations may send or
    // abort other requests.
    std::vector<std::pair<std::unique_ptr<Pending>, HttpResponse>> settled;
    for (size_t i = 0; i < pending.size(); ++i) {
        Pending& one = *pending[i];
        if (!one.Call) continue;
        if (one.Call->wanted && one.Left <= 0) one.Call->Answer({0, {}, "no answer in time", HttpFailure::TimedOut});
        if (one.Call->wanted) continue;
        HttpResponse answer = std::move(one.Call->answer);
        one.Call = nullptr;
        if (answer.Status == 0 && MayRepeat(one, answer.Failure)) {
            one.Left = one.Request.RetryDelaySeconds;
        } else {
            settled.emplace_back(std::move(pending[i]), std::move(answer));
        }
    }
    if (settled.empty()) return;
    std::erase(pending, nullptr);
    for (auto& [one, answer] : settled) {
        CallGuarded("An HTTP answer", [&, &one = one, &answer = answer] { Settle(*one, std::move(answer)); });
    }
}

}  // namespace Engine
