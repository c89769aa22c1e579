#pragma once
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/data/Fields.h"

#include <utility>
#include <vector>

// Picks one of its elements with a chance in proportion to its weight.
template <class T> class WeightPicker {
public:
    struct WeightedElement {
        int weight = 0;
        T element{};
        FIELDS(WeightedElement, NoFields, weight, element)
    };
    std::vector<WeightedElement> weightedElements;
    int totalWeight = 0;
    FIELDS(WeightPicker, NoFields, weightedElements, totalWeight)

    void Add(int weight, T element) {
        weightedElements.push_back({weight, std::move(element)});
        totalWeight += weight;
    }
    bool empty() const { return weightedElements.empty(); }
    // Of an empty picker there is nothing to pick.
    const T& GetRandomElement(Random& random) const { return GetElementAtWeight(random.below(totalWeight)); }
    // The element that covers a point between 0 and the total weight
    const T& GetElementAtWeight(int weight) const {
        for (auto& entry : weightedElements) {
            if (weight < entry.weight) return entry.element;
            weight -= entry.weight;
        }
        logError("Get Element Weight Algorithm fail.");
        return weightedElements.back().element;
    }
};
