/*
 * Puts the player's id into web addresses. The bulletin's address comes from the settings and
 * stays empty if they name none; without a User an address is returned as it came.
 */
#include "game/features/lobby/WebAddresses.h"

#include "game/core/InfoController.h"
#include "game/model/LocalSettingData.h"
#include "game/model/User.h"

#include <fmt/format.h>

std::string bulletinAddress() {
    auto address = LocalSettingData::current()->bulletinURL;
    return address.empty() ? address : withAccount(std::move(address));
}

std::string withAccount(std::string address) {
    auto user = InfoController::GetInstance().getInstanceInfo<User>();
    if (!user) return address;
    std::string fragment;
    // Cut off first and put back last, because the query has to stand before the fragment.
    if (auto at = address.find('#'); at != std::string::npos) {
        fragment = address.substr(at);
        address.resize(at);
    }
    auto question = address.find('?');
    std::string query = question == std::string::npos ? "" : address.substr(question + 1), kept;
    if (question != std::string::npos) address.resize(question);
    for (std::size_t at = 0; at < query.size();) {
        auto end = std::min(query.find('&', at), query.size());
        auto entry = query.substr(at, end - at);
        // An id already there is replaced, not doubled: for account 9, p?x=1&account_id=7#top
        // becomes p?x=1&account_id=9#top.
        if (!entry.empty() && !entry.starts_with("account_id=")) kept += entry + "&";
        at = end + 1;
    }
    return fmt::format("{}?{}account_id={}{}", address, kept, user->account_id, fragment);
}
