#pragma once

#include <string>

#include "platform/Node.h"

struct ArmDetailsConfig;
class Hero;

// Some soldiers of a troop type on a round stone, whose middle lies on the given place. In layouts: <TroopStand/>
class TroopStand : public Node {
public:
    struct Info {
        int type = 1;
        std::string tones;
        bool isLit = false;    // the chosen one
        bool isMany = false;   // they have grown stronger
        std::string standard;  // a word on their standard; without one there is none
        std::string picture;   // a file that takes the soldiers' place, once it is there
    };
    void show(const Info& info);
    // On the drill field, whose lower left corner lies on the given place.
    void showDrill(const Info& info);
    static Info infoOf(const ArmDetailsConfig& arm, bool isLit = false);
    // In the colours of their hero's country.
    static std::string tonesOf(const Hero& hero);

private:
    void addSoldier(const Info& info, const char* action, float scale, Vec place);
};
