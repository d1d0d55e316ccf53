namespace RibbonRoom.Board;

public partial class BoardController
{
    public const string ANALYTIC_EVENT_TRASH_NAME = "trash";
    public const string ANALYTIC_EVENT_INVENTORY_NAME = "inventory";
    public const string ANALYTIC_EVENT_REWARD_AREA_NAME = "reward_area";
    public const string ANALYTIC_EVENT_TASK_COMPLETE_NAME = "task";

    private static readonly HashSet<int> _spawnerSetIDs = [];

    public void SendBoardActionAnalyticEvent(
        Movable.BoardActionType boardActionType,
        string from,
        string to,
        BoardItemData? itemData,
        BoardItemData? spawnerData
    )
    {
        if (SDKController.Instance?.AnalyticsEntity?.IsCollectAnalyticEventDisabled(BoardEntity) == true)
            return;
        EventBus<ReportEvent.BoardAction>.Raise(new(boardActionType, from, to, itemData, spawnerData));
    }

    /// <summary>Reports the first sight of a spawner's part, or of an event's currency.</summary>
    public void TryReportBoardItemSpawn(bool isNewItem, BoardItemData data, ItemCreationHandler? creation, bool onBoardInitialize)
    {
        if (!isNewItem)
            return;
        if (!onBoardInitialize && IsRecurringEventCurrency(data))
            creation ??= ItemCreationHandler.GetItemCreationHandler().SetRecurringEventSpawner();
        else if (
            creation?.IsFrom<MergeLocation, RewardsAreaLocation, PerishableSpawnerLocation, LevelBoosterLocation>() != true
            || !_spawnerSetIDs.Contains(data.SetID)
        )
            return;
        var trigger =
            creation.IsFrom<MergeLocation>() ? "dezov"
            : creation.IsFrom<JellyLocation>() ? "jelly"
            : creation.IsFrom<BubbleLocation>() ? "bubble"
            : creation.IsFrom<PerishableSpawnerLocation, RecurringEventSpawnerLocation>() ? "spawner"
            : creation.IsFrom<LevelBoosterLocation>() ? "booster"
            : creation.IsFrom<RewardsAreaLocation>() ? "reward_area"
            : "";
        EventBus<ReportEvent.BoardItemSpawn>.Raise(new(data, IsFirstItemSeen: true, trigger));
    }

    public void AddBoardSlotFullCounter() =>
        BoardEntity.SessionSummary.IncrementSlotFull(SlotFullCounter.BoardType.Main, SlotFull.SlotFullType.Board);

    /// <summary>Asked before the new item is placed; a split is counted once, by its first piece.</summary>
    private bool FillsTheBoard(ItemCreationHandler? creation) =>
        creation?.GetLocation<SplitBoosterLocation>() is { } split
            ? split.ItemIndex == 0 && FreePositions().Count() == Balance.BalanceBoosterConfig.AxeSplitCount
            : FreePositions().Count() == 1;

    private bool IsRecurringEventCurrency(BoardItemData data) =>
        Features
            .GetHandlers<ISpawnerEnergyConsumeHandler>()
            .OfType<IBoardItemCurrencyHandler>()
            .Any(handler => handler.GetCurrencySet()?.SetID == data.SetID);

    private void CountInSession(SessionDeed deed) => BoardEntity.CountInSession(deed, GetBoardType());

    /// <summary>For sets that join while the board is open.</summary>
    public static void AddToSavedSpawnerSetIDsORuntime(IEnumerable<BoardItemSetData> setDatas) =>
        _spawnerSetIDs.UnionWith(setDatas.Where(set => set.Items.Exists(item => item.CanSpawn())).Select(set => set.SetID));

    private void SaveSpawnerSetIDsOnInitialize() => AddToSavedSpawnerSetIDsORuntime(BoardData.GetAllSets());

    private void TrySendSpecialTaskEvents(BoardItemData data)
    {
        if (IsEventBoard || BoardTask.SpecialTaskEntity is not { } saved)
            return;
        if (BoardData.StoryData?.GetSpecialTaskData(saved.ActiveTaskID) is { } story && story.ItemSet == data.SetID)
            EventBus<ReportEvent.SpecialTaskMaxItemLevel>.Raise(new(story, data.Level));
    }

    private void ReportOrigin(ItemController item, ItemCreationHandler creation)
    {
        var origin =
            creation.IsFrom<InventoryLocation>() ? ANALYTIC_EVENT_INVENTORY_NAME
            : creation.IsFrom<TrashLocation>() ? ANALYTIC_EVENT_TRASH_NAME
            : creation.IsFrom<RewardsAreaLocation>() ? ANALYTIC_EVENT_REWARD_AREA_NAME
            : null;
        if (origin != null)
            SendBoardActionAnalyticEvent(
                Movable.BoardActionType.Drag,
                origin,
                item.Entity.BoardIndex.ToString(),
                item.Data,
                spawnerData: null
            );
        if (origin == ANALYTIC_EVENT_INVENTORY_NAME)
            BoardParticleController.CreateRemoveFromInventoryLoop(item);
    }

    private void SendInitAnalyticsEvents()
    {
        if (Master.SessionCounts.BoardItemsSessionStartAnalyticEventCount > 0)
            return;
        Master.SessionCounts.BoardItemsSessionStartAnalyticEventCount++;
        EventBus<ReportEvent.BoardItems>.Raise(new(BoardEntity, BoardData, ReportEvent.TriggerPrefix.SessionStart.Value));
    }
}
