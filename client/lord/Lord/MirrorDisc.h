#pragma once

#include <memory>
#include <string>

#include "platform/Node.h"

class Art;
class Label;

// A small bronze mirror with a character or a number on it, for example for a virtue, an army array or a fame level. In
// a layout:
//
//   <MirrorDisc name="disc" character="仁" state="complete" size="68"/>
class MirrorDisc : public Node {
public:
    enum class State {
        Closed,
        Open,
        Complete
    };
    explicit MirrorDisc(std::string character = {}, State state = State::Open, float scale = 1);
    void show(const std::string& character, State state);

private:
    const float m_scale;
    std::shared_ptr<Art> m_mirror;
    std::shared_ptr<Label> m_sign;
};
