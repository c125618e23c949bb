/*
 * Checks a typed name and hands it to renameHandler, after a payment if the name has a price. What
 * is renamed is up to the handler. The dialog closes right after calling it, without waiting for a
 * reply, and also when an edit of any hero queue is reported.
 */
#include "Queues/QueueRenamePanel.h"

#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/TextCheck.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(QueueRenamePanel, "List.QueueRenamePanel");

QueueRenamePanel::QueueRenamePanel(Args args) : m_args(std::move(args)) {
    fileName = "GameScene/NodeUI/ListPreservation";
}

void QueueRenamePanel::initNode() {
    auto& editor = need<TextInput>("editor");
    editor.setString(m_args.defaultStr);
    if (m_args.maxLength > 0) editor.setMaxLength(m_args.maxLength);
    if (!m_args.title.empty()) need<Label>("title").setString(m_args.title);
    // A free rename hides the price and its icon.
    for (const char* child : {"num", "icon"}) need(child).setVisible(m_args.cost > 0);
    need<Label>("num").setString(std::to_string(m_args.cost));
    need("cancel").onTap([this] { close(); });
    need("confirm").onTap([this] { confirm(); });
    observe(HeroListManager::instance());
}

void QueueRenamePanel::confirm() {
    const std::string name = need<TextInput>("editor").getString();
    constexpr const char* kRefusals[] = {nullptr, "Rename_empty", "Rename_short", "Rename_long", "Rename_invalid"};
    // The result of findNameFault() is the index, so the order of kRefusals must match its values.
    // The null at 0 stands for a name without a fault.
    const char* refusal = kRefusals[static_cast<size_t>(findNameFault(name))];
    if (refusal) return g_scene->showTipByKey(refusal);
    // A free name is passed on at once; otherwise rename() runs only from the okHandler of the
    // payment.
    if (m_args.cost <= 0) return rename(name);
    // This dialog may be closed before the player answers the question.
    const auto paid = [box = weak_from_this(), name] {
        if (const auto self = std::static_pointer_cast<QueueRenamePanel>(box.lock())) self->rename(name);
    };
    GamePlayer::instance().costDiamond(
        {.cost = m_args.cost, .okHandler = paid, .title = m_args.title, .desc = m_args.desc});
}

void QueueRenamePanel::rename(const std::string& name) {
    if (m_args.renameHandler) m_args.renameHandler(name);
    close();
}
