namespace RibbonRoom;

public abstract partial class BasePopup
{
    public Action? OnOpeningAnimationComplete;

    protected Sequence? ArrivalSequence;

    private const double ReactionSeconds = 0.25;

    private InputBlock? _openingHold;
    private double _start;

    /// <summary>Until it has passed the player sees the screen as it is, without the dim.</summary>
    public float ArrivalDelay { get; private set; }

    public bool IsOpeningAnimationFinished { get; private set; }

    /// <summary>True for as long as the opening holds the input.</summary>
    public bool IsOpening { get; private set; }

    /// <summary>It is there without an opening.</summary>
    public virtual bool OpensAtOnce => false;

    public virtual void PlayOpeningSound()
    {
        if (!CameByItself)
            SoundRaiser.RaiseButtonPress();
    }

    /// <summary>True for a scene that takes the place of the screen: it fades in and out, where a card pops up and shrinks.</summary>
    public virtual bool FillsScreen => false;

    /// <summary>The popup starts at scale 0, so the sequence has to end at 1.</summary>
    public virtual Sequence GetOpeningAnimation() =>
        FillsScreen ? PopupManager.GetFullScaledOpeningAnimation(this) : PopupManager.GetCommonOpeningAnimation(this);

    public virtual void PlayOpeningAnimation()
    {
        Node.SetActive(true);
        DisableInput();
        AnimateOpening();
    }

    public Sequence AnimateOpening()
    {
        (IsOpening, _start) = (true, Time.RealNow);
        var opening = ArrivalSequence = CreateOpening();
        if (ArrivalDelay > 0)
            opening.Delay(ArrivalDelay);
        Await(PixelPreloader.Prepare(Node), opening).Forget();
        return opening
            .OnComplete(FinishOpening)
            .OnKill(() =>
            {
                // Whoever stops the opening finds the popup open.
                if (!IsOpening || ArrivalSequence != opening || IsDestroyed)
                    return;
                OpenImmediate();
                FinishOpening();
            });
    }

    public void OpenImmediate()
    {
        Node.SetActive(true);
        Node.Scale = Vector2.One;
        Node.Get<Group>()?.Alpha = 1;
        if (UseBackground() && Layer is not null)
            MasterPopupScreen.PopupBackgroundManager.Settle();
    }

    /// <summary>Holds the opening back; one that already runs starts again after the delay.</summary>
    public void SetArrivalDelay(float delay)
    {
        ArrivalDelay = delay;
        if (!IsOpening)
            return;
        var before = ArrivalSequence;
        Node.Scale = Vector2.Zero;
        AnimateOpening();
        before?.Kill();
    }

    public Task WaitUntilOpeningAnimationFinished() => Async.Until(() => IsOpeningAnimationFinished, Life);

    public void EnableInput() => _openingHold?.Dispose();

    public void DisableInput() => ScreenInput.Hold(ref _openingHold, this);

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

    /// <summary>It begins to move when all that it shows can be drawn at once. Until then the player sees the screen go dim.</summary>
    private async Task Await(Task preparation, Sequence opening)
    {
        if (preparation.IsCompleted)
            return;
        opening.Pause();
        await preparation;
        _start = Time.RealNow;
        opening.Play();
    }

    private Sequence CreateOpening()
    {
        try
        {
            return GetOpeningAnimation();
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            OpenImmediate();
            return Tween.Sequence(Node);
        }
    }

    private void FinishOpening()
    {
        IsOpening = false;
        Log.Guard(OnOpeningAnimationComplete);
        IsOpeningAnimationFinished = true;
        // Whoever opened it may know where its buttons are. At what comes by itself nobody can aim before she has seen it.
        Pointer.ForgetKept(CameByItself ? _start + ArrivalDelay + ReactionSeconds : 0);
        EnableInput();
    }
}
