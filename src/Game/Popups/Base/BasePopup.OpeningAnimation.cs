namespace RibbonRoom;

public abstract partial class BasePopup
{
    public Action? OpeningFinished;

    protected TweenSequence? OpeningAnimation;

    private const double SecondsUntilTapsAreAccepted = 0.25;

    private InputBlock? _openingInputBlock;
    private double _openingStartedAtRealSeconds;

    /// <summary>The seconds until the opening animation starts. The screen is not dimmed before that.</summary>
    public float OpeningDelaySeconds { get; private set; }

    public bool IsOpeningAnimationFinished { get; private set; }

    /// <summary>True while the opening animation runs and blocks the input.</summary>
    public bool IsOpening { get; private set; }

    public virtual bool SkipsOpeningAnimation => false;

    public virtual void PlayOpeningSound()
    {
        if (!IsOpenedAutomatically)
            SoundEffects.PlaySoundOfButtonPress();
    }

    /// <summary>True for a popup that fills the screen. It fades in and out instead of growing and shrinking.</summary>
    public virtual bool FillsScreen => false;

    /// <summary>Creates the opening animation. The popup starts at scale 0, so the animation must end at 1.</summary>
    public virtual TweenSequence CreateOpeningAnimation() =>
        FillsScreen ? PopupManager.StartFullScreenOpeningAnimation(this) : PopupManager.StartDefaultOpeningAnimation(this);

    public virtual void StartOpening()
    {
        Node.SetActive(true);
        BlockInputWhileOpening();
        StartOpeningAnimation();
    }

    public TweenSequence StartOpeningAnimation()
    {
        IsOpening = true;
        _openingStartedAtRealSeconds = Time.RealSeconds;
        var opening = CreateOpeningAnimationOrShowAtOnce();
        OpeningAnimation = opening;
        if (OpeningDelaySeconds > 0)
            opening.SetDelay(OpeningDelaySeconds);
        PauseOpeningUntilImagesReady(PixelPreloader.PreloadNode(Node), opening).FireAndForget();
        return opening.OnComplete(FinishOpening).OnKill(() => ShowIfOpeningWasStopped(opening));
    }

    // If the animation is stopped, the popup is shown immediately.
    private void ShowIfOpeningWasStopped(TweenSequence opening)
    {
        var isStoppedEarly = IsOpening && OpeningAnimation == opening && !IsDestroyed;
        if (!isStoppedEarly)
            return;
        ShowWithoutAnimation();
        FinishOpening();
    }

    public void ShowWithoutAnimation()
    {
        Node.SetActive(true);
        Node.Scale = Vector2.One;
        Node.GetComponent<Group>()?.Alpha = 1;
        if (HasDimBackground() && Layer is not null)
            PopupStack.PopupBackgrounds.ApplyTargetAlphasWithoutFade();
    }

    /// <summary>Delays the opening animation. If it is already running, it starts again after the delay.</summary>
    public void DelayOpening(float delaySeconds)
    {
        OpeningDelaySeconds = delaySeconds;
        if (!IsOpening)
            return;
        var before = OpeningAnimation;
        Node.Scale = Vector2.Zero;
        StartOpeningAnimation();
        before?.Kill();
    }

    public Task WaitUntilOpeningAnimationFinished() => Async.WaitUntil(() => IsOpeningAnimationFinished, DestroyToken);

    public void UnblockInputAfterOpening() => _openingInputBlock?.Dispose();

    public void BlockInputWhileOpening() => InputBlocker.Block(ref _openingInputBlock, this);

    internal void AddBackground()
    {
        if (HasDimBackground() && Layer is not null)
            PopupStack.PopupBackgrounds.AddBackground(this, Layer);
    }

    /// <summary>Stops the opening animation when the popup is closed early. Otherwise the input would stay blocked.</summary>
    internal void CancelOpening()
    {
        if (!IsOpening)
            return;
        IsOpening = false;
        OpeningAnimation?.Kill();
        UnblockInputAfterOpening();
    }

    /// <summary>Pauses the opening animation until the popup's images are ready.</summary>
    private async Task PauseOpeningUntilImagesReady(Task preparation, TweenSequence opening)
    {
        if (preparation.IsCompleted)
            return;
        opening.Pause();
        try
        {
            await preparation;
        }
        finally
        {
            _openingStartedAtRealSeconds = Time.RealSeconds;
            opening.Play();
        }
    }

    private TweenSequence CreateOpeningAnimationOrShowAtOnce()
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
        // Ignores clicks that the player made before an automatically opened popup was visible. If the player opened the popup, no clicks
        // are ignored.
        Pointer.DropTapsWithoutTarget(
            IsOpenedAutomatically ? _openingStartedAtRealSeconds + OpeningDelaySeconds + SecondsUntilTapsAreAccepted : 0
        );
        UnblockInputAfterOpening();
    }
}
