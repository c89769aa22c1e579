/*
 * Plays a summon from the dark stage to the last hero. init takes the heroes, OnShowDone starts
 * the animation, and the first tap sets _started, which lets PlayGaChaAnimation run on to
 * ShowGaChaResult; another tap during the animation stops it and goes there at once. A single hero
 * is shown by showOne, a series by ShowGachaChainResult, whose places LoadSpineCharacters fills in
 * the meantime. The routines are started under names, by which the others ask whether they still
 * run.
 */
#include "game/features/summon/GachaLayer.h"

#include "engine/base/AtEnd.h"
#include "engine/scene/World.h"
#include "engine/text/TextStore.h"
#include "game/heroes/HeroDetail.h"
#include "game/heroes/UI_HeroIconNode.h"
#include "game/rewards/NewHero.h"
#include "game/ui/SoundZManager.h"

#include <fmt/format.h>

#include <set>

COMPONENT(UI_HeroSummon10InfoNode)
COMPONENT(GachaLayer)
LOBBY_SCREEN(GachaLayer, {.background = BGTag::SummonHero, .backButton = false, .bars = false})

namespace {
constexpr int rare = 4;
constexpr int behindFigures = 1, beforeFigures = 3; // the planet's panel lies between
} // namespace

void UI_HeroSummon10InfoNode::load(UserHeroPtr hero) {
    _hero = std::move(hero);
    auto& data = *_hero->heroData;
    figure->Load("#" + data.asset_key + "-spine");
    heroIDLabel->setText(fmt::format("no.{}", data.display_id));
    heroNameLabel->setText(localised(data.name));
    heroRarityLabel->setText(localised(HeroData::getHeroRarityName(data.rarity)));
    SetStars(*starContainer, data.grade);
}

FXLManager* UI_HeroSummon10InfoNode::play(std::string_view effect, int order) {
    auto* gfx = FXLManager::playGFX(effect, &object());
    if (gfx) gfx->setSortingOrder(order);
    return gfx;
}

float UI_HeroSummon10InfoNode::appear(bool isNew) {
    _isNew = isNew;
    SoundZManager::Play("#sfx_022");
    auto* gfx = play("GFX0165", beforeFigures);
    return gfx ? 0.4f * gfx->duration() : 0;
}

void UI_HeroSummon10InfoNode::showHero() {
    auto& body = figure->object();
    body.setActive(true);
    body.setScale(0.4f);
    scaleTo(body, 1, 0.25f).ease(Ease::OutBack).target(body);
    info->setActive(true);
    newSprite->setActive(_isNew);
    bool isRare = _hero->heroData->rarity >= rare;
    for (auto* light : {&glow, &rays}) (*light)->object().setActive(isRare);
    // Higher rarities are lit as well, but keep the colours that the lights already have.
    if (_hero->heroData->rarity == rare) {
        glow->setColour({0.82f, 0.55f, 1});
        rays->setColour({0.94f, 0.82f, 1});
    }
    // The best talent decides. Rates 2, 5 and 4 give 5 and its own pair of effects; a best rate of
    // 4 gives the other pair, and anything below gives none.
    int talent = 0;
    for (auto& [place, data] : _hero->talentDict) talent = std::max(talent, data.rate());
    if (talent < 4) return;
    play(talent == 5 ? "GFX0212" : "GFX0211", behindFigures);
    play(talent == 5 ? "GFX0214" : "GFX0213", beforeFigures);
}

void GachaLayer::init(const LayerInfo& info) {
    _info = valuesOf<GachaLayerInfo>(info);
    // Later steps read heroData without asking, so heroes that lack it are dropped here. The list
    // may end up empty; ShowGaChaResult then goes straight back.
    std::erase_if(_info.summonedHeroList, [](auto& hero) { return !hero || !hero->heroData; });
    // The test for an empty list matters, as resize(1) would otherwise add a null hero.
    if (_info.type == GaChaType::One && !_info.summonedHeroList.empty()) _info.summonedHeroList.resize(1);
    std::vector<HeroDataPtr> heroes;
    for (auto& hero : _info.summonedHeroList) heroes.push_back(hero->heroData);
    stage->prepare(heroes);
    gachaButton->setTouchable(false);
    finger->setActive(false);
    buttonPart->setActive(false);
    uiPlanet->setAlpha(0);
}

void GachaLayer::OnShowDone() {
    LobbyScreen::OnShowDone();
    if (_info.type == GaChaType::Ten) start(LoadSpineCharacters(), "load");
    start(PlayGaChaAnimation(), "PlayGaChaAnimation");
}

Routine GachaLayer::LoadSpineCharacters() {
    // The pauses spread the loading over the animation: eleven heroes take about 1.1 s. The
    // smaller of the two sizes is the limit, so surplus heroes or places are left out.
    for (std::size_t i = 0; i < std::min(spineLoaders.size(), _info.summonedHeroList.size()); ++i) {
        spineLoaders[i]->load(_info.summonedHeroList[i]);
        co_await seconds(0.1);
    }
}

void GachaLayer::onGachaClick() {
    if (!gachaButton->touchable()) return; // it is still dark
    // The first tap only sets the flag for which the animation waits. Later taps get past this
    // line and either skip the animation or hurry the series.
    if (!std::exchange(_started, true)) return;
    if (!runsRoutine("PlayGaChaAnimation")) {
        _hurries = true; // to the next rare hero
        return;
    }
    stopRoutine("PlayGaChaAnimation");
    start(ShowGaChaResult(), "result");
}

void GachaLayer::back() {
    buttonPart->activeSelf() ? LobbyScreen::back() : onGachaClick();
}

Routine GachaLayer::PlayGaChaAnimation() {
    {
        // The hum lasts as long as this block, which ends once the player has tapped.
        AtEnd quiet([hum = SoundZManager::Play("#sfx_013", true)] { SoundZManager::StopAndDestroy(hum); });
        co_await stage->fade(0);
        gachaButton->setTouchable(true);
        finger->setActive(true);
        co_await until([this] { return _started; });
    }
    finger->setActive(false);

    stage->awaken();
    co_await seconds(0.5);
    SoundZManager::Play("#sfx_021");
    stage->strike();
    co_await seconds(0.1);
    SoundZManager::Play("#sfx_014");
    co_await seconds(1);
    co_await stage->blink([this] { stage->showDie(); });
    co_await stage->feed();
    co_await stage->burst({{"#sfx_015", 0.8f}, {"#sfx_016", 1.5f}, {"#sfx_017", 1.3f}});
    start(ShowGaChaResult(), "result");
}

Routine GachaLayer::ShowGaChaResult() {
    constexpr Colour white;
    if (_info.summonedHeroList.empty()) co_return LobbyScreen::back();
    if (_info.type == GaChaType::Ten) {
        co_await stage->blink(
            [this] {
                stage->clear();
                BackGroundZManager::GetInstance().heroDetailBg(BGTag::Summon10Hero);
            },
            white);
        co_await ShowGachaChainResult();
    } else {
        co_await stage->fade(1, white);
        stage->clear();
        co_await showOne();
    }
}

Routine GachaLayer::showOne() {
    auto hero = _info.summonedHeroList.front();
    std::optional<SummonPrice> again;
    // Without a banner this stays empty, and the popup gets no price for another summon.
    if (_info.summonPromo) again = SummonPrice::of(*_info.summonPromo, false);
    auto answer = ShowNewHeroes({hero->heroData}, again);
    stage->screenSprite->setColour({0, 0, 0}); // the popup goes on with its own white, and leaves the dark
    auto wish = co_await answer;
    // RIGHT summons again and LEFT goes back; any other answer shows the hero's details first and
    // then goes back.
    if (wish == PopupButton::RIGHT) co_return summonAgain(false);
    if (wish != PopupButton::LEFT) co_await ShowHeroDetail(hero);
    LobbyScreen::back();
}

// Ends after the given game time or as soon as _hurries is set. The flag is not cleared here, so
// one tap cuts all the pauses that follow until ShowGachaChainResult resets it.
Routine GachaLayer::pause(double length) {
    double end = world().clock.game() + length;
    co_await until([this, end] { return _hurries || world().clock.game() >= end; });
}

Routine GachaLayer::ShowGachaChainResult() {
    // A player who skips the animation can get here before the places are filled, and the loop
    // below needs the hero of each place.
    co_await until([this] { return !runsRoutine("load"); });
    SoundZManager::Play("#sfx_019");
    uiPlanet->object().setPosition({0, -1080, 0});
    fadeTo(*uiPlanet, 1, 0.5f);
    moveTo(uiPlanet->object(), {0, 0, 0}, 0.5f, true).ease(Ease::OutCubic);
    for (auto* effect : {"GFX0241", "GFX0101"})
        if (auto* gfx = FXLManager::playGFX(effect, gfx101Container)) gfx->setSortingOrder(behindFigures);
    _hurries = false;
    co_await pause(1);
    std::set<int> heroIdList; // who had his moment
    std::set<int> known(_info.collection.begin(), _info.collection.end());
    auto count = std::min(spineLoaders.size(), _info.summonedHeroList.size());
    for (std::size_t i = 0; i < count; ++i) {
        auto& place = *spineLoaders[i];
        auto data = place.hero()->heroData;
        // insert tells whether the id was still unknown, so a new hero who comes twice in one
        // series counts as new only the first time.
        co_await pause(place.appear(known.insert(data->hero_id).second));
        place.showHero();
        if (i + 1 == count) {
            gaChaChainButton->init(SummonPrice::of(*_info.summonPromo, true), "[[common_summon_10]]");
            // From here on back() leaves the screen instead of counting as a tap.
            buttonPart->setActive(true);
        }
        co_await pause(0.2);
        // Common heroes and repeated rare ones get no popup: if the same rare hero stands in
        // places 2 and 5, only place 2 opens it.
        if (data->rarity < rare || !heroIdList.insert(data->hero_id).second) continue;
        // The hurry ends at this hero, so the pauses after his popup have their full length again.
        _hurries = false;
        co_await ShowNewHeroes({data});
        co_await pause(0.2);
    }
}

void GachaLayer::summonAgain(bool eleven) {
    // A copy of its own, so the banner does not depend on _info once the layer goes back.
    Banner banner = _info.summonPromo;
    if (canSummonAtOnce(*banner, eleven))
        stage->fade(1); // the next ones come out of the dark
    else
        LobbyScreen::back(); // he is told before the banners
    summonHeroes(banner, eleven, AskFirst::No);
}
