namespace Engine;

/// <summary>
/// Methods that set an option of a tween and return the tween. Callbacks are added to earlier ones and do not replace them. The default
/// easing of a single tween is <see cref="Ease.OutQuad"/>.
/// </summary>
public static class TweenOptions
{
    extension<T>(T tween)
        where T : Tween
    {
        public T SetEase(Ease ease, float overshoot = EaseExtensions.DefaultOvershoot) =>
            tween.ApplyAndReturnTween(() => (tween.Ease, tween.Overshoot, tween.CustomEase) = (ease, overshoot, null));

        public T SetEase(KeyframeCurve curve) => tween.SetEase(t => curve.Evaluate(t * curve.EndTime));

        public T SetEase(Func<float, float> ease) => tween.ApplyAndReturnTween(() => tween.CustomEase = ease);

        /// <summary>The delay is not repeated in later rounds.</summary>
        public T SetDelay(float seconds) => tween.ApplyAndReturnTween(() => tween.DelaySeconds = seconds);

        /// <summary>Sets the number of rounds, or -1 to repeat forever. With yoyo, every second round plays backwards.</summary>
        public T SetLoops(int count, bool yoyo = false) =>
            tween.ApplyAndReturnTween(() => (tween.LoopCount, tween.IsYoyo) = (count == 0 ? 1 : count, yoyo));

        public T UseRealTime() => tween.ApplyAndReturnTween(() => tween.UsesRealTime = true);

        public T SetTarget(object target) => tween.ApplyAndReturnTween(() => tween.Target = target);

        public T OnUpdate(Action? callback) => tween.ApplyAndReturnTween(() => tween.Updated += callback);

        public T OnComplete(Action? callback) => tween.ApplyAndReturnTween(() => tween.Completed += callback);

        /// <summary>
        /// Adds a callback that always runs exactly once: after completion, when the tween is killed, or when its owner is destroyed.
        /// </summary>
        public T OnKill(Action? callback) => tween.ApplyAndReturnTween(() => tween.Killed += callback);

        private T ApplyAndReturnTween(Action change)
        {
            change();
            return tween;
        }
    }
}
