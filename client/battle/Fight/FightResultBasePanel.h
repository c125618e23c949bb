#pragma once

#include <functional>
#include <string>

#include "Dialog.h"

// Suggestions after a lost fight.
enum class FailedJumpType {
    shengji = 1,    // 升级: raise the level of a hero
    shengxing = 2,  // 升星: raise the stars of a hero
    peiyang = 3,    // 培养: any other way to become stronger
    shouchong = 4   // 首充: the gift for the first payment
};

// Base class of the dialogs after a fight that the player may have lost. After a defeat, their buttons open the screens
// on which the player can become stronger. Buttons that can't help at the moment are grey or hidden.
// The layouts for a defeat have the node `buzhen` and some of the nodes `shengji`, `shengxing`, `peiyang` and
// `shouchong`. After a defeat, initNode() must call initFailedGuide() with the parent of these nodes.
class FightResultBasePanel : public Dialog {
protected:
    // `embattle` opens a line-up for which the player has better heroes. If it is null, the button for the line-up is
    // hidden.
    void initFailedGuide(Node& guides, std::function<void()> embattle = nullptr);
    void onFailedJump(FailedJumpType type);
    // Returns the scene in which the suggested screen opens. By default, this is the world map if the player takes part
    // in a match or in the emperor war, else the home screen.
    virtual std::string getJumpToTargetScene() const;
    // Returns a function that is also called when the player follows a suggestion other than the line-up, or null.
    virtual std::function<void()> getSwitchSceneCallback() const { return nullptr; }

private:
    void jump(std::function<void()> open) const;
};
