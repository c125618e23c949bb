#pragma once

#include <string>

class Label;
class Node;

// Sets the text of a label. The label shines if the text has changed and `isSame` is true. `isSame` is false if the
// label now shows the value of something else, for example of another hero.
void showChange(Label& label, const std::string& text, bool isSame);
void shine(Node& node);
