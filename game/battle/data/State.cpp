/*
 * Turns a numeric status code into its type, with a fallback.
 */
#include "game/battle/data/State.h"

#include "engine/base/Log.h"

State::StateType State::intCodeToStateType(int code) {
    if (auto type = enumFromCode<StateType>(code)) return *type;
    logError("Inacceptable int code!!!!");
    return Angry;
}
