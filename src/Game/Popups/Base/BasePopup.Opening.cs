namespace RibbonRoom;

public abstract partial class BasePopup
{
    public Action? OpeningFinished;

    protected Sequence? OpeningSequence;

    private const double MinReactionSeconds = 0.25;

    private InputBlock? _openingInputBlock;
    private double _openingStartTime;

    /// <summary>Until it has passed the player sees the screen as it is, without the dim.</summary>
    public float OpeningDelaySeconds { get; private set; }

    public bool IsOpeningAnimationFinished { get; private set; }

    /// <summary>True for as long as the opening holds the input.</summary>
    public bool IsOpening { get; private set; }

    /// <summary>It is there without an opening.</summary>
    public virtual bool SkipsOpeningAnimation => false;

    public virtual void PlayOpeningSound()
    {
        if (!IsOpenedAutomatically)
            SoundEffects.PlayButtonPress();
    }

    /// <summary>True for a scene that takes the place of the screen: it fades in and out, where a card pops up and shrinks.</summary>
    public virtual bool FillsScreen => false;

    /// <summary>The popup starts at scale 0, so the sequence has to end at 1.</summary>
    public virtual Sequence CreateOpeningAnimation() =>
        FillsScreen ? PopupManager.StartFullScreenOpeningAnimation(this) : PopupManager.StartDefaultOpeningAnimation(this);

    public virtual void PlayOpeningAnimation()
    {
        Node.SetActive(true);
        StartOpeningInputBlock();
        StartOpeningSequence();
    }

    public Sequence StartOpeningSequence()
    {
        IsOpening = true;
        _openingStartTime = Time.RealSeconds;
        var opening = CreateOpeningOrShow();
        OpeningSequence = opening;
        if (OpeningDelaySeconds > 0)
            opening.SetDelay(OpeningDelaySeconds);
        PauseUntilPrepared(PixelPreloader.PreloadNode(Node), opening).FireAndForget();
        return opening
            .OnComplete(FinishOpening)
            .OnKill(() =>
            {
                // Whoever stops the opening finds the popup open.
                if (!IsOpening || OpeningSequence != opening || IsDestroyed)
                    return;
                ShowWithoutAnimation();
                FinishOpening();
            });
    }

    public void ShowWithoutAnimation()
    {
        Node.SetActive(true);
        Node.Scale = Vector2.One;
        Node.GetComponent<Group>()?.Alpha = 1;
        if (HasDimBackground() && Layer is not null)
            PopupService.PopupBackgrounds.SetTargetAlphas();
    }

    /// <summary>Holds the opening back; one that already runs starts again after the delay.</summary>
    public void DelayOpening(float delaySeconds)
    {
        OpeningDelaySeconds = delaySeconds;
        if (!IsOpening)
            return;
        var before = OpeningSequence;
        Node.Scale = Vector2.Zero;
        StartOpeningSequence();
        before?.Kill();
    }

    public Task WaitUntilOpeningAnimationFinished() => Async.WaitUntil(() => IsOpeningAnimationFinished, DestroyToken);

    public void EndOpeningInputBlock() => _openingInputBlock?.Dispose();

    public void StartOpeningInputBlock() => ScreenInput.Block(ref _openingInputBlock, this);

    internal void AddBackground()
    {
        if (HasDimBackground() && Layer is not null)
            PopupService.PopupBackgrounds.AddBackground(this, Layer);
    }

    /// <summary>A popup removed in the middle of its opening must not take the input with it.</summary>
    internal void CancelOpening()
    {
        if (!IsOpening)
            return;
        IsOpening = false;
        OpeningSequence?.Kill();
        EndOpeningInputBlock();
    }

    /// <summary>It begins to move when all that it shows can be drawn at once. Until then the player sees the screen go dim.</summary>
    private async Task PauseUntilPrepared(Task preparation, Sequence opening)
    {
        if (preparation.IsCompleted)
            return;
        opening.Pause();
        await preparation;
        _openingStartTime = Time.RealSeconds;
        opening.Play();
    }

    private Sequence CreateOpeningOrShow()
    {
        try
        {
            return CreateOpeningAnimation();
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            ShowWithoutAnimation();
            return Tween.CreateSequence(Node);
        }
    }

    private void FinishOpening()
    {
        IsOpening = false;
        Log.RunAndLogErrors(OpeningFinished);
        IsOpeningAnimationFinished = true;
        // Whoever opened it may know where its buttons are. At what comes by itself nobody can aim before she has seen it.
        Pointer.DropQueuedTaps(IsOpenedAutomatically ? _openingStartTime + OpeningDelaySeconds + MinReactionSeconds : 0);
        EndOpeningInputBlock();
    }
}
