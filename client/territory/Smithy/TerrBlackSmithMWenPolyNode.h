#pragma once

#include "Smithy/TerrBlackSmithJobNode.h"

// Three inscriptions and a drawing become a new inscription: they decide how good it is, the drawing where it fits.
class TerrBlackSmithMWenPolyNode : public TerrBlackSmithJobNode {
public:
    explicit TerrBlackSmithMWenPolyNode(NodeUI& page);
    void pickup() override { m_build.onPickUpResultRequestForEquip(); }
    void changeBestItem();

protected:
    bool accepts(const BaseItemModel& item, size_t slot) const override;
    Preview getPreview(int quality) const override;
    int getTotalTime(int quality) const override;
    std::vector<int> getWorkItems() const override;
    bool canAccerlate() const override { return m_build.canEquipAccerlate(); }
    std::string getRefusal() const override;
    void start(const std::vector<int64_t>& uids) override;
    void accerlate() override { m_build.onCheckHireInfo(); }
    void finish() override { m_build.onQuickGetMWen(); }
    bool showsPreview() const override;
    void onSlotsChanged() override;

private:
    static constexpr size_t kDrawing = kMaterials;
    bool m_knowsDrawing = false;  // one was put in; it may have been taken out again
    size_t m_nowBestItemIndex = 0;
};
