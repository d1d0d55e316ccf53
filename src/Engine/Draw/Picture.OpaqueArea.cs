using SkiaSharp;

namespace Engine;

// Finds the area in which a picture is opaque, because nothing behind this area needs to be drawn.
public sealed partial class Picture
{
    // The share of the corner radius by which each side of a rectangle must move inwards, so that the smaller rectangle does not touch the
    // round corners.
    private const float CornerInsetAsShareOfRadius = 0.3f;

    // Scaling a picture down mixes neighboring pixels, which makes transparent edges wider by this number of pixels.
    internal const float SoftEdgePixels = 2;

    /// <summary>True for a rectangle of a single color without soft or round edges.</summary>
    internal bool IsPlainRectangle => Solid && Sprite is null && Radius == 0 && Fill >= 1 && !Additive;

    private bool CanHideVisualsBehind
    {
        get
        {
            var isEmpty = Sprite is null && !Solid;
            if (isEmpty || Fill < 1 || Fit == PictureFit.Tile)
                return false;
            if (Color.A < 1 || Additive)
                return false;
            return !HasOverlay && Shadow.A <= 0;
        }
    }

    /// <summary>Returns the pixels that hide everything behind them. Soft edges and shadows are excluded.</summary>
    internal SKRectI GetOpaqueAreaInPixels(in Matrix3x2 matrix, in DrawState state)
    {
        if (!CanHideVisualsBehind || state.GroupAlpha < 1 || matrix is not { M12: 0, M21: 0 })
            return SKRectI.Empty;
        return matrix.ToSkia().MapRect(GetOpaqueArea(state)).RoundInwards();
    }

    /// <summary>Returns the part of a rectangle that does not touch its round corners.</summary>
    internal static SKRect ExcludeCorners(SKRect area, float radius, float softEdge)
    {
        var corner = radius <= 0 ? 0 : CornerInsetAsShareOfRadius * radius + softEdge;
        return SKRect.Inflate(area, -corner, -corner);
    }

    private SKRect GetOpaqueArea(in DrawState state)
    {
        var area = NodeAreaOnCanvas;
        if (CurrentSprite is not { } sprite)
            return ExcludeCorners(area, Radius, SoftEdgePixels / state.PixelsPerNodeUnit);
        if (GetAreaOfUnslicedImage(sprite, area) is { } imageArea)
        {
            var wholeImage = sprite.GetImageForCanvasArea(imageArea, state);
            return MapOpaqueAreaToCanvas(sprite, wholeImage, stretchedMiddle: wholeImage.Info.Rect, imageArea, scale: 1, state);
        }
        var (image, middle, _, outer, scale) = GetSliceLayout(sprite, area, state);
        var cornerSize = image.Info.Size - middle.Size;
        var areCornersShrunk = outer.Width < cornerSize.Width || outer.Height < cornerSize.Height;
        return areCornersShrunk ? SKRect.Empty : MapOpaqueAreaToCanvas(sprite, image, middle, outer, scale, state);
    }

    /// <summary>
    /// Returns the area that the opaque part of an image covers on the canvas, if only the middle of the image is stretched.
    /// </summary>
    private static SKRect MapOpaqueAreaToCanvas(
        Sprite sprite,
        SKImage image,
        SKRectI stretchedMiddle,
        SKRect drawnArea,
        float scale,
        in DrawState state
    )
    {
        var opaque = sprite.GetOpaqueArea(image);
        if (opaque.IsEmpty)
            return SKRect.Empty;
        var softEdge = SoftEdgePixels / state.PixelsPerNodeUnit;
        var horizontal = new StretchedImageAxis(image.Width, stretchedMiddle.Left, stretchedMiddle.Right, drawnArea.Left, drawnArea.Right);
        var vertical = new StretchedImageAxis(image.Height, stretchedMiddle.Top, stretchedMiddle.Bottom, drawnArea.Top, drawnArea.Bottom);
        var (left, right) = horizontal.GetDrawnRange(opaque.Left, opaque.Right, scale, softEdge);
        var (top, bottom) = vertical.GetDrawnRange(opaque.Top, opaque.Bottom, scale, softEdge);
        return left < right && top < bottom ? new SKRect(left, top, right, bottom) : SKRect.Empty;
    }

    /// <summary>The columns or rows of an image, of which only the middle is stretched when the image is drawn.</summary>
    private readonly record struct StretchedImageAxis(
        int Length,
        int StretchedMiddleStart,
        int StretchedMiddleEnd,
        float DrawnStart,
        float DrawnEnd
    )
    {
        public (float Start, float End) GetDrawnRange(int start, int end, float scale, float softEdge)
        {
            var mappedStart = start == 0 ? scale * DrawnStart : scale * GetDrawnPosition(start + 1) + softEdge;
            var mappedEnd = end == Length ? scale * DrawnEnd : scale * GetDrawnPosition(end - 1) - softEdge;
            return (mappedStart, mappedEnd);
        }

        private float GetDrawnPosition(int pixel)
        {
            if (pixel <= StretchedMiddleStart)
                return DrawnStart + pixel;
            if (pixel >= StretchedMiddleEnd)
                return DrawnEnd - (Length - pixel);
            var share = (pixel - StretchedMiddleStart) / (float)(StretchedMiddleEnd - StretchedMiddleStart);
            return Maths.Lerp(DrawnStart + StretchedMiddleStart, DrawnEnd - (Length - StretchedMiddleEnd), share);
        }
    }
}
