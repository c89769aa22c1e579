/*
 * Slides a widget with two labels of the same text to the left by its own width, then sets it back
 * and repeats.
 */
#include "game/features/lobby/UI_ScrollingTextBanner.h"

#include "engine/anim/Tween.h"

COMPONENT(UI_ScrollingTextBanner)

void UI_ScrollingTextBanner::checkPos() {
    widen(expandedWidth);
    for (auto& label : {textToShow, textToShowB}) label->setText(text);
    stopRoutine("scroll");
    start(scroll(), "scroll");
}

Routine UI_ScrollingTextBanner::scroll() {
    constexpr float speed = 50; // units a second
    // At this speed a width of 500 takes 10 seconds; a width of 0 would repeat moves without
    // length or duration.
    float way = labelObj->size().x;
    if (way <= 0) co_return;
    for (;;) {
        labelObj->object().setPosition(localPos);
        co_await moveTo(labelObj->object(), localPos - glm::vec3(way, 0, 0), way / speed).ease(Ease::Linear);
    }
}

void UI_ScrollingTextBanner::reset() {
    stopRoutine("scroll");
    text.clear();
    textToShowB->setText("");
    labelObj->object().setPosition(collapsedPos);
    widen(collapsedWidth);
}
