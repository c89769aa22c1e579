#pragma once
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "game/features/social/MessageData.h"
#include "game/ui/PopupBaseControllerV2.h"

// An open letter. LEFT throws it away, RIGHT takes its gift, CENTER follows an invitation to a star.
class MessagePopupController : public PopupBaseControllerV2 {
public:
    static PopupAnswer Show(const MessageData& letter);

    Ref<Label> uiTitle, uiDesc;
    Ref<Grid> uiGrid;
    Ref<ScrollView> msgScrollView;
    Ref<Object> buttonStyle1, buttonStyle2, buttonStyle3;
    FIELDS(MessagePopupController, PopupBaseControllerV2, uiTitle, uiDesc, uiGrid, msgScrollView, buttonStyle1,
           buttonStyle2, buttonStyle3)

private:
    void fill(const MessageData& letter);
    void showGifts(const Reward& reward);
};
