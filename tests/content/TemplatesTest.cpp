#include "engine/template/Templates.h"
#include "engine/assets/Bundle.h"
#include "engine/scene/World.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

// Every screen, popup and effect can be made: its components, members and operations exist and all are bound.
TEST(Content, EveryTemplateFits) {
    World world;
    auto& templates = world.service<Templates>();
    auto bundle = Bundle::open(PACKED_CONTENT "/builtin.bundle");
    ASSERT_TRUE(bundle);
    std::string all;
    for (auto& name : bundle->names()) {
        if (bundle->kind(name) != "template") continue;
        auto text = bundle->read(name).value();
        all.append(text.begin(), text.end());
        EXPECT_NO_THROW(templates.add({reinterpret_cast<const char*>(text.data()), text.size()}, name)) << name;
    }
    ASSERT_GT(templates.names().size(), 50u);
    auto isPart = [&](const std::string& name) { // another one uses it, and may have the operations that it calls
        std::string word = '"' + name + '"';
        return all.find(word) != all.rfind(word);
    };
    for (auto& name : templates.names()) try {
            templates.create(name, world.root()).destroy();
            world.step();
        } catch (const TemplateError& error) {
            bool missesOperation = std::string_view(error.what()).find("no operation") != std::string_view::npos;
            if (!missesOperation || !isPart(name)) ADD_FAILURE() << error.what();
        }

    // Whoever makes something from a template that is missing would throw.
    int named = 0;
    for (auto& file : std::filesystem::recursive_directory_iterator("game")) {
        if (file.path().extension() != ".cpp") continue;
        std::ifstream source(file.path());
        std::string code(std::istreambuf_iterator<char>(source), {});
        for (std::string_view call : {"Spawn<", "Create<", "ShowPopUp<", "fillRows<"})
            for (auto at = code.find(call); at != code.npos; at = code.find(call, at + 1)) {
                auto from = code.find('"', at) + 1;
                if (from == 0 || from > code.find(';', at)) continue; // another one names it
                auto name = code.substr(from, code.find('"', from) - from);
                EXPECT_TRUE(templates.has(name)) << name << " in " << file.path();
                ++named;
            }
    }
    EXPECT_GT(named, 100);
}
