using SkiaSharp;

namespace Engine;

internal sealed partial class IncrementalRenderer
{
    // Slow movements are followed in steps that are too small to be seen.
    private const float MinMovementPixels = 0.25f;

    // A complete fade counts as a movement of this many pixels.
    private const float MovementPixelsPerFade = 16;

    /// <summary>The position and look of a visual when it was last drawn.</summary>
    private sealed class DrawnVisual(Visual visual)
    {
        private Matrix3x2 _exactMatrix;
        private List<(int Look, SKRectI Area, SKRect Exact)> _parts = [],
            _previousParts = [];

        public Visual Visual => visual;
        public Matrix3x2 Matrix { get; private set; }
        public DrawState DrawState { get; set; }
        public float Alpha { get; private set; }
        public int ClipIndex { get; set; }
        public int DrawOrderIndex { get; set; }
        public int LastUpdateNumber { get; set; }
        public bool IsInBackdrop { get; set; }

        /// <summary>The area in which the visual hides everything behind it.</summary>
        public SKRectI OpaqueArea { get; set; }

        /// <summary>The bounds of all parts.</summary>
        public SKRectI Area { get; private set; }

        /// <summary>Follows a movement. Small steps are ignored until the visual stops; it is then drawn at its exact position.</summary>
        public void UpdateMatrix(in Matrix3x2 matrix, bool exactly)
        {
            if (exactly || matrix == _exactMatrix || !HasNearlySameMatrix(matrix))
                Matrix = matrix;
            _exactMatrix = matrix;
        }

        /// <param name="contextHash">A hash of the values that affect all parts.</param>
        /// <returns>How many pixels any part has moved at most.</returns>
        public float UpdatePartsAndMeasureMovement(
            VisualFingerprint look,
            int contextHash,
            SKRectI clip,
            Damage damage,
            bool damageAllParts
        )
        {
            (_previousParts, _parts) = (_parts, _previousParts);
            CollectParts(look, contextHash, clip);
            var alpha = DrawState.GroupAlpha * visual.Alpha;
            var fadeMovement = MovementPixelsPerFade * MathF.Abs(alpha - Alpha);
            Alpha = alpha;
            var partMovement = DamageChangedPartsAndMeasureMovement(damage, damageAllParts);
            return MathF.Max(fadeMovement, partMovement);
        }

        public void AddToDamage(Damage damage)
        {
            foreach (var (_, area, _) in _parts)
                damage.DamageArea(area);
        }

        private void CollectParts(VisualFingerprint look, int contextHash, SKRectI clip)
        {
            _parts.Clear();
            Area = SKRectI.Empty;
            var toPixels = Matrix.ToSkia();
            foreach (var (lookNumber, reach) in look.Parts)
            {
                var exactArea = toPixels.MapRect(reach);
                var area = SKRectI.Intersect(exactArea.RoundOutwards(), clip);
                if (area.Width <= 0 || area.Height <= 0)
                    continue;
                Area = _parts.Count == 0 ? area : SKRectI.Union(Area, area);
                _parts.Add((HashCode.Combine(lookNumber, contextHash), area, exactArea));
            }
        }

        /// <summary>Damages the old and new areas of the parts that have changed, and returns how many pixels any part has moved at most.</summary>
        private float DamageChangedPartsAndMeasureMovement(Damage damage, bool damageAllParts)
        {
            var maxMovement = 0f;
            for (var i = 0; i < Math.Max(_parts.Count, _previousParts.Count); i++)
            {
                if (i >= _previousParts.Count)
                {
                    damage.DamageArea(_parts[i].Area);
                }
                else if (i >= _parts.Count)
                {
                    damage.DamageArea(_previousParts[i].Area);
                }
                else if (damageAllParts || _parts[i] != _previousParts[i])
                {
                    damage.DamageArea(_previousParts[i].Area);
                    damage.DamageArea(_parts[i].Area);
                    maxMovement = MathF.Max(maxMovement, GetDistance(_previousParts[i].Exact, _parts[i].Exact));
                }
            }
            return maxMovement;
        }

        private static float GetDistance(SKRect from, SKRect to) =>
            MathF.Max(
                MathF.Max(MathF.Abs(to.Left - from.Left), MathF.Abs(to.Right - from.Right)),
                MathF.Max(MathF.Abs(to.Top - from.Top), MathF.Abs(to.Bottom - from.Bottom))
            );

        private bool HasNearlySameMatrix(in Matrix3x2 matrix)
        {
            var rect = visual.Node.Rect;
            var change = matrix - Matrix;
            var reach = Vector2.Max(Vector2.Abs(rect.Min), Vector2.Abs(rect.Max));
            var movementX = MathF.Abs(change.M11) * reach.X + MathF.Abs(change.M21) * reach.Y + MathF.Abs(change.M31);
            var movementY = MathF.Abs(change.M12) * reach.X + MathF.Abs(change.M22) * reach.Y + MathF.Abs(change.M32);
            return movementX < MinMovementPixels && movementY < MinMovementPixels;
        }
    }
}
