using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

public sealed partial class Picture
{
    // The fingerprint must include everything that Draw depends on. Otherwise a window continues to show the old picture.
    internal override void AddPartsToFingerprint(in DrawState state, VisualFingerprint fingerprint)
    {
        var area = NodeAreaOnCanvas;
        if (HasNothingToDraw(area))
            return;

        var drawnArea = area;
        var hash = HashAppearanceSettings(area);
        if (CurrentSprite is { } sprite)
        {
            (var image, drawnArea) = GetImageAndDrawnArea(sprite, area, state);
            hash.Add(RuntimeHelpers.GetHashCode(image));
        }
        if (Shadow.A > 0)
        {
            hash.Add(HashCode.Combine(Shadow, ShadowOffset, ShadowBlur));
            drawnArea = SKRect.Union(drawnArea, GetShadowArea(drawnArea));
        }
        fingerprint.AddPart(hash.ToHashCode(), drawnArea);
    }

    private HashCode HashAppearanceSettings(SKRect area)
    {
        var hash = new HashCode();
        hash.Add(area);
        hash.Add(Color);
        hash.Add(Radius);
        hash.Add(Fill);
        hash.Add(HashCode.Combine(FillFrom, Fit, Additive, IsSpriteAntialiased, SliceScale));
        hash.Add(HashCode.Combine(Hue, Saturation, Brightness, HoverBrightness, Shine));
        foreach (var corner in CornerColors ?? [])
            hash.Add(corner);
        return hash;
    }

    private SKRect GetShadowArea(SKRect drawnArea)
    {
        var blurReach = 3 * ShadowBlur;
        var shadow = SKRect.Inflate(drawnArea, blurReach, blurReach);
        shadow.Offset(ShadowOffset.X, -ShadowOffset.Y);
        return shadow;
    }

    internal override IEnumerable<(Sprite Sprite, Action Make)> GetRasterJobs(DrawState state)
    {
        var sprite = CurrentSprite;
        var area = NodeAreaOnCanvas;
        if (sprite is null || area.Width <= 0 || area.Height <= 0)
            return [];
        return [(sprite, () => GetImageAndDrawnArea(sprite, area, state))];
    }

    private (SKImage Image, SKRect DrawnArea) GetImageAndDrawnArea(Sprite sprite, SKRect area, in DrawState state)
    {
        if (Fit == PictureFit.Stretch)
            return (sprite.GetImageForCanvasArea(area, state), area);
        if (Fit == PictureFit.Tile)
            return (sprite.GetImageForCanvasArea(SKRect.Create(sprite.Size.X * SliceScale, sprite.Size.Y * SliceScale), state), area);
        if (sprite.SliceEdges is null)
            return (sprite.GetImageForCanvasArea(area.FitRectWithAspectRatio(sprite.SizeInPoints.X, sprite.SizeInPoints.Y), state), area);

        var unitsPerPoint = GetUnitsPerPointOfSlicedSprite(sprite, area);
        var margin = sprite.Margin * unitsPerPoint;
        var areaWithMargin = new SKRect(
            area.Left - margin.Left,
            area.Top - margin.Top,
            area.Right + margin.Right,
            area.Bottom + margin.Bottom
        );
        return (GetImageOfSlicedSprite(sprite, unitsPerPoint, state), areaWithMargin);
    }

    private float GetUnitsPerPointOfSlicedSprite(Sprite sprite, SKRect area) =>
        SliceScale * (area.Height / sprite.PictureHeightForUnscaledCorners ?? Screen.ScreenUnitsPerPoint);

    private static SKImage GetImageOfSlicedSprite(Sprite sprite, float unitsPerPoint, in DrawState state) =>
        sprite.GetImage(unitsPerPoint * state.PixelsPerNodeUnit, state.PixelsPerScreenUnit * Screen.ScreenUnitsPerPoint * 1.25f);
}
