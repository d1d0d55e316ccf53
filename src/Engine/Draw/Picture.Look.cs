/*
 * Describes a picture to a Look as one number and the reach of its drawing, and offers the making
 * of its image as a job. Both go through ImageOf, which chooses the image by fit and slicing and
 * widens the reach where a sliced sprite extends beyond the node's area.
 */
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

public sealed partial class Picture
{
    // Whatever Draw depends on must be in here, or a window goes on showing the old picture.
    internal override void Describe(in DrawState state, Look look)
    {
        var area = Area;
        if ((Sprite is null && !Solid) || Fill <= 0 || area.Width <= 0 || area.Height <= 0)
            return;

        // Grows in two steps whose order matters: ImageOf may first add the margins of a sliced
        // sprite, then the shadow is computed from that larger reach.
        var reach = area;
        var number = new HashCode();
        number.Add(area);
        number.Add(Color);
        number.Add(Radius);
        number.Add(Fill);
        number.Add(HashCode.Combine(FillFrom, Fit, Additive, Node.Rotation != 0, SliceScale));
        number.Add(HashCode.Combine(Hue, Saturation, Brightness, Glow, Shine));
        foreach (var corner in Corners ?? [])
            number.Add(corner);
        if (Shown is { } sprite)
            number.Add(RuntimeHelpers.GetHashCode(ImageOf(sprite, area, state, ref reach)));
        if (Shadow.A > 0)
        {
            number.Add(HashCode.Combine(Shadow, ShadowOffset, ShadowBlur));
            var shadow = SKRect.Inflate(reach, 3 * ShadowBlur, 3 * ShadowBlur);
            shadow.Offset(ShadowOffset.X, -ShadowOffset.Y);
            reach = SKRect.Union(reach, shadow);
        }
        look.Add(number.ToHashCode(), reach);
    }

    internal override IEnumerable<(Sprite Sprite, Action Make)> PixelMakers(DrawState state) =>
        Shown is { } sprite && Area is { Width: > 0, Height: > 0 } area ? [(sprite, () => MakePixels(sprite, area, state))] : [];

    private void MakePixels(Sprite sprite, SKRect area, in DrawState state)
    {
        // Only fills the parameter that ImageOf requires; the reach is not used here.
        var reach = SKRect.Empty;
        ImageOf(sprite, area, state, ref reach);
    }

    /// <summary>
    /// The order of the cases decides: a stretched or tiled sprite ignores its slices, and only the
    /// last case changes the reach. The caller must therefore set the reach to the plain area
    /// beforehand.
    /// </summary>
    private SKImage ImageOf(Sprite sprite, SKRect area, in DrawState state, ref SKRect reach)
    {
        if (Fit == PictureFit.Stretch)
            return sprite.ImageFor(area, state);
        if (Fit == PictureFit.Tile)
            return sprite.ImageFor(SKRect.Create(sprite.Size.X * SliceScale, sprite.Size.Y * SliceScale), state);
        if (sprite.Slice is null)
            return sprite.ImageFor(area.Fit(sprite.Points.X, sprite.Points.Y), state);

        var unitsPerPoint = SliceUnits(sprite, area);
        var margin = sprite.Margin * unitsPerPoint;
        // The margins lie outside the node's area: a left margin of 4 at 2 units per point moves
        // the left edge 8 units outwards.
        reach = new SKRect(area.Left - margin.Left, area.Top - margin.Top, area.Right + margin.Right, area.Bottom + margin.Bottom);
        return SliceImage(sprite, unitsPerPoint, state);
    }

    /// <summary>
    /// The division comes before the "??", so a sprite without DrawnForHeight uses the screen's
    /// units per point. With a height of 40 to be drawn for, an area 80 high and a SliceScale of 1,
    /// the result is 2.
    /// </summary>
    private float SliceUnits(Sprite sprite, SKRect area) => SliceScale * (area.Height / sprite.DrawnForHeight ?? Screen.UnitsPerPoint);

    private static SKImage SliceImage(Sprite sprite, float unitsPerPoint, in DrawState state) =>
        sprite.Image(unitsPerPoint * state.PixelsPerUnit, state.PixelsPerScreenUnit * Screen.UnitsPerPoint * 1.25f);
}
