#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Elements/Backgrounds.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "LordEquip/LordEquipManager.h"
#include "NodeUI.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "shared/lord/LordEquipWorth.h"

// Shows a piece of the lord's equipment. If the lord wears another piece at the same position, both are shown side by
// side.
class LordEquipMasterContrastPanel : public Dialog {
public:
    struct Args {
        int64_t equipId = 0, posEquipId = 0;  // uid of a piece in the bag, and of the worn piece; 0 for none
        FIELDS(equipId, posEquipId);
    };
    explicit LordEquipMasterContrastPanel(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/LordEquipMasterContrastPanel";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    const Args m_args;
};
REGISTER_DIALOG(LordEquipMasterContrastPanel, "Awake.LordEquipMasterContrastPanel");

// A card of LordEquipMasterContrastPanel. It shows one piece.
class LordEquipMasterContrastTab : public NodeUI {
public:
    struct Info {
        int equipId = 0, wornId = 0;  // item ids of the shown piece, and of the worn piece with which it is compared
        int64_t uid = 0;
        bool isWorn = false, hasButton = true;
        std::function<void()> close;
    };
    explicit LordEquipMasterContrastTab(Info info)
        : m_info(std::move(info)),
          m_piece(*LordEquipConfig::find(m_info.equipId)),
          m_pos(mustExist(LordEquipManager::instance().getPos(m_piece.solt_id))) {
        fileName = "MenuScene/NodeUI/LordEquipMasterContrast";
    }

protected:
    void initNode() override;

private:
    void showHead();
    void showAttributes();
    void showSuit();
    void showInscriptions();
    void wear();

    const Info m_info;
    const LordEquipConfig& m_piece;
    const GameLordEquipPos& m_pos;
};

void LordEquipMasterContrastPanel::initNode() {
    const auto idOf = [](int64_t uid) {
        const auto item = DepotManager::instance().getItemByUid(uid);
        return item && LordEquipConfig::find(item->getId()) ? item->getId() : 0;
    };
    const int piece = idOf(m_args.equipId), worn = idOf(m_args.posEquipId);
    const auto add = [this](LordEquipMasterContrastTab::Info info) {
        info.close = [this] { close(); };
        const char* name = info.isWorn ? "worn" : "piece";
        need("cards").add(create<LordEquipMasterContrastTab>(std::move(info))).setName(name);
    };
    if (worn > 0) add({.equipId = worn, .uid = m_args.posEquipId, .isWorn = true, .hasButton = piece == 0});
    if (piece > 0) add({.equipId = piece, .wornId = worn, .uid = m_args.equipId});
    if (worn == 0 && piece == 0) addOpenCallBack([this] { close(); });
}

void LordEquipMasterContrastTab::initNode() {
    showHead();
    showAttributes();
    showSuit();
    showInscriptions();
    need<Label>("ListView.blocks.jieshao").setString(ItemUtil::getComment(m_piece.id));

    const bool canWear = !m_info.isWorn && GamePlayer::instance().getLevel() >= m_piece.level;
    need("unload").setVisible(m_info.isWorn && m_info.hasButton);
    need("replace").setVisible(canWear);
    if (m_info.wornId == 0) need<Button>("replace").setString(Serialize::text("Awake_MasterContrast_5"));
    // The button is less prominent if the lord already wears the same item, or if the heroes would lose fight power.
    if (canWear && (m_piece.id == m_info.wornId || LordEquipManager::instance().losesByWearing(m_piece)))
        need<Button>("replace").setKind(Button::Kind::Secondary);
    need("unload").onTap([this] {
        LordEquipManager::instance().onModifyLordEquipRequest(m_pos.getPos(), 0);
        m_info.close();
    });
    need("replace").onTap([this] { wear(); });
    const bool hasButton = canWear || (m_info.isWorn && m_info.hasButton);
    need("ListView").setPlacement({.left = 8, .right = 8, .top = 104, .bottom = hasButton ? 76.f : 14.f});
    fitToItem(need<ScrollView>("ListView"));
}

void LordEquipMasterContrastTab::showHead() {
    need<Shine>("ground").setQuality(ItemUtil::getQuality(m_piece.id));
    auto& cell = need<ItemNode>("item");
    cell.initItem(m_piece.id);
    if (m_info.isWorn) cell.setToEquip(m_pos.getLv(), 0);
    showItemName(need<Label>("equipname"), m_piece.id);
    need<Label>("buwei").setString(Serialize::text("Awake_MasterContrast_3") + "：" + m_pos.getName());
    need<Label>("lv").setString(
        Serialize::format("Awake_MasterContrast_4", std::max(m_piece.level, m_pos.getLvLimit())));
    need("yizhuangbei").setVisible(m_info.isWorn && !m_info.hasButton);
}

// Shows whether a value is higher or lower than that of the worn piece. The pictures come from comparisons with
// enemies, where red means a stronger enemy. The layout turns them upside down.
static void showArrow(const Node& row, int64_t difference) {
    auto& arrow = row.need<Art>("jiantou");
    arrow.setVisible(difference != 0);
    arrow.setArt({difference > 0 ? "weaker" : "stronger"});
}

void LordEquipMasterContrastTab::showAttributes() {
    const int64_t score = m_pos.getAttrScore(m_piece.id);
    const bool isCompared = m_info.wornId > 0;
    need<Label>("ListView.blocks.pingfen.value").setString(Serialize::fill("%d", score));
    showArrow(need("ListView.blocks.pingfen"), isCompared ? score - m_pos.getAttrScore(m_info.wornId) : 0);

    const auto show = [](const Node& block, const AttributeMap& own, const AttributeMap* worn) {
        AttributeMap all = worn ? *worn : own;
        for (const auto& [id, value] : own) all.try_emplace(id, 0);
        auto attribute = all.begin();
        for (int row = 1; Node* line = block.find("row" + std::to_string(row)); ++row) {
            line->setVisible(attribute != all.end());
            if (attribute == all.end()) continue;
            const auto [id, before] = *attribute++;
            const auto value = static_cast<int64_t>(std::floor(valueIn(own, id)));
            line->need<Label>("name").setString(getAttrStr(id, 0).name);
            line->need<Label>("value").setString("+" + std::to_string(value));
            if (line->find("jiantou"))
                showArrow(*line, worn && value > 0 ? value - static_cast<int64_t>(std::floor(before)) : 0);
        }
    };
    const AttributeMap worn = LordEquipWorth::ofPiece(m_info.wornId);
    show(need("ListView.blocks.jichu"), LordEquipWorth::ofPiece(m_piece.id), isCompared ? &worn : nullptr);
    need("ListView.blocks.qianghua").setVisible(m_pos.getLv() > 0);
    show(need("ListView.blocks.qianghua"), m_pos.getAttr(0), nullptr);
}

void LordEquipMasterContrastTab::showSuit() {
    need("ListView.blocks.taozhuang").setVisible(m_piece.suit_id != 0);
    int worn = 0;
    std::string pieces, bonuses;
    for (const int id : m_piece.condition) {
        const auto piece = LordEquipConfig::find(id);
        const GameLordEquipPos* pos = piece ? LordEquipManager::instance().getPos(piece->solt_id) : nullptr;
        if (!pos) continue;
        const bool isWorn = pos->getEquipId() == id;
        worn += isWorn;
        pieces += (isWorn ? "<New7>" : "<New3>") + pos->getName() + "  ";
    }
    for (const auto& row : LordEquipResonanceConfig::rows()) {
        if (row.suit_id != m_piece.suit_id) continue;
        const bool isActive = worn >= row.num;
        bonuses += (bonuses.empty() ? "" : "\n") + std::string(isActive ? "<New1>" : "<New3>") +
                   std::to_string(row.num) + Serialize::text("Awake_MasterContrast_1");
        for (const AttrText& text : getAttrTexts(row.attribute, true)) bonuses += text.name + text.value;
        bonuses += Serialize::text(isActive ? "Awake_AwakeSoilser_1_c" : "Awake_AwakeSoilser_3_c");
    }
    need<Label>("ListView.blocks.taozhuang.title")
        .setString(fmt::format("{}({}/{})", Serialize::text("Awake_MasterContrast_2"), worn, m_piece.condition.size()));
    need<Label>("ListView.blocks.taozhuang.pieces").setRichText(pieces);
    need<Label>("ListView.blocks.taozhuang.des").setRichText(bonuses);
}

void LordEquipMasterContrastTab::showInscriptions() {
    for (int slot = 1; Node* node = find("ListView.blocks.mingwen.slot" + std::to_string(slot)); ++slot) {
        const auto stone = DepotManager::instance().getItemByUid(m_pos.getInscriptionKeyItem(slot));
        auto& cell = node->need<ItemNode>("icon");
        cell.setTouchEnable(false);
        cell.setVisible(stone != nullptr);
        if (!stone) continue;
        stone->showIn(cell);
        node->onTap([uid = stone->getUid(), pos = m_pos.getPos()] {
            g_scene->openDialog("Awake.LordEquipMasterNameplate", {{"inScriptItemid", uid}, {"m_selectPos", pos}});
        });
    }
}

void LordEquipMasterContrastTab::wear() {
    if (m_pos.isLock()) return g_scene->showTipByKey("Awake_MasterContrast_6");
    LordEquipManager::instance().onModifyLordEquipRequest(m_pos.getPos(), m_info.uid);
    m_info.close();
}
