/*
 * Limits drawing to the revealed share of a picture by clipping to a rectangle or, for rings, a
 * wedge; the clip persists until Draw restores the canvas.
 */
using SkiaSharp;

namespace Engine;

public sealed partial class Picture
{
    private void ClipToFilledPart(SKCanvas canvas, SKRect area)
    {
        if (FillFrom is FillStartSide.Ring or FillStartSide.RingAnticlockwise)
        {
            ClipToFilledWedge(canvas, area);
            return;
        }
        // Grown by a full width and height, so only the edge moved below cuts and shadows past the
        // others survive. From Left, x 100 to 300 at Fill 0.25 shows -100 to 150.
        var shown = SKRect.Inflate(area, area.Width, area.Height);
        switch (FillFrom)
        {
            case FillStartSide.Left:
                shown.Right = area.Left + area.Width * Fill;
                break;
            case FillStartSide.Right:
                shown.Left = area.Right - area.Width * Fill;
                break;
            case FillStartSide.Bottom:
                shown.Top = area.Bottom - area.Height * Fill;
                break;
            case FillStartSide.Top:
                shown.Bottom = area.Top + area.Height * Fill;
                break;
        }
        canvas.ClipRect(shown);
    }

    private void ClipToFilledWedge(SKCanvas canvas, SKRect area)
    {
        const float TopDegrees = -90;
        var filledDegrees = (FillFrom == FillStartSide.Ring ? 360 : -360) * Fill;
        // The oval must reach past the corners, or they would be cut off.
        var circleAroundArea = SKRect.Inflate(area, area.Width, area.Height);
        using var builder = new SKPathBuilder();
        builder.MoveTo(area.MidX, area.MidY);
        // Without forceMoveTo, a line joins the center to the arc, forming the wedge.
        builder.ArcTo(circleAroundArea, TopDegrees, filledDegrees, forceMoveTo: false);
        using var wedge = builder.Detach();
        canvas.ClipPath(wedge, antialias: true);
    }
}
