namespace Groundwork;

/// <summary>
/// Scrolls a point or an item to the center of a scroll view. Speeds are fractions of the distance per second: at 1, any movement takes one
/// second.
/// </summary>
public static class ScrollViewExtensions
{
    extension(ScrollView scrollView)
    {
        /// <summary>The scroll position, from 0 to 1 on each axis. The left and the bottom are 0.</summary>
        public Vector2 NormalizedPosition
        {
            get => new(scrollView.NormalizedHorizontalPosition, scrollView.NormalizedVerticalPosition);
            set => (scrollView.NormalizedHorizontalPosition, scrollView.NormalizedVerticalPosition) = (value.X, value.Y);
        }

        /// <summary>
        /// Returns the scroll position at which the point, relative to the content's lower left corner, is in the center.
        /// </summary>
        public Vector2 GetScrollPositionCenteredOn(Vector2 focusPoint, bool isHorizontal)
        {
            var content = scrollView.Content;
            var position = scrollView.NormalizedPosition;
            int axis = isHorizontal ? 0 : 1;
            float viewLength = scrollView.Node.Size[axis];
            float scale = content.Scale[axis];
            float hiddenLength = content.Size[axis] * scale - viewLength;
            if (hiddenLength <= 0)
                return position;
            float viewStart = focusPoint[axis] * scale - viewLength / 2;
            position[axis] = Maths.Clamp01(viewStart / hiddenLength);
            return position;
        }

        public Vector2 GetScrollPositionCenteredOn(Node targetNode, bool isHorizontal)
        {
            // World coordinates cannot be used here, because a popup has no size in the world before its opening animation.
            var point = targetNode.Rect.Center;
            for (var node = targetNode; node is not null && node != scrollView.Content; node = node.Parent)
                point = node.Position + point * node.Scale;
            return scrollView.GetScrollPositionCenteredOn(point - scrollView.Content.Rect.Min, isHorizontal);
        }

        public void JumpToNode(Node targetNode, bool isHorizontal = false) =>
            scrollView.NormalizedPosition = scrollView.GetScrollPositionCenteredOn(targetNode, isHorizontal);

        public void JumpToTop() => scrollView.NormalizedPosition = scrollView.NormalizedPosition.WithY(1);

        public void JumpToBottom() => scrollView.NormalizedPosition = scrollView.NormalizedPosition.WithY(0);

        public Task ScrollToNode(Node targetNode, float distanceFractionPerSecond, bool isHorizontal = false, Ease ease = Ease.OutQuad) =>
            scrollView.ScrollToNormalizedPosition(
                scrollView.GetScrollPositionCenteredOn(targetNode, isHorizontal),
                distanceFractionPerSecond,
                ease
            );

        public Task ScrollToBottom(float distanceFractionPerSecond, Ease ease = Ease.OutQuad) =>
            scrollView.ScrollToNormalizedPosition(scrollView.NormalizedPosition.WithY(0), distanceFractionPerSecond, ease);

        /// <summary>
        /// Scrolls to a position in real time. Ends early if the view is destroyed or the player scrolls. <paramref name="onProgress"/> is
        /// called for every step except the last one.
        /// </summary>
        public async Task ScrollToNormalizedPosition(
            Vector2 targetPos,
            float distanceFractionPerSecond,
            Ease ease = Ease.OutQuad,
            Action<float>? onProgress = null
        )
        {
            var start = scrollView.NormalizedPosition;
            var eased = EaseFunctions.GetEaseFunction(ease) ?? (t => t);
            scrollView.StopMovement();
            float t = 0;
            while (t < 1 && distanceFractionPerSecond > 0)
            {
                if (scrollView.IsDragging || scrollView.Velocity != Vector2.Zero)
                    return;
                scrollView.NormalizedPosition = Vector2.Lerp(start, targetPos, eased(t));
                onProgress?.Invoke(t);
                await Async.WaitForNextFrame(scrollView.DestroyToken);
                t += distanceFractionPerSecond * Time.RealDeltaSeconds;
            }
            scrollView.NormalizedPosition = targetPos;
        }
    }
}

/// <summary>
/// The ease functions for movements without a tween. Unlike those of tweens, expo and elastic are not exactly 0 at the start and 1 at the
/// end, and in-out back uses the normal overshoot.
/// </summary>
public static class EaseFunctions
{
    public static Func<float, float>? GetEaseFunction(Ease ease) =>
        ease switch
        {
            _ when !Enum.IsDefined(ease) => null,
            Ease.InExpo => InExpoStartingNearZero,
            Ease.OutExpo => t => 1 - InExpoStartingNearZero(1 - t),
            Ease.InOutExpo => t => EaseInThenOut(InExpoStartingNearZero, t),
            Ease.InElastic => InElasticStartingNearZero,
            Ease.OutElastic => t => 1 - InElasticStartingNearZero(1 - t),
            Ease.InOutElastic => t => EaseInThenOut(InElasticStartingNearZero, t),
            Ease.InOutBack => t => EaseInThenOut(InBackWithNormalOvershoot, t),
            _ => t => ease.Evaluate(t),
        };

    private static float InExpoStartingNearZero(float t) => MathF.Pow(2, 10 * (t - 1));

    private static float InElasticStartingNearZero(float t) => InExpoStartingNearZero(t) * MathF.Cos((t - 1) * MathF.Tau / 0.3f);

    private static float InBackWithNormalOvershoot(float t) => Ease.InBack.Evaluate(t);

    private static float EaseInThenOut(Func<float, float> easeIn, float t) => t < 0.5f ? easeIn(2 * t) / 2 : 1 - easeIn(2 - 2 * t) / 2;
}
