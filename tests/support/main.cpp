#include <gtest/gtest.h>
#include <sanitizer/lsan_interface.h>
#include <sys/prctl.h>
#include <sys/ptrace.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <regex>
#include <utility>

#include "platform/Files.h"

namespace {

// Prints the log of a test only if the test fails. A test that runs alone prints its log at once.
class FailureLog : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        if (testing::UnitTest::GetInstance()->test_to_run_count() > 1) m_log = std::tmpfile();
        if (!m_log) return;
        std::fflush(stdout);
        m_output = dup(STDOUT_FILENO);
        dup2(fileno(m_log), STDOUT_FILENO);
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        if (!m_log) return;
        std::fflush(stdout);
        dup2(m_output, STDOUT_FILENO);
        close(m_output);
        std::rewind(m_log);
        for (int c = 0; test.result()->Failed() && (c = std::fgetc(m_log)) != EOF;) std::fputc(c, stdout);
        std::fclose(std::exchange(m_log, nullptr));
    }

    std::FILE* m_log = nullptr;
    int m_output = 0;
};

}  // namespace

// LeakSanitizer calls these two functions after the tests. If it finds a leak only when several tests run, static
// variables still point to the last dialog.
const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }
// LeakSanitizer needs ptrace. In a debugger, and in containers that forbid ptrace, the tests run without it.
int __lsan_is_turned_off() {
    prctl(PR_SET_PTRACER, PR_SET_PTRACER_ANY);
    const pid_t child = vfork();  // fork() would wait for a lock that LeakSanitizer holds
    if (child == 0) _exit(ptrace(PTRACE_SEIZE, getppid(), nullptr, nullptr) == 0 ? 0 : 1);
    int result = 0;
    waitpid(child, &result, 0);
    return result;
}

int main(int argc, char** argv) {
    unsetenv("DBUS_SESSION_BUS_ADDRESS");  // so that no test can change the developer's saved passwords
    testing::InitGoogleTest(&argc, argv);
    // Most tests expect the values of the sample tables. When data/tables contains the final ones, tests/data/tables
    // contains the samples. The tests that check the final tables run in a process of their own.
    const std::regex checksTables("^[^-]*(TablesTest|SourcesTest|EveryTableLoads)");
    if (!std::regex_search(GTEST_FLAG_GET(filter), checksTables)) Files::setSearchPaths({"tests/data", "data"});
    testing::UnitTest::GetInstance()->listeners().Append(new FailureLog);
    return RUN_ALL_TESTS();
}
