/*
 * Interpolates between timed values with cubic segments. Evaluate holds the first or last value
 * outside the keys, otherwise finds the segment around the time and blends its ends with tangents
 * taken from the neighbouring slopes. The keys are used in the order given, so they must be in
 * ascending time, and at least one is needed.
 */
using System.Globalization;

namespace Engine;

/// <summary>
/// A smooth curve through keys (times with values), written "0:0 0.6:1.2 1:1". It is level at each peak. Between two keys, it never leaves
/// the range of their values.
/// </summary>
public sealed class KeyframeCurve(params (float Time, float Value)[] keys)
{
    public float EndTime => keys[^1].Time;

    /// <summary>Parses the keys. A single number is a constant.</summary>
    public static KeyframeCurve Parse(string text) =>
        new([
            .. text.Split(' ', StringSplitOptions.RemoveEmptyEntries)
                .Select(key =>
                {
                    var numbers = Array.ConvertAll(key.Split(':'), number => float.Parse(number, CultureInfo.InvariantCulture));
                    // "5" becomes a key at time 0 with value 5.
                    return numbers.Length == 1 ? (0f, numbers[0]) : (numbers[0], numbers[1]);
                }),
        ]);

    public float Evaluate(float time)
    {
        if (time <= keys[0].Time)
            return keys[0].Value;
        if (time >= keys[^1].Time)
            return keys[^1].Value;
        var startIndex = 0;
        // The check against the last key guarantees that this loop ends inside the array. Of
        // several keys at one time, it moves past all but the last, so the segment has a span
        // above 0.
        while (keys[startIndex + 1].Time <= time)
            startIndex++;
        return InterpolateHermite(startIndex, time);
    }

    private float InterpolateHermite(int startIndex, float time)
    {
        var (start, end) = (keys[startIndex], keys[startIndex + 1]);
        var (startTangent, endTangent) = (GetTangent(startIndex), GetTangent(startIndex + 1));
        var span = end.Time - start.Time;
        var t = (time - start.Time) / span;
        var valueWithFlatTangents = start.Value + (end.Value - start.Value) * t * t * (3 - 2 * t);
        var changeByTangents = span * t * (1 - t) * (startTangent * (1 - t) - endTangent * t);
        return valueWithFlatTangents + changeByTangents;
    }

    private float GetTangent(int keyIndex)
    {
        if (keyIndex == 0 || keyIndex == keys.Length - 1)
            return 0;
        var (before, after) = (GetSlopeToNextKey(keyIndex - 1), GetSlopeToNextKey(keyIndex));
        // The harmonic mean stays below twice the smaller slope, which prevents overshooting:
        // slopes 1 and 3 give 1.5. Slopes 2 and -0.5 have opposite signs, so that key is a peak
        // and gets 0.
        return before * after > 0 ? 2 / (1 / before + 1 / after) : 0;
    }

    /// <summary>
    /// The minimum time avoids a division by zero for keys at the same time.
    /// </summary>
    private float GetSlopeToNextKey(int keyIndex) =>
        (keys[keyIndex + 1].Value - keys[keyIndex].Value) / MathF.Max(keys[keyIndex + 1].Time - keys[keyIndex].Time, 1e-6f);
}
