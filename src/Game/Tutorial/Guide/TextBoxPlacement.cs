namespace VevazAzovaz.Tutorial;

/// <summary>Finds the height at which a speech as wide as the screen covers nothing. All heights count from the screen's middle.</summary>
public static class TextBoxPlacement
{
    private const float Gap = 14,
        TopMargin = 110,
        BottomMargin = 0;

    /// <summary>How much further away the preferred side may be and still win.</summary>
    private const float Preference = 450;

    public static float FindMiddle(float height, float target, bool below, IReadOnlyList<Rect> clearAreas)
    {
        var half = height / 2;
        var (lowest, highest) = (-Screen.Height / 2 + BottomMargin + half, Screen.Height / 2 - TopMargin - half);
        return clearAreas
            .SelectMany(area => new[] { area.Min.Y - Gap - half, area.Max.Y + Gap + half })
            .Append(target)
            .Select(middle => Math.Clamp(middle, lowest, highest))
            .OrderBy(middle => clearAreas.Count(area => area.Min.Y < middle + half && area.Max.Y > middle - half))
            .ThenBy(middle => Math.Abs(middle - target) + (middle < target == below ? 0 : Preference))
            .First();
    }
}
