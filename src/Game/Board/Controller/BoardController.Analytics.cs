namespace RibbonRoom;

public partial class BoardController
{
    public const string ANALYTIC_EVENT_TRASH_NAME = "trash";
    public const string ANALYTIC_EVENT_INVENTORY_NAME = "inventory";
    public const string ANALYTIC_EVENT_REWARD_AREA_NAME = "reward_area";
    public const string ANALYTIC_EVENT_TASK_COMPLETE_NAME = "task";

    private static readonly HashSet<int> _spawnerSetIds = [];

    /// <param name="from">A cell, or the name of a place outside the board, as for <paramref name="to"/>.</param>
    public void ReportAction(
        DraggableItem.BoardActionType action,
        object from,
        object to,
        BoardItemData item,
        BoardItemData? spawner = null
    )
    {
        if (SDKController.Instance?.AnalyticsEntity?.IsReportCollectionDisabled(BoardEntity) == true)
            return;
        EventBus<ReportEvents.BoardActionDone>.Raise(new(action, $"{from}", $"{to}", item, spawner));
    }

    /// <summary>Reports the first item of its kind if it belongs to a spawner's set or is an event's currency.</summary>
    private void ReportFirstItemOfItsKind(BoardItemData data, ItemOrigin origin)
    {
        var isEventCurrency = IsRecurringEventCurrency(data);
        if (!isEventCurrency && !_spawnerSetIds.Contains(data.SetID))
            return;
        var reason = origin switch
        {
            ItemOrigin.Merged or ItemOrigin.BesideMerge => "dezov",
            ItemOrigin.FromBox or ItemOrigin.Unpacked or ItemOrigin.Remains => "spawner",
            ItemOrigin.Upgraded => "booster",
            ItemOrigin.Won => "reward_area",
            _ => isEventCurrency ? "spawner" : null,
        };
        if (reason != null)
            EventBus<ReportEvents.BoardItemSpawn>.Raise(new(data, IsFirstOfItsKind: true, reason));
    }

    public void IncrementFullBoardCount() =>
        BoardEntity.SessionSummary.IncrementFullBoardOrInventoryCount(SlotFullCounter.BoardType.Main, SlotFull.SlotFullType.Board);

    private bool IsRecurringEventCurrency(BoardItemData data) =>
        Features
            .GetHandlers<ISpawnedCurrencyHandler>()
            .OfType<IItemCurrencyHandler>()
            .Any(handler => handler.GetCurrencyItemSet()?.SetID == data.SetID);

    private void CountSessionAction(SessionAction action) => BoardEntity.CountSessionAction(action, GetBoardType());

    /// <summary>Adds the ids of all sets that contain a spawner. Also called for sets that are added while the board is open.</summary>
    public static void AddSpawnerSetIds(IEnumerable<BoardItemSetData> setDatas) =>
        _spawnerSetIds.UnionWith(setDatas.Where(set => set.Items.Exists(item => item.CanSpawn())).Select(set => set.SetID));

    private void ReportSpecialTaskItemLevel(BoardItemData data)
    {
        if (IsEventBoard || BoardTask.SpecialTaskEntity == null)
            return;
        var specialTask = BoardData.StoryData?.GetSpecialTaskData(BoardTask.SpecialTaskEntity.ActiveTaskID);
        if (specialTask != null && specialTask.ItemSet == data.SetID)
            EventBus<ReportEvents.SpecialTaskItemLevelReached>.Raise(new(specialTask, data.Level));
    }

    private void ReportItemMovedOntoBoard(ItemController item, ItemOrigin origin)
    {
        var panel = origin switch
        {
            ItemOrigin.FromBag => ANALYTIC_EVENT_INVENTORY_NAME,
            ItemOrigin.FromBin => ANALYTIC_EVENT_TRASH_NAME,
            ItemOrigin.Won => ANALYTIC_EVENT_REWARD_AREA_NAME,
            _ => null,
        };
        if (panel != null)
            ReportAction(DraggableItem.BoardActionType.Drag, panel, item.Entity.BoardIndex, item.Data);
    }

    private void ReportInitialBoardItems()
    {
        if (CurrentGame.Session.IsFirstBoardReported)
            return;
        CurrentGame.Session.IsFirstBoardReported = true;
        EventBus<ReportEvents.BoardItemsListed>.Raise(new(BoardEntity, BoardData, ReportEvents.ReasonPrefix.SessionStart.Value));
    }
}
