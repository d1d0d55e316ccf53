/*
 * Raises analytics events on the EventBus for what happens on the board, and adds to counters in
 * the player save. The report methods read the current state from the BoardSession when they are
 * called, decide whether the case is worth a report, and raise at most one event.
 * ReportItemMovedOntoBoard goes through ReportItemAction, so the setting that disables action
 * reports applies to it too. RegisterSpawnerSetIds has to run before
 * ReportDiscoveredSpawnerOrCurrency can recognise items of spawner sets.
 */
namespace RibbonRoom;

/// <summary>Reports what the player does on the board.</summary>
public sealed class BoardActionReports(BoardSession session)
{
    public const string SellButtonNameForAnalytics = "trash";
    public const string InventoryNameForAnalytics = "inventory";
    /// <summary>
    /// The same text is written out again as a reason in ReportDiscoveredSpawnerOrCurrency, so a
    /// change here alone makes the two reports differ.
    /// </summary>
    private const string RewardsAreaNameForAnalytics = "reward_area";
    public const string TaskCardNameForAnalytics = "task";

    /// <summary>
    /// Shared by all instances. While it is empty, only event currencies pass the check in
    /// ReportDiscoveredSpawnerOrCurrency.
    /// </summary>
    private static readonly PerGame<HashSet<int>> SpawnerSetIds = new(static () => []);

    /// <param name="source">A cell, or the name of a place outside the board, as for <paramref name="destination"/>.</param>
    public void ReportItemAction(
        ItemPointerInput.BoardActionType action,
        object source,
        object destination,
        BoardItemData item,
        BoardItemData? spawner = null
    )
    {
        // Missing saved data counts as reports being enabled, since only an explicit true stops
        // them.
        if (Installation.SavedData?.AreBoardActionReportsDisabled(session.PlayerSave) == true)
            return;
        // Interpolation turns both kinds of place into text: cell index 12 becomes "12", and a
        // name stays as it is.
        EventBus<AnalyticsEvents.BoardActionDone>.Raise(new(action, $"{source}", $"{destination}", item, spawner));
    }

    /// <summary>
    /// Reports that the player has got an item for the first time, if its set contains a spawner or if it is the currency of an event.
    /// </summary>
    public void ReportDiscoveredSpawnerOrCurrency(BoardItemData data, ItemOrigin origin)
    {
        var isEventCurrency = IsRecurringEventCurrency(data);
        if (!isEventCurrency && !SpawnerSetIds.Value.Contains(data.SetID))
            return;
        // The origin decides first, so a merged event currency is still reported as "dezov". For
        // an origin that is not listed, such as Loaded, a currency gives "spawner", while another
        // item of a spawner set gives null and raises nothing.
        var reason = origin switch
        {
            ItemOrigin.Merged or ItemOrigin.BesideMerge => "dezov",
            ItemOrigin.FromBox or ItemOrigin.Unpacked or ItemOrigin.Remains => "spawner",
            ItemOrigin.Upgraded => "booster",
            ItemOrigin.Won => "reward_area",
            _ => isEventCurrency ? "spawner" : null,
        };
        if (reason != null)
            EventBus<AnalyticsEvents.BoardItemSpawn>.Raise(new(data, IsFirstOfItsKind: true, reason));
    }

    public void CountFullBoardInSessionSummary() =>
        session.PlayerSave.SessionSummary.IncrementTimesBoardOrInventoryWasFull(
            FullBoardAndInventoryCounters.BoardKind.Main,
            FullBoardOrInventoryCounter.BoardOrInventory.Board
        );

    /// <summary>
    /// A handler counts only if it implements both interfaces. If it has no item set, the
    /// comparison is with null and fails.
    /// </summary>
    private bool IsRecurringEventCurrency(BoardItemData data) =>
        session
            .Features.GetHandlers<IEventWithSpawnedCurrency>()
            .OfType<IEventWithCurrencyItems>()
            .Any(handler => handler.GetCurrencyItemSet()?.SetID == data.SetID);

    public void CountBoardActionInSession(CountedBoardAction action) =>
        session.PlayerSave.CountBoardActionInSession(action, session.GetBoardType());

    /// <summary>Also called for sets that are added while the board is open.</summary>
    public static void RegisterSpawnerSetIds(IEnumerable<BoardItemSetData> itemSets) =>
        SpawnerSetIds.Value.UnionWith(itemSets.Where(set => set.Items.Exists(item => item.CanSpawnItems())).Select(set => set.SetID));

    /// <summary>
    /// Compares only the set, so an item of the task's set is reported at whatever level it has.
    /// </summary>
    public void ReportSpecialTaskItemLevel(BoardItemData data)
    {
        if (session.IsEventBoard || session.SavedTasks.SpecialTaskEntity == null)
            return;
        var specialTask = session.BoardData.StoryData?.GetSpecialTaskData(session.SavedTasks.SpecialTaskEntity.ActiveTaskID);
        if (specialTask != null && specialTask.ItemSet == data.SetID)
            EventBus<AnalyticsEvents.SpecialTaskItemLevelReached>.Raise(new(specialTask, data.Level));
    }

    /// <summary>
    /// The item's BoardIndex is the reported destination, so it must already be that of the new
    /// cell. Origins without a panel, such as Merged, are not reported.
    /// </summary>
    public void ReportItemMovedOntoBoard(ItemController item, ItemOrigin origin)
    {
        var panel = origin switch
        {
            ItemOrigin.FromBag => InventoryNameForAnalytics,
            ItemOrigin.FromBin => SellButtonNameForAnalytics,
            ItemOrigin.Won => RewardsAreaNameForAnalytics,
            _ => null,
        };
        if (panel != null)
            ReportItemAction(ItemPointerInput.BoardActionType.Drag, panel, item.Entity.BoardIndex, item.Data);
    }

    public void ReportBoardItemsAtSessionStart()
    {
        if (CurrentGame.ProgramSession.AreInitialBoardItemsReported)
            return;
        // Set before the event is raised, so that a receiver that fails or leads back here cannot
        // cause a second report in this program session.
        CurrentGame.ProgramSession.AreInitialBoardItemsReported = true;
        EventBus<AnalyticsEvents.BoardContentsReported>.Raise(
            new(session.PlayerSave, session.BoardData, AnalyticsEvents.AnalyticsReasonPrefix.SessionStart.Text)
        );
    }

    /// <summary>
    /// Needs a bubble of a known set and level with its BubbleSpawnTrigger set. The initial
    /// lifetime and price come from the configuration, not from the bubble.
    /// </summary>
    public void ReportCreatedBubble(ItemEntity bubble) =>
        EventBus<AnalyticsEvents.BubbleSpawned>.Raise(
            new(
                BoardItemData: session.FindItemData(bubble.SetID, bubble.Level)!,
                Reason: bubble.BubbleSpawnTrigger!,
                InitialLifetimeSeconds: session.BoardData.BubblesConfig.BubbleTimeSeconds,
                RemainingLifetimeSeconds: 0,
                InitialGemPrice: session.BoardData.GetBubbleConfig(bubble.ToItemInfo()).ReqGemToSkip,
                CurrentGemPrice: 0
            )
        );
}
