#pragma once

#include "Smithy/TerrBlackSmithJobNode.h"

// Fuses three skill books into one or two new ones. Better books and a higher fortune make a better result more likely.
class TerrBlackSmithPolyNode : public TerrBlackSmithJobNode {
public:
    explicit TerrBlackSmithPolyNode(NodeUI& page);
    void pickup() override { m_build.onPickupResultRequest(); }

protected:
    bool accepts(const BaseItemModel& item, size_t) const override {
        return InosculateSkillConfig::takes(item.getId());
    }
    Preview getPreview(int quality) const override;
    int getTotalTime(int quality) const override;
    bool canAccerlate() const override { return m_build.canPolyAccerlate(); }
    void start(const std::vector<int64_t>& uids) override { m_build.onPolymerizeRequest(uids); }
    void accerlate() override { m_build.onPloyAccerlateRequest(); }
    void finish() override { m_build.onFinishPolyRequest(); }
};
