#pragma once
#include "engine/ui/Toggle.h"
#include "game/features/events/EventPage.h"
#include "game/hub/LobbyScreen.h"

// What runs for a limited time, a tab for each kind that has something. It asks the server first and shows then.
class EventLayer : public LobbyScreen {
public:
    struct EventLayerInfo : LayerInfo {
        int tabIdx = 0;
        FIELDS(EventLayerInfo, NoFields, tabIdx)
    };
    void init(const LayerInfo& info) override { _tabIdx = valuesOf<EventLayerInfo>(info).tabIdx, _event = 0; }
    void OnShowDone() override;
    void back() override;

    std::vector<Ref<Toggle>> tabs;
    std::vector<Ref<EventPage>> pages; // one for each tab
    Ref<UIBetterGrid> tabGrid;
    Ref<Panel> bubbleContainer;
    Ref<Label> bubbleLabel;
    FIELDS(EventLayer, LobbyScreen, tabs, pages, tabGrid, bubbleContainer, bubbleLabel)

protected:
    void onCreated() override;
    Routine showing() override;
    Routine hiding() override;

private:
    void showTabs(const UserEventList& events);
    void showInfo(std::string_view text, bool shown);
    int _tabIdx = 0, _event = 0;
};
