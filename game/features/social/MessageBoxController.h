#pragma once
#include "engine/ui/ScrollView.h"
#include "game/features/social/MailRequests.h"
#include "game/features/social/UI_MessageNode.h"
#include "game/ui/widgets/UIBetterGrid.h"

// The player's letters, newest first. Older ones come as he scrolls; what he takes or throws away leaves.
class MessageBoxController : public Component {
public:
    void rebuild(); // from the first page

    void onRemoveAllMessages() { actOnAll(&MessageBoxController::removeAll); }
    void onClaimRewardFromAllMessages() { actOnAll(&MessageBoxController::claimAll); }

    Ref<ScrollView> scrollView;
    Ref<UIBetterGrid> bGrid;
    Ref<Button> removeAllButton, collectAllButton;
    Ref<Object> emptyLabel;
    FIELDS(MessageBoxController, NoFields, scrollView, bGrid, removeAllButton, collectAllButton, emptyLabel)
    OPERATIONS(MessageBoxController, NoOperations, onRemoveAllMessages, onClaimRewardFromAllMessages)

protected:
    void onCreated() override;

private:
    using Ids = std::vector<int>;
    std::vector<UI_MessageNode*> rows() const;
    bool add(std::vector<MessageData> page); // whether any of it shows
    void remove(const Ids& ids);
    void settle(); // after the list has become shorter
    void showState();

    void clearOutdated();
    void loadPage();
    Routine load();
    Routine read(Ref<UI_MessageNode> row);
    Routine claim(Ref<UI_MessageNode> row);
    void actOnAll(Routine (MessageBoxController::*act)());
    Routine claimAll();
    Routine removeAll();
    Returning<Ids> findAll(bool (*is)(const MessageData&)); // also of letters that aren't shown
    Routine askToDelete(Ids ids, bool several, std::string_view question);

    MailPlace _end;
    bool _outdated = false; // the rows are those of before a rebuild
    RoutineHandle _loading, _acting;
};
