/*
 * Looks through the labels and buttons below one screen object and collects what would trouble a
 * player: text that had to shrink too far, text that runs off the sides, and buttons hidden under
 * others. All the work happens in the constructor, so the screen must be laid out by then, and the
 * result is read from the set of faults, where equal findings fall together. Checking a label
 * changes its font size for a moment and puts it back.
 */
#pragma once
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Panel.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Toggle.h"
#include "game/ui/PopupBaseControllerV2.h"

#include <fmt/format.h>

#include <set>

// What no player should meet on a screen, said as "PATH: what is wrong"
class ScreenCheck {
public:
    explicit ScreenCheck(Object& screen) : _screen(screen) {
        for (auto* label : screen.componentsBelow<Label>())
            if (label->active() && !label->text().empty() && label->shownAlpha() > 0.01f) check(*label);
        for (auto* area : screen.componentsBelow<TouchArea>())
            if (area->active() && area->touchable() && !area->cover && isButton(*area)) check(*area);
    }
    std::set<std::string> faults;

private:
    static constexpr float smallest = 0.6f; // of the size that a text was given

    static bool isButton(const TouchArea& area) {
        return dynamic_cast<const Button*>(&area) || dynamic_cast<const Toggle*>(&area);
    }
    // The path climbs from the object up to the screen itself and stops there: a label "title" in
    // "box" on "Shop" is told as "Shop/box/title".
    void say(const Object& object, const std::string& what) {
        std::string path = object.name;
        for (auto* above = object.parent(); above && &object != &_screen && above != _screen.parent();
             above = above->parent())
            path = above->name + "/" + path;
        faults.insert(path + ": " + what);
    }

    // A label that had to shrink doesn't get smaller when its given size drops to a value still
    // above the drawn one. Given 30, the trial size is 18: text drawn at 24 changes and passes,
    // text drawn at 15 stays and is reported.
    void check(Label& label) {
        glm::vec2 shown = label.textSize();
        float size = label.fontSize();
        label.setFontSize(size * smallest);
        bool tiny = glm::distance(shown, label.textSize()) < 0.5f; // it is at most as large already
        label.setFontSize(size);
        if (tiny) say(label.object(), fmt::format("\"{}\" shrinks to less than 60 %", label.text()));
        auto* panel = label.object().componentAbove<Panel>();
        if (panel && panel->clips()) return; // it scrolls
        if (label.object().componentAbove<ScrollView>()) return;
        // The way from the pivot to the middle: pivot (0, 0.5) and size (200, 40) give (100, 0).
        glm::vec2 centre(label.object().toWorld(glm::vec3((glm::vec2(0.5f) - label.pivot()) * label.size(), 0)));
        float half = shown.x / 2 * label.object().worldMatrix()[0][0];
        if (std::abs(centre.x) + half > canvasSize.x / 2 + 2)
            say(label.object(), fmt::format("\"{}\" leaves the screen", label.text()));
    }

    // Asks the input which area a touch in the middle of this one would reach. Areas without a
    // camera or with their middle off the canvas are left out.
    void check(const TouchArea& area) {
        auto* camera = area.world().service<Cameras>().drawing(area.object().layer);
        glm::vec3 centre = area.object().toWorld(glm::vec3(area.box().centre(), 0));
        bool outside = std::abs(centre.x) > canvasSize.x / 2 || std::abs(centre.y) > canvasSize.y / 2;
        if (!camera || outside) return;
        // Goes up through all enclosing panels, since a clipping one further out can hide the
        // middle as well.
        for (auto* panel = area.object().componentAbove<Panel>(); panel;
             panel = panel->object().parent() ? panel->object().parent()->componentAbove<Panel>() : nullptr)
            if (panel->clips() && !panel->clipArea().contains(glm::vec2(panel->object().toLocal(centre)))) return;
        auto* hit = area.world().service<Input>().areaAt(glm::vec2(camera->worldToScreen(centre)));
        if (!hit || hit == &area || !isButton(*hit)) return;
        auto popupOf = [](const TouchArea& area) { return area.object().componentAbove<PopupBaseControllerV2>(); };
        if (popupOf(*hit) != popupOf(area)) return; // it lies over the screen
        glm::vec3 other = hit->object().toWorld(glm::vec3(hit->box().centre(), 0));
        if (glm::distance(centre, other) < 1) return; // one of them shows at a time
        // A button inside another one is meant to take the touch.
        if (hit->object().isBelow(area.object()) || area.object().isBelow(hit->object())) return;
        say(area.object(), "lies under " + hit->object().name);
    }

    Object& _screen;
};
