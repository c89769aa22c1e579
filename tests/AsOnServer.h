#pragma once
#include "engine/data/Records.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/DateTimeHelper.h"
#include "game/model/AccountRequests.h"
#include "game/model/DailyRecords.h"
#include "game/model/NotificationZManager.h"
#include "game/model/Promotion.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/User.h"
#include "game/model/UserItem.h"
#include "game/model/UserTheme.h"
#include "tests/server/ServerFixture.h"

// Whether a mission runs the client asks only when it starts; the collection of heroes never gets smaller; how far the
// stages are explored lies in files.
constexpr std::string_view notCompared[] = {"ug", "uc", "mp", "tp"};

// What the client knows of its account, by the names of the sections that tell it
inline Dict knownRecords() {
    auto& info = InfoController::GetInstance();
    auto one = [&]<class Record>(std::type_identity<Record>) { return toValue(info.getInstanceInfo<Record>()); };
    auto list = [](auto& records) { // by their ids, which come first: their order tells nothing
        Dict made;
        for (auto& record : records) {
            Dict entries = toValue(record).as_object();
            made[boost::json::serialize(entries.begin()->value())] = std::move(entries);
        }
        return made;
    };
    auto listed = [&]<class Record>(std::type_identity<Record>) {
        auto records = info.getInstanceInfo<std::vector<std::shared_ptr<const Record>>>();
        return records ? list(*records) : Dict();
    };
    auto players = info.getInstanceInfo<UserFriendList>();
    auto friends = players ? *players : UserFriendList(); // strangers come and go
    std::erase_if(friends, [](auto& player) { return player->friendStatus == FriendStatus::NotFriend; });
    auto& notifications = NotificationZManager::GetInstance();
    return {{"us", one(std::type_identity<User>())},
            {"ui", listed(std::type_identity<UserItem>())},
            {"uh", list(*UserHeroList::current())},
            {"ut", listed(std::type_identity<UserHeroTeam>())},
            {"uf", list(friends)},
            {"se", one(std::type_identity<UserStarExtract>())},
            {"un", {toValue(notifications.receiveTypeList), toValue(notifications.timeRange)}},
            {"ul", one(std::type_identity<UserLuckyDrawInfo>())},
            {"uu", listed(std::type_identity<UserUnlockedTheme>())},
            {"ub", one(std::type_identity<UserLoginBonusInfo>())},
            {"pr", listed(std::type_identity<Promotion>())},
            {"usb", one(std::type_identity<UserSpecialDailyBonusInfo>())}};
}

// Times go on by themselves, new is who came since the client knows his heroes, and teams and steps have records of
// their own.
constexpr std::string_view clientsOwn[] = {"energy_refill_ts", "power_refill_ts", "lastActiveTs", "isNew",
                                           "teamList",         "tutor_step"};

inline void expectSame(const Value& shown, const Value& known, const std::string& path) {
    if (!shown.is_object() || !known.is_object()) {
        EXPECT_EQ(shown, known) << path;
        return;
    }
    auto entryOf = [](const Value& source, std::string_view name) {
        auto* entry = source.get_object().if_contains(name);
        return entry ? *entry : Value();
    };
    for (auto& [name, entry] : known.get_object())
        if (!std::ranges::count(clientsOwn, std::string_view(name)))
            expectSame(entryOf(shown, name), entry, path + "." + std::string(name));
    for (auto& [name, entry] : shown.get_object())
        if (!known.get_object().contains(name)) ADD_FAILURE() << path << "." << name << " isn't on the server";
}

// Client and server agree on all that the player has: a client that logs in now would know the same.
inline void expectAsOnServer(ServerTest& test) {
    Dict wanted;
    AddUserRequestParams(wanted);
    Dict told = test.ask({{"i", wanted}}).at("i").as_object(), shown = knownRecords();
    for (auto& section : told)
        EXPECT_TRUE(shown.contains(section.key()) || std::ranges::count(notCompared, std::string_view(section.key())))
            << "knownRecords lacks " << section.key();
    auto settings = LocalSettingData::current();
    auto tables = InfoController::GetInstance().getInstanceInfo<DBFileNames>();
    auto time = DateTimeHelper::getCurrentTimeStamp();
    World other;
    DateTimeHelper::setLocalServerTime(time);
    InfoController::GetInstance().setInstanceInfo(tables);
    ResponseParserHelper::handleLoginUserData(told, settings);
    expectSame(shown, knownRecords(), "");
}
