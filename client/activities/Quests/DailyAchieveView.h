#pragma once

#include <optional>

#include "NodeView.h"
#include "Quests/DailyAchieveManager.h"

// A quest in the list, or a crusade: what it brings and how far it is.
class DailyAchieveView : public NodeView, public DailyAchieveObserver {
public:
    explicit DailyAchieveView(const std::string& layout = "MenuScene/NodeUI/TaskItem") { fileName = layout; }
    void setModel(const DailyAchieve& achieve);
    void onEnter() override;
    void onAchieveUpdate() override;

protected:
    void initData() override;
    virtual std::string getRefusal() const;  // it can't begin now
    virtual void begin();
    virtual void finish();
    virtual void accelerate();

    const DailyAchieve& achieve() const { return *m_achieve; }

private:
    std::optional<DailyAchieve> m_achieve;
};
