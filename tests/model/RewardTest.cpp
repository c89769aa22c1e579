/*
 * Checks how the game counts what a player gains, owns and lacks: reward bundles, stage
 * requirements, shop products, star extraction, item tiers and prices. The objects are built from
 * JSON in the server's shape, where numbers may arrive as text and whole objects as escaped
 * strings. What the player owns is put into InfoController beforehand, because the checks look it
 * up there instead of taking it as an argument. Tests about time compare against the world's clock
 * and move it by exact seconds to hit both sides of a limit.
 */
#include "game/model/Reward.h"

#include "game/model/MapData.h"
#include "game/model/Price.h"
#include "game/model/ShopProduct.h"
#include "game/model/StarData.h"
#include "game/model/ThemeBonus.h"
#include "game/model/ThemeHelper.h"
#include "game/model/User.h"
#include "game/model/UserItem.h"
#include "tests/model/ModelFixture.h"

struct Rewards : ModelTest {};

TEST_F(Rewards, BundlesAddUp) {
    // Amounts under the same key add up, whether number or text: 50 and "100" coins make 150, and
    // item 1001 makes 1 + 2 = 3. Lists of heroes are joined, with this bundle's own heroes first.
    Reward sum(json(R"({"coin": 50, "item": {"1001": 1, "1002": 5}, "hero": [{"hero_id": 2}]})"));
    Reward more(json(R"({"coin": "100", "exp": 3, "item": {"1001": 2}, "hero": [{"hero_id": 1}, {"hero_id": 99}],
                         "merge_hero": [{"merge_hero_id": "zodiac"}], "theme_reward_buff": {"key": "x"}})"));
    // Kept to show that adding a bundle leaves the added one unchanged.
    Dict before = more.rewardDict;
    sum.addReward(more);
    EXPECT_EQ(more.rewardDict, before);
    EXPECT_EQ(sum.TryGetCoin(), 150);
    EXPECT_EQ(sum.TryGetExp(), 3);
    // A kind that is in neither bundle is reported as absent, not as 0.
    EXPECT_EQ(sum.TryGetCredit(), std::nullopt);
    // The buff isn't an amount and is not carried into the sum.
    EXPECT_FALSE(sum.rewardDict.contains("theme_reward_buff"));
    auto items = sum.TryGetItem();
    ASSERT_EQ(items.size(), 2u);
    EXPECT_EQ(items[0].first->name, "Stone");
    EXPECT_EQ(items[0].second, 3);
    auto heroes = sum.TryGetHero();
    ASSERT_EQ(heroes.size(), 2u); // the unknown one is passed over
    EXPECT_EQ(heroes[0]->hero_id, 2);
    EXPECT_EQ(log, std::vector<std::string>{"Hero 99 not found"});
    EXPECT_EQ(sum.TryGetMergeHero().size(), 1u);
    // Adding a bundle to itself must double it once, though the list being read is also the one
    // that grows: three heroes become six, and the unknown hero 99 still counts among them.
    sum.addReward(sum);
    EXPECT_EQ(sum.TryGetCoin(), 300);
    EXPECT_EQ(sum.rewardDict.at("hero").as_array().size(), 6u);

    // Several means two kinds, two different items or two heroes. One kind alone is a single
    // reward.
    for (auto& [bundle, several] :
         {std::pair(R"({"coin": 0})", false), std::pair(R"({"coin": 1, "exp": 1})", true),
          std::pair(R"({"item": {"1": 1}})", false), std::pair(R"({"item": {"1": 1, "2": 1}})", true),
          std::pair(R"({"hero": [1, 2]})", true)})
        EXPECT_EQ(Reward(json(bundle)).ContainMultipleRewards(), several) << bundle;
    // Text that isn't a number throws instead of counting as 0.
    EXPECT_THROW(Reward(json(R"({"coin": "many"})")).TryGetCoin(), std::invalid_argument);
}

TEST_F(Rewards, StagesSayWhatIsMissing) {
    User user;
    // Energy may exceed its maximum, 45 against 40. The maximum matters below, because it decides
    // which kind of shortfall is reported.
    user.credit = 5, user.coin = 100, user.energy = 45, user.max_energy = 40, user.power = 1, user.max_power = 9;
    InfoController::GetInstance().setInstanceInfo(user);
    auto bonus = std::make_shared<ThemeBonus>();
    // The bonus multiplies the energy cost of theme 12 by 0.25, so 50 energy costs 12.5 there and
    // can be paid.
    bonus->themeId = 12, bonus->type = ThemeBonus::energyCostKind, bonus->eventValue = 0.25f;
    InfoController::GetInstance().setInstanceInfo(ThemeBonusList{bonus});
    auto stack = std::make_shared<UserItem>();
    stack->itemId = 1001, stack->qty = 1;
    InfoController::GetInstance().setInstanceInfo(UserItemList{stack});

    struct Case {
        const char* requirement;
        int theme;
        std::optional<MapRequireItem> kind;
        std::string needed;
    };
    using enum MapRequireItem;
    // A theme of -1 has no bonus. Only one shortfall is reported: both coins and credits are short
    // in the second case, and coins win. Power 2 is above the present 1 but within the maximum 9,
    // so it is Power; 10 is above both, so it is MaxPower. Items show the required amounts and not
    // the missing ones: one of two stones is owned, yet the text says 1001:2. Required stages are
    // no shortfall here.
    for (auto& c : {Case{R"({"map": [1, 2]})", -1, {}, ""}, Case{R"({"coin": 500, "credit": 10})", -1, Coin, "500"},
                    Case{R"({"energy": 50})", -1, MaxEnergy, "50"}, // though there is more than the maximum
                    Case{R"({"energy": 40})", -1, {}, ""}, Case{R"({"energy": 50})", 12, {}, ""},
                    Case{R"({"energy": 170})", 12, MaxEnergy, "42"}, // 42.5
                    Case{R"({"power": 2})", -1, Power, "2"}, Case{R"({"power": 10})", -1, MaxPower, "10"},
                    Case{R"({"item": {"1001": 1}})", -1, {}, ""},
                    Case{R"({"item": {"1001": 2, "1002": 1}})", -1, Item, "1001:2|1002:1"}}) {
        auto missing = MapRequirement{json(c.requirement)}.shortfall(c.theme);
        // An assertion rather than an expectation, so a mismatch ends the test before an empty
        // optional is read.
        ASSERT_EQ(missing.has_value(), c.kind.has_value()) << c.requirement;
        if (!missing) continue;
        EXPECT_EQ(missing->kind, *c.kind) << c.requirement;
        EXPECT_EQ(missing->needed, c.needed);
    }

    // These columns hold JSON as text. The 2 in the reward list is no object but still takes a
    // place, and enemy ids may be numbers or text.
    auto stage = row<MapData>(R"({"continue_requirement": "{\"credit\": 30}", "turn_limit_reward": "[{\"coin\": 1}, 2]",
                                  "display_enemy_id_list": "[4, \"5\"]", "extra": "{\"game_over_asset_key\": \"x\"}"})");
    EXPECT_EQ(stage.continueReuireCredits, 30);
    EXPECT_EQ(stage.challengeRewardList.size(), 2u);
    EXPECT_EQ(stage.displayEnemyIdList, (std::vector{4, 5}));
    EXPECT_EQ(stage.gameOverAssetKey, "x");
    // Without a requirement the price of continuing is -1, which keeps it apart from a price of 0.
    EXPECT_EQ(row<MapData>("{}").continueReuireCredits, -1);
}

TEST_F(Rewards, ProductsAreSoldInTheirTime) {
    auto now = DateTimeHelper::getCurrentTimeStamp(); // an end still belongs to its window
    // Braces are doubled for fmt and quotes escaped because "extra" is JSON inside a JSON string.
    auto extra = [](const char* what, std::int64_t end) {
        return fmt::format(R"("extra": "{{\"subscription\": {{}}, \"{}\": {}}}")", what, end);
    };
    User user;
    // The player's one-day buff runs for one more second, which is what blocks the product with
    // the same buff below.
    user.theme_reward_buff = {{std::string(RewardBuff::D1_REWARD_BUFF), now + 1, 2}};
    InfoController::GetInstance().setInstanceInfo(user);
    struct Case {
        std::string more;
        bool shopBuys, shopShows, paymentBuys, paymentShows;
    };
    // The same product is read by both classes, and they differ. A daily limit counts for both,
    // and 0 means no limit; the refresh limit binds only the shop and the weekly one only
    // payments. A running subscription or a passed level-up offer can't be bought but stays
    // visible. Once the offer for new players has ended, both hide it, though the shop's
    // canPurchase() still says yes. A running one-day buff blocks only the shop's one-day product,
    // and the three-day one is unaffected.
    for (auto& c : {Case{R"("order": 1)", true, true, true, true},
                    Case{R"("purchase_limit_daily": 2, "purchase_count_daily": 2)", false, false, false, false},
                    Case{R"("purchase_limit_daily": 0, "purchase_count_daily": 2)", true, true, true, true},
                    Case{R"("purchase_limit_refresh": 1, "purchase_count_refresh": 1)", false, false, true, true},
                    Case{R"("purchase_limit_weekly": 1, "purchase_count_weekly": 1)", true, true, false, false},
                    Case{extra("subscription_end_ts", now), false, true, false, true},
                    Case{extra("subscription_end_ts", now - 1), true, true, true, true},
                    Case{extra("since_create_end_ts", now), true, true, true, true},
                    Case{extra("since_create_end_ts", now - 1), true, false, false, false},
                    Case{extra("since_lv_up_end_ts", now - 1), false, true, false, true},
                    Case{R"("reward": "{\"theme_reward_buff\": {\"key\": \"shop_1_day_double_reward_buff\"}}")", false,
                         true, true, true},
                    Case{R"("reward": "{\"theme_reward_buff\": {\"key\": \"shop_3_day_double_reward_buff\"}}")", true,
                         true, true, true}}) {
        Dict source = json(fmt::format(R"({{"shop_product_id": 1, "type": "4", "popup_type": "Coin",
            "payment_product_id": 1, "payment_store_id": 2, "product_id": "p", "product_type": 2, {}}})",
                                       c.more));
        ShopProduct shop(source);
        ShopPaymentProduct payment(source);
        EXPECT_EQ(shop.canPurchase(), c.shopBuys) << c.more;
        EXPECT_EQ(shop.isVisible(), c.shopShows) << c.more;
        EXPECT_EQ(payment.canPurchase(), c.paymentBuys) << c.more;
        EXPECT_EQ(payment.isVisible(), c.paymentShows) << c.more;
        // The type arrives as the text "4" and the popup type as a name; both become enum values.
        EXPECT_EQ(shop.type, ShopProductType::Package);
        EXPECT_EQ(shop.popupType, ShopProductPopupType::Coin);
    }
}

TEST_F(Rewards, StarsAreExtractedInTime) {
    User user;
    user.name = "Ada";
    std::string partner = "Guide";
    // Alone the extraction takes 1800 seconds, with a partner half of that. The partner's name
    // becomes the first entry of the user list.
    auto alone = UserStarExtract::createStarExtractForTutorial(user, 1, Reward(json(R"({"coin": 1})")), nullptr);
    auto together = UserStarExtract::createStarExtractForTutorial(user, 1, Reward(), &partner);
    EXPECT_EQ(alone.end_ts - alone.start_ts, 1800);
    EXPECT_EQ(together.end_ts - together.start_ts, 900);
    EXPECT_EQ(together.user_list.at(0).userName, "Guide");
    EXPECT_TRUE(alone.isDetermined() && !together.isDetermined());
    EXPECT_EQ(alone.GetInstactExtractCost(true), 0);
    // After 900 seconds the shared extraction is exactly at its end, which counts as finished,
    // while the other has 900 seconds left.
    world.clock.setDate(world.clock.now() + std::chrono::seconds(900));
    EXPECT_TRUE(together.isFinished() && !alone.isFinished());
    // An extraction that was never set up has no price, which is not the same as the free one
    // above.
    EXPECT_EQ(UserStarExtract().GetInstactExtractCost(false), UserStarExtract::noPrice);

    // Made after the clock was moved, so its 24 hours run from the new time. It is still valid at
    // exactly 24 hours and expires one second later.
    auto star = StarData::createStarDataForTutorial();
    EXPECT_EQ(star.GetRemainExtractCount(), 9999);
    world.clock.setDate(world.clock.now() + std::chrono::hours(24));
    EXPECT_TRUE(star.isTimeValid());
    world.clock.setDate(world.clock.now() + std::chrono::seconds(1));
    EXPECT_TRUE(star.isExpired());
}

TEST_F(Rewards, ItemsShowTheirTier) {
    struct Case {
        Item::ItemType type;
        int subtype, priority;
        Item::ItemDisplay tier;
        std::string_view frame;
    };
    using enum Item::ItemType;
    using enum Item::ItemDisplay;
    // Tier and frame are worked out separately: frame 003 goes with Silver for a stone and with
    // Gold for a material. Stones rise with the priority, from Silver at 4 to Gold at 5, whereas
    // materials go from Normal at 4 to Gold at 3. Keys, chips and chests are given a subtype
    // instead, and an egg stays Normal whatever its numbers.
    for (auto& c : {Case{Stone, 0, 4, Silver, "CharacterFram003"}, Case{Stone, 0, 5, Gold, "CharacterFram004"},
                    Case{Material, 0, 4, Normal, "CharacterFram004"}, Case{Material, 0, 3, Gold, "CharacterFram003"},
                    Case{ThemeKey, 1, 0, Silver, "CharacterFram002"}, Case{Chip, 4, 0, Gold, "low_frame_3_front"},
                    Case{Chest, 2, 0, Silver, "low_frame_3_front"}, Case{Egg, 9, 9, Normal, "low_frame_3_front"},
                    Case{SkillExpMaterial, 0, 0, Normal, "CharacterFram003"}}) {
        ::Item item;
        item.type = static_cast<int>(c.type), item.subtype = c.subtype, item.display_priority = c.priority;
        EXPECT_EQ(item.itemDisplay(), c.tier) << c.frame;
        EXPECT_EQ(::Item::getFrameName(item), c.frame);
    }
}

TEST_F(Rewards, APriceTellsWhatIsLacking) {
    auto price = Price::of(json(R"({"credit": 5, "coin": "100", "item": {"1001": 2, "1002": 1}})"));
    Price owned{.credit = 9, .coin = 60, .items = {{1001, 3}}};
    // Only what is short remains: 100 - 60 = 40 coins and the one missing 1002. Credits and item
    // 1001 are covered and drop out instead of turning negative.
    EXPECT_EQ(price.lacking(owned), (Price{.coin = 40, .items = {{1002, 1}}}));
    // Doubling comes before comparing: 10 - 9 = 1 credit, 200 - 60 = 140 coins, 4 - 3 = 1 of item
    // 1001 and both of 1002.
    EXPECT_EQ(price.times(2).lacking(owned), (Price{.credit = 1, .coin = 140, .items = {{1001, 1}, {1002, 2}}}));
    // Five times two billion doesn't fit into 32 bits, so the product must be computed in a wider
    // type to stay positive.
    EXPECT_GT(price.times(2'000'000'000).credit, 0);
    EXPECT_FALSE(price.affordable()) << "nobody is logged in";
    // A price of nothing needs no player to pay it.
    EXPECT_TRUE(Price().affordable());
}
