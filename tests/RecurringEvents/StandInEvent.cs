namespace Tests.RecurringEventsTests;

/// <summary>The smallest event that uses everything: a chain that tasks bring, and points for spent energy. It needs no file of the game.</summary>
public sealed class StandInHandler(BoardEntity player, StandInConfig config)
    : BoardCurrencyEventHandler<RecurringEventContentBase>(player, config),
        ISpawnerEnergyConsumeBaseHandler
{
    public const int EventID = 99,
        Chain = 4001,
        MakeupBags = 10;

    public List<int> SpawnerList { get; } = [MakeupBags];

    /// <summary>The full cost of each tap that counted.</summary>
    public List<int> Taps { get; } = [];

    public void OnEnergyConsumed(EnergyConsumeResult energyConsumeResult) => Taps.Add(energyConsumeResult.EnergyConsumeAmount);
}

public sealed class StandInConfig(RecurringEventConfigItem remote) : RecurringEventConfig<RecurringEventContentBase>(remote)
{
    private const string Items =
        """[{ "SetID": 4001, "FeatureID": 99, "Name": "Buttons", "Levels": [{ "Kind": "EventCurrency", "Count": 3 }] }]""";

    /// <summary>A week from now on, with steps of 10 and 20 points.</summary>
    public static RecurringEventConfigItem Week(long startsInMs = 0)
    {
        var start = DateUtils.CurrentMillisecond() + startsInMs;
        return new()
        {
            ID = StandInHandler.EventID,
            MinimumLevelForTeaserShow = 4,
            MinimumLevel = 5,
            TeaserStartTime = start,
            StartTime = start,
            EndTime = start + FeatureCalendarResolver.MsPerWeek,
            BoardTaskEventPointEconomy = new() { [40] = 1, [100_000] = 2 },
            CurrencyRewardEconomy = [1, 3, 7],
            Rewards = [Step(1, 10, coins: 5), Step(2, 20, coins: 7)],
        };
    }

    protected override RecurringEventContentBase Load(string label)
    {
        var content = new RecurringEventContentBase
        {
            CodeName = "standin",
            MainTutorialIndex = 150,
            CurrencySet = StandInHandler.Chain,
        };
        foreach (var (set, _) in ItemSetReader.ReadSets(Items))
            content.BoardItemDictionary.Add(set.SetID, set);
        return content;
    }

    private static RecurringRewardData Step(int id, int points, int coins) =>
        new()
        {
            Id = id,
            NeededPoint = points,
            Collectables = [new() { Id = 63, Quantity = coins }],
        };
}
