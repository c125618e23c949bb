#pragma once

#include <map>

#include "Hero/HeroManager.h"
#include "NodeView.h"

// The six strongest heroes (最强战力) and a progress bar for each way to raise their fight power. The button beside a
// bar opens a dialog in which one of these heroes can improve.
class SaintStrongNode : public NodeView {
public:
    SaintStrongNode() { fileName = "MenuScene/NodeUI/ZuiQiangZhanLiNode"; }

    struct Progress {
        double percent = 0;          // of all heroes together
        std::map<int, double> each;  // value of each hero, by hero type
        bool isOpen = false;         // false while this way is locked for every hero
    };
    static Progress progressOf(SaintPowerAction action, const std::vector<const Hero*>& heroes);

protected:
    void initNode() override;
    void refreshNode() override;

private:
    void refresh();
    void improve(SaintPowerAction action);
};
