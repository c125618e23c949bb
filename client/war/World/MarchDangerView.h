#pragma once

#include "View.h"
#include "World/WorldMapManager.h"

// The most warnings side by side.
inline constexpr size_t MaxDangerNum = 3;

// What each warning says: how many come, and when the first is there. On a map it names the city.
void showDanger(const Node& view, const std::string& city, size_t marches, int64_t leftTime);

// Warns of the enemies that march to one of the player's cities: how many, and when the first is there. On the map it
// names the city.
class MarchDangerView : public View {
public:
    struct Args {
        std::vector<MarchArmy> armyList;
        int cityId = 0;
        bool isOnMap = false;
    };
    explicit MarchDangerView(Args args) : m_args(std::move(args)) {}
    void init() override;
    void onEnter() override { refresh(); }

    int getCityId() const { return m_args.cityId; }
    void addArmy(const MarchArmy& march);  // or what has become of it
    void removeArmy(int64_t id);
    // With the city: nobody is on the way there any more; a tap.
    void setRemoveHandler(std::function<void(int)> handler) { m_onRemove = std::move(handler); }
    void setTouchHandler(std::function<void(int)> handler) { m_onTouch = std::move(handler); }

private:
    void refresh();

    Args m_args;
    std::function<void(int)> m_onRemove, m_onTouch;
};
