namespace RibbonRoom;

public partial class BoardController
{
    public const string ANALYTIC_EVENT_TRASH_NAME = "trash";
    public const string ANALYTIC_EVENT_INVENTORY_NAME = "inventory";
    public const string ANALYTIC_EVENT_REWARD_AREA_NAME = "reward_area";
    public const string ANALYTIC_EVENT_TASK_COMPLETE_NAME = "task";

    private static readonly HashSet<int> _spawnerSetIDs = [];

    /// <param name="from">A cell, or the name of a place beside the board; so is <paramref name="to"/>.</param>
    public void ReportAction(DraggableItem.BoardActionType action, object from, object to, BoardItemData item, BoardItemData? spawner = null)
    {
        if (SDKController.Instance?.AnalyticsEntity?.IsCollectAnalyticEventDisabled(BoardEntity) == true)
            return;
        EventBus<ReportEvent.BoardAction>.Raise(new(action, $"{from}", $"{to}", item, spawner));
    }

    /// <summary>Reports the first sight of a spawner's part, or of an event's currency.</summary>
    private void ReportFirstSight(BoardItemData data, ItemOrigin arrival)
    {
        var trigger = arrival switch
        {
            ItemOrigin.Merged or ItemOrigin.BesideMerge => "dezov",
            ItemOrigin.FromBox or ItemOrigin.Unpacked or ItemOrigin.Remains => "spawner",
            ItemOrigin.Upgraded => "booster",
            ItemOrigin.Won => "reward_area",
            _ => null,
        };
        if (IsRecurringEventCurrency(data))
            trigger ??= "spawner";
        else if (!_spawnerSetIDs.Contains(data.SetID))
            return;
        if (trigger != null)
            EventBus<ReportEvent.BoardItemSpawn>.Raise(new(data, IsFirstItemSeen: true, trigger));
    }

    public void CountAsFull() => BoardEntity.SessionSummary.IncrementSlotFull(SlotFullCounter.BoardType.Main, SlotFull.SlotFullType.Board);

    private bool IsRecurringEventCurrency(BoardItemData data) =>
        Features
            .GetHandlers<ISpawnerEnergyConsumeHandler>()
            .OfType<IBoardItemCurrencyHandler>()
            .Any(handler => handler.GetCurrencySet()?.SetID == data.SetID);

    private void CountInSession(SessionAction deed) => BoardEntity.CountInSession(deed, GetBoardType());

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

    private void ReportPanel(ItemController item, ItemOrigin arrival)
    {
        var panel = arrival switch
        {
            ItemOrigin.FromBag => ANALYTIC_EVENT_INVENTORY_NAME,
            ItemOrigin.FromBin => ANALYTIC_EVENT_TRASH_NAME,
            ItemOrigin.Won => ANALYTIC_EVENT_REWARD_AREA_NAME,
            _ => null,
        };
        if (panel != null)
            ReportAction(DraggableItem.BoardActionType.Drag, panel, item.Entity.BoardIndex, item.Data);
        if (arrival == ItemOrigin.FromBag)
            BoardParticleController.CreateRemoveFromInventoryLoop(item);
    }

    private void SendInitAnalyticsEvents()
    {
        if (CurrentGame.Session.IsBoardReported)
            return;
        CurrentGame.Session.IsBoardReported = true;
        EventBus<ReportEvent.BoardItems>.Raise(new(BoardEntity, BoardData, ReportEvent.TriggerPrefix.SessionStart.Value));
    }
}
