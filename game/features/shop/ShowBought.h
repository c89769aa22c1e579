#pragma once
#include "game/purchases/Purchase.h"

// After a purchase for money: shows what it brought, then presents who has come with it. What costs crystals or coins
// was shown already.
Routine showBought(Purchase purchase, std::shared_ptr<const IProduct> product);
