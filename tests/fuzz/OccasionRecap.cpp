#include <cstdlib>

#include "core/multiplayer/OccasionRecap.hpp"
#include "tests/fuzz/Damage.hpp"

// If the data can be read as a recap, writing and reading it again must not change it.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Gushmere::Multiplayer;
    const auto write = [](const Models::OccasionRecap& recap) {
        Base::BinaryWriter writer;
        Gushmere::Write(writer, recap);
        return writer.Take();
    };
    Models::OccasionRecap sound{7, 3, 10, 4500, 2, {{1, 32768, 1, {5, 6}, "offer"}}, {}};
    sound.PlayerRecaps.resize(2);
    const Base::Bytes damaged = Gushmere::Testing::Damage(write(sound), data, size);
    Base::Bytes bytes;
    try {
        Base::BinaryReader reader(damaged);
        bytes = write(ReadOccasionRecapModel(reader));
    } catch (const Base::BinaryError&) {
        return 0;
    }
    Base::BinaryReader again(bytes);
    if (write(ReadOccasionRecapModel(again)) != bytes) std::abort();
    return 0;
}
