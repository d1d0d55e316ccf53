using SkiaSharp;

namespace Engine;

// What an opaque picture hides need not be drawn.
public sealed partial class Picture
{
    // Of a round corner's radius: so far inside its square, nothing shines through.
    private const float CornerCutShare = 0.3f;

    // What is made smaller mixes neighbours, so an edge between opaque and clear reaches a little further.
    internal const float SoftEdgePixels = 2;

    /// <summary>One colour up to its edges.</summary>
    internal bool IsPlainRectangle => Solid && Sprite is null && Radius == 0 && Fill >= 1 && !Additive;

    private bool CanHideBackground =>
        Color.A >= 1 && Fill >= 1 && !Additive && !HasOverlay && Shadow.A <= 0 && Fit != PictureFit.Tile && (Solid || Sprite is not null);

    /// <summary>The pixels in which nothing can be seen of what lies behind. Soft edges and shadows are not among them.</summary>
    internal SKRectI GetOpaquePixels(in Matrix3x2 matrix, in DrawState state)
    {
        if (!CanHideBackground || state.GroupAlpha < 1 || matrix is not { M12: 0, M21: 0 })
            return SKRectI.Empty;
        return matrix.ToSkia().MapRect(GetOpaqueArea(state)).RoundInwards();
    }

    /// <summary>What lies well inside a rectangle with round corners.</summary>
    internal static SKRect ExcludeCorners(SKRect area, float radius, float softEdge)
    {
        var corner = radius <= 0 ? 0 : CornerCutShare * radius + softEdge;
        return SKRect.Inflate(area, -corner, -corner);
    }

    private SKRect GetOpaqueArea(in DrawState state)
    {
        var area = CanvasArea;
        if (ShownSprite is not { } sprite)
            return ExcludeCorners(area, Radius, SoftEdgePixels / state.PixelsPerUnit);
        if (Fit != PictureFit.Stretch && sprite.SliceEdges is { } slice)
        {
            var sliced = GetSliceLayout(sprite, slice, area, state);
            var fixedSize = sliced.Image.Info.Size - sliced.Middle.Size;
            // Where there is no room for the corners, they shrink.
            return sliced.Outer.Width < fixedSize.Width || sliced.Outer.Height < fixedSize.Height
                ? SKRect.Empty
                : MapOpaqueArea(sprite, sliced.Image, sliced.Middle, sliced.Outer, sliced.Scale, state);
        }
        var shown = Fit == PictureFit.Stretch ? area : area.FitShapeInside(sprite.SizeInPoints.X, sprite.SizeInPoints.Y);
        var image = sprite.GetImageForArea(shown, state);
        return MapOpaqueArea(sprite, image, image.Info.Rect, shown, 1, state);
    }

    /// <summary>Where the opaque part of an image comes to lie, of which only the middle is stretched.</summary>
    private static SKRect MapOpaqueArea(Sprite sprite, SKImage image, SKRectI middle, SKRect outer, float scale, in DrawState state)
    {
        var core = sprite.GetOpaqueArea(image);
        if (core.IsEmpty)
            return SKRect.Empty;
        var soft = SoftEdgePixels / state.PixelsPerUnit;
        var (left, right) = Side(core.Left, core.Right, image.Width, middle.Left, middle.Right, outer.Left, outer.Right);
        var (top, bottom) = Side(core.Top, core.Bottom, image.Height, middle.Top, middle.Bottom, outer.Top, outer.Bottom);
        return left < right && top < bottom ? new SKRect(left, top, right, bottom) : SKRect.Empty;

        (float, float) Side(int from, int to, int length, int middleFrom, int middleTo, float outerFrom, float outerTo)
        {
            float At(int pixel) =>
                pixel <= middleFrom ? outerFrom + pixel
                : pixel >= middleTo ? outerTo - (length - pixel)
                : Maths.Lerp(outerFrom + middleFrom, outerTo - (length - middleTo), (pixel - middleFrom) / (float)(middleTo - middleFrom));
            return (
                from == 0 ? scale * outerFrom : scale * At(from + 1) + soft,
                to == length ? scale * outerTo : scale * At(to - 1) - soft
            );
        }
    }
}
