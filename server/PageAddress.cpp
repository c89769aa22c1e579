#include "server/PageAddress.h"

#include <fmt/format.h>

std::string pageAddress(const std::filesystem::path& file) {
    std::string address = "file://";
    for (char letter : std::filesystem::absolute(file).string())
        if (std::isalnum(static_cast<unsigned char>(letter)) ||
            std::string_view("/._-").find(letter) != std::string::npos)
            address += letter;
        else
            address += fmt::format("%{:02X}", static_cast<unsigned char>(letter));
    return address;
}
