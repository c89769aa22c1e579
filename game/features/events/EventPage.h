#pragma once
#include "game/features/events/EventClock.h"
#include "game/features/events/EventRecords.h"
#include "game/rewards/TaskListController.h"

// A tab of events: all of one type as banners, or one of them with its tasks. A single one needs no banners.
class EventPage : public Component {
public:
    UserEventList events;
    int validEvents() const { return static_cast<int>(std::ranges::count_if(events, &UserEventData::IsValid)); }
    bool back();               // from one event to the others; false if there are none
    void showAgain(int event); // the one that the player had opened, if it still runs
    int shown() const { return _shown; }
    Signal<std::string_view, bool> infoPressed; // with what is to be said while the button is held

    EventType type = EventType::Collection;
    Ref<Object> eventListContainer, eventDetailContainer, over;
    Ref<ScrollView> bannerScrollView;
    Ref<UIBetterGrid> bannerBGrid;
    Ref<TaskListController> tasks;
    Ref<TouchArea> infoBtn;
    Ref<Sprite> bannerTexture, itemSprite, frameSprite;
    Ref<Label> bannerLabel, typeLabel;
    Ref<EventClock> timeContainer;
    FIELDS(EventPage, NoFields, type, eventListContainer, eventDetailContainer, over, bannerScrollView, bannerBGrid,
           tasks, infoBtn, bannerTexture, itemSprite, frameSprite, bannerLabel, typeLabel, timeContainer)

protected:
    void onCreated() override;
    void onEnabled() override;
    void onDisabled() override;

private:
    void showValid();
    void showBanners();
    void showDetails(int event);
    void showOwned();
    void showOver();
    void clear();
    UserEventData* find(int event);
    void count(int event, int task, int claims);
    int _shown = 0; // the event whose details are seen, 0 for none
};

class UI_EventBannerNode : public Component {
public:
    void show(const UserEventData& event);

    Ref<Sprite> bannerTexture;
    Ref<Label> bannerLabel;
    Ref<EventClock> timeContainer;
    FIELDS(UI_EventBannerNode, NoFields, bannerTexture, bannerLabel, timeContainer)
};
