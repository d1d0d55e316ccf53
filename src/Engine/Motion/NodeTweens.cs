/*
 * Builds tweens that read and write one property of a node through a pair of delegates, with the
 * node as owner. Plain moves, scales and rotations go to Tween.AnimateValue. Jumps, paths, punches
 * and shakes go to Tween.Create with a function that captures the start state when the tween
 * starts and returns the action for each progress. Punches and shakes share one swing formula and
 * end at the value they started from.
 */
namespace Engine;

/// <summary>Animations of a node. Start values are read when a tween starts, not when it is created.</summary>
public static class NodeTweens
{
    extension(Node node)
    {
        /// <summary>Moves the node to a position in the world.</summary>
        public Tween Move(Vector2 to, float seconds) =>
            Tween.AnimateValue(() => node.WorldPosition, at => node.WorldPosition = at, to, seconds, node);

        // The setter reads the current position again and replaces only X, so a tween of Y can run
        // at the same time.
        public Tween MoveX(float to, float seconds) =>
            Tween.AnimateValue(() => node.WorldPosition.X, x => node.WorldPosition = node.WorldPosition.WithX(x), to, seconds, node);

        public Tween MoveY(float to, float seconds) =>
            Tween.AnimateValue(() => node.WorldPosition.Y, y => node.WorldPosition = node.WorldPosition.WithY(y), to, seconds, node);

        public Tween MoveLocal(Vector2 to, float seconds) =>
            Tween.AnimateValue(() => node.Position, at => node.Position = at, to, seconds, node);

        public Tween MoveLocalX(float to, float seconds) =>
            Tween.AnimateValue(() => node.Position.X, x => node.Position = node.Position.WithX(x), to, seconds, node);

        public Tween MoveToAnchoredPosition(Vector2 to, float seconds) =>
            Tween.AnimateValue(() => node.AnchoredPosition, at => node.AnchoredPosition = at, to, seconds, node);

        public Tween MoveToAnchoredX(float to, float seconds) =>
            Tween.AnimateValue(
                () => node.AnchoredPosition.X,
                x => node.AnchoredPosition = node.AnchoredPosition.WithX(x),
                to,
                seconds,
                node
            );

        public Tween MoveToAnchoredY(float to, float seconds) =>
            Tween.AnimateValue(
                () => node.AnchoredPosition.Y,
                y => node.AnchoredPosition = node.AnchoredPosition.WithY(y),
                to,
                seconds,
                node
            );

        public Tween ScaleTo(float to, float seconds) => node.ScaleTo(new Vector2(to), seconds);

        public Tween ScaleTo(Vector2 to, float seconds) =>
            Tween.AnimateValue(() => node.Scale, scale => node.Scale = scale, to, seconds, node);

        // PressScale is animated instead of Scale, so this does not overwrite a running ScaleTo.
        public Tween AnimatePressScale(float to, float seconds) =>
            Tween.AnimateValue(() => node.PressScale, scale => node.PressScale = scale, to, seconds, node).UseRealTime();

        public Tween AnimateSizeDelta(Vector2 to, float seconds) =>
            Tween.AnimateValue(() => node.SizeRelativeToAnchors, size => node.SizeRelativeToAnchors = size, to, seconds, node);

        /// <summary>Rotates the node to an angle. It does not take the shortest way: from 0 to 720 degrees is two full rotations.</summary>
        public Tween RotateTo(float degrees, float seconds) =>
            Tween.AnimateValue(() => node.Rotation, angle => node.Rotation = angle, degrees, seconds, node);

        public Tween Jump(Vector2 to, float height, int jumps, float seconds) =>
            CreateJump(node, () => node.WorldPosition, at => node.WorldPosition = at, to, height, jumps, seconds);

        public Tween JumpLocal(Vector2 to, float height, int jumps, float seconds) =>
            CreateJump(node, () => node.Position, at => node.Position = at, to, height, jumps, seconds);

        public Tween FollowPath(IReadOnlyList<Vector2> points, float seconds, bool smooth = true, bool local = false) =>
            Tween.Create(node, target: null, seconds, () =>
            {
                // The path starts where the node is when the tween starts, so the given points
                // need not include that place. They are also read only then, so changes to the
                // list before the start still count.
                var track = new MotionPath([local ? node.Position : node.WorldPosition, .. points], smooth);
                return local
                    ? t => node.Position = track.GetPositionAtProgress(t)
                    : t => node.WorldPosition = track.GetPositionAtProgress(t);
            });

        // An elasticity of 0 removes the swings against the direction of the strength, and 1 makes
        // them as strong as the others.
        public Tween PunchScale(Vector2 strength, float seconds, int swingsPerSecond = 10, float elasticity = 1) =>
            CreateTweenAroundStartValue(
                node,
                () => node.Scale,
                scale => node.Scale = scale,
                seconds,
                t => strength * GetPunchOffset(t, swingsPerSecond * seconds, elasticity)
            );

        // The angle travels in a Vector2 to share the helper, and only X is read back.
        public Tween PunchRotation(float degrees, float seconds, int swingsPerSecond = 10, float elasticity = 1) =>
            CreateTweenAroundStartValue(
                node,
                () => new Vector2(node.Rotation),
                angle => node.Rotation = angle.X,
                seconds,
                t => new Vector2(degrees * GetPunchOffset(t, swingsPerSecond * seconds, elasticity))
            );

        public Tween ShakePosition(Vector2 strength, float seconds, int swingsPerSecond = 10) =>
            CreateTweenAroundStartValue(
                node,
                () => node.Position,
                at => node.Position = at,
                seconds,
                t => strength * GetShakeOffset(t, swingsPerSecond * seconds)
            );

        /// <param name="fadeOut">True if the movement becomes weaker, false if it stays equally strong.</param>
        public Tween ShakeScale(Vector2 strength, float seconds, int swingsPerSecond = 10, bool fadeOut = true) =>
            CreateTweenAroundStartValue(
                node,
                () => node.Scale,
                scale => node.Scale = scale,
                seconds,
                t => strength * GetShakeOffset(t, swingsPerSecond * seconds, fadeOut)
            );

        // Tweens inside a sequence are not reached, because the search by target skips them.
        public void KillTweens(bool complete = false) => ActiveTweens.KillByTarget(node, complete);
    }

    private static Tween CreateJump(
        Node node,
        Func<Vector2> get,
        Action<Vector2> set,
        Vector2 to,
        float height,
        int jumps,
        float seconds
    ) =>
        Tween
            .Create(node, target: null, seconds, () =>
            {
                var from = get();
                return t =>
                {
                    // With two jumps, t = 0.25 gives 0.5, the top of the first jump, and t = 0.5
                    // gives 0, the landing between them. At the end it is set to 0 so that the
                    // node lands exactly on the target. A count below 1 is treated as one jump.
                    var jumpProgress = t >= 1 ? 0 : t * Math.Max(1, jumps) % 1;
                    // The parabola is 0 at both ends of a jump and reaches the full height in the
                    // middle, where 4 * 0.5 * 0.5 = 1.
                    var currentHeight = 4 * height * jumpProgress * (1 - jumpProgress);
                    set(Vector2.Lerp(from, to, t) + new Vector2(0, currentHeight));
                };
            })
            .SetEase(Ease.Linear);

    /// <summary>
    /// The easing is linear because the offset function shapes the movement over time itself. The
    /// default OutQuad would squeeze the first swings together and stretch the last ones.
    /// </summary>
    private static Tween CreateTweenAroundStartValue(
        Node node,
        Func<Vector2> get,
        Action<Vector2> set,
        float seconds,
        Func<float, Vector2> offset
    ) =>
        Tween
            .Create(node, target: null, seconds, () =>
            {
                // Each update writes the start value plus an offset, so other changes to the same
                // property during the tween are overwritten. The last update writes the start
                // value alone, which leaves no rounding error behind.
                var rest = get();
                return t => set(t >= 1 ? rest : rest + offset(t));
            })
            .SetEase(Ease.Linear);

    // Returns the offset of a swing. It is scaled so that the first swing reaches the full strength.
    private static float GetPunchOffset(float t, float swingCount, float elasticity, bool fadeOut = true)
    {
        // A whole number of half swings makes the sine return to 0 at t = 1. For 10 swings per
        // second over 0.5 seconds, the count is 5 and this gives 4.
        var halfSwings = MathF.Max(1, MathF.Floor(swingCount) - 1);
        // With 4 half swings, the first peak is at t = 0.125, where 0.875 / 0.875 gives full
        // strength. The next, at 0.375, has 0.625 / 0.875, about 0.71. The limit of 1 applies
        // before the first peak.
        var strength = fadeOut ? MathF.Min(1, (1 - t) / (1 - 0.5f / halfSwings)) : 1;
        var offset = MathF.Sin(t * halfSwings * MathF.PI) * strength;
        return offset < 0 ? offset * elasticity : offset;
    }

    /// <summary>
    /// X and Y swing at different rates and start in opposite directions, so the node does not just
    /// move along a line. The minimum of 3 keeps short shakes visible: X then makes 2 half swings
    /// and Y makes 4, from 3 * 1.4 + 1 = 5.2.
    /// </summary>
    private static Vector2 GetShakeOffset(float t, float swingCount, bool fadeOut = true) =>
        new(GetPunchOffset(t, MathF.Max(3, swingCount), 1, fadeOut), -GetPunchOffset(t, MathF.Max(3, swingCount) * 1.4f + 1, 1, fadeOut));
}
