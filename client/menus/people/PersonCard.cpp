#include "client/menus/people/PersonCard.hpp"

#include "client/foundation/widgets/ButtonTip.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(PersonCard);

void PersonCard::Show(const Person& person, const std::string& info, const CardAction& yes, const CardAction& no,
                      const CardAction& remove) {
    StopListening();  // removes the previous person's actions, since rows are reused
    glow->SetActive(person.Relationship == Relationship::AsksPlayer);
    profile->SetEnabled(false);
    portrait->UpdateCosmetics(person.UserID);
    nameText->Text = person.Name;
    infoText->Text = info;
    Offer(*yesButton, yes);
    yesButton->GetNode().Find("icon")->Require<Engine::Image>().ShowSprite(yes.Icon);
    Offer(*noButton, no);
    Offer(*removeButton, remove);
}

void PersonCard::OnClickOutside(const CardAction& verb) {
    profile->SetEnabled(true);
    profile->GetNode().Require<ButtonTip>().localizationTag = verb.Tip;
    Listen(profile->Clicked, verb.Do);
}

void PersonCard::Offer(Engine::Button& button, const CardAction& verb) {
    button.GetNode().SetActive(verb.Do != nullptr);
    if (!verb.Do) return;
    button.GetNode().Require<ButtonTip>().localizationTag = verb.Tip;
    Listen(button.Clicked, verb.Do);
}

}  // namespace Gushmere::Client
