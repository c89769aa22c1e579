#include "game/launch/TitleSeam.h"

#include "game/model/AccountRequests.h"
#include "game/model/Entries.h"
#include "game/model/MissionRequests.h"
#include "game/model/ResponseParserHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"

#include <boost/json/serialize.hpp>

namespace {
Request<void> ActionCompleteTutorial() {
    Dict sections;
    AddUserRequestParams(sections);
    return {ActionName::ACTION_COMPLETE_TUTORIAL,
            {{"c", "u"},
             {"a", "t"},
             {"n", "Player"}, // name, gender, zodiac sign, first hero
             {"g", 1},
             {"z", 1},
             {"h", 1},
             {"i", boost::json::serialize(sections)}},
            [](const Dict& reply) {
                ResponseParserHelper::handleLoginUserData(objectAt(reply, "i"), LocalSettingData::current());
            }};
}
} // namespace

Routine skipTutorial(bool& done) {
    done = User::current()->tutor_complete;
    if (done) co_return;
    auto& connection = ServerConnection::GetInstance();
    if (co_await connection.ask(ActionCompleteTutorial()))
        done = bool(co_await connection.ask(ActionUpdateTutorialStep(Tuto_Step::mandatory)));
}
