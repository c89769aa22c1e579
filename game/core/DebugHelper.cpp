/*
 * Puts a sink in front of the log's present one, which still gets each line at once, while the
 * signal and the report wait for the world's posted calls.
 */
#include "game/core/DebugHelper.h"

#include "engine/device/Reporting.h"

DebugHelper::DebugHelper() {
    World& world = World::current();
    // Setting an empty sink is the way to get hold of the old one.
    _before = setLogSink({});
    setLogSink([this, &world](LogLevel level, std::string_view text) {
        _before(level, text);
        bool reports = level == LogLevel::Error && !_reporting; // what reporting itself logs would go round for ever
        world.post([this, reports, message = std::string(text)] {
            logged(message);
            if (!reports) return;
            _reporting = true;
            Reporting::GetInstance().event("Debug", "Debug Error", message, 0);
            _reporting = false;
        });
    });
}
