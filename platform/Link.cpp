#include "platform/Link.h"

namespace {
class NoLink : public Link {
    void connect(const std::string&, int, Mode) override {}
    void send(int, std::string_view) override {}
    void close() override {}
    bool isConnected() const override { return false; }
};
}  // namespace

std::unique_ptr<Link> Link::open() { return std::make_unique<NoLink>(); }
