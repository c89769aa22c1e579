#pragma once
#include "engine/ui/Panel.h"

// A button that unfolds a small panel of further buttons upwards out of itself, and folds it up again.
class UI_DropUpButton : public Component {
public:
    void toggle(); // does nothing while it unfolds
    void show();
    void hide();
    bool isShowing() const { return panel->object().activeSelf(); }
    bool isUnfolding() const { return _unfolding; }

    Ref<Panel> panel;
    std::vector<Ref<Object>> childButtonList;
    Ref<Object> startAnchor; // the buttons come from its place
    Signal<UI_DropUpButton&> toggleShowCompleteCallBack;
    Signal<UI_DropUpButton&> toggleHideCompleteCallBack; // when it begins to fold
    FIELDS(UI_DropUpButton, NoFields, panel, childButtonList, startAnchor)
    OPERATIONS(UI_DropUpButton, NoOperations, toggle, show, hide)

protected:
    void onCreated() override;

private:
    std::vector<glm::vec3> _places; // of the buttons at rest
    bool _unfolding = false;
};
