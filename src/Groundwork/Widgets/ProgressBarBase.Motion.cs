/*
 * Tweens ShownShare towards the share that belongs to a new amount and accompanies the movement
 * with a glow and dust. The public methods differ only in how they choose the amount, the options
 * and the seconds, and all of them lead to StartFill. It returns the tween, which StartFillAndWait
 * awaits and AnimateToValue ignores. Tweens are registered under this bar, so that EndAnimation
 * can kill them and IsAnimating can look for them.
 */
namespace Groundwork;

public abstract partial class ProgressBarBase
{
    public float Duration = 0.5f;
    public float ParticleFadeInDuration = 0.1f;
    public float ParticleFadeOutDuration = 0.3f;

    /// <summary>True if the bar starts again from the beginning when it is full. Its glow then disappears without a fade.</summary>
    public bool RestartsWhenFull;

    public Picture? ProgressGlow;
    public Particles? ProgressDust;

    public void AnimateToValue(int amount, Options? options = null) => StartFill(amount, options ?? new(), Duration);

    /// <summary>
    /// Animates the bar to a value. Returns false immediately if the bar already has that value. Otherwise returns true when the animation
    /// has finished or was stopped.
    /// </summary>
    public Task<bool> AnimateToValueAndWait(int amount, Options options) => StartFillAndWait(amount, options, Duration);

    /// <summary>
    /// The default of -1 selects the Duration field, since a field cannot be a default argument.
    /// </summary>
    public Task<bool> AnimateToValueAndWait(int amount, Ease ease = Ease.OutQuad, float duration = -1) =>
        StartFillAndWait(amount, new() { FillEase = ease }, duration < 0 ? Duration : duration);

    public void AnimateToMax(Options? options = null) => AnimateToValue(Max, options);

    public bool IsAnimating() => Tweens.HasRunningTween(this);

    public void EndAnimation()
    {
        // The tween goes first, so that it no longer drives the bar when the effects are switched
        // off.
        Tweens.Kill(this);
        ProgressDust?.Stop();
        SetParticleActive(false);
    }

    public void SetParticleActive(bool enable)
    {
        ProgressGlow?.Node.SetActive(enable);
        ProgressDust?.Node.SetActive(enable);
    }

    private async Task<bool> StartFillAndWait(int amount, Options options, float seconds)
    {
        // This check must come before StartFill, which overwrites _current and would make the two
        // always equal.
        if (amount == _current)
            return false;
        var tween = StartFill(amount, options, seconds);
        // The tween is null if the options skip the animation. The method then returns true
        // without waiting.
        if (tween != null)
            await tween.WaitForEnd(DestroyToken);
        return true;
    }

    private Tween? StartFill(int amount, Options options, float seconds)
    {
        _current = amount;
        if (options.SkipsAnimation)
        {
            ShownShare = GetFillShare();
            SetParticleActive(false);
            return null;
        }
        if (options.PlaysParticles)
        {
            // Activation comes before the fade and Play, because an earlier EndAnimation leaves
            // both nodes inactive.
            SetParticleActive(true);
            ProgressGlow?.Fade(1, ParticleFadeInDuration);
            ProgressDust?.Play();
        }
        float target = options.StopsAtFull ? GetClampedFillShare() : GetFillShare();
        // Decided when the animation starts and captured by the completion callback. A target of 1
        // or more together with RestartsWhenFull gives a fade of 0 seconds, otherwise
        // ParticleFadeOutDuration applies.
        bool isFullAtEnd = target >= 1;
        return Tween
            .AnimateValue(() => ShownShare, share => ShownShare = share, target, seconds, Node, this)
            .SetEase(options.FillEase)
            .OnUpdate(options.UpdateCallback)
            .OnComplete(() => FadeParticles(isFullAtEnd && RestartsWhenFull ? 0 : ParticleFadeOutDuration))
            .OnComplete(options.CompleteCallback);
    }

    private void FadeParticles(float seconds)
    {
        ProgressGlow?.Fade(0, seconds);
        ProgressDust?.Stop();
    }

    /// <summary>The options for one animation of the bar.</summary>
    public sealed class Options
    {
        public Action? CompleteCallback;
        public Ease FillEase = Ease.OutQuad;
        public Action? UpdateCallback;
        public bool StopsAtFull;
        public bool SkipsAnimation;
        public bool PlaysParticles = true;
    }
}
