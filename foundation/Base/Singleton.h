#pragma once

#include <functional>

// What lives for one run of the client. A restart ends the run: everything made in it is destroyed in
// reverse order and made afresh on its next use.
namespace Run {
void atEnd(std::function<void()> destroy);
void end();
}  // namespace Run

template <class T>
class Singleton {
public:
    static T& instance() {
        if (!s_instance) {
            s_instance = new T();
            Run::atEnd([] {
                delete s_instance;
                s_instance = nullptr;
            });
        }
        return *s_instance;
    }
    // Null before its first use.
    static T* existing() { return s_instance; }
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

protected:
    Singleton() = default;
    virtual ~Singleton() = default;

private:
    inline static T* s_instance = nullptr;
};
