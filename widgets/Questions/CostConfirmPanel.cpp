/*
 * Asks a question, with or without a price, and runs the stored handlers according to the answer.
 * initNode() fills the layout from m_args. The ok button leads to confirm(), which remembers a
 * ticked box, closes the dialog, runs `check` and then `okHandler`. The declined keys are in one
 * set shared by the dialogs of this class. A dialog whose key is in the set stays invisible and
 * calls confirm() itself as soon as it opens.
 */
#include "Questions/CostConfirmPanel.h"

#include <nlohmann/json.hpp>
#include <set>

#include "Base/Singleton.h"
#include "Item/ItemNodes.h"
#include "Item/Owned.h"
#include "UI/ConfirmPanel.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

REGISTER_DIALOG(CostConfirmPanel, "UI.CostConfirmPanel");

namespace {
struct DeclinedQuestions : Singleton<DeclinedQuestions> {
    std::set<std::string> keys;
};
}  // namespace

bool CostConfirmPanel::existNoTipsKey(const std::string& key) {
    return DeclinedQuestions::instance().keys.contains(key);
}

CostConfirmPanel::CostConfirmPanel(Args args) : m_args(std::move(args)) {
    fileName = m_args.fileName.empty() ? "UI/CostConfirmPanel" : m_args.fileName;
    isAboveAll = isQuestion = true;
    if (existNoTipsKey(m_args.notips)) {  // the dialog confirms itself and stays invisible
        openSound = closeSound = "";
        noMask = true;
    }
}

void CostConfirmPanel::initNode() {
    setVisible(!existNoTipsKey(m_args.notips));
    if (!m_args.title.empty()) need<Label>("title").setString(m_args.title);
    if (Node* box = find("prices.notips")) box->setVisible(!m_args.notips.empty());
    setTimeString(m_args.note);
    setCost(m_args.cost);
    if (m_args.simple.empty())
        setString(m_args.desc);
    else
        setSimpleString(m_args.simple, m_args.width);
    need("ok").onTap([this] { confirm(); });
    for (const char* child : {"cancel", "close"}) {
        closeOnTap(*this, child, [this] {
            if (m_args.cancelHandler) m_args.cancelHandler();
        });
    }
}

void CostConfirmPanel::onOpen() {
    Dialog::onOpen();
    if (existNoTipsKey(m_args.notips)) confirm();
}

void CostConfirmPanel::confirm() {
    // A second tap while the dialog is closing would otherwise run `okHandler` again and could pay
    // twice.
    if (isClosing()) return;
    const auto* box = find<CheckBox>("prices.notips");
    if (box && box->isSelected()) DeclinedQuestions::instance().keys.insert(m_args.notips);
    close();
    if (m_args.check && !m_args.check()) {
        if (m_args.simple.empty()) g_scene->showTipByKey("UI_CostConfirmPanel_outdated");
        return;
    }
    if (m_args.okHandler) m_args.okHandler();
}

void CostConfirmPanel::setString(const std::string& richText) {
    auto& text = need<Label>("text");
    text.setRichText(richText);
    m_room.fit(*m_csNode, text);
}

void CostConfirmPanel::setCost(int64_t cost) {
    Node* price = find("prices.price");
    if (!price) return;
    // Decided here too, so that a later setCost() doesn't bring the price back in a question
    // without one.
    price->setVisible(m_args.simple.empty());
    const int currency = m_args.costId ? m_args.costId : ItemId::kDiamond;
    showItemIcon(price->need<Sprite>("icon"), currency);
    auto& sum = price->need<Label>("cost");
    sum.setString(std::to_string(cost));
    // Owning exactly the cost is enough: for a cost of 50, owning 50 gives A2 and owning 49 gives
    // R0.
    sum.setColorId(Owned::count(currency) >= cost ? "A2" : "R0");
}

void CostConfirmPanel::setTimeString(const std::string& text, const std::string& colorId) {
    auto* note = find<Label>("prices.note");
    if (!note) return;
    note->setString(text);
    note->setVisible(!text.empty());
    if (!colorId.empty()) note->setColorId(colorId);
}

void CostConfirmPanel::setSimpleString(const std::string& richText, float width) {
    // The width comes first, because setString() fits the label right after it has set the text.
    if (width > 0) need<Label>("text").setTextWidth(width);
    if (Node* price = find("prices.price")) price->setVisible(false);
    setString(richText);
}

void CostConfirmPanel::setBtnString(const std::string& ok, const std::string& cancel) {
    need<Button>("ok").setString(ok);
    // An empty text leaves the cancel button as it is.
    if (!cancel.empty()) need<Button>("cancel").setString(cancel);
}
