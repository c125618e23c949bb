#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

// Fetches from web sites, over https with a checked certificate only. Answers come between frames and end with the
// object that asked. An attempt that stalls fails.
class Http {
public:
    using Done = std::function<void(std::optional<std::string> body)>;  // nothing: it failed
    using Progress = std::function<void(int64_t done, int64_t total)>;

    virtual ~Http() = default;
    // As a value in an address.
    static std::string encode(const std::string& text);
    virtual void get(const std::string& url, Done done) = 0;
    // Into a file; one that is there already is continued. At most `size` bytes are taken.
    virtual void download(const std::string& url, const std::string& file, int64_t size, Progress progress,
                          std::function<void(bool succeeded)> done) = 0;

    // Trusts the sites that the machine trusts, or those of a file of certificates.
    static std::unique_ptr<Http> open(const std::string& certificates = {});
    // For tests: what open() gives.
    static void setMaker(std::function<std::unique_ptr<Http>()> maker);
};
