/*
 * Teaches toValue and fromValue the glm vectors, which have neither a field list nor the begin()
 * and size() of a list. Include it before the first conversion of such a vector, since a
 * specialization must be declared before it is used.
 */
#pragma once
#include "engine/data/Records.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// Vectors travel as lists of numbers.
template <glm::length_t N> struct VectorValue {
    static Value to(const glm::vec<N, float>& vector) {
        List list;
        for (glm::length_t i = 0; i < N; ++i) list.emplace_back(vector[i]);
        return list;
    }
    static bool from(const Value& source, glm::vec<N, float>& vector) {
        auto* list = source.if_array();
        // The length is checked before anything is written, so a list of 2 leaves a vec3
        // untouched.
        if (!list || list->size() != N) return false;
        // An entry that is no number leaves its component as it was, and the result is still true.
        for (glm::length_t i = 0; i < N; ++i) fromValue((*list)[i], vector[i]);
        return true;
    }
};
template <> inline Value toValue(const glm::vec2& vector) {
    return VectorValue<2>::to(vector);
}
template <> inline Value toValue(const glm::vec3& vector) {
    return VectorValue<3>::to(vector);
}
template <> inline Value toValue(const glm::vec4& vector) {
    return VectorValue<4>::to(vector);
}
template <> inline bool fromValue(const Value& source, glm::vec2& vector) {
    return VectorValue<2>::from(source, vector);
}
template <> inline bool fromValue(const Value& source, glm::vec3& vector) {
    return VectorValue<3>::from(source, vector);
}
template <> inline bool fromValue(const Value& source, glm::vec4& vector) {
    return VectorValue<4>::from(source, vector);
}
