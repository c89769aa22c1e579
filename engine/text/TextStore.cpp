#include "engine/text/TextStore.h"

#include "engine/scene/World.h"

std::string localised(std::string_view key) {
    return World::current().service<TextStore>().get(key);
}
