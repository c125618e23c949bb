#pragma once

#include "View.h"
#include "World/WorldMapManager.h"

// The maximum number of warnings on the screen.
inline constexpr size_t MaxDangerNum = 3;

// Shows the city's name, the number of enemy marches and the time until the first arrives.
void showDanger(const Node& view, const std::string& city, size_t marches, int64_t leftTime);

// Warns of enemies who march to one of the player's cities. The view shows the number of marches and the time until the
// first arrives.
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
    void addArmy(const MarchArmy& march);  // adds the march or updates it
    void removeArmy(int64_t id);
    // The parameter is the city. The first handler is called when no enemy marches to the city any more, the second one
    // for a tap.
    void setRemoveHandler(std::function<void(int)> handler) { m_onRemove = std::move(handler); }
    void setTouchHandler(std::function<void(int)> handler) { m_onTouch = std::move(handler); }

private:
    void refresh();

    Args m_args;
    std::function<void(int)> m_onRemove, m_onTouch;
};
