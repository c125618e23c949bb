/*
 * Shows the soldiers of a troop type on a stone or on a drill field. show() and showDrill() first
 * remove the old children, then choose places and scales for the men and pass them to
 * addSoldiers(), which paints them into one texture and adds it as a single sprite. The static
 * helpers derive the input, an Info or the name of its colours, from a config row or a hero.
 */
#include "Troops/TroopStand.h"

#include <algorithm>
#include <vector>

#include "Figures/Company.h"
#include "Hero/Hero.h"
#include "platform/Art.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"
#include "shared/heroes/ArmTables.h"

namespace {

const Layout::NewElement troopStandElement("TroopStand", [](LayoutElement& e) {
    const TroopStand::Info sample{.type = e.integer("type", 1), .isLit = e.flag("lit"), .isMany = e.flag("many")};
    auto stand = std::make_shared<TroopStand>();
    if (!e.isFilledByCode()) stand->show(sample);
    return stand;
});

struct Soldiers {
    const char* art;
    float scale;
    std::vector<Vec> places;  // positions on the stone, from back to front
};
const Soldiers& soldiersOf(int type) {
    static const std::vector<Vec> kThree{{-25, 0}, {25, 0}, {0, -13}};
    static const Soldiers kAll[] = {{"soldier-foot", 1.3f, kThree},
                                    {"soldier-horse", 1.12f, {{-34, 2}, {34, 1}, {0, -15}}},
                                    {"soldier-bow", 1.3f, kThree},
                                    {"soldier-car", 0.86f, {{0, -10}}}};
    // A type outside 1 to 4 gets the nearest entry, so that the index stays inside the table: type
    // 0 gives index 0, and type 7 gives index 3.
    return kAll[std::clamp(type, 1, 4) - 1];
}

}  // namespace

std::string TroopStand::tonesOf(const Hero& hero) { return "country" + std::to_string(hero.getCountry()); }

TroopStand::Info TroopStand::infoOf(const ArmDetailsConfig& arm, bool isLit) {
    // The hundreds digit decides about the colours and the thousands are the type: id 2103 gives
    // type 2 and digit 1, so "guards", while id 2003 gives digit 0, so "veterans".
    const bool isOfCountry = arm.id / 100 % 10 > 0;  // the other troops are the same for all countries
    return {.type = arm.id / 1000,
            .tones = isOfCountry ? "guards" : "veterans",
            .isLit = isLit,
            .picture = "Icons/Arm/" + std::to_string(arm.arm_card) + ".png"};
}

void TroopStand::show(const Info& info) {
    removeAllChildren();
    addChild(std::make_shared<Art>(info.isLit ? "stone-base-lit" : "stone-base"));
    if (!info.standard.empty()) add(makeStandard(info.standard, info.tones, 88)).setPosition(-56, 2);
    std::vector<Soldier> men;
    if (info.isMany) {
        // Listed from back to front like the places above, because the men are painted in this
        // order and a later one covers an earlier one.
        for (const Vec place : {Vec{-15, 12}, {17, 11}, {-46, 4}, {46, 3}, {-25, -12}, {25, -13}})
            men.push_back({place, 0.82f});
    } else {
        for (const Vec place : soldiersOf(info.type).places) men.push_back({place, 1});
    }
    addSoldiers(info, men, {-72, -30, 144, 104});
}

void TroopStand::showDrill(const Info& info) {
    removeAllChildren();
    if (!info.standard.empty()) add(makeStandard(info.standard, info.tones, 76)).setPosition(26, 106);
    addSoldiers(info, {{{60, 74}, 0.98f}, {{106, 84}, 0.98f}, {{110, 16}, 1.6f, "-attack"}}, {4, 0, 222, 160}, false);
}

void TroopStand::addSoldiers(const Info& info, const std::vector<Soldier>& men, const Rect& box, bool isTemplate) {
    // Captures copies, so that the drawing doesn't depend on the caller's list of men, which is a
    // temporary in showDrill().
    const auto draw = [=, soldiers = soldiersOf(info.type), tones = info.tones](Canvas& canvas) {
        // Converts places to a canvas whose y grows downwards from the top of the box. In the box
        // {-72, -30, 144, 104}, whose top is 74, the man at (0, -13) is painted at x = 72, y = 87.
        for (const Soldier& man : men)
            Art::paint(canvas, {std::string(soldiers.art) + man.action, tones, soldiers.scale * man.scale},
                       man.place.x - box.x, box.getMaxY() - man.place.y);
    };
    // The places of the men aren't part of the key. The width tells the stone (144) from the drill
    // field (222), so another arrangement with the same type, colours, isMany and width would need
    // a key of its own.
    const auto texture = picture(keyOf("troop", info.type, info.tones, info.isMany, box.width), {box.width, box.height},
                                 0, {.subject = draw, .isTemplate = isTemplate});
    texture->name = soldiersOf(info.type).art + (":" + info.tones);
    add(std::make_shared<Sprite>(pictureOf(info.picture, texture))).setPosition(box.getCenterXY());
}
