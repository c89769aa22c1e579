#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/ui/widgets/Pager.h"

// A page of the hints: a picture with a title and some words. Tips have numbers; one exists once it has a picture.
class UI_GameHintsDetailNode : public Component {
public:
    void show(int tip);
    static std::string pictureOf(int tip);

    Ref<Label> titleLabel, hintsDetailLabel;
    Ref<Sprite> hintsSprite;
    FIELDS(UI_GameHintsDetailNode, NoFields, titleLabel, hintsDetailLabel, hintsSprite)
};

// A strip of game hints to leaf through.
class UI_GameHints : public Component {
public:
    void showRandom(int count);
    void continueFrom(const UI_GameHints& other); // the same tips, at the same page
    void showAll() { show(existingTips()); }
    void show(const std::vector<int>& tips); // in this order; those that don't exist are left out
    std::vector<int> shownTips() const { return _tips; }

    Ref<Pager> pager;
    FIELDS(UI_GameHints, NoFields, pager)

private:
    std::vector<int> existingTips() const;
    std::vector<int> _tips;
};
