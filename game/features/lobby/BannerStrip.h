#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/Promotion.h"
#include "game/ui/widgets/Pager.h"

// One banner of the strip
class UI_BannerNode : public Component {
public:
    // False if nobody has drawn it. The mark tells of a bonus on its theme.
    bool show(const Promotion& promotion, bool hideMark = true);
    void toggleEvent(bool show) { eventMark->setActive(show); }
    void follow() const; // where it leads

    Ref<Sprite> picture;
    Ref<Label> titleLabel;
    Ref<Object> eventMark;
    FIELDS(UI_BannerNode, NoFields, picture, titleLabel, eventMark)

private:
    void openTheme() const;
    void openPage() const;
    int number(std::string_view key) const;
    std::shared_ptr<const Promotion> _promotion;
};

// The server's banners on the home. They go by on their own, and stay while a finger holds them.
class BannerStrip : public Component {
public:
    Ref<Pager> pager;
    FIELDS(BannerStrip, NoFields, pager)

protected:
    void onEnabled() override;

private:
    void create();
    Routine autoScrollBanner();
};
