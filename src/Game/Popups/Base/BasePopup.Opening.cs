namespace VevazAzovaz.Popups;

public abstract partial class BasePopup
{
    public AnimationLoop? GenericPopupArrivalLoop;
    public Action? OnOpeningAnimationComplete;

    protected Sequence? ArrivalSequence;

    private float _arrivalDelay;

    public bool IsOpeningAnimationFinished { get; private set; }

    /// <summary>True for as long as the opening holds the screen's input block.</summary>
    public bool IsOpening { get; private set; }

    /// <summary>
    /// True when the popup opens itself, as a rule by <see cref="ManualPlayOpeningAnimation"/>; until then its scale is 0.
    /// </summary>
    public virtual bool ManualOpeningAnimation() => false;

    public virtual AnimationController GetAnimationController() => Node.GetOrAdd<AnimationController>();

    /// <summary>The popup starts at scale 0, so the sequence has to end at 1.</summary>
    public virtual Sequence GetOpeningAnimation() => PopupManager.GetCommonOpeningAnimation(this);

    public virtual void PlayOpeningAnimation()
    {
        Node.SetActive(true);
        DisableInput();
        DOPopupOpeningAnimation();
    }

    public void ManualPlayOpeningAnimation()
    {
        AddBackground();
        PlayOpeningAnimation();
    }

    public Sequence DOPopupOpeningAnimation()
    {
        IsOpening = true;
        ArrivalSequence = GetOpeningAnimation();
        if (_arrivalDelay > 0)
            ArrivalSequence.Delay(_arrivalDelay);
        ArrivalSequence.OnComplete(FinishOpening);
        return ArrivalSequence;
    }

    public void OpenImmediate()
    {
        Node.SetActive(true);
        Node.Scale = Vector2.One;
    }

    /// <summary>Holds the opening back; one that already runs starts again after the delay.</summary>
    public void SetArrivalDelay(float delay)
    {
        _arrivalDelay = delay;
        if (!IsOpening)
            return;
        ArrivalSequence?.Kill();
        Node.Scale = Vector2.Zero;
        DOPopupOpeningAnimation();
    }

    public Task WaitUntilOpeningAnimationFinished() => Async.Until(() => IsOpeningAnimationFinished, Life);

    public void EnableInput() => ScreenInput.Release();

    public void DisableInput() => ScreenInput.Block();

    internal void AddBackground()
    {
        if (UseBackground() && Layer is not null)
            MasterPopupScreen.PopupBackgroundManager.AddBackground(this, Layer);
    }

    /// <summary>A popup removed in the middle of its opening must not take the input with it.</summary>
    internal void AbandonOpening()
    {
        if (!IsOpening)
            return;
        IsOpening = false;
        ArrivalSequence?.Kill();
        EnableInput();
    }

    private void FinishOpening()
    {
        IsOpening = false;
        OnOpeningAnimationComplete?.Invoke();
        IsOpeningAnimationFinished = true;
        EnableInput();
    }
}
