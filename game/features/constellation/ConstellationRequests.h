#pragma once
#include "game/model/StarData.h"
#include "game/net/Request.h"

#include <map>
#include <optional>

// What the player sees of a sky, and whatever changes it. The running extraction and the system stars are in the info
// cache; these requests keep them true. Manual stars belong to the screen that has asked for them.

// A finished extraction that the player hasn't heard of yet, with the letter that brings its reward
struct ExtractionNotice {
    int user_message_id = 0;
    Reward reward;
    void told() const; // the player knows; the server may say it again
};

struct ConstellationInfo {
    std::map<int, float> stockDict; // by constellation: the percentage of its stars that is left
    int total_extract = 0;
    std::optional<ExtractionNotice> reward_notice;
    int user_friend_extract_count = 0, user_friend_invite_extract_count = 0; // only if friends were asked for
};
Request<ConstellationInfo> ActionGetConstellationInfo(bool friends = false);

Request<std::string> ActionGetHoroscopeInfo(); // what there is to say about the player's star sign

// System stars of all constellations, which the cache takes in, or the manual ones of one; or a single star
Request<StarDataList> ActionGetStarInfo(StarData::StarType type, int constellation_id = 0, int star_id = 0);

// Both hand back the star as it is afterwards: with what it holds.
Request<StarDataPtr> ActionStarDetermine(StarDataPtr star);
Request<StarDataPtr> ActionUserConstelltaionInfo(StarDataPtr star); // the tutorial's

Request<StarDataPtr> ActionStarExtract(StarDataPtr star, bool publicExtract); // the star, counted once more
Request<void> ActionStarJoinExtract(int account_id, int user_star_extract_id, bool publicExtract = false);

// These two end the running extraction. Finishing costs crystals and gives its reward.
Request<Reward> ActionStarInstantExtract(int user_star_extract_id, bool group);
Request<void> ActionStarStopExtract(int user_star_extract_id);

Request<void> ActionStarInviteExtract(int user_star_extract_id, const std::vector<int>& friend_ids);

struct FriendExtractPage {
    std::vector<std::shared_ptr<const UserFriendExtractData>> friendList;
    int next_offset = 0, total_count = 0;
};
Request<FriendExtractPage> ActionGetFriendExtractList(int offset);       // what friends gather in public
Request<FriendExtractPage> ActionGetFriendInviteExtractList(int offset); // and what the player was invited to

namespace Stars {
StarDataList system();          // all that the device knows, of all constellations
void replace(StarDataPtr star); // in the cache, if it is one of those
} // namespace Stars
