using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

public sealed partial class Figure
{
    private static readonly SKPaint Paint = new(),
        LayerPaint = new();

    private TintFilter _filter;

    /// <summary>0 is grey, 1 as drawn.</summary>
    public float Saturation { get; set; } = 1;

    internal override void Describe(in DrawState state, Look look)
    {
        if (Rig is not { } rig)
            return;
        var toCanvas = ToCanvas();
        var inner = Within(state, toCanvas);
        Pose(inner.PixelsPerUnit);
        var whole = HashCode.Combine(Color, Saturation, toCanvas);
        foreach (var piece in rig.Pieces)
        {
            if (!IsShown(piece) || Placed(piece.Bone) is not { Alpha: > 0 } placed)
                continue;
            var sprite = SpriteOf(piece);
            var image = RuntimeHelpers.GetHashCode(sprite.ImageFor(sprite.Frame, inner));
            look.Add(HashCode.Combine(whole, image, placed), MatrixOf(placed.Matrix, rig, toCanvas).ToSkia().MapRect(sprite.Frame));
        }
    }

    internal override IEnumerable<(Sprite Sprite, Action Make)> PixelMakers(DrawState state)
    {
        if (Rig is not { } rig)
            return [];
        var inner = Within(state, ToCanvas());
        Pose(inner.PixelsPerUnit);
        return rig.Pieces.Where(IsShown).Select(SpriteOf).Select(sprite => (sprite, (Action)(() => sprite.ImageFor(sprite.Frame, inner))));
    }

    internal override void Draw(SKCanvas canvas, in DrawState state)
    {
        if (Rig is not { } rig)
            return;
        var toCanvas = ToCanvas();
        var inner = Within(state, toCanvas);
        Pose(inner.PixelsPerUnit);

        // Faded part by part, the arms would show through the dress.
        LayerPaint.Color = Color.White.ToSkia(Alpha * state.Alpha);
        var saved = Alpha * state.Alpha < 0.995f ? canvas.SaveLayer(Bounds.ToCanvas(), LayerPaint) : canvas.Save();
        Paint.ColorFilter = _filter.For(Color, saturation: Saturation);
        for (var pass = 0; pass < 2; pass++)
        {
            foreach (var piece in rig.Pieces)
            {
                if (!IsShown(piece) || Placed(piece.Bone) is not { Alpha: > 0 } placed || placed.Front != (pass == 1))
                    continue;
                canvas.Save();
                canvas.Concat(MatrixOf(placed.Matrix, rig, toCanvas).ToSkia());
                Paint.Color = Color.White.ToSkia(placed.Alpha);
                var sprite = SpriteOf(piece);
                sprite.Draw(canvas, sprite.Frame, inner, Paint);
                canvas.Restore();
            }
        }
        canvas.RestoreToCount(saved);
    }

    private static DrawState Within(in DrawState state, in Matrix3x2 toCanvas) =>
        new(state.Alpha, state.PixelsPerUnit * toCanvas.M11, state.PixelsPerScreenUnit * toCanvas.M11);

    private static Matrix3x2 MatrixOf(in Matrix3x2 placed, Rig rig, in Matrix3x2 toCanvas) =>
        Matrix3x2.CreateTranslation(rig.Frame.Min) * placed * toCanvas;

    private Sprite SpriteOf(Rig.Piece piece) => _sprites.TryGetValue(piece, out var sprite) ? sprite : _sprites[piece] = Dyed(piece);

    private Sprite Dyed(Rig.Piece piece) => piece.Dyed(_dyes.Select(dye => (dye.Key, Data!.Dyes[dye.Key], dye.Value)));

    private bool IsShown(Rig.Piece piece) =>
        piece.Slot is null
            ? piece.ShownAtRest
            : ReferenceEquals(piece, _shown.TryGetValue(piece.Slot, out var shown) ? shown : _worn.GetValueOrDefault(piece.Slot));

    private Matrix3x2 ToCanvas()
    {
        var frame = Crop ?? _rig!.Frame;
        var area = Area.Fit(frame.Width, frame.Height);
        return Matrix3x2.CreateTranslation(-frame.Min)
            * Matrix3x2.CreateScale(area.Width / frame.Width)
            * Matrix3x2.CreateTranslation(area.Left, area.Top);
    }
}
