#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "game/model/Reward.h"
#include "game/ui/PopupBaseControllerV2.h"

// All that a gift holds, with what it is for. Its one button answers CENTER.
class MailBoxPopupController : public PopupBaseControllerV2 {
public:
    static PopupAnswer Show(const Reward& reward, std::string_view title, std::string_view description,
                            std::string_view button = "[[common_confirm]]");

    Ref<Label> uiTitle, uiDesc, centerBtnText;
    Ref<Grid> uiGrid;
    FIELDS(MailBoxPopupController, PopupBaseControllerV2, uiTitle, uiDesc, centerBtnText, uiGrid)
};
