/*
 * Shows friends' stars on tabs and returns to the tab that was open last, which _tab keeps while
 * the screen is hidden.
 */
#include "game/features/constellation/FriendExtractLayer.h"

#include "game/features/constellation/Extraction.h"

COMPONENT(FriendExtractLayer)
LOBBY_SCREEN(FriendExtractLayer, {.feature = "constellation",
                                  .backKey = BackKey::Home,
                                  .background = BGTag::StageMap,
                                  .backButton = false,
                                  .music = "#bgm_3"})

void FriendExtractLayer::init(const LayerInfo& info) {
    _tab = static_cast<std::size_t>(std::max(0, valuesOf<FriendExtractLayerInfo>(info).tabIdx));
}

Routine FriendExtractLayer::showing() {
    nextStep->setActive(Extraction::lesson() == Extraction::Lesson::Together);
    co_await LobbyScreen::showing();
    // init() has raised a negative number to 0; one past the last tab opens none.
    if (_tab < tabs.size()) tabs[_tab]->set(true);
}

// The next showing fills its list anew.
void FriendExtractLayer::OnHideDone() {
    // The open tab has to be noted before the loop below switches them all off.
    for (std::size_t i = 0; i < tabs.size(); ++i)
        if (tabs[i]->value()) _tab = i;
    for (auto& tab : tabs) tab->set(false);
    LobbyScreen::OnHideDone();
}
