/*
 * Lets the player choose a recipe, fill its places with heroes of his own and merge them into a
 * new one. SetMergeData builds one node for each hero needed, and the nodes are then the sole
 * record of who is chosen: merged, isFree and CheckMergeState read them. CheckMergeState must
 * follow each change of a place, as it derives the preview, the step, the reason and the button
 * from them. After a confirmation, merge sends the ids to the server and goes on to the combine
 * scene.
 */
#include "game/features/growth/HeroMergeLayer.h"

#include "engine/text/TextStore.h"
#include "game/core/DatabaseZManager.h"
#include "game/core/ObjectExtensions.h"
#include "game/core/Texts.h"
#include "game/features/growth/GrowthPage.h"
#include "game/heroes/Farewell.h"
#include "game/heroes/HeroChanges.h"
#include "game/heroes/HeroPickers.h"
#include "game/hub/LobbySceneController.h"
#include "game/model/HeroRequests.h"
#include "game/model/LocalSettingData.h"
#include "game/model/Tuto_Data.h"
#include "game/model/User.h"
#include "game/net/ServerConnection.h"
#include "game/ui/FXLManager.h"
#include "game/ui/GeneralImagePopupController.h"
#include "game/ui/PoolHelper.h"
#include "game/ui/PopupZManager.h"
#include "game/ui/SoundZManager.h"
#include "game/ui/TipsPopupController.h"

#include <fmt/format.h>

COMPONENT(HeroMergeLayer)
LOBBY_SCREEN(HeroMergeLayer, {.feature = "hero_merge", .background = BGTag::StageMap, .backButton = false})

namespace {
glm::vec2 placeOf(std::size_t slot, std::size_t slots) {
    static const std::vector<std::vector<glm::vec2>> places = {
        {{0, 368}},
        {{-370, 20}, {370, 20}},
        {{0, 368}, {-334, -198}, {334, -198}},
        {{0, 368}, {-370, -30}, {0, -408}, {370, -30}},
        {{0, 368}, {-370, 10}, {-220, -402}, {220, -402}, {370, 10}}};
    // The row is chosen by the number of places, so slot 1 of 3 stands at (-334, -198). slots must
    // be at least 1, and with more than five all of them land in the centre.
    return slots <= places.size() ? places[slots - 1][slot] : glm::vec2(0);
}

// While this holds, the list of recipes is narrowed and the picker of results shows no details.
bool mergesForTheFirstTime() {
    return !Tuto_Data::current()->IsFinishedTutor(Tuto_Step::Finished_HERO_MERGE);
}

// Until he has merged once, the player is offered the one hero of his sign.
std::vector<std::shared_ptr<const HeroMergeData>> offeredRecipes() {
    auto recipes = DatabaseZManager::getDataFromDB<HeroMergeData>(QueryEnum::GetHeroMergeList);
    // A recipe without heroes would have no places, and so would count as filled from the start.
    std::erase_if(recipes, [](auto& recipe) { return recipe->requireHeroes.empty(); });
    if (!mergesForTheFirstTime()) return recipes;
    auto settings = LocalSettingData::current();
    auto sign = std::to_string(static_cast<int>(User::current()->horoscrope.type));
    // If the sign has no entry, the list stays whole.
    if (auto* hero = settings->zodiacHeroDict.if_contains(sign))
        std::erase_if(recipes, [&](auto& recipe) { return recipe->hero_id != ObjectExtensions::ToInt(*hero); });
    return recipes;
}
} // namespace

void HeroMergeLayer::onCreated() {
    LobbyScreen::onCreated();
    FXLManager::playGFX("GFX0082", fxContainer);
}

void HeroMergeLayer::init(const LayerInfo& info) {
    // Kept for later: OnShowDone uses the wanted result, SetMergeData the wanted hero of the
    // player's own.
    _wanted = valuesOf<HeroMergeLayerInfo>(info);
}

void HeroMergeLayer::Show() {
    FilterHelper::ResetFilter(FilterHelper::FilterGroup::HeroMergeFrom);
    FilterHelper::SetFilterSettingByGroupId(FilterHelper::FilterGroup::HeroMergeTo,
                                            {ElementMask::ALL_ELEMENTS, SortMode::ID});
    // Clears the places of the last visit before the screen appears.
    SetMergeData(nullptr);
    LobbyScreen::Show();
}

void HeroMergeLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    // Taken out, so it works once. Without a wish, or if the wanted hero isn't offered, the picker
    // opens instead.
    int wanted = std::exchange(_wanted.preSelectedHeroId, 0);
    for (auto& recipe : offeredRecipes())
        if (wanted && recipe->hero_id == wanted) return SetMergeData(recipe);
    OnSelectMerge();
}

void HeroMergeLayer::OnSelectMerge() {
    if (!runsRoutine("pick")) start(selectResult(), "pick");
}

Routine HeroMergeLayer::selectResult() {
    auto recipes = offeredRecipes();
    HeroChoice choice{.title = "[[common_hero_merge_to_select]]",
                      .filterGroup = FilterHelper::FilterGroup::HeroMergeTo,
                      .showsDetail = !mergesForTheFirstTime(),
                      .popup = "HeroMergeToSelectorPopup"};
    for (auto& recipe : recipes) {
        auto data = LocalSettingData::current()->heroDataList.find(recipe->hero_id);
        if (!data) continue;
        // Results are shown at their top level and highest swallow count, as the best they can
        // become.
        auto hero =
            UserHero::CreateDummyHero(recipe->hero_id, data->max_level, LocalSettingData::current()->maxSwallowCount());
        // Recipe 12 becomes hero -12 here and is turned back into 12 after the pick. Two recipes
        // for the same hero thus stay apart.
        hero->userHeroId = -recipe->hero_merge_id; // nobody's, and told from each other
        choice.heroes.push_back(std::move(hero));
    }
    auto picked = co_await PickHero(std::move(choice));
    if (!picked || !*picked) co_return;
    int id = -(*picked)->userHeroId;
    for (auto& recipe : recipes)
        if (recipe->hero_merge_id == id && (!_mergePlan || _mergePlan->hero_merge_id != id)) SetMergeData(recipe);
}

void HeroMergeLayer::SetMergeData(Recipe recipe) {
    _mergePlan = std::move(recipe);
    for (auto& node : _nodes)
        if (node) PoolHelper::QuickDespawn(PoolType::UI, &node->object());
    _nodes.clear();
    std::vector<int> kinds;
    if (_mergePlan)
        for (auto [heroId, count] : _mergePlan->requireHeroes) kinds.insert(kinds.end(), count, heroId);
    for (std::size_t slot = 0; slot < kinds.size(); ++slot) {
        auto& node = PoolHelper::Spawn<UI_HeroMergeNode>(PoolType::UI, "UI_HeroMergeNode", mergeNodeContainer);
        auto place = placeOf(slot, kinds.size());
        node.object().setPosition({place, 0});
        if (place.x > 0) { // it points from outside, where it covers nobody's level
            auto at = node.pointer->position();
            node.pointer->setPosition({-at.x, at.y, at.z});
            node.pointer->setRotation(glm::inverse(node.pointer->rotation()));
        }
        node.object().setScale(1.2f);
        std::vector<UserHeroPtr> owned;
        for (auto& hero : *UserHeroList::current())
            if (hero->heroId == kinds[slot]) owned.push_back(hero);
        // The hero the screen was opened for goes first. If the player has just one of this kind,
        // it is him in any case.
        auto first = std::ranges::find(owned, _wanted.preSelectedUserHeroId, &UserHero::userHeroId);
        if (owned.size() == 1) first = owned.begin();
        // isFree looks at the places filled so far, so one hero can't stand in two. If two of hero
        // 7 are needed and one is owned, the first place takes him and the second stays a dummy.
        bool sure = first != owned.end() && isFree(**first);
        node.init(sure ? *first : UserHero::CreateDummyHero(kinds[slot], 1, 0));
        node.SetDim(!sure);
        if (!owned.empty()) node.notOwnSprite->setActive(false);
        // A tap helps where there is something to choose or to explain: several heroes, or a
        // single one who is locked or in use. A sole free hero stays put.
        if (owned.size() > 1 || (!sure && !owned.empty()))
            node.object().component<TouchArea>()->clicks.add([this, slot] {
                if (!runsRoutine("pick")) start(selectMaterial(slot), "pick");
            });
        // Within the loop, not after it, since the next place must see this one as taken.
        _nodes.emplace_back(&node);
    }
    CheckMergeState();
}

Routine HeroMergeLayer::selectMaterial(std::size_t slot) {
    auto& node = *_nodes[slot];
    // Read before the node is emptied, though the dummy is of the same kind. Emptying comes before
    // merged() is asked below, so the hero who stood here is not marked as in use and can be
    // picked again.
    int heroId = node.userHero()->heroId;
    node.init(UserHero::CreateDummyHero(heroId, 1, 0)); // whoever leaves without a choice empties the place
    node.notOwnSprite->setActive(false);
    node.SetDim(true);
    auto members = UserHeroTeam::GetUserHeroIdsFromTeam();
    HeroChoice choice{.filterGroup = FilterHelper::FilterGroup::HeroMergeFrom,
                      .heroesInUse = {members.begin(), members.end()},
                      .enableLock = true};
    for (int id : merged()) choice.heroesInUse.insert(id); // each of them once
    for (auto& hero : *UserHeroList::current())
        if (hero->heroId == heroId) choice.heroes.push_back(hero);
    if (auto picked = co_await PickHero(std::move(choice)); picked && *picked) {
        _nodes[slot]->init(*picked);
        _nodes[slot]->SetDim(false);
    }
    // Also without a choice, because the place was emptied above.
    CheckMergeState();
}

bool HeroMergeLayer::isFree(const UserHero& hero) const {
    auto members = UserHeroTeam::GetUserHeroIdsFromTeam(), taken = merged();
    // Locked heroes, members of a team and those already placed are not filled in by themselves.
    return !hero.locked && !std::ranges::count(members, hero.userHeroId) && !std::ranges::count(taken, hero.userHeroId);
}

std::vector<int> HeroMergeLayer::merged() const {
    std::vector<int> ids;
    // Dummies are left out, so the number of ids equals the number of nodes exactly when every
    // place is filled.
    for (auto& node : _nodes)
        if (node && node->filled()) ids.push_back(node->userHero()->userHeroId);
    return ids;
}

Price HeroMergeLayer::cost() const {
    Price price;
    if (!_mergePlan) return price;
    price.coin = _mergePlan->cost;
    price.items = {_mergePlan->requireItems.begin(), _mergePlan->requireItems.end()};
    return price;
}

void HeroMergeLayer::CheckMergeState() {
    price->show(cost());
    // From the back, so removing a child doesn't shift those still to be removed.
    for (std::size_t i = talentGrid->object().children().size(); i-- > 0;) talentGrid->object().child(i).destroy();
    auto data = _mergePlan ? LocalSettingData::current()->heroDataList.find(_mergePlan->hero_id) : nullptr;
    // why is what blocks the merge and is empty if nothing does, while what is the text of the
    // step.
    std::string why, what = localised("[[hero_growth_merge_step_1]]");
    if (data) {
        std::vector<MergeMaterial> materials;
        float damage = 0, defence = 0;
        for (auto& node : _nodes) {
            bool free = !node->filled() && std::ranges::any_of(*UserHeroList::current(), [&](auto& hero) {
                return hero->heroId == node->userHero()->heroId && isFree(*hero);
            });
            // Asked before this place writes its own reason, so at most the first open place is
            // pointed at. If that one has no free hero, none is.
            node->pointer->setActive(free && why.empty()); // the next one to choose
            if (!node->filled()) {
                if (why.empty())
                    why = filled(localised(free                               ? "[[hero_growth_merge_step_2]]"
                                           : node->notOwnSprite->activeSelf() ? "[[hero_growth_merge_missing]]"
                                                                              : "[[hero_growth_merge_in_use]]"),
                                 {localised(node->userHero()->heroData->name)});
                continue;
            }
            auto& hero = *node->userHero();
            materials.push_back(MergeMaterial::of(hero));
            // Divided by all places, not by the filled ones, so the preview grows with each
            // choice: two heroes with a rate of 2 in four places give 1 so far, and the full set
            // gives the average.
            damage += hero.damageRate / static_cast<float>(_nodes.size());
            defence += hero.defenseRate / static_cast<float>(_nodes.size());
        }
        // Made from the heroes placed so far, so level and talents are a preview until the last
        // place is filled.
        auto promise = MergedHero::of(*data, materials);
        auto result = UserHero::CreateDummyHero(data->hero_id, promise.level, 0);
        result->damageRate = damage;
        result->defenseRate = defence;
        centerHeroMergeNode->init(result);
        for (int i = 0; i < promise.talentSlots; ++i) {
            auto& icon = talentGrid->object().addChild("talent").add<Sprite>();
            icon.setSize({56, 61});
            auto place = static_cast<std::size_t>(i);
            // Slots beyond the promised talents show a hole: with three slots and two talents the
            // third is empty. A talent missing from the table looks the same.
            auto talent = place < promise.talents.size()
                              ? LocalSettingData::current()->heroTalentDataList.find(promise.talents[place].first)
                              : nullptr;
            icon.setSprite(talent ? HeroTalentData::getTalentRateSpriteName(talent->rate) : "TalentHole");
        }
        // The price matters once every place is filled. Until then the open place is the reason.
        if (why.empty()) why = reasonFor(cost());
        what = why.empty() ? localised("[[hero_growth_merge_step_3]]") : why;
        centerHeroMergeNode->notOwnSprite->setActive(false);
        centerHeroMergeNode->SetDim(!why.empty());
        centerHeroMergeNode->criticalChanceContainer->setActive(!materials.empty());
    } else {
        centerHeroMergeNode->init(nullptr);
        why = localised("[[hero_growth_no_recipe]]");
    }
    step->setText(what);
    // With four places, three filled ones still mean step 2. Step 3 comes with the fourth, even if
    // the price can't be paid yet.
    stepNumber->setText(!data ? "1" : merged().size() < _nodes.size() ? "2" : "3");
    mergeButton->setTouchable(why.empty());
    reason->setActive(!why.empty());
    reasonLabel->setText(why);
}

void HeroMergeLayer::OnStartMerge() {
    // The same conditions as for the button, checked against the present state. The routine's name
    // keeps a second merge from starting beside it.
    if (_mergePlan && merged().size() == _nodes.size() && cost().affordable() && !runsRoutine("merge"))
        start(merge(), "merge");
}

Routine HeroMergeLayer::merge() {
    auto& popup = PopupZManager::Create<GeneralImagePopupController>("GeneralImagePopup");
    popup.popupName = PopupName::POPUP_GENERAL_CONFIRM;
    popup.setTitle(fmt::format("{}: {}", localised("[[common_merge]]"),
                               localised(centerHeroMergeNode->userHero()->heroData->name)));
    popup.setDescription(farewellTo(merged()) + "\n" + localised("[[popup_merge_hero_confirm]]"));
    for (auto& node : _nodes) popup.userHeroList.push_back(node->userHero());
    // Any other answer leaves the places as they are, and nothing has been sent.
    if (co_await PopupZManager::ShowOnce(popup) != PopupButton::RIGHT) co_return;
    co_await HeroChanges::GetInstance().settleHeroes();
    // The ids are read from the places here, after the waits, not kept from before the popup.
    auto made = co_await ServerConnection::GetInstance().ask(ActionHeroMerge(_mergePlan->hero_merge_id, merged()));
    // Refused: the screen is worked out again from the heroes the player has now.
    if (!made) co_return CheckMergeState();
    auto& hub = LobbySceneController::GetInstance();
    // The scene presents this hero from the player's list. If he isn't there, the inventory opens
    // directly.
    if (UserHeroList::current()->find(made->userHeroId))
        hub.push("HeroCombineLayer", {{"combineType", "Fusion"},
                                      {"displayHero", made->userHeroId},
                                      {"combineList", List(made->heroIds.begin(), made->heroIds.end())}});
    else
        hub.open("HeroInventoryLayer");
}

void HeroMergeLayer::OnTipsButtonClick() {
    TipsPopupController::Show({14}, "Hero Merge Tips");
}
