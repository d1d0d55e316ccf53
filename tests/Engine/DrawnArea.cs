using SkiaSharp;

namespace Tests.EngineTests;

/// <summary>Measures where something is visible on a screenshot.</summary>
internal static class DrawnArea
{
    private const float Scale = 0.25f;

    /// <summary>
    /// Returns the coordinates of the lower left and the upper right corner of what is drawn, measured from the middle of the screen, or
    /// "nothing".
    /// </summary>
    /// <param name="isRed">True to look only for red or blue pixels. Otherwise, all pixels that differ from the background count.</param>
    public static string MeasureCorners(bool isRed = false)
    {
        using var image = Renderer.CaptureImage(Scale);
        using var pixels = image.PeekPixels();
        var (left, top, right, bottom) = (int.MaxValue, int.MaxValue, -1, -1);
        var colors = pixels.GetPixelSpan<SKColor>();
        var backdrop = colors[0];
        for (var i = 0; i < colors.Length; i++)
        {
            var color = colors[i];
            if (
                isRed
                    ? color is not { Red: > 200, Green: < 60, Blue: < 60 } and not { Blue: > 200, Green: < 60, Red: < 60 }
                    : color == backdrop
            )
                continue;
            var (x, y) = (i % image.Width, i / image.Width);
            (left, top, right, bottom) = (Math.Min(left, x), Math.Min(top, y), Math.Max(right, x + 1), Math.Max(bottom, y + 1));
        }
        return right < 0
            ? "nothing"
            : $"{left / Scale - Screen.Width / 2:0} {Screen.Height / 2 - bottom / Scale:0} {right / Scale - Screen.Width / 2:0} {Screen.Height / 2 - top / Scale:0}";
    }

    /// <summary>Compares two areas with a tolerance of two pixels.</summary>
    /// <param name="expected">An area, "within" and the area that must contain the found one, or "nothing".</param>
    /// <param name="found">A result of <see cref="MeasureCorners"/>.</param>
    public static bool Matches(string expected, string found)
    {
        if (expected == "nothing" || found == "nothing")
            return expected == found;
        var (sides, inks) = (expected.Replace("within ", "").Split(' ').Select(float.Parse), found.Split(' ').Select(float.Parse));
        return sides
            .Zip(inks)
            .Index()
            .All(side =>
            {
                var inwards = (side.Item.Second - side.Item.First) * (side.Index < 2 ? 1 : -1);
                return inwards > -2 / Scale && (expected.StartsWith("within", StringComparison.Ordinal) || inwards < 2 / Scale);
            });
    }
}
