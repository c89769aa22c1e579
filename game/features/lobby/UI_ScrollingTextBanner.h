#pragma once
#include "engine/ui/Label.h"

// A line of text that goes by from right to left, again and again
class UI_ScrollingTextBanner : public Component {
public:
    std::string text;
    void checkPos(); // begins with the text
    void reset();    // stops, and makes itself small

    Ref<Widget> labelObj; // what moves, as wide as its way is long
    Ref<Label> textToShow, textToShowB;
    glm::vec3 localPos{0}, collapsedPos{0};
    float collapsedWidth = 0, expandedWidth = 0;
    FIELDS(UI_ScrollingTextBanner, NoFields, text, labelObj, textToShow, textToShowB, localPos, collapsedPos,
           collapsedWidth, expandedWidth)
    OPERATIONS(UI_ScrollingTextBanner, NoOperations, checkPos, reset)

private:
    Routine scroll();
    void widen(float width) { textToShow->setSize({width, textToShow->size().y}); }
};
