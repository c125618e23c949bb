/*
 * Shows one rune and leads to the dialogs that do something with it. The rune is given by its uid
 * or by a hero's slot; initNode() turns a filled slot into a uid, which the later steps use. Most
 * buttons open another dialog or send a request and then close this one. As an observer, the
 * dialog redraws a rune that was recast and closes when its rune no longer exists.
 */
#include "Rune/RuneSkillPanel.h"

#include "Elements/Backgrounds.h"
#include "Hero/HeroManager.h"
#include "Rune/RuneDisplay.h"
#include "Rune/RuneMakePanel.h"
#include "Rune/RunePreviewPanel.h"
#include "Rune/RuneResetPanel.h"
#include "Rune/RuneWearPanel.h"
#include "Skills/PsvSkillSolt.h"

REGISTER_DIALOG(RuneSkillPanel, "Rune.RuneSkillPanel");

const PsvSkillSolt* RuneSkillPanel::getSolt() const {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    return hero ? hero->getRuneByPos(m_args.solt) : nullptr;
}

void RuneSkillPanel::initNode() {
    const PsvSkillSolt* solt = getSolt();
    // This must come before refresh() and before a tap on "reset", since both work with the uid. A
    // filled slot takes precedence over a uid in the arguments.
    if (solt) m_args.uid = solt->getPsvSkillId();
    need("free").setVisible(!solt);
    need("worn").setVisible(solt != nullptr);
    // Both rows have buttons with the same names, so each row gets its own handlers. Only one of
    // the rows is visible.
    for (const char* row : {"free", "worn"}) {
        Node& buttons = need(row);
        buttons.need("make").onTap([this] {
            g_scene->openDialog<RuneMakePanel>();
            close();
        });
        buttons.need("reset").onTap([this] {
            g_scene->openDialog<RuneResetPanel>({.uid = m_args.uid});
            close();
        });
    }
    need("free.resolve").onTap([this] { resolve(); });
    need("free.wear").onTap([this] {
        g_scene->openDialog("HeroListPanel");
        close();
        if (m_args.closeFun) m_args.closeFun();
    });
    need("worn.unload").onTap([this] {
        // The slot is looked up again at the tap, because it may have changed since the dialog
        // opened. The uid 0 stands for no rune and so empties the slot.
        if (const PsvSkillSolt* worn = getSolt()) RuneManager::instance().onRuneModifyRequest(0, *worn);
        close();
    });
    need("worn.replace").onTap([this] {
        g_scene->openDialog<RuneWearPanel>({.heroId = m_args.heroId, .solt = m_args.solt});
        close();
    });
    need("preview").onTap([] { g_scene->openDialog<RunePreviewPanel>(); });
    refresh();
    observe(RuneManager::instance());
    observe(DepotManager::instance());
}

void RuneSkillPanel::refresh() {
    const auto rune = RuneManager::instance().getRune(m_args.uid);
    if (!rune) return;
    need<Shine>("ground").setQuality(rune->getQuality());
    showRune(*m_csNode, *rune);
}

void RuneSkillPanel::resolve() {
    // The callback holds a weak pointer, because the dialog may be gone when the sale is done. In
    // that case lock() returns null and nothing is closed.
    if (const auto rune = RuneManager::instance().getRune(m_args.uid))
        RuneManager::instance().runeSell(*rune, [panel = weak_from_this()] {
            if (const auto open = std::dynamic_pointer_cast<Dialog>(panel.lock())) open->close();
        });
}

void RuneSkillPanel::onRuneSave(int64_t uid) {
    if (uid == m_args.uid) refresh();
}

void RuneSkillPanel::itemUpdate(const RewardList&) {
    // With uid 0 the dialog never had a rune, so a missing one is no reason to close.
    if (m_args.uid != 0 && !RuneManager::instance().getRune(m_args.uid)) close();
}
