namespace RibbonRoom;

/// <summary>Finds the height at which a speech as wide as the screen covers nothing. All heights count from the screen's middle.</summary>
public static class TextBoxPlacement
{
    private const float MinGap = 14,
        TopMargin = 110,
        BottomMargin = 32;

    /// <summary>How much further away the preferred side may be and still win.</summary>
    private const float PreferredSideExtraDistance = 450;

    /// <summary>Where the drawn panel begins and ends, from the middle of the speech: above it stands only the speaker.</summary>
    private const float PanelTopOffset = 62,
        PanelBottomOffset = -190;

    /// <param name="unsplittableAreas">A line of text or a row of buttons is covered wholly or not at all.</param>
    public static float FindCenterY(
        float height,
        float targetY,
        bool prefersBelow,
        IReadOnlyList<Rect> uncoveredAreas,
        IReadOnlyList<Rect> unsplittableAreas
    )
    {
        var half = height / 2;
        var (lowest, highest) = (-Screen.Height / 2 + BottomMargin + half, Screen.Height / 2 - TopMargin - half);
        return uncoveredAreas
            .SelectMany(area => new[] { area.Min.Y - MinGap - half, area.Max.Y + MinGap + half })
            .Append(targetY)
            .Concat(
                unsplittableAreas.SelectMany(line =>
                    new[] { line.Max.Y + MinGap - PanelBottomOffset, line.Min.Y - MinGap - PanelBottomOffset }
                )
            )
            .Select(middle => Math.Clamp(middle, lowest, highest))
            .OrderBy(middle => uncoveredAreas.Count(area => area.Min.Y < middle + half && area.Max.Y > middle - half))
            .ThenBy(middle => unsplittableAreas.Count(line => IsAreaPartlyCovered(line, middle)))
            .ThenBy(middle => Math.Abs(middle - targetY) + (middle < targetY == prefersBelow ? 0 : PreferredSideExtraDistance))
            .First();
    }

    private static bool IsAreaPartlyCovered(Rect area, float centerY)
    {
        var (bottom, top) = (centerY + PanelBottomOffset, centerY + PanelTopOffset);
        return bottom < area.Max.Y && top > area.Min.Y && (bottom > area.Min.Y || top < area.Max.Y);
    }
}
