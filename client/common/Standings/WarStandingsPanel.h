#pragma once

#include <string>
#include <vector>

#include "Dialog.h"

class Node;

// Lets a tap on a row of a ranking open the lord's card.
void showLordOnTap(Node& row, int64_t roleId);

// Who stands where in a war: lords, or teams by their leaders.
struct WarStanding {
    int64_t id = 0;  // of the lord
    int rank = 0, level = 0;
    std::string name;
    std::string from;  // his legion, or his server
    int64_t value = 0;
    int64_t count = 0;  // where the ranking has a second column of numbers
};

// Base of the rankings of the wars. The player's own place stands below the list.
class WarStandingsPanel : public Dialog {
public:
    struct Words {  // keys of texts; a column without one is left out
        const char* title;
        const char* from = nullptr;
        const char* value;
        const char* count = nullptr;
        const char* level = "Lv";  // stands before the levels of the list
    };
    explicit WarStandingsPanel(Words words);

protected:
    void initNode() override;
    void refresh();  // the data are others now
    virtual std::vector<WarStanding> getRankData() const = 0;
    virtual WarStanding getMyRank() const = 0;
    // Who has no place still finds himself.
    static WarStanding withoutPlace(std::string from = "");

private:
    const Words m_words;
};
