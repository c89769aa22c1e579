#include "engine/device/Device.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <sys/utsname.h>

#include <fstream>
#include <random>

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
    auto file = data / "device";
    if (!(std::ifstream(file) >> device.id) || device.id.empty()) {
        std::random_device chance;
        device.id.clear();
        for (int i = 0; i < 32; ++i) device.id += "0123456789abcdef"[chance() % 16];
        std::ofstream(file) << device.id;
    }
    return device;
}
