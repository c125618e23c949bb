#pragma once

#include <functional>

#include "LegionBoss/FamilyBossManager.h"
#include "NodeView.h"

class Warlord;

// An enemy in a chapter of the legion boss. The fewer soldiers he has left, the fewer figures stand behind him. Until
// he is defeated, the selected enemy of an open chapter has a button to fight him, or to watch while another member is
// fighting him.
class BossStageView : public NodeView {
public:
    BossStageView(int chapterId, int orderIndex, std::function<void()> select);
    void refresh(bool isChosen);

protected:
    void initNode() override;

private:
    const FamilyBossStage& getStage() const;
    bool isMain() const { return m_orderIndex == BossZorderIndex::kZhongJunDaYing; }
    void showFight(bool isShown);
    void enter();

    const int m_chapterId, m_orderIndex;
    const std::function<void()> m_select;
    Warlord* m_lord = nullptr;
    bool m_isBlinking = false;
};
