namespace RibbonRoom;

public partial class BoardController
{
    public const string ANALYTIC_EVENT_TRASH_NAME = "trash";
    public const string ANALYTIC_EVENT_INVENTORY_NAME = "inventory";
    public const string ANALYTIC_EVENT_REWARD_AREA_NAME = "reward_area";
    public const string ANALYTIC_EVENT_TASK_COMPLETE_NAME = "task";

    private static readonly HashSet<int> _spawnerSetIDs = [];

    /// <param name="from">A cell, or the name of a place beside the board; so is <paramref name="to"/>.</param>
    public void ReportAction(Movable.BoardActionType action, object from, object to, BoardItemData item, BoardItemData? spawner = null)
    {
        if (SDKController.Instance?.AnalyticsEntity?.IsCollectAnalyticEventDisabled(BoardEntity) == true)
            return;
        EventBus<ReportEvent.BoardAction>.Raise(new(action, $"{from}", $"{to}", item, spawner));
    }

    /// <summary>Reports the first sight of a spawner's part, or of an event's currency.</summary>
    public void ReportFirstSight(BoardItemData data, ItemOrigin? origin)
    {
        if (IsRecurringEventCurrency(data))
            origin ??= ItemOrigin.Of<RecurringEventSpawnerLocation>();
        else if (
            origin?.IsFrom<MergeLocation, RewardsAreaLocation, PerishableSpawnerLocation, LevelBoosterLocation>() != true
            || !_spawnerSetIDs.Contains(data.SetID)
        )
            return;
        var trigger =
            origin.IsFrom<MergeLocation>() ? "dezov"
            : origin.IsFrom<JellyLocation>() ? "jelly"
            : origin.IsFrom<BubbleLocation>() ? "bubble"
            : origin.IsFrom<PerishableSpawnerLocation, RecurringEventSpawnerLocation>() ? "spawner"
            : origin.IsFrom<LevelBoosterLocation>() ? "booster"
            : origin.IsFrom<RewardsAreaLocation>() ? "reward_area"
            : "";
        EventBus<ReportEvent.BoardItemSpawn>.Raise(new(data, IsFirstItemSeen: true, trigger));
    }

    public void CountAsFull() => BoardEntity.SessionSummary.IncrementSlotFull(SlotFullCounter.BoardType.Main, SlotFull.SlotFullType.Board);

    /// <summary>Asked before the new item is placed; a split is counted once, by its first piece.</summary>
    private bool FillsTheBoard(ItemOrigin? origin) =>
        origin?.GetLocation<SplitBoosterLocation>() is { } split
            ? split.ItemIndex == 0 && FreePositions().Count() == Balance.BalanceBoosterConfig.AxeSplitCount
            : FreePositions().Count() == 1;

    private bool IsRecurringEventCurrency(BoardItemData data) =>
        Features
            .GetHandlers<ISpawnerEnergyConsumeHandler>()
            .OfType<IBoardItemCurrencyHandler>()
            .Any(handler => handler.GetCurrencySet()?.SetID == data.SetID);

    private void CountInSession(SessionDeed deed) => BoardEntity.CountInSession(deed, GetBoardType());

    /// <summary>For sets that join while the board is open.</summary>
    public static void RememberSpawnerSets(IEnumerable<BoardItemSetData> setDatas) =>
        _spawnerSetIDs.UnionWith(setDatas.Where(set => set.Items.Exists(item => item.CanSpawn())).Select(set => set.SetID));

    private void TrySendSpecialTaskEvents(BoardItemData data)
    {
        if (IsEventBoard || BoardTask.SpecialTaskEntity is not { } saved)
            return;
        if (BoardData.StoryData?.GetSpecialTaskData(saved.ActiveTaskID) is { } story && story.ItemSet == data.SetID)
            EventBus<ReportEvent.SpecialTaskMaxItemLevel>.Raise(new(story, data.Level));
    }

    private void ReportOrigin(ItemController item, ItemOrigin origin)
    {
        var place =
            origin.IsFrom<InventoryLocation>() ? ANALYTIC_EVENT_INVENTORY_NAME
            : origin.IsFrom<TrashLocation>() ? ANALYTIC_EVENT_TRASH_NAME
            : origin.IsFrom<RewardsAreaLocation>() ? ANALYTIC_EVENT_REWARD_AREA_NAME
            : null;
        if (place != null)
            ReportAction(Movable.BoardActionType.Drag, place, item.Entity.BoardIndex, item.Data);
        if (place == ANALYTIC_EVENT_INVENTORY_NAME)
            BoardParticleController.CreateRemoveFromInventoryLoop(item);
    }

    private void SendInitAnalyticsEvents()
    {
        if (Live.Session.IsBoardReported)
            return;
        Live.Session.IsBoardReported = true;
        EventBus<ReportEvent.BoardItems>.Raise(new(BoardEntity, BoardData, ReportEvent.TriggerPrefix.SessionStart.Value));
    }
}
