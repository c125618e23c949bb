#pragma once

#include <functional>
#include <string>

#include "BossHall/PrincipalBossManager.h"
#include "NodeView.h"

// What is left until then, in the words of this text: 重生倒计时:00:12:45
std::string timeUntil(const char* key, int64_t end);

// A boss of the hall: how much of him is left, or when he is back.
class KingBossListItem : public NodeView {
public:
    struct Entry {
        BossKey boss;
        bool isChosen = false;
    };
    explicit KingBossListItem(std::function<void(const BossKey&)> choose);
    void setModel(const Entry& entry);
    void refresh();  // his times run

private:
    void showWholeBoss();
    void showExclusiveBoss();
    void showWords(const std::string& first, const char* color, const std::string& second = "");
    void showMark(const char* key);  // null: none

    Entry m_entry;
    int m_quality = 5;
};
