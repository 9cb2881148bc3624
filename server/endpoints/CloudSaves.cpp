#include "base/Binary.hpp"
#include "server/endpoints/Endpoints.hpp"

// A copy of each player's saves, for his other devices. Nobody here reads it, but none is replaced by a device that
// doesn't know it: what another one went on with would be lost.
namespace Gushmere::Server {
namespace {

constexpr int OtherDevice = 409;

// Games say which copy they replace, by its hash. Older ones only say "true": they may if they have read it, or written
// it themselves, since they logged in.
bool KnowsCopy(Call& call, const SaveCopy& copy) {
    const std::string replaced = call.Text("overwrite");
    if (replaced != "true") return replaced == HashSecret(copy.Bytes);
    return call.Db.Find<SaveCopyReader>("WHERE UserID = ? AND Reader = ?", call.User.ID, HashSecret(call.Request.Token))
        .has_value();
}

void NoteReader(Call& call) { call.Db.Insert(SaveCopyReader{call.User.ID, HashSecret(call.Request.Token)}); }

}  // namespace

std::optional<Models::GetCloudSave> GetCloudSave(Call& call) {
    const auto copy = call.Db.Find<SaveCopy>("WHERE UserID = ?", call.User.ID);
    if (!copy) return std::nullopt;
    NoteReader(call);
    return Models::GetCloudSave{call.User.ID, call.User.ID, copy->Bytes, copy->SavedAt, true};
}

void PostCloudSave(Call& call, const RawBytes& save) {
    const std::span bytes(reinterpret_cast<const uint8_t*>(save.Bytes.data()), save.Bytes.size());
    const SaveCopy copy{call.User.ID, Base::ToBase64(bytes), call.Now.Ticks};
    const auto former = call.Db.Lock<SaveCopy>("WHERE UserID = ?", call.User.ID);
    if (former && former->Bytes != copy.Bytes && !KnowsCopy(call, *former)) throw Refusal(OtherDevice);
    if (former) {
        call.Db.Update(copy);
    } else if (!call.Db.Insert(copy)) {  // another one was faster
        throw Refusal(OtherDevice);
    }
    call.Db.Do("DELETE FROM copyreaders WHERE UserID = ?", call.User.ID);
    NoteReader(call);
}

}  // namespace Gushmere::Server
