namespace RibbonRoom;

/// <summary>The studio itself stands in the popup, as far as it is renovated.</summary>
public sealed partial class ArtStudioPopup : RecurringEventPopup
{
    public Figure StudioFigure = null!;

    /// <summary>What the heroine says as the event begins.</summary>
    public Node SpeechBubble = null!;
    public Label SpeechText = null!;

    public Picture PointImage = null!;

    /// <summary>What the current step will bring.</summary>
    public Picture StepImage = null!;

    /// <summary>Stands in the track's place when all is over.</summary>
    public Node EndPanel = null!;
    public Picture EndImage = null!;

    private new ArtStudioHandler Handler => (ArtStudioHandler)base.Handler;

    /// <summary>Steps that a newer balance has added pay their prizes, and change nothing in the room.</summary>
    private int IllustratedStepCount => Math.Min(Handler.Rewards.Count, Handler.Content.StepImages.Count);

    /// <summary>The teaser makes room for the invitation.</summary>
    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (State == EventState.Teaser && Handler.IsStartTimePassed())
            OnCloseClicked();
    }

    protected override void ShowTheme()
    {
        base.ShowTheme();
        Host!.PlayClip("IDLE_BRUSH", loop: true);
        Host.Node.SetActive(State is not (EventState.Active or EventState.Finished));
        SpeechBubble.SetActive(false);
        EndPanel.SetActive(false);
        StudioFigure.Data = FigureData.Get(Handler.Content.Studio);
        StudioFigure.ClipEventRaised += (_, sound) => SoundEffects.Play((SoundController.Sounds)sound);
        ShowRoomBeforeStep(Handler.Step - Handler.UnshownStepCount);
        StudioFigure.PlayClip("alive", loop: true, track: 1);
    }

    protected override void ShowStartContent()
    {
        SpeechText.Text = Handler.GetText("key_start_popup_orlan_bubble");
        SpeechBubble.SetActive(true);
        base.ShowStartContent();
    }

    protected override void ShowMainContent()
    {
        base.ShowMainContent();
        ShowClaimedSteps().FireAndForget();
    }

    protected override void ShowEndContent()
    {
        var renovated = Handler.Step - 1;
        base.ShowEndContent();
        MainParent.SetActive(false);
        EndPanel.SetActive(true);
        EndImage.Sprite = Handler.FindStepSprite(Math.Clamp(renovated, 1, IllustratedStepCount));
        ShowClaimedSteps().FireAndForget();
    }

    /// <summary>The popup opens on what the player last saw. The record is often further.</summary>
    protected override void ShowSteps()
    {
        MainParent.SetActive(true);
        PointImage.Sprite = Handler.Content.PointImage;
        if (Handler.LastShownStep < 1)
            Handler.MarkAllStepsShown();
        StepTrack?.ShowSteps(Handler, Handler.LastShownStep);
        ShowProgress(Handler.LastShownStep, Handler.LastShownProgress);
    }

    private void ShowProgress(int step, int progress)
    {
        var needed = Handler.GetReward(step)?.NeededPoint ?? 0;
        StepImage.Sprite = Handler.FindStepSprite(Math.Min(step, Handler.Rewards.Count));
        CurrentStepProgressBar.Initialize(needed, Math.Min(needed, progress));
        CurrentStepProgressBar.SetText(Math.Min(needed, progress), needed);
    }

    /// <summary>The room just before a step's renovation. Past the last one it stays as that has left it.</summary>
    private void ShowRoomBeforeStep(int step)
    {
        var isPastLastStep = step > IllustratedStepCount;
        var playback = StudioFigure.PlayClip(GetStepClip(Math.Min(step, IllustratedStepCount)));
        playback.Speed = 0;
        playback.PlayedSeconds = isPastLastStep ? playback.Duration : 0;
    }

    private static string GetStepClip(int step) => $"TASK_{step}";
}
