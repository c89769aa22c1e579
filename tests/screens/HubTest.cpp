#include "game/hub/LobbySceneController.h"
#include "game/ui/DialogPopup.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/UIRoot.h"
#include "server/RichPlayer.h"
#include "tests/PlayerTest.h"
#include "tests/screens/ScreenCheck.h"

#include <random>

namespace {
// Somebody who owns everything, in front of every screen that the hub knows
struct HubScreens : PlayerTest {
    static LobbySceneController& hub() { return LobbySceneController::GetInstance(); }
    HubScreens() {
        change(makeRich);
        restart();
        if (!shots) addSystemFonts(world.service<Fonts>());
        for (auto& map : LocalSettingData::current()->mapList)
            UserDefaultZManager::GetInstance().Save(true, std::to_string(map->map_id), FileType::MapCompletion);
    }
    static Dict examples(std::string_view screen) { // for those that show nothing without
        if (screen == "StageLayer") return {{"theme_id", 1}};
        if (screen == "MissionDetailLayer" || screen == "FriendDetailLayer") return {{"map_id", 1}};
        return {};
    }
    bool isThere(std::string_view screen) {
        auto* layer = LayerController::GetInstance().getCurrentLayer();
        return layer && layer->object().name == screen && layer->getLayerState() == Layer::LayerState::STATIC;
    }
    void closeAll() {
        DialogPopup::CloseDialog();
        PopupZManager::CloseAllPopups(false);
        world.run(0.5);
    }
};
} // namespace

TEST_F(HubScreens, EachOpensCanBeReadAndTouchedAndLeft) {
    std::set<std::string> faults;
    for (std::string language : {"en", "zh-Hant"}) {
        auto& texts = world.service<TextStore>();
        texts.setLanguage(language);
        for (auto& file : std::filesystem::directory_iterator("content/texts/" + language))
            for (auto& [key, text] : Dict(parseSource(*readWholeFile(file)).as_object()))
                texts.set(language, fmt::format("[[{}_{}]]", file.path().stem().string(), std::string_view(key)),
                          std::string(text.as_string()));
        for (auto* type : ScreenType::all()) {
            std::string name(type->name);
            SCOPED_TRACE(name);
            hub().push(name, examples(name));
            auto& layers = LayerController::GetInstance();
            EXPECT_TRUE(world.runUntil([&] { return layers.isAllLayerStaticOrHidden(); }, 10));
            EXPECT_TRUE(isThere(name) || name == "DrawDailyRewardLayer") << "which goes when there is nothing to draw";
            world.run(1);
            shot(name + "-" + language);
            if (auto* layer = LayerController::GetInstance().getCurrentLayer())
                for (auto& fault : ScreenCheck(layer->object()).faults) faults.insert(language + " " + fault);
            closeAll();
        }
    }
    for (auto& fault : faults) ADD_FAILURE() << fault;
}
