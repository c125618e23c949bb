/*
 * Connects a smithy page to the job node that makes inscriptions: the page gets its node and its
 * master's data from the overrides below.
 */
#include "Smithy/TerrBlackSmithMWenPolyNode.h"
#include "Smithy/TerrBlackSmithPage.h"

// The smithy's page for making inscriptions (铭文打造).
class LordEquipMakeNode : public TerrBlackSmithPage {
public:
    LordEquipMakeNode()
        : TerrBlackSmithPage(TerrBuildingTieJiangPu::get().getMwPolyInfo(), "MenuScene/NodeUI/BlackSmithNameplate") {}

protected:
    void initNode() override {
        TerrBlackSmithPage::initNode();
        need("yulan.itemlist.genghuan").onTap([this] { m_polyNode.changeBestItem(); });
    }
    TerrBlackSmithJobNode& getPolyNode() override { return m_polyNode; }
    Master getMaster() const override {
        return {m_build.getHireNpcTimeForEquip(), InscriptionCreatorConfig::find(1)->derate};
    }

private:
    // Receives the page before the layout is loaded, so the nodes may be looked up only in init().
    TerrBlackSmithMWenPolyNode m_polyNode{*this};
};

REGISTER_VIEW(LordEquipMakeNode, "Awake.LordEquipMakeNode");
