/*
 * Shows the chain of wishes and lets their gifts be taken singly or all at once. Show starts fill,
 * which asks the server for the chain, builds pooled rows from it and fits the layout to their
 * number. The button of a row and the one for all gifts both lead to claim, which sends the ids
 * and then updates the rows. What still waits is read from the state of the rows themselves,
 * through finished.
 */
#include "game/features/missions/GoddessMissionLayer.h"

#include "engine/text/TextStore.h"
#include "game/model/Entries.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ActionName.h"
#include "game/net/ServerConnection.h"
#include "game/rewards/Claim.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/SoundZManager.h"

#include <boost/json/serialize.hpp>

#include <algorithm>

COMPONENT(UI_GoddessMissionMsgNode)
COMPONENT(GoddessMissionLayer)
LOBBY_SCREEN(GoddessMissionLayer, {.background = BGTag::StageMap})

using RowState = UI_GoddessMissionMsgNode::State;

Request<UserGoddessMissionInfo> ActionGetUserGoddessMissionInfo() {
    return {ActionName::ACTION_GET_GODDESSMISSION_INFO, {{"i", R"({"ugm":[]})"}}, [](const Dict& reply) {
                return UserGoddessMissionInfo(objectAt(objectAt(reply, "i"), "ugm"));
            }};
}

void UI_GoddessMissionMsgNode::show(const GoddessMissionData& mission, State state) {
    _id = mission.goddess_mission_id;
    titleLabel->setText(localised(mission.description));
    iconNode->init(mission.rewardGained);
    setState(state);
}

void UI_GoddessMissionMsgNode::setState(State state) {
    _state = state;
    currentBg->setActive(state == State::Current);
    bg->setActive(state != State::Current);
    receiveButton->object().setActive(state == State::Finished);
    // claim turns the touch off while it waits, so each change of state turns it on again; a
    // refused gift can then be tried once more.
    receiveButton->setTouchable(true);
    receivedStamp->setActive(state == State::Claimed);
    if (state == State::Claimed) iconNode->dim();
}

void GoddessMissionLayer::Show() {
    LobbyScreen::Show();
    // It stays off until fill knows whether gifts wait; until then rows of an earlier visit may
    // still be there.
    receiveAllBtn->setTouchable(false);
    start(fill(), "fill");
}

Routine GoddessMissionLayer::fill() {
    auto chain = co_await ServerConnection::GetInstance().ask(ActionGetUserGoddessMissionInfo(), IfRefused::AskAgain);
    if (!chain) co_return;
    // The old rows go only after the reply has come, so without one the list stays as it was.
    for (auto* place : {currentMsgNodeContainer.get(), &bGrid->object()})
        PoolHelper::DespawnChildren(PoolType::UI, *place);
    addRow(chain->currentMissionId, RowState::Current, *currentMsgNodeContainer);
    for (int id : chain->notClaimedMissionIdList) addRow(id, RowState::Finished, bGrid->object());
    for (int id : chain->claimedMissionIdList) addRow(id, RowState::Claimed, bGrid->object());

    // Without a wish of now its place is free for the gifts.
    bool onlyGifts = currentMsgNodeContainer->children().empty() && !chain->notClaimedMissionIdList.empty();
    // The place can be empty although the reply names a mission, since addRow skips ids that the
    // local data doesn't have. That is why the children are counted and not the ids.
    currentContainer->setActive(!onlyGifts);
    completedContainer->setPosition({-9, onlyGifts ? 106 : -315, 0});
    auto rows = static_cast<float>(bGrid->object().children().size());
    bool empty = rows == 0;
    // A row counts as 190 and 700 are there already: 4 rows add 60, 5 add 250, and from 6 on it
    // stays at 380 and the rest has to be scrolled.
    float more = onlyGifts ? std::clamp(rows * 190 - 700, 0.0f, 380.0f) : 0; // that the list is longer
    bgSprite->setSize({bgSprite->size().x, onlyGifts ? 900 + more : 1280});
    // It grows by more and sinks by half of that, which keeps the upper edge where it was.
    bgSprite->object().setPosition({0, onlyGifts ? 167 - more / 2 : -63, 0});
    scrollView->panel().setSize({980, 700 + more});
    scrollView->object().setPosition({9, 10 - more / 2, 0});
    bGrid->object().setPosition({0, 255 + more / 2, 0});
    // Only the rows of the grid count here; a current wish alone still leaves the list empty.
    emptyLabel->setActive(empty);
    receiveAllBtn->object().setActive(!empty);
    // The order matters: the rows get their places, then the view measures them, then it goes to
    // the start of what it measured.
    bGrid->Reposition();
    scrollView->measure();
    scrollView->toStart();
    receiveAllBtn->setTouchable(!chain->notClaimedMissionIdList.empty());
}

void GoddessMissionLayer::addRow(int id, RowState state, Object& place) {
    auto mission = LocalSettingData::current()->goddessMissionDataList.find(id);
    if (!mission) return;
    auto& row = PoolHelper::Spawn<UI_GoddessMissionMsgNode>(PoolType::UI, "UI_GoddessMissionMsgNode", &place);
    row.show(*mission, state);
    row.receiveButton->clicks.add(this, [this, id] {
        SoundZManager::Play("#sfx_1005");
        start(claim({id}));
    });
}

std::vector<UI_GoddessMissionMsgNode*> GoddessMissionLayer::finished() const {
    auto rows = bGrid->object().componentsBelow<UI_GoddessMissionMsgNode>();
    std::erase_if(rows, [](auto* row) { return row->state() != RowState::Finished; });
    return rows;
}

void GoddessMissionLayer::onBtnClickToReceiveAllRewards() {
    std::vector<int> ids;
    for (auto* row : finished()) ids.push_back(row->id());
    if (!ids.empty()) start(claim(ids));
}

Routine GoddessMissionLayer::claim(std::vector<int> ids) {
    // The ids are a parameter by value and live in the routine's frame, so this reference to them
    // still holds after the wait.
    auto asked = [&](auto* row) { return std::ranges::count(ids, row->id()) > 0; };
    receiveAllBtn->setTouchable(false);
    ClaimIcons icons;
    for (auto* row : finished())
        if (asked(row)) {
            // Off before the request goes out, so the same gift can't be asked for twice.
            row->receiveButton->setTouchable(false);
            icons[row->id()] = {row->iconNode};
        }
    // The ids travel as the text of a JSON array, so 3 and 7 become [3,7].
    Dict fields{{"c", "gm"}, {"a", "g"}, {"v", boost::json::serialize(List(ids.begin(), ids.end()))}};
    auto claimed = co_await claimAndFly(
        claimRequest(ActionName::ACTION_CLAIM_GODDESSMISSION_REWARD, ids, std::move(fields)), std::move(icons));
    // The rows are looked up anew, because fill may have replaced them during the wait. After a
    // refusal Finished is set again just to make the button touchable.
    for (auto* row : finished())
        if (asked(row)) row->setState(claimed ? RowState::Claimed : RowState::Finished);
    // This comes after the loop, so that rows claimed just now no longer count as waiting.
    receiveAllBtn->setTouchable(!finished().empty());
    if (claimed && tuto_callback) tuto_callback();
}
