using SkiaSharp;

namespace Tests.EngineTests;

/// <summary>Where something is drawn on the finished picture.</summary>
internal static class Ink
{
    private const float Scale = 0.25f;

    /// <summary>From the lower left to the upper right corner, in units from the middle of the screen.</summary>
    public static string Box(bool isRed = false)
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

    /// <param name="expected">A box, "within" a box, or "nothing".</param>
    /// <param name="found">As <see cref="Box"/> answers.</param>
    public static bool IsAbout(string expected, string found)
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
