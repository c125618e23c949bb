#pragma once

#include <string>

class Label;
class Node;

// Shows a value anew. One that has grown or fallen shines; `isSame`: it is still that of the same thing, not of another
// one whose turn it is.
void showChange(Label& label, const std::string& text, bool isSame);
void shine(Node& node);
