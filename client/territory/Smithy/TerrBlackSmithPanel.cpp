/*
 * Binds the shared smithy page to the fusion job, its node and the fusion master's remaining
 * helps.
 */
#include "Smithy/TerrBlackSmithPage.h"
#include "Smithy/TerrBlackSmithPolyNode.h"

// The smithy's page for fusing skill books (技能融合).
class TerrBlackSmithPanel : public TerrBlackSmithPage {
public:
    TerrBlackSmithPanel()
        : TerrBlackSmithPage(TerrBuildingTieJiangPu::get().getPolyInfo(), "MenuScene/NodeUI/BlackSmithSkill") {}

protected:
    TerrBlackSmithJobNode& getPolyNode() override { return m_polyNode; }
    Master getMaster() const override { return {m_build.getHireNpcTime(), WorkerPriceConfig::find(1)->derate}; }

private:
    // Constructed after the base class, whose constructor therefore must not call getPolyNode().
    TerrBlackSmithPolyNode m_polyNode{*this};
};

REGISTER_VIEW(TerrBlackSmithPanel, "Territory.TerrBlackSmithPanel");
