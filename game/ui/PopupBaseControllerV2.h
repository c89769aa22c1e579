#pragma once
#include "engine/input/Input.h"
#include "engine/scene/ComponentType.h"
#include "engine/ui/Panel.h"
#include "game/ui/PopupName.h"
#include "game/ui/UIRoot.h"

class PopupBaseControllerV2;

class IPopupCallBack {
public:
    // The popup is closing already; the handler may open another one.
    virtual void onPopupBtnClick(PopupBaseControllerV2& popup, PopupButton button) = 0;

protected:
    ~IPopupCallBack() = default;
};

enum class PopupState { INACTIVE, POPING, NORMAL, CLOSING };

// Gives the button that ends a showing of a popup: `PopupButton pressed = co_await popup.answer();`
// A popup that ends without one, or is gone, answers BACK.
class PopupAnswer {
public:
    struct State {
        PopupButton button = PopupButton::BACK;
        bool given = false;
        WaitList waiters;
    };
    explicit PopupAnswer(std::shared_ptr<State> state) : _state(std::move(state)) {}
    static PopupAnswer none() { return PopupAnswer(std::make_shared<State>(State{PopupButton::BACK, true, {}})); }
    auto operator co_await() const { return pressed(_state).operator co_await(); }

private:
    static Returning<PopupButton> pressed(std::shared_ptr<State> state) {
        if (!state->given) co_await state->waiters;
        co_return state->button;
    }
    std::shared_ptr<State> _state;
};

// A window above the current layer. It is inactive, opens, is open, and closes; a button acts only while it is open,
// closes the popup and tells the callback. PopupZManager makes, shows and orders popups.
class PopupBaseControllerV2 : public Component {
public:
    PopupName popupName{};
    Ref<IPopupCallBack> popupCallBack;
    using PopupDelegate = std::function<void()>;
    PopupDelegate onPopupWillShow, onPopupDidShown, onPopupWillClose, onPopupDidClose, onPopupDepthChanged;

    virtual void init() {} // after each creation: the standard texts and wiring
    void show(bool animated);
    void close(bool animated);
    PopupAnswer answer() const { return PopupAnswer(_answer); }

    PopupState popStatus() const { return _popStatus; }
    bool isActive() const { return _popStatus != PopupState::INACTIVE; }
    Panel* basePanel() const { return _basePanel; }
    int panelCount() const;                              // with those of the popups that belong to it
    virtual int sortingOrderBuffer() const { return 1; } // how many orders above its own it needs, as for effects
    virtual float darkness() const { return 0.65f; }     // how much its shade hides of the screens
    virtual float shade() const { return popupPanel ? darkness() * popupPanel->alpha() : 0; } // so much just now
    virtual void updatePanelCount();
    virtual void updateSortingOrder(int order);
    void normalizePanelDepths(int startDepth);

    // Popups that belong to this one close with it, go with it, and lie right above it.
    void addChildPopupController(PopupBaseControllerV2& child);
    void removeFromParentPopupController();
    const std::vector<Ref<PopupBaseControllerV2>>& childPopupControllers() const { return _children; }
    PopupBaseControllerV2* parentPopupController() const { return _parent; }

    virtual void onLeftBtnClick() { press(PopupButton::LEFT); }
    virtual void onRightBtnClick() { press(PopupButton::RIGHT); }
    virtual void onCenterBtnClick() { press(PopupButton::CENTER); }
    virtual void onBackBtnClick() { press(PopupButton::BACK); }

    OptionalRef<Panel> popupPanel; // fades in and out: the whole popup unless the template says otherwise
    bool besideScreens = false;    // stands on the canvas beside the screens, as whatever opens above it then does
    FIELDS(PopupBaseControllerV2, NoFields, popupPanel, besideScreens)
    OPERATIONS(PopupBaseControllerV2, NoOperations, onLeftBtnClick, onRightBtnClick, onCenterBtnClick, onBackBtnClick)

    static constexpr float fadeTime = 0.2f;

protected:
    static constexpr float hardly = 0.01f; // visible: drawn, so that its pictures come
    virtual void showPopUp() {}            // fills it for this showing
    virtual void showComplete() {}         // it is open
    virtual void closePopUp() {}           // it begins to close
    virtual void closeComplete() {}
    virtual bool fades() const { return true; } // else it has no such panel, and comes and goes at once
    virtual Routine showWithAnimation();
    virtual Routine closeWithAnimation();
    virtual bool isComing() const;   // it can't be seen yet: what it follows stays until then
    virtual void onDepthChanged() {} // re-sorts what it draws beside its panels
    void press(PopupButton button);

    void onCreated() override;
    void onEnabled() override;
    void onDisabled() override;
    void onDespawned() override;
    void onDestroyed() override { give(*_answer); }

private:
    friend class PopupZManager;
    void become(PopupState state);
    Routine fade(float to);
    Routine opening();
    Routine closing();
    void OnShowComplete();
    void OnCloseComplete();
    static void give(PopupAnswer::State& answer);

    void followCanvas();

    PopupState _popStatus = PopupState::INACTIVE;
    std::optional<SideCanvas> _beside;
    std::optional<InputLock> _answerable; // also during a step that holds the touches
    glm::vec3 _canvas{0};                 // on which it stands
    Ref<Panel> _basePanel;
    std::vector<Ref<Panel>> _panels; // all below, the lowest first
    std::vector<Ref<PopupBaseControllerV2>> _children;
    Ref<PopupBaseControllerV2> _parent;
    std::shared_ptr<PopupAnswer::State> _answer = std::make_shared<PopupAnswer::State>();
};
