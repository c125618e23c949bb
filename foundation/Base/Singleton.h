#pragma once

#include <functional>

// A run lasts from the start of the client to its end or restart. end() destroys all singletons, in the reverse order
// of their creation. After a restart, each of them is created again when it is first used.
namespace Run {
void atEnd(std::function<void()> destroy);
void end();
}  // namespace Run

// Base class of objects that exist only once, such as managers.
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
    // Returns null if the object doesn't exist yet or has been destroyed.
    static T* existing() { return s_instance; }
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

protected:
    Singleton() = default;
    virtual ~Singleton() = default;

private:
    inline static T* s_instance = nullptr;
};
