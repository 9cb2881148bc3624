#pragma once
#include "client/saves/SavefileHelper.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// Lists saves that were replaced, for example because a campaign was continued on two devices. The player can restore
// or delete them.
class ArchivedSavesMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, saves), (Engine::Child<Engine::Label>, explanation))
    void Enabled() override;

private:
    using ArchivedSave = SavefileHelper::ArchivedSave;
    void Show();
    void ShowSave(Engine::ListRow& row, const ArchivedSave& save);
    void RestoreSave(const ArchivedSave& save);
    void AskToDelete(const ArchivedSave& save);

    std::vector<ArchivedSave> kept;
};

}  // namespace Gushmere::Client
