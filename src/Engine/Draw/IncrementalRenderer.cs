using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>The scene as a window shows it: laid out anew in each frame, but drawn only where something has changed.</summary>
internal sealed partial class IncrementalRenderer
{
    private const int FewPictures = 4;
    private const float VeiledFrom = 0.6f;

    private readonly DrawOrder _order = new();
    private readonly Look _look = new();
    private readonly Dictionary<Visual, Place> _places = [];
    private readonly List<(SKRectI Area, SKRectI Inner, int Look)> _clips = [];
    private readonly List<(Sprite Sprite, Action Make)> _new = [];
    private List<Place> _shown = [],
        _before = [];
    private SKRect _target;
    private Matrix3x2 _toPixels;
    private int _pass;

    public IncrementalRenderer() => _behind = new(Damage);

    public Damage Damage { get; } = new();

    /// <summary>How many pixels anything has moved at most since the last call; fades count as well.</summary>
    public float Movement { get; private set; }

    /// <summary>Finds what has changed since the last call, for a picture of which the scene fills the target.</summary>
    public void LayOut(SKSizeI size, SKRect target)
    {
        Damage.Size = _behind.Size = size;
        if (_target != target)
            Forget();
        _target = target;

        Movement = 0;
        // A picture that is needed finer changes the look of all who share it.
        int refined;
        do
        {
            refined = Sprite.TimesRefined;
            LayOut();
        } while (refined != Sprite.TimesRefined);
        PixelPreloader.Work(_toPixels, target.Height / Screen.Height);
    }

    /// <summary>Has the next frame drawn whole.</summary>
    public void Forget() => _behind.AddAll();

    /// <summary>Draws what touches the damage.</summary>
    /// <param name="canvas">Of the size that was laid out.</param>
    /// <param name="evenHidden">Also what lies behind opaque pictures, to see that it makes no difference.</param>
    public void Draw(SKCanvas canvas, bool evenHidden = false)
    {
        using var backdrop = evenHidden ? null : DrawBackdrop();
        Draw(canvas, Damage, backdrop is null ? 0 : PlacesBehind, _shown.Count, backdrop, evenHidden);
    }

    private void Draw(SKCanvas canvas, Damage damage, int from, int to, SKImage? backdrop, bool evenHidden = false)
    {
        var unclipped = canvas.Save();
        canvas.ClipRect(_target);
        canvas.Clear(Renderer.Backdrop);
        if (backdrop is not null)
            canvas.DrawImage(backdrop, 0, 0, SKSamplingOptions.Default);
        var within = canvas.DeviceClipBounds;
        damage.ClearCovers();
        var places = CollectionsMarshal.AsSpan(_shown)[from..to];
        foreach (var place in places)
            if (!place.Cover.IsEmpty && !evenHidden)
                damage.Cover(place.Cover, place.Index);
        var clip = -1;
        var inTarget = canvas.Save();
        foreach (var place in places)
        {
            if (!place.Area.IntersectsWith(within) || damage.Sight(place.Area, place.Index) is not { Width: > 0 } sight)
                continue;
            if (place.Clip != clip)
            {
                canvas.RestoreToCount(inTarget);
                canvas.Save();
                Renderer.ApplyClips(canvas, _order, clip = place.Clip, _toPixels);
            }
            var isCut = !sight.Contains(place.Area);
            if (isCut)
            {
                canvas.Save();
                canvas.ResetMatrix();
                canvas.ClipRect(sight);
            }
            canvas.SetMatrix(place.Matrix.ToSkia());
            place.Visual.Draw(canvas, place.State);
            if (isCut)
                canvas.Restore();
        }
        canvas.RestoreToCount(unclipped);
    }

    /// <summary>What is drawn on a pixel, from back to front.</summary>
    public IEnumerable<Visual> At(int x, int y) => _shown.Where(place => place.Area.Contains(x, y)).Select(place => place.Visual);

    private void LayOut()
    {
        _pass++;
        (_before, _shown) = (_shown, _before);
        _shown.Clear();
        var view = Camera.CurrentView;
        _toPixels = Renderer.ToPixels(view, _target);
        var entries = _order.Collect(Node.Root, forPointer: false);
        LayOutClips();
        entries = entries[FirstInSight(entries)..];
        MakePixels(entries, view);

        var (highest, veil, backdrop) = (-1, LastVeil(entries), Shown is null ? 0 : BackdropOf(entries));
        _hasBackdrop = backdrop > 0;
        for (var i = 0; i < entries.Length; i++)
        {
            ref readonly var entry = ref entries[i];
            entry.Visual!.IsVeiled = i < veil;
            var matrix = Renderer.ToPixels(entry.Node, _toPixels);
            if (Renderer.IsInView(entry.Visual!, view, matrix))
                LayOut(entry, matrix, !_hasBackdrop || i < backdrop, ref highest);
        }
        foreach (var gone in _before)
            if (gone.Pass != _pass)
            {
                gone.Leave(gone.IsBehind ? _behind : Damage);
                _places.Remove(gone.Visual);
                if (gone.Visual == _veil)
                    _veil = null;
            }
    }

    /// <summary>Nothing can be seen of what lies behind an opaque picture that fills the window.</summary>
    private int FirstInSight(ReadOnlySpan<DrawOrder.Entry> entries)
    {
        for (var i = entries.Length - 1; i > 0; i--)
            if (
                entries[i] is { Visual: Picture picture, Clip: < 0 }
                && Renderer.ToPixels(entries[i].Node, _toPixels) is var matrix
                && IsLarge(picture, matrix, _target.Width, _target.Height)
                && picture.CoverInPixels(matrix, StateOf(entries[i], matrix)).Contains(SKRectI.Round(_target))
            )
                return i;
        return 0;
    }

    private int LastVeil(ReadOnlySpan<DrawOrder.Entry> entries)
    {
        for (var i = entries.Length - 1; i > 0; i--)
            if (IsVeil(entries[i]) && entries[i].Alpha * entries[i].Visual!.Alpha > VeiledFrom)
                return i;
        return 0;
    }

    private bool IsVeil(in DrawOrder.Entry entry) =>
        entry is { Visual: Picture { IsPlain: true } picture, Clip: < 0 }
        && Renderer
            .ToPixels(entry.Node, _toPixels)
            .ToSkia()
            .MapRect(picture.Node.Rect.ToCanvas())
            .Contains(SKRect.Inflate(_target, -1, -1));

    /// <summary>A new screen brings dozens of pictures at once. All cores make their pixels.</summary>
    private void MakePixels(ReadOnlySpan<DrawOrder.Entry> entries, Rect view)
    {
        _new.Clear();
        foreach (ref readonly var entry in entries)
            if (entry.Visual is Picture { Sprite: not null } or Figure && !_places.ContainsKey(entry.Visual))
            {
                var matrix = Renderer.ToPixels(entry.Node, _toPixels);
                if (Renderer.IsInView(entry.Visual!, view, matrix))
                    _new.AddRange(entry.Visual.PixelMakers(StateOf(entry, matrix)));
            }
        if (_new.Count > FewPictures)
            Sprite.MakeNow(_new);
    }

    private static bool IsLarge(Picture picture, in Matrix3x2 matrix, float width, float height) =>
        picture.Node.Size.X * MathF.Abs(matrix.M11) >= width - 1 && picture.Node.Size.Y * MathF.Abs(matrix.M22) >= height - 1;

    private DrawState StateOf(in DrawOrder.Entry entry, in Matrix3x2 matrix) =>
        new(entry.Alpha, matrix.LargestScale(), _target.Height / Screen.Height);

    private void LayOut(in DrawOrder.Entry entry, in Matrix3x2 matrix, bool isBehind, ref int highest)
    {
        var visual = entry.Visual!;
        var isNew = !_places.TryGetValue(visual, out var place);
        place ??= _places[visual] = new Place(visual);
        // Particles that are left behind reckon with where their node is now.
        place.MoveTo(matrix, atOnce: isNew || visual is Particles);
        place.State = StateOf(entry, place.Matrix);
        _look.Clear();
        visual.Describe(place.State, _look);

        // Whoever was behind one that now lies before it has changed places with it.
        var (clipArea, clipInner, clipLook) = ClipAt(entry.Clip);
        var damage = DamageOf(place, isBehind, out var hasCrossed);
        var moved = place.Renew(
            _look,
            HashCode.Combine(place.Matrix, entry.Alpha, clipLook),
            clipArea,
            damage,
            all: hasCrossed || place.Index < highest
        );
        Movement = MathF.Max(Movement, moved);
        highest = Math.Max(highest, place.Index);
        (place.Clip, place.Pass, place.Index) = (entry.Clip, _pass, _shown.Count);
        place.Cover =
            visual is Picture picture && IsLarge(picture, place.Matrix, Damage.TileSide, Damage.TileSide)
                ? SKRectI.Intersect(picture.CoverInPixels(place.Matrix, place.State), clipInner)
                : SKRectI.Empty;
        _shown.Add(place);
    }

    private void LayOutClips()
    {
        _clips.Clear();
        for (var i = 0; i < _order.ClipCount; i++)
        {
            var (clip, outer) = _order.ClipAt(i);
            var matrix = Renderer.ToPixels(clip.Node, _toPixels);
            var (area, inner, look) = ClipAt(outer);
            var shown = matrix.ToSkia().MapRect(clip.Area.ToCanvas());
            var uncut = matrix is { M12: 0, M21: 0 }
                ? Picture.WithoutCorners(shown, clip.Radius * matrix.LargestScale(), Picture.SoftPixels).Inwards()
                : SKRectI.Empty;
            _clips.Add(
                (
                    SKRectI.Intersect(area, shown.Outwards()),
                    SKRectI.Intersect(inner, uncut),
                    HashCode.Combine(look, matrix, clip.Area, clip.Radius)
                )
            );
        }
    }

    /// <summary>Its reach, the pixels in which it hides nothing, and a number for its look.</summary>
    private (SKRectI Area, SKRectI Inner, int Look) ClipAt(int index) =>
        index < 0 ? (SKRectI.Round(_target), SKRectI.Round(_target), 0) : _clips[index];
}
