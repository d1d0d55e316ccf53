namespace RibbonRoom;

// Packs among the won items and on tasks. Without an album to put their cards into, they are worth their stand-ins.
public sealed partial class CardCollectionHandlerManager
    : IItemRewardConvertHandler,
        IExtraRewardItemOnBoardTaskHandler,
        INonSpawnableBoardItemHandler,
        IEventReceiver<BoardEvent.ActiveRewardAdded>
{
    internal const string ConversionTrigger = "card_pack_conversion";

    /// <summary>There may be an album that takes her packs: its record or its pictures are not here just now.</summary>
    private bool IsAlbumAwaited => CardAlbumFeature.Config.IsAwaited || _albums.Exists(album => album.IsAwaited);

    /// <summary>
    /// An item without board data counts as no card item: the null result is not equal to true.
    /// </summary>
    internal static bool IsCardItem(ItemInfo item) =>
        CurrentGame.MainBoard.GetBoardItemData(item, skipWarning: true)?.IsCardCollectionItem() == true;

    public void InitializeItemRewardConversion() => ItemRewardConvertHandler.TryAddConvertHandler(this);

    public void ItemRewardConvertUpdated(ItemRewardConvertEvent.FeatureStatusUpdated e)
    {
        if (e.ItemRewardConvertType == ItemRewardConvertType.FeatureItem)
        {
            foreach (var tasks in AllTasks())
                TryAddExtraRewardItemToActiveTasks(tasks);
            EventBus<TaskEvent.PayChanged>.Raise(new());
            return;
        }
        if (IsAlbumAwaited)
            return;
        if (!_albums.Exists(album => album.Turn.IsGoodbyeDue))
            ExchangePacks();
        foreach (var task in AllTasks().SelectMany(tasks => tasks))
            RemoveCardItems(task);
        EventBus<TaskEvent.PayChanged>.Raise(new());
    }

    /// <summary>They stay what they are when another album follows at once.</summary>
    /// <returns>What has come in their place.</returns>
    internal List<RewardEntry> ExchangePacks()
    {
        // WillTakePacks looks one day ahead: with pictures present and the level reached, an album
        // that starts in 20 hours keeps the packs, one that starts in 30 hours does not.
        if (IsActive || IsAlbumAwaited || _albums.Exists(album => album.WillTakePacks))
            return [];
        List<RewardEntry> standIns = [];
        foreach (var pack in _player.User.ActiveRewards.FindAll(reward => IsCardItem(new(reward.SetID, reward.Level))))
        {
            Exchange(pack);
            standIns.Add(RewardEntry.Item(pack.SetID, pack.Level, 1));
        }
        EventBus<BoardEvent.UpdateLastRewardUIFromRewardArea>.Raise(new());
        return standIns;
    }

    /// <summary>Packs that wait for a book keep nobody from what lies below them.</summary>
    public void OnNonSpawnableBoardItemClick(ItemInfo itemInfo)
    {
        // The active album's own handler opens the pack, so this one only answers when no album is
        // active.
        if (IsActive)
            return;
        _player.User.LayBelow(reward => IsCardItem(new(reward.SetID, reward.Level)));
        var tray = MasterController.Instance.Flights.AnimationEndTargets.GameplayActiveRewards!;
        MasterController.Instance.CommonFactoryService.WarningTextFactory.Throw(tray.WorldPosition, Localizer.Text("key_card_pack_waits"));
    }

    public void OnEvent(BoardEvent.ActiveRewardAdded e)
    {
        if (!IsCardItem(new(e.SetID, e.Level)))
            return;
        // Several equal packs may be waiting, so without an active album the last match is taken
        // as the one that has just arrived.
        if (IsActive)
            ActiveCardCollectionHandler!.CardPackRewardController.OnActiveRewardAdded(new(e.SetID, e.Level));
        else if (
            !IsAlbumAwaited
            && _player.User.ActiveRewards.FindLast(reward => (reward.SetID, reward.Level) == (e.SetID, e.Level)) is { } arrived
        )
            Exchange(arrived);
    }

    public void TryAddExtraRewardItemToActiveTasks(List<BoardTaskItem> tasks)
    {
        if (!IsActive)
            return;
        // A card goes on paying what it shows, whatever today's orders pay; without a list it has not been asked yet.
        foreach (var task in tasks.Where(task => task is { ExtraItems: null, BoardTaskType: not BoardTaskType.Special }))
            SetCardItem(task, GetBoardTaskExtraRewardItem(task));
    }

    public void TryAddExtraRewardItemToActiveTimeTask(BoardTaskItem task, GameItemReward itemReward)
    {
        // Unlike the method above, this also replaces the card item of a task that already has a
        // list.
        if (IsActive)
            SetCardItem(task, itemReward);
    }

    private static void SetCardItem(BoardTaskItem task, GameItemReward? item)
    {
        // Removal comes first because it turns an emptied list into null. The list made afterwards
        // stays even when there is no item, which marks the task as asked, so
        // TryAddExtraRewardItemToActiveTasks passes it over next time.
        RemoveCardItems(task);
        task.ExtraItems ??= [];
        if (item != null)
            task.ExtraItems.Add(new() { SetIDLevel = item.SetIDLevel, Quantity = item.Quantity });
    }

    private static void RemoveCardItems(BoardTaskItem task)
    {
        task.ExtraItems?.RemoveAll(item => IsCardItem(item.ToItemInfo()));
        // Null means not asked yet, so a later album can give this task a card item again.
        if (task.ExtraItems is [])
            task.ExtraItems = null;
    }

    private GameItemReward? GetBoardTaskExtraRewardItem(BoardTaskItem task)
    {
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            return GetTimeLimitedTaskItem();
        // A null anywhere along the chain counts as not found, and the task is then treated as one
        // of the main board.
        bool isOfEvent = _player.BoardEventEntities?.Exists(board => board?.BoardTask?.ActiveTasks?.Contains(task) == true) == true;
        var (rewards, pay) = isOfEvent ? (Config.EventTaskRewards, task.XP) : (Config.TaskRewards, task.CoinReward);
        // Both bounds belong to the range and the first fitting entry wins: with 10 to 20, a pay
        // of 20 fits and 21 does not. Without a fit the task gets no card item.
        return rewards.Find(reward => reward.MinAmount <= pay && pay <= reward.MaxAmount)?.Item;
    }

    /// <summary>For a timed task that is older than the album.</summary>
    private GameItemReward? GetTimeLimitedTaskItem() =>
        CurrentGame.Balance.BalanceTimeLimitedTask is { } config && config.ReturnCurrentDayRewarding() is { IsExtraItemActive: true }
            ? config.ReturnActiveExtraRewardItem(_player)
            : null;

    /// <summary>
    /// Yields the main board's list first, then those of the events; OfType drops the missing ones.
    /// They are the live lists, so callers change the tasks themselves.
    /// </summary>
    private IEnumerable<List<BoardTaskItem>> AllTasks() =>
        (_player.BoardEventEntities ?? [])
            .Select(board => board?.BoardTask?.ActiveTasks)
            .Prepend(_player.BoardTask?.ActiveTasks)
            .OfType<List<BoardTaskItem>>();

    private void Exchange(RewardEntity reward)
    {
        if (!ItemRewardConvertHandler.TryGetGameItem(FeatureType.CardCollection, reward.SetID, reward.Level, out var standIn))
            return;
        (reward.SetID, reward.Level) = (standIn.SetID, standIn.Level);
        EventBus<ReportEvent.RewardSpawn>.Raise(
            new(_player, CurrentGame.MainBoard.GetBoardItemData(standIn, skipWarning: true), ConversionTrigger)
        );
    }
}
