#pragma once
#include <cstddef>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Reads and writes little-endian binary records. The reader doesn't trust its input: it checks each length against the
// remaining bytes before it reserves memory.
namespace Base {

using Bytes = std::vector<uint8_t>;

class BinaryError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Thrown for a record that was written by a newer version of the game. Such a record isn't damaged.
class NewerVersionError : public BinaryError {
public:
    using BinaryError::BinaryError;
};

class BinaryWriter {
public:
    void Byte(uint8_t value) { data.push_back(value); }
    void Bool(bool value) { Byte(value ? 1 : 0); }
    void UInt16(uint16_t value) { Little(value, 2); }
    void Int32(int32_t value) { Little(static_cast<uint32_t>(value), 4); }
    void Int64(int64_t value) { Little(static_cast<uint64_t>(value), 8); }
    void UInt64(uint64_t value) { Little(value, 8); }
    void Float(float value);
    void String(std::string_view value);  // writes the length as a 7-bit variable integer, then the text as UTF-8
    void Raw(std::span<const uint8_t> bytes) { data.insert(data.end(), bytes.begin(), bytes.end()); }

    const Bytes& Data() const { return data; }
    Bytes Take() { return std::move(data); }

private:
    void Little(uint64_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) data.push_back(static_cast<uint8_t>(value >> (8 * i)));
    }
    Bytes data;
};

class BinaryReader {
public:
    explicit BinaryReader(std::span<const uint8_t> data) : data(data) {}

    uint8_t Byte() { return static_cast<uint8_t>(Little(1)); }
    bool Bool() { return Byte() != 0; }
    uint16_t UInt16() { return static_cast<uint16_t>(Little(2)); }
    int32_t Int32() { return static_cast<int32_t>(static_cast<uint32_t>(Little(4))); }
    int64_t Int64() { return static_cast<int64_t>(Little(8)); }
    uint64_t UInt64() { return Little(8); }
    float Float();
    std::string String();
    std::span<const uint8_t> Raw(size_t bytes);

    // Reads the number of elements that follow. Throws if that many elements of at least `leastBytes` bytes each would
    // exceed the remaining input.
    size_t Count(size_t leastBytes);

    // Reads the version number at the start of a record. Throws unless it is between 1 and `newest`.
    int32_t Version(std::string_view record, int32_t newest);

    size_t Left() const { return data.size() - position; }
    bool AtEnd() const { return Left() == 0; }

private:
    uint64_t Little(size_t bytes);
    std::span<const uint8_t> data;
    size_t position = 0;
};

inline constexpr size_t MaxUnpackedBytes = 16 * 1024 * 1024;

Bytes GzipCompress(std::span<const uint8_t> bytes);
// Unpacks gzip data. Throws if the data isn't gzip, is damaged, or unpacks to more than `limit` bytes.
Bytes GzipDecompress(std::span<const uint8_t> bytes, size_t limit = MaxUnpackedBytes);

std::string ToBase64(std::span<const uint8_t> bytes);
// Only accepts texts that ToBase64 can return, so that the same bytes, such as a key, have only one text.
Bytes FromBase64(std::string_view text);

}  // namespace Base
