namespace RibbonRoom;

/// <summary>
/// Finds a height at which the tutorial's text box covers nothing important. All heights are relative to the middle of the screen.
/// </summary>
public static class TutorialTextBoxPlacement
{
    private const float MinGapToAvoidedAreas = 14,
        TopMargin = 110,
        BottomMargin = 32;

    /// <summary>The maximum additional distance from the target for which the text box is still placed on the preferred side.</summary>
    private const float MaxExtraDistanceToStayOnPreferredSide = 450;

    /// <summary>The top and bottom of the drawn panel, relative to the middle of the text box.</summary>
    private const float PanelTopOffsetFromBoxCenter = 62,
        PanelBottomOffsetFromBoxCenter = -190;

    /// <param name="buttonAreas">
    /// Areas such as lines of text or rows of buttons. The text box may cover such an area completely, but not in part.
    /// </param>
    public static float FindTextBoxCenterY(
        float height,
        float targetY,
        bool prefersBelowTarget,
        IReadOnlyList<Rect> avoidedAreas,
        IReadOnlyList<Rect> buttonAreas
    )
    {
        var halfHeight = height / 2;
        var lowestCenterY = -Screen.Height / 2 + BottomMargin + halfHeight;
        var highestCenterY = Screen.Height / 2 - TopMargin - halfHeight;

        List<float> candidates = [];
        foreach (var area in avoidedAreas)
        {
            var centerYBelowArea = area.Min.Y - MinGapToAvoidedAreas - halfHeight;
            var centerYAboveArea = area.Max.Y + MinGapToAvoidedAreas + halfHeight;
            candidates.Add(centerYBelowArea);
            candidates.Add(centerYAboveArea);
        }
        candidates.Add(targetY);
        foreach (var area in buttonAreas)
        {
            var panelBottomAboveArea = area.Max.Y + MinGapToAvoidedAreas;
            var panelBottomBelowArea = area.Min.Y - MinGapToAvoidedAreas;
            candidates.Add(panelBottomAboveArea - PanelBottomOffsetFromBoxCenter);
            candidates.Add(panelBottomBelowArea - PanelBottomOffsetFromBoxCenter);
        }

        return candidates
            .Select(centerY => Math.Clamp(centerY, lowestCenterY, highestCenterY))
            .OrderBy(CountCoveredAreas)
            .ThenBy(centerY => buttonAreas.Count(area => IsAreaPartlyCoveredByPanel(area, centerY)))
            .ThenBy(GetWeightedDistance)
            .First();

        int CountCoveredAreas(float centerY) =>
            avoidedAreas.Count(area => area.Min.Y < centerY + halfHeight && area.Max.Y > centerY - halfHeight);

        float GetWeightedDistance(float centerY)
        {
            var isBelowTarget = centerY < targetY;
            var isOnPreferredSide = isBelowTarget == prefersBelowTarget;
            return Math.Abs(centerY - targetY) + (isOnPreferredSide ? 0 : MaxExtraDistanceToStayOnPreferredSide);
        }
    }

    private static bool IsAreaPartlyCoveredByPanel(Rect area, float centerY)
    {
        var panelBottom = centerY + PanelBottomOffsetFromBoxCenter;
        var panelTop = centerY + PanelTopOffsetFromBoxCenter;
        var isTouched = panelBottom < area.Max.Y && panelTop > area.Min.Y;
        var isWhollyCovered = panelBottom <= area.Min.Y && panelTop >= area.Max.Y;
        return isTouched && !isWhollyCovered;
    }
}
