/*
 * Shows the loading overlay over a page with an empty panel.
 */
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "tools/gallery/Widgets.hpp"

GALLERY_PAGE(loading_sign, "Loading  加载") {
    Gallery::AddPanel(page, {{60, 40}, {1860, 970}});
    Gushmere::Client::LoadingOverlay::Display();
}
