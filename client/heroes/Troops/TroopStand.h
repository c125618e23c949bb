#pragma once

#include <string>
#include <vector>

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
        std::string picture;   // file of the final picture, which replaces the soldiers
    };
    void show(const Info& info);
    // Shows the soldiers on the drill field. The position of the node is the lower left corner of the field.
    void showDrill(const Info& info);
    static Info infoOf(const ArmDetailsConfig& arm, bool isLit = false);
    // Returns the colours of the hero's country.
    static std::string tonesOf(const Hero& hero);

private:
    struct Soldier {
        Vec place;
        float scale = 1;
        const char* action = "";  // end of the drawing's name
    };
    // Adds the soldiers as one picture, which covers `box`. `isTemplate`: see Texture::Layers.
    void addSoldiers(const Info& info, const std::vector<Soldier>& men, const Rect& box, bool isTemplate = true);
};
