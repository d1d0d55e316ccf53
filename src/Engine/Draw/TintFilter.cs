using SkiaSharp;

namespace Engine;

/// <summary>A color filter for tints. It is needed because the color of a paint changes only the opacity of an image.</summary>
internal struct TintFilter
{
    private SKColorFilter? _filter;
    private (Color, float, float, float) _cachedTintSettings;

    public SKColorFilter? GetFilter(Color tint, float hue = 0, float saturation = 1, float brightness = 1)
    {
        var values = (tint.WithAlpha(1), hue, saturation, brightness);
        if (values == (Color.White, 0, 1, 1))
            return null;
        if (values == _cachedTintSettings)
            return _filter;
        _cachedTintSettings = values;
        // Without a graphics card, multiplying colors is much quicker than a color matrix.
        var isOnlyTint = (hue, saturation, brightness) == (0, 1, 1);
        _filter = isOnlyTint
            ? SKColorFilter.CreateBlendMode(tint.WithAlpha(1).ToSkia(), SKBlendMode.Modulate)
            : CreateColorMatrixFilter(tint, hue, saturation, brightness);
        return _filter;
    }

    /// <summary>
    /// Creates a filter that rotates colors about the gray axis by the hue, and moves them towards this axis for low saturation.
    /// </summary>
    private static SKColorFilter CreateColorMatrixFilter(Color tint, float hue, float saturation, float brightness)
    {
        var cos = saturation * MathF.Cos(hue * Maths.DegreesToRadians);
        var sin = saturation * MathF.Sin(hue * Maths.DegreesToRadians);
        var grey = new Vector3(0.213f, 0.715f, 0.072f);
        var r = GetRow(Vector3.UnitX, new Vector3(-0.213f, -0.715f, 0.928f), tint.R);
        var g = GetRow(Vector3.UnitY, new Vector3(0.143f, 0.140f, -0.283f), tint.G);
        var b = GetRow(Vector3.UnitZ, new Vector3(-0.787f, 0.715f, 0.072f), tint.B);
        return SKColorFilter.CreateColorMatrix([r.X, r.Y, r.Z, 0, 0, g.X, g.Y, g.Z, 0, 0, b.X, b.Y, b.Z, 0, 0, 0, 0, 0, 1, 0]);

        Vector3 GetRow(Vector3 rowWithoutRotation, Vector3 changeByQuarterTurn, float tintShare) =>
            (grey + cos * (rowWithoutRotation - grey) + sin * changeByQuarterTurn) * tintShare * brightness;
    }
}
