// Converts animation curves to and from a form that stored records can hold.
#pragma once

#include <vector>

#include "engine/animation/curve.h"

struct AnimationCurveSerializer {
  struct KeyframeData {
    float inTangent = 0, outTangent = 0;  // the curve's slopes before and after the keyframe
    int tangentMode = 0;                  // has no effect, but survives loading and saving
    float time = 0, value = 0;
    DESCRIBE(KeyframeData, void, inTangent, outTangent, tangentMode, time, value)

    engine::Curve::Key FromData() const { return {time, value, inTangent, outTangent}; }
  };
  std::vector<KeyframeData> keyframesData;
  DESCRIBE(AnimationCurveSerializer, void, keyframesData)

  AnimationCurveSerializer() = default;
  explicit AnimationCurveSerializer(const engine::Curve& curve) {
    for (const auto& key : curve.keys)
      keyframesData.push_back({key.inTangent, key.outTangent, 0, key.time, key.value});
  }
  engine::Curve Deserialize() const {
    engine::Curve curve;
    for (const auto& key : keyframesData) curve.keys.push_back(key.FromData());
    return curve;
  }
};
