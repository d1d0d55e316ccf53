using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

public sealed partial class Picture
{
    // The fingerprint must include everything that Draw depends on. Otherwise a window continues to show the old picture.
    internal override void AddPartsToFingerprint(in DrawState state, VisualFingerprint look)
    {
        var area = NodeAreaOnCanvas;
        if (IsNothingShownIn(area))
            return;

        var reach = area;
        var number = new HashCode();
        number.Add(area);
        number.Add(Color);
        number.Add(Radius);
        number.Add(Fill);
        number.Add(HashCode.Combine(FillFrom, Fit, Additive, Node.Rotation != 0, SliceScale));
        number.Add(HashCode.Combine(Hue, Saturation, Brightness, Glow, Shine));
        foreach (var corner in CornerColors ?? [])
            number.Add(corner);
        if (ShownSprite is { } sprite)
            number.Add(RuntimeHelpers.GetHashCode(GetImageAndDrawnArea(sprite, area, state, ref reach)));
        if (Shadow.A > 0)
        {
            number.Add(HashCode.Combine(Shadow, ShadowOffset, ShadowBlur));
            var blurReach = 3 * ShadowBlur;
            var shadow = SKRect.Inflate(reach, blurReach, blurReach);
            shadow.Offset(ShadowOffset.X, -ShadowOffset.Y);
            reach = SKRect.Union(reach, shadow);
        }
        look.AddPart(number.ToHashCode(), reach);
    }

    internal override IEnumerable<(Sprite Sprite, Action Make)> GetRasterJobs(DrawState state)
    {
        var sprite = ShownSprite;
        var area = NodeAreaOnCanvas;
        if (sprite is null || area.Width <= 0 || area.Height <= 0)
            return [];
        return [(sprite, () => RasterizeSprite(sprite, area, state))];
    }

    private void RasterizeSprite(Sprite sprite, SKRect area, in DrawState state)
    {
        var reach = SKRect.Empty;
        GetImageAndDrawnArea(sprite, area, state, ref reach);
    }

    private SKImage GetImageAndDrawnArea(Sprite sprite, SKRect area, in DrawState state, ref SKRect drawnArea)
    {
        if (Fit == PictureFit.Stretch)
            return sprite.GetImageForDrawnArea(area, state);
        if (Fit == PictureFit.Tile)
            return sprite.GetImageForDrawnArea(SKRect.Create(sprite.Size.X * SliceScale, sprite.Size.Y * SliceScale), state);
        if (sprite.SliceEdges is null)
            return sprite.GetImageForDrawnArea(area.FitAspectRatioInside(sprite.SizeInPoints.X, sprite.SizeInPoints.Y), state);

        var unitsPerPoint = GetSliceUnitsPerPoint(sprite, area);
        var margin = sprite.Margin * unitsPerPoint;
        drawnArea = new SKRect(area.Left - margin.Left, area.Top - margin.Top, area.Right + margin.Right, area.Bottom + margin.Bottom);
        return GetSliceImage(sprite, unitsPerPoint, state);
    }

    private float GetSliceUnitsPerPoint(Sprite sprite, SKRect area) =>
        SliceScale * (area.Height / sprite.SliceReferenceHeight ?? Screen.UnitsPerPoint);

    private static SKImage GetSliceImage(Sprite sprite, float unitsPerPoint, in DrawState state) =>
        sprite.GetImage(unitsPerPoint * state.PixelsPerUnit, state.PixelsPerScreenUnit * Screen.UnitsPerPoint * 1.25f);
}
