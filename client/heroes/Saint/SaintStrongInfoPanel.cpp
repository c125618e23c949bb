/*
 * Wraps SaintStrongNode in a dialog that a tap on its background closes.
 */
#include "Saint/SaintStrongInfoPanel.h"

#include "Saint/SaintStrongNode.h"

REGISTER_DIALOG(SaintStrongInfoPanel, "Hero.SaintStrongInfoPanel");

void SaintStrongInfoPanel::initNode() {
    need("closebg").onTap([this] { close(); });
    m_csNode->addChild(create<SaintStrongNode>());
}
