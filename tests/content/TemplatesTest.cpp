#include "engine/template/Templates.h"
#include "engine/assets/Bundle.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

// Every screen, popup and effect can be made: its components, members and operations exist and all are bound.
TEST(Content, EveryTemplateFits) {
    World world;
    auto& templates = world.service<Templates>();
    auto bundle = Bundle::open(PACKED_CONTENT "/builtin.bundle");
    ASSERT_TRUE(bundle);
    for (auto& name : bundle->names()) {
        if (bundle->kind(name) != "template") continue;
        auto text = bundle->read(name).value();
        EXPECT_NO_THROW(templates.add({reinterpret_cast<const char*>(text.data()), text.size()}, name)) << name;
    }
    ASSERT_GT(templates.names().size(), 50u);
    for (auto& name : templates.names()) try {
            templates.create(name, world.root()).destroy();
            world.step();
        } catch (const TemplateError& error) {
            ADD_FAILURE() << error.what();
        }
}
