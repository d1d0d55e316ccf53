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
        var hues = new (float Weight, float Sum)[AccentHueCount];
        foreach (var pixel in samples.Pixels)
        {
            // Outlines, shadows and pale highlights count for little.
            pixel.ToHsv(out var hue, out var saturation, out var value);
            var weight = pixel.Alpha * saturation * value * value;
            ref var slot = ref hues[(int)(hue / 360 * AccentHueCount) % AccentHueCount];
            slot = (slot.Weight + weight, slot.Sum + weight * hue);
        }
        var (most, sum) = hues.MaxBy(slot => slot.Weight);
        if (most == 0)
            return Color.White;
        var accent = SKColor.FromHsv(sum / most, 60, 96);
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
