#include <curl/curl.h>

#include <iostream>
#include <memory>

#include "tools/gushmere-tools/Tool.hpp"
#include "tools/online-stats/MpStatsExtractor.hpp"

namespace Gushmere::Tools {
namespace {

size_t Collect(const char* data, size_t size, size_t count, void* text) {
    static_cast<std::string*>(text)->append(data, size * count);
    return size * count;
}

std::string GetText(const std::string& url) {
    constexpr long Seconds = 30;
    const std::unique_ptr<CURL, void (*)(CURL*)> request(curl_easy_init(), curl_easy_cleanup);
    std::string text;
    curl_easy_setopt(request.get(), CURLOPT_URL, url.c_str());
    curl_easy_setopt(request.get(), CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(request.get(), CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(request.get(), CURLOPT_TIMEOUT, Seconds);
    curl_easy_setopt(request.get(), CURLOPT_WRITEFUNCTION, Collect);
    curl_easy_setopt(request.get(), CURLOPT_WRITEDATA, &text);
    const CURLcode result = curl_easy_perform(request.get());
    if (result != CURLE_OK) throw std::runtime_error(url + ": " + curl_easy_strerror(result));
    return text;
}

}  // namespace

int OnlineStats(Words words) {
    const Arguments arguments(words, {"--server", "--replays"});
    if (arguments.Count() != 2) throw UsageError("A folder of stored campaigns and a file for the table are needed");
    const std::string replays = arguments.Text("--replays").value_or("no");
    if (replays != "yes" && replays != "no") throw UsageError("--replays is yes or no");
    Multiplayer::MpStatsExtractor extractor(arguments.Text("--server").value_or("http://localhost:5000"), GetText,
                                            std::cout);
    extractor.WriteAllToCsv(arguments[0], arguments[1], replays == "yes");
    return 0;
}

}  // namespace Gushmere::Tools
