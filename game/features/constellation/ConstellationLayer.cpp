/*
 * Builds the lobby screen of skies anew at each showing: it asks the server for the stocks unless
 * a lesson is still open, then spawns a node for each constellation, or a single one for the
 * lesson. A notice that comes with the answer waits in _news until the screen has appeared. A tap
 * on a node leads to its sky, or to the friends' extractions during the second lesson.
 */
#include "game/features/constellation/ConstellationLayer.h"

#include "engine/text/TextStore.h"
#include "game/core/NumberText.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/PoolHelper.h"

COMPONENT(ConstellationLayer)
LOBBY_SCREEN(ConstellationLayer, {.feature = "constellation",
                                  .backKey = BackKey::Home,
                                  .background = BGTag::StageMap,
                                  .backButton = false,
                                  .music = "#bgm_3"})

using Extraction::Lesson;

// What can't be asked for is left out; the skies themselves are always there.
Routine ConstellationLayer::showing() {
    // The nodes come from a pool and are spawned again below; without this a second visit would
    // add another set to the first.
    PoolHelper::DespawnChildren(PoolType::UI, scrollView->object());
    chipContainer->setActive(false);
    ConstellationInfo info;
    // During a lesson, or after a failed request, info keeps its defaults: no stocks, counts of 0
    // and no notice.
    if (Extraction::lesson() == Lesson::Done)
        if (auto told = co_await ServerConnection::GetInstance().ask(ActionGetConstellationInfo(true)))
            info = std::move(*told);
    _news = std::move(info.reward_notice);
    GenerateConstellation(info);
    co_await LobbyScreen::showing();
}

void ConstellationLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    // The exchange empties _news, so a later call has nothing left to tell.
    if (auto news = std::exchange(_news, {})) start(Extraction::tell(*news));
}

void ConstellationLayer::GenerateConstellation(const ConstellationInfo& info) {
    auto lesson = Extraction::lesson();
    bool learns = lesson != Lesson::Done;
    totalExtractCountLabel->setText(learns ? "---" : grouped(info.total_extract));
    friendExtractCountLabel->setText(grouped(info.user_friend_extract_count));
    invitationCountLabel->setText(grouped(info.user_friend_invite_extract_count));
    nextStep->setActive(learns);
    nextStepLabel->setText(localised(lesson == Lesson::Alone ? "[[star_step_open]]" : "[[star_step_help]]"));
    if (learns) {
        ConstellationData first;
        first.name = "[[constellation_0_name]]";
        // A stock of 0 is still a value and reaches SetStock(), unlike the nullopt of a sky that
        // the answer doesn't mention.
        add(first, 0.0f);
    } else
        for (auto& data : LocalSettingData::current()->constellationList) {
            auto stock = info.stockDict.find(data->constellation_id);
            add(*data, stock == info.stockDict.end() ? std::nullopt : std::optional(stock->second));
        }
    scrollView->measure();
    // Looked up only now, because parsing the answer in showing() may have replaced or cleared the
    // cached extraction.
    auto running = Extraction::running();
    chipContainer->setActive(running != nullptr);
    if (!running) return;
    miner->show(User::current()->account_id);
    miner->play("mining00");
    start(UI_StarMiner::soundOfDigging(), "digging");
}

void ConstellationLayer::add(const ConstellationData& data, std::optional<float> stock) {
    auto& node = PoolHelper::Spawn<UI_ConstellationNode>(PoolType::UI, "UI_ConstellationNode", &scrollView->object());
    node.init(data);
    node.object().setPosition({data.x, data.y, 0});
    if (stock) node.SetStock(*stock);
    // The handler holds its own copy of data: the lesson's ConstellationData is a local of
    // GenerateConstellation() and gone by the time of a click.
    node.button().clicks.set([this, data] { onConstellationNodeBtnClick(data); });
}

std::vector<UI_ConstellationNode*> ConstellationLayer::ConstellationNodeList() const {
    return scrollView->object().componentsBelow<UI_ConstellationNode>();
}

// The second lesson waits with a friend: the first sky is empty by then.
void ConstellationLayer::onConstellationNodeBtnClick(const ConstellationData& data) {
    auto& hub = LobbySceneController::GetInstance();
    if (Extraction::lesson() == Lesson::Together) return hub.open("FriendExtractLayer");
    hub.push("SelectConstellationLayer", {{"constellationId", data.constellation_id}});
}

void ConstellationLayer::onViewExtractingStar() {
    auto running = Extraction::running();
    // The extraction may have ended since the chip was shown.
    if (!running) return;
    LobbySceneController::GetInstance().push(
        "SelectConstellationLayer",
        {{"constellationId", running->star.constellationId}, {"moveToExtractStar", running->star.constellationId > 0}});
}

void ConstellationLayer::onViewExtractStatus() {
    LobbySceneController::GetInstance().open("ExtractionLayer");
}
