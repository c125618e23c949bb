/*
 * Fills one row of the boss list and keeps it up to date. setModel() stores the entry, sets the
 * parts that stay fixed for this boss and then calls refresh(), which works out everything that
 * depends on the clock and on the data in PrincipalBossManager. refresh() starts from a bare row,
 * lets the method for the boss's kind show what applies, and at the end takes its colours from
 * what that method has left visible, so the order of these steps matters.
 */
#include "BossHall/KingBossListItem.h"

#include "Elements/Marks.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemUtil.h"
#include "Player/GamePlayer.h"
#include "Registry.h"
#include "Serialize.h"
#include "Util/TimeText.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

// An end that has passed, or 0 for "none", gives a remaining time of zero instead of a negative
// one.
std::string timeUntil(const char* key, int64_t end) {
    const int64_t left = std::max<int64_t>(0, end - serverTime());
    return Serialize::format(key, formatTime("H:M:S", left));
}

KingBossListItem::KingBossListItem(std::function<void(const BossKey&)> choose) {
    fileName = "MenuScene/NodeUI/KingBossListItem";
    // The handler reads m_entry when the touch ends, so it reports the boss that setModel() stored
    // last.
    setTouch({.onEnded = [this, choose = std::move(choose)](const Touch&) { choose(m_entry.boss); }, .isScale = false});
}

void KingBossListItem::setModel(const Entry& entry) {
    m_entry = entry;
    const auto row = PrincipalBossManager::getBoss(entry.boss);
    if (!row) return;
    need<ThemeBox>("bg").setLook(entry.isChosen ? Look::ListRowSelected : Look::ListRow);
    auto& icon = need<Sprite>("icon");
    const auto hero = HeroConfig::find(row->icon);
    const Theme::Person person = hero ? personOf(*hero) : Theme::Person{row->name, 5};
    // Kept because refresh() has to restore this colour whenever the boss stops being away,
    // without looking up the hero again.
    m_quality = person.quality;
    icon.setImage(ItemUtil::getIconImage(row->icon), Theme::portrait(person, icon.getContentSize().width));
    need<Label>("name").setString(row->name);
    need<Label>("level").setString(Serialize::format("Boss_level", row->boss_level));
    refresh();
}

void KingBossListItem::refresh() {
    // The row may still show the state of a second ago. Without this reset, a boss who has just
    // returned would keep his mark and his countdown.
    for (const char* part : {"tries", "life", "words"}) need(part).setVisible(false);
    showMark(nullptr);
    const int level = PrincipalBossManager::getMissingLevel(m_entry.boss);
    const bool isWhole = m_entry.boss.kind == BossKind::kAllBoss;
    // A national boss shows his state even if the player's level is too low, so that a dead one
    // still gets his mark. An exclusive boss below the level shows nothing but the level text.
    if (isWhole)
        showWholeBoss();
    else if (level == 0)
        showExclusiveBoss();
    // Runs after showWholeBoss() because the required level replaces the attempts and the
    // countdown which that method may have shown. The mark stays.
    if (level > 0) {
        need("tries").setVisible(false);
        showWords(Serialize::format(isWhole ? "Boss_lordLevel" : "Boss_hallLevel", level), "New8");
    }
    // The mark doubles as the sign that the boss is dead or has escaped. It takes precedence over
    // the lock, so the two never appear together.
    const bool isMarked = need("mark").isVisible();
    need("lock").setVisible(level > 0 && !isMarked);
    const bool isAway = level > 0 || isMarked;
    need("icon").setOpacity(isAway ? 64 : 255);
    need<Label>("name").setColorId(isAway ? "Gray" : "Q" + std::to_string(m_quality));
    need<Label>("level").setColorId(isAway ? "Gray" : "A2");
}

void KingBossListItem::showWholeBoss() {
    const int id = m_entry.boss.id;
    // Without this check, a boss whom the server hasn't sent yet would look dead, because
    // getLeftChallenges() returns 0 for him too.
    if (!PrincipalBossManager::instance().getWholeBoss(id)) return;
    const int left = PrincipalBossManager::instance().getLeftChallenges(id);
    const int all = WholeNationBossConfig::find(id)->challenge_time;
    if (left == 0) {
        showMark("Boss_dead");
        return showWords(timeUntil("Boss_reborn", PrincipalBossManager::instance().getReturnTime(id)), "B1");
    }
    need("tries").setVisible(true);
    // With 30 of 40 challenges left, the bar stands at 75 percent.
    need<ProgressBar>("tries.bar").setPercent(100.f * static_cast<float>(left) / static_cast<float>(all));
    need<Label>("tries.text").setString(std::to_string(left) + "/" + std::to_string(all));
}

void KingBossListItem::showExclusiveBoss() {
    const auto& manager = PrincipalBossManager::instance();
    const auto* boss = manager.getExclusiveBoss(m_entry.boss.id);
    if (!boss) return;
    if (boss->dead()) {
        // A boss who is gone but has life left wasn't defeated: he escaped.
        showMark(boss->hp() > 0 ? "Boss_escaped" : "Boss_dead");
        return showWords(Serialize::format("Boss_comes", formatDate("H:M:S", boss->lift_time())), "B1");
    }
    // An owner replaces the life bar, which appears only for a living boss whom nobody occupies.
    if (const int64_t end = manager.getOwnedUntil(boss->boss_id()))
        return showWords(Serialize::format("Boss_owner", boss->roleinfo().role_name()), "A1",
                         timeUntil("Boss_rowOwnedTime", end));
    need("life").setVisible(true);
    need<ProgressBar>("life.bar").setPercent(static_cast<float>(boss->hp()));
    need<Label>("life.text").setString(Serialize::format("Boss_rowLife", boss->hp()));
}

void KingBossListItem::showWords(const std::string& first, const char* color, const std::string& second) {
    need("words").setVisible(true);
    auto& line = need<Label>("words.first");
    line.setString(first);
    line.setColorId(color);
    need("words.second").setVisible(!second.empty());
    need<Label>("words.second").setString(second);
}

void KingBossListItem::showMark(const char* key) {
    auto& mark = need<TextBadge>("mark");
    mark.setVisible(key != nullptr);
    if (key) mark.setString(Serialize::text(key));
}
