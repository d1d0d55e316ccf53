namespace RibbonRoom;

/// <summary>The studio itself stands in the popup, as far as it is renovated.</summary>
public sealed partial class ArtStudioPopup : RecurringEventPopup
{
    public Figure Studio = null!;

    /// <summary>What the heroine says as the event begins.</summary>
    public Node Speech = null!;
    public Label SpeechText = null!;

    public Picture PointImage = null!;

    /// <summary>What the current step will bring.</summary>
    public Picture StepImage = null!;

    /// <summary>Stands in the track's place when all is over.</summary>
    public Node FarewellPanel = null!;
    public Picture FarewellImage = null!;

    private new ArtStudioHandler Handler => (ArtStudioHandler)base.Handler;

    /// <summary>Steps that a newer balance has added pay their prizes, and change nothing in the room.</summary>
    private int DrawnSteps => Math.Min(Handler.Rewards.Count, Handler.Content.StepImages.Count);

    /// <summary>The teaser makes room for the invitation.</summary>
    protected override void UpdateTick()
    {
        base.UpdateTick();
        if (State == EventState.Teaser && Handler.IsStartTimePassed())
            ClosePopupClick();
    }

    protected override void ShowLook()
    {
        base.ShowLook();
        Host!.Play("IDLE_BRUSH", loop: true);
        Host.Node.SetActive(State is not (EventState.Active or EventState.Finished));
        Speech.SetActive(false);
        FarewellPanel.SetActive(false);
        Studio.Data = FigureData.Get(Handler.Content.Studio);
        Studio.Signalled += (_, sound) => SoundRaiser.Raise((SoundController.Sounds)sound);
        SetSkin(Handler.Step - Handler.FinishableStepCount);
        Studio.Play("alive", loop: true, track: 1);
    }

    protected override void StartPopup()
    {
        SpeechText.Text = Handler.Text("key_start_popup_orlan_bubble");
        Speech.SetActive(true);
        base.StartPopup();
    }

    protected override void MainPopup()
    {
        base.MainPopup();
        MainAnimationStart().Forget();
    }

    protected override void FinishedPopup()
    {
        var renovated = Handler.Step - 1;
        base.FinishedPopup();
        MainParent.SetActive(false);
        FarewellPanel.SetActive(true);
        FarewellImage.Sprite = Handler.GetStepSpriteFromRewardID(Math.Clamp(renovated, 1, DrawnSteps));
        MainAnimationStart().Forget();
    }

    /// <summary>The popup opens on what the player last saw. The record is often further.</summary>
    protected override void ShowSteps()
    {
        MainParent.SetActive(true);
        PointImage.Sprite = Handler.Content.PointImage;
        if (Handler.LastStep < 1)
            Handler.SetAllSeen();
        Track?.Show(Handler, Handler.LastStep);
        ShowProgress(Handler.LastStep, Handler.LastProgress);
    }

    private void ShowProgress(int step, int progress)
    {
        var needed = Handler.GetReward(step)?.NeededPoint ?? 0;
        StepImage.Sprite = Handler.GetStepSpriteFromRewardID(Math.Min(step, Handler.Rewards.Count));
        CurrentStepProgressBar.Initialize(needed, Math.Min(needed, progress));
        CurrentStepProgressBar.SetText(Math.Min(needed, progress), needed);
    }

    /// <summary>The room just before a step's renovation. Past the last one it stays as that has left it.</summary>
    private void SetSkin(int step)
    {
        var entry = Studio.Play(ClipOf(Math.Min(step, DrawnSteps)));
        (entry.Speed, entry.Time) = (0, step > DrawnSteps ? entry.Duration : 0);
    }

    private static string ClipOf(int step) => $"TASK_{step}";
}
