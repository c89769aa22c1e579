/*
 * Slides the panel of a running extraction in and out and follows its time. Show fills it and
 * starts two routines side by side: dig brings the panel up, sets the miners to work and lets
 * newcomers arrive, while await watches for the end and raises completed. Both read the stored
 * _extraction, so Show stops the old ones before it starts new ones.
 */
#include "game/features/constellation/UI_ConstellationExtractDetail.h"

#include "engine/anim/Tween.h"

COMPONENT(UI_ConstellationExtractDetail)

void UI_ConstellationExtractDetail::Show(const UserStarExtract& extraction) {
    _extraction = extraction;
    if (_seen) _seen->save(); // somebody has come meanwhile
    _seen.emplace(extraction);
    bool wasOpen = std::exchange(_open, true);
    object().setActive(true);
    stopRoutines();
    state->init(extraction);
    moreBtn->setTouchable(false);
    std::vector<std::size_t> arriving;
    for (std::size_t i = 0; i < miners.size(); ++i) {
        bool taken = i < extraction.user_list.size(), here = taken && (i == 0 || _seen->knowsAnybody());
        miners[i]->object().setActive(here);
        nameTagLabels[i]->setText(taken ? extraction.user_list[i].userName : "");
        if (taken) miners[i]->show(extraction.user_list[i].accountId);
        if (taken && !here) arriving.push_back(i);
    }
    start(await());
    start(dig(std::move(arriving), !wasOpen));
}

void UI_ConstellationExtractDetail::Hide() {
    // _open turns false before the panel has gone, so a second Hide does nothing, and a Show
    // during the slide starts again from below.
    if (!std::exchange(_open, false)) return;
    stopRoutines();
    _seen->save();
    start(slide(false));
}

Routine UI_ConstellationExtractDetail::slide(bool in) {
    constexpr float below = -540, time = 0.5f;
    if (in) object().setPosition({0, below, 0});
    fadeTo(*object().component<Panel>(), in ? 1 : 0, time);
    co_await moveAxis(object(), 1, in ? 0 : below, time);
    if (!in) object().setActive(false);
}

Routine UI_ConstellationExtractDetail::dig(std::vector<std::size_t> arriving, bool slidesIn) {
    if (slidesIn) co_await slide(true);
    // Time may have run out during the slide; without asking again this would free the button that
    // await has locked.
    moreBtn->setTouchable(!_extraction.isFinished());
    for (auto& miner : miners)
        if (miner->object().activeSelf()) miner->play("mining00");
    start(UI_StarMiner::soundOfDigging());
    float delay = 0.4f;
    // exchange hands out the old delay and stores the next, so three newcomers wait 0.4, 0.8 and
    // 1.2 seconds.
    for (auto place : arriving) start(arrive(place, std::exchange(delay, delay + 0.4f)));
}

Routine UI_ConstellationExtractDetail::arrive(std::size_t place, float delay) {
    co_await seconds(delay);
    co_await miners[place]->dropIn();
    _seen->add(_extraction.user_list[place].accountId);
}

Routine UI_ConstellationExtractDetail::await() {
    if (_extraction.star.constellationId < 1) co_return;
    co_await until([this] { return _extraction.isFinished(); }, 0.2);
    moreBtn->setTouchable(false);
    completed();
}
