#pragma once

#include <string>

#include "platform/Node.h"

struct ArmDetailsConfig;
class Hero;

// Some soldiers of a troop type on a round stone. The position of the node is the middle of the stone. In layouts:
// <TroopStand/>
class TroopStand : public Node {
public:
    struct Info {
        int type = 1;
        std::string tones;
        bool isLit = false;    // bright stone, for example under the chosen troop
        bool isMany = false;   // shows six soldiers, for a higher phase
        std::string standard;  // character on their flag; empty: no flag
        std::string picture;   // file that replaces the soldiers, if it exists
    };
    void show(const Info& info);
    // Shows the soldiers on the drill field. The position of the node is the lower left corner of the field.
    void showDrill(const Info& info);
    static Info infoOf(const ArmDetailsConfig& arm, bool isLit = false);
    // Returns the colours of the hero's country.
    static std::string tonesOf(const Hero& hero);

private:
    void addSoldier(const Info& info, const char* action, float scale, Vec place);
};
