#pragma once
#include "engine/scene/Routine.h"
#include "game/net/Request.h"

#include <optional>
#include <string>

// The requests that find the server, read the account, log in, and tell how far a new player gets

// The sections of data that a login or a launch asks for
void AddUserRequestParams(Dict& sections);
void AddGameDataRequestParams(Dict& sections);

// Where the server is. True if the device was given its first access token instead: then ask again.
Request<bool> ActionGetLoadBalancerInfo(bool tryGetT);
Request<void> ActionGetUserInfo();

// How the player proves who he is. A pair with an empty half is left out; without any, the device is the account.
struct Credentials {
    std::string facebookId, facebookToken, loginName, password;
};
Request<Dict> ActionCreateUser(const Credentials& credentials);
Request<Dict> ActionLogin(const Credentials& credentials); // hand both replies to enterAccount
Routine enterAccount(Dict loginReply);                     // in place of everything that the last player left

// What has no value stays as it is on the server. The kinds are a JSON list, the range is a code.
Request<void> ActionUpdateNotificationToken(const std::optional<std::string>& token,
                                            const std::optional<std::string>& receiveTypeListStr,
                                            std::optional<int> receiveTimeRange);

enum class TrackType { Device, User };
constexpr std::string_view trackKey(TrackType type) {
    return type == TrackType::User ? "user_newbie_step" : "device_newbie_step";
}
Request<void> ActionAddTrack(TrackType type, int step);
Request<void> ActionAddTrack(std::string_view category, std::string_view tag); // a click
