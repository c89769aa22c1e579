#pragma once
#include "engine/draw/Mesh.h"

// A die with a gift on each face. It turns by itself, spins after the finger, and can be thrown.
class LuckyDie : public Component {
public:
    void show(const std::vector<std::string>& pictures); // of its atlas, in the order of Mesh::Face
    void setLively(bool lively);                         // else it rests, and is grey
    // The further the finger is from where it came down, the faster the die turns; in halves of the screen's height.
    void pull(glm::vec2 way);
    void letGo();                   // it turns back
    Routine roll(std::size_t face); // which lies on top in the end

    static constexpr std::string_view atlas = "luck";
    static constexpr float rollTime = 4.2f;
    FIELDS(LuckyDie, NoFields)

protected:
    void onCreated() override;
    void onFrame() override;

private:
    Ref<Mesh> _mesh;
    glm::vec2 _pull{0}, _turned{0}; // round the upright and the level axis
    float _idle = 0;
    bool _lively = true, _thrown = false;
    RoutineHandle _turningBack;
};
