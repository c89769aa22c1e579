/*
 * Plays the talent screens as a player would, by tapping buttons in a running world, and compares
 * the outcome with the account and the roster. The fixture prepares Luna and enough to pay with;
 * its helpers each open a tab, make the choices and answer the question that follows. Tests change
 * the account directly and then mostly restart, so that the game starts from the new state. Many
 * end with agree, which here also compares the chance on screen with one worked out from the
 * account, and several repeat a whole sequence through everyMishap.
 */
#include "game/battle/data/InGame_Hero.h"
#include "game/features/growth/LevelUps.h"
#include "game/features/talents/HeroTalentLayer.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/model/AwakeChance.h"
#include "game/model/TagsConversionHelper.h"
#include "game/ui/UIRoot.h"
#include "tests/PlayerTest.h"

namespace {
// Zuzu, whom nobody needs, has a talent; Luna has a free place.
struct TalentScreens : PlayerTest {
    static constexpr int zuzu = 16, luna = 4;
    TalentScreens() {
        change([](Account& account) {
            auto& hero = account.heroes[account.newId()];
            hero.hero_id = luna;
            hero.slots = 2;
            hero.talents[1] = {5, 3};
            account.items = {{1001, 40}, {1002, 40}, {1003, 40}, {1004, 40}};
            account.credit = 5000;
        });
        restart();
    }
    static UserHeroPtr heroOf(int hero_id) {
        auto roster = UserHeroList::current();
        auto hero = std::ranges::find(*roster, hero_id, [](auto& hero) { return hero->heroId; });
        return hero == roster->end() ? nullptr : *hero;
    }
    Account account() {
        Account known;
        change([&](Account& account) { known = account; });
        return known;
    }
    // Tab 0 raises, 1 hands on, 2 opens a place and 3 removes. The hero must be in the roster, for
    // his own id goes into the info.
    void openTab(int tab, int hero_id) {
        UserDefaultZManager::GetInstance().Save(1, "tips_15", FileType::UserDefault);
        HeroTalentLayer::HeroTalentLayerInfo info;
        info.preSelectedUserHeroId = heroOf(hero_id)->userHeroId;
        open("HeroTalentLayer", info);
        world.tap(fmt::format("tabs[{}]", tab));
        world.run(1);
    }
    void pick(int hero_id) { // in the popup that asks for one
        world.run(1);
        // Icons that are inactive or hold no hero are passed over. The click goes straight to the
        // touch area, so it does not matter where on the screen the icon is.
        for (auto* icon : world.at("HeroSelectorPopup").componentsBelow<UI_HeroIconNode>())
            if (icon->active() && icon->userHero() && icon->userHero()->heroId == hero_id)
                icon->object().component<TouchArea>()->click();
        world.run(1);
    }
    void confirm() {
        // The question comes some time after the tap that causes it, so its button is waited for
        // before it is tapped.
        world.runUntil([&] { return world.shows("GeneralPopup/rightButton"); }, 5);
        world.run(0.5);
        world.tap("GeneralPopup/rightButton");
        world.run(5);
    }
    void raise(int levels) {
        openTab(0, luna);
        // The tab starts one level above the present one, so the button is tapped one time fewer:
        // raise(2) taps once and goes from 3 to 5.
        for (int i = 1; i < levels; ++i) world.tap("increaseLvBtn");
        shot("raise");
        world.tap("confirmUpgradeButton");
        confirm();
    }
    void chooseWhatToHandOn() {
        openTab(1, luna);
        shot("handOn1");
        world.tap("heroTalentEditNode1/choose");
        pick(zuzu);
        shot("handOn2");
        // Node 2 shows the receiver and node 1 the giver, with places indexed from 0. Luna's place
        // comes first, because a talent tapped without a chosen place is only shown.
        world.tap("heroTalentEditNode2/places[1]/talentButton");
        world.run(0.5);
        shot("handOn3");
        world.tap("heroTalentEditNode1/places[0]/talentButton");
        world.run(0.5);
        shot("handOn4");
    }
    void handOn() {
        chooseWhatToHandOn();
        world.tap("confirmButton");
        confirm();
    }
    void remove() {
        openTab(3, luna);
        shot("remove");
        world.tap("heroRemoveTalentController/confirmButton");
        confirm();
        shot("removed");
    }
    void buyChance(int option) {
        world.tap("enhanceToggle");
        world.run(0.5);
        shot("options");
        world.tap(fmt::format("enhanceOptionList[{}]", option));
        world.run(1);
        shot("buyChance");
        world.tap("GeneralCheckBoxPopup/rightButton");
        world.run(3);
    }
    void buyChanceAgain() { // whatever became of the first attempt
        openTab(2, luna);
        buyChance(2);
        answerPopups();
        world.tap("enhanceToggle");
        world.run(0.5);
        // The first purchase may have gone through or not, so both options are tried and a popup
        // is answered only if one came.
        for (int option : {2, 1}) world.tap(fmt::format("enhanceOptionList[{}]", option));
        world.run(1);
        if (world.shows("GeneralCheckBoxPopup/rightButton")) world.tap("GeneralCheckBoxPopup/rightButton");
        world.run(3);
    }
    void own(std::map<int, int> items) {
        change([&](Account& account) { account.items = items; });
        restart();
    }
    void agree() override {
        PlayerTest::agree();
        agreeOnChance();
    }
    void agreeOnChance() { // for the next place of Luna
        auto known = account();
        auto hero = heroOf(luna);
        // Works the chance out from the account's two bonuses and compares it with the label, if
        // that is on the screen. A negative bonus can push the sum below zero, where the label
        // shows 0.0%.
        AwakeChance drawn(AwakeChance::startOf(*hero->heroData, hero->talentSlot + 1), known.awakeFailBonus,
                          known.awakeBoughtBonus);
        EXPECT_LE(drawn.percent(), 100.01f) << "he has paid for nothing";
        std::string shown = world.shows("totalRateValueLabel") ? world.text("totalRateValueLabel") : "-";
        if (shown != "-") EXPECT_EQ(shown, fmt::format("{:.1f}%", std::max(drawn.percent(), 0.f)));
    }
};
} // namespace

TEST_F(TalentScreens, RaisingTakesStonesOrElseCredit) {
    std::string before = heroOf(luna)->talentDict.find(1)->second.displayValue();
    raise(2); // from 3 to 5, for a talent of the second quality
    EXPECT_EQ(account().items.at(1002), 40 - 8);
    EXPECT_EQ(account().credit, 5000);
    EXPECT_NE(heroOf(luna)->talentDict.find(1)->second.displayValue(), before);
    agree();

    change([](Account& account) { account.items[1002] = 1; });
    restart();
    openTab(0, luna);
    auto more = UIRoot::GetInstance().camera().worldToScreen(world.at("increaseLvBtn").worldPosition());
    world.service<Input>().touchDown(1, glm::vec2(more)); // another finger stays there, and he pays what he was asked
    world.tap("confirmUpgradeButton");
    confirm();
    // One stone does not cover the price and payment is not split, so the stone stays and all 240
    // are taken in credit.
    EXPECT_EQ(account().items.at(1002), 1);
    EXPECT_EQ(account().credit, 5000 - 240);
    agree();
}

TEST_F(TalentScreens, ATalentDoesWhatWasPromised) {
    constexpr int top = 99, first = 10'000;
    auto settings = LocalSettingData::current();
    give([&](Account& account) { // a hero for each talent and level
        int id = first;
        for (auto& row : settings->heroTalentDataList)
            for (int level = 1; level <= top; ++level)
                account.heroes[id++] = {.hero_id = luna, .slots = 1, .talents = {{1, {row->hero_talent_id, level}}}};
    });
    std::vector<UserHeroTalentData> levels;
    for (auto& hero : *UserHeroList::current())
        if (hero->userHeroId >= first) levels.push_back(hero->talentDict.find(1)->second);
    ASSERT_EQ(levels.size(), settings->heroTalentDataList.size() * top);
    // Compares the forecast of raisedTo with the same talent loaded at that level. Each talent
    // fills a block of 99 entries, and the inner loop stops at the next multiple of 99: from 0 it
    // runs to 98, from 98 it makes no pair. This needs the roster to keep the order of the ids.
    for (std::size_t from = 0; from < levels.size(); ++from)
        for (std::size_t to = from + 1; to % top != 0; ++to)
            ASSERT_EQ(TagsConversionHelper::ConvertTalentTags(levels[from].raisedTo(levels[to].talent_lv)),
                      TagsConversionHelper::ConvertTalentTags(levels[to]))
                << "from " << levels[from].talent_lv << " to " << levels[to].talent_lv;
    for (auto& talent : levels) EXPECT_LE(talent.displayValue().size(), 5u) << talent.displayValue();
}

TEST_F(TalentScreens, ATalentIsHandedOnAndRemoved) {
    int id = heroOf(luna)->userHeroId;
    handOn();
    EXPECT_FALSE(heroOf(zuzu));
    // Talent 1 came from Zuzu and now sits in Luna's second place; the removal below takes the one
    // in her first.
    EXPECT_EQ(account().heroes.at(id).talents.at(2).id, 1);
    agree();
    remove();
    EXPECT_FALSE(account().heroes.at(id).talents.contains(1));
    agree();
}

TEST_F(TalentScreens, APlaceOpensWithTheChanceThatIsShown) {
    openTab(2, luna);
    shot("places");
    // Option 2 buys all that is missing: the third place starts at 30 %, so 70 points at 3 credit
    // each cost 210.
    buyChance(2);
    EXPECT_EQ(world.text("totalRateValueLabel"), "100.0%");
    EXPECT_EQ(account().credit, 5000 - 70 * 3);
    world.tap("awakeButton");
    world.run(4);
    shot("opened");
    EXPECT_EQ(heroOf(luna)->talentSlot, 3);
    agree();
}

TEST_F(TalentScreens, ABoughtChanceStaysUntilAPlaceOpens) {
    // The place starts at 30 %. With -45 and 10 bought points the first attempt stands at -5 %
    // and, as a failure adds 5, the second at 0 %. That leaves 5 %, so option 2 buys the other 95
    // and the third attempt is certain.
    change([](Account& account) { account.awakeFailBonus = -0.45; }); // so the first two attempts fail for certain
    restart();
    auto attempt = [this] {
        if (!PopupZManager::getLatestPopup()) agreeOnChance(); // else it waits for an answer
        world.tap("awakeButton");
        world.run(5);
    };
    auto openPlace = [&] {
        openTab(2, luna);
        buyChance(1);
        attempt();
        attempt();
        buyChance(2);
        attempt();
    };
    openPlace();
    EXPECT_EQ(heroOf(luna)->talentSlot, 3);
    EXPECT_EQ(account().credit, 5000 - (10 + 95) * 3) << "30 % and 10 bought ones, and 35 fewer after the failures";
    // The opening uses the bought points up; the two failures before it did not.
    EXPECT_EQ(account().awakeBoughtBonus, 0);
    agree();
    change([](Account& account) { account.awakeFailBonus = -0.45; });
    everyMishap(openPlace);
}

TEST_F(TalentScreens, ACertainPlaceLeavesTheBonusToTheNext) {
    change([](Account& account) {
        account.awakeFailBonus = 0.25;
        account.awakeBoughtBonus = 0.1;
        for (auto& [id, hero] : account.heroes)
            if (hero.hero_id == luna) hero.slots = 0;
    });
    restart();
    openTab(2, luna);
    // Nothing is bought here: the first place opens without using up either bonus, so both are
    // kept for the second.
    world.tap("awakeButton");
    world.run(5);
    EXPECT_EQ(heroOf(luna)->talentSlot, 1);
    EXPECT_EQ(account().awakeFailBonus, 0.25);
    EXPECT_EQ(account().awakeBoughtBonus, 0.1);
    agree();
}

TEST_F(TalentScreens, WhoWasTrainedStaysSoWhateverIsPaidForNext) {
    change([](Account& account) { account.coin = 3000; }); // enough for a place, or for the level
    restart();
    openTab(2, luna);
    // The world does not run between this purchase and the tap, so the attempt follows right
    // behind the level. The coins cover just one of them, and the level must stand.
    ASSERT_TRUE(LevelUps::GetInstance().buy(heroOf(zuzu)));
    world.tap("awakeButton");
    world.run(6);
    EXPECT_EQ(heroOf(zuzu)->level, 2);
    answerPopups();
    agree();
}

TEST_F(TalentScreens, HowToPayIsDecidedAnewForEachQuestion) {
    own({});
    chooseWhatToHandOn();
    auto question = [this] {
        world.tap("confirmButton");
        world.run(1);
        return world.text("GeneralPopup/textDesc");
    };
    // Without items the question is about credit. Declining must keep Zuzu and the choices,
    // because the second question is asked without choosing again.
    std::string forCredit = question();
    world.tap("GeneralPopup/leftButton");
    world.run(1);
    EXPECT_TRUE(heroOf(zuzu));
    change([](Account& account) { account.items = {{1002, 9}}; });
    // Brings the nine stones into the running game in place of a restart, which would close the
    // layer and lose the choices.
    ResponseParserHelper::update(ask({{"i", {{"ui", List()}}}}).at("i").as_object());
    EXPECT_NE(question(), forCredit);
    confirm();
    EXPECT_FALSE(heroOf(zuzu));
    EXPECT_EQ(account().credit, 5000);
    EXPECT_LT(account().items[1002], 9);
    agree();
}

TEST_F(TalentScreens, ARaisedTalentDoesMoreInTheNextBattle) {
    change([](Account& account) {
        for (auto& [id, hero] : account.heroes)
            if (hero.hero_id == luna) hero.talents[1] = {4, 3};
    });
    restart();
    // Builds a new fighter on each call, so the second one has the raised talent. The value falls
    // as the level climbs, here from 3 to 8.
    auto damage = [] {
        auto fighter = InGame_Hero::createFrom(*heroOf(luna), InGame_Character::Hero_Pos::Leader);
        return InGameTalentData::NonCrit_DamageReduce(fighter->talentDataList);
    };
    float before = damage();
    raise(5);
    EXPECT_LT(damage(), before);
}

TEST_F(TalentScreens, NoMishapCostsATalent) {
    // Each of these sequences opens its own tab, so it does not lean on the screen that the one
    // before left behind.
    everyMishap([this] { raise(1); });
    everyMishap([this] { remove(); });
    everyMishap([this] {
        openTab(2, luna);
        world.tap("awakeButton");
        world.run(4);
    });
    everyMishap([this] { buyChanceAgain(); });
}

TEST_F(TalentScreens, NoMishapCostsWhoGivesATalent) {
    everyMishap([this] { handOn(); });
    // The first round could pay with items; with none left, the same steps go through the payment
    // in credit.
    own({}); // for credit
    everyMishap([this] { handOn(); });
}
