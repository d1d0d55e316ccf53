using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>Draws the scene for a window. All positions are calculated in each frame, but only changed areas are drawn again.</summary>
internal sealed partial class IncrementalRenderer
{
    private const int MaxPixelJobsOnOneCore = 4;
    private const float MinVeilAlpha = 0.6f;

    private readonly DrawOrder _drawOrder = new();
    private readonly VisualFingerprint _fingerprint = new();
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

    /// <summary>How many pixels any visual has moved at most since the last call. Fades count as movements.</summary>
    public float MaxMovementPixels { get; private set; }

    /// <summary>Finds what has changed since the last call. The scene fills the target area of the picture.</summary>
    public void DetectChanges(SKSizeI size, SKRect target)
    {
        _backdropDamage.PictureSize = size;
        Damage.PictureSize = size;
        if (_targetArea != target)
            ForceFullRedraw();
        _targetArea = target;

        MaxMovementPixels = 0;
        // A sprite that gets more pixels looks different in all visuals that use it, so the search is repeated.
        bool hasRefinedSprites;
        do
        {
            var previousRefinementCount = Sprite.RefinementCount;
            DetectChangesOfAllVisuals();
            hasRefinedSprites = Sprite.RefinementCount != previousRefinementCount;
        } while (hasRefinedSprites);
        PixelPreloader.ProcessRequests(_toPixels, target.Height / Screen.Height);
    }

    public void ForceFullRedraw() => _backdropDamage.DamageEverything();

    /// <summary>Draws the damaged areas.</summary>
    /// <param name="canvas">A canvas with the size of the last call of DetectChanges.</param>
    /// <param name="includeHidden">
    /// True to draw also what is hidden behind opaque pictures, so that a test can check that this makes no difference.
    /// </param>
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
        var canvasArea = canvas.DeviceClipBounds;
        var visuals = CollectionsMarshal.AsSpan(_orderedVisuals)[from..to];
        damage.ClearOpaqueAreas();
        if (!includeHidden)
            foreach (var drawn in visuals)
                if (!drawn.OpaqueArea.IsEmpty)
                    damage.AddOpaqueArea(drawn.OpaqueArea, drawn.DrawOrderIndex);

        var clipIndex = -1;
        var clippedToTarget = canvas.Save();
        foreach (var drawn in visuals)
        {
            if (!drawn.Area.IntersectsWith(canvasArea))
                continue;
            var visibleDamage = damage.GetVisibleDamage(drawn.Area, drawn.DrawOrderIndex);
            if (visibleDamage.Width <= 0)
                continue;
            if (drawn.ClipIndex != clipIndex)
            {
                clipIndex = drawn.ClipIndex;
                canvas.RestoreToCount(clippedToTarget);
                canvas.Save();
                Renderer.ApplyClips(canvas, _drawOrder, clipIndex, _toPixels);
            }
            DrawVisual(canvas, drawn, visibleDamage);
        }
        canvas.RestoreToCount(unclipped);
    }

    private static void DrawVisual(SKCanvas canvas, DrawnVisual drawn, SKRectI visibleDamage)
    {
        var isPartlyHidden = !visibleDamage.Contains(drawn.Area);
        if (isPartlyHidden)
        {
            canvas.Save();
            canvas.ResetMatrix();
            canvas.ClipRect(visibleDamage);
        }
        canvas.SetMatrix(drawn.Matrix.ToSkia());
        drawn.Visual.Draw(canvas, drawn.DrawState);
        if (isPartlyHidden)
            canvas.Restore();
    }

    /// <summary>Returns the visuals that are drawn on a pixel, from back to front.</summary>
    public IEnumerable<Visual> FindVisualsAt(int x, int y) =>
        _orderedVisuals.Where(place => place.Area.Contains(x, y)).Select(place => place.Visual);

    private void DetectChangesOfAllVisuals()
    {
        _updateNumber++;
        (_previousVisuals, _orderedVisuals) = (_orderedVisuals, _previousVisuals);
        _orderedVisuals.Clear();
        var view = Camera.CurrentVisibleArea;
        _toPixels = Renderer.GetPixelMatrix(view, _targetArea);
        var entries = _drawOrder.CollectEntries(Node.Root, forPointer: false);
        UpdateClips();
        entries = entries[FindFirstVisibleIndex(entries)..];
        MakePixels(entries, view);

        var lastVeilIndex = FindLastVeilIndex(entries);
        var backdropEntryCount = TargetPicture is null ? 0 : CountBackdropEntries(entries);
        _usesBackdrop = backdropEntryCount > 0;
        var backdropEnd = _usesBackdrop ? backdropEntryCount : entries.Length;
        var maxPreviousIndex = -1;
        for (var i = 0; i < entries.Length; i++)
        {
            ref readonly var entry = ref entries[i];
            entry.Visual!.IsBehindVeil = i < lastVeilIndex;
            var matrix = Renderer.GetPixelMatrix(entry.Node, _toPixels);
            if (!Renderer.IsInView(entry.Visual!, view, matrix))
                continue;
            DetectChangesOfVisual(entry, matrix, isInBackdrop: i < backdropEnd, ref maxPreviousIndex);
        }
        RemoveVisualsNoLongerShown();
    }

    private void RemoveVisualsNoLongerShown()
    {
        foreach (var previous in _previousVisuals)
        {
            if (previous.LastUpdateNumber == _updateNumber)
                continue;
            previous.AddToDamage(previous.IsInBackdrop ? _backdropDamage : Damage);
            _drawnVisuals.Remove(previous.Visual);
            if (previous.Visual == _lastFadedVeil)
                _lastFadedVeil = null;
        }
    }

    /// <summary>Returns the index of the last opaque picture that fills the window, because everything behind it is hidden.</summary>
    private int FindFirstVisibleIndex(ReadOnlySpan<DrawOrder.Entry> entries)
    {
        for (var i = entries.Length - 1; i > 0; i--)
            if (HidesAllBehind(entries[i]))
                return i;
        return 0;
    }

    private bool HidesAllBehind(in DrawOrder.Entry entry)
    {
        if (entry is not { Visual: Picture picture, ClipIndex: < 0 })
            return false;
        var matrix = Renderer.GetPixelMatrix(entry.Node, _toPixels);
        if (!IsPictureLargerThan(picture, matrix, _targetArea.Width, _targetArea.Height))
            return false;
        var opaquePixels = picture.GetOpaqueAreaInPixels(matrix, GetDrawState(entry, matrix));
        return opaquePixels.Contains(SKRectI.Round(_targetArea));
    }

    private int FindLastVeilIndex(ReadOnlySpan<DrawOrder.Entry> entries)
    {
        for (var i = entries.Length - 1; i > 0; i--)
            if (IsVeil(entries[i]) && entries[i].Alpha * entries[i].Visual!.Alpha > MinVeilAlpha)
                return i;
        return 0;
    }

    private bool IsVeil(in DrawOrder.Entry entry)
    {
        if (entry is not { Visual: Picture { IsPlainRectangle: true } picture, ClipIndex: < 0 })
            return false;
        var toPixels = Renderer.GetPixelMatrix(entry.Node, _toPixels).ToSkia();
        var coveredArea = toPixels.MapRect(picture.Node.Rect.ToCanvas());
        return coveredArea.Contains(SKRect.Inflate(_targetArea, -1, -1));
    }

    /// <summary>Makes the pixels of new pictures on all cores, because a new screen shows dozens of them at once.</summary>
    private void MakePixels(ReadOnlySpan<DrawOrder.Entry> entries, Rect view)
    {
        _pixelJobs.Clear();
        foreach (ref readonly var entry in entries)
        {
            var visual = entry.Visual!;
            var usesSprites = visual is Picture { Sprite: not null } or Figure;
            if (!usesSprites || _drawnVisuals.ContainsKey(visual))
                continue;
            var matrix = Renderer.GetPixelMatrix(entry.Node, _toPixels);
            if (Renderer.IsInView(visual, view, matrix))
                _pixelJobs.AddRange(visual.GetPixelJobs(GetDrawState(entry, matrix)));
        }
        if (_pixelJobs.Count > MaxPixelJobsOnOneCore)
            Sprite.RunPixelJobs(_pixelJobs);
    }

    private static bool IsPictureLargerThan(Picture picture, in Matrix3x2 matrix, float width, float height) =>
        picture.Node.Size.X * MathF.Abs(matrix.M11) >= width - 1 && picture.Node.Size.Y * MathF.Abs(matrix.M22) >= height - 1;

    private DrawState GetDrawState(in DrawOrder.Entry entry, in Matrix3x2 matrix) =>
        new(entry.Alpha, matrix.GetLargestScale(), _targetArea.Height / Screen.Height);

    private void DetectChangesOfVisual(in DrawOrder.Entry entry, in Matrix3x2 matrix, bool isInBackdrop, ref int maxPreviousIndex)
    {
        var visual = entry.Visual!;
        var isNew = !_drawnVisuals.TryGetValue(visual, out var drawn);
        if (drawn is null)
        {
            drawn = new DrawnVisual(visual);
            _drawnVisuals[visual] = drawn;
        }
        // Particles that stay behind when their node moves are drawn relative to its exact current position.
        drawn.UpdateMatrix(matrix, exactly: isNew || visual is Particles);
        drawn.DrawState = GetDrawState(entry, drawn.Matrix);
        _fingerprint.Clear();
        visual.AddPartsToFingerprint(drawn.DrawState, _fingerprint);

        // A visual that enters or leaves the backdrop changes both pictures. Damage of the backdrop is also damage of the whole picture.
        var hasChangedPicture = drawn.IsInBackdrop != isInBackdrop;
        drawn.IsInBackdrop = isInBackdrop;
        var damage = isInBackdrop || hasChangedPicture ? _backdropDamage : Damage;

        // A visual that was behind another one and is now in front of it must be drawn again, even if it looks the same.
        var hasMovedForward = drawn.DrawOrderIndex < maxPreviousIndex;
        maxPreviousIndex = Math.Max(maxPreviousIndex, drawn.DrawOrderIndex);

        var (clipArea, clipInner, clipLook) = GetClip(entry.ClipIndex);
        var contextHash = HashCode.Combine(drawn.Matrix, entry.Alpha, clipLook);
        var movedPixels = drawn.UpdatePartsAndMeasureMovement(
            _fingerprint,
            contextHash,
            clipArea,
            damage,
            damageAllParts: hasChangedPicture || hasMovedForward
        );
        MaxMovementPixels = MathF.Max(MaxMovementPixels, movedPixels);
        drawn.ClipIndex = entry.ClipIndex;
        drawn.LastUpdateNumber = _updateNumber;
        drawn.DrawOrderIndex = _orderedVisuals.Count;
        drawn.OpaqueArea = SKRectI.Empty;
        if (visual is Picture picture && IsPictureLargerThan(picture, drawn.Matrix, Damage.TileSize, Damage.TileSize))
            drawn.OpaqueArea = SKRectI.Intersect(picture.GetOpaqueAreaInPixels(drawn.Matrix, drawn.DrawState), clipInner);
        _orderedVisuals.Add(drawn);
    }

    private void UpdateClips()
    {
        _clips.Clear();
        for (var i = 0; i < _drawOrder.ClipCount; i++)
        {
            var (clip, outerIndex) = _drawOrder.GetClip(i);
            var outer = GetClip(outerIndex);
            var matrix = Renderer.GetPixelMatrix(clip.Node, _toPixels);
            var visibleArea = matrix.ToSkia().MapRect(clip.VisibleArea.ToCanvas());
            var areaWithoutCorners = SKRectI.Empty;
            var isRotated = matrix is not { M12: 0, M21: 0 };
            if (!isRotated)
            {
                var radius = clip.Radius * matrix.GetLargestScale();
                areaWithoutCorners = Picture.ExcludeCorners(visibleArea, radius, Picture.SoftEdgePixels).RoundInwards();
            }
            _clips.Add(
                (
                    Area: SKRectI.Intersect(outer.Area, visibleArea.RoundOutwards()),
                    Inner: SKRectI.Intersect(outer.Inner, areaWithoutCorners),
                    Look: HashCode.Combine(outer.Look, matrix, clip.VisibleArea, clip.Radius)
                )
            );
        }
    }

    /// <summary>Returns the area of a clip, the part of it that has no soft or round edges, and a hash of its look.</summary>
    private (SKRectI Area, SKRectI Inner, int Look) GetClip(int index) =>
        index < 0 ? (SKRectI.Round(_targetArea), SKRectI.Round(_targetArea), 0) : _clips[index];
}
