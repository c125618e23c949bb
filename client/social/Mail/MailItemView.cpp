/*
 * Fills a row of the mail list and words the time at which a mail was sent. setModel() stores the
 * id for the tap and derives the look from the mail's state and from whether it is selected.
 */
#include "Mail/MailItemView.h"

#include "Elements/Marks.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/ServerDate.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Theme.h"

std::string getSentTime(int64_t time) {
    // Compares calendar days, not spans of 24 hours: a mail from 23:50 counts as yesterday at
    // 00:10. A negative difference falls through to the plain date.
    const int64_t days = serverDay(serverTime()) - serverDay(time);
    if (days != 0 && days != 1) return serverdate("%m-%d", time);
    return Serialize::text(days == 0 ? "mail_today" : "mail_yesterday") + " " + serverdate("%H:%M", time);
}

MailItemView::MailItemView(std::function<void(int64_t)> choose) : m_choose(std::move(choose)) {
    fileName = "MenuScene/NodeUI/MailItem";
}

void MailItemView::initNode() {
    need("row").onTap([this] { m_choose(m_id); });
}

void MailItemView::setModel(const Info& info) {
    const Mail& mail = info.mail;
    m_id = mail.id;
    // The selected mail isn't shown as done, so its title stays bold even when nothing waits in
    // it.
    const bool isUnread = mail.state == Mail::State::kUnread, isDone = !mail.isWaiting() && !info.isChosen;
    need<ThemeBox>("row").setLook(info.isChosen ? Look::ListRowSelected : Look::ListRow);
    need("sealed").setVisible(isUnread);
    need("open").setVisible(!isUnread);
    need("gift").setVisible(!mail.rewards.empty());
    // Without rewards, the chest is hidden and its state doesn't matter.
    need<Chest>("gift").setState(mail.canTake() ? Chest::State::Closed : Chest::State::Taken);
    need<Label>("title").setString(mail.title);
    // Changes a copy of the current style, so that the settings other than font and color are
    // kept.
    Label::Style style = need<Label>("title").getStyle();
    style.font = isDone ? Font::S : Font::SB;
    style.color = isDone ? "Gray" : "A0";
    need<Label>("title").setStyle(style);
    need<Label>("sender").setString(mail.sender.empty() ? Serialize::text("mail_system") : mail.sender);
    need<Label>("sender").setColorId(isDone ? "Gray" : "A6");
    need<Label>("time").setString(getSentTime(mail.time));
    // Depends on the mail alone, so selecting a row doesn't remove its dot.
    refreshRedDot(need("row"), mail.isWaiting());
}
