#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TouchArea.h"
#include "game/model/HeroData.h"
#include "game/model/Item.h"

// What a balloon says: a name and what it is, or one sentence alone
struct BubbleText {
    std::string name, description;
};
BubbleText describe(const HeroData& heroData);
BubbleText describe(const Item& item);

// The balloon beside what the finger holds, for as long as it holds it.
//
//     UI_ItemDescBubble::showWhilePressed(*area, [item] { return describe(*item); });
class UI_ItemDescBubble : public Component {
public:
    // The text is asked for at each press; an empty one shows nothing.
    static void showWhilePressed(TouchArea& area, std::function<BubbleText()> text);
    // The same for what a tap opens: only a long press speaks, and letting go then is no tap.
    static void showWhileHeld(TouchArea& area, std::function<BubbleText()> text);

    void init(glm::vec3 worldPosition, const BubbleText& text);

    Ref<Sprite> bg;
    Ref<Label> itemName, itemDesc, bossName;
    FIELDS(UI_ItemDescBubble, NoFields, bg, itemName, itemDesc, bossName)

private:
    static void show(TouchArea& area, const BubbleText& text);
    Routine untilReleased(Ref<TouchArea> area);
};
