/*
 * Turns what the player leaves behind into rewards when the event ends. GetUnclaimedRewards walks
 * through the reward bubble, the queued merge rewards and the board, and works out what each item
 * is worth. GrantRemainingRewards collects that list and the coins for the bubble's furniture,
 * then empties all three places and grants both. On the way it stores text keys that ShowEndPopup
 * reads, so the popup has its text only after the rewards were granted on the same handler.
 */
namespace RibbonRoom;

// Grants what is left on the board when the event ends: presents, currencies and the contents of crates.
public sealed partial class MiniBoardProgressionHandler
{
    /// <summary>
    /// Filled by SetRemainingRewardsTexts and kept in memory only, so a new handler starts with an
    /// empty list.
    /// </summary>
    private readonly List<string> _remainingRewardsTextKeys = [];

    /// <summary>
    /// Runs lazily and reads the save while it is enumerated, so a caller must collect the results
    /// before the items are removed.
    /// </summary>
    public IEnumerable<IReward> GetUnclaimedRewards()
    {
        var savedBoard = SavedProgress;
        var mergeRewardsWithoutFreeCell = savedBoard.MergedRewardsQueue.SelectMany(waiting => waiting.MergedRewards);
        foreach (var reward in savedBoard.ActiveRewards.Concat(mergeRewardsWithoutFreeCell))
        foreach (var unclaimed in GetUnclaimedRewardsOfItem(reward.ToItemInfo(), reward.GameMainReward, reward.ItemEntity))
            yield return unclaimed;

        foreach (var position in savedBoard.MiniBoardAreaEntity.Positions)
        {
            if (position.Item is not { } item)
                continue;
            foreach (var unclaimed in GetUnclaimedRewardsOfItem(item.ToItemInfo(), item.GameMainReward, item))
                yield return unclaimed;
        }
    }

    /// <summary>
    /// The first match decides: a present gives its own reward, a currency item its amount, and a
    /// crate its remaining contents. Plain furniture gives nothing here; pieces in the reward
    /// bubble are exchanged for coins by GetCurrencyValueOfItemsInRewardBubble.
    /// </summary>
    private IEnumerable<IReward> GetUnclaimedRewardsOfItem(ItemInfo itemInfo, CombinedReward? present, MiniBoardItemEntity? itemEntity)
    {
        if (present != null)
            return [present];
        var currencyReward = FindCurrencyRewardOfItem(itemInfo);
        if (currencyReward != null)
            return [currencyReward];
        var isCrate = MiniBoardData.GetItemData(itemInfo.SetID, itemInfo.Level, skipWarning: true) is PerishableSpawnerBoardItem;
        // The remaining capacity is stored only in the saved item, so a crate without one yields
        // nothing.
        return isCrate && itemEntity != null ? PickRewardsLeftInCrate(itemInfo.SetID, itemEntity.CurrentCapacity) : [];
    }

    private ConfiguredCurrencyReward? FindCurrencyRewardOfItem(ItemInfo itemInfo)
    {
        if (!MiniBoardData.IsCurrencyItemSet(itemInfo.SetID))
            return null;
        var data = MiniBoardData.GetItemData(itemInfo.SetID, itemInfo.Level, skipWarning: true);
        return data is CollectableBoardItem currency ? new() { Id = itemInfo.SetID, Quantity = currency.GetRewardAmount() } : null;
    }

    /// <summary>
    /// The count is lowered before each pick, so PickItemFromCrate receives the number of items
    /// left afterwards: a count of 3 picks with 2, 1 and 0. A fraction adds one more pick: 2.5
    /// picks with 1, 0 and 0. A pick without any worth is skipped but still uses up its place.
    /// </summary>
    private IEnumerable<IReward> PickRewardsLeftInCrate(int crateSetID, float remainingItemCount)
    {
        while (remainingItemCount > 0)
        {
            remainingItemCount--;
            var pickedItem = SavedBoard.PickItemFromCrate(crateSetID, (int)remainingItemCount);
            var reward = pickedItem == null ? null : FindRewardOfCrateItem(pickedItem);
            if (reward != null)
                yield return reward;
        }
    }

    /// <summary>Returns the reward in a present, or the currency that the item gives. Other items are not worth anything.</summary>
    private IReward? FindRewardOfCrateItem(SpawnableItemConfig item)
    {
        if (item.Reward != null)
            return item.Reward;
        return FindCurrencyRewardOfItem(ItemKeyConverter.ParseItemInfo(item.SetIDLevel));
    }

    /// <summary>Removes the items and grants their rewards in one save, so that a crash can neither lose nor duplicate rewards.</summary>
    protected override GrantedRewards GrantRemainingRewards() =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            // The contents of crates are picked at random, so this list must be created only once.
            var unclaimed = GetUnclaimedRewards().GetValidRewards().CombineEqualRewards();
            // Must be read before the removal below, because the value is calculated from the
            // items in the reward bubble.
            var coins = GetCurrencyValueOfItemsInRewardBubble();
            RemoveAllItemsAndUnplacedRewards();
            SetRemainingRewardsTexts(hasUnclaimedRewards: unclaimed.Count > 0, hasCoinsForItems: coins != null);

            return GrantedRewards.CombineGrantedRewards([
                unclaimed.GrantReward(Content.CodeName + "_unclaimedrewards"),
                coins.GrantReward(RecurringEventCurrencyConversionPopup.GetRewardReasonForAnalytics(this)),
            ]);
        });

    public override void ShowEndPopup(GrantedRewards remainingRewards)
    {
        if (remainingRewards.Rewards.Count > 0)
            RecurringEventGrantedRewardsPopup.Open(
                this,
                remainingRewards,
                string.Join(' ', _remainingRewardsTextKeys.Select(GetEventText)),
                nameForAnalytics: $"feature_unclaimed_rewards_{Content.CodeName}"
            );
        else
            base.ShowEndPopup(remainingRewards);
    }

    /// <summary>
    /// Only the items are taken off the board. The cells stay, because ResetRoomIfCellsMissing
    /// compares their number with the expected size of the room.
    /// </summary>
    private void RemoveAllItemsAndUnplacedRewards()
    {
        var savedBoard = SavedProgress;
        savedBoard.ActiveRewards = [];
        savedBoard.MergedRewardsQueue = new();
        savedBoard.MiniBoardAreaEntity.Positions.ForEach(position => position.Item = null);
    }

    private void SetRemainingRewardsTexts(bool hasUnclaimedRewards, bool hasCoinsForItems)
    {
        // The list outlives a single call, so keys from an earlier call would otherwise appear in
        // the popup again.
        _remainingRewardsTextKeys.Clear();
        if (hasUnclaimedRewards)
            _remainingRewardsTextKeys.Add("key_unclaimed_popup_info");
        if (hasCoinsForItems)
            _remainingRewardsTextKeys.Add("key_currency_conversion_text");
    }
}
