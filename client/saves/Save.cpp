/*
 * Keeps a save in step between memory, the background writer and the disk. Load, or the first
 * Write, reads the file and remembers its history, content and stamp; Write compares a game with
 * these, adds this run to its history and hands the bytes to the writer through Put. Until they
 * are on the disk, reads are served from the waiting bytes. Trouble while loading can protect the
 * file, and Put then refuses to write until a later Load succeeds or MakeRoom clears the way.
 */
#include "client/saves/Save.hpp"

#include <random>
#include <sstream>
#include <system_error>

#include "base/Files.hpp"
#include "base/Keys.hpp"
#include "base/Log.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/saves/SaveRecords.hpp"
#include "core/level/Level.hpp"

namespace Gushmere::Client {

constexpr Base::Log SaveLog("SavefileHelper");

template <class T>
constexpr bool IsGame = requires(T record) {
    record.SaveHistory;
};

// Returns the save's contents without its time stamp and its history, so that saves can be compared.
template <class T>
static Base::Bytes ContentOf(T save) {
    // `save` is passed by value, so the caller's record keeps both.
    save.Timestamp = {};
    save.SaveHistory = {};
    return BytesOf(save);
}

// Reads a save, and unpacks the rules in it to verify their checksum. Damage is thus found while a backup still exists.
// Throws if a level needs newer rules than this version of the game has.
template <class T>
static T Read(Base::BinaryReader& reader) {
    T save = ReadSave<T>(reader);
    if constexpr (std::same_as<T, CampaignSave>) {
        // The result is dropped; the call matters for what it throws on damaged rules.
        if (!save.Definition.empty()) Base::GzipDecompress(save.Definition);
    }
    if constexpr (IsGame<T>) {
        if (!save.LevelProgressData) return save;
        if (!save.LevelProgressData->Origin.empty()) Base::GzipDecompress(save.LevelProgressData->Origin);
        if (save.LevelProgressData->ReplayVersion > Level::LATEST_REPLAY_VERSION)
            throw Base::NewerVersionError("the level was played by newer rules");
    }
    return save;
}

static void Tell(const char* text) { GlobalPopup::Display(Localization::GetString(text)); }

Engine::FileWriter& GetFileWriter() { return GetRunningApp().Members.GetOrAdd<Engine::FileWriter>(); }

uint64_t GameRun::MakeID() {
    std::random_device random;
    return uint64_t{random()} << 32 | random();
}

// ---- All saves

AnySave::AnySave(BackedUpFile given, const char* label, const char* lostText, GameRun& run)
    : file(std::move(given)),
      label(label),
      lostText(lostText),
      key(Base::Sha256(file.Path().string())),
      run(run),
      written(GetFileWriter(), file.Path().filename().string(), [this](const Base::Bytes& bytes) {
          // Empty bytes stand for a deletion, which Delete requests this way. Exists reads them
          // the same way while they wait.
          if (bytes.empty()) {
              file.Delete();
          } else if (!file.Write(bytes)) {
              hasNewConflict = true;
          }
      }) {}

bool AnySave::Exists() const {
    const auto unwritten = written.GetUnwritten();
    return unwritten ? !unwritten->empty() : file.Exists();
}

void AnySave::Delete() {
    if (!isProtected && Exists()) written.Write({});
    run.LastWritten.Remove(key);
}

bool AnySave::IsFromBackup() const {
    // An entry reads like "77 3": run 77, its third save. If the loaded history lacks it, an older
    // file has been put in place.
    SavedRun last;
    std::istringstream(run.LastWritten.GetString(key)) >> last.Run >> last.Saves;
    return last.Saves > 0 && !history.Has(last);
}

void AnySave::CopyAsCorrupted() {
    // The copy is made from the disk, so waiting bytes have to get there first.
    written.Flush();
    std::error_code error;
    std::filesystem::copy_file(GetPath(), Base::GetAsideName(GetPath()), error);
    if (error) SaveLog.Error("Can't keep a copy of {}: {}", GetPath().string(), error.message());
}

// Handles an unreadable file. If it may become readable later, it is protected from being overwritten. The running game
// also gets a new id in the save histories. Otherwise its next save, which lacks the unreadable progress, could replace
// intact copies on other devices.
void AnySave::HandleTrouble(SaveTrouble trouble) {
    if (trouble == SaveTrouble::None) return;
    isProtected |= trouble == SaveTrouble::Newer || trouble == SaveTrouble::Unreadable;
    if (file.KeepsBackup) {
        SaveLog.Error("Exception while reading/deserializing {}.{}", label, isProtected ? "" : " Trying backup");
    } else {
        SaveLog.Error("Error while loading {}. Discarding.", label);
    }
    run.ID = GameRun::MakeID();
    run.LastWritten.Remove(key);  // the game itself has gone back to an older save
    // Indexed by SaveTrouble, so the order must follow that enum.
    const char* const texts[]{"", "save_restored", lostText, "save_newer", "save_unreadable"};
    Tell(texts[static_cast<int>(trouble)]);
}

// ---- Saves of one type

template <class T>
void Save<T>::Remember(const T& record) {
    if constexpr (IsGame<T>) {
        history = record.SaveHistory;
        timestamp = record.Timestamp;
        content = ContentOf(record);
    }
}

template <class T>
std::optional<T> Save<T>::Load(bool hasCopy) {
    std::optional<T> record;
    SaveTrouble trouble = SaveTrouble::None;
    if (IsWriting()) {
        record = Peek();
    } else if (!file.Read([&](Base::BinaryReader& reader) { record = Read<T>(reader); }, trouble)) {
        record.reset();
    }
    // Set even if nothing was read. The old history and content are cleared as well, so that a
    // failed load leaves no progress that a later Write would pass on.
    isKnown = true;
    history = {};
    content.clear();
    if (record) {
        Remember(*record);
        isProtected = false;
    }
    // Progress that follows a restored backup mustn't count as a continuation of what this run had written before.
    if (IsFromBackup()) run.ID = GameRun::MakeID();
    // Comes after the check above, because it removes the LastWritten entry that IsFromBackup
    // reads. With a copy at hand, a lost save is reported as restored.
    HandleTrouble(hasCopy && trouble == SaveTrouble::Lost ? SaveTrouble::Restored : trouble);
    return record;
}

template <class T>
std::optional<T> Save<T>::Peek() const {
    if (!Exists()) return std::nullopt;
    if (const auto unwritten = written.GetUnwritten()) {
        Base::BinaryReader reader(*unwritten);
        return Read<T>(reader);
    }
    std::optional<T> record;
    file.Peek([&](Base::BinaryReader& reader) { record = Read<T>(reader); });
    return record;
}

template <class T>
bool Save<T>::Put(const T& record, bool isNew) {
    if (isProtected) {
        SaveLog.Warn("{} isn't written: the one there can't be read and must not be lost.", label);
        return false;
    }
    written.Write(BytesOf(record), archived);
    if (isNew && !history.All.empty()) {
        const SavedRun& last = history.All.back();
        run.LastWritten.SetString(key, std::to_string(last.Run) + " " + std::to_string(last.Saves));
    }
    return true;
}

template <class T>
bool Save<T>::WriteUnchanged(const T& record) {
    if (!isKnown) Load();
    Remember(record);
    return Put(record);
}

template <class T>
bool Save<T>::Write(T& record) {
    if (!isKnown) Load();
    if constexpr (IsGame<T>) {
        // Taken over first, so that the comparison below shows whether the record brings history
        // that the known save lacks.
        record.SaveHistory.TakeOver(history);
        if (record.SaveHistory == history && ContentOf(record) == content) {
            record.Timestamp = timestamp;
            // There is nothing new to store: a file that another device has changed is left as it
            // is, and otherwise Put leaves LastWritten alone.
            return IsModifiedElsewhere() || Put(record, false);
        }
        // The counter is shared by the saves of a run, which keeps entries distinct: the first
        // changed game gets (ID, 1), the next one (ID, 2), even if it is another file.
        record.SaveHistory.Add(run.ID, ++run.Saves);
        Remember(record);
    } else if constexpr (requires { record.MergeIntoThis(record); }) {
        try {
            if (IsModifiedElsewhere()) {
                record.MergeIntoThis(Peek().value());
                // Marks the other device's revision as known. Otherwise the writer would still see
                // a foreign change and write beside the file, although its progress is already
                // merged.
                file.Claim();
            }
        } catch (const std::exception& error) {  // the other device's file stays, and this save is written beside it
            SaveLog.Warn("{} can't be read for merging: {}", label, error.what());
        }
    }
    return Put(record);
}

template <class T>
bool Save<T>::CanBePlayed() const {
    try {
        const auto save = Peek();
        if constexpr (IsGame<T>) return save && !save->IsOver;
        return save.has_value();
    } catch (const std::exception&) {
        return true;
    }
}

template <class T>
void Save<T>::MakeRoom() {
    // A waiting write would otherwise be what Peek returns, instead of the file.
    written.Drop();
    const bool wasKnown = std::exchange(isKnown, true);
    try {
        const auto there = Peek();
        // The replaced game's history is remembered, so that Write adds it to that of the new
        // game.
        if (there && !wasKnown) Remember(*there);
        file.Claim();
        isProtected = false;
        return;
    } catch (const std::exception& error) {
        SaveLog.Warn("{} can't be replaced, so it is archived: {}", GetName(), error.what());
    }
    try {
        // Moves the unreadable file and its backup away. If even that fails, the save is protected
        // and the new game can't be written.
        file.Keep();
        isProtected = false;
        Tell("save_made_room");
    } catch (const std::exception& error) {
        SaveLog.Error("{} can't be archived: {}", GetName(), error.what());
        isProtected = true;
        Tell("save_unreadable");
    }
}

template <class T>
std::optional<T> Save<T>::LoadBackup() {
    written.Flush();
    // A write that failed may still be waiting after the flush; Load would then take it from
    // memory instead of turning to the backup.
    written.Drop();
    file.SetAside();
    return Load();
}

// The member templates are defined in this file, so a record type used elsewhere needs a line here
// to link.
template class Save<GlobalProgress>;
template class Save<DrillfestSaveData>;
template class Save<CampaignSave>;
template class Save<SingleGameSave>;
template class Save<ChallengeSubmission>;
template class Save<LoginSession>;

}  // namespace Gushmere::Client
