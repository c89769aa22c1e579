#pragma once
#include "engine/scene/Object.h"

#include <map>
#include <string>
#include <vector>

class Pool;

// Marks what a pool made.
struct Pooled : Component {
    Pooled(const Pool* pool, std::string_view templateName, unsigned texts)
        : pool(pool),
          templateName(templateName),
          texts(texts) {}
    const Pool* pool;
    std::string templateName;
    unsigned texts; // the version that its labels show
    bool resting = false;
};

// Keeps what was made from templates for its next use. Whatever a user set on an object, its components clear when it
// is given back (onDespawned); children added at run time stay. Once the player's language changes, new ones are made.
class Pool {
public:
    explicit Pool(Object& home) : _home(&home) {}

    Object* spawn(std::string_view templateName, Object* parent = nullptr); // none, with an error, for no such template
    void despawn(Object& object);                                           // of another pool or none: destroyed
    bool owns(const Object& object) const;
    std::size_t resting(std::string_view templateName) const;
    Routine preload(std::string templateName, int count); // over count / 20 frames
    bool alive() const { return _home; }

private:
    Object* make(std::string_view templateName);
    Ref<Object> _home;
    std::map<std::string, std::vector<Ref<Object>>, std::less<>> _resting;
};
