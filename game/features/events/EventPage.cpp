/*
 * Shows the events of one type, either as a list of banners or as the details and tasks of one
 * event. EventLayer fills events, and showValid then picks the view by how many are still valid.
 * showDetails builds the task rows and hands the task list a set of callbacks for claiming,
 * following and refreshing. These callbacks look the event up by id each time, because the list
 * may have been replaced while a request was under way. _shown names the open event, and back uses
 * it to tell whether there are others to return to.
 */
#include "game/features/events/EventPage.h"

#include "engine/text/TextStore.h"
#include "game/core/AssetKey.h"
#include "game/core/Texts.h"
#include "game/hub/MissionRoad.h"
#include "game/model/Entries.h"
#include "game/model/OfPlayer.h"
#include "game/model/UserItem.h"
#include "game/net/UIAtlasManager.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/widgets/GridRows.h"

COMPONENT(EventPage)
COMPONENT(UI_EventBannerNode)

namespace {
// What differs between the event types: the row used for a task, the text behind the info button,
// and the label above the tasks. Collection has no label since showOwned writes an amount there.
struct Words {
    EventType type;
    std::string_view row, info, label;
};
constexpr Words words[] = {
    {EventType::Collection, "UI_CollectionEventNode", "[[common_collect_event_info]]", ""},
    {EventType::Payment, "UI_PaymentEventNode", "[[common_payment_event_info]]",
     "[[common_event_payment_description]]"},
    {EventType::Spend, "UI_SpendEventNode", "[[common_spend_event_info]]", "[[common_event_spend_description]]"},
    {EventType::Mission, "UI_MissionEventNode", "[[common_mission_event_info]]", "[[common_rewards]]"},
};
// The result is dereferenced at once, so each EventType needs its entry in words.
const Words& wordsOf(EventType type) {
    return *std::ranges::find(words, type, &Words::type);
}

void showBanner(Sprite& picture, const UserEventData& event) {
    auto& key = event.bannerAssetKey;
    // The atlas manager is tried first and the "banners" atlas second; if neither has the picture,
    // the sprite is hidden.
    picture.object().setActive(UIAtlasManager::SetSprite(key, picture) || picture.setSprite("banners", assetName(key)));
}

// The server takes what a trade costs, but tells only what it gave.
Request<Claim> trade(Request<Claim> claim, const ClaimEntry& entry) {
    // The original parser runs first, and only then are the costs taken from the player's items.
    // If a trade takes 5 of item 12, those 5 are removed here, unless the reward itself lists item
    // 12; such an item is left out.
    claim.parse = [parse = std::move(claim.parse), entry](const Dict& reply) {
        Claim given = parse(reply);
        std::map<int, int> spent;
        for (auto& [item, quantity] : entry.needed)
            if (!objectAt(entry.reward.rewardDict, Reward::kItem).contains(std::to_string(item->item_id)))
                spent[item->item_id] = quantity;
        if (!spent.empty()) UserItem::removeItems(spent);
        return given;
    };
    return claim;
}
} // namespace

void UI_EventBannerNode::show(const UserEventData& event) {
    showBanner(*bannerTexture, event);
    bannerLabel->setText(localised(event.name));
    timeContainer->show(event.window);
}

void EventPage::onCreated() {
    infoBtn->presses.add([this](bool pressed) { infoPressed(wordsOf(type).info, pressed); });
    timeContainer->over.add([this] { showOver(); });
}

void EventPage::onEnabled() {
    showValid();
}
void EventPage::onDisabled() {
    clear();
}

UserEventData* EventPage::find(int event) {
    auto found = std::ranges::find(events, event, &UserEventData::id);
    return found == events.end() ? nullptr : &*found;
}

// Works by ids and does nothing if the event or the task is no longer in the list.
void EventPage::count(int event, int task, int claims) {
    auto* known = find(event);
    auto* found = known ? known->task(task) : nullptr;
    if (found) found->claim_count = std::max(found->claim_count, claims); // a newer list may have it already
}

void EventPage::showOver() {
    tasks->clear();
    over->setActive(true);
}

void EventPage::showValid() {
    auto valid = std::ranges::find_if(events, &UserEventData::IsValid);
    eventListContainer->setActive(false);
    eventDetailContainer->setActive(false);
    // An expired list shows the notice, while a page that never got events shows nothing at all.
    over->setActive(valid == events.end() && !events.empty());
    _shown = 0;
    if (validEvents() > 1)
        showBanners();
    else if (valid != events.end())
        showDetails(valid->id);
}

void EventPage::showAgain(int event) {
    if (auto* known = find(event); known && known->IsValid()) showDetails(event);
}

bool EventPage::back() {
    // EventLayer asks its pages in turn, so a page that isn't active, or shows banners, must
    // answer false. The open event doesn't count as another one, even if it is still valid.
    bool hasOthers = active() && eventDetailContainer->activeSelf() &&
                     std::ranges::any_of(events, [this](auto& event) { return event.id != _shown && event.IsValid(); });
    if (hasOthers) showValid();
    return hasOthers;
}

void EventPage::clear() {
    tasks->clear();
    PoolHelper::DespawnChildren(PoolType::UI, bannerBGrid->object());
}

void EventPage::showBanners() {
    clear();
    eventListContainer->setActive(true);
    UserEventList valid;
    std::ranges::copy_if(events, std::back_inserter(valid), &UserEventData::IsValid);
    // Stable, so events of equal order keep the sequence in which the server sent them.
    std::ranges::stable_sort(valid, {}, &UserEventData::order);
    fillRows<UI_EventBannerNode>(
        *bannerBGrid, "UI_EventBannerNode", valid, [this](UI_EventBannerNode& banner, auto& event) {
            banner.show(event);
            // Keeps the id and not the event, since valid is gone when this method returns.
            banner.object().component<TouchArea>()->clicks.add([this, id = event.id] { showDetails(id); });
            // A banner whose time runs out disappears by itself and the grid closes the gap; the
            // notice appears once no valid event is left.
            banner.timeContainer->over.add([this, &banner] {
                banner.object().setActive(false);
                bannerBGrid->RepositionNextFrame();
                over->setActive(validEvents() == 0);
            });
        });
    bannerScrollView->toStart();
}

// The id must be in events, as the result of find is used unchecked. _shown has to be set before
// showOwned, which reads it.
void EventPage::showDetails(int id) {
    clear();
    _shown = id;
    auto& event = *find(id);
    eventListContainer->setActive(false);
    eventDetailContainer->setActive(true);
    bannerLabel->setText(localised(event.name));
    showBanner(*bannerTexture, event);
    showOwned();
    timeContainer->show(event.IsValid() ? event.window : TimeWindow());
    over->setActive(false);
    // Leaves before any task is listed, so nothing can be claimed from an event that is over.
    if (!event.IsValid()) return showOver(); // it has ended meanwhile

    ClaimRules rules;
    rules.row = wordsOf(type).row;
    // What was claimed counts from the moment the server says so, whatever the player looks at by then.
    rules.claim = [this, id](const ClaimEntry& entry) {
        auto claim = ActionClaimEventReward(id, entry.id);
        // The new count is worked out when the claim is made, not when the reply arrives. From 2
        // claims it becomes 3, and if a fresh list already says 3 by then, count keeps 3 instead
        // of making it 4. The page is held by a Ref and tested, as it may be gone before the
        // reply.
        claim.parse = [parse = std::move(claim.parse), page = Ref<EventPage>(this), id, task = entry.id,
                       claims = find(id)->task(entry.id)->claim_count + 1](const Dict& reply) {
            Claim given = parse(reply);
            if (page) page->count(id, task, claims);
            return given;
        };
        return type == EventType::Collection ? trade(std::move(claim), entry) : claim;
    };
    rules.go = [id](const ClaimEntry& entry) {
        // EventLayer::showTabs picks this up when the player returns, and opens the same event
        // again.
        ofPlayer<FollowedEvent>().event_id = id;
        MissionRoad::OnGoInMissionLayer(*entry.go);
    };
    // Rebuilds the row from the task's current record, which count has changed; if the list no
    // longer has the task, the row stays as it was.
    rules.settle = [this, id](ClaimEntry& entry) {
        auto* event = find(id);
        auto* task = event ? event->task(entry.id) : nullptr;
        if (task) entry = task->entry(type);
    };
    // A trade uses up items that other rows may need too, so all rows and the owned amount are
    // refreshed, not just the claimed row.
    if (type == EventType::Collection)
        rules.claimed = [this] {
            tasks->refresh();
            showOwned();
        };
    std::vector<ClaimEntry> entries;
    for (auto& task : event.eventTaskList) entries.push_back(task.entry(type));
    tasks->show(std::move(entries), std::move(rules));
}

// What the player has of what counts here
void EventPage::showOwned() {
    auto& event = *find(_shown);
    itemSprite->object().setActive(false);
    frameSprite->object().setActive(false);
    if (event.eventTaskList.empty()) return typeLabel->setText({});
    auto& first = event.eventTaskList.front();
    // Outside Collection, the progress of the first task stands for the whole event.
    if (type != EventType::Collection)
        return typeLabel->setText(filled(localised(wordsOf(type).label), {std::to_string(first.progress)}));
    typeLabel->setText({});
    auto needed = first.entry(type).needed;
    // The item shown is the last one that the first task needs. Without one, the label stays empty
    // and both pictures stay hidden.
    if (needed.empty() || !needed.back().first) return;
    auto& item = *needed.back().first;
    auto stacks = UserItem::list();
    auto stack = std::ranges::find(stacks, item.item_id, &UserItem::itemId);
    // A player who has no stack of the item sees 0.
    typeLabel->setText(fmt::format("{} {}", localised("[[common_amount]]"), stack == stacks.end() ? 0 : (*stack)->qty));
    auto picture = pictureOf(needed.back().first, 1);
    itemSprite->object().setActive(itemSprite->setSprite(picture.atlas, picture.sprite));
    frameSprite->object().setActive(!picture.frame.empty() && frameSprite->setSprite(picture.frame));
}
