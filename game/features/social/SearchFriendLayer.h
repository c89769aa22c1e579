/*
 * Declares a lobby screen with one input field, a click operation and a private search routine
 * that takes the account number as text.
 */
#pragma once
#include "engine/ui/InputField.h"
#include "game/hub/LobbyScreen.h"

// Finds a player by his number
class SearchFriendLayer : public LobbyScreen {
public:
    void Show() override;
    void OnSearchClick();

    Ref<InputField> searchAccountId;
    FIELDS(SearchFriendLayer, LobbyScreen, searchAccountId)
    OPERATIONS(SearchFriendLayer, LobbyScreen, OnSearchClick)

private:
    Routine search(std::string accountId);
    RoutineHandle _searching;
};
