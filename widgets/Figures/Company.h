#pragma once

#include <memory>
#include <string>

#include "platform/Node.h"

// Creates a flag on a pole, with a word on the cloth. `tones` names its colours, see platform/Art.h. The position of
// the node is the foot of the pole.
std::shared_ptr<Node> makeStandard(const std::string& word, const std::string& tones, float height = 118,
                                   bool isMirrored = false);

// Nine soldiers around a flag with a word on its cloth. The position of the node is the foot of the flagpole. In a
// layout:
//   <Company text="蜀" tones="country1" height="118" mirrored="1"/>
class Company : public Node {
public:
    explicit Company(float height = 118, bool isMirrored = false) : m_height(height), m_isMirrored(isMirrored) {}
    void show(const std::string& word, const std::string& tones);

private:
    const float m_height;
    const bool m_isMirrored;
};
