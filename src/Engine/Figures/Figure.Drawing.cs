/*
 * Draws a figure as a stack of sprites, each carried by a bone. Fingerprint, raster jobs and
 * drawing take the same path: they load the rig, find the matrix from the drawing to the canvas,
 * convert the state to the drawing's units, and call UpdatePose before they ask for pieces or
 * bones. All three pass the same pixel scale, so the rounded pose that is compared is also the one
 * that is drawn.
 */
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

public sealed partial class Figure
{
    /// <summary>
    /// Shared by all figures, so Draw sets the filter and fade anew each time, and two figures must
    /// not be drawn at once.
    /// </summary>
    private static readonly SKPaint Paint = new(),
        FadePaint = new();

    private TintFilter _tintFilter;

    /// <summary>0 is gray, 1 is unchanged.</summary>
    public float Saturation { get; set; } = 1;

    internal override void AddPartsToFingerprint(in DrawState state, VisualFingerprint fingerprint)
    {
        if (Rig is not { } rig)
            return;
        var toCanvas = GetCanvasMatrix();
        var inner = GetDrawStateInSvgUnits(state, toCanvas);
        UpdatePose(inner.PixelsPerNodeUnit);
        var figureHash = HashCode.Combine(Color, Saturation, toCanvas);
        foreach (var piece in rig.Pieces)
        {
            if (!IsPieceShown(piece))
                continue;
            var boneTransform = GetBoneTransform(piece.BoneIndex);
            if (boneTransform.Alpha <= 0)
                continue;
            var sprite = GetSprite(piece);
            // The hash is that of the image object, not of its content, so an image that is made
            // anew changes the part.
            var imageHash = RuntimeHelpers.GetHashCode(sprite.GetImageForCanvasArea(sprite.AreaInPoints, inner));
            var pieceMatrix = GetPieceMatrix(boneTransform.Matrix, rig, toCanvas).ToSkia();
            // The bone's Front flag is hashed as well, so a piece that only moves to the other
            // pass is noticed.
            fingerprint.AddPart(HashCode.Combine(figureHash, imageHash, boneTransform), pieceMatrix.MapRect(sprite.AreaInPoints));
        }
    }

    internal override IEnumerable<(Sprite Sprite, Action Make)> GetRasterJobs(DrawState state)
    {
        if (Rig is not { } rig)
            return [];
        var inner = GetDrawStateInSvgUnits(state, GetCanvasMatrix());
        UpdatePose(inner.PixelsPerNodeUnit);
        // This runs only when the result is enumerated, and GetSprite then writes to the figure's
        // cache. So enumerate it before the skins change, and leave only the actions to other
        // threads.
        return rig
            .Pieces.Where(IsPieceShown)
            .Select(GetSprite)
            .Select(sprite => (sprite, (Action)(() => sprite.GetImageForCanvasArea(sprite.AreaInPoints, inner))));
    }

    internal override void Draw(SKCanvas canvas, in DrawState state)
    {
        if (Rig is not { } rig)
            return;
        var toCanvas = GetCanvasMatrix();
        var inner = GetDrawStateInSvgUnits(state, toCanvas);
        UpdatePose(inner.PixelsPerNodeUnit);

        // The figure is faded as a whole. If each part were faded, the arms would be visible through the dress.
        var alpha = Alpha * state.GroupAlpha;
        // Above this limit the loss is about one of 255 levels, and the costly layer is spared.
        // Two opaque pieces faded singly to 0.5 would cover 0.75 where they overlap; the layer
        // keeps 0.5.
        var isFaded = alpha < 0.995f;
        FadePaint.Color = Color.White.ToSkia(alpha);
        var saved = isFaded ? canvas.SaveLayer(Bounds.ToCanvasRect(), FadePaint) : canvas.Save();
        Paint.ColorFilter = _tintFilter.GetFilter(Color, saturation: Saturation);
        DrawPieces(canvas, rig, frontPieces: false, toCanvas, inner);
        DrawPieces(canvas, rig, frontPieces: true, toCanvas, inner);
        canvas.RestoreToCount(saved);
    }

    private void DrawPieces(SKCanvas canvas, FigureRig rig, bool frontPieces, in Matrix3x2 toCanvas, in DrawState state)
    {
        foreach (var piece in rig.Pieces)
        {
            if (!IsPieceShown(piece))
                continue;
            var boneTransform = GetBoneTransform(piece.BoneIndex);
            if (boneTransform.Alpha <= 0 || boneTransform.Front != frontPieces)
                continue;
            canvas.Save();
            canvas.Concat(GetPieceMatrix(boneTransform.Matrix, rig, toCanvas).ToSkia());
            Paint.Color = Color.White.ToSkia(boneTransform.Alpha);
            var sprite = GetSprite(piece);
            sprite.Draw(canvas, sprite.AreaInPoints, state, Paint);
            canvas.Restore();
        }
    }

    /// <summary>
    /// The matrix has one scale and no rotation, so M11 is that scale. At 2 pixels per node unit
    /// and a scale of 0.5, a unit of the drawing covers 1 pixel.
    /// </summary>
    private static DrawState GetDrawStateInSvgUnits(in DrawState state, in Matrix3x2 toCanvas) =>
        new(state.GroupAlpha, state.PixelsPerNodeUnit * toCanvas.M11, state.PixelsPerScreenUnit * toCanvas.M11);

    /// <summary>
    /// The leftmost matrix applies first: from the sprite's corner into the drawing, then the bone,
    /// then the canvas.
    /// </summary>
    private static Matrix3x2 GetPieceMatrix(in Matrix3x2 boneMatrix, FigureRig rig, in Matrix3x2 toCanvas) =>
        Matrix3x2.CreateTranslation(rig.ViewBox.Min) * boneMatrix * toCanvas;

    private Sprite GetSprite(FigureRig.Piece piece)
    {
        if (!_spritesByPiece.TryGetValue(piece, out var sprite))
        {
            sprite = CreateDyedSprite(piece);
            _spritesByPiece[piece] = sprite;
        }
        return sprite;
    }

    private Sprite CreateDyedSprite(FigureRig.Piece piece) =>
        piece.GetDyedSprite(_colorsByDye.Select(dye => (dye.Key, Data!.PaletteSwapsByDye[dye.Key], dye.Value)));

    private bool IsPieceShown(FigureRig.Piece piece)
    {
        if (piece.Slot is null)
            return piece.IsShownByDefault;
        // An override that is null still counts, and leaves the slot empty instead of falling back
        // to the worn piece.
        if (!_pieceOverridesBySlot.TryGetValue(piece.Slot, out var shownPiece))
            shownPiece = _wornPiecesBySlot.GetValueOrDefault(piece.Slot);
        return ReferenceEquals(piece, shownPiece);
    }

    private Matrix3x2 GetCanvasMatrix()
    {
        var frame = Crop ?? _rig!.ViewBox;
        // The proportions are kept, so one scale serves both axes: a frame of 100 x 100 in a node
        // of 200 x 100 is drawn at scale 1, with 50 free on either side.
        var area = NodeAreaOnCanvas.FitRectWithAspectRatio(frame.Width, frame.Height);
        return Matrix3x2.CreateTranslation(-frame.Min)
            * Matrix3x2.CreateScale(area.Width / frame.Width)
            * Matrix3x2.CreateTranslation(area.Left, area.Top);
    }
}
