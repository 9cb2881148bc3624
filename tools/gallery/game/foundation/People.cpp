/*
 * Draws three pages of pictures with texts from the game's content lists. The first two walk
 * through the mappings and put a card for each entry at a position that moves to the right and
 * starts a new row near the edge. A card's name falls back to the entry's own key or name while a
 * translation is missing. The page of tips instead fills a fixed grid of twelve panels.
 */
#include "client/foundation/content/GuyMapping.hpp"
#include "client/foundation/content/Mappings.hpp"
#include "client/foundation/content/TenantMapping.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Engine;
using namespace Gushmere::Client;
using namespace Gallery;

namespace {

// Returns the translated text for this key, or `otherwise` if there is none yet.
std::string TextOr(const std::string& key, const std::string& otherwise) {
    return Localization::KeyExists(key) ? Localization::GetString(key) : otherwise;
}

// Returns the label so that a caller can change it further, as the tips page does to give its
// titles another font.
Label& AddText(Node& page, const Rect& area, const std::string& text, float size) {
    Label& label = AddBox(page, area).Add<Label>();
    label.Text = text;
    label.FontSize = size;
    label.Tint = {0.18f, 0.1f, 0.07f, 1};
    label.AutoSize = true;
    return label;
}

// A card is a square filled with `color`, the picture on top of it and the name below.
void AddCard(Node& page, Vec2 centre, float size, const Sprite* picture, Color color, const std::string& name) {
    Node& card = AddBox(page, Rect::Around(centre, {size, size}));
    card.Add<Image>().Tint = color;
    Node& inner = card.AddChild();
    inner.SetAnchors({0, 0}, {1, 1});
    // The child is stretched over the card, so this size is relative: a card of 122 holds a
    // picture area of 114, and the colour shows around it.
    inner.SetSize({-8, -8});
    Image& image = inner.Add<Image>();
    image.Picture = picture;
    image.KeepsAspect = true;
    // The name's middle lies 79 below the centre of a card of 122, so its box starts three units
    // below the card.
    AddText(page, Rect::Around(centre - Vec2{0, size / 2 + 18}, {size + 40, 30}), name, 22);
}

}  // namespace

GALLERY_PAGE(people, "Who is who  人物") {
    AddPanel(page, {{40, 30}, {1880, 985}});
    Vec2 at{140, 880};
    // With a step of 164 the eleventh card is at 1780 and the next would be at 1944, so a row
    // holds eleven cards.
    const auto next = [&](float step) {
        at.X += step;
        if (at.X > 1830) at = {140, at.Y - 185};
    };
    for (const TenantMap& tenant : TenantMapping::Get().tenantMaps) {
        AddCard(page, at, 122, tenant.portraitSprite, tenant.tenantColor,
                TextOr("guy_name_short_" + tenant.localizationKey, tenant.tenantName));
        next(164);
    }
    // `at` isn't reset, so these cards continue in the row where the tenants ended.
    for (const GuyMap& guy : GuyMapping::Get().guyMaps) {
        AddCard(page, at, 122, guy.portraitSprite, guy.color, TextOr(guy.GetNameLocalizationKey(), guy.guyID));
        next(164);
    }
}

GALLERY_PAGE(inventions, "Inventions and finds  发明与古董") {
    AddPanel(page, {{40, 30}, {1880, 985}});
    Vec2 at{140, 890};
    const auto next = [&] {
        at.X += 182;
        // The tenth card is at 1778 and the next would be at 1960, so a row holds ten cards.
        if (at.X > 1800) at = {140, at.Y - 172};
    };
    for (const InventionMap& invention : InventionMapping::Get().inventionMaps) {
        AddCard(page, at, 108, invention.inventionImage, {0, 0, 0, 0.08f},
                TextOr("invention_name_" + invention.inventionName, invention.inventionName));
        next();
    }
    for (const SpriteEntry& artefact : SpriteMapping::OfArtefacts().entries) {
        AddCard(page, at, 108, artefact.value, {0.88f, 0.66f, 0.25f, 0.25f},
                TextOr("artefact_name_" + artefact.key, artefact.key));
        next();
    }
}

GALLERY_PAGE(tips, "Good advice  忠告") {
    const std::vector<Tip>& tips = TipList::Get();
    for (size_t i = 0; i < 12; ++i) {
        // Steps of five pick tips from all over the list, and the remainder keeps the index inside
        // it. With 12 tips the order is 0, 5, 10, 3 and so on. The list must not be empty, because
        // the remainder would divide by zero.
        const Tip& tip = tips[i * 5 % tips.size()];
        // Tip 4 gets column 1 and row 1, so its corner is at 655, 510.
        const Vec2 corner{40 + 615.f * static_cast<float>(i % 3), 750 - 240.f * static_cast<float>(i / 3)};
        AddPanel(page, Rect::At(corner, {600, 230}));
        Image& image = AddBox(page, Rect::At(corner + Vec2{34, 65}, {100, 100})).Add<Image>();
        image.Picture = tip.Image;
        image.KeepsAspect = true;
        AddText(page, Rect::At(corner + Vec2{150, 156}, {420, 44}), Localization::GetString(tip.NameLocalizationKey),
                32)
            .Font = "heading";
        AddText(page, Rect::At(corner + Vec2{150, 34}, {420, 120}), Localization::GetString(tip.BodyLocalizationKey),
                26);
    }
}
