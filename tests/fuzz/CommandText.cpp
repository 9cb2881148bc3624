#include <cstdint>

#include "core/level/BinaryRecords.hpp"

// Tests command lists in the form in which players send them. Also compresses the input itself, because random data
// rarely survives decompression.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Gushmere;
    for (const std::string& text :
         {std::string(reinterpret_cast<const char*>(data), size), Base::ToBase64(Base::GzipCompress({data, size}))}) {
        try {
            const std::vector<LevelCommand> commands = LevelCommandListFromBase64(text);
            if (LevelCommandListFromBase64(ToBase64(commands)) != commands) __builtin_trap();
        } catch (const Base::BinaryError&) {
        }
    }
    return 0;
}
