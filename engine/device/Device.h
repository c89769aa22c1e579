#pragma once
#include <filesystem>
#include <string>

// Facts about the machine that the game runs on. The app fills them in before anybody asks.
struct Device {
    std::string id = "test-device"; // stable, and another one on every machine
    std::string model = "Desktop", system = "Linux", graphics;
    std::filesystem::path data; // where the game keeps its files

    static Device desktop(const std::filesystem::path& data); // this one; its id is kept in the folder
};
