#pragma once
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/net/DownloadController.h"
#include "game/ui/PopupBaseControllerV2.h"

class UI_GameHints;

// Fetches and unpacks content before the player's eyes, with hints to leaf through meanwhile.
class DownloadPopupController : public PopupBaseControllerV2 {
public:
    // From opening the popup until it is gone. False if something couldn't be fetched or unpacked; otherwise it leaves
    // the loading overlay up in its place, for what is still to be done.
    static Returning<bool> Download(std::vector<DLFile> files);

    void onBackBtnClick() override {} // nobody leaves it

    Ref<ProgressBar> progressBar;
    Ref<Label> label, downloadingLabel, descriptionLabel;
    Ref<UI_GameHints> gameHints;
    FIELDS(DownloadPopupController, PopupBaseControllerV2, progressBar, label, downloadingLabel, descriptionLabel,
           gameHints)

protected:
    void showPopUp() override;

private:
    Routine askToStore();
    Returning<bool> download(std::vector<DLFile> files);
    Returning<bool> fetch(std::vector<DLFile> files);
    void showProgress(float progress);
};
