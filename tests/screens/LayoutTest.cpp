/*
 * Checks content and sources against each other without playing the game. Gallery installs the
 * packed bundles and makes the templates one at a time, so that pictures, links and layout can be
 * examined on real objects. Other checks search source files with regular expressions for text
 * keys and screen names. Faults are gathered first and reported together, each with the place
 * where it was found. The source folders are relative paths, so the working directory must hold
 * content, game and server.
 */
#include "engine/assets/AssetLoader.h"
#include "engine/assets/Atlases.h"
#include "engine/data/Sources.h"
#include "engine/template/Templates.h"
#include "engine/text/Fonts.h"
#include "engine/text/SystemFonts.h"
#include "engine/text/TextStore.h"
#include "engine/ui/Sprite.h"
#include "game/core/WholeFile.h"
#include "game/hub/LobbyScreen.h"
#include "game/hub/ScreenLink.h"
#include "game/net/LocalizationHelper.h"
#include "game/ui/UIRoot.h"
#include "tests/screens/ScreenCheck.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <regex>

namespace fs = std::filesystem;

namespace {
// Each fault becomes a failure of its own, and none of them stops the test. The set has already
// sorted them and dropped repeats.
void report(const std::set<std::string>& faults) {
    for (auto& fault : faults) ADD_FAILURE() << fault;
}
// The names in code like {{"theme", id}, {"kind", 2}}; whether the values fit, only the running game knows.
Dict namedAt(std::string_view code) {
    // The values stay null, as only the names can be read from code.
    Dict names;
    int depth = 0;
    for (std::size_t at = 0; at < code.size(); ++at) {
        // A name follows a brace that opens the second level. In {{"theme", id}, {"kind", 2}} the
        // depth goes 1, 2 (theme), 1, 2 (kind), 1, 0, which gives both names.
        if (code[at] == '{' && ++depth == 2 && code[at + 1] == '"')
            names[code.substr(at + 2, code.find('"', at + 2) - at - 2)] = nullptr;
        if (code[at] == '}') --depth;
        // Ends at the brace that closes the first one. If the code doesn't begin with a brace, the
        // depth is still 0 and the result is empty, which means a screen named without values.
        if (depth == 0) break;
    }
    return names;
}

struct Gallery : testing::Test {
    World world;
    Gallery() {
        addSystemFonts(world.service<Fonts>());
        UIRoot::GetInstance();
        installAssets(world, *Bundle::open(PACKED_CONTENT "/builtin.bundle"));
        // The order in which a directory is read is not fixed, so the bundles must not depend on
        // one another's order here.
        for (auto& file : fs::directory_iterator(PACKED_CONTENT "/bundles")) installAssets(world, *Bundle::open(file));
    }
    // Makes each template in turn, shows it to look, and destroys it. The step lets the world
    // finish the removal before the next one comes. The try stands inside the loop, so a template
    // that can't be made alone is skipped and the others still get their turn.
    template <class Look> void each(Look&& look) {
        auto& templates = world.service<Templates>();
        for (auto& name : templates.names()) try {
                auto& made = templates.create(name, UIRoot::GetInstance().scene());
                look(name, made);
                made.destroy();
                world.step();
            } catch (const TemplateError&) { // part of a screen whose operations it calls
            }
    }
};
} // namespace

TEST_F(Gallery, EveryPictureAndScreenThatATemplateNamesExists) {
    std::set<std::string> missing;
    each([&](const std::string& name, Object& made) {
        for (auto* sprite : made.componentsBelow<Sprite>()) {
            auto atlas = world.service<Atlases>().find(sprite->atlasName());
            // A sprite without a picture name is allowed. With a name, both the atlas and the
            // picture in it must exist.
            if (!sprite->spriteName().empty() && (!atlas || !atlas->find(sprite->spriteName())))
                missing.insert(fmt::format("{}: no picture {}/{}", name, sprite->atlasName(), sprite->spriteName()));
        }
        for (auto* link : made.componentsBelow<ScreenLink>()) {
            std::string problem = "no such screen";
            // The text starts as the fault for an unknown screen. A known one clears it, and info
            // then writes what is wrong with the link's values, if anything.
            if (auto* type = ScreenType::find(link->screen)) problem.clear(), type->info(link->values, problem);
            if (!problem.empty()) missing.insert(fmt::format("{} to {}: {}", name, link->screen, problem));
        }
    });
    report(missing);
}

TEST(Texts, EveryKeyOfTheGameExists) {
    // Finds words in double brackets. C++ attributes look the same, so four of them are excluded.
    // A key put together with {} does not match, because braces are no word characters, and so
    // goes unchecked.
    std::regex key(R"(\[\[(?!nodiscard|noreturn|maybe_unused|fallthrough)\w+\]\])"); // no attributes of functions
    for (auto* language : {"en", "zh-Hant"}) {
        auto texts = LocalizationHelper::readSources(fmt::format("content/texts/{}", language));
        std::set<std::string> missing;
        for (std::string folder : {"content/templates", "game", "server"})
            for (auto& file : fs::recursive_directory_iterator(folder)) {
                if (!file.is_regular_file()) continue;
                std::string text = *readWholeFile(file);
                for (std::sregex_iterator at(text.begin(), text.end(), key), end; at != end; ++at)
                    if (!texts.contains(at->str()))
                        missing.insert(fmt::format("{}: {} has no {}", file.path().string(), language, at->str()));
            }
        report(missing);
    }
}

TEST_F(Gallery, EveryScreenThatTheCodeNamesExistsAndKnowsItsValues) {
    std::set<std::string> faults;
    auto templates = world.service<Templates>().names();
    // Takes a quoted word ending in Layer, along with a comma and spaces after it. What follows
    // the match then begins right at the braces of the values, where namedAt expects them.
    std::regex named(R"re("(\w+Layer)"(?:,\s*)?)re");
    for (auto& file : fs::recursive_directory_iterator("game")) {
        if (file.path().extension() != ".cpp") continue;
        std::string text = *readWholeFile(file);
        for (std::sregex_iterator at(text.begin(), text.end(), named), end; at != end; ++at) {
            std::string screen = at->str(1), problem;
            // A registered screen is asked whether it knows the names. Any other name must at
            // least be a template.
            if (auto* type = ScreenType::find(screen))
                type->info(namedAt(std::string_view(text).substr(at->position() + at->length())), problem);
            else if (std::ranges::find(templates, screen) == templates.end())
                problem = "no such screen";
            // Wrong values are forgiven because namedAt gives null for each of them; an unknown or
            // lacking name still counts.
            if (!problem.empty() && !problem.starts_with("a wrong value"))
                faults.insert(fmt::format("{} to {}: {}", file.path().string(), screen, problem));
        }
    }
    report(faults);
}

// As they stand in their files, with the longest examples that their authors gave them
TEST_F(Gallery, ScreensCanBeReadAndTouched) {
    for (std::string language : {"en", "zh-Hant"}) {
        auto& store = world.service<TextStore>();
        // Here the texts go straight into the store, key by key, and the templates are made anew
        // for each language.
        store.setLanguage(language);
        for (auto& [key, text] : LocalizationHelper::readSources(fmt::format("content/texts/{}", language)))
            store.set(language, key, text);
        std::set<std::string> faults;
        each([&](const std::string& name, Object& made) {
            // Just whole screens are checked; smaller parts have no sense of their own outside the
            // screen they belong to.
            if (!std::regex_search(name, std::regex("Layer$|Popup$|Page$|Tab$"))) return;
            // Some templates start hidden, so they are switched on and given a step before they
            // are measured.
            made.setActive(true);
            world.step();
            for (auto& fault : ScreenCheck(made).faults) faults.insert(language + " " + fault);
        });
        report(faults);
    }
}
