/*
 * Runs the call on destruction and logs standard exceptions, which would otherwise end the
 * program.
 */
#include "engine/base/AtEnd.h"

#include "engine/base/Log.h"

AtEnd::~AtEnd() {
    try {
        _call();
    } catch (const std::exception& error) {
        logError("{}", error.what());
    }
}
