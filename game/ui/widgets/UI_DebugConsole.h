#pragma once
#include "engine/ui/Label.h"

// A console on the screen, into which battles and downloads write what they do. The one registered last gets the lines.
class UI_DebugConsole : public Component {
public:
    static void regDebugConsole(UI_DebugConsole* console);
    static void updateConsoleWithString(std::string_view line); // lost if there is no console

    void updateConsole(std::string_view line);
    void clearDebugConsole();
    void onHideDebugConsoleBtnClick() { object().setActive(false); }

    Ref<Label> consoleLabel;
    FIELDS(UI_DebugConsole, NoFields, consoleLabel)
    OPERATIONS(UI_DebugConsole, NoOperations, onHideDebugConsoleBtnClick, clearDebugConsole)
};
