namespace Groundwork;

public abstract partial class ProgressBarBase
{
    public float Duration = 0.5f;
    public float ParticleFadeInDuration = 0.1f;
    public float ParticleFadeOutDuration = 0.3f;

    /// <summary>A bar that starts again when full drops its glow at once there.</summary>
    public bool IsProgressive;

    public Picture? ProgressGlow;
    public Particles? ProgressDust;

    public void SetFillAmount(int amount, Options? options = null) => Fill(amount, options ?? new(), Duration);

    /// <summary>False at once when the bar has that amount already; true when the fill has arrived or was stopped.</summary>
    public Task<bool> SetFillAmountAsync(int amount, Options options) => FillAndWait(amount, options, Duration);

    public Task<bool> SetFillAmountAsync(int amount, Ease ease = Ease.OutQuad, float duration = -1) =>
        FillAndWait(amount, new() { SliderEase = ease }, duration < 0 ? Duration : duration);

    public void IncreaseToMax(Options? options = null) => SetFillAmount(Max, options);

    public bool IsAnimating() => Tweens.IsRunning(this);

    public void EndAnimation()
    {
        Tweens.Kill(this);
        ProgressDust?.Stop();
        SetParticleActive(false);
    }

    public void SetParticleActive(bool enable)
    {
        ProgressGlow?.Node.SetActive(enable);
        ProgressDust?.Node.SetActive(enable);
    }

    private async Task<bool> FillAndWait(int amount, Options options, float seconds)
    {
        if (amount == _current)
            return false;
        if (Fill(amount, options, seconds) is { } tween)
            await tween.Wait(Life);
        return true;
    }

    private Tween? Fill(int amount, Options options, float seconds)
    {
        _current = amount;
        if (options.DisableAnimate)
        {
            Shown = GetCurrentFill();
            SetParticleActive(false);
            return null;
        }
        if (options.PlayParticleAnimation)
        {
            SetParticleActive(true);
            ProgressGlow?.Fade(1, ParticleFadeInDuration);
            ProgressDust?.Play();
        }
        float target = options.UseUpperBound ? GetCurrentFillWithUpperBound() : GetCurrentFill();
        return Tween
            .Value(() => Shown, share => Shown = share, target, seconds, Node, this)
            .With(options.SliderEase)
            .OnUpdate(options.UpdateCallback)
            .OnComplete(() => FadeParticles(target >= 1 && IsProgressive ? 0 : ParticleFadeOutDuration))
            .OnComplete(options.CompleteTweenCallback);
    }

    private void FadeParticles(float seconds)
    {
        ProgressGlow?.Fade(0, seconds);
        ProgressDust?.Stop();
    }

    /// <summary>How one move of the fill is played.</summary>
    public sealed class Options
    {
        public Action? CompleteTweenCallback;
        public Ease SliderEase = Ease.OutQuad;
        public Action? UpdateCallback;
        public bool UseUpperBound;
        public bool DisableAnimate;
        public bool PlayParticleAnimation = true;
    }
}
