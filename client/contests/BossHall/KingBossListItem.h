#pragma once

#include <functional>
#include <string>

#include "BossHall/PrincipalBossManager.h"
#include "NodeView.h"

// Returns the remaining time in the text with this key, such as "重生倒计时:00:12:45".
std::string timeUntil(const char* key, int64_t end);

// A row in the list of bosses. It shows the state of the boss, such as his owner or the time of his return, or the
// level that unlocks him.
class KingBossListItem : public NodeView {
public:
    struct Entry {
        BossKey boss;
        bool isChosen = false;
    };
    explicit KingBossListItem(std::function<void(const BossKey&)> choose);
    void setModel(const Entry& entry);
    void refresh();  // also called every second to update the times

private:
    void showWholeBoss();
    void showExclusiveBoss();
    void showWords(const std::string& first, const char* color, const std::string& second = "");
    void showMark(const char* key);  // null: hides the mark

    Entry m_entry;
    int m_quality = 5;
};
