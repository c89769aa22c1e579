#pragma once
#include "engine/scene/ComponentType.h"
#include "game/model/UserHeroTeam.h"

// The default team, standing at home. A hero leads to the teams; beside them, another leader can be chosen.
class HomeTeam : public Component {
public:
    void onClickLobbyHero();
    Ref<Object> heroes;
    FIELDS(HomeTeam, NoFields, heroes)
    OPERATIONS(HomeTeam, NoOperations, onClickLobbyHero)

protected:
    void onEnabled() override;

private:
    void show();
    Routine changeLeader();
};
