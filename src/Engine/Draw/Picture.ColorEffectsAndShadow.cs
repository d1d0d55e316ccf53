using SkiaSharp;

namespace Engine;

public sealed partial class Picture
{
    private static readonly SKPaint OverlayPaint = new();

    private TintFilter _tintFilter;
    private SKImageFilter? _shadowFilter;
    private (Color, Vector2, float, float, int) _cachedShadowSettings;

    /// <summary>A shift of all hues, in degrees.</summary>
    public float Hue { get; set; }

    /// <summary>0 is gray, 1 is unchanged.</summary>
    public float Saturation { get; set; } = 1;

    public float Brightness { get; set; } = 1;

    /// <summary>The position of a band of light that crosses the picture, from 0 (start) to 1 (end). Other values show no band.</summary>
    public float Shine { get; set; }

    /// <summary>Four tints, clockwise from the upper left.</summary>
    public Color[]? CornerColors { get; set; }

    public Color Shadow { get; set; } = Color.Transparent;
    public Vector2 ShadowOffset { get; set; } = new(0, -8);
    public float ShadowBlur { get; set; } = 8;

    private bool HasOverlay => Shine is > 0 and < 1 || CornerColors is not null;

    /// <param name="scale">The scale of the canvas, which also scales the filter.</param>
    private SKImageFilter? GetShadowFilter(float scale = 1)
    {
        if (Shadow.A <= 0)
            return null;
        // Skia caches the result of a filter for each image, but does not notice when the tint or size changes. A new filter is therefore
        // created for each tint and size.
        var appearanceWithoutShadow = HashCode.Combine(Color, Hue, Saturation, Brightness * HoverBrightness, NodeAreaOnCanvas, Fit);
        var values = (Shadow, ShadowOffset, ShadowBlur, scale, appearanceWithoutShadow);
        if (values != _cachedShadowSettings)
        {
            var offset = ShadowOffset / scale;
            var blur = ShadowBlur / scale;
            _shadowFilter = SKImageFilter.CreateDropShadow(offset.X, -offset.Y, blur, blur, Shadow.ToSkia());
            _cachedShadowSettings = values;
        }
        return _shadowFilter;
    }

    private void DrawOverlay(SKCanvas canvas, SKRect area)
    {
        if (CornerColors is { Length: 4 })
            DrawCornerColors(canvas, area, CornerColors);
        if (Shine is > 0 and < 1)
            DrawShine(canvas, area);
    }

    private static void DrawCornerColors(SKCanvas canvas, SKRect area, Color[] cornerColors)
    {
        SKPoint[] points = [new(area.Left, area.Top), new(area.Right, area.Top), new(area.Right, area.Bottom), new(area.Left, area.Bottom)];
        using var mesh = SKVertices.CreateCopy(SKVertexMode.TriangleFan, points, Array.ConvertAll(cornerColors, color => color.ToSkia()));
        OverlayPaint.BlendMode = SKBlendMode.Modulate;
        canvas.DrawVertices(mesh, SKBlendMode.Dst, OverlayPaint);
    }

    private void DrawShine(SKCanvas canvas, SKRect area)
    {
        const byte PeakAlpha = 170;
        var distanceBesideArea = area.Height * 0.6f;
        var x = Maths.Lerp(area.Left - distanceBesideArea, area.Right + distanceBesideArea, Shine);
        var bandCenter = new SKPoint(x, area.MidY);
        var centerToEdge = new SKPoint(area.Height * 0.25f, area.Height * 0.1f);
        using var band = SKShader.CreateLinearGradient(
            bandCenter - centerToEdge,
            bandCenter + centerToEdge,
            [SKColors.White.WithAlpha(0), SKColors.White.WithAlpha(PeakAlpha), SKColors.White.WithAlpha(0)],
            SKShaderTileMode.Clamp
        );
        OverlayPaint.BlendMode = SKBlendMode.SrcATop;
        OverlayPaint.Shader = band;
        canvas.DrawRect(area, OverlayPaint);
        OverlayPaint.Shader = null;
    }
}
