/*
 * Fills the list of ways to obtain a hero. The list node turns the keys of a hero's source
 * dictionary into rows from the UI pool, and each row looks its key up in one table of texts,
 * icons, screens and tutorial steps. From that the row decides whether the place is known, whether
 * the go button appears and whether it can be pressed, and it keeps the way there as a callback.
 * Pressing the button closes the popups first and runs the callback after.
 */
#include "game/heroes/UI_HeroObtainNode.h"

#include "engine/text/TextStore.h"
#include "game/core/ObjectExtensions.h"
#include "game/hub/LobbySceneController.h"
#include "game/hub/MissionRoad.h"
#include "game/model/LocalSettingData.h"
#include "game/model/ThemeHelper.h"
#include "game/model/Tuto_Data.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"

#include <fmt/format.h>

COMPONENT(UI_HeroObtainNode)
COMPONENT(UI_ObtainNode)

namespace {
// What a source looks like, and which screen leads there once the tutorial has come so far
struct Source {
    // `key` is matched against the keys of a hero's sourceDict. An empty `screen` means that no go
    // button is shown.
    std::string_view key, text, sign, screen;
    int tutorialStep = Tuto_Step::NOT_START;
    int tab = -1; // of that screen, on whichever he was; -1: it has none
};
constexpr Source sources[] = {
    {"hero_summon_random", "[[common_hero_summon]]", "nav_summon", "HeroSummonLayer", Tuto_Step::NOT_START, 0},
    {"map", "[[common_story]]", "nav_missions", "MainMissionLayerV2"},
    {"theme", "[[common_timelimit_mission]]", "nav_event", "MainMissionLayerV2", Tuto_Step::Finished_STAGE_BATTLE},
    {"star_extract", "[[common_star_notification]]", "nav_sky", "ConstellationLayer",
     Tuto_Step::Finished_STAR_EXTRACTION_SINGLE | Tuto_Step::Finished_STAR_EXTRACTION_GROUP},
    {"shop_product", "[[shop_tab7]]", "nav_shop", "Shop2Layer"},
    {"payment_product", "[[common_direct_buy]]", "nav_shop", "Shop2Layer"},
    {"hero_summon_specific", "[[common_hero_chip]]", "nav_bag", "ItemInventoryLayer", Tuto_Step::Finished_FIRST_DRAW,
     0},
    {"hero_evolve", "[[common_evolve]]", "nav_evolve", ""},
    {"hero_merge", "[[common_merge]]", "nav_merge", ""}};
} // namespace

void UI_HeroObtainNode::init(const HeroData& heroData) {
    PoolHelper::DespawnChildren(PoolType::UI, bGrid->object());
    for (auto& [key, value] : heroData.sourceDict) {
        std::string_view source = key;
        // These three carry an array of ids and get one row for each: "map" with ids 3 and 7 makes
        // two rows. A value that is no array makes none. Any other key makes a single row with id
        // 0.
        bool listed = source == "hero_summon_random" || source == "map" || source == "theme";
        if (!listed)
            addRow(source, 0);
        else if (value.is_array())
            for (auto& id : value.get_array()) addRow(source, ObjectExtensions::ToInt(id));
    }
    constexpr std::size_t minNode = 4;
    // The filling goes by the number of keys in the dictionary: one key adds three empty rows,
    // four or more add none.
    for (auto rows = heroData.sourceDict.size(); rows < minNode; ++rows) addRow("", 0);
    bGrid->Reposition();
    scrollView->toStart();
}

void UI_HeroObtainNode::addRow(std::string_view source, int id) {
    // UI_ObtainNode::init dereferences the theme it looks up without a test, so an id missing from
    // themeList must be stopped here.
    if (source == "theme" && !LocalSettingData::current()->themeList.find(id)) return;
    PoolHelper::Spawn<UI_ObtainNode>(PoolType::UI, "UI_ObtainNode", &bGrid->object()).init(source, id);
}

void UI_ObtainNode::init(std::string_view key, int id) {
    auto source = std::ranges::find(sources, key, &Source::key);
    auto settings = LocalSettingData::current();
    auto map = key == "map" ? settings->mapList.find(id) : nullptr;
    // A map needs both its table entry and its own data; with an id that mapList lacks, the row is
    // treated like an unknown key.
    bool known = source != std::end(sources) && (key != "map" || map);
    lockContainer->setActive(!known && !key.empty()); // a place that nobody can name
    object().component<Sprite>()->setAlpha(known ? 1 : 0.5f);
    sign->object().setActive(known);
    // `known` has to be tested first, because for an unknown key `source` is the end of the table
    // and must not be read.
    goButton->object().setActive(known && !source->screen.empty() &&
                                 Tuto_Data::current()->IsFinishedTutor(source->tutorialStep) &&
                                 LobbySceneController::GetInstance().mayLeave());
    descriptionLabel->setText(known ? localised(source->text) : "");
    if (!known) return;

    sign->setSprite(source->sign);
    // The captured views point at literals in the constant table, so they outlive this row. Tab 0
    // is passed on as tabIdx 0, while -1 passes an empty Dict.
    _go = [screen = source->screen, tab = source->tab] {
        LobbySceneController::GetInstance().open(screen, tab < 0 ? Dict() : Dict{{"tabIdx", tab}});
    };
    std::string_view closed; // why nobody gets there now
    if (map) {
        descriptionLabel->setText(fmt::format("{} {}", localised(source->text), localised(map->name)));
        // Replaces the general way set above; the theme id is copied, so the callback doesn't
        // depend on the map entry.
        _go = [theme = map->theme_id] { MissionRoad::openTheme(MissionThemeType::None, theme); };
        if (!ThemeHelper::checkMapAvailable(*map)) closed = "[[common_not_open]]";
    }
    if (key == "theme") {
        auto theme = settings->themeList.find(id);
        descriptionLabel->setText(fmt::format("{} - {}", localised(source->text), localised(theme->name)));
        _go = [type = theme->missionThemeType] { MissionRoad::openMissions(type); };
        if (!MissionRoad::validThemeWithLockCheck(id)) closed = "[[common_event_only]]";
    }
    goLabel->setText(localised(closed.empty() ? "[[common_go_button]]" : closed));
    // A closed place keeps its button visible, but the label gives the reason and the button takes
    // no touch. Maps and themes leave through MissionRoad, yet their screen must be found here
    // too.
    goButton->setTouchable(closed.empty() && ScreenType::find(source->screen));
}

void UI_ObtainNode::onGoClick() {
    auto go = _go; // the popup takes this row along
    PopupZManager::CloseAllPopups(true);
    // Calling an empty std::function would throw, hence the test.
    if (go) go();
}
