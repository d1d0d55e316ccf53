namespace RibbonRoom;

// What is remembered of packs and jokers follows them through the pile of won items.
public sealed partial class CardPackHandler
{
    /// <summary>
    /// One that the album no longer knows becomes what it is worth without an album, or it would keep her from all that lies below it.
    /// </summary>
    public void ConvertUnknownPack()
    {
        List<ItemRewardConvertConfig> standIns =
        [
            .. CardAlbumFeature.Config.Value.BackupConfigs,
            // Who withdraws a pack may take it from that list, too.
            .. CardAlbumFeature.Config.ReadBuiltIn().BackupConfigs,
        ];
        if (
            _openedReward is not { } pack
            || !FeatureItemReplacer.TryGetCounterpartItem(ItemRewardConvertType.GameItem, standIns, pack.SetID, pack.Level, out var standIn)
        )
            return;
        RemoveReward(pack);
        _openedReward = null;
        player.User.AddWonItem(standIn.SetID, standIn.Level, CardAlbumManager.ConversionReason);
        EventBusRaiser.SaveBoard();
        EventBusRaiser.RaiseUpdateRewardsArea();
    }

    private int GetPositionAmongPacks(RewardEntity reward) =>
        player.User.ActiveRewards.TakeWhile(other => other != reward).Count(IsPackOrJoker) + 1;

    private void RemoveOpenedReward()
    {
        if (_openedReward == null)
            return;
        if (CurrentGame.MainBoardData.GetBoardItemData(_openedReward.SetID, _openedReward.Level, skipWarning: true) is { } item)
            EventBus<ReportEvents.RewardTaken>.Raise(new(player, item));
        RemoveReward(_openedReward);
        _openedReward = null;
    }

    private void RemoveReward(RewardEntity reward)
    {
        int place = GetPositionAmongPacks(reward);
        player.User.RemoveWonItem(reward);
        RemoveSavedPack(AlbumEntity.RewardCardPacks, place);
        RemoveSavedPack(AlbumEntity.RewardJokerPacks, place);
    }

    private static void RemoveSavedPack<T>(List<T> savedPacks, int position)
        where T : ISavedCardPackOrJoker
    {
        savedPacks.RemoveAll(record => record.Index == position);
        foreach (var above in savedPacks.FindAll(record => record.Index > position))
            above.Index--;
    }

    private bool TryOpenJoker(ItemInfo item)
    {
        if (PackConfig.GetJokerCardPack(item.SetID) is not { } joker)
            return false;
        (OpenedJoker, JokerEndTimeMs) = (joker, 0);
        if (handler.AlbumConfig.UseJokerTimer)
        {
            var record = GetOrAddSavedPack(AlbumEntity.RewardJokerPacks, GetPositionAmongPacks(_openedReward!));
            if (record.EndTime < 1)
                record.EndTime = DateUtils.GetCurrentMilliseconds() + handler.AlbumConfig.JokerUseTime;
            JokerEndTimeMs = record.EndTime;
        }
        EventBusRaiser.SaveBoard();
        return true;
    }

    private void RemoveExpiredJokers()
    {
        long now = DateUtils.GetCurrentMilliseconds();
        foreach (var lost in AlbumEntity.RewardJokerPacks.FindAll(joker => joker.EndTime > 0 && joker.EndTime <= now))
        {
            if (player.User.ActiveRewards.Where(IsPackOrJoker).ElementAtOrDefault(lost.Index - 1) is { } reward)
                RemoveReward(reward);
            else
                AlbumEntity.RewardJokerPacks.Remove(lost);
            EventBusRaiser.RaiseUpdateRewardsArea();
        }
    }
}
