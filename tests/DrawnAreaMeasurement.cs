using SkiaSharp;

namespace Tests;

/// <summary>Measures on a screenshot in which area something is drawn.</summary>
internal static class DrawnAreaMeasurement
{
    private const float ScreenshotScale = 0.25f;

    /// <summary>
    /// Returns the lower left and the upper right corner, measured from the middle of the screen, or "nothing" if the screen is empty.
    /// </summary>
    /// <param name="redAndBlueOnly">
    /// True to look only for red or blue pixels. Otherwise, all pixels that differ from the background count.
    /// </param>
    public static string DescribeDrawnArea(bool redAndBlueOnly = false)
    {
        using var image = Renderer.CaptureImage(ScreenshotScale);
        using var pixels = image.PeekPixels();
        var (left, top, right, bottom) = (int.MaxValue, int.MaxValue, -1, -1);
        var colors = pixels.GetPixelSpan<SKColor>();
        var backdrop = colors[0];
        for (var i = 0; i < colors.Length; i++)
        {
            var color = colors[i];
            if (
                redAndBlueOnly
                    ? color is not { Red: > 200, Green: < 60, Blue: < 60 } and not { Blue: > 200, Green: < 60, Red: < 60 }
                    : color == backdrop
            )
                continue;
            var (x, y) = (i % image.Width, i / image.Width);
            (left, top, right, bottom) = (Math.Min(left, x), Math.Min(top, y), Math.Max(right, x + 1), Math.Max(bottom, y + 1));
        }
        return right < 0
            ? "nothing"
            : $"{left / ScreenshotScale - Screen.Width / 2:0} {Screen.Height / 2 - bottom / ScreenshotScale:0} {right / ScreenshotScale - Screen.Width / 2:0} {Screen.Height / 2 - top / ScreenshotScale:0}";
    }

    /// <summary>Compares two areas with a tolerance of two pixels.</summary>
    /// <param name="expectedArea">
    /// The expected area, or "nothing". After the word "within", it is an area that must contain the actual one.
    /// </param>
    /// <param name="actualArea">A result of <see cref="DescribeDrawnArea"/>.</param>
    public static bool IsAreaAsExpected(string expectedArea, string actualArea)
    {
        if (expectedArea == "nothing" || actualArea == "nothing")
            return expectedArea == actualArea;
        var (sides, inks) = (expectedArea.Replace("within ", "").Split(' ').Select(float.Parse), actualArea.Split(' ').Select(float.Parse));
        return sides
            .Zip(inks)
            .Index()
            .All(side =>
            {
                var inwards = (side.Item.Second - side.Item.First) * (side.Index < 2 ? 1 : -1);
                return inwards > -2 / ScreenshotScale
                    && (expectedArea.StartsWith("within", StringComparison.Ordinal) || inwards < 2 / ScreenshotScale);
            });
    }
}
