#include "engine/template/Templates.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

#include <fstream>

// Every screen, popup and effect can be made: its components, members and operations exist and all are bound.
TEST(Content, EveryTemplateFits) {
    World world;
    auto& templates = world.service<Templates>();
    for (auto* folder : {"content/templates", "content/effects"})
        for (auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            std::stringstream text;
            text << std::ifstream(file.path()).rdbuf();
            EXPECT_NO_THROW(templates.add(text.str(), file.path().filename().string())) << file.path();
        }
    ASSERT_GT(templates.names().size(), 50u);
    for (auto& name : templates.names()) try {
            templates.create(name, world.root()).destroy();
            world.step();
        } catch (const TemplateError& error) {
            ADD_FAILURE() << error.what();
        }
}
