/*
 * Reports board actions, discoveries and the board's contents through the EventBus, and counts
 * session actions in BoardEntity. When an item is shown, ReportNewlyDiscoveredItem calls
 * ReportSpecialTaskItemLevel and, once the board is initialized,
 * ReportDiscoveredSpawnerOrCurrency. PlaceItem later calls ReportItemMovedOntoBoard, which passes
 * items from a panel on to ReportItemAction. Items of spawner sets are recognised only after
 * AddSpawnerSetIds has added their sets.
 */
namespace RibbonRoom;

public partial class BoardController
{
    public const string ReportedTrashPlaceName = "trash";
    public const string ReportedInventoryPlaceName = "inventory";
    public const string ReportedRewardsAreaPlaceName = "reward_area";
    public const string ReportedTaskPlaceName = "task";

    /// <summary>
    /// Static, so the ids are shared by all boards and outlive a single one.
    /// </summary>
    private static readonly HashSet<int> _spawnerSetIds = [];

    /// <param name="from">A cell, or the name of a place outside the board, as for <paramref name="to"/>.</param>
    public void ReportItemAction(
        DraggableItem.BoardActionType action,
        object from,
        object to,
        BoardItemData item,
        BoardItemData? spawner = null
    )
    {
        // If the SDKController or its save data is missing, the comparison with true fails and the
        // report is raised.
        if (SDKController.Instance?.AnalyticsSaveData?.IsReportCollectionDisabled(BoardEntity) == true)
            return;
        EventBus<AnalyticsEvents.BoardActionDone>.Raise(new(action, $"{from}", $"{to}", item, spawner));
    }

    /// <summary>Reports the first item of its kind if it belongs to a spawner's set or is an event's currency.</summary>
    private void ReportDiscoveredSpawnerOrCurrency(BoardItemData data, ItemOrigin origin)
    {
        var isEventCurrency = IsRecurringEventCurrency(data);
        if (!isEventCurrency && !_spawnerSetIds.Contains(data.SetID))
            return;
        // An upgraded item gives "booster" even if it is a currency. For an origin that is not
        // listed, such as FromSpawner, a currency gives "spawner", and other items give null and
        // so no event.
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

    public void CountFullBoardInSession() =>
        BoardEntity.SessionSummary.IncrementFullBoardOrInventoryCount(
            FullBoardAndInventoryCounters.CountedBoard.Main,
            FullSlotsCounter.FullSlotsKind.Board
        );

    private bool IsRecurringEventCurrency(BoardItemData data) =>
        Features
            .GetHandlers<IEventWithSpawnedCurrency>()
            .OfType<IEventWithCurrencyItems>()
            .Any(handler => handler.GetCurrencyItemSet()?.SetID == data.SetID);

    private void CountSessionAction(SessionAction action) => BoardEntity.CountSessionAction(action, GetBoardType());

    /// <summary>Adds the ids of all sets that contain a spawner. Also called for sets that are added while the board is open.</summary>
    public static void AddSpawnerSetIds(IEnumerable<BoardItemSetData> setDatas) =>
        _spawnerSetIds.UnionWith(setDatas.Where(set => set.Items.Exists(item => item.CanSpawnItems())).Select(set => set.SetID));

    /// <summary>
    /// ReportNewlyDiscoveredItem calls this before it checks IsInitialized, so levels found while
    /// the board is still loading are reported too.
    /// </summary>
    private void ReportSpecialTaskItemLevel(BoardItemData data)
    {
        if (IsEventBoard || SavedTasks.SpecialTaskEntity == null)
            return;
        var specialTask = BoardData.StoryData?.GetSpecialTaskData(SavedTasks.SpecialTaskEntity.ActiveTaskID);
        if (specialTask != null && specialTask.ItemSet == data.SetID)
            EventBus<AnalyticsEvents.SpecialTaskItemLevelReached>.Raise(new(specialTask, data.Level));
    }

    private void ReportItemMovedOntoBoard(ItemController item, ItemOrigin origin)
    {
        // Null means that the item did not come from a panel. A won item, for example, is reported
        // as a drag from "reward_area" to its BoardIndex.
        var panel = origin switch
        {
            ItemOrigin.FromBag => ReportedInventoryPlaceName,
            ItemOrigin.FromBin => ReportedTrashPlaceName,
            ItemOrigin.Won => ReportedRewardsAreaPlaceName,
            _ => null,
        };
        if (panel != null)
            ReportItemAction(DraggableItem.BoardActionType.Drag, panel, item.Entity.BoardIndex, item.Data);
    }

    private void ReportInitialBoardItems()
    {
        if (CurrentGame.Session.IsFirstBoardReported)
            return;
        // The flag is set first, so that a receiver that fails or reopens the board does not lead
        // to a second report in the same session.
        CurrentGame.Session.IsFirstBoardReported = true;
        EventBus<AnalyticsEvents.BoardItemsListed>.Raise(
            new(BoardEntity, BoardData, AnalyticsEvents.ReportReasonPrefix.SessionStart.Value)
        );
    }
}
