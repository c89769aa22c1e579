/*
 * Fetches the running events from the server on each showing, deals them out to one page per event
 * type and turns on a single tab. The choice rests on _tabIdx and _event, which come from the
 * layer info, from what was open when the layer was hidden, or from an event whose task the player
 * followed. If no tab could be turned on, the layer leads back to the lobby's home.
 */
#include "game/features/events/EventLayer.h"

#include "engine/anim/Tween.h"
#include "engine/text/TextStore.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/OfPlayer.h"
#include "game/net/ServerConnection.h"

COMPONENT(EventLayer)
LOBBY_SCREEN(EventLayer, {.whenBelow = WhenBelow::Switch, .background = BGTag::SummonHero})

void EventLayer::onCreated() {
    LobbyScreen::onCreated();
    for (auto& page : pages)
        page->infoPressed.add([this](std::string_view text, bool pressed) { showInfo(text, pressed); });
}

// Who comes back finds the event from which he left.
Routine EventLayer::hiding() {
    auto shown = std::ranges::find_if(tabs, [](auto& tab) { return tab->value(); });
    if (shown != tabs.end()) {
        _tabIdx = static_cast<int>(shown - tabs.begin());
        _event = pages[static_cast<std::size_t>(_tabIdx)]->shown();
    }
    co_await LobbyScreen::hiding();
}

Routine EventLayer::showing() {
    mPanel->setAlpha(0);
    // OnShowDone takes a tab that is on as proof that there are events, so none may stay on from
    // an earlier showing.
    for (auto& tab : tabs) tab->set(false);
    auto request = ActionGetEventList();
    request.showLoading = true;
    if (auto events = co_await ServerConnection::GetInstance().ask(std::move(request), IfRefused::AskAgain))
        showTabs(*events);
    mPanel->setAlpha(1);
    co_await LobbyScreen::showing();
}

void EventLayer::showTabs(const UserEventList& events) {
    // Taken and reset in one step, so a followed event steers only the next showing; 0 means that
    // none was followed.
    int followed = std::exchange(ofPlayer<FollowedEvent>().event_id, 0);
    for (std::size_t i = 0; i < tabs.size(); ++i) {
        auto& page = *pages[i];
        page.events.clear();
        std::ranges::copy_if(events, std::back_inserter(page.events),
                             [&](auto& event) { return event.type == static_cast<int>(page.type); });
        tabs[i]->object().setActive(page.validEvents() > 0);
        if (std::ranges::count(page.events, followed, &UserEventData::id))
            _tabIdx = static_cast<int>(i), _event = followed;
    }
    tabGrid->Reposition();
    auto shown = [](auto& tab) { return tab->object().activeSelf(); };
    auto first = std::ranges::find_if(tabs, shown);
    if (first == tabs.end()) return;
    // The index may come from the layer info, so it is forced into range before it picks a tab.
    std::size_t wanted = static_cast<std::size_t>(std::clamp(_tabIdx, 0, static_cast<int>(tabs.size()) - 1));
    // The remembered kind may have no valid event by now; then the first visible tab opens,
    // without a remembered event.
    if (!shown(tabs[wanted])) return (*first)->set(true);
    tabs[wanted]->set(true);
    // Comes after the tab is set, because a page that gets enabled runs showValid, which would
    // replace the details opened here.
    pages[wanted]->showAgain(_event);
}

void EventLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    if (std::ranges::none_of(tabs, [](auto& tab) { return tab->value(); })) LobbySceneController::GetInstance().home();
}

void EventLayer::back() {
    // The search ends at the first page that could step back from details to banners; only if none
    // could does the layer itself close.
    if (std::ranges::none_of(pages, [](auto& page) { return page->back(); })) LobbyScreen::back();
}

void EventLayer::showInfo(std::string_view text, bool shown) {
    if (shown) {
        bubbleLabel->setText(localised(text));
        bubbleContainer->object().setActive(true);
        bubbleContainer->setAlpha(0);
    }
    fadeTo(*bubbleContainer, shown ? 1 : 0, 0.3f).onEnd([bubble = bubbleContainer, shown] {
        if (bubble && !shown) bubble->object().setActive(false);
    });
}
