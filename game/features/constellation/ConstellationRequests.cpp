#include "game/features/constellation/ConstellationRequests.h"

#include "game/model/Entries.h"

Request<std::string> ActionGetHoroscopeInfo() {
    return {ActionName::ACTION_GET_HOROSCOPE_INFO, {{"i", R"({"uz":[]})"}}, [](const Dict& reply) {
                std::string description;
                readOptional(objectAt(objectAt(reply, "i"), "uz"), "description", description);
                return description;
            }};
}
