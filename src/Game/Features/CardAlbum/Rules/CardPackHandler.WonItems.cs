/*
 * Keeps the saved pack and joker records in step with the player's won items when a pack is
 * claimed, replaced or expires. A record points to its item by a number that starts at 1 and
 * counts only packs and jokers in ActiveRewards. The removals here go through RemovePackItem,
 * which drops the item and its records and moves the later records down. The opened item is shared
 * through _openedPackItem, which TryOpenPackOrJoker sets.
 */
namespace RibbonRoom;

// Packs and jokers are saved with their position among the won items. If one is removed, those above it move.
public sealed partial class CardPackHandler
{
    /// <summary>
    /// Replaces an opened pack that the config no longer contains. Otherwise the player could not reach the items below it.
    /// </summary>
    public void ReplaceUnknownPackWithPlaceholder()
    {
        // TryOpenPackOrJoker leaves the item set even when it returns false for a missing config,
        // so this can follow a failed opening.
        if (_openedPackItem == null)
            return;
        if (!TryGetPackPlaceholder(_openedPackItem, out var placeholder))
            return;
        RemovePackItem(_openedPackItem);
        _openedPackItem = null;
        player.User.AddWonItem(placeholder.SetID, placeholder.Level, CardAlbumManager.PackReplacementReason);
        EventBusRaiser.SavePlayerData();
        EventBusRaiser.RequestRewardsAreaUpdate();
    }

    private static bool TryGetPackPlaceholder(WonItemEntity packReward, out ItemInfo placeholder)
    {
        // The config may no longer contain the pack's placeholder item either, so the built-in config is searched as well.
        List<ItemRewardConversionConfig> conversions =
        [
            .. CardAlbumFeature.Config.Value.BackupConfigs,
            .. CardAlbumFeature.Config.ReadBuiltIn().BackupConfigs,
        ];
        return FeatureItemReplacer.TryGetReplacementItem(
            ItemRewardConversionType.GameItem,
            conversions,
            packReward.SetID,
            packReward.Level,
            out placeholder
        );
    }

    /// <summary>
    /// With a coin item, a pack and a joker in the list, the joker gets 2, because one pack stands
    /// before it. An item that is not in the list gets the total count plus 1.
    /// </summary>
    private int GetPackNumber(WonItemEntity reward) =>
        player.User.ActiveRewards.TakeWhile(other => other != reward).Count(IsPackOrJoker) + 1;

    private void RemoveOpenedPackItem()
    {
        if (_openedPackItem == null)
            return;
        // The board item is needed just for the analytics event, so the pack is removed even if
        // none is found.
        var item = CurrentGame.MainBoardData.GetItemInCurrentGeneration(_openedPackItem.SetID, _openedPackItem.Level, skipWarning: true);
        if (item != null)
            EventBus<AnalyticsEvents.RewardPlacedOnBoard>.Raise(new(player, item));
        RemovePackItem(_openedPackItem);
        _openedPackItem = null;
    }

    private void RemovePackItem(WonItemEntity reward)
    {
        // The number has to be read before the removal, since the item can no longer be found in
        // the list afterwards.
        int position = GetPackNumber(reward);
        player.User.RemoveWonItem(reward);
        // Packs and jokers share one numbering, so both lists must close the gap, whichever kind
        // was removed.
        RemoveSavedPack(AlbumEntity.RewardCardPacks, position);
        RemoveSavedPack(AlbumEntity.RewardJokerPacks, position);
    }

    private static void RemoveSavedPack<T>(List<T> savedPacks, int packNumber)
        where T : ISavedCardPackOrJoker
    {
        // Deleting comes before shifting, or the record above would take this number and be
        // deleted too. Removing 2 from 1, 2, 3 leaves 1 and 2.
        savedPacks.RemoveAll(record => record.Index == packNumber);
        foreach (var above in savedPacks.FindAll(record => record.Index > packNumber))
            above.Index--;
    }

    private bool TryOpenJoker(ItemInfo item)
    {
        var joker = PackConfig.GetJokerCardPack(item.SetID);
        if (joker == null)
            return false;
        OpenedJoker = joker;
        JokerEndTimeMs = handler.AlbumConfig.UseJokerTimer ? GetOrSetJokerEndTimeMs() : 0;
        EventBusRaiser.SavePlayerData();
        return true;
    }

    private long GetOrSetJokerEndTimeMs()
    {
        var savedJoker = GetOrAddSavedPack(AlbumEntity.RewardJokerPacks, GetPackNumber(_openedPackItem!));
        // An end time below 1 means that the timer has not started. The first opening starts it,
        // and later ones keep the saved time.
        if (savedJoker.EndTime < 1)
            savedJoker.EndTime = DateUtils.GetCurrentUnixMilliseconds() + handler.AlbumConfig.JokerUseTime;
        return savedJoker.EndTime;
    }

    private void RemoveExpiredJokers()
    {
        long now = DateUtils.GetCurrentUnixMilliseconds();
        // FindAll returns a separate list, so the loop may remove records from the saved one.
        var expiredJokers = AlbumEntity.RewardJokerPacks.FindAll(joker => joker.EndTime > 0 && joker.EndTime <= now);
        foreach (var expiredJoker in expiredJokers)
        {
            // Index is read anew on each pass because earlier removals lower it. If jokers 1 and 3
            // have expired, removing 1 turns 3 into 2.
            int indexAmongPacks = expiredJoker.Index - 1;
            var wonItem = player.User.ActiveRewards.Where(IsPackOrJoker).ElementAtOrDefault(indexAmongPacks);
            // RemovePackReward also removes the expired joker from the saved jokers.
            if (wonItem != null)
                RemovePackItem(wonItem);
            else
                AlbumEntity.RewardJokerPacks.Remove(expiredJoker);
            EventBusRaiser.RequestRewardsAreaUpdate();
        }
    }
}
