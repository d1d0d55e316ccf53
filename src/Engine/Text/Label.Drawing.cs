/*
 * Keeps one image of the label's text and draws it scaled to the node. AddPartsToFingerprint and
 * Draw both go through TryUpdateTextImage, which brings the layout up to date, compares the style
 * and scale with those last painted, and repaints only where they differ too much. Painting works
 * in ems relative to the anchor, so the stored area becomes node units only when GetTextImageArea
 * multiplies it by the shrunken font size. Font units, of which Font.UnscaledFontSize make one em,
 * apply after MoveCanvasOriginToGlyph has scaled the canvas for a glyph.
 */
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

// Draws the text into an image, which is then shown in each frame. Drawing outlined text in every frame would be slow.
public sealed partial class Label
{
    /// <summary>
    /// Extra pixels per em, which are also the reserve for growth: an image painted for scale 1
    /// serves up to scale 1.4 before MustRepaintForScale finds it too coarse.
    /// </summary>
    private const float Oversampling = 1.4f,
        BaselineOffsetEms = 0.35f;

    private const float MaxTextImageSidePixels = 4000,
        MaxScaleDifferenceOfTextImage = 0.15f,
        MaxGlyphOverhangEms = 0.3f;
    private const float UnderlineOffsetBelowBaseline = 10,
        UnderlineThickness = 7;
    /// <summary>
    /// In font units from the glyph's origin, so a sprite reaches from 91 above the baseline to 21
    /// below it.
    /// </summary>
    private static readonly SKRect InlineSpriteArea = SKRect.Create(4, -91, 112, 112);
    private static readonly SKPaint ImagePaint = new();

    private SKImage? _textImage;
    private SKRect _textImageAreaInEms;
    /// <summary>
    /// The default value has a VisibleGlyphCount of 0, while a style to paint has at least 1, so
    /// the first update with visible text must paint and _textImage is set before its first use.
    /// </summary>
    private PaintedTextStyle _paintedStyle;
    private float _textImageScale,
        _previousDrawScale;
    private long _lastImageUpdateFrame;

    public Color Outline { get; set; } = Color.Transparent;

    /// <summary>The color that replaces <see cref="Outline"/>, if the text has an outline.</summary>
    public Color? OutlineColorOverride { get; set; }

    /// <summary>
    /// The override recolors an existing outline but can't add one to a label whose Outline is
    /// fully transparent.
    /// </summary>
    private Color CurrentOutlineColor => Outline.A > 0 ? OutlineColorOverride ?? Outline : Outline;

    /// <summary>The width of the outline, as a share of the font size.</summary>
    public float OutlineWidth { get; set; } = 0.2f;

    public Color Shadow { get; set; } = Color.Transparent;

    /// <summary>The distance of the shadow below the text, as a share of the font size.</summary>
    public float ShadowDrop { get; set; } = 0.07f;

    /// <summary>The color at the bottom of the text for a vertical gradient.</summary>
    public Color? LowerColor { get; set; }

    /// <summary>Bends the line of text into an arch of this many degrees.</summary>
    public float ArcDegrees { get; set; }

    /// <summary>
    /// Uses the raw text length, tags included, so no layout is needed. Five characters at size 48
    /// expand the rectangle by 288.
    /// </summary>
    internal override Rect Bounds => Node.Rect.Expand(FontSize * (1 + _text.Length));

    /// <summary>The point relative to which characters are placed; y points down.</summary>
    private Vector2 Anchor => (Node.Rect.Min + Node.Size * Align.ToPivot()) * new Vector2(1, -1);

    internal override void AddPartsToFingerprint(in DrawState state, VisualFingerprint fingerprint)
    {
        var hasImage = TryUpdateTextImage(state);
        if (!hasImage)
            return;
        var area = GetTextImageArea();
        // Each repaint creates a new image object, so its identity hash stands for everything
        // painted into it. Alpha is added separately because it is applied only when the image is
        // drawn.
        fingerprint.AddPart(HashCode.Combine(RuntimeHelpers.GetHashCode(_textImage), area, Alpha), area);
    }

    internal override void Draw(SKCanvas canvas, in DrawState state)
    {
        var hasImage = TryUpdateTextImage(state);
        if (!hasImage)
            return;
        var area = GetTextImageArea();
        // White keeps the image's own colors and adds only the fade. The paint is shared by all
        // labels, so its color must be set before each draw.
        ImagePaint.Color = Color.White.ToSkia(Alpha * state.GroupAlpha);
        canvas.DrawImage(_textImage, area, Sprite.GetSampling(_textImage!.Width, area.Width * state.PixelsPerNodeUnit), ImagePaint);
    }

    /// <summary>
    /// Draws the image of the text before the text is first shown, with the size that the text has when all animations have ended.
    /// </summary>
    internal void PreloadTextImage(in DrawState finalState)
    {
        // Makes the scale count as steady, so the image is painted for exactly this scale and not
        // for a guessed larger one.
        _previousDrawScale = finalState.PixelsPerNodeUnit;
        TryUpdateTextImage(finalState);
    }

    /// <summary>Returns false if there is no text to show.</summary>
    private bool TryUpdateTextImage(in DrawState state)
    {
        // The layout must be updated first, because it sets _layoutSettings and
        // _fontSizeAfterShrinking, which the style and the image size below depend on.
        var hasVisibleText = GetUpdatedLayout().Glyphs.Count > 0 && VisibleGlyphCount > 0;
        if (!hasVisibleText)
            return false;
        var style = GetTextStyleToPaint();
        var scale = state.PixelsPerNodeUnit;
        var isGrowingOrShrinking = scale != _previousDrawScale;
        if (style != _paintedStyle || MustRepaintForScale(scale, isGrowingOrShrinking))
        {
            _paintedStyle = style;
            // While the scale changes, the image is painted for the size it will probably reach. A
            // label growing from 0.2 with 2 pixels per screen unit is painted for 2 and needs no
            // repaint on the way.
            var probableLargestScale = MathF.Max(scale, state.PixelsPerScreenUnit);
            _textImageScale = isGrowingOrShrinking ? probableLargestScale : scale;
            PaintTextIntoImage(_textImageScale * _fontSizeAfterShrinking * Oversampling);
        }
        _previousDrawScale = scale;
        _lastImageUpdateFrame = Time.FrameNumber;
        return true;
    }

    /// <summary>
    /// Color is taken at full alpha so that fading causes no repaint. The glyph count is clamped so
    /// that the change from "all glyphs revealed" to int.MaxValue causes none either.
    /// </summary>
    private PaintedTextStyle GetTextStyleToPaint() =>
        new(
            _layoutSettings,
            Align,
            Color.WithAlpha(1),
            LowerColor,
            CurrentOutlineColor,
            OutlineWidth,
            Shadow,
            ShadowDrop,
            ArcDegrees,
            Math.Min(VisibleGlyphCount, GlyphCount)
        );

    private bool MustRepaintForScale(float scale, bool isGrowingOrShrinking)
    {
        var hasTooFewPixels = scale > _textImageScale * Oversampling;
        if (hasTooFewPixels)
            return true;
        // A second update in the same frame sees an unchanged scale even during an animation, so
        // rest also requires a new frame. At rest, an image painted for 1 is replaced at 0.8 but
        // kept at 0.9.
        var isAtRest = !isGrowingOrShrinking && Time.FrameNumber != _lastImageUpdateFrame;
        return isAtRest && MathF.Abs(scale / _textImageScale - 1) > MaxScaleDifferenceOfTextImage;
    }

    private SKRect GetTextImageArea()
    {
        var anchor = Anchor;
        return SKRect.Create(
            anchor.X + _textImageAreaInEms.Left * _fontSizeAfterShrinking,
            anchor.Y + _textImageAreaInEms.Top * _fontSizeAfterShrinking,
            _textImageAreaInEms.Width * _fontSizeAfterShrinking,
            _textImageAreaInEms.Height * _fontSizeAfterShrinking
        );
    }

    protected override void OnDestroy() => _textImage?.Dispose();

    /// <summary>Returns the left end of a character's baseline, in ems from the anchor; y points down.</summary>
    private Vector2 GetGlyphBaselineStart(in Glyph glyph)
    {
        // Top alignment starts the lines at the anchor, and bottom alignment starts them a full
        // text height above it. With LineHeight 1.15 and a line scale of 1, the baseline is 0.925
        // ems below the line's top. FindLinkIdAt uses the same positions for its hit areas.
        var shares = Align.ToPivot();
        var y = -_layout.GetHeight(LineHeight) * (1 - shares.Y);
        for (var i = 0; i < glyph.LineIndex; i++)
            y += _layout.LineWidthsAndScales[i].Scale * LineHeight;
        var (width, scale) = _layout.LineWidthsAndScales[glyph.LineIndex];
        return new Vector2(glyph.XFromLineStart - width * shares.X, y + scale * (LineHeight / 2 + BaselineOffsetEms));
    }

    private SKRect CalculateTextImageAreaInEms()
    {
        var pivot = Align.ToPivot();
        var width = _layout.WidthOfWidestLine;
        var height = _layout.GetHeight(LineHeight);
        var textArea = SKRect.Create(-width * pivot.X, -height * (1 - pivot.Y), width, height);
        // An arc of this angle rises by about width × angle / 8 in its middle; the overhang term
        // leaves room for tilted glyphs. For 8 ems and 40 degrees (0.698 radians), the margin is
        // about 0.91 ems.
        var archMargin = MathF.Abs(ArcDegrees) * Maths.DegreesToRadians * (width / 8 + MaxGlyphOverhangEms);
        // Half of the outline's stroke lies outside the glyph's edge.
        var margin = MaxGlyphOverhangEms + OutlineWidth / 2 + archMargin;
        return SKRect.Inflate(textArea, margin, margin);
    }

    private void PaintTextIntoImage(float pixelsPerEm)
    {
        _textImageAreaInEms = CalculateTextImageAreaInEms();
        // An area 20 ems wide at 300 pixels per em would need 6000 pixels, so it is reduced to 200
        // pixels per em.
        pixelsPerEm = MathF.Min(pixelsPerEm, MaxTextImageSidePixels / MathF.Max(_textImageAreaInEms.Width, _textImageAreaInEms.Height));
        var size = new SKImageInfo((int)(_textImageAreaInEms.Width * pixelsPerEm) + 1, (int)(_textImageAreaInEms.Height * pixelsPerEm) + 1);

        using var surface = SKSurface.Create(size);
        // Derives the scale from the rounded pixel size, so that the area fills the image exactly.
        surface.Canvas.Scale(size.Width / _textImageAreaInEms.Width, size.Height / _textImageAreaInEms.Height);
        surface.Canvas.Translate(-_textImageAreaInEms.Left, -_textImageAreaInEms.Top);
        PaintShadowOutlineAndText(surface.Canvas);
        _textImage?.Dispose();
        _textImage = surface.Snapshot();
    }

    private void PaintShadowOutlineAndText(SKCanvas canvas)
    {
        using var paint = new SKPaint
        {
            IsAntialias = true,
            StrokeJoin = SKStrokeJoin.Round,
            StrokeWidth = OutlineWidth * Font.UnscaledFontSize,
        };
        // With an outline, the shadow is stroked too and so has the outlined shape. Each layer is
        // painted for all glyphs before the next, so no outline covers a neighbor's face.
        paint.Style = Outline.A > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        if (Shadow.A > 0)
            PaintGlyphs(canvas, paint, Shadow, ShadowDrop);
        if (Outline.A > 0)
            PaintGlyphs(canvas, paint, CurrentOutlineColor, offsetY: 0);
        paint.Style = SKPaintStyle.Fill;
        PaintGlyphs(canvas, paint, overrideColor: null, offsetY: 0);
    }

    private void PaintGlyphs(SKCanvas canvas, SKPaint paint, Color? overrideColor, float offsetY)
    {
        // The layout always holds the whole text, so characters don't move while the text is being
        // revealed.
        foreach (var glyph in _layout.Glyphs.Take(VisibleGlyphCount))
        {
            // The override color is only used to draw outlines and shadows. Sprites in the text have neither, so they are skipped.
            var isSpriteOutline = glyph.Sprite is not null && overrideColor is not null;
            if (glyph.CodePoint == '\n' || isSpriteOutline)
                continue;
            canvas.Save();
            MoveCanvasOriginToGlyph(canvas, glyph, offsetY);
            var (upperColor, lowerColor) = GetGlyphColors(glyph.Style, overrideColor);
            using var gradient = lowerColor is null ? null : CreateGradient(upperColor, lowerColor.Value);
            paint.Color = upperColor.ToSkia();
            paint.Shader = gradient;
            PaintGlyph(canvas, paint, glyph);
            // The gradient is disposed at the end of each pass, so the paint must let go of it
            // first.
            paint.Shader = null;
            canvas.Restore();
        }
    }

    private (Color Upper, Color? Lower) GetGlyphColors(in GlyphStyle style, Color? overrideColor)
    {
        if (overrideColor is not null)
            return (overrideColor.Value, null);
        // A color from a tag brings its own gradient or none; LowerColor applies only to glyphs
        // without such a color.
        if (style.Color is not null)
            return (style.Color.Value, style.GradientBottomColor);
        return (Color.WithAlpha(1), LowerColor);
    }

    /// <summary>
    /// Runs from 0.7 ems above the baseline down to it. Clamping gives parts below the baseline the
    /// lower color.
    /// </summary>
    private static SKShader CreateGradient(Color upper, Color lower) =>
        SKShader.CreateLinearGradient(
            new SKPoint(0, -0.7f * Font.UnscaledFontSize),
            SKPoint.Empty,
            [upper.ToSkia(), lower.ToSkia()],
            SKShaderTileMode.Clamp
        );

    private static void PaintGlyph(SKCanvas canvas, SKPaint paint, in Glyph glyph)
    {
        if (glyph.Sprite is { } sprite)
        {
            var area = InlineSpriteArea.FitRectWithAspectRatio(sprite.SizeInPoints.X, sprite.SizeInPoints.Y);
            var state = new DrawState(GroupAlpha: 1, PixelsPerNodeUnit: canvas.TotalMatrix.ScaleY, PixelsPerScreenUnit: 0);
            sprite.Draw(canvas, area, state, paint);
        }
        else if (glyph.CodePoint is not (' ' or RichText.NoBreakSpace))
        {
            canvas.DrawText(char.ConvertFromUtf32(glyph.CodePoint), 0, 0, SKTextAlign.Left, glyph.Font.SkiaFont, paint);
        }
        // Also reached for spaces, which keeps the line unbroken between underlined words.
        if (glyph.Style.IsUnderlined)
            PaintUnderline(canvas, paint, glyph);
    }

    private static void PaintUnderline(SKCanvas canvas, SKPaint paint, in Glyph glyph)
    {
        const float OverlapWithNextGlyph = 1;
        // Advance includes the style's scale, which the canvas applies again, so it is divided out
        // here.
        var unscaledWidth = glyph.Advance / glyph.Style.Scale * Font.UnscaledFontSize;
        canvas.DrawRect(0, UnderlineOffsetBelowBaseline, unscaledWidth + OverlapWithNextGlyph, UnderlineThickness, paint);
    }

    private void MoveCanvasOriginToGlyph(SKCanvas canvas, in Glyph glyph, float offsetY)
    {
        var origin = GetGlyphBaselineStart(glyph);
        // Straight text needs its own branch, as an angle of 0 would make the radius a division by
        // zero.
        if (ArcDegrees != 0)
            MoveCanvasOriginOntoArc(canvas, glyph, origin, offsetY);
        else
            canvas.Translate(origin.X, origin.Y + offsetY);
        canvas.Scale(glyph.Style.Scale / Font.UnscaledFontSize);
    }

    private void MoveCanvasOriginOntoArc(SKCanvas canvas, in Glyph glyph, Vector2 originOnStraightLine, float offsetY)
    {
        // The widest line spans the full angle: 8 ems over 90 degrees give a radius of 5.09 ems. A
        // negative angle puts the center above the baseline and bends the text the other way.
        var radius = _layout.WidthOfWidestLine / (ArcDegrees * Maths.DegreesToRadians);
        var (x, y) = (originOnStraightLine.X, originOnStraightLine.Y);
        var lineStart = x - glyph.XFromLineStart;
        var lineMiddle = lineStart + _layout.LineWidthsAndScales[glyph.LineIndex].Width / 2;
        var distanceFromMiddle = x + glyph.Advance / 2 - lineMiddle;
        // Calls apply to the glyph in reverse: it is first centered on the line's middle, then
        // turned around the circle's center. At radius 5.09, a glyph 2 ems right of the middle
        // turns by 0.393 radians, or 22.5 degrees.
        canvas.RotateRadians(distanceFromMiddle / radius, lineMiddle, y + radius);
        canvas.Translate(x - distanceFromMiddle, y + offsetY);
    }

    /// <summary>
    /// Holds what the painted pixels depend on besides the scale. A new property that affects
    /// painting must be added here, or changing it leaves the old image in place.
    /// </summary>
    private readonly record struct PaintedTextStyle(
        LayoutSettings LayoutSettings,
        Align Align,
        Color Color,
        Color? GradientBottomColor,
        Color OutlineColor,
        float OutlineWidth,
        Color ShadowColor,
        float ShadowDrop,
        float ArcDegrees,
        int VisibleGlyphCount
    );
}
