#pragma once
#include "engine/ui/Panel.h"
#include "game/features/summon/Summon.h"
#include "game/hub/LobbyScreen.h"
#include "game/model/UserHero.h"
#include "game/rewards/SummonStage.h"
#include "game/ui/SpineLoader.h"

// A hero's place among the eleven: the light of a rare one, the figure, and what he is called
class UI_HeroSummon10InfoNode : public Component {
public:
    void load(UserHeroPtr hero); // while nobody sees him
    float appear(bool isNew);    // how long until the figure stands there
    void showHero();
    const UserHeroPtr& hero() const { return _hero; }

    Ref<SpineLoader> figure;
    Ref<Object> info, newSprite, starContainer;
    Ref<Sprite> glow, rays;
    Ref<Label> heroIDLabel, heroNameLabel, heroRarityLabel;
    FIELDS(UI_HeroSummon10InfoNode, NoFields, figure, info, newSprite, starContainer, glow, rays, heroIDLabel,
           heroNameLabel, heroRarityLabel)

private:
    FXLManager* play(std::string_view effect, int order);
    UserHeroPtr _hero;
    bool _isNew = false;
};

// Shows who was summoned. The player taps the die, may skip what follows, and meets one hero, or eleven one after the
// other; each rare one has a moment of his own. Then he may summon again.
class GachaLayer : public LobbyScreen {
public:
    enum class GaChaType { One, Ten };
    struct GachaLayerInfo : LayerInfo {
        std::vector<UserHeroPtr> summonedHeroList;
        GaChaType type = GaChaType::One;
        Banner summonPromo;
        std::vector<int> collection; // whom the player had met before
    };
    void init(const LayerInfo& info) override;
    void OnShowDone() override;
    void back() override; // a tap, or at the end back to the banners

    Ref<TouchArea> gachaButton;
    Ref<SummonStage> stage;
    Ref<Object> finger, buttonPart, gfx101Container;
    Ref<Panel> uiPlanet;
    std::vector<Ref<UI_HeroSummon10InfoNode>> spineLoaders;
    Ref<UI_SummonButton> gaChaChainButton;
    FIELDS(GachaLayer, LobbyScreen, gachaButton, stage, finger, buttonPart, gfx101Container, uiPlanet, spineLoaders,
           gaChaChainButton)
    OPERATIONS(GachaLayer, LobbyScreen, onGachaClick, onGaChaChainClick, onBackClick)
    void onGachaClick();
    void onGaChaChainClick() { summonAgain(true); }
    void onBackClick() { LobbyScreen::back(); }

private:
    Routine LoadSpineCharacters();
    Routine PlayGaChaAnimation();
    Routine ShowGaChaResult();
    Routine showOne();
    Routine ShowGachaChainResult();
    Routine pause(double length); // a tap shortens it
    void summonAgain(bool eleven);

    GachaLayerInfo _info;
    bool _started = false, _hurries = false;
};
