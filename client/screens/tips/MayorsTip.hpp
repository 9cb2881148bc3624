#pragma once
#include <functional>

#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

struct CampaignSave;

// An envelope on the mayor's desk: sealed, or open to be read.
class MayorsTip : public Engine::Component {
public:
#define MAYORS_TIP_FIELDS(F)                             \
    F(Engine::Child<Engine::Button>, buyEnvelope, {})    \
    F(Engine::Child<Engine::Button>, boughtEnvelope, {}) \
    F(Engine::Child<Engine::Label>, tipNumber, {})       \
    F(Engine::Child<Engine::Node>, unreadMark, {})
    GUSHMERE_FIELDS(MAYORS_TIP_FIELDS)
#undef MAYORS_TIP_FIELDS

    bool hidden = false;  // not to be had yet
    bool bought = false;

    void SetupTip(const CampaignSave& data, bool isHidden, bool isBought, int index, std::function<void(int)> onClick);
    void ShowRead(bool isRead) { unreadMark->SetActive(!hidden && !isRead); }
};

}  // namespace Gushmere::Client
