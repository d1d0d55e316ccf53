namespace RibbonRoom;

/// <summary>Finds the height at which a speech as wide as the screen covers nothing. All heights count from the screen's middle.</summary>
public static class TextBoxPlacement
{
    private const float Gap = 14,
        TopMargin = 110,
        BottomMargin = 32;

    /// <summary>How much further away the preferred side may be and still win.</summary>
    private const float Preference = 450;

    /// <summary>Where the drawn panel begins and ends, from the middle of the speech: above it stands only the speaker.</summary>
    private const float PanelTop = 62,
        PanelBottom = -190;

    /// <param name="lines">A line of text or a row of buttons is covered wholly or not at all.</param>
    public static float FindMiddle(float height, float target, bool below, IReadOnlyList<Rect> clearAreas, IReadOnlyList<Rect> lines)
    {
        var half = height / 2;
        var (lowest, highest) = (-Screen.Height / 2 + BottomMargin + half, Screen.Height / 2 - TopMargin - half);
        return clearAreas
            .SelectMany(area => new[] { area.Min.Y - Gap - half, area.Max.Y + Gap + half })
            .Append(target)
            .Concat(lines.SelectMany(line => new[] { line.Max.Y + Gap - PanelBottom, line.Min.Y - Gap - PanelBottom }))
            .Select(middle => Math.Clamp(middle, lowest, highest))
            .OrderBy(middle => clearAreas.Count(area => area.Min.Y < middle + half && area.Max.Y > middle - half))
            .ThenBy(middle => lines.Count(line => Halves(line, middle)))
            .ThenBy(middle => Math.Abs(middle - target) + (middle < target == below ? 0 : Preference))
            .First();
    }

    private static bool Halves(Rect line, float middle)
    {
        var (bottom, top) = (middle + PanelBottom, middle + PanelTop);
        return bottom < line.Max.Y && top > line.Min.Y && (bottom > line.Min.Y || top < line.Max.Y);
    }
}
