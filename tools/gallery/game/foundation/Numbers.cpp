/*
 * Draws one gallery page that shows volume sliders, formatted amounts and a confirmation popup at
 * the same time. Both helpers get the middle height of a row, so the heights 880, 795 and 710 line
 * up the rows of the two panels. Positions are fixed numbers for a layout 1920 units wide, and the
 * popup gets the space below the panels.
 */
#include "client/foundation/popups/ConfirmationPopup.hpp"
#include "client/foundation/running/AudioSettings.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/foundation/texts/Money.hpp"
#include "engine/ui/Slider.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gushmere::Client;
using namespace Gallery;

namespace {

Label& AddLine(Node& page, const Rect& area, const std::string& text, TextSide side) {
    Label& label = AddBox(page, area).Add<Label>();
    label.Text = text;
    label.Align = side;
    label.FontSize = 34;
    label.Tint = {0.18f, 0.1f, 0.07f, 1};
    return label;
}

// Label boxes reach 25 units above and below `height`, so rows that are 85 apart leave 35 units
// between them.
void AddVolume(Node& page, float height, AudioSetting setting, const char* name) {
    AddLine(page, {{110, height - 25}, {390, height + 25}}, Localization::GetString(name), TextSide::Left);
    Label& percent = AddLine(page, {{740, height - 25}, {860, height + 25}}, {}, TextSide::Right);
    Node& slider = AddWidget(page, "slider", {400, height});
    // Sets a width that ends at 720 if the slider is centred, before the percent column at 740,
    // and keeps the height of the widget.
    slider.SetSize({320, slider.GetSize().Y});
    slider.Add<AudioGroupAttenuationSlider>([&](AudioGroupAttenuationSlider& volume) {
        volume.setting = setting;
        volume.displayText = percent;
    });
}

void AddAmounts(Node& page, float height, const char* name, const std::string& first, const std::string& second) {
    AddLine(page, {{1010, height - 25}, {1340, height + 25}}, Localization::GetString(name), TextSide::Left);
    AddLine(page, {{1340, height - 25}, {1560, height + 25}}, first, TextSide::Right);
    AddLine(page, {{1560, height - 25}, {1800, height + 25}}, second, TextSide::Right);
}

}  // namespace

GALLERY_PAGE(volumes_and_money, "Volumes and money  音量与金钱") {
    AddPanel(page, {{40, 620}, {930, 970}});
    AddVolume(page, 880, AudioSetting::SfxVolume, "gallery_volume_effects");
    AddVolume(page, 795, AudioSetting::AmbientVolume, "gallery_volume_ambience");
    AddVolume(page, 710, AudioSetting::MusicVolume, "gallery_volume_music");

    AddPanel(page, {{950, 620}, {1880, 970}});
    AddAmounts(page, 880, "gallery_money", FormatMoney(1234567.9), FormatMoney(-50.5));
    AddAmounts(page, 795, "gallery_price", FormatPrice(12.1), FormatMoney(0.75, true));
    AddAmounts(page, 710, "gallery_count", FormatAmount(840), FormatAmount(20500));

    Node& area = AddBox(page, {{0, 0}, {1920, 610}});
    auto& question = area.AddTemplate<ConfirmationPopup>("widgets/confirmation_popup");
    // The popup shares the page with the panels, so its veil is switched off. The template must
    // contain a node with this id, because the result is used directly.
    question.GetNode().Find("veil")->SetActive(false);
    question.GetNode().SetActive(true);
    question.SetDialogText(Localization::GetString("gallery_question", {"price", FormatPrice(1250)}));
}
