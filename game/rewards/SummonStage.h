#pragma once
#include "engine/anim/SkeletonAnimation.h"
#include "engine/anim/Tween.h"
#include "engine/ui/Sprite.h"
#include "game/model/HeroData.h"
#include "game/ui/FXLManager.h"

// The stage on which heroes are summoned: a keeper in his circle, a die that takes in light and bursts, and a flash
// over everything. A step begins at once and plays by itself; who tells the story says how long it lasts:
//
//     stage->prepare(heroes);
//     co_await stage->fade(0);
//     stage->awaken();                                     // the first glow tells silver from gold
//     co_await seconds(1);
//     co_await stage->blink([this] { stage->showDie(); });
//     co_await stage->burst({{"#sfx_015", 0.8f}, {"#sfx_016", 1.5f}, {"#sfx_017", 1.3f}});
//     stage->clear();                                      // also what a skip jumps to
class SummonStage : public Component {
public:
    static constexpr float fadeTime = 0.5f;
    struct Beat {
        std::string_view sound;
        float length;
    };
    struct Beats {
        Beat glows, cracks, bursts;
    };

    void
    prepare(const std::vector<HeroDataPtr>& heroes); // behind a black screen: the keeper with a die that tells nothing
    void awaken();                                   // circle and keeper light up, silver or gold
    void strike();                                   // a flash hits the die
    void showDie();                                  // it stands alone in the middle, silver or gold
    void join();                                     // or comes together there from its pieces
    Tween feed();                                    // a star flies into it
    Routine burst(Beats beats);                      // the rarest hero's shadow stands in the light
    void clear();                                    // nothing is left but the screen; effects play out

    // The screen over all of it: black, or white for a flash
    Tween fade(float alpha, Colour colour = {0, 0, 0});
    Routine blink(std::function<void()> change, Colour colour = {0, 0, 0}); // while nothing can be seen

    Ref<Object> floor, show, fxContainer;
    Ref<SkeletonAnimation> gaChaAnim, goddessAnim;
    Ref<Sprite> waitingDie, pongSprite, tarvel, tarvelLight, summonStone, shadow, shadowRim, screenSprite;
    std::vector<Ref<Object>> lights; // silver, gold
    std::vector<Ref<Sprite>> pieces;
    std::vector<Ref<Object>> signs;
    FIELDS(SummonStage, NoFields, floor, show, fxContainer, gaChaAnim, goddessAnim, waitingDie, pongSprite, tarvel,
           tarvelLight, summonStone, shadow, shadowRim, screenSprite, lights, pieces, signs)

protected:
    void onDespawned() override;

private:
    Tween own(Tween tween); // ends with `clear`
    FXLManager* play(std::string_view effect);
    void scatter();
    bool _gold = false;
    std::string _shadowOf;
    Ref<FXLManager> _idle; // around the die that waits
};
