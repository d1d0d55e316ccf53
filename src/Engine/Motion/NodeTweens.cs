namespace Engine;

/// <summary>The ways a node moves. Start values are read when a tween begins, not when it is made.</summary>
public static class NodeTweens
{
    extension(Node node)
    {
        /// <summary>To a place in the world.</summary>
        public Tween Move(Vector2 to, float seconds) =>
            Tween.Value(() => node.WorldPosition, at => node.WorldPosition = at, to, seconds, node);

        public Tween MoveX(float to, float seconds) =>
            Tween.Value(() => node.WorldPosition.X, x => node.WorldPosition = node.WorldPosition.WithX(x), to, seconds, node);

        public Tween MoveY(float to, float seconds) =>
            Tween.Value(() => node.WorldPosition.Y, y => node.WorldPosition = node.WorldPosition.WithY(y), to, seconds, node);

        public Tween MoveLocal(Vector2 to, float seconds) => Tween.Value(() => node.Position, at => node.Position = at, to, seconds, node);

        public Tween MoveLocalX(float to, float seconds) =>
            Tween.Value(() => node.Position.X, x => node.Position = node.Position.WithX(x), to, seconds, node);

        public Tween MoveAnchored(Vector2 to, float seconds) =>
            Tween.Value(() => node.AnchoredPosition, at => node.AnchoredPosition = at, to, seconds, node);

        public Tween MoveAnchoredX(float to, float seconds) =>
            Tween.Value(() => node.AnchoredPosition.X, x => node.AnchoredPosition = node.AnchoredPosition.WithX(x), to, seconds, node);

        public Tween MoveAnchoredY(float to, float seconds) =>
            Tween.Value(() => node.AnchoredPosition.Y, y => node.AnchoredPosition = node.AnchoredPosition.WithY(y), to, seconds, node);

        public Tween ScaleTo(float to, float seconds) => node.ScaleTo(new Vector2(to), seconds);

        public Tween ScaleTo(Vector2 to, float seconds) => Tween.Value(() => node.Scale, scale => node.Scale = scale, to, seconds, node);

        public Tween SqueezeTo(float to, float seconds) =>
            Tween.Value(() => node.Squeeze, scale => node.Squeeze = scale, to, seconds, node).RealTime();

        public Tween Resize(Vector2 sizeDelta, float seconds) =>
            Tween.Value(() => node.SizeDelta, size => node.SizeDelta = size, sizeDelta, seconds, node);

        /// <summary>By the numbers, not the short way: from 0 to 720 is two turns.</summary>
        public Tween Rotate(float degrees, float seconds) =>
            Tween.Value(() => node.Rotation, angle => node.Rotation = angle, degrees, seconds, node);

        /// <summary>In arcs of the given height to a place in the world.</summary>
        public Tween Jump(Vector2 to, float height, int jumps, float seconds) =>
            Hop(node, () => node.WorldPosition, at => node.WorldPosition = at, to, height, jumps, seconds);

        public Tween JumpLocal(Vector2 to, float height, int jumps, float seconds) =>
            Hop(node, () => node.Position, at => node.Position = at, to, height, jumps, seconds);

        /// <summary>From where it is through the points, at an even pace.</summary>
        public Tween FollowPath(IReadOnlyList<Vector2> points, float seconds, bool smooth = true, bool local = false) =>
            Tween.Of(node, target: null, seconds, () =>
            {
                var track = new MotionPath([local ? node.Position : node.WorldPosition, .. points], smooth);
                return local ? t => node.Position = track.At(t) : t => node.WorldPosition = track.At(t);
            });

        /// <summary>Out by <paramref name="punch"/> and swinging back to where it was.</summary>
        public Tween PunchScale(Vector2 punch, float seconds, int vibrato = 10, float elasticity = 1) =>
            Swing(node, () => node.Scale, scale => node.Scale = scale, seconds, t => punch * Punch(t, vibrato * seconds, elasticity));

        public Tween PunchRotation(float degrees, float seconds, int vibrato = 10, float elasticity = 1) =>
            Swing(
                node,
                () => new Vector2(node.Rotation),
                angle => node.Rotation = angle.X,
                seconds,
                t => new Vector2(degrees * Punch(t, vibrato * seconds, elasticity))
            );

        public Tween ShakePosition(Vector2 strength, float seconds, int vibrato = 10) =>
            Swing(node, () => node.Position, at => node.Position = at, seconds, t => strength * Shake(t, vibrato * seconds));

        /// <param name="fadeOut">Calming down, or as strong to the end.</param>
        public Tween ShakeScale(Vector2 strength, float seconds, int vibrato = 10, bool fadeOut = true) =>
            Swing(node, () => node.Scale, scale => node.Scale = scale, seconds, t => strength * Shake(t, vibrato * seconds, fadeOut));

        public Tween ShakeRotation(float degrees, float seconds, int vibrato = 10) => node.PunchRotation(degrees, seconds, vibrato);

        public void KillTweens(bool complete = false) => Tweens.Kill(node, complete);
    }

    private static Tween Hop(Node node, Func<Vector2> get, Action<Vector2> set, Vector2 to, float height, int jumps, float seconds) =>
        Tween
            .Of(node, target: null, seconds, () =>
            {
                var from = get();
                return t =>
                {
                    var within = t >= 1 ? 0 : t * Math.Max(1, jumps) % 1;
                    set(Vector2.Lerp(from, to, t) + new Vector2(0, 4 * height * within * (1 - within)));
                };
            })
            .With(Ease.Linear);

    private static Tween Swing(Node node, Func<Vector2> get, Action<Vector2> set, float seconds, Func<float, Vector2> offset) =>
        Tween
            .Of(node, target: null, seconds, () =>
            {
                var rest = get();
                return t => set(t >= 1 ? rest : rest + offset(t));
            })
            .With(Ease.Linear);

    // Scaled so that the first swing reaches the whole punch.
    private static float Punch(float t, float swings, float elasticity, bool fadeOut = true)
    {
        var halves = MathF.Max(1, MathF.Floor(swings) - 1);
        var wave = MathF.Sin(t * halves * MathF.PI) * (fadeOut ? MathF.Min(1, (1 - t) / (1 - 0.5f / halves)) : 1);
        return wave < 0 ? wave * elasticity : wave;
    }

    private static Vector2 Shake(float t, float swings, bool fadeOut = true) =>
        new(Punch(t, MathF.Max(3, swings), 1, fadeOut), -Punch(t, MathF.Max(3, swings) * 1.4f + 1, 1, fadeOut));
}
