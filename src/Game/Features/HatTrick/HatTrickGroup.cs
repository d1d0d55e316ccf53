public sealed partial class DebugOptions
{
    private const string HatTrick = "50-RE_HatTrick";

    /// <summary>
    /// The lookup runs on every access, so the getters follow the current player. Without a record
    /// they fall back to 0 sticks and step 1.
    /// </summary>
    private static RecurringEventEntity? HatTrickRecord =>
        CurrentGame.Player?.FeatureEntity.RecurringEventEntities?.Find(record => record.ID == FeatureIDs.HatTrick);

    [Option(HatTrick, Max = 150)]
    public int HatTrickStickCount
    {
        get => HatTrickRecord?.EventCurrency ?? 0;
        set => HatTrickCheats.SetHatTrick(record => record.EventCurrency = value);
    }

    [Option(HatTrick, Min = 1, Max = 6)]
    public int HatTrickStep
    {
        get => HatTrickRecord?.Step ?? 1;
        // Assigns only Step; the energy in the bar is kept in Progress, which this assignment
        // leaves alone.
        set => HatTrickCheats.SetHatTrick(record => record.Step = value);
    }

    [Option(HatTrick, Max = 7)]
    public int HatTrickCycleCount
    {
        get => CurrentGame.Player?.FeatureEntity.HatTrickExtraEntity?.CycleCount ?? 1;
        // The record argument is ignored because completed rounds are stored in
        // HatTrickExtraEntity, not in the data that all events have.
        set => HatTrickCheats.SetHatTrick(_ => CurrentGame.Player!.FeatureEntity.HatTrickExtraEntity!.CycleCount = value);
    }

    [Option(HatTrick)]
    public void HatTrickResetEntity() => RunWithRestart(HatTrickCheats.ResetHatTrick);
}
