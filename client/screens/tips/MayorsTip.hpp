#pragma once
#include <functional>

#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

struct CampaignSave;

// An envelope on the mayor's desk, either sealed or ready to be read.
class MayorsTip : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Button>, buyEnvelope), (Engine::Child<Engine::Button>, boughtEnvelope),
                     (Engine::Child<Engine::Label>, tipNumber), (Engine::Child<Engine::Node>, unreadMark))

    bool hidden = false;  // true while the tip isn't available yet
    bool bought = false;

    void SetupTip(const CampaignSave& data, bool isHidden, bool isBought, int index, std::function<void(int)> onClick);
    void ShowRead(bool isRead) { unreadMark->SetActive(!hidden && !isRead); }
};

}  // namespace Gushmere::Client
