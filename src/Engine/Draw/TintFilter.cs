using SkiaSharp;

namespace Engine;

/// <summary>A paint's colour changes only an image's opacity, so tints need a filter. This keeps one until the values change.</summary>
internal struct TintFilter
{
    private SKColorFilter? _filter;
    private (Color, float, float, float) _filterValues;

    public SKColorFilter? GetFilter(Color tint, float hue = 0, float saturation = 1, float brightness = 1)
    {
        var values = (tint.WithAlpha(1), hue, saturation, brightness);
        if (values == (Color.White, 0, 1, 1))
            return null;
        if (values == _filterValues)
            return _filter;
        _filterValues = values;
        // Much quicker on a processor than any matrix.
        if ((hue, saturation, brightness) == (0, 1, 1))
            return _filter = SKColorFilter.CreateBlendMode(tint.WithAlpha(1).ToSkia(), SKBlendMode.Modulate);

        // Colours turn about the grey axis and shrink towards it.
        var (cos, sin) = (saturation * MathF.Cos(hue * Maths.DegreesToRadians), saturation * MathF.Sin(hue * Maths.DegreesToRadians));
        var grey = new Vector3(0.213f, 0.715f, 0.072f);
        Vector3 Row(Vector3 own, Vector3 turn, float share) => (grey + cos * (own - grey) + sin * turn) * share * brightness;
        var r = Row(Vector3.UnitX, new Vector3(-0.213f, -0.715f, 0.928f), tint.R);
        var g = Row(Vector3.UnitY, new Vector3(0.143f, 0.140f, -0.283f), tint.G);
        var b = Row(Vector3.UnitZ, new Vector3(-0.787f, 0.715f, 0.072f), tint.B);
        return _filter = SKColorFilter.CreateColorMatrix([r.X, r.Y, r.Z, 0, 0, g.X, g.Y, g.Z, 0, 0, b.X, b.Y, b.Z, 0, 0, 0, 0, 0, 1, 0]);
    }
}
