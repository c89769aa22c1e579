/*
 * Drives a popup through INACTIVE, POPING, NORMAL and CLOSING and hangs hooks, delegates and an
 * answer on the changes. show() and close() set the state and start a routine, whose AtEnd calls
 * OnShowComplete or OnCloseComplete; without animation those run directly. press() writes the
 * button into the shared answer state, closes, then wakes whoever waits and tells the callback.
 * Depths are worked out from PopupZManager's list, which a popup enters when enabled, so its
 * object is made active first.
 */
#include "game/ui/PopupBaseControllerV2.h"

#include "engine/anim/Tween.h"
#include "engine/assets/PictureReader.h"
#include "engine/base/AtEnd.h"
#include "engine/base/Log.h"
#include "game/ui/FXLManager.h"
#include "game/ui/PopupZManager.h"

namespace {
// The copy keeps the function alive while it runs: the onPopupDidClose of ShowOnce gives the popup
// back, and onDespawned sets that very delegate to nullptr.
void call(const PopupBaseControllerV2::PopupDelegate& delegate) {
    if (auto copy = delegate) copy(); // it may clear itself
}
} // namespace

void PopupBaseControllerV2::onCreated() {
    _basePanel = object().component<Panel>();
    if (!popupPanel && fades()) popupPanel = _basePanel.get();
    updatePanelCount();
    updateSortingOrder(10);
}
void PopupBaseControllerV2::onEnabled() {
    PopupZManager::GetInstance().popupControllers.emplace_back(this);
}
void PopupBaseControllerV2::onDisabled() {
    std::erase_if(PopupZManager::GetInstance().popupControllers,
                  [this](auto& popup) { return !popup || popup == this; });
    _answerable.reset();
    _beside.reset();
}

void PopupBaseControllerV2::onDespawned() {
    _popStatus = PopupState::INACTIVE;
    popupName = {};
    popupCallBack = nullptr;
    for (auto* delegate :
         {&onPopupWillShow, &onPopupDidShown, &onPopupWillClose, &onPopupDidClose, &onPopupDepthChanged})
        *delegate = nullptr;
    give(*_answer);
    // The list is emptied first, since a child that goes erases itself from its parent's
    // _children, which would upset the loop.
    for (auto& child : std::exchange(_children, {})) PopupZManager::DespawnPopup(child);
    removeFromParentPopupController();
}

// --- Opening and closing

void PopupBaseControllerV2::show(bool animated) {
    if (isActive()) return logWarning("{} only can be shown when the popStatus is Inactive.", object().name);
    if (besideScreens) _beside.emplace();
    _answerable.emplace(InputHold::Nothing);
    followCanvas();
    object().setActive(true);
    // However soon it stands there, a quick second tap was meant for what lay in its place.
    auto appear = [](PopupBaseControllerV2& popup) -> Routine {
        AtEnd end([&popup] {
            if (popup._basePanel) popup._basePanel->setAnswers(popup._popStatus == PopupState::NORMAL);
        });
        co_await nextFrame(); // after a slow frame the time would be over already
        co_await unscaledSeconds(fadeTime);
    };
    if (active()) start(appear(*this), "appearing");
    become(PopupState::POPING);
    // A fresh state for this showing, before a handler can ask for answer(). Those who wait for an
    // earlier one keep it through their own shared_ptr.
    _answer = std::make_shared<PopupAnswer::State>();
    call(onPopupWillShow);
    showPopUp();
    PopupZManager::updateAllPopupDepths();
    if (animated && active())
        start(opening(), "opening");
    else
        OnShowComplete();
}

// Touches count only when both the opening and the "appearing" routine are over; whichever ends
// last turns them on. Shown without animation, the popup is NORMAL at once but answers a frame and
// 0.2 seconds later.
void PopupBaseControllerV2::become(PopupState state) {
    _popStatus = state;
    if (_basePanel) _basePanel->setAnswers(state == PopupState::NORMAL && !runsRoutine("appearing"));
}

// Moves by the difference from the last canvas, so the popup's own offset stays: at x 5, with the
// canvas going from 0 to 100, it lands at 105, and a second call adds 0.
void PopupBaseControllerV2::followCanvas() {
    glm::vec3 canvas = UIRoot::GetInstance().canvas();
    object().setPosition(object().position() + canvas - std::exchange(_canvas, canvas));
}

Routine PopupBaseControllerV2::opening() {
    AtEnd end([this] {
        if (isActive()) OnShowComplete();
    });
    co_await showWithAnimation();
}

// If close() came during the opening, the state stays CLOSING, yet showComplete() and
// onPopupDidShown still run.
void PopupBaseControllerV2::OnShowComplete() {
    if (_popStatus == PopupState::POPING) { // it may be closing already
        become(PopupState::NORMAL);
        if (popupPanel) popupPanel->setAlpha(1); // however its way here ended
    }
    showComplete();
    call(onPopupDidShown);
}

void PopupBaseControllerV2::close(bool animated) {
    if (!isActive() || _popStatus == PopupState::CLOSING)
        return logWarning("{} is already closing or inactive.", object().name);
    become(PopupState::CLOSING);
    if (!popupPanel) PopupZManager::GetInstance().vanishes(*this);
    call(onPopupWillClose);
    closePopUp();
    for (auto& child : std::vector(_children))
        if (child) child->close(true);
    if (animated && active())
        start(closing(), "closing");
    else
        OnCloseComplete();
}

Routine PopupBaseControllerV2::closing() {
    AtEnd end([this] {
        if (_popStatus == PopupState::CLOSING) OnCloseComplete();
    });
    co_await closeWithAnimation();
}

// INACTIVE comes first so that a handler may call show() again, which refuses an active popup. A
// close without a button gives BACK, the default.
void PopupBaseControllerV2::OnCloseComplete() {
    _popStatus = PopupState::INACTIVE;
    closeComplete();
    give(*_answer);
    call(onPopupDidClose);
    if (!isActive()) object().setActive(false); // unless a handler showed it again
}

Routine PopupBaseControllerV2::showWithAnimation() {
    if (!popupPanel) co_return co_await nextFrame();
    // What follows a question comes at once, as that one went, or the screen would light up between them. Only what
    // shows a new hero leaves into the light.
    if (float dark = PopupZManager::GetInstance().darknessLeft(); dark > 0 && dark < 1) {
        popupPanel->setAlpha(1);
        co_return co_await nextFrame();
    }
    // isComing() compares with exactly this value, so a popup that is closing waits until the fade
    // has moved off it.
    popupPanel->setAlpha(hardly);
    co_await world().service<PictureReader>().allShown();
    if (_popStatus == PopupState::POPING) co_await fade(1); // it may be closing already
}
Routine PopupBaseControllerV2::closeWithAnimation() {
    // press() starts this before it calls the callback, so the frame gives the next popup time to
    // open and count as coming.
    co_await nextFrame();
    if (!popupPanel) co_return;
    // Its answer may open the next one, or ask the server first. While that comes to light, this one fades out, and not
    // before.
    co_await until([&all = PopupZManager::GetInstance().popupControllers] {
        return std::ranges::none_of(all, [](auto& popup) { return popup && popup->isComing(); });
    });
    co_await fade(0);
}
bool PopupBaseControllerV2::isComing() const {
    return _popStatus == PopupState::POPING && popupPanel && popupPanel->alpha() == hardly;
}
Routine PopupBaseControllerV2::fade(float to) {
    if (!popupPanel) co_return;
    world().service<Tweens>().stop(&popupPanel->object());
    co_await fadeTo(*popupPanel, to, fadeTime);
}

// --- Buttons

void PopupBaseControllerV2::press(PopupButton button) {
    if (_popStatus != PopupState::NORMAL) return;
    // Held by itself, for a handler during close() may show the popup again and so replace
    // _answer; the button belongs to the showing that was pressed.
    auto answer = _answer;
    answer->button = button; // a popup that doesn't fade is closed at once
    close(true);
    auto* callBack = popupCallBack.get();
    give(*answer);
    if (callBack) callBack->onPopupBtnClick(*this, button);
}

void PopupBaseControllerV2::give(PopupAnswer::State& answer) {
    if (!std::exchange(answer.given, true)) answer.waiters.wakeAll();
}

// --- Depths

void PopupBaseControllerV2::updatePanelCount() {
    // Panels added later get no depth or order until this runs again. The stable sort leaves
    // panels of equal depth in the order found.
    auto panels = object().componentsBelow<Panel>();
    std::ranges::stable_sort(panels, {}, &Panel::depth);
    _panels.assign(panels.begin(), panels.end());
}

int PopupBaseControllerV2::panelCount() const {
    int count = static_cast<int>(_panels.size());
    for (auto& child : _children)
        if (child) count += child->panelCount();
    return count;
}

void PopupBaseControllerV2::updateSortingOrder(int order) {
    for (auto* effect : object().componentsBelow<FXLManager>()) effect->setSortingOrder(order + 1);
    for (auto& panel : _panels)
        if (panel) panel->setSortingOrder(order);
}

// Counts up before it sets: from 10000, three panels get 10001, 10002 and 10003, in the order of
// _panels.
void PopupBaseControllerV2::normalizePanelDepths(int startDepth) {
    for (auto& panel : _panels)
        if (panel) panel->setDepth(++startDepth);
}

// --- Popups that belong to this one

void PopupBaseControllerV2::addChildPopupController(PopupBaseControllerV2& child) {
    if (std::ranges::find(_children, &child, &Ref<PopupBaseControllerV2>::get) != _children.end()) return;
    _children.emplace_back(&child);
    child._parent = this;
}

void PopupBaseControllerV2::removeFromParentPopupController() {
    if (auto* parent = std::exchange(_parent, nullptr).get())
        std::erase_if(parent->_children, [this](auto& child) { return child == this; });
}
