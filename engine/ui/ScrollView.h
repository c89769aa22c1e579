#pragma once
#include "engine/ui/Panel.h"
#include "engine/ui/TouchArea.h"

enum class Movement { Horizontal, Vertical, Unrestricted };
ENUMERATORS(Movement, Horizontal, Vertical, Unrestricted)

// Scrolls the panel on its object: the panel moves one way and its clipping the other, so the window stays where it is.
// Let go, it runs on and springs back where it left its content. Drags on what lies in it come here by themselves.
// What is switched off doesn't count as content.
class ScrollView : public TouchArea {
public:
    Panel& panel() const { return *_panel; }
    Movement movement() const { return _movement; }
    bool canMoveHorizontally() const { return _movement != Movement::Vertical; }
    bool canMoveVertically() const { return _movement != Movement::Horizontal; }
    glm::vec2 momentum() const { return _momentum; } // units a second
    void stopMoving();
    void setTouchable(bool touchable) override;
    bool takesDrags() const override { return true; }
    glm::vec2 allowed(glm::vec2 way) const override;
    Rect box() const override; // the window

    void measure(); // the content changed
    void moveBy(glm::vec2 way);
    void toStart();         // the content's upper left end
    glm::vec2 progress();   // from 0, 0 at the start to 1, 1 at the end
    glm::vec2 shownShare(); // how much of the content the window shows, up to 1
    void setProgress(glm::vec2 progress);
    void reveal(const Object& part, glm::vec2 size, bool atOnce); // no further than it takes to see it whole
    bool restrict(bool at_once); // keeps the content inside; true if it moved or springs back
    void springTo(glm::vec3 place, float strength, std::function<void()> finished = {}); // of the panel
    void settle(); // what follows a drag: centres, or springs back inside, or runs on
    bool restrictsToPanel = true;
    std::function<void()> centring; // takes over what settling does

    Signal<> dragFinished, stoppedMoving, measured;

    static ScrollView* forDragOf(Object& object); // who scrolls when this is dragged

    FIELDS(ScrollView, TouchArea, _movement, restrictsToPanel)

protected:
    void onCreated() override;
    void onFrame() override;
    bool onCaught() override;
    glm::vec2 onDragStart(glm::vec2 slipped) override;
    void onDrag(glm::vec2 way) override;
    void onDragEnd(bool rested) override;
    void onDespawned() override;

private:
    const Rect& content(); // in the panel's space

    Ref<Panel> _panel;
    Movement _movement = Movement::Vertical;
    glm::vec2 _momentum{0};
    std::optional<Rect> _content;
    struct Spring {
        glm::vec3 target;
        float strength;
        std::function<void()> finished;
    };
    std::optional<Spring> _spring;
};

// On a row: which view its drags scroll, or that they scroll none.
class DragRelay : public Component {
public:
    Ref<ScrollView> scrollView; // none: the nearest above
    FIELDS(DragRelay, NoFields, scrollView)
};
