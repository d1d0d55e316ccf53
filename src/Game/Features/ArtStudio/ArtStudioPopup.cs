namespace RibbonRoom;

/// <summary>Shows the studio with all renovations that the player has completed.</summary>
public sealed partial class ArtStudioPopup : RecurringEventPopup
{
    public Figure StudioFigure = null!;

    /// <summary>The heroine's speech bubble when the event starts.</summary>
    public Node SpeechBubble = null!;
    public Label SpeechText = null!;

    public Picture EventPointIcon = null!;

    /// <summary>A picture of what the current step will add to the studio.</summary>
    public Picture StepImage = null!;

    /// <summary>The panel that replaces the track of steps when the event is over.</summary>
    public Node EventEndPanel = null!;
    public Picture EventEndImage = null!;

    private new ArtStudioHandler Handler => (ArtStudioHandler)base.Handler;

    /// <summary>Steps that were added to the config later may have no picture. They only grant rewards.</summary>
    private int RenovationStepCount => Math.Min(Handler.Progress.Steps.Count, Handler.Content.StepImages.Count);

    /// <summary>Closes the teaser when the event starts, so that the start popup can open.</summary>
    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        if (ShownEventState == RecurringEventState.Teaser && Handler.CurrentRun.Schedule.HasStarted)
            OnCloseClicked();
    }

    protected override void ShowTheme()
    {
        base.ShowTheme();
        HostFigure!.PlayClip("IDLE_BRUSH", loop: true);
        var isTeaserOrStartPopup = ShownEventState is not (RecurringEventState.Active or RecurringEventState.Finished);
        HostFigure.Node.SetActive(isTeaserOrStartPopup);
        SpeechBubble.SetActive(false);
        EventEndPanel.SetActive(false);
        StudioFigure.Data = FigureData.Get(Handler.Content.Studio);
        StudioFigure.ClipEventRaised += (_, sound) => SoundEffects.Play((SoundController.Sounds)sound);
        ShowStudioBeforeRenovationStep(Handler.Progress.CurrentStepNumber - Handler.UnshownStepCount);
        StudioFigure.PlayClip("alive", loop: true, track: 1);
    }

    protected override void ShowStartContent()
    {
        SpeechText.Text = Handler.GetEventText("key_start_popup_orlan_bubble");
        SpeechBubble.SetActive(true);
        base.ShowStartContent();
    }

    protected override void ShowMainContent()
    {
        base.ShowMainContent();
        RunOrClose(ShowRenovationsAndRewards());
    }

    protected override void ShowEndContent()
    {
        var renovated = Handler.Progress.CurrentStepNumber - 1;
        base.ShowEndContent();
        MainContentParent.SetActive(false);
        EventEndPanel.SetActive(true);
        EventEndImage.Sprite = Handler.FindStepSprite(Math.Clamp(renovated, 1, RenovationStepCount));
        RunOrClose(ShowRenovationsAndRewards());
    }

    /// <summary>Shows the progress that the player last saw.</summary>
    protected override void ShowStepTrack()
    {
        MainContentParent.SetActive(true);
        EventPointIcon.Sprite = Handler.Content.PointImage;
        if (Handler.LastShownStep < 1)
            Handler.MarkAllStepsShown();
        StepTrack?.ShowSteps(Handler, Handler.LastShownStep);
        ShowProgress(Handler.LastShownStep, Handler.LastShownProgress);
    }

    private void ShowProgress(int step, int progress)
    {
        var needed = Handler.Progress.GetStepOrLast(step)?.NeededPoint ?? 0;
        StepImage.Sprite = Handler.FindStepSprite(Math.Min(step, Handler.Progress.Steps.Count));
        CurrentStepProgressBar.Initialize(needed, Math.Min(needed, progress));
        CurrentStepProgressBar.UpdateProgressText(Math.Min(needed, progress), needed);
    }

    /// <summary>Shows the room before the renovation of a step, or the finished room after the last step.</summary>
    private void ShowStudioBeforeRenovationStep(int step)
    {
        var isPastLastStep = step > RenovationStepCount;
        var playback = StudioFigure.PlayClip(GetStepAnimationName(Math.Min(step, RenovationStepCount)));
        playback.Speed = 0;
        playback.PlayedSeconds = isPastLastStep ? playback.ClipDuration : 0;
    }

    private static string GetStepAnimationName(int step) => $"TASK_{step}";
}
