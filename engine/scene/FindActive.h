#pragma once
#include "engine/scene/Object.h"

// The first active object of a path below another: "ShopLayer/buyButton". Each name may stand anywhere below the one
// before it.
Object* findActive(const Object& above, std::string_view path);
