/*
 * Fills a name plate from ArenaManager, once on entering and again whenever the observed manager
 * reports player info.
 */
#include "Buildings/TerrRollView.h"

#include "Registry.h"
#include "platform/Label.h"

REGISTER_VIEW(TerrRollView, "Territory.TerrRollView");

void TerrRollView::init() {
    View::init();
    loadLayout("MenuScene/NodeUI/TerrRoll");
}

void TerrRollView::onEnter() {
    View::onEnter();
    observe(ArenaManager::instance());
    refresh();
}

void TerrRollView::refresh() {
    const std::string& name = ArenaManager::instance().getFirstPlayerName();
    m_csNode->setVisible(!name.empty());
    auto& label = need<Label>("name");
    label.setString(name);
    Node& plate = need("Image_1");
    // The label already holds the new name here, so the plate gets that name's width plus 22.
    plate.setContentSize({label.getContentSize().width + 22, plate.getContentSize().height});
}
