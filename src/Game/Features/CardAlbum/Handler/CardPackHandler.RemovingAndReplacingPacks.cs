namespace RibbonRoom;

// Packs and jokers are saved with their position in the rewards area. If one is removed, the positions of those above it change.
public sealed partial class CardPackHandler
{
    /// <summary>
    /// Replaces a clicked pack that the config no longer contains. Otherwise the player could not reach the items below it.
    /// </summary>
    public void ReplaceClickedPackMissingInConfig() =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            if (_clickedPackOrJoker == null)
                return;
            if (!TryGetPlaceholderForPack(_clickedPackOrJoker, out var placeholder))
                return;
            RemovePackOrJokerAndRenumberOthers(_clickedPackOrJoker);
            _clickedPackOrJoker = null;
            player.User.AddWonItem(placeholder.SetID, placeholder.Level, CardAlbumManager.CardPackReplacementReasonForAnalytics);
            EventRaiser.RequestPlayerDataSave();
            EventRaiser.RequestRewardsAreaUpdate();
        });

    private static bool TryGetPlaceholderForPack(WonItemEntity packReward, out ItemInfo placeholder)
    {
        // The config may no longer contain the pack's placeholder item either, so the built-in config is searched as well.
        List<ItemRewardConversionConfig> conversions =
        [
            .. CardAlbumFeature.RemoteConfig.Value.BackupConfigs,
            .. CardAlbumFeature.RemoteConfig.ReadBuiltInValue().BackupConfigs,
        ];
        return InactiveFeatureItemReplacer.TryGetReplacementItem(
            ReplacementItemKind.GameItem,
            conversions,
            packReward.SetID,
            packReward.Level,
            out placeholder
        );
    }

    private int GetPositionAmongPacksAndJokers(WonItemEntity reward) =>
        player.User.ActiveRewards.TakeWhile(other => other != reward).Count(IsPackOrJoker) + 1;

    private void RemoveOpenedPackOrJoker()
    {
        if (_clickedPackOrJoker == null)
            return;
        var item = CurrentGame.MainBoardData.GetItemInCurrentChainVersion(
            _clickedPackOrJoker.SetID,
            _clickedPackOrJoker.Level,
            skipWarning: true
        );
        if (item != null)
            EventBus<AnalyticsEvents.RewardTakenFromRewardsArea>.Raise(new(player, item));
        RemovePackOrJokerAndRenumberOthers(_clickedPackOrJoker);
    }

    private void RemovePackOrJokerAndRenumberOthers(WonItemEntity reward)
    {
        int position = GetPositionAmongPacksAndJokers(reward);
        player.User.RemoveWonItem(reward);
        RemoveSavedPackOrJokerAndRenumberOthers(AlbumEntity.RewardCardPacks, position);
        RemoveSavedPackOrJokerAndRenumberOthers(AlbumEntity.RewardJokerPacks, position);
    }

    private static void RemoveSavedPackOrJokerAndRenumberOthers<T>(List<T> savedPacksOrJokers, int position)
        where T : ISavedCardPackOrJoker
    {
        savedPacksOrJokers.RemoveAll(record => record.Index == position);
        foreach (var above in savedPacksOrJokers.FindAll(record => record.Index > position))
            above.Index--;
    }
}
