#pragma once

#include <map>

#include "Dialog.h"
#include "Hero/HeroManager.h"

// The six strongest heroes, and how far they are in each of the ways to more power. Each way leads to the hero who is
// behind.
class SaintStrongInfoPanel : public Dialog, public HeroObserver {
public:
    SaintStrongInfoPanel();
    void onSaintStrongPowerChange(int64_t, int64_t) override { refresh(); }

    struct Progress {
        double percent = 0;          // may exceed 100
        std::map<int, double> each;  // by hero
    };
    static Progress progressOf(SaintPowerAction action, const std::vector<const Hero*>& heroes);

protected:
    void initNode() override;
    void onEnter() override;

private:
    void refresh();
    void improve(SaintPowerAction action);
};
