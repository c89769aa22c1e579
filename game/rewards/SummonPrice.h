#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/model/Price.h"
#include "game/model/SummonData.h"
#include "game/model/UserItem.h"

// What a summon at a banner takes from this player now. It is worked out here alone: buttons, question, balance and
// request all read it.
struct SummonPrice {
    enum class Kind { None, Free, Ticket, Credit, Items }; // None: the banner sells no such summon
    Kind kind = Kind::None;
    int amount = 0;
    ItemPtr item; // what is paid with, unless it's credit

    // What the player could pay with, and when his next free summon is due
    struct Purse {
        UserItemList items;
        std::int64_t freeFrom = 0, now = 0;
        static Purse current();
    };
    static SummonPrice of(const SummonPromoData& banner, bool eleven, const Purse& purse = Purse::current());

    Price price() const; // what leaves the account
    std::string text() const;
    void showSign(Sprite& sprite) const;
    bool operator==(const SummonPrice&) const = default;
};

// A button that summons, with its price. It is off if the banner has none, or if it takes things that the player lacks;
// who lacks credit may tap it, and is offered some.
class UI_SummonButton : public Component {
public:
    void init(const SummonPrice& price, std::string_view title);
    Button& button() const { return *object().component<Button>(); }

    Ref<Label> caption, amount;
    Ref<Sprite> sign;
    FIELDS(UI_SummonButton, NoFields, caption, amount, sign)
};
