#include <fstream>
#include <iostream>

#include "base/Binary.hpp"
#include "core/level/LevelTrace.hpp"
#include "core/records/Json.hpp"
#include "tools/gushmere-tools/Tool.hpp"

namespace Gushmere::Tools {

int Trace(Words words) {
    const Arguments arguments(words, {});
    if (arguments.Count() != 1) throw UsageError("A file of recordings is needed");
    const std::string trace = TraceRecordings(FromJson<std::vector<TestData>>(ReadFile(arguments[0])));
    const std::string path = arguments[0].substr(0, arguments[0].rfind(".json")) + ".trace.gz";
    const Base::Bytes packed = Base::GzipCompress({reinterpret_cast<const uint8_t*>(trace.data()), trace.size()});
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(packed.data()), static_cast<std::streamsize>(packed.size()));
    if (!file.flush()) throw std::runtime_error("Can't write " + path);
    std::cout << "Written: " << path << '\n';
    return 0;
}

}  // namespace Gushmere::Tools
