using System.Globalization;

namespace Engine;

/// <summary>
/// A smooth curve through keys, written "0:0 0.6:1.2 1:1". It is level at each peak. Between two keys, it never leaves the range of their
/// values.
/// </summary>
public sealed class Curve(params (float Time, float Value)[] keys)
{
    public float EndTime => keys[^1].Time;

    /// <summary>Parses the keys. A single number is a constant.</summary>
    public static Curve Parse(string text) =>
        new([
            .. text.Split(' ', StringSplitOptions.RemoveEmptyEntries)
                .Select(key =>
                {
                    var numbers = Array.ConvertAll(key.Split(':'), number => float.Parse(number, CultureInfo.InvariantCulture));
                    return numbers.Length == 1 ? (0f, numbers[0]) : (numbers[0], numbers[1]);
                }),
        ]);

    public float Evaluate(float time)
    {
        if (time <= keys[0].Time)
            return keys[0].Value;
        if (time >= keys[^1].Time)
            return keys[^1].Value;
        var i = 0;
        while (keys[i + 1].Time <= time)
            i++;
        var (start, end) = (keys[i], keys[i + 1]);
        var span = end.Time - start.Time;
        var t = (time - start.Time) / span;
        var valueOfLevelCurve = start.Value + (end.Value - start.Value) * t * t * (3 - 2 * t);
        var offsetBySlopes = span * t * (1 - t) * (GetTangent(i) * (1 - t) - GetTangent(i + 1) * t);
        return valueOfLevelCurve + offsetBySlopes;
    }

    private float GetTangent(int i)
    {
        if (i == 0 || i == keys.Length - 1)
            return 0;
        var (before, after) = (GetSlope(i - 1), GetSlope(i));
        return before * after > 0 ? 2 / (1 / before + 1 / after) : 0;
    }

    private float GetSlope(int i) => (keys[i + 1].Value - keys[i].Value) / MathF.Max(keys[i + 1].Time - keys[i].Time, 1e-6f);
}
