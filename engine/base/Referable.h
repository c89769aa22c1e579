#pragma once
#include <concepts>
#include <cstddef>
#include <utility>

// What a Ref can point to. References become null the moment their target expires: when it is destroyed, or earlier
// where the target says so itself (a scene object that was asked to go). Main thread only.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) = delete;
    Referable& operator=(const Referable&) = delete;

    // What is left of the target when it is gone: shared by its references, freed with the last of them.
    struct Life {
        bool alive = true;
        unsigned references = 1;
        void release() {
            if (--references == 0) delete this;
        }
    };
    Life* life() const {
        if (!_life) _life = new Life;
        return _life;
    }

protected:
    virtual ~Referable() {
        expire();
        if (_life) _life->release();
    }
    void expire() { life()->alive = false; }

private:
    mutable Life* _life = nullptr;
};

// A reference that doesn't own. T may be an interface that is no Referable itself: the object behind it then decides,
// and one that isn't Referable at all (a plain object in a test) counts as living for ever.
template <class T> class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target) {
        if (!target) return;
        if constexpr (std::derived_from<T, Referable>)
            _life = static_cast<const Referable*>(target)->life();
        else if (auto* referable = dynamic_cast<const Referable*>(target))
            _life = referable->life();
        if (_life) ++_life->references;
    }
    Ref(const Ref& other) : _target(other._target), _life(other._life) {
        if (_life) ++_life->references;
    }
    Ref(Ref&& other) noexcept
        : _target(std::exchange(other._target, nullptr)),
          _life(std::exchange(other._life, nullptr)) {}
    template <std::convertible_to<T*> Other>
        requires(!std::same_as<Other, T*>)
    Ref(Other target) : Ref(static_cast<T*>(target)) {}
    template <class Other>
        requires std::convertible_to<Other*, T*>
    Ref(const Ref<Other>& other) : Ref(static_cast<T*>(other.get())) {}
    ~Ref() {
        if (_life) _life->release();
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(_target, other._target);
        std::swap(_life, other._life);
        return *this;
    }

    T* get() const { return !_life || _life->alive ? _target : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    explicit operator bool() const { return get() != nullptr; }
    operator T*() const { return get(); }

private:
    T* _target = nullptr;
    Referable::Life* _life = nullptr;
};
