namespace Engine;

/// <summary>Settings that chain. A single tween eases <see cref="Ease.OutQuad"/> unless told otherwise; notices add up.</summary>
public static class TweenOptions
{
    extension<T>(T tween)
        where T : Tween
    {
        public T With(Ease ease, float overshoot = Eases.DefaultOvershoot) =>
            tween.Set(() => (tween.Ease, tween.Overshoot, tween.CustomEase) = (ease, overshoot, null));

        public T With(Curve curve) => tween.With(t => curve.At(t * curve.EndTime));

        public T With(Func<float, float> ease) => tween.Set(() => tween.CustomEase = ease);

        /// <summary>Waited once, not in each loop.</summary>
        public T Delay(float seconds) => tween.Set(() => tween.DelaySeconds = seconds);

        /// <summary>How many passes in all; -1 for ever. With yoyo every second one runs backwards.</summary>
        public T Loops(int count, bool yoyo = false) => tween.Set(() => (tween.LoopCount, tween.Yoyo) = (count == 0 ? 1 : count, yoyo));

        public T RealTime() => tween.Set(() => tween.InRealTime = true);

        public T Paused() => tween.Set(tween.Pause);

        /// <summary>Not killed at its end, so that it can be restarted.</summary>
        public T KeepAlive() => tween.Set(() => tween.StaysAlive = true);

        public T KnownBy(object target) => tween.Set(() => tween.Target = target);

        public T OnUpdate(Action? notice) => tween.Set(() => tween.Updated += notice);

        public T OnComplete(Action? notice) => tween.Set(() => tween.Completed += notice);

        /// <summary>Always comes, once: after completion, at a kill, or when the owner is destroyed.</summary>
        public T OnKill(Action? notice) => tween.Set(() => tween.Killed += notice);

        private T Set(Action change)
        {
            change();
            return tween;
        }
    }
}
