/*
 * Drives the client's update at login against an update site that lives in memory. The fixture
 * serves an environment file, a manifest and archives from a map of pages, and entering the login
 * scene makes the client request them in this order. The tests then answer the dialog boxes and
 * compare the installed files, the version and the server configuration. Pages must be set before
 * enterLogin, because the requests start with the scene. Replies are posted to the application, so
 * they arrive only while frames run.
 */
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "GameSetting.h"
#include "Login/LoginUI.h"
#include "Login/ResourceUpdate.h"
#include "Login/SystemAnnouncePanel.h"
#include "Setting.h"
#include "UI/ConfirmBox.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/Http.h"
#include "platform/Unpacker.h"
#include "proto/Login.pb.h"
#include "support/Archive.h"
#include "support/GameTest.h"

namespace fs = std::filesystem;
using Json = nlohmann::json;

namespace {

// The pages of the update site by address, and the requested addresses.
struct Web {
    std::map<std::string, std::string> pages;
    std::vector<std::string> asked;
    // Counted from the point where a download starts or continues, not from the beginning of the
    // file. With npos, substr takes the whole rest, so nothing breaks.
    size_t breaksAfter = std::string::npos;  // bytes after which a download breaks
};

class FakeHttp : public Http {
public:
    // Each object gets the same Web, so a test can change the pages between requests and see the
    // requested addresses of all objects in one list.
    explicit FakeHttp(Web& web) : m_web(web) {}

    void get(const std::string& url, Done done) override {
        m_web.asked.push_back(url);
        const auto page = m_web.pages.find(url);
        // The page is copied when the request is made, so a later change doesn't affect this
        // reply. An address without a page answers with nullopt.
        later([done = std::move(done), body = page == m_web.pages.end() ? std::nullopt : std::optional(page->second)] {
            done(body);
        });
    }
    // Continues a partial file: the size on the disk is the offset into the page, and only the
    // rest is appended. With 100 bytes present, the page is sent from byte 100 on. It reports
    // success only if the whole rest has arrived. Unlike get, it reads the page when the reply
    // runs.
    void download(const std::string& url, const std::string& file, int64_t size, Progress progress,
                  std::function<void(bool)> done) override {
        m_web.asked.push_back(url);
        later([=, this] {
            std::error_code none;
            const size_t present = fs::exists(file) ? fs::file_size(file, none) : 0;
            // The limit is needed because substr throws if the offset is beyond the end, as when
            // the file on the disk is longer than the page. An offset at the end gives an empty
            // rest, which counts as a success.
            const std::string body = m_web.pages[url].substr(std::min(present, m_web.pages[url].size()));
            const std::string arrived = body.substr(0, m_web.breaksAfter);
            // The temporary stream is closed at the end of this statement, so the bytes are in the
            // file before progress and done look at it.
            std::ofstream(file, std::ios::binary | std::ios::app) << arrived;
            progress(static_cast<int64_t>(present + arrived.size()), size);
            done(arrived.size() == body.size());
        });
    }

private:
    // Replies come between frames. If the requesting object no longer exists, there is no reply.
    void later(std::function<void()> answer) {
        Application::instance().post([alive = std::weak_ptr(m_alive), answer = std::move(answer)] {
            if (alive.lock()) answer();
        });
    }
    Web& m_web;
    // Only its lifetime matters, not its value: the weak pointer in later expires with this
    // object, so an answer never uses a destroyed this.
    std::shared_ptr<int> m_alive = std::make_shared<int>();
};

class ResourceUpdateTest : public GameTest {
protected:
    static constexpr const char* kSite = "https://update.example.invalid/root";
    static constexpr const char* kFiles = "https://files.example.invalid/";

    // The maker comes first, so that an Http object created during the base set-up is a fake one
    // already.
    void SetUp() override {
        Http::setMaker([this] { return std::make_unique<FakeHttp>(web); });
        GameTest::SetUp();
        setEnvironment({{"release", {{"pathCfgUrl", "version.txt"}}}});
    }
    // The reverse order of SetUp. The maker captures this fixture, so it must be removed before
    // the fixture is gone, but only after the base class has finished with the client.
    void TearDown() override {
        GameTest::TearDown();
        Http::setMaker(nullptr);
    }

    // Replaces the whole file; sections from an earlier call are gone.
    void setEnvironment(const Json& environment) {
        web.pages[std::string(kSite) + "/tolm2/channel-1001-1-0/envcfg.txt"] = environment.dump();
    }
    // The client puts downloadUrl before the name of an archive, which is why kFiles ends with a
    // slash. The file lies where pathCfgUrl points, relative to the root of the site.
    void setManifest(const Json& assets) {
        web.pages[std::string(kSite) + "/version.txt"] = Json{{"downloadUrl", kFiles}, {"assets", assets}}.dump();
    }
    // Puts an archive on the update site, and returns its entry for the manifest.
    Json offer(const std::string& name, const std::string& bytes) {
        web.pages[kFiles + name] = bytes;
        return {{"name", name}, {"size", bytes.size()}};
    }

    // The wait lets the replies for the environment and the manifest arrive, so that a question or
    // the login dialog is open on return.
    void enterLogin() {
        g_setting.isCheckUpdate = true;
        switchScene("Login.LoginScene");
        wait(0.6f);
    }
    // The text of the open question, or an empty text.
    std::string question() {
        auto* box = scene().getDialog<ConfirmBox>();
        return box ? textOf(*box, "text") : "";
    }
    // Stops as soon as the scene is gone, because the client may restart after the tap. Otherwise
    // 30 frames give the posted download and the installation time to finish.
    void confirm() {
        tap(needDialog<ConfirmBox>(), "ok");
        for (int i = 0; i < 30 && g_scene; ++i) frame();
    }
    // A missing file gives an empty text, the same as an empty file.
    std::string content(const std::string& name) {
        std::ifstream in(fs::path(Files::writablePath()) / name);
        return {std::istreambuf_iterator<char>(in), {}};
    }
    std::string version() {
        const auto now = ResourceUpdate::resourceVersion();
        return std::to_string(now.main) + "." + std::to_string(now.sub);
    }

    Web web;
};

}  // namespace

TEST_F(ResourceUpdateTest, UpdatesAreInstalledInOrderOfVersion) {
    // The JSON object sorts its keys as text, which puts "1-10" before "1-9". The text ends as
    // "tenth" only if the client compares the numbers. The map is only in 1-9, so it proves that
    // this archive was installed as well. The entry of size 0 has no archive on the site and must
    // not stop the update, and 2-1 belongs to another main version and must be left out.
    setManifest({{"1-10", offer("c.tgz", pack({{"texts/UI.json", "tenth"}}))},
                 {"1-9", offer("b.tgz", pack({{"texts/UI.json", "ninth"}, {"地图/虎牢关.json", "map"}}))},
                 {"1-8", {{"name", "empty.tgz"}, {"size", 0}}},
                 {"2-1", offer("other.tgz", pack({{"texts/UI.json", "other"}}))}});
    enterLogin();
    EXPECT_EQ(question(), "有新版本, 是否更新? (共0.01M)");
    confirm();
    EXPECT_EQ(g_scene, nullptr);  // the client restarts with the new content
    EXPECT_EQ(content("Update/texts/UI.json"), "tenth");
    EXPECT_EQ(content("Update/地图/虎牢关.json"), "map");
    EXPECT_EQ(version(), "1.10");

    // Version 1.10 is installed now and the manifest has nothing newer for main version 1, so the
    // login dialog opens without a question.
    enterLogin();
    EXPECT_EQ(question(), "");
    EXPECT_NE(scene().getDialog<LoginUI>(), nullptr);
}

// A bad archive must leave no files, the old content must still work, and a good archive must be accepted afterwards.
TEST_F(ResourceUpdateTest, InvalidArchiveIsRejectedWithoutChanges) {
    // With 1.4 installed, the entry 1-5 is newer and is offered. As each bad archive leaves the
    // version at 1.4, the next case is offered again.
    Files::saveRecord("Update/version", {{"main", 1}, {"sub", 4}});
    Files::saveRecord("Update/texts/UI.json", "old");
    const std::string good = pack({{"texts/UI.json", "new"}});
    const std::string big = pack({{"texts/UI.json", "new"}, {"texts/Big.json", [] {
                                                                 std::string noise;
                                                                 // Unsigned arithmetic wraps around, so each run gets
                                                                 // the same 4999 bytes. They hardly compress, which
                                                                 // keeps the archive long enough to be cut or damaged
                                                                 // in its middle.
                                                                 for (unsigned i = 1, x = 7; i < 5000; ++i)
                                                                     noise +=
                                                                         static_cast<char>(x = x * 1103515245 + 12345);
                                                                 return noise;
                                                             }()}});
    // Contains the name of the writable folder, so that a file in the shared /tmp can be told from
    // that of a run with another folder.
    const std::string outside = fs::path(Files::writablePath()).filename().string() + "-outside";
    // Overwrites 40 bytes from the given position, which must lie at least 40 bytes before the
    // end.
    const auto broken = [&](size_t at) {
        std::string bytes = big;
        for (size_t i = at; i < at + 40; ++i) bytes[i] = 'x';
        return bytes;
    };
    struct Case {
        const char* what;
        std::string bytes;
        Json change = Json::object();  // changed fields of the archive's entry in the manifest
    };
    // Several archives have a valid texts/UI.json before the forbidden entry. A client that
    // installed entries while reading them would replace the old text and fail the check of the
    // content below.
    const std::vector<Case> cases{
        {"not an archive", "<html>not found</html>"},
        {"damaged in the middle", broken(big.size() / 2)},
        {"one bit is wrong",
         [&] {
             std::string bytes = good;
             bytes[bytes.size() / 2] ^= 1;
             return bytes;
         }()},
        {"without a file", pack({{"texts", "", AE_IFDIR}})},
        {"cut off", big.substr(0, big.size() / 2)},
        {"path outside of the folder", pack({{"texts/UI.json", "new"}, {"../../" + outside, "evil"}})},
        {"path that leaves the folder in the middle",
         pack({{"texts/UI.json", "new"}, {"a/../../../" + outside, "evil"}})},
        {"absolute path", pack({{"texts/UI.json", "new"}, {"/tmp/" + outside, "evil"}})},
        {"a link, and a file behind it", pack({{"way", "/tmp", AE_IFLNK}, {"way/" + outside, "evil"}})},
        {"a hard link", pack({{"texts/UI.json", "new"}, {"copy", "", AE_IFREG, "/etc/hostname"}})},
        {"shorter than in the manifest", good, {{"size", good.size() + 5}}},
        {"longer than in the manifest", good, {{"size", good.size() - 5}}},
        {"wrong checksum", good, {{"sha256", std::string(64, '0')}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Json line = offer("patch.tgz", c.bytes);
        // Overrides the true size from offer, or adds a checksum. The page keeps its bytes, so
        // only the manifest disagrees with the archive.
        line.update(c.change);
        setManifest({{"1-5", line}});
        enterLogin();
        confirm();
        ASSERT_NE(g_scene, nullptr);
        EXPECT_EQ(question(), "文件patch.tgz下载失败，请检查网络连接");
        // The record was saved as JSON, so the old text has quotation marks in the file. A text
        // from an archive would have none.
        EXPECT_EQ(content("Update/texts/UI.json"), "\"old\"");
        EXPECT_EQ(version(), "1.4");
        EXPECT_FALSE(fs::exists("/tmp/" + outside));
        // From a folder directly below the writable one, "../../" leads to the parent of the
        // writable folder, so an escaped file would appear here. The path through "a/../../../"
        // ends at the same place.
        EXPECT_FALSE(fs::exists(fs::path(Files::writablePath()).parent_path() / outside));
        EXPECT_FALSE(fs::exists(Files::writablePath() + "/Unpacked"));
        // Answers the message about the failure, which closes the client, so the next case enters
        // the login from the start.
        confirm();
        EXPECT_EQ(g_scene, nullptr);
    }
    Json line = offer("patch.tgz", good);
    // sha256Of reads a file, so the archive is written to one first. The temporary stream is
    // closed before the next line reads it.
    std::ofstream(fs::path(Files::writablePath()) / "good") << good;
    line["sha256"] = sha256Of(Files::writablePath() + "/good");
    setManifest({{"1-5", line}});
    enterLogin();
    confirm();
    EXPECT_EQ(content("Update/texts/UI.json"), "new");
    EXPECT_EQ(version(), "1.5");
}

TEST_F(ResourceUpdateTest, UpdateReportsArchiveThatCannotBeWritten) {
    // Common file systems allow at most 255 bytes for a name, so an archive with 300 can't be
    // saved although the site delivers it.
    const std::string longName(300, 'a');
    setManifest({{"1-1", offer(longName, pack({{"a", "new"}}))}});
    enterLogin();
    confirm();
    ASSERT_NE(g_scene, nullptr);
    EXPECT_EQ(question(), "文件" + longName + "下载失败，请检查网络连接");
}

TEST_F(ResourceUpdateTest, BrokenDownloadIsContinued) {
    std::string noise(3 << 10, 'a');
    // Replaces the filling with a varied pattern, so that the packed archive stays longer than the
    // 100 bytes after which the download breaks. At i = 20 the value is 400 % 251 = 149.
    for (size_t i = 0; i < noise.size(); ++i) noise[i] = static_cast<char>(i * i % 251);
    setManifest({{"1-1", offer("a.tgz", pack({{"a", noise}}))}});
    web.breaksAfter = 100;
    enterLogin();
    confirm();
    EXPECT_EQ(question(), "文件a.tgz下载失败，请检查网络连接");
    // The partial file must survive the failure and the restart, because the second download
    // appends to it from byte 100.
    EXPECT_EQ(content("Patch/a.tgz").size(), 100u);
    confirm();
    web.breaksAfter = std::string::npos;
    enterLogin();
    confirm();
    EXPECT_EQ(content("Update/a"), noise);
}

// A complete old archive is on the disk. The download must not continue behind it.
TEST_F(ResourceUpdateTest, DownloadStartsAgainWhenArchiveHasChanged) {
    const std::string old = pack({{"a", "old"}});
    // The page is four bytes longer than the archive in it. The download breaks right before them,
    // which leaves a file that is a complete archive by itself.
    setManifest({{"1-1", offer("a.tgz", old + "more")}});
    web.breaksAfter = old.size();
    enterLogin();
    confirm();
    // The first confirm accepts the update, the second answers the message about the broken
    // download.
    confirm();
    EXPECT_EQ(content("Patch/a.tgz"), old);
    web.breaksAfter = std::string::npos;
    // The new archive contains the old one, which hardly compresses again, so it is longer than
    // the file on the disk. A continued download would thus have bytes to append, and unpacking
    // would find the old archive first.
    setManifest({{"1-1", offer("a.tgz", pack({{"a", "new"}, {"b", std::string(3000, 'b') + old}}))}});
    enterLogin();
    confirm();
    EXPECT_EQ(content("Update/a"), "new");
}

TEST_F(ResourceUpdateTest, InvalidReplyOfUpdateSiteIsReported) {
    const std::string environment = std::string(kSite) + "/tolm2/channel-1001-1-0/envcfg.txt";
    const std::string manifest = std::string(kSite) + "/version.txt";
    const std::string good = web.pages[environment];
    const auto assets = [](const Json& line) { return Json{{"assets", {{"1-1", line}}}}.dump(); };
    // Pairs of an address and its reply: no JSON, a wrong type, or a missing section. In the
    // manifest, names with a slash or ".." are refused because they would lead out of the folder
    // for archives, and a negative size is refused as well.
    const std::vector<std::pair<std::string, std::string>> cases{
        {environment, "<html>"},
        {environment, "[1, 2]"},
        {environment, "{}"},
        {environment, R"({"release": 7, "testMac": "no list"})"},
        {manifest, ""},
        {manifest, R"({"downloadUrl": 5})"},
        {manifest, R"({"assets": [1]})"},
        {manifest, assets({{"name", "../evil"}, {"size", 5}})},
        {manifest, assets({{"name", "a/b"}, {"size", 5}})},
        {manifest, assets({{"name", ".."}, {"size", 5}})},
        {manifest, assets({{"name", "a.tgz"}, {"size", -5}})},
        {manifest, assets(7)},
    };
    for (const auto& [page, body] : cases) {
        SCOPED_TRACE(body);
        // The good environment has to be restored before the bad page is set; otherwise the cases
        // for the manifest would fail at the environment already.
        web.pages[environment] = good;
        web.pages[page] = body;
        GameSetting::instance().set("UpdateServerSiteFail", 0);  // so that the client doesn't try another site
        enterLogin();
        EXPECT_EQ(question(), "配置文件下载失败,请检查网络连接");
        confirm();
        EXPECT_EQ(g_scene, nullptr);
    }
    web.pages[environment] = good;
    // An empty list of archives is a valid reply, unlike the cases above, and leads straight to
    // the login.
    setManifest(Json::object());
    enterLogin();
    EXPECT_NE(scene().getDialog<LoginUI>(), nullptr);
}

TEST_F(ResourceUpdateTest, UpdateUsesAnotherSiteAfterThreeFailures) {
    // Enters the login once and returns the site of its first request, which is the address up to
    // "/tolm2". It closes the message about the failure, so that it can be called again.
    const auto firstAsked = [this] {
        web.asked.clear();
        enterLogin();
        const std::string address = web.asked.at(0);
        if (!question().empty()) confirm();
        return address.substr(0, address.find("/tolm2"));
    };
    // SetUp has stored just this page so far, so the first one is the environment file. It is kept
    // for the success at the end.
    const std::string environment = web.pages.begin()->second;
    web.pages.clear();
    // Without pages each entry fails. The client asks the usual site three times, then the other
    // one twice, and then returns to the usual one.
    const std::string usual = firstAsked();
    EXPECT_EQ(usual, kSite);
    EXPECT_EQ(firstAsked(), usual);
    EXPECT_EQ(firstAsked(), usual);
    const std::string other = firstAsked();
    EXPECT_NE(other, usual);
    EXPECT_EQ(firstAsked(), other);
    EXPECT_EQ(firstAsked(), usual);

    // A success resets the number of failures.
    GameSetting::instance().set("UpdateServerSite", other);
    web.pages[other + "/tolm2/channel-1001-1-0/envcfg.txt"] = environment;
    web.pages[other + "/version.txt"] = R"({"assets": {}})";
    EXPECT_EQ(firstAsked(), other);
    // The success also forgets the other site, so the next start is not bound to it.
    EXPECT_EQ(GameSetting::instance().getText("UpdateServerSite"), "");
    EXPECT_EQ(GameSetting::instance().getNumber("UpdateServerSiteFail"), 0);
}

TEST_F(ResourceUpdateTest, OutdatedClientMustBeDownloadedAgain) {
    // The client has main version 1, below the 10 of the site, and can't be brought there by
    // archives. The message depends on whether the site names an address for the package.
    setEnvironment({{"release", {{"maxMain", "10"}}}});
    enterLogin();
    EXPECT_EQ(question(), "游戏正在进行版本更新维护,敬请期待");
    setEnvironment({{"release", {{"maxMain", "10"}, {"pkgUrl", "file:///etc/passwd"}}}});
    enterLogin();
    EXPECT_EQ(question(), "该版本不可用，请重新下载游戏");
}

// A version is under review if the update site names the version of the installed package. Here both versions are
// empty, so they are equal.
TEST_F(ResourceUpdateTest, VersionUnderReviewUsesReviewServer) {
    g_setting.platform = Platform::Ios;
    // In the release section maxMain would stop this client, as in the test above. That no
    // question appears shows that the audit section is used instead.
    Json environment{{"audit", {{"ip", "9.9.9.9"}, {"port", 99}, {"pathCfgUrl", "version.txt"}}},
                     {"release", {{"maxMain", "10"}, {"pkgUrl", "https://store.example.invalid"}}}};
    setEnvironment(environment);
    setManifest(Json::object());
    enterLogin();
    EXPECT_EQ(question(), "");
    EXPECT_EQ(g_serverConfig.loginServerHost, "9.9.9.9");
    // The server list and the news would normally be followed by the announcement; during a review
    // neither the panel nor the popup may open.
    reply<msg::msgs10000>("server_list { id: 1 }");
    reply<msg::msgs10008>("content: 'news'");
    EXPECT_EQ(scene().getDialog<SystemAnnouncePanel>(), nullptr);
    EXPECT_FALSE(isShown(scene(), "SystemPopup"));

    // The limit applies in the audit section, too. This section has no pkgUrl, yet the message is
    // the one for a known package address, which only the release section names.
    environment["audit"]["maxMain"] = "7";
    setEnvironment(environment);
    enterLogin();
    EXPECT_EQ(question(), "该版本不可用，请重新下载游戏");
}

TEST_F(ResourceUpdateTest, EnvironmentFileChangesLoginServer) {
    g_setting.platform = Platform::Android;
    g_setting.macAddress = "52:54:00:12:34:56";
    struct Case {
        const char* censoring;
        Json environment;
        std::string address;
    };
    const Json move{{"ip", "1.1.1.1"}, {"port", "81"}};
    // Builds a release section with its own address and a second one in csinfo for version 3. The
    // argument adds fields to csinfo.
    const auto review = [&](const Json& more = Json::object()) {
        Json section = move;
        section["csinfo"] = {{"version", 3}, {"loginServerHost3", "3.3.3.3"}, {"loginServerPort3", "83"}};
        section["csinfo"].update(more);
        return Json{{"release", section}};
    };
    // The debug section counts only if testMac lists the address of this device. The address in
    // csinfo is used if its version equals censoring, or with csforceup for another version too,
    // but not if censoring is empty. Ports may be texts or numbers.
    const std::vector<Case> cases{
        {"", {{"release", move}}, "1.1.1.1:81"},
        {"", {{"release", {{"ip", "1.1.1.1"}}}}, "127.0.0.1:7000"},  // address and port are needed
        {"", {{"release", move}, {"debug", {{"ip", "2.2.2.2"}, {"port", 82}}}}, "1.1.1.1:81"},
        {"",
         {{"release", move}, {"debug", {{"ip", "2.2.2.2"}, {"port", 82}}}, {"testMac", {g_setting.macAddress}}},
         "2.2.2.2:82"},
        {"3", review(), "3.3.3.3:83"},
        {"4", review(), "1.1.1.1:81"},
        {"4", review({{"csforceup", 1}}), "3.3.3.3:83"},
        {"", review({{"csforceup", 1}}), "1.1.1.1:81"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.environment.dump() + c.censoring);
        // Without the reset, the address from the previous case would remain, and the case that
        // expects the default address would fail.
        g_serverConfig = {};
        g_serverConfig.censoring = c.censoring;
        Json environment = c.environment;
        // Each section needs the path of the manifest, as any of them may be chosen. testMac is a
        // list, and access to a list by a text key would throw.
        for (Json& section : environment) {
            if (section.is_object()) section["pathCfgUrl"] = "version.txt";
        }
        setEnvironment(environment);
        setManifest(Json::object());
        enterLogin();
        EXPECT_EQ(g_serverConfig.loginServerHost + ":" + std::to_string(g_serverConfig.loginServerPort), c.address);
    }
}

TEST_F(ResourceUpdateTest, RefusedVersionIsOfferedAgainOnlyWithNewerOne) {
    // Enters the login and accepts the update if there is a question, so a true result also means
    // that the installation was started.
    const auto isOffered = [this] {
        enterLogin();
        const bool isAsked = !question().empty();
        if (isAsked) confirm();
        return isAsked;
    };
    setManifest({{"1-5", offer("patch.tgz", pack({{"texts/UI.json", "new"}}))}});
    EXPECT_TRUE(isOffered());
    // The refusal takes the client back from 1.5 to 1.0. Although 1-5 is newer than that, it must
    // not be offered again on its own.
    EXPECT_TRUE(ResourceUpdate::refuseContent());
    EXPECT_EQ(version(), "1.0");
    EXPECT_FALSE(isOffered());
    // 1-6 is newer than the refused version, so the update is offered again, and its text is the
    // one that remains.
    setManifest({{"1-5", offer("patch.tgz", pack({{"texts/UI.json", "new"}}))},
                 {"1-6", offer("mended.tgz", pack({{"texts/UI.json", "mended"}}))}});
    EXPECT_TRUE(isOffered());
    EXPECT_EQ(content("Update/texts/UI.json"), "mended");
}
