/*
 * Reports a player's progress and clicks to the server. Progress steps pass through trackProgress,
 * which keeps a JSON array of reported steps for each track type and skips those already in it.
 * Clicks bypass both that record and the newbie tracking setting, so repeated clicks are sent
 * again.
 */
#include "game/model/TrackingHelper.h"

#include "game/core/InfoController.h"
#include "game/core/JsonText.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/LocalSettingData.h"
#include "game/net/ServerConnection.h"

#include <boost/json/serialize.hpp>

#include <algorithm>

namespace {
void trackProgress(TrackType type, int step) {
    auto settings = InfoController::GetInstance().getInstanceInfo<LocalSettingData>();
    // Missing settings don't stop tracking; only a loaded setting that turns it off does.
    if (settings && !settings->enableNewbieUserTracking) return;
    auto& files = UserDefaultZManager::GetInstance();
    Value stored = parseJson(files.Load<std::string>(trackKey(type), FileType::UserDefault));
    // Anything stored that isn't an array counts as no steps reported yet.
    List steps = stored.is_array() ? stored.get_array() : List();
    if (std::ranges::count(steps, Value(step)) > 0) return;
    ServerConnection::GetInstance().sendQuietly(ActionAddTrack(type, step));
    steps.push_back(step); // before the answer: a lost one isn't told again
    files.Save(boost::json::serialize(steps), trackKey(type), FileType::UserDefault);
}
} // namespace

void TrackingHelper::checkUserPlayProgress(DeviceStep step) {
    trackProgress(TrackType::Device, static_cast<int>(step));
}
void TrackingHelper::checkUserPlayProgress(UserStep step) {
    trackProgress(TrackType::User, static_cast<int>(step));
}
void TrackingHelper::trackClick(std::string_view category, std::string_view tag) {
    ServerConnection::GetInstance().sendQuietly(ActionAddTrack(category, tag));
}
