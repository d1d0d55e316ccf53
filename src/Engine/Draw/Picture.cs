using SkiaSharp;

namespace Engine;

public enum PictureFit
{
    /// <summary>
    /// Stretches only the middle if the sprite has fixed corners and edges (slices). Otherwise keeps the sprite's proportions.
    /// </summary>
    Auto,
    Stretch,
    Tile,
}

/// <summary>The side from which a partly filled picture is revealed. Rings begin at the top.</summary>
public enum FillStartSide
{
    Left,
    Right,
    Bottom,
    Top,
    Ring,
    RingAnticlockwise,
}

/// <summary>Shows a sprite in its node's rectangle, or with <see cref="Solid"/> a plain rounded rectangle.</summary>
public sealed partial class Picture : Visual
{
    private static readonly SKPaint Paint = new();

    public Sprite? Sprite { get; set; }
    public PictureFit Fit { get; set; }

    /// <summary>True to fill the rectangle with <see cref="Visual.Color"/> if there is no sprite.</summary>
    public bool Solid { get; set; }
    public float Radius { get; set; }

    /// <summary>The scale of the corners of sliced pictures, and of the tiles of tiled pictures.</summary>
    public float SliceScale { get; set; } = 1;

    /// <summary>The share of the picture that is visible.</summary>
    public float Fill { get; set; } = 1;
    public FillStartSide FillFrom { get; set; }

    /// <summary>True to add light instead of covering what lies behind.</summary>
    public bool Additive { get; set; }

    internal bool IsPressed { get; set; }

    /// <summary>The brightness factor while the pointer is over the picture.</summary>
    internal float HoverBrightness { get; set; } = 1;

    private Sprite? CurrentSprite => IsPressed ? Sprite?.PressedSprite : Sprite;
    private bool IsSpriteAntialiased => Node.Rotation != 0;

    public void ResizeToSprite() => Node.Size = Sprite?.Size ?? Node.Size;

    internal override void Draw(SKCanvas canvas, in DrawState state)
    {
        var area = NodeAreaOnCanvas;
        if (HasNothingToDraw(area))
            return;
        var changesCanvas = Fill < 1 || HasOverlay;
        var unchangedCanvas = changesCanvas ? canvas.Save() : 0;
        if (Fill < 1)
            ClipToFilledPart(canvas, area);
        if (HasOverlay)
            canvas.SaveLayer(Bounds.ToCanvasRect(), null);

        UpdatePaint(state.GroupAlpha);
        if (CurrentSprite is { } sprite)
            DrawSprite(canvas, sprite, area, state);
        else
            canvas.DrawRoundRect(area, Radius, Radius, Paint);

        if (HasOverlay)
            DrawOverlay(canvas, area);
        if (changesCanvas)
            canvas.RestoreToCount(unchangedCanvas);
    }

    private void UpdatePaint(float groupAlpha)
    {
        // The color filter tints a sprite, so the paint only needs the opacity.
        var paintColor = Sprite is null ? Color : Color.White.WithAlpha(Alpha);
        Paint.Color = paintColor.ToSkia(groupAlpha);
        Paint.BlendMode = Additive ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        Paint.IsAntialias = Sprite is null ? Radius > 0 : IsSpriteAntialiased;
        Paint.ColorFilter = Sprite is null ? null : _tintFilter.GetFilter(Color, Hue, Saturation, Brightness * HoverBrightness);
        Paint.ImageFilter = GetShadowFilter();
    }

    private bool HasNothingToDraw(SKRect area)
    {
        var hasContent = Sprite is not null || Solid;
        return !hasContent || Fill <= 0 || area.Width <= 0 || area.Height <= 0;
    }

    private void DrawSprite(SKCanvas canvas, Sprite sprite, SKRect area, in DrawState state)
    {
        if (Fit == PictureFit.Stretch)
            sprite.Draw(canvas, area, state, Paint);
        else if (Fit == PictureFit.Tile)
            DrawTiled(canvas, sprite, area, state);
        else if (sprite.SliceEdges is { } slice)
            DrawSliced(canvas, sprite, slice, area, state);
        else
            sprite.Draw(canvas, area.FitRectWithAspectRatio(sprite.SizeInPoints.X, sprite.SizeInPoints.Y), state, Paint);
    }

    private void DrawSliced(SKCanvas canvas, Sprite sprite, EdgeDistances slice, SKRect area, in DrawState state)
    {
        var (image, middle, outer, scale) = GetSliceLayout(sprite, slice, area, state);
        canvas.Save();
        canvas.Scale(scale);
        Paint.ImageFilter = GetShadowFilter(scale);
        canvas.DrawImageNinePatch(image, middle, outer, SKFilterMode.Linear, Paint);
        canvas.Restore();
    }

    /// <summary>
    /// Returns the layout for drawing a sliced sprite. The corners are drawn with one image pixel per canvas unit, so the canvas must first
    /// be scaled by Scale.
    /// </summary>
    private (SKImage Image, SKRectI Middle, SKRect OuterOnScaledCanvas, float Scale) GetSliceLayout(
        Sprite sprite,
        EdgeDistances slice,
        SKRect area,
        in DrawState state
    )
    {
        var unitsPerPoint = GetUnitsPerPointOfSlicedSprite(sprite, area);
        var image = GetImageOfSlicedSprite(sprite, unitsPerPoint, state);
        var pixelsPerPoint = image.Height / sprite.SizeInPoints.Y;
        var middle = GetStretchedMiddle(image, slice * pixelsPerPoint);
        var margin = sprite.Margin * unitsPerPoint;
        var unitsPerPixel = unitsPerPoint / pixelsPerPoint;
        var outerOnScaledCanvas = new SKRect(
            (area.Left - margin.Left) / unitsPerPixel,
            (area.Top - margin.Top) / unitsPerPixel,
            (area.Right + margin.Right) / unitsPerPixel,
            (area.Bottom + margin.Bottom) / unitsPerPixel
        );
        return (image, middle, outerOnScaledCanvas, Scale: unitsPerPixel);
    }

    private static SKRectI GetStretchedMiddle(SKImage image, EdgeDistances sliceInPixels)
    {
        var left = (int)MathF.Round(sliceInPixels.Left);
        var top = (int)MathF.Round(sliceInPixels.Top);
        var right = Math.Max(left + 1, image.Width - (int)sliceInPixels.Right);
        var bottom = Math.Max(top + 1, image.Height - (int)sliceInPixels.Bottom);
        return new SKRectI(left, top, right, bottom);
    }

    private void DrawTiled(SKCanvas canvas, Sprite sprite, SKRect area, in DrawState state)
    {
        var tile = sprite.Size * SliceScale;
        canvas.Save();
        canvas.ClipRect(area);
        for (var y = area.Top; y < area.Bottom; y += tile.Y)
        for (var x = area.Left; x < area.Right; x += tile.X)
            sprite.Draw(canvas, SKRect.Create(x, y, tile.X, tile.Y), state, Paint);
        canvas.Restore();
    }
}
