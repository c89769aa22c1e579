#pragma once
#include "game/model/StarData.h"

#include <set>

// Whom the player has seen arriving at his extraction. Once he has seen anybody, nobody else makes an entrance.
class SeenPartners {
public:
    explicit SeenPartners(const UserStarExtract& extraction);
    bool knowsAnybody() const;
    void add(int accountId);
    void save();

private:
    UserStarExtract _extraction;
    std::vector<int> _seen;
    bool _changed = false;
};
