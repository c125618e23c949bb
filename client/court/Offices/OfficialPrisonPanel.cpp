/*
 * Shows the prison and lets the emperor fill its cells. OfficialPrisonPanel turns the open tab and
 * a row into a cell number and hands it to one of three views, which are reused for all tabs and
 * read their prisoner from OfficialManager. Beatings and imprisonments go out as requests to the
 * manager; its notices come back through the observer methods, which refresh the views and the red
 * dots. An empty cell leads the emperor to OfficialPrisonSearchPanel, which looks for a lord and
 * sends him to that cell.
 */
#include <algorithm>

#include "AudioEngineEx.h"
#include "Dialog.h"
#include "NodeView.h"
#include "Offices/CourtTalk.h"
#include "Offices/Courtier.h"
#include "Offices/OfficialAwardItemView.h"
#include "Offices/OfficialManager.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/TimeText.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"

namespace {

// A prison cell with its prisoner, the accusation, the remaining time and the button to beat him (杖责).
class OfficialPrisonItemView : public NodeView {
public:
    OfficialPrisonItemView() { fileName = "MenuScene/NodeUI/OfficialPrisoner"; }

    void updateWithPrisonId(int cell, bool isFirst);
    void updateTime();
    void updateTip(int cell);

protected:
    void initNode() override;

private:
    void refresh();
    void hit();

    // 0 until the first updateWithPrisonId; real cells count from 1.
    int m_cell = 0;
    // True for the first occupied cell of the tab. Its button is highlighted if the player has a free beating left.
    bool m_isFirst = false;
    // Role id shown by the last refresh, 0 for an empty cell. Comparing it with the current one
    // tells a release or a new prisoner from a mere redraw.
    int64_t m_prisoner = 0;
    std::optional<CourtTalk> m_talk;
};

// The handlers read m_cell when tapped instead of capturing a number, because the view moves to
// another cell with each change of tab.
void OfficialPrisonItemView::initNode() {
    m_talk.emplace(need("speek"));
    for (const char* button : {"prison_node.fanrenicon", "prison_node.hit_node"}) need(button).onTap([this] { hit(); });
    need("prison_node.wenhao").onTap([this] {
        if (OfficialManager::instance().getPrisonWithPrisonId(m_cell))
            g_scene->openDialog("Official.OfficialPersonPanel", {{"prisonId", m_cell}});
    });
    need("jiahao").onTap([this] {
        if (OfficialManager::instance().myIsEmperor())
            g_scene->openDialog("Official.OfficialPrisonSearchPanel", {{"types", m_cell}});
        else
            g_scene->showTipByKey("Official_TipStr_12");
    });
}

void OfficialPrisonItemView::updateWithPrisonId(int cell, bool isFirst) {
    m_isFirst = isFirst;
    // The exchange stores the new cell and returns the old one, so this block runs just when the
    // view changes its cell. Without the reset of m_prisoner, going from a held cell 1 to an empty
    // cell 4 would look like a release to refresh and drop the bars.
    if (std::exchange(m_cell, cell) != cell) {
        m_prisoner = 0;
        m_talk->forget();
        // A recent beating may have left the figure hidden and the dizzy picture visible. Both are
        // set back and their actions stopped, or the delayed show and hide would still run on the
        // prisoner of the new cell.
        for (const char* name : {"speek", "prison_node.hit_anim"}) need(name).setVisible(false);
        need("prison_node.fanrenicon").setVisible(true);
        for (const char* name : {"speek", "prison_node.hit_anim", "prison_node.fanrenicon"})
            need(name).stopAllActions();
    }
    refresh();
}

void OfficialPrisonItemView::refresh() {
    const msg::msgprisoner* prisoner = OfficialManager::instance().getPrisonWithPrisonId(m_cell);
    // Both flags compare with the previous refresh, so they must be worked out before m_prisoner
    // is overwritten. One prisoner directly replaced by another counts as new, not as freed.
    const bool isFreed = !prisoner && m_prisoner;
    const bool isNew = prisoner && prisoner->role_id() != m_prisoner;
    m_prisoner = prisoner ? prisoner->role_id() : 0;
    need("prison_node").setVisible(prisoner);
    for (const char* name : {"jiahao", "empty", "bars"}) need(name).setVisible(!prisoner);
    if (isFreed) {
        constexpr float kFall = 0.3f;
        // The bars start one bar height above their place and drop back onto it with a bounce.
        Node& bars = need("bars");
        const Vec place = bars.getPlacedPosition();
        bars.setPosition(place + Vec{0, bars.getContentSize().height});
        bars.runAction(moveTo(kFall, place).eased(Ease::BounceOut));
    }
    // The accusation belongs to the cell and not to the prisoner, so it is set before the return
    // for empty cells.
    if (const auto row = GameOfficialPosition::getPrisonConfig(m_cell))
        need<Label>("zuiming").setRichText("<New1>" + row->accusation + "：<New8>" + row->desc);
    if (!prisoner) {
        const bool isEmperor = OfficialManager::instance().myIsEmperor();
        return need<Label>("empty.hint")
            .setString(Serialize::text(isEmperor ? "Official_jailHint" : "Official_TipStr_12"));
    }
    need<Label>("prison_node.name").setString(prisoner->name());
    need("prison_node.juntuannode").setVisible(!prisoner->group_name().empty());
    need<Label>("prison_node.juntuannode.juntuanname").setString(prisoner->group_name());
    auto& figure = need<Sprite>("prison_node.fanrenicon");
    // The picture depends on the prisoner's name, so a refresh with the same prisoner keeps the
    // texture it has.
    if (isNew) figure.setTexture(convictPicture(prisoner->name(), figure.getContentSize()));
    updateTime();
}

// Renews what can change while the same prisoner stays: the countdown, the price and the look of
// the button. An empty cell has none of these and is left alone.
void OfficialPrisonItemView::updateTime() {
    const OfficialManager& court = OfficialManager::instance();
    const msg::msgprisoner* prisoner = court.getPrisonWithPrisonId(m_cell);
    if (!prisoner) return;
    need<Label>("prison_node.time").setString(formatDTime("D:H:M:S", prisoner->release_time() - serverTime()));
    const auto cost = court.getPowerData().getHitCost();
    auto& button = need<Button>("prison_node.hit_node");
    // Free either because free beatings are left or because the current price is 0. The price tag
    // is then cleared, since the view may have shown one before.
    const bool isFree = court.getIsCanHit() || !cost.price;
    button.setString(isFree ? Serialize::format("Official_hitFree", court.getLeftHits(), cost.free)
                            : Serialize::text("Official_hit"));
    button.setPrice(isFree ? nullptr : Theme::drawing("ingot"), isFree ? "" : std::to_string(cost.price));
    // A price of 0 alone does not highlight the button; it takes a free beating and the first
    // occupied cell.
    button.setKind(m_isFirst && court.getIsCanHit() ? Button::Kind::Primary : Button::Kind::Secondary);
    button.setEnabledLook(!cost.isLimited);
}

// Reads the cost anew instead of relying on what the button shows. The limit is checked first, so
// neither a free nor a paid request goes out once it is reached; a paid one needs a confirmation.
void OfficialPrisonItemView::hit() {
    OfficialManager& court = OfficialManager::instance();
    const auto cost = court.getPowerData().getHitCost();
    if (cost.isLimited) {
        g_scene->showTipByKey("Official_Prison_limit");
        return;
    }
    if (court.getIsCanHit() || !cost.price) {
        court.onHitPrisonRequest(m_cell);
        return;
    }
    // The handlers keep copies of price and cell, because the view may show another cell by the
    // time the player answers. The notips text contains the price, so a price of 20 gives another
    // text than a price of 50.
    g_scene->openDialog<CostConfirmPanel>({
        .cost = cost.price,
        .desc = Serialize::text("Official_TipStr_11"),
        .notips = "OfficialManager" + std::to_string(cost.price),
        .okHandler =
            [price = cost.price, cell = m_cell] {
                if (GamePlayer::instance().checkDiamond(price))
                    OfficialManager::instance().onGetBuyHitTimeRequest(cell);
            },
        .check =
            [price = cost.price, cell = m_cell] {
                // Tells whether the question still holds. If it was asked at a price of 20 and the
                // price is 50 by now, or if the cell has been emptied, the result is false.
                const OfficialManager& now = OfficialManager::instance();
                return now.getPrisonWithPrisonId(cell) && now.getPowerData().getHitCost().price == price;
            },
    });
}

// Reacts to a beating in the given cell. The panel calls this on all its views, and those showing
// another cell ignore it.
void OfficialPrisonItemView::updateTip(int cell) {
    if (cell != m_cell) return;
    updateTime();
    const msg::msgprisoner* prisoner = OfficialManager::instance().getPrisonWithPrisonId(m_cell);
    // The prisoner may be gone when the notice arrives; then there is nobody to speak or to show
    // dizzy.
    if (!prisoner) {
        m_talk->forget();
        return;
    }
    // If the talk does not accept the line, the sound and the dizzy picture are left out too.
    if (!m_talk->say(GameOfficialPosition::getRandTalk(GameOfficialPosition::getPrisonTalks(m_cell)))) return;
    AudioEngineEx::playEffect("Slap.mp3");
    constexpr float kDizzy = 2;
    Node& figure = need("prison_node.fanrenicon");
    auto& dizzy = need<Sprite>("prison_node.hit_anim");
    dizzy.setTexture(convictPicture(prisoner->name(), dizzy.getContentSize(), true));
    showOrnament(true, dizzy.need("head"), "Xuanyun");
    // Stopping the earlier actions lets a second beating start the two seconds afresh. Otherwise
    // the delayed show of the first would bring the normal figure back too early, beside the dizzy
    // one.
    for (Node* node : {&figure, static_cast<Node*>(&dizzy)}) node->stopAllActions();
    figure.runAction(sequence(hide(), delay(kDizzy), show()));
    dizzy.runAction(sequence(show(), delay(kDizzy), hide()));
}

// The prison (牢狱), with three tabs of three cells each.
class OfficialPrisonPanel : public Dialog, public OfficialObserver {
public:
    OfficialPrisonPanel() { fileName = "MenuScene/NodeUI/OfficialPrison"; }

    void onHitPrison(int cell) override {
        // The beaten cell reacts first; the refresh then renews the highlight and the red dots,
        // which depend on the free beatings left.
        for (auto* row : m_rows) row->updateTip(cell);
        refresh();
    }
    void onModifyPrison() override { refresh(); }
    void onRefreshPrisson() override { refresh(); }
    void onGetOfficialInfo() override { refresh(); }
    void update(float) override;

protected:
    void initNode() override;

private:
    // Cells are numbered through all tabs: 1 to 3 on the first, 4 to 6 on the second, 7 to 9 on
    // the third.
    static constexpr int kCells = 3, kPrisons = 3;
    void refresh();

    int m_group = 1;
    int64_t m_time = 0;
    std::vector<OfficialPrisonItemView*> m_rows;
};

// The rows must exist before a tab is selected, because the tab handler calls refresh, which
// indexes m_rows.
void OfficialPrisonPanel::initNode() {
    for (int i = 1; i <= kCells; ++i)
        m_rows.push_back(&need("fanren" + std::to_string(i)).add(create<OfficialPrisonItemView>()));
    for (auto* row : m_rows) row->setPlacement({});
    for (int group = 1; group <= kPrisons; ++group) {
        const std::string tab = "tep" + std::to_string(group);
        // The first cell of a prison supplies the name of its tab; for group 2 that is (2 - 1) * 3
        // + 1 = 4.
        if (const auto first = GameOfficialPosition::getPrisonConfig((group - 1) * kCells + 1))
            need<TabButton>(tab).setString(first->type_name);
        addTabButton(tab, need(tab), [this, group] {
            m_group = group;
            refresh();
            return true;
        });
    }
    observe(OfficialManager::instance());
    selectTabButton("tep1");
    scheduleUpdate();
}

void OfficialPrisonPanel::refresh() {
    const OfficialManager& court = OfficialManager::instance();
    bool isFirst = true;
    for (int i = 0; i < kCells; ++i) {
        const int cell = (m_group - 1) * kCells + i + 1;
        const bool isHeld = court.getPrisonWithPrisonId(cell);
        // An empty cell skips the exchange, so the flag passes on to the first held one. With cell
        // 4 empty and 5 and 6 held, just cell 5 gets true.
        m_rows[i]->updateWithPrisonId(cell, isHeld && std::exchange(isFirst, false));
    }
    // Covers the closed tabs as well, so the player sees where a prisoner waits while free
    // beatings are left.
    for (int group = 1; group <= kPrisons; ++group) {
        bool isWaiting = false;
        for (int i = 1; i <= kCells; ++i)
            isWaiting = isWaiting || court.getPrisonWithPrisonId((group - 1) * kCells + i);
        refreshRedDot(need("tep" + std::to_string(group)), isWaiting && court.getIsCanHit());
    }
}

void OfficialPrisonPanel::update(float) {
    if (std::exchange(m_time, serverTime()) == m_time) return;
    for (auto* row : m_rows) row->updateTime();
}

// The dialog in which the emperor searches for a lord and puts him into a cell (关押).
class OfficialPrisonSearchPanel : public Dialog, public OfficialObserver {
public:
    struct Args {
        int types = 1;  // the cell
        FIELDS(types);
    };
    explicit OfficialPrisonSearchPanel(Args args) : m_cell(args.types) {
        fileName = "MenuScene/NodeUI/OfficialImprison";
    }
    void onSearchPlayer(const msg::msgmember* found, OfficialSearchType) override;

protected:
    void initNode() override;

private:
    void jail();

    const int m_cell;
    msg::msgmember m_found;  // role_id 0 if nobody was found
    // Created at the first successful search, then reused for later results and hidden when nobody
    // is found.
    OfficialAwardItemView* m_row = nullptr;
};

void OfficialPrisonSearchPanel::initNode() {
    if (const auto row = GameOfficialPosition::getPrisonConfig(m_cell))
        need<Label>("text2").setRichText(Serialize::format("Official_PrisonSearch_1", row->type_name, row->accusation));
    need("figure").setVisible(false);
    need("button1").onTap([this] { close(); });
    need("button2").onTap([this] { jail(); });
    need<Button>("button2").setEnabledLook(false);  // until the search has found a lord
    const auto search = [this] {
        OfficialManager::instance().onSearchRequest(OfficialSearchType::kJail, need<TextInput>("editor").getString());
    };
    need("button3").onTap(search);
    need<TextInput>("editor").setReturnHandler(search);
    observe(OfficialManager::instance());
}

void OfficialPrisonSearchPanel::onSearchPlayer(const msg::msgmember* found, OfficialSearchType) {
    // A failed search clears the result of an earlier one, so that jail cannot send a lord who is
    // no longer shown.
    m_found = found ? *found : msg::msgmember();
    if (found && !m_row) {
        m_row = &need("hero").add(create<OfficialAwardItemView>());
        m_row->setPlacement({});
    }
    if (m_row) m_row->setVisible(found);
    need<Button>("button2").setEnabledLook(found);
    auto& figure = need<Sprite>("figure");
    figure.setVisible(found);
    if (!found) return;
    m_row->setModel({.member = *found});
    figure.setTexture(convictPicture(found->name(), figure.getContentSize()));
}

// A lord whose id is not 0 holds an office and is refused with a tip, the emperor with his own;
// the dialog stays open for another search. With role id 0 no request goes out and the dialog just
// closes.
void OfficialPrisonSearchPanel::jail() {
    if (m_found.id()) {
        const bool isEmperor = m_found.id() == OfficialType::kEmperor;
        g_scene->showTipByKey(isEmperor ? "Official_TipStr_5_c" : "Official_TipStr_2_c");
        return;
    }
    if (m_found.role_id()) OfficialManager::instance().onModifyPrisonRequest(m_cell, m_found.role_id());
    close();
}

}  // namespace

REGISTER_DIALOG(OfficialPrisonPanel, "Official.OfficialPrisonPanel");
REGISTER_DIALOG(OfficialPrisonSearchPanel, "Official.OfficialPrisonSearchPanel");
