/*
 * Defines a small event whose config and content are built in code, so tests of the shared event
 * logic don't depend on a real event. CreateEventRunConfig gives the config that the constructor
 * takes, and ReadEventContent supplies the item set for the items that tasks give. Taps on
 * spawners are recorded in a list that tests can read.
 */
namespace Tests.RecurringEventsTests;

/// <summary>An event without content files. Its tasks give items that count as points, and it counts taps on spawners.</summary>
public sealed class TestEventHandler(PlayerSave player, RecurringEventMainConfig config)
    : RecurringEventHandlerWithItemsFromTasks<RecurringEventContentBase>(player, config),
        ISpawnerTapHandler
{
    public const int EventID = 99,
        EventCurrencyItemSetId = 4001,
        MakeupBagSetId = 10;

    /// <summary>
    /// The set ID 4001 and the feature ID 99 are repeated here as plain text and have to match
    /// EventCurrencyItemSetId and EventID.
    /// </summary>
    private const string EventCurrencyItemSetJson =
        """[{ "SetID": 4001, "FeatureID": 99, "Name": "Buttons", "Levels": [{ "Kind": "EventCurrency", "Count": 3 }] }]""";

    /// <summary>
    /// The list can be changed by a test; at first it contains only the makeup bag.
    /// </summary>
    public List<int> ItemSetIdsOfSpawnersWithCountedTaps { get; } = [MakeupBagSetId];

    public List<int> EnergyCostsOfSpawnerTaps { get; } = [];

    public void OnSpawnerTapped(SpawnerTap tap) => EnergyCostsOfSpawnerTaps.Add(tap.EnergyCost);

    /// <summary>The steps take 10 and 20 points, and give 5 and 7 coins.</summary>
    public static RecurringEventMainConfig CreateEventRunConfig(long msUntilStart = 0)
    {
        // Teaser and event start at the same moment, so there is no phase with only a teaser. A
        // negative value gives a run that has already begun.
        var start = DateUtils.GetCurrentUnixMilliseconds() + msUntilStart;
        return new()
        {
            ID = EventID,
            MinimumLevelForTeaserShow = 4,
            MinimumLevel = 5,
            TeaserStartTime = start,
            StartTime = start,
            EndTime = start + FeatureCalendar.MsPerWeek,
            BoardTaskEventPointEconomy = new() { [40] = 1, [100_000] = 2 },
            CurrencyRewardEconomy = [1, 3, 7],
            Rewards = [CreateStep(1, 10, coinReward: 5), CreateStep(2, 20, coinReward: 7)],
        };
    }

    /// <summary>
    /// The label is ignored, and the same content is built for any value.
    /// </summary>
    protected override RecurringEventContentBase ReadEventContent(string contentLabel)
    {
        var content = new RecurringEventContentBase
        {
            CodeName = "standin",
            MainTutorialIndex = 150,
            CurrencySet = EventCurrencyItemSetId,
        };
        foreach (var (set, _) in ItemSetReader.ReadItemSetsAndBoardDictionaryNames(EventCurrencyItemSetJson))
            content.BoardItemDictionary.Add(set.SetID, set);
        return content;
    }

    private static RecurringEventStepData CreateStep(int id, int requiredPoints, int coinReward) =>
        new()
        {
            Id = id,
            NeededPoint = requiredPoints,
            Collectables = [new() { Id = (int)CollectableType.Coin, Quantity = coinReward }],
        };
}
