#pragma once
#include "engine/scene/Component.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class World;

// A named node of the scene tree. Parents own their children; everybody else holds a Ref.
//
// Space is left-handed: x right, y up, z forward.
class Object final : public Referable {
public:
    Object(World& world, std::string name) : name(std::move(name)), _world(world) {}
    ~Object() override;

    std::string name;

    // --- Tree
    World& world() const { return _world; }
    Object* parent() const { return _parent; }
    const std::vector<std::unique_ptr<Object>>& children() const { return _children; }
    Object& child(std::size_t index) const { return *_children[index]; }
    Object& addChild(std::string name);
    std::size_t index() const; // among its siblings
    void setIndex(std::size_t index);
    enum class Keep { Local, WorldPose };
    void setParent(Object& parent, Keep keep = Keep::Local);
    bool isBelow(const Object& other) const; // true for the object itself
    // Gone at once for everybody who looks, freed at the end of the frame: a routine may destroy its own object.
    void destroy();
    bool destroyed() const { return _destroyed; }
    Object* find(std::string_view path); // "panel/okButton"; each name may stand anywhere below the one before it

    // --- Activity
    bool activeSelf() const { return _activeSelf; }
    bool active() const { return _active; } // with all above it
    void setActive(bool active);

    int layer = 0;            // which cameras draw it
    void setLayer(int layer); // of all below it as well

    // --- Place
    const glm::vec3& position() const { return _position; }
    const glm::quat& rotation() const { return _rotation; }
    const glm::vec3& scale() const { return _scale; }
    void setPosition(const glm::vec3& position);
    void setRotation(const glm::quat& rotation);
    void setScale(const glm::vec3& scale);
    void setScale(float scale) { setScale(glm::vec3(scale)); }
    glm::vec3 worldPosition() const { return glm::vec3(worldMatrix()[3]); }
    void setWorldPosition(const glm::vec3& position);
    glm::quat worldRotation() const;
    void setWorldRotation(const glm::quat& rotation);
    const glm::mat4& worldMatrix() const;
    glm::vec3 toWorld(const glm::vec3& local) const { return glm::vec3(worldMatrix() * glm::vec4(local, 1)); }
    glm::vec3 toLocal(const glm::vec3& world) const;
    unsigned poseVersion() const { return _poseVersion; } // another one once the world matrix may have changed

    // --- Components
    template <class T, class... Args> T& add(Args&&... args) {
        auto made = std::make_unique<T>(std::forward<Args>(args)...);
        T& component = *made;
        adopt(std::move(made));
        return component;
    }
    void add(std::unique_ptr<Component> component) { adopt(std::move(component)); }
    const std::vector<std::unique_ptr<Component>>& components() const { return _components; }

    template <class T> // the first that is a T, or an interface T
    T* component() const {
        for (auto& component : _components)
            if (auto* found = dynamic_cast<T*>(component.get())) return found;
        return nullptr;
    }
    template <class T> // on the object or below it, inactive ones too, depth first
    T* componentBelow() const {
        if (auto* found = component<T>()) return found;
        for (auto& child : _children)
            if (auto* found = child->componentBelow<T>()) return found;
        return nullptr;
    }
    template <class T> std::vector<T*> componentsBelow() const {
        std::vector<T*> found;
        forEachBelow([&](const Object& object) {
            for (auto& component : object._components)
                if (auto* match = dynamic_cast<T*>(component.get())) found.push_back(match);
        });
        return found;
    }
    template <class T> // on the object or the nearest above it
    T* componentAbove() const {
        for (auto* object = this; object; object = object->_parent)
            if (auto* found = object->component<T>()) return found;
        return nullptr;
    }
    template <class Visit> // the object and all below it, parents first
    void forEachBelow(Visit&& visit) const {
        visit(*this);
        for (std::size_t i = 0; i < _children.size(); ++i) _children[i]->forEachBelow(visit);
    }
    template <class Visit> void forEachBelow(Visit&& visit) {
        visit(*this);
        for (std::size_t i = 0; i < _children.size(); ++i) _children[i]->forEachBelow(visit);
    }

    // Templates build a whole tree quietly, bind it, and then let it live: until then no hook runs below this object.
    void setBuilding(bool building);

    void contentChanged(bool child); // tells the components here and above

    // Tells every component below that the object was taken from its pool, or goes back there.
    void notifySpawned();
    void notifyDespawned();

private:
    friend class World;
    friend class Component;
    template <class Call> void forEachComponentBelow(Call&& call);
    void adopt(std::unique_ptr<Component> component);
    void createComponents();
    void refreshActive();
    void moved();
    void expireBelow();
    void notifyMovedInTree();
    bool building() const;

    World& _world;
    Object* _parent = nullptr;
    std::vector<std::unique_ptr<Object>> _children;
    std::vector<std::unique_ptr<Component>> _components;
    bool _activeSelf = true, _active = false, _destroyed = false, _building = false;

    glm::vec3 _position{0}, _scale{1};
    glm::quat _rotation{1, 0, 0, 0};
    mutable glm::mat4 _worldMatrix{1};
    mutable bool _matrixValid = false;
    unsigned _poseVersion = 0;
};
