#pragma once
#include <filesystem>
#include <functional>
#include <optional>
#include <stdexcept>

#include "base/Binary.hpp"

// One save with the one before it as its backup. Whenever the machine stops, either of them is whole.
namespace Gushmere::Client::SaveFile {

// A later version of the game wrote it. It isn't damaged: it stays where it is.
class NewerVersion : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// False if it couldn't be written; then the old save is still there, and the log says why.
bool Write(const std::filesystem::path& path, const Base::Bytes& bytes);

// Reads the save, or else its backup. What can't be read is set aside with the ending "corrupted", never deleted.
// Null if nothing is left; passes NewerVersion on.
using Reader = std::function<void(Base::BinaryReader&)>;
bool Read(const std::filesystem::path& path, const Reader& read);
template <class Record, class F>
std::optional<Record> Load(const std::filesystem::path& path, F read) {
    std::optional<Record> record;
    if (!Read(path, [&](Base::BinaryReader& reader) { record = read(reader); })) record.reset();
    return record;
}

void SetAside(const std::filesystem::path& path);
void Delete(const std::filesystem::path& path);  // with its backup
std::filesystem::path GetBackupPath(const std::filesystem::path& path);

}  // namespace Gushmere::Client::SaveFile
