#pragma once
#include "engine/draw/Rect.h"
#include "engine/scene/Routine.h"
#include "game/ui/guide/Tuto_Arrow.h"

#include <span>

class GuideView;

// What the guide means. Places are on the canvas of 1080 × 1920; on other screens the finger goes with the widget.
struct GuideMark {
    std::string tag;
    std::vector<glm::vec2> finger; // one point, or a way that it shows again and again, to the widget if there is one
    std::string widget = {};       // "BotBar/heroBtn"; empty: whatever takes the touch there
    Tuto_Arrow::ArrowType gesture = Tuto_Arrow::ArrowType::Click;
    bool cover = true;             // dark over all but the widget; else only a hint
    bool inList = false;           // hangs from the upper edge, as lists do on tall screens
    std::optional<Rect> hole = {}; // in place of a widget: a part of the battle field

    static glm::vec2 placeOf(const Object& object); // for the finger
    static const GuideMark* find(std::string_view tag);
    static std::span<const GuideMark> all();
};

// A finger on the one thing to tap next, and a dark cover that leaves only that free. It holds the back key and the
// list in which the thing lies, and ends with its scope:
//
//     Guide guide("h_Botbar_Hero");
//     co_await guide.ended();
//     if (!guide.followed()) co_return;   // it couldn't be tapped; nobody is locked in
//
// The cover is up only while the thing takes touches. If it doesn't come within a few seconds, or ceases to, the guide
// gives up; what covers it meanwhile, as a popup does, is answered first. Where one tap may not do, it can stay for
// more.
class Guide {
public:
    explicit Guide(std::string_view tag, int taps = 1);
    explicit Guide(const GuideMark& mark, int taps = 1);
    Guide(Guide&& other) noexcept : _view(std::exchange(other._view, nullptr)) {}
    Guide& operator=(Guide&& other) noexcept {
        std::swap(_view, other._view);
        return *this;
    }
    ~Guide();

    bool over() const;
    bool followed() const; // the thing was tapped, as often as wanted
    Until ended() const;

    static constexpr double patience = 5; // seconds

private:
    Ref<GuideView> _view;
};
