/*
 * Appends lines to a label and drops the oldest text once it grows too long. The static entry
 * passes its line to the console registered in the current world.
 */
#include "game/ui/widgets/UI_DebugConsole.h"

#include "engine/scene/World.h"
#include "engine/text/Utf8.h"

COMPONENT(UI_DebugConsole)

namespace {
struct RegisteredConsole {
    Ref<UI_DebugConsole> console;
};
constexpr std::size_t limit = 16000; // characters
} // namespace

void UI_DebugConsole::regDebugConsole(UI_DebugConsole* console) {
    World::current().service<RegisteredConsole>().console = console;
}

void UI_DebugConsole::updateConsoleWithString(std::string_view line) {
    if (auto* console = World::current().service<RegisteredConsole>().console.get()) console->updateConsole(line);
}

void UI_DebugConsole::updateConsole(std::string_view line) {
    std::string text = consoleLabel->text();
    std::size_t before = characterCount(text), added = characterCount(line);
    // With 15990 characters there and 30 to come, the first 20 go. Cutting by whole characters
    // never splits one of several bytes, and the check on `added` keeps the cut within the old
    // text.
    if (added <= limit && before + added > limit) text.erase(0, firstCharacters(text, before + added - limit).size());
    consoleLabel->setText(text + std::string(line) + "\n");
}

void UI_DebugConsole::clearDebugConsole() {
    consoleLabel->setText({});
}
