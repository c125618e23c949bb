#pragma once

#include <deque>
#include <string>

class Node;

// What somebody at court says, in a bubble whose point lies on its node, which has the children `bg` and `text`. A line
// stands for a while; those that come meanwhile wait until he is spoken to again.
class CourtTalk {
public:
    explicit CourtTalk(Node& bubble);
    // Whether he says anything now.
    bool say(std::string line);
    void forget() { m_lines.clear(); }

private:
    Node& m_bubble;
    std::deque<std::string> m_lines;
};
