/*
 * Keeps the account ids of partners whose arrival the player has watched, for one extraction at a
 * time. The constructor loads them, add() notes more in memory, and save() writes them out.
 */
#include "game/features/constellation/SeenPartners.h"

#include "game/core/JsonText.h"
#include "game/core/UserDefaultZManager.h"
#include "game/model/Entries.h"

#include <boost/json/serialize.hpp>

namespace {
constexpr std::string_view tag = "Extract_Friends_IDs";
}

SeenPartners::SeenPartners(const UserStarExtract& extraction) : _extraction(extraction) {
    auto& files = UserDefaultZManager::GetInstance();
    Dict stored = parseJsonObject(files.Load<std::string>(tag, FileType::UserDefault));
    int id = 0;
    readOptional(stored, "user_star_extract_id", id);
    // Ids count only for the extraction they were stored with; under another id the list starts
    // empty.
    if (id == extraction.user_star_extract_id)
        _seen = convertedList<int>(listAt(stored, "friends"));
    else if (!stored.empty())
        files.Save("", tag, FileType::UserDefault);
}

bool SeenPartners::knowsAnybody() const {
    // Asks about the users at the time of construction, as _extraction is a copy.
    return std::ranges::any_of(_extraction.user_list,
                               [this](auto& user) { return std::ranges::count(_seen, user.accountId) > 0; });
}

void SeenPartners::add(int accountId) {
    _seen.push_back(accountId);
    _changed = true;
}

void SeenPartners::save() {
    // Resetting the flag here makes a second call without new partners write nothing.
    if (!std::exchange(_changed, false)) return;
    Dict stored{{"user_star_extract_id", _extraction.user_star_extract_id},
                {"friends", List(_seen.begin(), _seen.end())}};
    UserDefaultZManager::GetInstance().Save(boost::json::serialize(stored), tag, FileType::UserDefault);
}
