/*
 * Shows one lord in a row and turns a tap on its button into a request. setModel() keeps a copy of
 * the lord and decides whether the button or the note is visible. A tap then runs confer() or, for
 * gifts, the caller's btnCallBack. confer() first looks for an office that the lord already holds;
 * if there is none, it sends the request at once, or goes through handOverThrone() for the throne,
 * where the player has to confirm the price.
 */
#include "Offices/OfficialAwardItemView.h"

#include "Looks/PlayerPictures.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

namespace {

bool isThrone(int office) { return office == OfficialType::kEmperor; }

// Returns the key of the text why the lord can't get the office.
const char* refusalOf(const msg::msgmember& member, int office) {
    // `member.id()` is the office that the lord holds now. confer() calls this only if it isn't 0,
    // so each of the four texts is about a lord who already has an office.
    const bool isEmperor = isThrone(member.id());
    if (isThrone(office)) return isEmperor ? "Official_TipStr_3_c" : "Official_TipStr_1_c";
    return isEmperor ? "Official_TipStr_4_c" : "Official_TipStr_6_c";
}

// Hands over the throne after a question. When the player taps OK, `check` tests whether this is still possible: he may
// have lost the throne, or the lord may have got an office.
void handOverThrone(const msg::msgmember& member) {
    const OfficialManager& court = OfficialManager::instance();
    // Keeps the id by value: the request may run after the question, when the lord that confer()
    // passed in is gone.
    const auto request = [roleId = member.role_id()] {
        OfficialManager::instance().onModifyOfficialRequest(OfficialSearchType::kHandOver, roleId,
                                                            OfficialType::kEmperor);
    };
    const msg::msgmember* emperor = court.getPowerWithOfficialId(OfficialType::kEmperor);
    const int times = emperor ? emperor->times() : 0;
    if (times == 0) return request();  // the server refuses this and sends the reason
    const int price = court.getPowerData().getDemiseCost(times);
    GamePlayer::instance().costDiamond({
        .cost = price,
        .okHandler = request,
        .desc = Serialize::text("Official_TipStr_15") + Label::escape(member.name()),
        .check =
            [times, roleId = member.role_id()] {
                // Reads the court again instead of using the values from before the question. An
                // unchanged `times` also means that the price in the question is still the right
                // one, as getDemiseCost() depends on it.
                const OfficialManager& now = OfficialManager::instance();
                const msg::msgmember* holder = now.getPowerWithOfficialId(OfficialType::kEmperor);
                return now.myIsEmperor() && holder && holder->times() == times &&
                       now.getPowerWithPlayerId(roleId).id() == OfficialType::kNone;
            },
    });
}

}  // namespace

OfficialAwardItemView::OfficialAwardItemView() : OfficialAwardItemView(Info()) {}
OfficialAwardItemView::OfficialAwardItemView(Info info) : m_info(std::move(info)) {
    fileName = "MenuScene/NodeUI/OfficialConferOperatePeople";
}

void OfficialAwardItemView::initNode() {
    need("button").onTap([this] {
        // A copy on the stack, so that it can still be called if the action before it removes this
        // row and m_info with it.
        const std::function<void()> done = m_info.callFunc;
        if (m_info.types == OfficialSearchType::kConfer) confer();
        if (m_info.types == OfficialSearchType::kGift && m_info.btnCallBack) m_info.btnCallBack(m_member);
        // For offices, OfficialAwardPanel passes its close() here, so the dialog also closes when
        // confer() has only shown a refusal.
        if (done) done();
    });
}

void OfficialAwardItemView::setModel(const Model& model) {
    m_member = model.member;
    need<ThemeBox>("bg").setLook(model.isFound ? Look::ListRowSelected : Look::ListRow);
    setPlayerIconNodeImage(need<Sprite>("icon"), m_member.icon(), m_member.name());
    need<Label>("name").setString(m_member.name());
    need<Label>("level").setString("lv." + std::to_string(m_member.level()));
    const bool isGift = m_info.types == OfficialSearchType::kGift, isJail = m_info.types == OfficialSearchType::kJail;
    need("title").setVisible(!isJail);
    need<Label>("title").setString(GameOfficialPosition::getFamilyTitel(m_member.title()));
    // For gifts, a lord is done once he has got one; otherwise, once he holds any office. Button
    // and note exclude each other, and the jail dialog hides both.
    const bool isDone = isGift ? !OfficialManager::checkHaveGift(m_member.reward_times()) : m_member.id() != 0;
    need("button").setVisible(!isJail && !isDone);
    need<Button>("button").setString(Serialize::text(isGift                        ? "Official_AwardItem_2"
                                                     : isThrone(m_info.officialId) ? "Official_AwardItem_4_c"
                                                                                   : "Official_AwardItem_1"));
    // Changes the look only. OfficialAwardPanel::give() asks for the refusal again at the tap and
    // shows its reason.
    need<Button>("button").setEnabledLook(!isGift || !OfficialManager::instance().getGiftRefusal());
    need("note").setVisible(!isJail && isDone);
    need<Label>("note").setString(Serialize::text(isGift ? "Official_AwardItem_3" : "Official_AwardItem_5"));
}

void OfficialAwardItemView::confer() {
    if (!m_info.officialId) return;
    // The lord may have got an office since the search found him.
    msg::msgmember member = m_member;
    // Fills in the office in the local copy only; m_member stays as setModel() got it. An office
    // that the row already knows is kept.
    if (!member.id()) member.set_id(OfficialManager::instance().getPowerWithPlayerId(member.role_id()).id());
    if (member.id()) {
        g_scene->showTips(Serialize::text(refusalOf(member, m_info.officialId)));
    } else if (isThrone(m_info.officialId)) {
        handOverThrone(member);
    } else {
        OfficialManager::instance().onModifyOfficialRequest(OfficialSearchType::kConfer, member.role_id(),
                                                            m_info.officialId);
    }
}
