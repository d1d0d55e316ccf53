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
        if (GetAreaOfUnslicedImage(sprite, area) is not { } imageArea)
            DrawSliced(canvas, sprite, area, state);
        else if (Fit == PictureFit.Tile)
            DrawTiled(canvas, sprite, imageArea, area, state);
        else
            sprite.Draw(canvas, imageArea, state, Paint);
    }

    /// <summary>
    /// Returns the area of the whole image or of one tile. Returns null for nine-slicing, which stretches only the middle of the image.
    /// </summary>
    private SKRect? GetAreaOfUnslicedImage(Sprite sprite, SKRect area) =>
        Fit switch
        {
            PictureFit.Stretch => area,
            PictureFit.Tile => SKRect.Create(sprite.Size.X * SliceScale, sprite.Size.Y * SliceScale),
            _ when sprite.SliceEdges is null => area.FitRectWithAspectRatio(sprite.SizeInPoints.X, sprite.SizeInPoints.Y),
            _ => null,
        };

    private void DrawSliced(SKCanvas canvas, Sprite sprite, SKRect area, in DrawState state)
    {
        var (image, middle, _, outer, scale) = GetSliceLayout(sprite, area, state);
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
    private (SKImage Image, SKRectI Middle, SKRect Outer, SKRect OuterOnScaledCanvas, float Scale) GetSliceLayout(
        Sprite sprite,
        SKRect area,
        in DrawState state
    )
    {
        var unitsPerPoint = SliceScale * (area.Height / sprite.PictureHeightForUnscaledCorners ?? Screen.ScreenUnitsPerPoint);
        var image = sprite.GetImage(
            unitsPerPoint * state.PixelsPerNodeUnit,
            state.PixelsPerScreenUnit * Screen.ScreenUnitsPerPoint * 1.25f
        );
        var pixelsPerPoint = image.Height / sprite.SizeInPoints.Y;
        var middle = GetStretchedMiddle(image, sprite.SliceEdges!.Value * pixelsPerPoint);
        var margin = sprite.Margin * unitsPerPoint;
        var outer = new SKRect(area.Left - margin.Left, area.Top - margin.Top, area.Right + margin.Right, area.Bottom + margin.Bottom);
        var scale = unitsPerPoint / pixelsPerPoint;
        var outerOnScaledCanvas = new SKRect(outer.Left / scale, outer.Top / scale, outer.Right / scale, outer.Bottom / scale);
        return (image, middle, outer, outerOnScaledCanvas, scale);
    }

    private static SKRectI GetStretchedMiddle(SKImage image, EdgeDistances sliceInPixels)
    {
        var left = (int)MathF.Round(sliceInPixels.Left);
        var top = (int)MathF.Round(sliceInPixels.Top);
        var right = Math.Max(left + 1, image.Width - (int)sliceInPixels.Right);
        var bottom = Math.Max(top + 1, image.Height - (int)sliceInPixels.Bottom);
        return new SKRectI(left, top, right, bottom);
    }

    private void DrawTiled(SKCanvas canvas, Sprite sprite, SKRect tile, SKRect area, in DrawState state)
    {
        canvas.Save();
        canvas.ClipRect(area);
        for (var y = area.Top; y < area.Bottom; y += tile.Height)
        for (var x = area.Left; x < area.Right; x += tile.Width)
            sprite.Draw(canvas, SKRect.Create(x, y, tile.Width, tile.Height), state, Paint);
        canvas.Restore();
    }
}
