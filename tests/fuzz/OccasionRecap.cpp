#include <cstdlib>

#include "core/multiplayer/OccasionRecap.hpp"

// Whatever is read is written the same way twice.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Gushmere::Multiplayer;
    const auto write = [](const Models::OccasionRecap& recap) {
        Base::BinaryWriter writer;
        Write(writer, recap);
        return writer.Take();
    };
    Base::Bytes bytes;
    try {
        Base::BinaryReader reader({data, size});
        bytes = write(ReadOccasionRecapModel(reader));
    } catch (const Base::BinaryError&) {
        return 0;
    }
    Base::BinaryReader again(bytes);
    if (write(ReadOccasionRecapModel(again)) != bytes) std::abort();
    return 0;
}
