#pragma once
#include "base/Binary.hpp"

namespace Gushmere::Testing {

// Changes a valid record according to the fuzzer's data, because random data rarely gets past a record's first fields.
// Each change consists of a position (two bytes), a byte that selects the operation, and a value. If the first byte is
// odd, the fuzzer's data is used as the record.
inline Base::Bytes Damage(Base::Bytes sound, const uint8_t* data, size_t size) {
    if (size == 0 || data[0] % 2 == 1) return {data + (size > 0), data + size};
    for (size_t i = 1; i + 4 <= size && !sound.empty(); i += 4) {
        const size_t place = (data[i] | data[i + 1] << 8) % sound.size();
        const auto at = sound.begin() + static_cast<ptrdiff_t>(place);
        switch (data[i + 2] % 8) {
            case 0:
                sound.erase(at);
                break;
            case 1:
                sound.insert(at, data[i + 3]);
                break;
            case 2:
                sound.resize(place);
                break;
            default:
                *at = data[i + 3];
        }
    }
    return sound;
}

}  // namespace Gushmere::Testing
