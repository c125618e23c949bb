#pragma once

#include "Dialog.h"
#include "List/HeroListManager.h"

// The hero queues: those that are open can be edited, the next one can be bought.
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
