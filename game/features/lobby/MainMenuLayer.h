#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/features/lobby/AccountPopups.h"
#include "game/ui/Layer.h"

struct InGameData;

// The title. From here the player goes to the tutorial, back into the mission he was torn out of, or to the lobby.
class MainMenuLayer : public Layer {
public:
    struct MainMenuLayerInfo : LayerInfo {};
    void init(const LayerInfo&) override;
    void Show() override;
    void onBackKey() override {} // the scene asks whether to quit

    // One thing at a time. However it ends, the buttons are free again as long as the title is there.
    void onStartGameBtnClick() { begin(startGame()); }
    void onLoginClick() { begin(changeAccount()); }
    void onDataRestoreClick() { begin(restoreData()); }

    Ref<Panel> layerPanel;
    Ref<Label> accountIdLabel, versionLabel;
    Ref<Button> gameStartButton, logInButton;
    FIELDS(MainMenuLayer, Layer, layerPanel, accountIdLabel, versionLabel, gameStartButton, logInButton)
    OPERATIONS(MainMenuLayer, Layer, onStartGameBtnClick, onLoginClick, onDataRestoreClick)

protected:
    void onEnabled() override { callEachFrame(); }
    void onFrame() override;
    Routine showing() override;

private:
    void showAccountId();
    void begin(Routine deed);
    Routine whileBusy(Routine deed);
    Routine startGame();
    Routine changeAccount();
    Routine restoreData();

    Routine chooseAccount();
    Routine askForPassword(bool create);
    Returning<bool> enter(AccountWish wish); // false if he chooses again
    Routine startTutorial();
    Routine continueMission(std::shared_ptr<InGameData> mission);

    AccountWishPtr _newAccount = std::make_shared<AccountWish>(); // the forms keep what was typed as long as the title
    AccountWishPtr _oldAccount = std::make_shared<AccountWish>(); // is there
};

Routine enterTitle(); // what follows each launch
