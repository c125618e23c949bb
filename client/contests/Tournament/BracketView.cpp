/*
 * Turns the knockout bracket and the current stage into a picture: a lord or a state in each
 * place, the champion's portrait, and the paths between the places. show() runs three steps that
 * each read the bracket from the manager, so it has to be called again when the bracket or the
 * stage changes. The stage limits what is shown: a lord whom the bracket already holds stays
 * hidden until the fights for his place are over. The paths are first reduced to flags in Roads,
 * which the painter then draws. Taps are wired once in initNode() and lead to the lord's info or
 * to bet().
 */
#include "Tournament/BracketView.h"

#include "Looks/PlayerPictures.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Tournament/BetsPanel.h"
#include "Tournament/BracketPlace.h"
#include "Tournament/CompetitionManager.h"
#include "platform/Canvas.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Palette.h"
#include "platform/Sprite.h"
#include "platform/ThemePictures.h"

using CompetitionCalendar::KnockoutPart;
using CompetitionCalendar::stageOf;

namespace {

// ---------------------------------------------------------------- the paths between the places

// Whether the path from each place to the next level is golden, by level and place.
struct Roads {
    // Element place - 1 of a level is true if the lord in this place has won his match.
    // drawRoads() reads the levels 16, 8, 4 and 2 with at(), so all four must be present, with one
    // flag for each place.
    std::map<int, std::vector<bool>> won;
    std::string key() const {
        std::string key = "bracket-roads";
        for (const auto& [level, places] : won) {
            key += '|';
            for (const bool isWon : places) key += isWon ? '1' : '0';
        }
        // A change of a single flag changes the key. If the lord in place 1 has won the final, it
        // begins with "bracket-roads|10|".
        return key;
    }
};

// Positions of the places in the layout: the centre of a place, and the upper and lower edge of a level.
float xOf(int level, int place) {
    // The places of a level share the width evenly. On level 16 each gets 54, so places 1 and 2
    // are centred at 33 and 87. Their winner's place on level 8 is centred at 60, exactly between
    // them.
    constexpr float kRim = 6, kWidth = 864;
    return kRim + kWidth / static_cast<float>(level) * (static_cast<float>(place) - 0.5f);
}
float topOf(int level) { return level == 16 ? 252 : level == 8 ? 191 : level == 4 ? 134 : 80; }
float footOf(int level) { return topOf(level) + 36; }

void drawRoad(Canvas& c, const std::vector<Vec>& way, bool isWon) {
    const auto draw = [&](Ink ink, float width) {
        c.newPath();
        c.moveTo(way.front().x, way.front().y);
        for (const Vec& point : way) c.lineTo(point.x, point.y);
        c.stroke(ink, width);
    };
    if (!isWon) return draw(Palette::text3, 3.4f);
    // The strokes lie on top of each other and become narrower, which leaves a bronze rim and a
    // pale core. In another order, the widest one would cover the rest.
    draw(Palette::bronze0, 7);
    draw(Palette::gold, 4.2f);
    draw(Palette::paleGold, 1.4f);
}

void drawRoads(Canvas& c, Size size, const Roads& roads) {
    constexpr float kRing = 80, kFinalist = 66, kFinalHeight = 98;
    // Plain paths are drawn first, so that the golden ones lie on top where they meet.
    for (const bool isWon : {false, true}) {
        for (const int level : {16, 8, 4}) {
            const std::vector<bool>& won = roads.won.at(level);
            for (int place = 1; place <= level; ++place) {
                if (won[static_cast<size_t>(place) - 1] != isWon) continue;
                const int match = (place + 1) / 2;
                // Places 5 and 6 play match 3, whose flags are the elements 5 and 4. One set flag
                // is enough to make the match decided.
                const bool isDecided =
                    won[static_cast<size_t>(match) * 2 - 1] || won[static_cast<size_t>(match) * 2 - 2];
                // The height at which both paths of a match turn towards each other. For level 16
                // it is 239, between the top of this level at 252 and the foot of level 8 at 227.
                const float turn = topOf(level) - (level == 16 ? 13.0f : 11.0f);
                std::vector<Vec> way{
                    {xOf(level, place), topOf(level)}, {xOf(level, place), turn}, {xOf(level / 2, match), turn}};
                // If the match is decided, only the winner's path includes the last piece up to the next place.
                if (isWon || !isDecided) way.push_back({xOf(level / 2, match), footOf(level / 2)});
                drawRoad(c, way, isWon);
            }
        }
        // The finalists' paths run horizontally towards the centre, at half the height of their
        // places (80 to 116). As side points outwards, subtracting it moves the start inwards: for
        // place 1 from 222 to 288.
        for (const int place : {1, 2}) {
            if (roads.won.at(2)[static_cast<size_t>(place) - 1] != isWon) continue;
            const float side = place == 1 ? -1 : 1;
            drawRoad(c,
                     {{xOf(2, place) - side * kFinalist, kFinalHeight}, {size.width / 2 + side * kRing, kFinalHeight}},
                     isWon);
        }
    }
}

class BracketRoads : public DrawnGround {
public:
    // Starts with all flags false, so there are plain paths to draw before the first bracket is
    // shown.
    BracketRoads() : DrawnGround({}, {}) {
        show(
            {{{16, std::vector<bool>(16)}, {8, std::vector<bool>(8)}, {4, std::vector<bool>(4)}, {2, {false, false}}}});
    }
    void show(const Roads& roads) {
        // The painter captures a copy of the flags, so it doesn't depend on the caller's Roads,
        // which is a local variable in showRoads().
        setPaint(roads.key(), [roads](Canvas& canvas, Size size) { drawRoads(canvas, size, roads); });
    }
};

const Layout::NewElement bracketRoadsElement("BracketRoads",
                                             [](LayoutElement&) { return std::make_shared<BracketRoads>(); });

std::string placeName(int level, int place) {
    return level == 1 ? "champion" : "place" + std::to_string(level) + "_" + std::to_string(place);
}

}  // namespace

// ---------------------------------------------------------------- the places

void BracketView::initNode() {
    const auto look = [](int64_t roleId) { g_scene->openDialog("Player.RoleInfoPanel", {{"id", roleId}}); };
    // Place i of a level goes to the winner of match i on the level with twice as many lords. The
    // button at place 3 of level 4 therefore opens the bets on match 3 of level 8.
    for (const int level : {16, 8, 4, 2, 1}) {
        for (int place = 1; place <= level; ++place)
            need<BracketPlace>(placeName(level, place)).setHandlers(look, [=] { bet(2 * level, place); });
    }
}

void BracketView::show(CompetitionState stage) {
    for (const int level : {16, 8, 4, 2, 1}) showLevel(level, stage);
    showWinner(stage);
    showRoads(stage);
}

// Shows the places of a level. Until the match for a place is decided, the place shows the state of this match.
void BracketView::showLevel(int level, CompetitionState stage) {
    const int below = 2 * level;
    const CompetitionBracket& bracket = tournament().getBattleRank();
    const CompetitionBracket::Places& places = bracket.getRank(level);
    const bool takesBets = stage == stageOf(below, KnockoutPart::kBets) && !bracket.isEmpty();
    const int64_t own = GamePlayer::instance().getPlayerID();
    for (int i = 1; i <= level; ++i) {
        auto& view = need<BracketPlace>(placeName(level, i));
        const auto* place = static_cast<size_t>(i) <= places.size() ? &places[static_cast<size_t>(i) - 1] : nullptr;
        // The order of the cases matters: bets and fights come before the lord, so a name that has
        // arrived early can't give away the result. Level 16 has no earlier match and depends only
        // on whether its lords are known.
        if (level < 16 && takesBets) {
            const auto match = bracket.getMatch(below, i);
            view.showBets(match.isComplete() && !match.has(own));
        } else if (level < 16 && stage == stageOf(below, KnockoutPart::kFights)) {
            view.showFight();
        } else if (!place || place->player.id <= 0 || (level < 16 && stage <= stageOf(below, KnockoutPart::kFights))) {
            // Also covers an empty bracket, for which place is null. The comparison of stages
            // relies on CompetitionState being in chronological order.
            view.showAwaited();
        } else {
            view.showPlayer(*place, place->player.id == own,
                            tournament().getBetInfoWithRoleIds({place->player.id}, level) != nullptr);
        }
    }
}

void BracketView::showWinner(CompetitionState stage) {
    const CompetitionBracket::Places& champion = tournament().getBattleRank().getRank(1);
    const bool isKnown = stage == CompetitionState::kbutton && !champion.empty() && champion.front().player.id > 0;
    need("winner").setVisible(isKnown);
    if (!isKnown) return;
    const auto& winner = champion.front().player;
    setPlayerIconNodeImage(need<Sprite>("winner.icon"), winner.icon, winner.name);
}

// The path to the champion's place becomes golden when his name appears.
void BracketView::showRoads(CompetitionState stage) {
    Roads roads;
    for (const int level : CompetitionCalendar::kLevels) {
        std::vector<bool>& won = roads.won[level];
        for (const auto& place : tournament().getBattleRank().getRank(level))
            won.push_back(place.winId > 0 && place.winId == place.player.id &&
                          (level > 2 || stage == CompetitionState::kbutton));
        // Fills up with false if the bracket is empty, because drawRoads() accesses every place
        // without checking the size.
        won.resize(static_cast<size_t>(level));
    }
    need<BracketRoads>("roads").show(roads);
}

void BracketView::bet(int level, int match) {
    const CompetitionBracket& bracket = tournament().getBattleRank();
    // Tests the same two conditions as showLevel(), but gives a separate message for each. If the
    // player's own lord has no opponent yet, the missing opponent is reported.
    const auto players = bracket.getMatch(level, match);
    if (!players.isComplete())
        g_scene->showTipByKey("Competition_tooFew");
    else if (players.has(GamePlayer::instance().getPlayerID()))
        g_scene->showTipByKey("Competition_ownMatch");
    else
        g_scene->openDialog<BetsPanel>({.level = level, .index = match});
}
