/*
 * Reports a picture to the fingerprint as a single part: a hash of its settings and image, with
 * the area that it covers including slices and shadow. GetRasterJobs offers the same image lookup
 * as a job that can run separately from the fingerprint.
 */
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
            // Hashes the identity of the image object, not its pixels, so a different image object
            // counts as a change.
            hash.Add(RuntimeHelpers.GetHashCode(image));
        }
        if (Shadow.A > 0)
        {
            hash.Add(HashCode.Combine(Shadow, ShadowOffset, ShadowBlur));
            // Must follow the image lookup, because the shadow is cast by the whole drawn area,
            // which can differ from the node's area for a sliced sprite.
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
        // A Gaussian blur has practically faded out at three times its sigma. With a blur of 8 and
        // an offset of (0, -8), the shadow reaches 16 units above the drawn area and 32 below it.
        var blurReach = 3 * ShadowBlur;
        var shadow = SKRect.Inflate(drawnArea, blurReach, blurReach);
        shadow.Offset(ShadowOffset.X, -ShadowOffset.Y);
        return shadow;
    }

    /// <summary>
    /// The state is passed by value here, because a lambda can't capture an "in" parameter.
    /// </summary>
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
        if (GetAreaOfUnslicedImage(sprite, area) is { } imageArea)
            return (sprite.GetImageForCanvasArea(imageArea, state), area);
        var slices = GetSliceLayout(sprite, area, state);
        return (slices.Image, slices.Outer);
    }
}
