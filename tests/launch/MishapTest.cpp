// Whatever happens to a request, client and server end up with the same.
#include "game/model/HeroRequests.h"
#include "tests/PlayerTest.h"

namespace {
struct Mishaps : PlayerTest {};
} // namespace

TEST_F(Mishaps, ALockedHeroIsLockedOnBothSides) {
    everyMishap([] {
        int hero = (*UserHeroList::current())[0]->userHeroId;
        ServerConnection::GetInstance().ask(ActionHeroLock({hero}, {}));
    });
    EXPECT_TRUE((*UserHeroList::current())[0]->locked) << "in the end nothing went wrong";
}

TEST_F(Mishaps, TimeGoesOnForBothSides) {
    change([](Account& account) { account.energy = 0; });
    auto before = DateTimeHelper::getCurrentTimeStamp();
    later(std::chrono::hours(3));
    EXPECT_GE(DateTimeHelper::getCurrentTimeStamp(), before + 3 * 3600);
    EXPECT_GT(user().at("energy").as_int64(), 0);
    later(std::chrono::hours(-100)); // the device's clock had been ahead, and was put right
    change([](Account& account) { account.energy = 0; });
    EXPECT_EQ(user().at("energy").as_int64(), 0);
    later(std::chrono::hours(3));
    EXPECT_GT(user().at("energy").as_int64(), 0);
}
