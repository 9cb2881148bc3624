#include "base/Binary.hpp"
#include "server/endpoints/Endpoints.hpp"

// A copy of each player's saves, for his other devices. Nobody here reads it.
namespace Gushmere::Server {

std::optional<Models::GetCloudSave> GetCloudSave(Call& call) {
    const auto copy = call.Db.Find<SaveCopy>("WHERE UserID = ?", call.User.ID);
    if (!copy) return std::nullopt;
    return Models::GetCloudSave{call.User.ID, call.User.ID, copy->Bytes, copy->SavedAt};
}

void PostCloudSave(Call& call, const RawBytes& save) {
    const std::span bytes(reinterpret_cast<const uint8_t*>(save.Bytes.data()), save.Bytes.size());
    const SaveCopy copy{call.User.ID, Base::ToBase64(bytes), call.Now.Ticks};
    if (!call.Db.Insert(copy)) call.Db.Update(copy);
}

}  // namespace Gushmere::Server
