using SkiaSharp;

namespace Engine;

public sealed partial class Sprite
{
    private const int AccentSampleSize = 20,
        AccentHueCount = 12;

    private Color? _accentColor;

    /// <summary>The hue that the picture shows most of, made bright; white for one without any.</summary>
    public Color Accent => _accentColor ??= CalculateAccentColor();

    private Color CalculateAccentColor()
    {
        using var samples = DrawAccentSample();
        var hueRanges = new (float Weight, float WeightedHueSum)[AccentHueCount];
        foreach (var pixel in samples.Pixels)
        {
            // Saturated, bright pixels weigh most, so that outlines, shadows and pale highlights hardly count.
            pixel.ToHsv(out var hue, out var saturation, out var value);
            var weight = pixel.Alpha * saturation * value * value;
            ref var range = ref hueRanges[(int)(hue / 360 * AccentHueCount) % AccentHueCount];
            range.Weight += weight;
            range.WeightedHueSum += weight * hue;
        }
        var mainRange = hueRanges.MaxBy(range => range.Weight);
        if (mainRange.Weight == 0)
            return Color.White;
        var accent = SKColor.FromHsv(mainRange.WeightedHueSum / mainRange.Weight, 60, 96);
        return new Color(accent.Red / 255f, accent.Green / 255f, accent.Blue / 255f);
    }

    /// <summary>Drawn tiny: it is asked for in the middle of a merge, where making the pixels of a whole picture would be felt.</summary>
    private SKBitmap DrawAccentSample()
    {
        var samples = new SKBitmap(AccentSampleSize, AccentSampleSize, SKColorType.Rgba8888, SKAlphaType.Premul);
        if (_readSvg is null)
        {
            _image!.ScalePixels(samples.PeekPixels(), LinearSampling);
            return samples;
        }
        using var canvas = new SKCanvas(samples);
        canvas.Clear();
        canvas.Scale(AccentSampleSize / DrawnArea.Width, AccentSampleSize / DrawnArea.Height);
        canvas.Translate(-DrawnArea.Left, -DrawnArea.Top);
        canvas.DrawPicture(Drawing);
        return samples;
    }
}
