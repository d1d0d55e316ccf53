using SkiaSharp;

namespace Engine;

internal sealed partial class IncrementalRenderer
{
    // What creeps is followed in steps that no eye can see.
    private const float StepPixels = 0.25f;

    // A fade is as plain to see as a movement of so many pixels.
    private const float FadePixels = 16;

    /// <summary>Where a visual was drawn last, and what it showed there.</summary>
    private sealed class Place(Visual visual)
    {
        private Matrix3x2 _exact;
        private List<(int Look, SKRectI Area, SKRect Exact)> _parts = [],
            _before = [];

        public Visual Visual => visual;
        public Matrix3x2 Matrix { get; private set; }
        public DrawState State { get; set; }
        public float Alpha { get; private set; }
        public int Clip { get; set; }
        public int Index { get; set; }
        public int Pass { get; set; }
        public bool IsBehind { get; set; }

        /// <summary>Hides there whatever is behind it.</summary>
        public SKRectI Cover { get; set; }

        /// <summary>Holds all parts.</summary>
        public SKRectI Area { get; private set; }

        /// <summary>What has come to rest stands exactly where it should.</summary>
        public void MoveTo(in Matrix3x2 matrix, bool atOnce)
        {
            if (atOnce || matrix == _exact || !IsNear(matrix))
                Matrix = matrix;
            _exact = matrix;
        }

        /// <param name="surroundings">A number for all that changes every part.</param>
        /// <returns>How many pixels its farthest part has moved.</returns>
        public float Renew(Look look, int surroundings, SKRectI clip, Damage damage, bool all)
        {
            (_before, _parts) = (_parts, _before);
            _parts.Clear();
            Area = SKRectI.Empty;
            var toPixels = Matrix.ToSkia();
            foreach (var (number, reach) in look.Parts)
            {
                var exact = toPixels.MapRect(reach);
                var area = SKRectI.Intersect(exact.Outwards(), clip);
                if (area.Width <= 0 || area.Height <= 0)
                    continue;
                Area = _parts.Count == 0 ? area : SKRectI.Union(Area, area);
                _parts.Add((HashCode.Combine(number, surroundings), area, exact));
            }

            var alpha = State.Alpha * visual.Alpha;
            var farthest = FadePixels * MathF.Abs(alpha - Alpha);
            Alpha = alpha;
            for (var i = 0; i < Math.Max(_parts.Count, _before.Count); i++)
            {
                if (!all && i < _parts.Count && i < _before.Count && _parts[i] == _before[i])
                    continue;
                if (i < _before.Count)
                    damage.Add(_before[i].Area);
                if (i < _parts.Count)
                    damage.Add(_parts[i].Area);
                if (i < _parts.Count && i < _before.Count)
                    farthest = MathF.Max(farthest, Distance(_before[i].Exact, _parts[i].Exact));
            }
            return farthest;
        }

        public void Leave(Damage damage)
        {
            foreach (var (_, area, _) in _parts)
                damage.Add(area);
        }

        private static float Distance(SKRect from, SKRect to) =>
            MathF.Max(
                MathF.Max(MathF.Abs(to.Left - from.Left), MathF.Abs(to.Right - from.Right)),
                MathF.Max(MathF.Abs(to.Top - from.Top), MathF.Abs(to.Bottom - from.Bottom))
            );

        private bool IsNear(in Matrix3x2 matrix)
        {
            var (rect, off) = (visual.Node.Rect, matrix - Matrix);
            var reach = Vector2.Max(Vector2.Abs(rect.Min), Vector2.Abs(rect.Max));
            return MathF.Abs(off.M11) * reach.X + MathF.Abs(off.M21) * reach.Y + MathF.Abs(off.M31) < StepPixels
                && MathF.Abs(off.M12) * reach.X + MathF.Abs(off.M22) * reach.Y + MathF.Abs(off.M32) < StepPixels;
        }
    }
}
