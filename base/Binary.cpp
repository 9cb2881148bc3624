#include "base/Binary.hpp"

#include <zlib.h>

#include <algorithm>
#include <array>
#include <bit>

namespace Base {

void BinaryWriter::Float(float value) { Little(std::bit_cast<uint32_t>(value), 4); }

void BinaryWriter::String(std::string_view value) {
    size_t length = value.size();
    while (length >= 0x80) {
        Byte(static_cast<uint8_t>(length | 0x80));
        length >>= 7;
    }
    Byte(static_cast<uint8_t>(length));
    data.insert(data.end(), value.begin(), value.end());
}

uint64_t BinaryReader::Little(size_t bytes) {
    if (Left() < bytes) throw BinaryError("Unable to read beyond the end of the stream.");
    uint64_t value = 0;
    for (size_t i = 0; i < bytes; ++i) value |= static_cast<uint64_t>(data[position + i]) << (8 * i);
    position += bytes;
    return value;
}

float BinaryReader::Float() { return std::bit_cast<float>(static_cast<uint32_t>(Little(4))); }

std::string BinaryReader::String() {
    uint64_t length = 0;
    for (int shift = 0;; shift += 7) {
        if (shift > 28) throw BinaryError("Bad length of a string.");
        const uint8_t next = Byte();
        length |= static_cast<uint64_t>(next & 0x7F) << shift;
        if (next < 0x80) break;
    }
    const auto bytes = Raw(length);
    return {bytes.begin(), bytes.end()};
}

std::span<const uint8_t> BinaryReader::Raw(size_t bytes) {
    if (Left() < bytes) throw BinaryError("Unable to read beyond the end of the stream.");
    const auto part = data.subspan(position, bytes);
    position += bytes;
    return part;
}

int32_t BinaryReader::Version(std::string_view record, int32_t newest) {
    const int32_t version = Int32();
    if (version >= 1 && version <= newest) return version;
    const std::string message = "Expecting " + std::string(record) + " savefile version 1-" + std::to_string(newest) +
                                ", but got " + std::to_string(version) + ".";
    // A version number that is slightly too high means a newer game. One that is far too high is more likely a damaged
    // file.
    if (version > newest && version < newest + 1000) throw NewerVersionError(message);
    throw BinaryError(message);
}

size_t BinaryReader::Count(size_t leastBytes) {
    const int32_t count = Int32();
    if (count < 0) throw BinaryError("Negative count.");
    if (static_cast<size_t>(count) > Left() / std::max<size_t>(leastBytes, 1)) {
        throw BinaryError("Count larger than the data left.");
    }
    return static_cast<size_t>(count);
}

Bytes GzipCompress(std::span<const uint8_t> bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, 15 + 16, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
        throw BinaryError("Could not start the gzip compressor.");
    }
    Bytes packed(deflateBound(&stream, static_cast<uLong>(bytes.size())));
    stream.next_in = const_cast<Bytef*>(bytes.data());
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = packed.data();
    stream.avail_out = static_cast<uInt>(packed.size());
    const int result = deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    if (result != Z_STREAM_END) throw BinaryError("Could not compress.");
    return packed;
}

Bytes GzipDecompress(std::span<const uint8_t> bytes, size_t limit) {
    z_stream stream{};
    if (inflateInit2(&stream, 15 + 16) != Z_OK) throw BinaryError("Could not start the gzip reader.");
    struct Guard {
        z_stream& stream;
        ~Guard() { inflateEnd(&stream); }
    } guard{stream};
    stream.next_in = const_cast<Bytef*>(bytes.data());
    stream.avail_in = static_cast<uInt>(bytes.size());
    Bytes unpacked;
    std::array<uint8_t, 16384> part;
    for (;;) {
        stream.next_out = part.data();
        stream.avail_out = part.size();
        const int result = inflate(&stream, Z_NO_FLUSH);
        if (result != Z_OK && result != Z_STREAM_END) throw BinaryError("The gzip data is damaged.");
        const size_t got = part.size() - stream.avail_out;
        if (unpacked.size() + got > limit) throw BinaryError("The gzip data unpacks to more than is allowed.");
        unpacked.insert(unpacked.end(), part.begin(), part.begin() + static_cast<std::ptrdiff_t>(got));
        if (result == Z_STREAM_END) return unpacked;
        if (stream.avail_in == 0 && got == 0) throw BinaryError("The gzip data ends early.");
    }
}

namespace {
constexpr std::string_view Alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
}

std::string ToBase64(std::span<const uint8_t> bytes) {
    std::string text((bytes.size() + 2) / 3 * 4, '=');
    char* next = text.data();
    for (size_t i = 0; i < bytes.size(); i += 3) {
        const size_t there = std::min<size_t>(3, bytes.size() - i);
        uint32_t group = 0;
        for (size_t k = 0; k < 3; ++k) group = group << 8 | (k < there ? bytes[i + k] : 0u);
        for (size_t k = 0; k <= there; ++k) next[k] = Alphabet[group >> (18 - 6 * k) & 63];
        next += 4;
    }
    return text;
}

Bytes FromBase64(std::string_view text) {
    static const auto values = [] {
        std::array<int8_t, 256> table;
        table.fill(-1);
        for (size_t i = 0; i < Alphabet.size(); ++i) table[static_cast<uint8_t>(Alphabet[i])] = static_cast<int8_t>(i);
        return table;
    }();
    if (text.size() % 4 != 0) throw BinaryError("Not a Base64 text.");
    Bytes bytes;
    bytes.reserve(text.size() / 4 * 3);
    for (size_t i = 0; i < text.size(); i += 4) {
        size_t there = 4;
        if (i + 4 == text.size()) {
            if (text[i + 3] == '=') there = text[i + 2] == '=' ? 2 : 3;
        }
        uint32_t group = 0;
        for (size_t k = 0; k < 4; ++k) {
            const int value = k < there ? values[static_cast<uint8_t>(text[i + k])] : 0;
            if (value < 0) throw BinaryError("Not a Base64 text.");
            group = group << 6 | static_cast<uint32_t>(value);
        }
        const uint32_t unused = (1u << (32 - 8 * there)) - 1;
        if (group & unused) throw BinaryError("Not a Base64 text.");
        for (size_t k = 0; k + 1 < there; ++k) bytes.push_back(static_cast<uint8_t>(group >> (16 - 8 * k)));
    }
    return bytes;
}

}  // namespace Base
