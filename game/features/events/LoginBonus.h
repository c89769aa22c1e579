#pragma once
#include "game/model/DailyRecords.h"
#include "game/model/LoginBonusDay.h"
#include "game/model/ResponseParserHelper.h"
#include "game/net/Request.h"

std::optional<LoginBonusDay> loginBonusDay(int id); // as this player gets it

Request<std::optional<ResponseParserHelper::GivenReward>> ActionClaimLoginBonus();

// At most one decimal: 1.5, but 2
std::string withOneDecimal(double number);
