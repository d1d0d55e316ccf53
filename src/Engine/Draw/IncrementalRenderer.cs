using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>The scene as a window shows it: laid out anew in each frame, but drawn only where something has changed.</summary>
internal sealed partial class IncrementalRenderer
{
    private const int MaxPicturesOnOneCore = 4;
    private const float MinVeilAlpha = 0.6f;

    private readonly DrawOrder _drawOrder = new();
    private readonly Look _look = new();
    private readonly Dictionary<Visual, DrawnVisual> _drawnVisuals = [];
    private readonly List<(SKRectI Area, SKRectI Inner, int Look)> _clips = [];
    private readonly List<(Sprite Sprite, Action Make)> _pixelJobs = [];
    private List<DrawnVisual> _orderedVisuals = [],
        _previousVisuals = [];
    private SKRect _targetArea;
    private Matrix3x2 _toPixels;
    private int _updateNumber;

    public IncrementalRenderer() => _backdropDamage = new(Damage);

    public Damage Damage { get; } = new();

    /// <summary>How many pixels anything has moved at most since the last call; fades count as well.</summary>
    public float MaxMovementPixels { get; private set; }

    /// <summary>Finds what has changed since the last call, for a picture of which the scene fills the target.</summary>
    public void DetectChanges(SKSizeI size, SKRect target)
    {
        Damage.PictureSize = _backdropDamage.PictureSize = size;
        if (_targetArea != target)
            ForceFullRedraw();
        _targetArea = target;

        MaxMovementPixels = 0;
        // A picture that is needed finer changes the look of all who share it.
        int refined;
        do
        {
            refined = Sprite.RefinementCount;
            DetectChanges();
        } while (refined != Sprite.RefinementCount);
        PixelPreloader.ProcessRequests(_toPixels, target.Height / Screen.Height);
    }

    /// <summary>Has the next frame drawn whole.</summary>
    public void ForceFullRedraw() => _backdropDamage.DamageEverything();

    /// <summary>Draws what touches the damage.</summary>
    /// <param name="canvas">Of the size that was laid out.</param>
    /// <param name="includeHidden">Also what lies behind opaque pictures, to see that it makes no difference.</param>
    public void Draw(SKCanvas canvas, bool includeHidden = false)
    {
        using var backdrop = includeHidden ? null : DrawBackdrop();
        Draw(canvas, Damage, backdrop is null ? 0 : BackdropVisualCount, _orderedVisuals.Count, backdrop, includeHidden);
    }

    private void Draw(SKCanvas canvas, Damage damage, int from, int to, SKImage? backdrop, bool includeHidden = false)
    {
        var unclipped = canvas.Save();
        canvas.ClipRect(_targetArea);
        canvas.Clear(Renderer.BackgroundColor);
        if (backdrop is not null)
            canvas.DrawImage(backdrop, 0, 0, SKSamplingOptions.Default);
        var within = canvas.DeviceClipBounds;
        damage.ClearOpaqueAreas();
        var places = CollectionsMarshal.AsSpan(_orderedVisuals)[from..to];
        foreach (var place in places)
            if (!place.OpaqueArea.IsEmpty && !includeHidden)
                damage.AddOpaqueArea(place.OpaqueArea, place.Index);
        var clip = -1;
        var inTarget = canvas.Save();
        foreach (var place in places)
        {
            if (!place.Area.IntersectsWith(within) || damage.GetVisibleDamage(place.Area, place.Index) is not { Width: > 0 } sight)
                continue;
            if (place.ClipIndex != clip)
            {
                canvas.RestoreToCount(inTarget);
                canvas.Save();
                Renderer.ApplyClips(canvas, _drawOrder, clip = place.ClipIndex, _toPixels);
            }
            var isCut = !sight.Contains(place.Area);
            if (isCut)
            {
                canvas.Save();
                canvas.ResetMatrix();
                canvas.ClipRect(sight);
            }
            canvas.SetMatrix(place.Matrix.ToSkia());
            place.Visual.Draw(canvas, place.DrawState);
            if (isCut)
                canvas.Restore();
        }
        canvas.RestoreToCount(unclipped);
    }

    /// <summary>What is drawn on a pixel, from back to front.</summary>
    public IEnumerable<Visual> FindVisualsAt(int x, int y) =>
        _orderedVisuals.Where(place => place.Area.Contains(x, y)).Select(place => place.Visual);

    private void DetectChanges()
    {
        _updateNumber++;
        (_previousVisuals, _orderedVisuals) = (_orderedVisuals, _previousVisuals);
        _orderedVisuals.Clear();
        var view = Camera.CurrentVisibleArea;
        _toPixels = Renderer.GetPixelMatrix(view, _targetArea);
        var entries = _drawOrder.CollectEntries(Node.Root, forPointer: false);
        UpdateClips();
        entries = entries[FindFirstVisible(entries)..];
        MakePixels(entries, view);

        var (highest, veil, backdrop) = (-1, FindLastVeil(entries), TargetPicture is null ? 0 : CountBackdropEntries(entries));
        _usesBackdrop = backdrop > 0;
        for (var i = 0; i < entries.Length; i++)
        {
            ref readonly var entry = ref entries[i];
            entry.Visual!.IsBehindVeil = i < veil;
            var matrix = Renderer.GetPixelMatrix(entry.Node, _toPixels);
            if (Renderer.IsInView(entry.Visual!, view, matrix))
                DetectChanges(entry, matrix, !_usesBackdrop || i < backdrop, ref highest);
        }
        foreach (var gone in _previousVisuals)
            if (gone.LastUpdateNumber != _updateNumber)
            {
                gone.AddToDamage(gone.IsInBackdrop ? _backdropDamage : Damage);
                _drawnVisuals.Remove(gone.Visual);
                if (gone.Visual == _lastVeil)
                    _lastVeil = null;
            }
    }

    /// <summary>Nothing can be seen of what lies behind an opaque picture that fills the window.</summary>
    private int FindFirstVisible(ReadOnlySpan<DrawOrder.Entry> entries)
    {
        for (var i = entries.Length - 1; i > 0; i--)
            if (
                entries[i] is { Visual: Picture picture, ClipIndex: < 0 }
                && Renderer.GetPixelMatrix(entries[i].Node, _toPixels) is var matrix
                && IsLargerThan(picture, matrix, _targetArea.Width, _targetArea.Height)
                && picture.GetOpaquePixels(matrix, GetDrawState(entries[i], matrix)).Contains(SKRectI.Round(_targetArea))
            )
                return i;
        return 0;
    }

    private int FindLastVeil(ReadOnlySpan<DrawOrder.Entry> entries)
    {
        for (var i = entries.Length - 1; i > 0; i--)
            if (IsVeil(entries[i]) && entries[i].Alpha * entries[i].Visual!.Alpha > MinVeilAlpha)
                return i;
        return 0;
    }

    private bool IsVeil(in DrawOrder.Entry entry) =>
        entry is { Visual: Picture { IsPlainRectangle: true } picture, ClipIndex: < 0 }
        && Renderer
            .GetPixelMatrix(entry.Node, _toPixels)
            .ToSkia()
            .MapRect(picture.Node.Rect.ToCanvas())
            .Contains(SKRect.Inflate(_targetArea, -1, -1));

    /// <summary>A new screen brings dozens of pictures at once. All cores make their pixels.</summary>
    private void MakePixels(ReadOnlySpan<DrawOrder.Entry> entries, Rect view)
    {
        _pixelJobs.Clear();
        foreach (ref readonly var entry in entries)
            if (entry.Visual is Picture { Sprite: not null } or Figure && !_drawnVisuals.ContainsKey(entry.Visual))
            {
                var matrix = Renderer.GetPixelMatrix(entry.Node, _toPixels);
                if (Renderer.IsInView(entry.Visual!, view, matrix))
                    _pixelJobs.AddRange(entry.Visual.GetPixelJobs(GetDrawState(entry, matrix)));
            }
        if (_pixelJobs.Count > MaxPicturesOnOneCore)
            Sprite.RunPixelJobs(_pixelJobs);
    }

    private static bool IsLargerThan(Picture picture, in Matrix3x2 matrix, float width, float height) =>
        picture.Node.Size.X * MathF.Abs(matrix.M11) >= width - 1 && picture.Node.Size.Y * MathF.Abs(matrix.M22) >= height - 1;

    private DrawState GetDrawState(in DrawOrder.Entry entry, in Matrix3x2 matrix) =>
        new(entry.Alpha, matrix.GetLargestScale(), _targetArea.Height / Screen.Height);

    private void DetectChanges(in DrawOrder.Entry entry, in Matrix3x2 matrix, bool isBehind, ref int highest)
    {
        var visual = entry.Visual!;
        var isNew = !_drawnVisuals.TryGetValue(visual, out var place);
        place ??= _drawnVisuals[visual] = new DrawnVisual(visual);
        // Particles that are left behind reckon with where their node is now.
        place.UpdateMatrix(matrix, exactly: isNew || visual is Particles);
        place.DrawState = GetDrawState(entry, place.Matrix);
        _look.Clear();
        visual.AddPartsToLook(place.DrawState, _look);

        // Whoever was behind one that now lies before it has changed places with it.
        var (clipArea, clipInner, clipLook) = GetClip(entry.ClipIndex);
        var damage = SetInBackdrop(place, isBehind, out var hasCrossed);
        var moved = place.UpdateParts(
            _look,
            HashCode.Combine(place.Matrix, entry.Alpha, clipLook),
            clipArea,
            damage,
            damageAllParts: hasCrossed || place.Index < highest
        );
        MaxMovementPixels = MathF.Max(MaxMovementPixels, moved);
        highest = Math.Max(highest, place.Index);
        (place.ClipIndex, place.LastUpdateNumber, place.Index) = (entry.ClipIndex, _updateNumber, _orderedVisuals.Count);
        place.OpaqueArea =
            visual is Picture picture && IsLargerThan(picture, place.Matrix, Damage.TileSize, Damage.TileSize)
                ? SKRectI.Intersect(picture.GetOpaquePixels(place.Matrix, place.DrawState), clipInner)
                : SKRectI.Empty;
        _orderedVisuals.Add(place);
    }

    private void UpdateClips()
    {
        _clips.Clear();
        for (var i = 0; i < _drawOrder.ClipCount; i++)
        {
            var (clip, outer) = _drawOrder.GetClip(i);
            var matrix = Renderer.GetPixelMatrix(clip.Node, _toPixels);
            var (area, inner, look) = GetClip(outer);
            var shown = matrix.ToSkia().MapRect(clip.VisibleArea.ToCanvas());
            var uncut = matrix is { M12: 0, M21: 0 }
                ? Picture.ExcludeCorners(shown, clip.Radius * matrix.GetLargestScale(), Picture.SoftEdgePixels).RoundInwards()
                : SKRectI.Empty;
            _clips.Add(
                (
                    SKRectI.Intersect(area, shown.RoundOutwards()),
                    SKRectI.Intersect(inner, uncut),
                    HashCode.Combine(look, matrix, clip.VisibleArea, clip.Radius)
                )
            );
        }
    }

    /// <summary>Its reach, the pixels in which it hides nothing, and a number for its look.</summary>
    private (SKRectI Area, SKRectI Inner, int Look) GetClip(int index) =>
        index < 0 ? (SKRectI.Round(_targetArea), SKRectI.Round(_targetArea), 0) : _clips[index];
}
