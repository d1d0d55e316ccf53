public sealed partial class DebugOptions
{
    private const string HatTrickMenuGroup = "50-RE_HatTrick";

    /// <summary>
    /// Null without a loaded player or a record of this event; the stick count then reads 0 and the
    /// step 1.
    /// </summary>
    private static RecurringEventEntity? HatTrickEventEntity =>
        CurrentGame.Player?.FeatureEntity.RecurringEventEntities?.Find(record => record.ID == FeatureIDs.HatTrick);

    [Option(HatTrickMenuGroup, Max = 150)]
    public int HatTrickStickCount
    {
        get => HatTrickEventEntity?.EventCurrency ?? 0;
        set => HatTrickCheats.ChangeSavedEvent(trick => trick.CurrentRun.SavedEvent.EventCurrency = value);
    }

    [Option(HatTrickMenuGroup, Min = 1, Max = 6)]
    public int HatTrickStep
    {
        get => HatTrickEventEntity?.Step ?? 1;
        // JumpToStep receives the current points, so the energy in the bar is kept. If the level
        // differs, ChangeSavedEvent clears the opened hats afterwards.
        set => HatTrickCheats.ChangeSavedEvent(trick => trick.Progress.JumpToStep(value, trick.Progress.PointsInCurrentStep));
    }

    /// <summary>
    /// The value counts completed rounds: 0 is the first round, 2 the third.
    /// </summary>
    [Option(HatTrickMenuGroup, Max = 7)]
    public int HatTrickCycleCount
    {
        get => CurrentGame.Player?.FeatureEntity.HatTrickExtraEntity?.CycleCount ?? 1;
        set => HatTrickCheats.ChangeSavedEvent(_ => CurrentGame.Player!.FeatureEntity.HatTrickExtraEntity!.CycleCount = value);
    }

    [Option(HatTrickMenuGroup)]
    public void HatTrickResetEntity() => RunCheatAndRestartApp(HatTrickCheats.ResetHatTrick);
}
