public sealed partial class DebugOptions
{
    private const string HatTrickGroup = "50-RE_HatTrick";

    private static RecurringEventEntity? HatTrickEventEntity =>
        CurrentGame.Player?.FeatureEntity.RecurringEventEntities?.Find(record => record.ID == FeatureIDs.HatTrick);

    [Option(HatTrickGroup, Max = 150)]
    public int HatTrickStickCount
    {
        get => HatTrickEventEntity?.EventCurrency ?? 0;
        set => HatTrickCheats.ChangeEventEntity(record => record.EventCurrency = value);
    }

    [Option(HatTrickGroup, Min = 1, Max = 6)]
    public int HatTrickStep
    {
        get => HatTrickEventEntity?.Step ?? 1;
        set => HatTrickCheats.ChangeEventEntity(record => record.Step = value);
    }

    [Option(HatTrickGroup, Max = 7)]
    public int HatTrickCycleCount
    {
        get => CurrentGame.Player?.FeatureEntity.HatTrickExtraEntity?.CycleCount ?? 1;
        set => HatTrickCheats.ChangeEventEntity(_ => CurrentGame.Player!.FeatureEntity.HatTrickExtraEntity!.CycleCount = value);
    }

    [Option(HatTrickGroup)]
    public void HatTrickResetEntity() => RunCheatAndRestartApp(HatTrickCheats.ResetHatTrick);
}
