#pragma once
#include "game/heroes/HeroTableViewController.h"
#include "game/hub/LobbyScreen.h"

// All heroes that there are, as a list shows them now
void showHeroBook(HeroTableViewController& heroes);

// The book of all heroes, each at his best. Those whom the player has never had are dark.
class HeroDictionaryLayer : public LobbyScreen {
public:
    void Show() override;

    Ref<HeroTableViewController> tableViewController;
    FIELDS(HeroDictionaryLayer, LobbyScreen, tableViewController)
};
