#pragma once

#include "View.h"
#include "World/WorldMapManager.h"

// The most warnings side by side.
inline constexpr size_t MaxDangerNum = 3;

// Warns of the enemies that march to one of the player's cities: how many, and when the first is there.
class MarchDangerView : public View {
public:
    struct Args {
        std::vector<MarchArmy> armyList;
        int cityId = 0;
    };
    explicit MarchDangerView(Args args) : m_marchList(std::move(args.armyList)), m_cityId(args.cityId) {}
    void init() override;
    void onEnter() override;

    int getCityId() const { return m_cityId; }
    void addArmy(const MarchArmy& march);
    // With the city: nobody is on the way there any more; a tap.
    void setRemoveHandler(std::function<void(int)> handler) { m_onRemove = std::move(handler); }
    void setTouchHandler(std::function<void(int)> handler) { m_onTouch = std::move(handler); }

private:
    void refresh();

    std::vector<MarchArmy> m_marchList;
    int m_cityId;
    std::function<void(int)> m_onRemove, m_onTouch;
};
