#pragma once

#include <optional>

#include "NodeView.h"
#include "Quests/DailyAchieveManager.h"

// A daily quest or a crusade in its list, with rewards, progress and buttons.
class DailyAchieveView : public NodeView, public DailyAchieveObserver {
public:
    explicit DailyAchieveView(const std::string& layout = "MenuScene/NodeUI/TaskItem") { fileName = layout; }
    void setModel(const DailyAchieve& achieve);
    void onEnter() override;
    void onAchieveUpdate() override;

protected:
    void initNode() override;
    // Returns why the quest or crusade can't be started now, or an empty text.
    virtual std::string getRefusal() const;
    virtual void begin();
    virtual void finish();
    virtual void accelerate();

    const DailyAchieve& achieve() const { return *m_achieve; }

private:
    std::optional<DailyAchieve> m_achieve;
};
