/*
 * Keeps the scene tree and what is derived from it: which objects and components are active, and
 * the cached world matrices. Activity and stale matrices spread downwards and stop at a node whose
 * state does not change, while news of changed content climbs to the ancestors. Component hooks
 * may alter the tree during a walk, so walks that call them go by index and read the size anew.
 */
#include "engine/scene/Object.h"

#include "engine/scene/World.h"

#include <glm/gtc/matrix_inverse.hpp>

#include <algorithm>

Object::~Object() = default;

// --- Components

World& Component::world() const {
    return _object->world();
}

void Component::setEnabled(bool enabled) {
    _enabled = enabled;
    refreshActive();
}

void Component::refreshActive() {
    bool active = _enabled && _created && _object->_active;
    if (active == _active) return;
    _active = active;
    World& world = _object->world();
    if (active) {
        if (!_started) world._starting.emplace_back(this);
        if (_eachFrame) world._eachFrame.components.push_back(this);
        if (_afterEachFrame) world._afterEachFrame.components.push_back(this);
        onEnabled();
    } else {
        stopRoutines();
        world._eachFrame.remove(this);
        world._afterEachFrame.remove(this);
        onDisabled();
    }
}

// The world's list is for active components, so an inactive one just stores the flag;
// refreshActive() reads it when the component becomes active.
void Component::callEachFrame(bool on) {
    if (std::exchange(_eachFrame, on) == on || !_active) return;
    if (on)
        world()._eachFrame.components.push_back(this);
    else
        world()._eachFrame.remove(this);
}

void Component::callAfterEachFrame(bool on) {
    if (std::exchange(_afterEachFrame, on) == on || !_active) return;
    if (on)
        world()._afterEachFrame.components.push_back(this);
    else
        world()._afterEachFrame.remove(this);
}

// On or below an object under construction the component is only stored, and createComponents()
// creates it later. Otherwise _created has to be set before refreshActive(), which keeps an
// uncreated component inactive.
void Object::adopt(std::unique_ptr<Component> added) {
    Component& component = *added;
    component._object = this;
    _components.push_back(std::move(added));
    if (building()) return;
    component._created = true;
    component.onCreated();
    component.refreshActive();
}

// --- Tree

Object& Object::addChild(std::string name) {
    auto& child = *_children.emplace_back(std::make_unique<Object>(_world, std::move(name)));
    child._parent = this;
    child.layer = layer;
    child.refreshActive();
    contentChanged(true);
    return child;
}

// The first object passes on the caller's flag; its ancestors hear false. An object under
// construction ends the climb, so nothing above it hears either.
void Object::contentChanged(bool child) {
    for (auto* at = this; at && !at->_building; at = at->_parent, child = false)
        for (std::size_t i = 0; i < at->_components.size(); ++i)
            if (at->_components[i]->_created) at->_components[i]->onContentChanged(child);
}

std::size_t Object::index() const {
    if (!_parent) return 0;
    return std::ranges::find(_parent->_children, this, &std::unique_ptr<Object>::get) - _parent->_children.begin();
}

// Needs a parent. Rotating shifts just the siblings between the two places: in A B C D, moving A
// to 2 gives B C A D, and moving D to 1 gives A D B C.
void Object::setIndex(std::size_t wanted) {
    auto& siblings = _parent->_children;
    auto from = siblings.begin() + index(), to = siblings.begin() + std::min(wanted, siblings.size() - 1);
    if (from < to)
        std::rotate(from, from + 1, to + 1);
    else
        std::rotate(to, from, from + 1);
    notifyMovedInTree();
    _parent->contentChanged(true);
}

void Object::setParent(Object& parent, Keep keep) {
    if (&parent == _parent || parent.isBelow(*this)) return;
    // Both are read while _parent still leads to the old place. Scale is not saved, so WorldPose
    // keeps position and rotation only.
    auto position = worldPosition();
    auto rotation = worldRotation();
    auto& siblings = _parent->_children;
    auto at = siblings.begin() + index();
    auto self = std::move(*at);
    siblings.erase(at);
    _parent->contentChanged(true);
    _parent = &parent;
    parent._children.push_back(std::move(self));
    moved();
    if (keep == Keep::WorldPose) {
        setWorldPosition(position);
        setWorldRotation(rotation);
    }
    refreshActive();
    notifyMovedInTree();
    parent.contentChanged(true);
}

// The calls may add and remove components and children.
template <class Call> void Object::forEachComponentBelow(Call&& call) {
    for (std::size_t i = 0; i < _components.size(); ++i)
        if (_components[i]->_created) call(*_components[i]);
    for (std::size_t i = 0; i < _children.size(); ++i) _children[i]->forEachComponentBelow(call);
}
void Object::notifyMovedInTree() {
    forEachComponentBelow([](Component& component) { component.onMovedInTree(); });
}
void Object::notifySpawned() {
    forEachComponentBelow([](Component& component) { component.onSpawned(); });
}
void Object::notifyDespawned() {
    forEachComponentBelow([](Component& component) { component.onDespawned(); });
}

bool Object::isBelow(const Object& other) const {
    for (auto* object = this; object; object = object->_parent)
        if (object == &other) return true;
    return false;
}

// Deactivating comes first, so that onDisabled() runs while the object still hangs in the tree. A
// second call, or one on an object without a parent, does nothing.
void Object::destroy() {
    if (_destroyed || !_parent) return;
    setActive(false);
    expireBelow();
    auto& siblings = _parent->_children;
    auto at = siblings.begin() + index();
    _world._gone.push_back(std::move(*at));
    siblings.erase(at);
    std::exchange(_parent, nullptr)->contentChanged(true);
}

// _destroyed is set before the hooks run, so refreshActive() cannot bring the object back.
// Children go before the components here, and components that were never created hear no
// onDestroyed().
void Object::expireBelow() {
    _destroyed = true;
    for (std::size_t i = 0; i < _children.size(); ++i) _children[i]->expireBelow();
    for (std::size_t i = 0; i < _components.size(); ++i) {
        if (_components[i]->_created) _components[i]->onDestroyed();
        _components[i]->expire();
    }
    expire();
}

// When the rest of the path fails below a matching child, the whole path is tried there too: for
// "a/b", an a inside the first a can still lead to b.
Object* Object::find(std::string_view path) {
    auto slash = path.find('/');
    auto first = path.substr(0, slash);
    for (auto& child : _children) {
        if (child->name == first) {
            if (slash == path.npos) return child.get();
            if (auto* found = child->find(path.substr(slash + 1))) return found;
        }
        if (auto* found = child->find(path)) return found;
    }
    return nullptr;
}

// --- Activity

void Object::setActive(bool active) {
    bool switched = std::exchange(_activeSelf, active) != active;
    refreshActive();
    if (switched && _parent) _parent->contentChanged(true);
}

void Object::refreshActive() {
    bool active = _activeSelf && !_building && !_destroyed && (!_parent || _parent->_active);
    if (active == _active) return;
    _active = active;
    // Hooks may add and remove components and children, and may switch this object again.
    for (std::size_t i = 0; i < _components.size(); ++i) _components[i]->refreshActive();
    for (std::size_t i = 0; i < _children.size(); ++i) _children[i]->refreshActive();
}

bool Object::building() const {
    for (auto* object = this; object; object = object->_parent)
        if (object->_building) return true;
    return false;
}

// Ending construction inside a larger one creates nothing yet; the outer call does that. Creation
// precedes refreshActive(), which would otherwise find the components not ready to enable.
void Object::setBuilding(bool building) {
    _building = building;
    if (!building && !this->building()) createComponents();
    refreshActive();
}

void Object::createComponents() {
    forEachBelow([](Object& object) {
        for (std::size_t i = 0; i < object._components.size(); ++i) {
            Component& component = *object._components[i];
            if (!std::exchange(component._created, true)) component.onCreated();
        }
    });
}

void Object::setLayer(int wanted) {
    forEachBelow([wanted](Object& object) { object.layer = wanted; });
}

// --- Place

void Object::moved() {
    if (!_matrixValid) return; // then nothing below is valid either
    _matrixValid = false;
    // Counts invalidations, not setter calls: three moves without a worldMatrix() between them
    // raise it at most once.
    ++_poseVersion;
    for (auto& child : _children) child->moved();
}

// Validates the parents first, which keeps the rule moved() relies on: a valid matrix has only
// valid ones above it.
const glm::mat4& Object::worldMatrix() const {
    if (!_matrixValid) {
        // Scaling the rotation's columns applies scale first, then rotation, then position: scale
        // 2 at (5,0,0) without rotation takes (1,0,0) to (7,0,0).
        glm::mat4 local = glm::mat4_cast(_rotation);
        for (int axis = 0; axis < 3; ++axis) local[axis] *= _scale[axis];
        local[3] = glm::vec4(_position, 1);
        _worldMatrix = _parent ? _parent->worldMatrix() * local : local;
        _matrixValid = true;
    }
    return _worldMatrix;
}

void Object::setPosition(const glm::vec3& position) {
    if (position == _position) return;
    _position = position;
    moved();
}
void Object::setRotation(const glm::quat& rotation) {
    if (rotation == _rotation) return;
    _rotation = rotation;
    moved();
}
void Object::setScale(const glm::vec3& scale) {
    if (scale == _scale) return;
    _scale = scale;
    moved();
}
void Object::setWorldPosition(const glm::vec3& position) {
    setPosition(_parent ? _parent->toLocal(position) : position);
}
glm::quat Object::worldRotation() const {
    return _parent ? _parent->worldRotation() * _rotation : _rotation;
}
// World rotation is parent times local, so the parent's inverse goes on the left: 90 degrees
// wanted under a parent turned 30 about the same axis gives 60.
void Object::setWorldRotation(const glm::quat& rotation) {
    setRotation(_parent ? glm::inverse(_parent->worldRotation()) * rotation : rotation);
}
glm::vec3 Object::toLocal(const glm::vec3& world) const {
    return glm::vec3(glm::inverse(worldMatrix()) * glm::vec4(world, 1));
}
