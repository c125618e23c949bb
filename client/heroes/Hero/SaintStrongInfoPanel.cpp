/*
 * Shows a SaintStrongNode as the dialog's content, and closes on a tap of `closebg`.
 */
#include "Hero/SaintStrongInfoPanel.h"

#include "Hero/SaintStrongNode.h"

REGISTER_DIALOG(SaintStrongInfoPanel, "Hero.SaintStrongInfoPanel");

void SaintStrongInfoPanel::initNode() {
    need("closebg").onTap([this] { close(); });
    m_csNode->addChild(create<SaintStrongNode>());
}
