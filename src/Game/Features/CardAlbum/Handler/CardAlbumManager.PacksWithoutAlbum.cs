/*
 * Keeps card packs and jokers in step with the album, both in the rewards area and in the extra
 * items of tasks. With an active album, tasks receive packs chosen by their reward, and won packs
 * go to the current album's CardPackHandler. Without one, packs in the rewards area turn into
 * placeholder items and packs on tasks are removed, but not while album content is still awaited.
 * Changes to many tasks end with one TaskRewardsChanged event.
 */
namespace RibbonRoom;

// Handles the player's card packs. While there is no album for them, they are replaced by placeholder items.
public sealed partial class CardAlbumManager
    : IHasRewardsWithFeatureItems,
        IFeatureWithTaskRewardItems,
        IFeatureWithRewardsAreaItems,
        IPlayerActionHandler
{
    internal const string CardPackReplacementReasonForAnalytics = "card_pack_conversion";

    /// <summary>True if the album config or the content of a started album is not available yet.</summary>
    private bool IsWaitingForAlbumContent =>
        CardAlbumFeature.RemoteConfig.IsUsingBuiltInFallback || _albums.Exists(album => album.IsContentMissing);

    /// <summary>
    /// An item that the main board's current chain version does not know gives null and counts as
    /// no pack.
    /// </summary>
    internal static bool IsCardPackOrJoker(ItemInfo item) =>
        CurrentGame.MainBoardData.GetItemInCurrentChainVersion(item, skipWarning: true)?.IsCardAlbumItem() == true;

    public void RegisterWithFeatureItemReplacer() => InactiveFeatureItemReplacer.RegisterObjectWithRewards(this);

    /// <summary>
    /// Only the FeatureItem rule adds packs. Other rules remove them, unless content is awaited,
    /// because the packs may become usable once it arrives.
    /// </summary>
    public void ReplaceUnavailableItemRewards(ItemRewardConversionEvents.ItemReplacementRule replacementRule)
    {
        if (replacementRule.ReplacementItemKind == ReplacementItemKind.FeatureItem)
            AddCardPacksToActiveTasks();
        else if (!IsWaitingForAlbumContent)
            RemoveUnusableCardPacks();
    }

    private void AddCardPacksToActiveTasks()
    {
        foreach (var tasks in GetActiveTasksOfEachBoard())
            AddRewardItemsToTasks(tasks);
        EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
    }

    private void RemoveUnusableCardPacks()
    {
        // While an end popup is due, packs in the rewards area are left for a later conversion.
        // Tasks lose their packs in either case.
        var willConvertPacksAfterEndPopup = _albums.Exists(album => album.EventRun.IsEndPopupDue);
        if (!willConvertPacksAfterEndPopup)
            ReplaceCardPacksWithPlaceholders();
        foreach (var task in GetActiveTasksOfEachBoard().SelectMany(tasks => tasks))
            RemoveTaskCardPacks(task);
        EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
    }

    /// <summary>Replaces all packs and jokers by placeholder items, unless the player can open them soon.</summary>
    /// <returns>The placeholder items.</returns>
    internal List<RewardEntry> ReplaceCardPacksWithPlaceholders()
    {
        var canPlayerOpenPacksSoon = IsActive || IsWaitingForAlbumContent || _albums.Exists(album => album.CanStartWithinOneDay);
        if (canPlayerOpenPacksSoon)
            return [];
        // FindAll builds a separate list, but its entries are the saved objects, so the loop below
        // changes the save in place and the length of ActiveRewards stays the same.
        var packs = _player.User.ActiveRewards.FindAll(reward => IsCardPackOrJoker(new(reward.SetID, reward.Level)));
        List<RewardEntry> convertedItems = [];
        foreach (var pack in packs)
        {
            var placeholder = ReplaceCardPackWithPlaceholder(pack);
            convertedItems.Add(RewardEntry.CreateForItem(placeholder.SetID, placeholder.Level, 1));
        }
        EventBus<BoardEvents.UpdateTopItemInRewardsArea>.Raise(new());
        return convertedItems;
    }

    /// <summary>
    /// Moves packs that cannot be opened yet to the bottom of the rewards area, so that the player can reach the other items.
    /// </summary>
    public void OnRewardsAreaItemClicked(ItemInfo itemInfo)
    {
        // An active album handles the click itself, in CardAlbum.OnRewardsAreaItemClicked.
        if (IsActive)
            return;
        _player.User.MoveWonItemsBehindOthers(reward => IsCardPackOrJoker(new(reward.SetID, reward.Level)));
        var tray = CurrentGame.RewardFlights.FlightTargets.BoardRewardsArea!;
        CurrentGame.WarningTexts.Show(tray.WorldPosition, Localizer.GetText("key_card_pack_waits"));
    }

    public void OnItemWon(ItemInfo item)
    {
        if (!IsCardPackOrJoker(item))
            return;
        if (IsActive)
        {
            CurrentAlbum!.CardPackHandler.OnPackAddedToRewardsArea(item);
            return;
        }
        if (IsWaitingForAlbumContent)
            return;
        // Equal packs cannot be told apart by set and level, so one win converts just the last
        // match.
        var addedReward = _player.User.ActiveRewards.FindLast(reward => reward.SetID == item.SetID && reward.Level == item.Level);
        if (addedReward != null)
            ReplaceCardPackWithPlaceholder(addedReward);
    }

    public void AddRewardItemsToTasks(List<CustomerTask> tasks)
    {
        if (!IsActive)
            return;
        // The list of extra items is null until the task was checked for a card pack. After that, the task keeps its pack.
        foreach (var task in tasks)
        {
            if (task.ExtraItems == null && task.BoardTaskType != BoardTaskType.Special)
                SetTaskCardPack(task, GetCardPackForTask(task));
        }
    }

    /// <summary>
    /// Replaces a pack that the task already has, whereas AddRewardItemsToTasks skips tasks whose
    /// list is not null.
    /// </summary>
    public void AddRewardItemToTimeLimitedTask(CustomerTask task, ConfiguredItemReward itemReward)
    {
        if (IsActive)
            SetTaskCardPack(task, itemReward);
    }

    private static void SetTaskCardPack(CustomerTask task, ConfiguredItemReward? cardPack)
    {
        // Removing first prevents a second pack on the task. It can also set the list to null, so
        // the list must be created after it. Without a pack, the empty list remains and marks the
        // task as checked.
        RemoveTaskCardPacks(task);
        task.ExtraItems ??= [];
        if (cardPack != null)
            task.ExtraItems.Add(new() { SetIDLevel = cardPack.SetIDLevel, Quantity = cardPack.Quantity });
    }

    private static void RemoveTaskCardPacks(CustomerTask task)
    {
        task.ExtraItems?.RemoveAll(item => IsCardPackOrJoker(item.ToItemInfo()));
        // Null makes the task count as unchecked, so it can get a pack when an album is active
        // again.
        if (task.ExtraItems is [])
            task.ExtraItems = null;
    }

    private ConfiguredItemReward? GetCardPackForTask(CustomerTask task)
    {
        if (task.BoardTaskType == BoardTaskType.TimeLimited)
            return GetCardPackForTimedTask();
        // A task belongs to an event if some event board lists it among its active tasks. Its XP
        // then selects the pack from the event table; other tasks are matched by their coins.
        bool isEventTask = _player.BoardEventEntities?.Exists(board => board?.BoardTask?.ActiveTasks?.Contains(task) == true) == true;
        var cardRewards = isEventTask ? Config.EventTaskRewards : Config.TaskRewards;
        int taskReward = isEventTask ? task.XP : task.CoinReward;
        // Both limits are inclusive and the first match wins: with ranges 10–20 and 20–30, a
        // reward of 20 gets the item of the first. Outside all ranges the task gets no pack.
        return cardRewards.Find(reward => reward.MinAmount <= taskReward && taskReward <= reward.MaxAmount)?.Item;
    }

    /// <summary>Returns the card pack for a timed task that appeared before the album was active.</summary>
    private ConfiguredItemReward? GetCardPackForTimedTask()
    {
        var config = CurrentGame.Balance.TimeLimitedTaskConfig;
        if (config == null)
            return null;
        var isExtraItemActive = config.GetTodaysRewardRules() is { IsExtraItemActive: true };
        return isExtraItemActive ? config.FindItemRewardOfCurrentTask(_player) : null;
    }

    /// <summary>
    /// Yields the main board's tasks first. OfType drops the null lists of boards that have no
    /// tasks.
    /// </summary>
    private IEnumerable<List<CustomerTask>> GetActiveTasksOfEachBoard() =>
        (_player.BoardEventEntities ?? [])
            .Select(board => board?.BoardTask?.ActiveTasks)
            .Prepend(_player.BoardTask?.ActiveTasks)
            .OfType<List<CustomerTask>>();

    /// <returns>The placeholder item, or the pack itself if it has none.</returns>
    private ItemInfo ReplaceCardPackWithPlaceholder(WonItemEntity reward)
    {
        var hasPlaceholder = InactiveFeatureItemReplacer.TryGetPlaceholderItem(
            FeatureType.CardCollection,
            reward.SetID,
            reward.Level,
            out var placeholder
        );
        if (!hasPlaceholder)
            return reward.ToItemInfo();
        // Overwrites the saved entry instead of adding a new one, so the item keeps its place in
        // the rewards area.
        reward.SetID = placeholder.SetID;
        reward.Level = placeholder.Level;
        EventBus<AnalyticsEvents.RewardAddedToRewardsArea>.Raise(
            new(
                _player,
                CurrentGame.MainBoardData.GetItemInCurrentChainVersion(placeholder, skipWarning: true),
                CardPackReplacementReasonForAnalytics
            )
        );
        return placeholder;
    }

    private void ReplaceCardPacksAndShowPlaceholders()
    {
        // The save is changed here at once, while the display waits for an idle player and is not
        // awaited.
        var convertedItems = new GrantedRewards(ReplaceCardPacksWithPlaceholders());
        convertedItems.ShowWhenPlayerIsIdle(new() { TitleKey = "key_offer_gifts_arrive" }).FireAndForget();
    }
}
