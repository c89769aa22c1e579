/*
 * Shows the gift open, spawns one small picture for each thing of giftKinds under `fan`, then
 * moves the whole fan to `end` in half a second and fades it out over 0.8 seconds.
 */
#include "game/ui/RewardFlyIn.h"

#include "game/ui/PoolHelper.h"
#include "game/ui/UI_ItemInfo.h"

namespace {
// Where the pictures of the fan stand, by how many kinds there are; from the sixth on they share the last place.
constexpr std::size_t places = 6;
constexpr glm::vec2 fans[][places] = {{},
                                      {{-30, 8}, {30, 8}},
                                      {{0, 30}, {55, 4}, {-55, 4}},
                                      {{-20, 35}, {20, 35}, {60, 20}, {-60, 20}},
                                      {{0, 18}, {55, 9}, {-55, 9}, {-30, 60}, {30, 60}, {0, 60}}};
} // namespace

void createFlyingRewardSprite(Sprite& gift, Object& end, const Reward& reward, Widget& fan) {
    fan.setAlpha(1);
    fan.object().setPosition({0, 6.3f, 0});
    gift.setSprite(gift.spriteName() + "_open");
    std::size_t kinds = reward.rewardDict.size();
    // With no kinds the row index below, kinds - 1, would wrap round.
    if (kinds == 0) return;

    std::size_t shown = 0;
    for (auto& thing : picturesOf(reward, giftKinds)) {
        auto& picture = PoolHelper::Spawn<UI_ItemInfo>(PoolType::UI, "ItemInfo", &fan.object());
        // Row by kinds, place by running number, both held to the last: the seventh picture of 7
        // kinds stands at {0, 60}.
        glm::vec2 place = fans[std::min(kinds, std::size(fans)) - 1][std::min(shown, places - 1)];
        picture.object().setPosition(glm::vec3(place, 0));
        picture.object().setScale({0.7f, 0.7f, 1});
        thing.frame.clear();
        picture.show(thing, false);
        picture.uiSprite->setDepth(99 - static_cast<int>(shown++)); // earlier ones lie above
    }

    end.setPosition({0, kinds < 5 ? 41.3f : 20.f, 0});
    // A Ref, as the fan may be gone when the move ends.
    Ref<Widget> rising = &fan;
    moveWorldTo(fan.object(), end.worldPosition(), 0.5f).onEnd([rising] {
        if (rising) fadeTo(*rising, 0, 0.8f).ease(Ease::Linear);
    });
}
