#include "engine/device/Device.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <fcntl.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <fstream>
#include <random>

namespace {
// Empty unless it is whole. The copy says it twice, so it can tell a wrong letter by itself.
std::string readId(const std::filesystem::path& file, bool isCopy) {
    std::string id, again;
    std::ifstream text(file);
    text >> id;
    if (isCopy) text >> again;
    bool whole = id.size() == 32 && id.find_first_not_of("0123456789abcdef") == id.npos && (!isCopy || id == again);
    return whole ? id : std::string();
}

// At once: after a power failure an empty file would make the player somebody else.
void writeDown(const std::filesystem::path& file, const std::string& text) {
    std::ofstream(file) << text;
    int written = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (written < 0) return;
    fsync(written);
    close(written);
}
} // namespace

Device Device::desktop(const std::filesystem::path& data) {
    Device device;
    device.data = data;
    utsname names{};
    if (uname(&names) == 0) {
        device.model = names.machine;
        device.system = std::string(names.sysname) + " " + names.release;
    }
    if (SDL_GL_GetCurrentContext()) device.graphics = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    std::filesystem::create_directories(data);
    auto file = data / "device", copy = data / "device.copy"; // they decide who the player is
    device.id = readId(copy, true);
    if (device.id.empty()) device.id = readId(file, false);
    std::random_device chance;
    while (device.id.size() < 32) device.id += "0123456789abcdef"[chance() % 16];
    if (readId(file, false) != device.id) writeDown(file, device.id);
    if (readId(copy, true) != device.id) writeDown(copy, device.id + ' ' + device.id);
    return device;
}
