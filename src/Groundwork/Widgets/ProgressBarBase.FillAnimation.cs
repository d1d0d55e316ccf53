/*
 * Moves the bar's fill to a new value with a tween and runs the glow and dust alongside it. Every
 * AnimateTo call ends in StartFillAnimation, which stores the value at once and lets
 * FilledFraction follow, so GetCurrentValue already returns the target while the bar is still
 * moving. The tween carries this bar as its target, which is how IsAnimating and EndAnimation find
 * it again.
 */
namespace Groundwork;

public abstract partial class ProgressBarBase
{
    public float Duration = 0.5f;
    public float ParticleFadeInDuration = 0.1f;
    public float ParticleFadeOutDuration = 0.3f;

    /// <summary>True if the bar starts again from the beginning when it is full.</summary>
    public bool RestartsWhenFull;

    public Picture? ProgressGlow;
    public Particles? DustParticles;

    public void AnimateToValue(int value, Options? options = null) => StartFillAnimation(value, options ?? new(), Duration);

    /// <summary>
    /// Animates the bar to a value. Returns false immediately if the bar already has that value, otherwise true when the animation has
    /// finished or was stopped.
    /// </summary>
    public Task<bool> AnimateToValueAndWait(int value, Options options) => StartFillAnimationAndWait(value, options, Duration);

    /// <summary>
    /// A negative duration stands for the Duration field, while 0 is passed on as it is.
    /// </summary>
    public Task<bool> AnimateToValueAndWait(int value, Ease ease = Ease.OutQuad, float duration = -1) =>
        StartFillAnimationAndWait(value, new() { FillEase = ease }, duration < 0 ? Duration : duration);

    public void AnimateToMax(Options? options = null) => AnimateToValue(MaxValue, options);

    public bool IsAnimating() => ActiveTweens.IsTargetAnimated(this);

    public void EndAnimation()
    {
        ActiveTweens.KillByTarget(this);
        DustParticles?.Stop();
        SetParticlesActive(false);
    }

    public void SetParticlesActive(bool enable)
    {
        ProgressGlow?.Node.SetActive(enable);
        DustParticles?.Node.SetActive(enable);
    }

    private async Task<bool> StartFillAnimationAndWait(int value, Options options, float seconds)
    {
        // Compares with the stored value and not with the visible fill, so a second call with the
        // value of a running animation returns false without waiting for it.
        if (value == _currentValue)
            return false;
        var tween = StartFillAnimation(value, options, seconds);
        if (tween != null)
            await tween.WaitForEnd(DestroyToken);
        return true;
    }

    private Tween? StartFillAnimation(int value, Options options, float seconds)
    {
        _currentValue = value;
        // For value 15 of 10 the target is 1 with StopsWhenFull and 1.5 without it.
        float target = options.StopsWhenFull ? GetClampedFractionOfMaxValue() : GetFractionOfMaxValue();
        if (options.SkipsAnimation)
        {
            FilledFraction = target;
            SetParticlesActive(false);
            // Null tells the waiting caller that there is nothing to await. The callbacks in the
            // options hang on the tween, so they do not run on this path.
            return null;
        }
        if (options.PlaysParticles)
            StartParticles();
        bool isFullAtEnd = target >= 1;
        return Tween
            .AnimateValue(() => FilledFraction, share => FilledFraction = share, target, seconds, Node, this)
            .SetEase(options.FillEase)
            .OnUpdate(options.OnAnimationUpdated)
            .OnComplete(() => FadeOutParticles(isFullAtEnd && RestartsWhenFull ? 0 : ParticleFadeOutDuration))
            .OnComplete(options.OnAnimationCompleted);
    }

    private void StartParticles()
    {
        // The nodes must be active again before the effects start, because EndAnimation or a
        // skipped animation may have switched them off.
        SetParticlesActive(true);
        ProgressGlow?.Fade(1, ParticleFadeInDuration);
        DustParticles?.Play();
    }

    private void FadeOutParticles(float seconds)
    {
        // Only fades and stops the effects. Their nodes stay active until
        // SetParticlesActive(false) is called.
        ProgressGlow?.Fade(0, seconds);
        DustParticles?.Stop();
    }

    public sealed class Options
    {
        public Action? OnAnimationCompleted;
        public Ease FillEase = Ease.OutQuad;
        public Action? OnAnimationUpdated;
        public bool StopsWhenFull;
        public bool SkipsAnimation;
        public bool PlaysParticles = true;
    }
}
