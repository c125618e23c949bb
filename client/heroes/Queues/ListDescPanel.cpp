/*
 * Shows one entry per hero queue and decides what a tap on it does. An open queue leads to the
 * editor; a closed one leads to a purchase question, provided that the queue before it is open.
 * The dialog keeps no copy of the queues: each notice from HeroListManager runs refresh(), which
 * reads them all again.
 */
#include "Dialog.h"
#include "Match/MatchTier.h"
#include "Queues/HeroListManager.h"
#include "Queues/ListEditorPanel.h"
#include "Serialize.h"
#include "UI/ConfirmPanel.h"
#include "Util/FindIn.h"
#include "platform/Label.h"

// The hero queues (武将队列). The player can edit the open ones and buy the next one.
class ListDescPanel : public Dialog, public HeroListObserver {
public:
    ListDescPanel() { fileName = "GameScene/NodeUI/ListMain"; }
    void onGetListInfo() override { refresh(); }
    void onOpenList(int) override { refresh(); }
    void onEditList(int) override { refresh(); }

protected:
    void initNode() override;

private:
    void select(int index);
    void refresh();
};
REGISTER_DIALOG(ListDescPanel, "List.ListDescPanel");

void ListDescPanel::initNode() {
    for (int i = 1; i <= HeroListManager::kMaxListCount; ++i)
        need("list" + std::to_string(i)).onTap([this, i] { select(i); });
    refresh();
    observe(HeroListManager::instance());
}

void ListDescPanel::refresh() {
    bool isAllOpen = true;
    for (int i = 1; i <= HeroListManager::kMaxListCount; ++i) {
        const HeroQueue& queue = mustExist(HeroListManager::instance().getList(i));
        Node& entry = need("list" + std::to_string(i));
        // One closed queue is enough to make this false for good, whatever the later entries are.
        isAllOpen &= queue.isOpen();
        entry.setGray(!queue.isOpen());
        entry.need("lock").setVisible(!queue.isOpen());
        entry.need<Label>("name").setString(queue.getName());
    }
    // The help text for editing appears only when there is nothing left to open.
    need<Label>("help").setString(Serialize::text(isAllOpen ? "ListMain_edit" : "ListMain_help"));
}

void ListDescPanel::select(int index) {
    const HeroListManager& lists = HeroListManager::instance();
    const HeroQueue& queue = mustExist(lists.getList(index));
    if (queue.isOpen()) return void(g_scene->openDialog<ListEditorPanel>({.index = index}));
    // Queues open in order: a tap on queue 4 while 3 is closed only shows a tip that names 3.
    // Queue 1 has none before it.
    if (index > 1 && !lists.getList(index - 1)->isOpen())
        return void(g_scene->showTips(Serialize::format("ListMain_order", index - 1)));
    const HeroListConfig condition = queue.getOpenCondition();
    g_scene->openDialog<ConfirmPanel>(
        {.text = Serialize::format("ListMain_buy", MatchTier::nameOf(condition.rank_level), condition.role_level,
                                   condition.cost),
         .okHandler = [index] {
             // The queue may have opened while the question was shown.
             if (!HeroListManager::instance().getList(index)->isOpen())
                 HeroListManager::instance().onOpenListRequest(index);
         }});
}
