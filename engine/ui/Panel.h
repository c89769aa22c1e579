#pragma once
#include "engine/draw/Drawable.h"
#include "engine/ui/Widget.h"

#include <array>

// Draws the widgets below it, down to the next panel. Its picture is built anew only when something in it changed.
class Panel : public Component, public Drawable {
public:
    int depth() const { return _depth; }
    void setDepth(int depth) { _depth = depth; }
    int sortingOrder() const { return _sortingOrder; } // above the depth; 0 leaves the order to the depth
    void setSortingOrder(int order) { _sortingOrder = order; }
    float alpha() const { return _alpha; }
    void setAlpha(float alpha) { _alpha = alpha; }
    void setAnswers(bool answers) { _answers = answers; } // false: touches only find the covers in it
    bool answers() const { return _answers && (!_outer || _outer->answers()); }
    glm::vec2 size() const;
    void setSize(glm::vec2 size) { _size = size; }

    // Clipping: the area's centre and size on the panel, moved by an offset. A scroll view moves the panel one way and
    // the offset the other.
    bool clips() const { return _clips; }
    void setClips(bool clips) { _clips = clips; }
    glm::vec2 clipOffset() const { return _clipOffset; }
    void setClipOffset(glm::vec2 offset);
    void setClipArea(glm::vec2 centre, glm::vec2 size);
    Rect clipArea() const { return Rect::around(_clipCentre + _clipOffset, size()); } // in its own space
    Signal<Panel&> clipMoved;

    std::array<glm::vec3, 4> worldCorners() const; // lower left, upper left, upper right, lower right
    glm::vec2 overhang(const Rect& content) const; // how to move content in its space so that it lies inside
    bool keepInside(Object& content);              // moves it if it has to

    const std::vector<Widget*>& widgets(); // in the order of drawing
    void structureChanged() { _structureStale = _stale = true; }
    void pictureChanged() { _stale = true; }

    int drawLayer() const override { return object().layer; }
    DrawOrder drawOrder() const override { return {_sortingOrder, _depth}; }
    float drawAlpha() const override;
    const Clip* drawClip() const override;
    const Geometry& geometry() override;

    FIELDS(Panel, NoFields, _depth, _sortingOrder, _alpha, _size, _clips, _clipCentre, _clipSoftness)

protected:
    void onEnabled() override;
    void onDisabled() override;
    void onMovedInTree() override;
    void onDespawned() override;

private:
    void collect(Object& object, Widget* above);

    int _depth = 0, _sortingOrder = 0;
    float _alpha = 1;
    bool _answers = true;
    glm::vec2 _size{0}; // 0: the whole canvas
    bool _clips = false;
    glm::vec2 _clipCentre{0}, _clipOffset{0}, _clipSoftness{0};
    void findOuter();

    Ref<Panel> _outer;
    Ref<Widget> _outerWidget; // whose alpha counts too

    std::vector<Widget*> _widgets;
    std::vector<unsigned> _poses;
    Geometry _geometry;
    bool _structureStale = true, _stale = true;
    mutable Clip _worldClip;
};
