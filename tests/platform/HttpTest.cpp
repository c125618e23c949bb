/*
 * Runs Http against a real TLS server on this machine. The fixture writes a fresh certificate,
 * starts Site with it and opens Http with the same file as its trusted certificate, in that order,
 * since both need the file. Requests are asynchronous, so await runs frames until the callback has
 * delivered a result. The page name selects how Site behaves: a redirect, an error, a short text,
 * or a large body with or without support for ranges.
 */
#include "platform/Http.h"

#include <openssl/pem.h>
#include <openssl/x509.h>

#define ASIO_STANDALONE
#include <asio.hpp>
#include <asio/ssl.hpp>
#include <filesystem>
#include <fstream>
#include <thread>

#include "platform/Files.h"
#include "support/GameTest.h"

using asio::ip::tcp;
namespace fs = std::filesystem;

namespace {

// Writes a key and a self-signed certificate for "localhost" into one file.
void certify(const std::string& file) {
    const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, void (*)(X509*)> certificate(X509_new(), X509_free);
    // Valid from an hour ago until an hour from now, so the test depends on no fixed date.
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
    X509_set_pubkey(certificate.get(), key.get());
    // The name belongs to the certificate: adding entries changes it directly, and it must not be
    // freed here.
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1,
                               0);
    X509_set_issuer_name(certificate.get(), name);
    // The signature covers the fields set above, so it has to come last.
    X509_sign(certificate.get(), key.get(), EVP_sha256());
    // Closing the file when the function returns also flushes it, so it is complete before Site
    // reads it.
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> out(std::fopen(file.c_str(), "w"), std::fclose);
    PEM_write_PrivateKey(out.get(), key.get(), nullptr, nullptr, 0, nullptr, nullptr);
    PEM_write_X509(out.get(), certificate.get());
}

// A web server on this machine. It answers one request after another on its own thread.
class Site {
public:
    explicit Site(const std::string& certificate) {
        m_tls.use_certificate_file(certificate, asio::ssl::context::pem);
        m_tls.use_private_key_file(certificate, asio::ssl::context::pem);
        // Starts last, when the certificate and key are loaded, because the thread uses them at
        // once.
        m_thread = std::thread([this] {
            while (!m_ends) serve();
        });
    }
    ~Site() {
        // The thread usually blocks in accept. The flag must be set before the connection below
        // wakes it, or serve would wait for a handshake that doesn't come and join would hang.
        m_ends = true;
        asio::io_context io;
        tcp::socket(io).connect(m_door.local_endpoint());
        m_thread.join();
    }
    // The host must be "localhost", the name in the certificate.
    std::string address(const std::string& page) const {
        return "https://localhost:" + std::to_string(m_door.local_endpoint().port()) + page;
    }
    static std::string content() {
        std::string bytes(300000, 'a');
        // The pattern repeats after 251 bytes, and 100000 is no multiple of that, so a part
        // appended at the wrong place is noticed.
        for (size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<char>(i * i % 251);
        return bytes;
    }

private:
    void serve() {
        asio::error_code error;
        asio::ssl::stream<tcp::socket> client(m_door.accept(), m_tls);
        // A client that rejects the certificate ends up here as an error code, not as an exception
        // that would end the thread.
        if (m_ends || client.handshake(asio::ssl::stream_base::server, error)) return;
        std::string request;
        asio::read_until(client, asio::dynamic_buffer(request), "\r\n\r\n", error);
        asio::write(client, asio::buffer(answer(request)), error);
        client.shutdown(error);
    }
    static std::string answer(const std::string& request) {
        // The space after the page makes the whole path match, not just its beginning.
        const auto asksFor = [&](const char* page) { return request.starts_with(std::string("GET ") + page + " "); };
        std::string head = "HTTP/1.1 200 OK\r\n", body = content();
        if (asksFor("/hello")) body = "hello";
        if (asksFor("/away")) head = "HTTP/1.1 302 Found\r\nLocation: http://localhost/\r\n";
        if (asksFor("/missing")) head = "HTTP/1.1 404 Not Found\r\n";
        const size_t range = request.find("Range: bytes=");
        if (range != std::string::npos && !asksFor("/whole")) {
            // 13 is the length of "Range: bytes=", and stoul stops at the dash. For "100000-" the
            // header becomes "bytes 100000-299999/300000" and the body the remaining 200000 bytes.
            const size_t from = std::stoul(request.substr(range + 13));
            head = "HTTP/1.1 206 Partial Content\r\nContent-Range: bytes " + std::to_string(from) + "-" +
                   std::to_string(body.size() - 1) + "/" + std::to_string(body.size()) + "\r\n";
            body = body.substr(from);
        }
        // The length is that of the body after cutting.
        return head + "Content-Length: " + std::to_string(body.size()) + "\r\nConnection: close\r\n\r\n" + body;
    }

    asio::io_context m_io;
    // Port 0 lets the system pick a free one, which address() reads back.
    tcp::acceptor m_door{m_io, {asio::ip::address_v4::loopback(), 0}};
    asio::ssl::context m_tls{asio::ssl::context::tls_server};
    // Written by the destructor and read by the server's thread, hence atomic.
    std::atomic<bool> m_ends = false;
    std::thread m_thread;
};

class HttpTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        fs::create_directories(Files::writablePath());
        certify(certificate());
        m_site = std::make_unique<Site>(certificate());
        m_http = Http::open(certificate());
    }
    void TearDown() override {
        m_http.reset();
        GameTest::TearDown();
    }
    std::string certificate() const { return Files::writablePath() + "/localhost.pem"; }

    // Passes a callback to `ask` and runs frames until it has been called, for at least five
    // seconds if no reply comes. Then the test fails and gets a default Result. For get, the outer
    // optional tells whether a reply came and the inner one whether the request succeeded.
    template <class Result>
    Result await(std::function<void(std::function<void(Result)>)> ask) {
        std::optional<Result> result;
        ask([&result](Result given) { result.emplace(std::move(given)); });
        for (int i = 0; i < 5000 && !result; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            frame();
        }
        EXPECT_TRUE(result) << "the server hasn't replied";
        return result.value_or(Result());
    }
    std::optional<std::string> get(const std::string& address) {
        return await<std::optional<std::string>>([&](auto done) { m_http->get(address, done); });
    }
    bool download(const std::string& page, const std::string& file, size_t size) {
        return await<bool>([&](auto done) {
            m_http->download(m_site->address(page), file, static_cast<int64_t>(size), [](int64_t, int64_t) {}, done);
        });
    }

    std::unique_ptr<Site> m_site;
    std::unique_ptr<Http> m_http;
};

}  // namespace

TEST_F(HttpTest, HttpRefusesUntrustedServersAndOtherSchemes) {
    EXPECT_EQ(get(m_site->address("/hello")), "hello");
    std::string plain = m_site->address("/hello");
    // Erasing the character at index 4 turns "https" into "http". The redirect must not be
    // followed, and an error page must not be returned as content.
    for (const std::string& address : {m_site->address("/missing"), m_site->address("/away"), plain.erase(4, 1),
                                       "file://" + certificate(), std::string("nonsense")})
        EXPECT_EQ(get(address), std::nullopt) << address;
    // The server and its certificate stay the same, only the trust changes.
    m_http = Http::open();  // trusts only the certificates that the system trusts
    EXPECT_EQ(get(m_site->address("/hello")), std::nullopt);
}

TEST_F(HttpTest, DownloadContinuesPartialFile) {
    const std::string content = Site::content(), file = Files::writablePath() + "/archive";
    const auto startWith = [&](size_t bytes) {
        std::ofstream(file, std::ios::binary | std::ios::trunc) << content.substr(0, bytes);
    };
    const auto read = [&file] {
        std::ifstream in(file, std::ios::binary);
        return std::string(std::istreambuf_iterator<char>(in), {});
    };
    // Once from an empty file and once with the first 100000 bytes present, so that only the rest
    // has to be fetched.
    for (const size_t present : {size_t{0}, size_t{100000}}) {
        startWith(present);
        EXPECT_TRUE(download("/archive", file, content.size()));
        // Comparing to a bool keeps 300000 bytes out of the failure message.
        EXPECT_EQ(read() == content, true);
    }
    // If the server ignores the requested range, the next attempt requests the whole file.
    startWith(100000);
    EXPECT_FALSE(download("/whole", file, content.size()));
    EXPECT_TRUE(download("/whole", file, content.size()));
    EXPECT_EQ(read() == content, true);
    // A download that is too large is stopped before it fills the disk.
    startWith(0);
    // The server sends 300000 bytes although 1000 are expected.
    EXPECT_FALSE(download("/archive", file, 1000));
    EXPECT_LE(read().size(), 1000u);
}

TEST_F(HttpTest, DownloadFailsWhenDiskIsFull) {
    const std::string file = Files::writablePath() + "/archive";
    // Writing to /dev/full fails as on a full disk. Five bytes fit into a stream's buffer, so the
    // error may appear only when the file is flushed or closed.
    fs::create_symlink("/dev/full", file);
    EXPECT_FALSE(download("/hello", file, 5));
}
