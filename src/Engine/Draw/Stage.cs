/*
 * Keeps what was last laid out and compares the scene with it, visual by visual, so that only what
 * touches the damage is drawn again. LayOut has to run before Draw: it walks the visuals from back
 * to front, gives each one in view a Place that lasts from call to call, and adds the old and new
 * areas of whatever changed to Damage. Draw then follows the same order. Clips are worked out
 * before the visuals, because the area and look of a place depend on its clip.
 */
using SkiaSharp;

namespace Engine;

/// <summary>The scene as a window shows it: laid out anew in each frame, but drawn only where something has changed.</summary>
internal sealed class Stage
{
    // What creeps is followed in steps that no eye can see.
    private const float StepPixels = 0.25f;

    private readonly DrawOrder _order = new();
    private readonly Dictionary<Visual, Place> _places = [];
    private readonly List<(SKRectI Area, int Look)> _clips = [];
    private List<Place> _shown = [],
        _before = [];
    private SKRect _target;
    private Matrix3x2 _toPixels;
    private int _pass;

    public Damage Damage { get; } = new();

    /// <summary>Finds what has changed since the last call, for a picture of which the scene fills the target.</summary>
    public void LayOut(SKSizeI size, SKRect target)
    {
        Damage.Size = size;
        // The target shapes the matrices and outermost clips of the whole scene. It is empty
        // before the first call, so the first real target damages everything.
        if (_target != target)
            Damage.AddAll();
        _target = target;

        // A picture that is needed finer changes the look of all who share it.
        int refined;
        do
        {
            // The count is read before the round. If it goes from 7 to 8 meanwhile, visuals laid
            // out earlier in the round may have an outdated look, so another round follows; 8 and
            // again 8 ends it.
            refined = Sprite.TimesRefined;
            LayOut();
        } while (refined != Sprite.TimesRefined);
    }

    /// <summary>Draws what touches the damage.</summary>
    public void Draw(SKCanvas canvas)
    {
        var unclipped = canvas.Save();
        canvas.ClipRect(_target);
        // This wipes all that the canvas lets through, yet only places that touch the damage are
        // drawn again. The canvas must therefore end up clipped to the damage, or untouched
        // visuals would vanish.
        canvas.Clear(Renderer.Backdrop);
        var within = canvas.DeviceClipBounds;
        var clip = -1;
        var inTarget = canvas.Save();
        foreach (var place in _shown)
        {
            if (!place.Area.IntersectsWith(within) || !Damage.Touches(place.Area))
                continue;
            if (place.Clip != clip)
            {
                // Clips can only shrink, so the old ones are dropped by going back to the bare
                // target. The new Save has the same depth as before, which keeps inTarget valid
                // for the next change.
                canvas.RestoreToCount(inTarget);
                canvas.Save();
                Renderer.ApplyClips(canvas, _order, clip = place.Clip, _toPixels);
            }
            canvas.SetMatrix(place.Matrix.ToSkia());
            place.Visual.Draw(canvas, place.State);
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

        var highest = -1;
        foreach (ref readonly var entry in entries)
        {
            var matrix = Renderer.ToPixels(entry.Node, _toPixels);
            if (Renderer.IsInView(entry, view, matrix))
                LayOut(entry, matrix, ref highest);
        }
        // Places not reached in this round have left the scene or the view. Their last area must
        // be drawn over.
        foreach (var gone in _before)
            if (gone.Pass != _pass)
            {
                Damage.Add(gone.Area);
                _places.Remove(gone.Visual);
            }
    }

    private void LayOut(in DrawOrder.Entry entry, in Matrix3x2 matrix, ref int highest)
    {
        var visual = entry.Visual!;
        var isNew = !_places.TryGetValue(visual, out var place);
        place ??= _places[visual] = new Place(visual);
        place.MoveTo(matrix, atOnce: isNew);
        place.State = new DrawState(entry.Alpha, place.Matrix.LargestScale(), _target.Height / Screen.Height);

        var look = visual.Look(place.State, out var reach);
        var (clipArea, clipLook) = entry.Clip < 0 ? (SKRectI.Round(_target), 0) : _clips[entry.Clip];
        // A visual with nothing to draw gets an empty area but keeps its index in the order.
        var area = SKRectI.Intersect(reach.IsEmpty ? default : place.Matrix.ToSkia().MapRect(reach).Outwards(), clipArea);
        var whole = HashCode.Combine(look, place.Matrix, entry.Alpha, clipLook, area);

        // Whoever was behind one that now lies before it has changed places with it.
        var isSame = !isNew && look is not null && whole == place.Look && place.Index >= highest;
        // The highest former index so far. If A, B, C (0, 1, 2) become C, A, B, then C raises it
        // to 2, and A and B, now in front of C, count as changed.
        highest = Math.Max(highest, isNew ? -1 : place.Index);
        if (!isSame)
        {
            Damage.Add(place.Area);
            Damage.Add(area);
        }
        (place.Look, place.Area, place.Clip, place.Pass, place.Index) = (whole, area, entry.Clip, _pass, _shown.Count);
        _shown.Add(place);
    }

    private void LayOutClips()
    {
        _clips.Clear();
        for (var i = 0; i < _order.ClipCount; i++)
        {
            // An outer clip must come earlier in the order than those inside it, because its
            // finished area and look are read here.
            var (clip, outer) = _order.ClipAt(i);
            var matrix = Renderer.ToPixels(clip.Node, _toPixels);
            var (area, look) = outer < 0 ? (SKRectI.Round(_target), 0) : _clips[outer];
            _clips.Add(
                (
                    SKRectI.Intersect(area, matrix.ToSkia().MapRect(clip.Area.ToCanvas()).Outwards()),
                    HashCode.Combine(look, matrix, clip.Area, clip.Radius)
                )
            );
        }
    }

    private sealed class Place(Visual visual)
    {
        private Matrix3x2 _exact;

        public Visual Visual => visual;
        public Matrix3x2 Matrix { get; private set; }
        public DrawState State { get; set; }
        public SKRectI Area { get; set; }
        public int Look { get; set; }
        public int Clip { get; set; }
        public int Index { get; set; }
        public int Pass { get; set; }

        /// <summary>What has come to rest stands exactly where it should.</summary>
        public void MoveTo(in Matrix3x2 matrix, bool atOnce)
        {
            // Small moves leave Matrix as it is, so the hash stays the same. At 0.1 pixels a frame
            // it follows on the third frame; the same matrix twice means rest, and is taken
            // exactly.
            if (atOnce || matrix == _exact || !IsNear(matrix))
                Matrix = matrix;
            _exact = matrix;
        }

        private bool IsNear(in Matrix3x2 matrix)
        {
            var (rect, off) = (visual.Node.Rect, matrix - Matrix);
            // The farthest node coordinates on each axis limit how far any point of the node can
            // shift. With a reach of 50, a change in scale of 0.004 shifts it by 0.2 pixels, which
            // is still near.
            var reach = Vector2.Max(Vector2.Abs(rect.Min), Vector2.Abs(rect.Max));
            return MathF.Abs(off.M11) * reach.X + MathF.Abs(off.M21) * reach.Y + MathF.Abs(off.M31) < StepPixels
                && MathF.Abs(off.M12) * reach.X + MathF.Abs(off.M22) * reach.Y + MathF.Abs(off.M32) < StepPixels;
        }
    }
}
