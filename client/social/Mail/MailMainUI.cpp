/*
 * Shows the mail list next to the letter of the selected mail. refresh() copies the list from the
 * MailManager, makes sure that an existing mail is selected, and updates the rows and the letter.
 * choose() changes the selection, refreshes and then asks the manager to mark the mail as read.
 * The manager's replies come back through onMailListChange(), which compares the old copy in
 * m_mails with the new state.
 */
#include "Mail/MailMainUI.h"

#include <algorithm>
#include <functional>
#include <ranges>

#include "Elements/Marks.h"
#include "Item/ItemRow.h"
#include "Legion/FamilyManager.h"
#include "Mail/MailItemView.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "platform/Label.h"
#include "shared/legion/FamilyPowerConfig.h"

REGISTER_DIALOG(MailMainUI, "Mail.MailMainUI");

void MailMainUI::initNode() {
    need("letter.gift.take").onTap([this] { MailManager::instance().onGetMailRewardRequest(m_chosen); });
    observe(MailManager::instance());
    refresh();
}

// Updates the dialog. If the player has just taken the items of the selected mail, selects the next mail whose items he
// can still take.
void MailMainUI::onMailListChange() {
    // Must happen before refresh(), which replaces m_mails. That copy is what still shows the mail
    // with its items, and "before" points into it.
    const Mail *before = findIn(m_mails, m_chosen, &Mail::id), *mail = MailManager::instance().getMail(m_chosen);
    const bool isTaken = before && before->canTake() && mail && !mail->canTake();
    refresh();
    if (!isTaken) return;
    // Searches from the taken mail to the end, then from the top. If the third of five mails was
    // taken and the last two have nothing to take, the first two are tried next.
    auto next =
        std::find_if(std::ranges::find(m_mails, m_chosen, &Mail::id), m_mails.end(), std::mem_fn(&Mail::canTake));
    if (next == m_mails.end()) next = std::ranges::find_if(m_mails, &Mail::canTake);
    if (next == m_mails.end()) return;
    // Must be worked out before choose(), which replaces m_mails and makes "next" invalid. The
    // place counts from 1, so the mail at index 3 gives 4.
    const auto place = static_cast<int>(next - m_mails.begin()) + 1;
    choose(next->id);
    showList().scrollTo(place);
}

// The selected mail stays selected as long as it exists.
void MailMainUI::refresh() {
    m_mails = MailManager::instance().getMailList();
    const bool isThere = std::ranges::find(m_mails, m_chosen, &Mail::id) != m_mails.end();
    need("letter").setVisible(!m_mails.empty());
    // Happens when the dialog opens, as m_chosen is 0, or when the selected mail is gone. choose()
    // calls refresh() again, which then finds the mail and goes on below. With an empty list, the
    // letter stays hidden.
    if (!isThere && !m_mails.empty()) return choose(m_mails.front().id);
    showList();
    if (const Mail* mail = MailManager::instance().getMail(m_chosen)) refreshLetter(*mail);
}

RankPageListLayer& MailMainUI::showList() {
    const auto infoOf = [this](const Mail& mail) {
        return MailItemView::Info{.mail = mail, .isChosen = mail.id == m_chosen};
    };
    return showRows<MailItemView>(need("tray.list"), m_mails | std::views::transform(infoOf),
                                  [this](int64_t id) { choose(id); });
}

void MailMainUI::choose(int64_t id) {
    const bool isOther = std::exchange(m_chosen, id) != id;
    refresh();
    // A tap on the mail that is already selected doesn't ask for this jump.
    if (isOther) need<ScrollView>("letter.text").scrollToTop();
    MailManager::instance().onReadMailRequest(id);
}

void MailMainUI::refreshLetter(const Mail& mail) {
    Node& letter = need("letter");
    letter.need<Label>("title").setString(mail.title);
    const auto post = FamilyPowerConfig::find(mail.senderTitle);
    letter.need<Label>("post").setString(post ? post->title : "");
    letter.need<Label>("sender").setString(mail.sender.empty() ? Serialize::text("mail_system") : mail.sender);
    letter.need<Label>("time").setString(getSentTime(mail.time));

    // If the mail came without items, the text fills their area, too.
    constexpr float kLine = 30, kGifts = 116;
    auto& text = letter.need<ScrollView>("text");
    // Has to be set before the width is read below. With items, 116 units stay free at the bottom.
    text.getParent()->setPlacement({.left = 0, .right = 0, .top = 0, .bottom = mail.rewards.empty() ? 0 : kGifts});
    const float width = text.getContentSize().width;
    const auto page = std::make_shared<Node>();
    // The fixed width makes the text wrap, and the resulting height decides how long the page is.
    auto& words = page->add(
        std::make_shared<Label>(mail.text, Label::Style{.color = "paperInk", .width = width, .lineHeight = kLine}));
    page->setContentSize({width, words.getContentSize().height});
    words.setPlacement({.left = 0, .top = 0});
    // The seal needs both a sender's title that the config knows and a legion of the player. It
    // adds 60 units to the page, so a text 300 high gives a page of 360.
    if (const std::string legion = FamilyManager::instance().getMyFamilyName(); post && !legion.empty()) {
        constexpr float kSeal = 2 * kLine;  // space for the legion's seal below the text
        page->setContentSize({width, words.getContentSize().height + kSeal});
        page->add(std::make_shared<TextBadge>(TextBadge::Kind::Seal, legion)).setPlacement({.right = 10, .bottom = 14});
    }
    // This method runs at each refresh with a mail, so the old page has to go before the new one
    // is added.
    text.clear();
    text.pushNode(page);

    letter.need("gift").setVisible(!mail.rewards.empty());
    auto& rewards = letter.need<ScrollView>("gift.rewards");
    rewards.clear();
    const auto row = create<ItemRow>(ItemRow::Look{.size = 66, .names = ItemRow::Names::Below}, 22.f);
    row->show(mail.rewards);
    rewards.pushNode(row);
    letter.need("gift.take").setVisible(mail.canTake());
    // The opposite tests of canTake() keep this and the button from showing together. The test for
    // rewards hides it in mails that came without items.
    letter.need("gift.taken").setVisible(!mail.canTake() && !mail.rewards.empty());
}
