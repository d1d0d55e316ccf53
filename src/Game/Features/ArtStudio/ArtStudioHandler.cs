namespace RibbonRoom;

/// <summary>
/// The art studio event, in which the player renovates a studio step by step. Every earned coin also counts for the event.
/// </summary>
public partial class ArtStudioHandler(PlayerSave playerSave, RecurringEventMainConfig config)
    : RecurringEventHandler<ArtStudioContent>(playerSave, config),
        IEventWithTaskPoints,
        IEventWithCoinsAsPoints,
        IEventWithStepSprites
{
    public Sprite? FindStepSprite(int stepNumber) => Content.StepImages.ElementAtOrDefault(stepNumber - 1);

    /// <summary>Called only for earned coins. Spending coins does not reduce the progress.</summary>
    public void OnCoinsCollected(int amount, string reason)
    {
        if (!IsActive)
            return;
        AddEventPoints(amount);
        ReportGainedPoints(amount, reason);
        UpdateIconProgress();
    }

    public void UpdateIconProgress()
    {
        if (IsActive)
            TaskStripIcon?.PlayArrivalSoundAndShowPoints(Progress.PointsInCurrentStep);
    }

    /// <summary>The points of a task only mark it in the save. The event counts the coins that the task grants.</summary>
    public void OnTaskWithPointsCompleted(CustomerTask task, int points) => UpdateIconProgress();
}
