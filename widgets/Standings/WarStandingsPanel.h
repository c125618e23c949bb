#pragma once

#include <string>
#include <vector>

#include "Dialog.h"

class Node;

// Lets the player tap the row to see the information about a lord.
void showLordOnTap(Node& row, int64_t roleId);

// A row of a ranking: a lord or a team.
struct WarStanding {
    int64_t id = 0;  // id of the lord, or of the team's leader
    int rank = 0, level = 0;
    std::string name;
    std::string from;  // the name of his legion, or his area (战区)
    int64_t value = 0;
    int64_t count = 0;  // for rankings with a second column of numbers
};

// Base class of several rankings, for example in the legion war and in the boss hall. The player's own place is shown
// below the list.
class WarStandingsPanel : public Dialog {
public:
    struct Words {  // keys of texts, except `level`; without `from` or `count`, this column is hidden
        const char* title;
        const char* from = nullptr;
        const char* value;
        const char* count = nullptr;
        const char* level = "Lv";  // the text before the lord's level
    };
    explicit WarStandingsPanel(Words words);

protected:
    void initNode() override;
    void refresh();  // call this when the data has changed
    virtual std::vector<WarStanding> getRankData() const = 0;
    virtual WarStanding getMyRank() const = 0;  // the player's own row

private:
    const Words m_words;
};
