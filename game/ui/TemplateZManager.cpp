/*
 * Adds templates to the world's service by name while the game runs; a known name is left alone,
 * and a TemplateError is logged instead of passed on.
 */
#include "game/ui/TemplateZManager.h"

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "engine/template/Templates.h"

bool TemplateZManager::hasTemplate(std::string_view name) {
    return World::current().service<Templates>().has(name);
}

void TemplateZManager::addTemplate(std::string_view name, std::string_view source) {
    if (hasTemplate(name)) return;
    try {
        World::current().service<Templates>().add(source, std::string(name));
    } catch (const TemplateError& error) {
        logError("{}", error.what());
    }
}
