using SkiaSharp;

namespace Engine;

public sealed partial class Sprite
{
    private const int ThumbnailPixelsPerSide = 20,
        AccentColorHueRangeCount = 12;

    private Color? _accentColor;

    /// <summary>A bright version of the most frequent hue in the picture, or white if the picture has no hue.</summary>
    public Color Accent => _accentColor ??= CalculateAccentColor();

    private Color CalculateAccentColor()
    {
        using var samples = DrawThumbnailForAccentColor();
        var hueRanges = new (float Weight, float WeightedHueSum)[AccentColorHueRangeCount];
        foreach (var pixel in samples.Pixels)
        {
            // Saturated, bright pixels have the highest weight, so that outlines, shadows and pale highlights hardly count.
            pixel.ToHsv(out var hue, out var saturation, out var value);
            var weight = pixel.Alpha * saturation * value * value;
            ref var range = ref hueRanges[(int)(hue / 360 * AccentColorHueRangeCount) % AccentColorHueRangeCount];
            range.Weight += weight;
            range.WeightedHueSum += weight * hue;
        }
        var mainRange = hueRanges.MaxBy(range => range.Weight);
        if (mainRange.Weight == 0)
            return Color.White;
        var averageHue = mainRange.WeightedHueSum / mainRange.Weight;
        var accent = SKColor.FromHsv(averageHue, s: 60, v: 96);
        return new Color(accent.Red / 255f, accent.Green / 255f, accent.Blue / 255f);
    }

    /// <summary>
    /// Draws a tiny copy to find the color, because drawing the whole picture during a merge would cause a visible delay.
    /// </summary>
    private SKBitmap DrawThumbnailForAccentColor()
    {
        var samples = new SKBitmap(ThumbnailPixelsPerSide, ThumbnailPixelsPerSide, SKColorType.Rgba8888, SKAlphaType.Premul);
        if (_readSvg is null)
        {
            _image!.ScalePixels(samples.PeekPixels(), LinearSampling);
            return samples;
        }
        using var canvas = new SKCanvas(samples);
        canvas.Clear();
        canvas.Scale(ThumbnailPixelsPerSide / AreaInPoints.Width, ThumbnailPixelsPerSide / AreaInPoints.Height);
        canvas.Translate(-AreaInPoints.Left, -AreaInPoints.Top);
        canvas.DrawPicture(Drawing);
        return samples;
    }
}
