namespace Engine;

/// <summary>Settings that chain. A single tween eases <see cref="Ease.OutQuad"/> unless told otherwise; notices add up.</summary>
public static class TweenOptions
{
    extension<T>(T tween)
        where T : Tween
    {
        public T SetEase(Ease ease, float overshoot = EaseExtensions.DefaultOvershoot) =>
            tween.ApplySetting(() => (tween.Ease, tween.Overshoot, tween.CustomEase) = (ease, overshoot, null));

        public T SetEase(Curve curve) => tween.SetEase(t => curve.Evaluate(t * curve.EndTime));

        public T SetEase(Func<float, float> ease) => tween.ApplySetting(() => tween.CustomEase = ease);

        /// <summary>Waited once, not in each loop.</summary>
        public T SetDelay(float seconds) => tween.ApplySetting(() => tween.DelaySeconds = seconds);

        /// <summary>How many passes in all; -1 for ever. With yoyo every second one runs backwards.</summary>
        public T SetLoops(int count, bool yoyo = false) =>
            tween.ApplySetting(() => (tween.LoopCount, tween.Yoyo) = (count == 0 ? 1 : count, yoyo));

        public T UseRealTime() => tween.ApplySetting(() => tween.UsesRealTime = true);

        public T StartPaused() => tween.ApplySetting(tween.Pause);

        /// <summary>Not killed at its end, so that it can be restarted.</summary>
        public T KeepForRestart() => tween.ApplySetting(() => tween.CanRestart = true);

        public T SetTarget(object target) => tween.ApplySetting(() => tween.Target = target);

        public T OnUpdate(Action? callback) => tween.ApplySetting(() => tween.Updated += callback);

        public T OnComplete(Action? callback) => tween.ApplySetting(() => tween.Completed += callback);

        /// <summary>Always comes, once: after completion, at a kill, or when the owner is destroyed.</summary>
        public T OnKill(Action? callback) => tween.ApplySetting(() => tween.Killed += callback);

        private T ApplySetting(Action change)
        {
            change();
            return tween;
        }
    }
}
