/*
 * Turns a server entry into a line that can be claimed, tells what the player can do with it, and
 * sorts such lines. The state is worked out anew at each call, since it depends on the stacks that
 * the player owns at that moment.
 */
#include "game/rewards/ClaimEntry.h"

#include "game/core/JsonText.h"
#include "game/model/Entries.h"
#include "game/model/UserItem.h"

namespace {
bool lacks(const std::pair<ItemPtr, int>& need) { // an unknown item can't be owned
    auto stacks = UserItem::list();
    auto stack = need.first ? std::ranges::find(stacks, need.first->item_id, &UserItem::itemId) : stacks.end();
    return stack == stacks.end() || (*stack)->qty < need.second;
}
} // namespace

ClaimEntry::ClaimEntry(const Dict& source, std::string_view idKey, std::string_view doneKey) {
    // Read as a float and cut to a whole number: 2.7 counts as 2.
    float counted = 0;
    std::string extra;
    readEntries(source, idKey, id, "name", name, "description", description, doneKey, done, "reward", reward, "claimed",
                claimed);
    readOptional(source, "step", step, "progress", counted, "extra", extra);
    progress = static_cast<int>(counted);
    // "extra" is JSON kept as text inside the entry, so it is parsed separately.
    auto parsed = parseJsonObject(extra);
    if (auto* redirect = parsed.if_contains("incomplete_redirect"); redirect && redirect->is_object())
        go = redirect->get_object();
}

ClaimEntry::State ClaimEntry::state() const {
    if (claimed) return State::Claimed;
    if (!done) return go ? State::Go : State::Unfinished;
    // Only a finished entry is checked for what it costs; with nothing needed it is claimable.
    return std::ranges::any_of(needed, lacks) ? State::Short : State::Claimable;
}

void sortForClaiming(std::vector<ClaimEntry>& entries) {
    std::ranges::stable_sort(entries, {}, [](const ClaimEntry& entry) {
        // The last part is 0 for all but the claimable, so the stable sort leaves the others in
        // their order. Unclaimed 7 and 5 that are done, 3 unfinished and 9 claimed become 5, 7, 3,
        // 9.
        return std::tuple(entry.section,
                          entry.claimed ? 2
                          : entry.done  ? 0
                                        : 1,
                          entry.done && !entry.claimed ? entry.id : 0);
    });
}
