/*
 * Holds what the dialogs for the legion's and the player's sciences share: a list of rows for one
 * troop type, its updates and the effects after a raise. Changes of the legion, its buildings or
 * the player refresh the existing rows, while another troop type replaces them.
 */
#include "Sciences/FamilyScienceRow.h"

#include "Util/NodeUtil.h"
#include "platform/Audio.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"

void FamilyScienceRow::celebrate() {
    constexpr const char* kFlash = "TiHuan2";
    constexpr const char* kDone = "Task";
    Node& item = need("item");
    const Size size = item.getContentSize();
    const Vec middle{size.width / 2, size.height / 2};
    // The name marks a running effect, so a second raise in quick succession doesn't stack another
    // one on top.
    if (!item.getChildByName(kFlash)) playEffect(item, kFlash, middle).setName(kFlash);
    if (item.getChildByName(kDone)) return;
    Node& done = playEffect(item, kDone, middle + Vec{size.width, 0});
    done.setName(kDone);
    done.setScale(0.7f);
}

void FamilyScienceRow::showState(const std::string& image, bool isMaxLevel) {
    need<Sprite>("item.image").setImage(image);
    need("full").setVisible(isMaxLevel);
    auto& button = need<Button>("ok");
    button.setVisible(!isMaxLevel);
    onTapIf(button, [this] { return getRefusal(); }, [this] { raise(); });
    need("item.up").setVisible(!isMaxLevel && button.looksEnabled());
}

// ---------------------------------------------------------------- the dialog

void FamilyScienceDialog::initListener() {
    FamilyDialog::initListener();
    observe(FamilyRatingManager::instance());
    observe(FamilyBuildManager::instance());
    observe(GamePlayer::instance());
}

void FamilyScienceDialog::showSciences(FamilyScienceTab troops) {
    auto& list = need<ScrollView>("list");
    list.clear();
    // Both the list and m_rows hold the rows, so both must be emptied; otherwise refresh would go
    // on updating rows of the former troop type.
    m_rows.clear();
    for (const int id : GameScienceData::getScienceIds(troops)) {
        m_rows.push_back(createRow(id));
        list.pushNode(m_rows.back());
    }
    fitToList(*m_csNode, list);
    // New rows have no content yet, so they are filled at once instead of at the next change.
    onMyFamilyChange();
}

void FamilyScienceDialog::refresh(const FamilyModel& family) {
    for (const auto& row : m_rows) row->refresh(family);
}

void FamilyScienceDialog::celebrate(int id) {
    for (const auto& row : m_rows) {
        if (row->getId() != id) continue;
        row->celebrate();
        Audio::playEffect("Recruit_Change.mp3");
    }
}
