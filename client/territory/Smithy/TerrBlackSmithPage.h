#pragma once

#include "Bag/DepotManager.h"
#include "NodeUI.h"
#include "Smithy/TerrBuildingTieJiangPu.h"

class Label;
class TerrBlackSmithJobNode;

// Base class for the pages of the smithy's dialog. A page shows the materials or the result above the fire, the fortune
// at the left, and the master at the right.
class TerrBlackSmithPage : public NodeUI,
                           public TerrQueueObserver,
                           public TerrBlackSmithObserver,
                           public DepotObserver {
public:
    void onEnter() override;

    void itemUpdate(const RewardList&) override;
    void onQueueInfoChanged(int) override { refresh(); }
    void onQueueUpdateEnd(int) override { refresh(); }
    void onHirePolymerization() override { refresh(); }
    void updateQueueTime(int64_t leftTime, int queueId) override;
    void onPloyAccerlate(int queueId, int64_t leftBefore) override;
    void onPloyFortuneChange(int old, int fortune) override;

protected:
    TerrBlackSmithPage(TerrBlackSmithJob& job, const std::string& layout) : m_job(job) { fileName = layout; }
    void initNode() override;
    virtual TerrBlackSmithJobNode& getPolyNode() = 0;
    // How often the master can still help, and how many seconds he saves each time.
    struct Master {
        int times = 0, derate = 0;
    };
    virtual Master getMaster() const = 0;

    TerrBuildingTieJiangPu& m_build = TerrBuildingTieJiangPu::get();

private:
    bool isMakingEquip() const { return m_job.getId() == LordEquipMakePanelTabName::kMingWenMake; }
    void refresh();
    void refreshMaster();
    TerrBlackSmithJob& m_job;
};

// Updates a sign that describes the fortune in four characters, and the label with its value.
void refreshFortuneNode(Node& sign, Label& value);
