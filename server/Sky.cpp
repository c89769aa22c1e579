/*
 * Computes stars from the clock and the rules instead of storing them: a place, its length of life
 * and its shift give the generation, and the resulting id seeds the choice of kind. The
 * extractions of friends are likewise drawn from seeded numbers, so that repeated questions within
 * one round agree. Only what a player does is kept in the account, and pass brings that up to date
 * by letting due helpers join and ending what has run out.
 */
#include "server/Sky.h"

#include "game/core/DateTimeHelper.h"

namespace {
constexpr std::int64_t hour = 3600;
// An id is made of these: generation, constellation, place. Places from here on are the manual stars'.
constexpr int perGeneration = 1000, perConstellation = 100, firstManual = 50;

// An hour or two; and they don't all change at once.
std::int64_t lifeAt(int place) {
    return hour * (1 + place % 2);
}
// Constellation 1, place 0 changes 2779 seconds after the full period, place 1 another 397 later.
std::int64_t shiftOf(int constellation, int place) {
    return (constellation * 7 + place) * 397;
}
const char* nameOf(Star::Type type) {
    return type == Star::Manual ? "manual" : "system";
}
// The work that is left stays the same and is shared by one more: with 3600 seconds to go, a
// second player leaves 1800, and a third joining two leaves 2400. There must be at least one
// player before, or the end would be now.
std::int64_t endWithOneMore(std::int64_t end, std::int64_t now, std::size_t before) {
    auto players = static_cast<std::int64_t>(before);
    return now + (end - now) * players / (players + 1);
}
} // namespace

int Star::duration() const {
    return numberAt(Rules::tables().starExtractTimeDict, std::to_string(of("tier")));
}

// Everything follows from the arguments and the rules, so a star looked up by its id equals the
// one that was listed. Changing the order or chances of "star_kinds" can change what existing ids
// hold. The star points into the rules and must not outlive them.
Star Sky::born(const Dict& sky, Star::Type type, int place, std::int64_t generation) const {
    Star star;
    star.constellation = numberAt(sky, "constellation_id");
    star.type = type;
    int number = place + (type == Star::Manual ? firstManual : 0);
    // Fits an int for present times: at timestamp 1700000000 an hourly place is near generation
    // 472222, which makes ids of about 472 million.
    star.id = static_cast<int>(generation) * perGeneration + star.constellation * perConstellation + number;
    auto at = convertedList<int>(listAt(sky, nameOf(type))[static_cast<std::size_t>(place)].as_array());
    star.x = at[0], star.y = at[1];
    star.from = generation * lifeAt(number) + shiftOf(star.constellation, number);
    star.to = star.from + lifeAt(number) - 1;
    std::vector<int> chances;
    for (auto& kind : _rules.list("star_kinds")) {
        bool common = numberAt(kind.as_object(), "rate") == 1;
        // Common kinds get a weight of zero instead of being left out, so that the picked index
        // still matches the row.
        chances.push_back(type == Star::Manual && common ? 0 : numberAt(kind.as_object(), "chance"));
    }
    std::mt19937 chance(static_cast<unsigned>(star.id));
    std::discrete_distribution<std::size_t> pick(chances.begin(), chances.end());
    star.kind = &_rules.list("star_kinds")[pick(chance)].as_object();
    return star;
}

// Takes the id apart again and finds nothing if the rules no longer have that constellation or
// place. It doesn't ask whether the star shines now.
std::optional<Star> Sky::star(int id) const {
    int number = id % perConstellation;
    auto type = number >= firstManual ? Star::Manual : Star::System;
    int place = number % firstManual;
    for (auto& entry : _rules.list("skies")) {
        auto& sky = entry.as_object();
        if (numberAt(sky, "constellation_id") == id % perGeneration / perConstellation &&
            place < std::ssize(listAt(sky, nameOf(type))))
            return born(sky, type, place, id / perGeneration);
    }
    return {};
}

// The reverse of the start computed in born. With a life of 3600 and a shift of 2779, times 38779
// to 42378 give generation 10, and the next second gives 11. The time must not lie before the
// shift.
Star Sky::shining(const Dict& sky, Star::Type type, int place, std::int64_t time) const {
    int number = place + (type == Star::Manual ? firstManual : 0);
    return born(sky, type, place, (time - shiftOf(numberAt(sky, "constellation_id"), number)) / lifeAt(number));
}

// Each step jumps to the second after the last star's end. Both limits are included, so an hourly
// place gives four stars for a span of three hours, and equal limits give one star per place.
std::vector<Star> Sky::stars(std::int64_t from, std::int64_t until) const {
    std::vector<Star> stars;
    for (auto& entry : _rules.list("skies"))
        for (auto type : {Star::System, Star::Manual})
            for (int place = 0; place < std::ssize(listAt(entry.as_object(), nameOf(type))); ++place)
                for (auto time = from; time <= until; time = stars.back().to + 1)
                    stars.push_back(shining(entry.as_object(), type, place, time));
    return stars;
}

// Friends are always at it: every few hours they begin with another star, and others come to help them.
std::optional<FriendsStar> Sky::starOf(const Account& account, int friendId, std::int64_t now) const {
    constexpr std::int64_t time = 3 * hour;
    if (!account.isFriend(friendId)) return {};
    // The shift lets friends begin at different moments; begin is the start of the round that
    // contains now.
    std::int64_t shift = friendId % 1000 * 531, number = (now + shift) / time, begin = number * time - shift;
    auto& skies = _rules.list("skies");
    if (skies.empty()) return {};
    std::minstd_rand chance(static_cast<unsigned>(number + friendId));
    chance.discard(3);
    FriendsStar found;
    found.account = friendId;
    found.id = static_cast<int>(number % 1000000 * 1000) + friendId % 1000;
    if (found.id == account.friends.at(friendId).helped) return {}; // nobody helps twice
    // The draws from here on must keep their number and order, since listing and joining both
    // repeat them and have to see the same star.
    auto& sky = skies[chance() % skies.size()].as_object();
    // Taken as of the beginning of the round, so the star itself may have faded by now while the
    // friend is still at it.
    found.star = shining(sky, Star::System, static_cast<int>(chance() % listAt(sky, "system").size()), begin);
    found.invites = chance() % 4 == 0;
    found.known = chance() % 2 == 0;
    // Helpers grow with time: halfway through, a factor of 4 gives 1 + 5400 * 4 / 10800 = 3
    // players.
    found.count = std::min<int>(mostTogether, 1 + static_cast<int>((now - begin) * (chance() % 5) / time));
    found.end = begin + time;
    found.newEnd = endWithOneMore(found.end, now, static_cast<std::size_t>(found.count));
    return found;
}

std::vector<FriendsStar> Sky::friendsStars(const Account& account, bool invites, std::int64_t now) const {
    std::vector<FriendsStar> all;
    for (auto& [id, friendship] : account.friends)
        if (auto found = starOf(account, id, now);
            found && found->invites == invites && found->count < static_cast<int>(mostTogether))
            all.push_back(*found);
    return all;
}

void Sky::pass(Account& account, std::int64_t now) const {
    constexpr std::size_t remembered = 50; // for a while also those that have faded: the device's clock may be ahead
    if (account.stars.size() > remembered)
        std::erase_if(account.stars, [&](auto& known) {
            auto star = this->star(known.first);
            // A star may fade while it is being gathered, and its entry is kept until that is
            // over.
            bool gathered = account.extraction && account.extraction->star == known.first;
            return !star || (star->to < now && !gathered);
        });
    if (!account.extraction) return;
    auto& extraction = *account.extraction;
    // Each arrival shortens what the earlier ones left, so they have to be taken in order of time.
    std::ranges::sort(extraction.coming, {}, &Account::Extraction::Arrival::at);
    for (auto& [friendId, at] : extraction.coming) {
        // Who would come only at or after the end is too late, even if that moment has passed.
        if (at > now || at >= extraction.end) break;
        if (extraction.partners.size() + 1 >= mostTogether || std::ranges::count(extraction.partners, friendId) > 0 ||
            !account.isFriend(friendId)) // they have parted meanwhile
            continue;
        extraction.partners.push_back(friendId);
        // The partners now include the newcomer but not the player, so their number is that of the
        // players before.
        extraction.end = endWithOneMore(extraction.end, at, extraction.partners.size());
    }
    // Drops also those who were passed over, so nobody is considered twice.
    std::erase_if(extraction.coming, [&](auto& arrival) { return arrival.at <= now; });
    if (extraction.end > now) return;
    if (auto star = this->star(extraction.star))
        account.extractionMail = Rules::addMail(account, {{"title", "[[message_star_title]]"},
                                                          {"content", "[[message_star_content]]"},
                                                          {"reward", objectAt(*star->kind, "reward")}});
    // Comes after the letter, because the local reference points into what is reset here. A star
    // that can't be found any more brings no letter but still ends and counts.
    account.extraction.reset();
    ++account.done["star"];
}
