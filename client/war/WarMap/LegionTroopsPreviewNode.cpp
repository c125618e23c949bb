/*
 * Three views that inherit from the formation screens and change single steps of them. The list
 * node asks its base class for three rows of the preview type, and each row adjusts what its base
 * class has set up. The hero cell passes its own two callbacks to the base class: one looks for
 * the hero in the formations of the legion war, the other reacts to a selection.
 */
#include "Hero/HeroManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/LegionBianDuiEditItemView.h"
#include "WarMap/LegionBianDuiNode.h"
#include "WarMap/LegionBianDuiView.h"
#include "platform/Label.h"

// Simpler variants of the formation list and of the hero in the formation editor. The list shows only the first three
// formations. No screen uses them.

class LegionTroopPreviewListView : public LegionBianDuiView {
public:
    using LegionBianDuiView::LegionBianDuiView;

protected:
    // The base class has to run first, because the touch is removed from a node that belongs to
    // its layout.
    void initNode() override {
        LegionBianDuiView::initNode();
        need("content.icon").removeTouch();
    }
    // The colour is set after the base class has refreshed the row, so it is the one that remains,
    // whatever the state.
    void refreshNode() override {
        LegionBianDuiView::refreshNode();
        constexpr Color kAnyState = rgb(0xFF00FF);
        auto& state = need<Label>("content.state");
        state.setString(state.getShownText());
        state.setColor(kAnyState);
    }
};
REGISTER_VIEW(LegionTroopPreviewListView, "Map.LegionTroopPreviewListView");

class LegionTroopsPreviewNode : public LegionBianDuiNode {
public:
    using LegionBianDuiNode::LegionBianDuiNode;

protected:
    void addTeams() override {
        constexpr int kTroops = 3;
        // The rows are requested by name, so this text must stay equal to the one under which the
        // row view is registered above.
        addRows(kTroops, "LegionTroopPreviewListView");
    }
};
REGISTER_VIEW(LegionTroopsPreviewNode, "Map.LegionTroopsPreviewNode");

class LegionTroopHeroView : public LegionBianDuiEditItemView {
public:
    struct Args {
        int hero = 0;  // hero type; 0: an empty cell
        FIELDS(hero);
    };
    // Both callbacks are static and receive the hero type as an argument. The base class can thus
    // take them before m_hero is initialised.
    explicit LegionTroopHeroView(Args args)
        : LegionBianDuiEditItemView({.getMarks = marksOf, .select = select}), m_hero(args.hero) {}
    void init() override {
        LegionBianDuiEditItemView::init();
        setModel(m_hero);
        setVisible(true);  // an empty cell is also visible
    }

private:
    // Goes through the formations from position 1 until the map returns null; with five
    // formations, the request for the sixth ends the loop. The comparison uses the hero type, not
    // the id of the single hero, so any hero of the same type counts as being in a team.
    static Marks marksOf(int heroId) {
        const WarMap& map = warMap(GameMapType::kLegionMap);
        for (int pos = 1; const LegionBianDui* team = map.getBianDui(pos); ++pos) {
            const auto& cards = team->getCardList();
            if (std::ranges::find(cards, heroId, &LegionCard::getHeroId) != cards.end()) return {.isInTeam = true};
        }
        return {};
    }
    // Searches the formations again at the time of the selection, as they may have changed since
    // the marks were drawn. A hero who is in no formation gets no reaction.
    static void select(int heroId) {
        if (marksOf(heroId).isInTeam) g_scene->showTipByKey("LegionTroops_inTeam");
    }

    const int m_hero;
};
REGISTER_VIEW(LegionTroopHeroView, "Map.LegionTroopHeroView");
