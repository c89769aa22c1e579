#pragma once
#include <string>
#include <string_view>

// The templates that are there by name: those that came with the game, and what is added while it runs, such as the
// effects of downloaded bundles. The first template of a name stays.
namespace TemplateZManager {
bool hasTemplate(std::string_view name);
void addTemplate(std::string_view name, std::string_view source); // logs what is wrong with it
} // namespace TemplateZManager
