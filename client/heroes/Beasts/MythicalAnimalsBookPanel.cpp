/*
 * Builds a row of cards that can be dragged, one for each exhibited beast, in the order of the
 * table. A click on a card opens the details dialog with the id of that card and the whole list,
 * so that the arrows there go through the same beasts. The two arrows of this dialog move the
 * neighbouring card to the centre.
 */
#include <nlohmann/json.hpp>

#include "Beasts/BeastLeaf.h"
#include "Beasts/GodBeastManager.h"
#include "Dialog.h"
#include "UI/DragSelectContainer.h"

// A beast in the collection.
class MythicalAnimalsBookItemView : public BeastLeaf, public SelectableItem {
public:
    MythicalAnimalsBookItemView(int beastId, std::function<void()> onClick)
        : BeastLeaf(kSize), m_onClick(std::move(onClick)) {
        const GodBeastManager& beasts = GodBeastManager::instance();
        // Ownership is read here, in the constructor. This class doesn't read it again later.
        show(beasts.getBeast(beastId), beasts.isHaveBeast(beastId));
    }
    // The selected beast is drawn in front of its neighbours.
    void setSelect(bool isSelected) override { setLocalZOrder(isSelected); }
    bool onClick() override {
        m_onClick();
        return true;
    }

private:
    static constexpr float kSize = 1.05f;
    std::function<void()> m_onClick;
};

// The collection of mythical beasts (神兽图鉴). It shows the kinds that have `exhibition` in the table. Those that the
// player doesn't own are dark.
class MythicalAnimalsBookPanel : public Dialog {
public:
    MythicalAnimalsBookPanel() { fileName = "MenuScene/NodeUI/MythicalAnimalsBook"; }

protected:
    void initNode() override;
};
REGISTER_DIALOG(MythicalAnimalsBookPanel, "GodBeast.MythicalAnimalsBookPanel");

void MythicalAnimalsBookPanel::initNode() {
    // The space is negative, so neighbouring cards overlap, and the z-order that setSelect() sets
    // decides which one is in front.
    constexpr float kOverlap = -26, kSpeed = 600;
    std::vector<int> shown;
    for (const auto& row : MythicalAnimalsAttributeConfig::rows()) {
        if (row.exhibition) shown.push_back(row.id);
    }
    Node& center = need("center");
    const auto [width, height] = center.getContentSize();
    auto& cards = center.add(create<DragSelectContainer>(DragSelectContainer::Info{.width = width,
                                                                                   .height = height,
                                                                                   .space = kOverlap,
                                                                                   .minScale = 0.75f,
                                                                                   .initSpeed = kSpeed,
                                                                                   .followsDrag = true}));
    for (const int beastId : shown) {
        // The list and the id are captured by value, because the click comes after initNode() has
        // returned and its locals are gone.
        cards.addItemNode(create<MythicalAnimalsBookItemView>(beastId, [shown, beastId] {
            g_scene->openDialog("GodBeast.MythicalAnimalsDetailsPanel", {{"id", beastId}, {"list", shown}});
        }));
    }
    cards.setItemToCenter(1);
    // `cards` is itself a reference, so the lambdas refer to the container under `center` and not
    // to a local variable of initNode().
    need("jiantou1").onTap([&cards] { cards.setPreItemToCenter(); });
    need("jiantou2").onTap([&cards] { cards.setNexItemToCenter(); });
}
