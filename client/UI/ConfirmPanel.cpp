/*
 * A tap anywhere on "bg" counts as a yes: okHandler runs, if set, before the close.
 */
#include "UI/ConfirmPanel.h"

REGISTER_DIALOG(ConfirmPanel, "UI.ConfirmPanel");

ConfirmPanel::ConfirmPanel(Args args) : m_args(std::move(args)) { fileName = "UI/ConfirmPanel"; }

void ConfirmPanel::initNode() {
    m_csNode->need("bg").onTap([this] {
        if (m_args.okHandler) m_args.okHandler();
        close();
    });
}
