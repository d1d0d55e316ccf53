using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

// Letters are painted once into an image: outlined text whose size changes in every frame is costly.
public sealed partial class Label
{
    private const float Oversampling = 1.4f,
        MiddleToBaseline = 0.35f;

    private static readonly SKPaint ImagePaint = new();

    private SKImage? _image;
    private SKRect _imageArea;
    private Style _painted;
    private float _paintedScale,
        _lastScale;
    private long _lastFrame;

    public Color Outline { get; set; } = Color.Clear;

    /// <summary>While set, outlined letters take this outline in place of their own.</summary>
    public Color? MutedOutline { get; set; }

    private Color ShownOutline => Outline.A > 0 ? MutedOutline ?? Outline : Outline;

    /// <summary>The width of the stroke under the letters, as a share of the font size.</summary>
    public float OutlineWidth { get; set; } = 0.2f;

    public Color Shadow { get; set; } = Color.Clear;

    /// <summary>How far the shadow lies below, as a share of the font size.</summary>
    public float ShadowDrop { get; set; } = 0.07f;

    /// <summary>The colour into which the letters run towards their feet.</summary>
    public Color? Lower { get; set; }

    /// <summary>Sets the letters on an arch: by how many degrees the line turns from end to end.</summary>
    public float Arc { get; set; }

    internal override Rect Bounds => Node.Rect.Grown(FontSize * (1 + _text.Length));

    /// <summary>The point of the node, y down, from which letters are placed.</summary>
    private Vector2 Anchor => (Node.Rect.Min + Node.Size * Align.ToShares()) * new Vector2(1, -1);

    internal override void Describe(in DrawState state, Look look)
    {
        if (!Paint(state))
            return;
        var area = ImageArea();
        look.Add(HashCode.Combine(RuntimeHelpers.GetHashCode(_image), area, Alpha), area);
    }

    internal override void Draw(SKCanvas canvas, in DrawState state)
    {
        if (!Paint(state))
            return;
        var area = ImageArea();
        ImagePaint.Color = Color.White.ToSkia(Alpha * state.Alpha);
        canvas.DrawImage(_image, area, Sprite.SamplingFor(_image!.Width, area.Width * state.PixelsPerUnit), ImagePaint);
    }

    /// <summary>Ahead of the first frame, as it will stand when it has come to rest.</summary>
    internal void PaintFor(in DrawState atRest)
    {
        _lastScale = atRest.PixelsPerUnit;
        Paint(atRest);
    }

    /// <summary>Brings the image up to date; false if there is nothing to show.</summary>
    private bool Paint(in DrawState state)
    {
        if (Laid().Letters.Count == 0 || VisibleLetters <= 0)
            return false;
        var style = new Style(
            _set,
            Align,
            Color.WithAlpha(1),
            Lower,
            ShownOutline,
            OutlineWidth,
            Shadow,
            ShadowDrop,
            Arc,
            Math.Min(VisibleLetters, LetterCount)
        );
        var scale = state.PixelsPerUnit;
        var cameToRest = scale == _lastScale && Time.Frame != _lastFrame && MathF.Abs(scale / _paintedScale - 1) > 0.15f;
        if (style != _painted || cameToRest || scale > _paintedScale * Oversampling)
        {
            (_painted, _paintedScale) = (style, scale == _lastScale ? scale : MathF.Max(scale, state.PixelsPerScreenUnit));
            Repaint(_paintedScale * _shownSize * Oversampling);
        }
        (_lastScale, _lastFrame) = (scale, Time.Frame);
        return true;
    }

    private SKRect ImageArea()
    {
        var anchor = Anchor;
        return SKRect.Create(
            anchor.X + _imageArea.Left * _shownSize,
            anchor.Y + _imageArea.Top * _shownSize,
            _imageArea.Width * _shownSize,
            _imageArea.Height * _shownSize
        );
    }

    protected override void OnDestroy() => _image?.Dispose();

    /// <summary>The left end of a letter's baseline, in ems from the anchor, y down.</summary>
    private Vector2 Origin(in Glyph letter)
    {
        var shares = Align.ToShares();
        var y = -_layout.Height(LineHeight) * (1 - shares.Y);
        for (var i = 0; i < letter.Line; i++)
            y += _layout.Lines[i].Scale * LineHeight;
        var (width, scale) = _layout.Lines[letter.Line];
        return new Vector2(letter.X - width * shares.X, y + scale * (LineHeight / 2 + MiddleToBaseline));
    }

    private void Repaint(float pixelsPerEm)
    {
        var (shares, width, height) = (Align.ToShares(), _layout.Width, _layout.Height(LineHeight));
        var spare = 0.3f + OutlineWidth / 2 + MathF.Abs(Arc) * Maths.DegreesToRadians * (width / 8 + 0.3f);
        _imageArea = SKRect.Inflate(SKRect.Create(-width * shares.X, -height * (1 - shares.Y), width, height), spare, spare);
        pixelsPerEm = MathF.Min(pixelsPerEm, 4000 / MathF.Max(_imageArea.Width, _imageArea.Height));
        var size = new SKImageInfo((int)(_imageArea.Width * pixelsPerEm) + 1, (int)(_imageArea.Height * pixelsPerEm) + 1);

        using var surface = SKSurface.Create(size);
        using var paint = new SKPaint
        {
            IsAntialias = true,
            StrokeJoin = SKStrokeJoin.Round,
            StrokeWidth = OutlineWidth * Font.Em,
        };
        var canvas = surface.Canvas;
        canvas.Scale(size.Width / _imageArea.Width, size.Height / _imageArea.Height);
        canvas.Translate(-_imageArea.Left, -_imageArea.Top);

        paint.Style = Outline.A > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        if (Shadow.A > 0)
            PaintLetters(canvas, paint, Shadow, ShadowDrop);
        if (Outline.A > 0)
            PaintLetters(canvas, paint, ShownOutline, 0);
        paint.Style = SKPaintStyle.Fill;
        PaintLetters(canvas, paint, backing: null, 0);
        _image?.Dispose();
        _image = surface.Snapshot();
    }

    private void PaintLetters(SKCanvas canvas, SKPaint paint, Color? backing, float drop)
    {
        foreach (var letter in _layout.Letters.Take(VisibleLetters))
        {
            if (letter.Code == '\n' || (letter.Sprite is not null && backing is not null))
                continue;
            canvas.Save();
            StandOn(canvas, letter, drop);
            var upper = backing ?? letter.Style.Color ?? Color.WithAlpha(1);
            var lower =
                backing is not null ? null
                : letter.Style.Color is null ? Lower
                : letter.Style.Lower;
            using var gradient = lower is null
                ? null
                : SKShader.CreateLinearGradient(
                    new SKPoint(0, -0.7f * Font.Em),
                    SKPoint.Empty,
                    [upper.ToSkia(), lower.Value.ToSkia()],
                    SKShaderTileMode.Clamp
                );
            (paint.Color, paint.Shader) = (upper.ToSkia(), gradient);

            if (letter.Sprite is { } sprite)
                sprite.Draw(
                    canvas,
                    SKRect.Create(4, -91, 112, 112).Fit(sprite.Points.X, sprite.Points.Y),
                    new DrawState(1, canvas.TotalMatrix.ScaleY, 0),
                    paint
                );
            else if (letter.Code is not (' ' or 0xA0))
                canvas.DrawText(char.ConvertFromUtf32(letter.Code), 0, 0, SKTextAlign.Left, letter.Font.Skia, paint);
            if (letter.Style.Underline)
                canvas.DrawRect(0, 10, letter.Advance / letter.Style.Scale * Font.Em + 1, 7, paint);
            paint.Shader = null;
            canvas.Restore();
        }
    }

    private void StandOn(SKCanvas canvas, in Glyph letter, float drop)
    {
        var origin = Origin(letter);
        if (Arc != 0)
        {
            var radius = _layout.Width / (Arc * Maths.DegreesToRadians);
            var middle = origin.X - letter.X + _layout.Lines[letter.Line].Width / 2;
            var along = origin.X + letter.Advance / 2 - middle;
            canvas.RotateRadians(along / radius, middle, origin.Y + radius);
            origin.X -= along;
        }
        canvas.Translate(origin.X, origin.Y + drop);
        canvas.Scale(letter.Style.Scale / Font.Em);
    }

    private readonly record struct Style(
        Setting Setting,
        Align Align,
        Color Color,
        Color? Lower,
        Color Outline,
        float OutlineWidth,
        Color Shadow,
        float ShadowDrop,
        float Arc,
        int Letters
    );
}
