#pragma once

#include <memory>
#include <vector>

#include "Base/Singleton.h"
#include "EventDispatcher.h"

class RuneItemModel;

// The runes.
class RuneManager : public Listener, public Singleton<RuneManager> {
public:
    // Those in no hero's slot; sorted: the best first.
    std::vector<std::shared_ptr<RuneItemModel>> getAllHaveBagRunesWithSort(bool sort) const;
    // Asks the player, then takes the rune apart.
    void runeSell(const RuneItemModel& rune, std::function<void()> closeFun = nullptr);
};
