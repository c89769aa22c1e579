#pragma once
#include "game/model/DailyRecords.h"
#include "game/model/ResponseParserHelper.h"
#include "game/net/Request.h"

// A day of the login bonus: how long it waits after the one before, and its gift
struct LoginBonusDay {
    std::int64_t interval = 0;
    Reward reward; // places that nobody can use any more are replaced, as the server does
};
std::optional<LoginBonusDay> loginBonusDay(int id); // from 1 on; none past the last

Request<std::optional<ResponseParserHelper::GivenReward>> ActionClaimLoginBonus();

// At most one decimal: 1.5, but 2
std::string withOneDecimal(double number);
