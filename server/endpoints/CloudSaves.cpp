#include "base/Binary.hpp"
#include "server/endpoints/Endpoints.hpp"
#include "server/games/StorageLimits.hpp"

// Stores a copy of each player's saves for their other devices. The server doesn't interpret the content. To replace
// the copy, a device must prove that it knows the current content; otherwise progress from another device could be
// lost.
namespace Gushmere::Server {
namespace {

constexpr int SavedByOtherDevice = 409;

}  // namespace

// Returns the copy of the player's saves. If the request contains the hash of the copy's content, the client already
// has it, and the content is left out.
std::optional<Models::GetCloudSave> GetCloudSave(Call& call) {
    auto copy = call.Db.Find<SaveCopy>("WHERE UserID = ?", call.User.ID);
    if (!copy) return std::nullopt;
    if (call.Text("known") == HashSecret(copy->Bytes)) copy->Bytes.clear();
    return Models::GetCloudSave{call.User.ID, call.User.ID, std::move(copy->Bytes), copy->SavedAt};
}

// Stores a new copy of the player's saves. Clients send the hash of the copy that they want to replace.
void PostCloudSave(Call& call, const RawBytes& save) {
    call.Limit(Limits::Use::SavedBytes, std::ssize(save.Bytes));
    const std::span bytes(reinterpret_cast<const uint8_t*>(save.Bytes.data()), save.Bytes.size());
    const SaveCopy copy{call.User.ID, Base::ToBase64(bytes), call.Now.Ticks};
    const auto former = call.Db.Lock<SaveCopy>("WHERE UserID = ?", call.User.ID);
    if (former && former->Bytes != copy.Bytes && call.Text("overwrite") != HashSecret(former->Bytes)) {
        throw Refusal(SavedByOtherDevice);
    }
    if (former) {
        call.Db.Update(copy);
    } else if (!call.Db.Insert(copy)) {  // another device has just stored a copy
        throw Refusal(SavedByOtherDevice);
    }
    const auto more = std::ssize(copy.Bytes) - (former ? std::ssize(former->Bytes) : 0);
    if (!RecordStoredBytes(call, call.User.ID, more) && more > 0) throw Refusal(429);
}

}  // namespace Gushmere::Server
