/*
 * Keeps the saved records of packs and jokers in step with the won items. A record finds its item
 * by its place, a count over packs and jokers together. Claimed, exchanged and expired items leave
 * through Remove, which renumbers both record lists. Opening a joker starts its time if the album
 * uses the timer, and the regular check takes it away at the end.
 */
namespace RibbonRoom;

// What is remembered of packs and jokers follows them through the pile of won items.
public sealed partial class CardCollectionCardPackRewardController
{
    /// <summary>
    /// One that the album no longer knows becomes what it is worth without an album, or it would keep her from all that lies below it.
    /// </summary>
    public void ExchangeUnknown()
    {
        List<ItemRewardConvertConfig> standIns =
        [
            .. CardAlbumFeature.Config.Value.BackupConfigs,
            // Who withdraws a pack may take it from that list, too.
            .. CardAlbumFeature.Config.ReadBuiltIn().BackupConfigs,
        ];
        // With nothing opened, or no backup for its set and level, the item stays where it is.
        if (
            _opened is not { } pack
            || !ItemRewardConvertHandler.TryGetBackupItem(ItemRewardConvertType.GameItem, standIns, pack.SetID, pack.Level, out var standIn)
        )
            return;
        Remove(pack);
        _opened = null;
        player.User.Win(standIn.SetID, standIn.Level, CardCollectionHandlerManager.ConversionTrigger);
        EventBusRaiser.SaveBoard();
        EventBusRaiser.RewardAreaUIUpdate();
    }

    /// <summary>
    /// Counts from 1 and skips other items: in pack, other item, joker, the joker has place 2.
    /// </summary>
    private int PlaceOf(RewardEntity reward) => player.User.ActiveRewards.TakeWhile(other => other != reward).Count(IsCard) + 1;

    private void RemovePackRewardFromRewardArea()
    {
        if (_opened == null)
            return;
        if (CurrentGame.MainBoard.GetBoardItemData(_opened.SetID, _opened.Level, skipWarning: true) is { } item)
            EventBus<ReportEvent.RewardGet>.Raise(new(player, item));
        Remove(_opened);
        _opened = null;
    }

    private void Remove(RewardEntity reward)
    {
        // Read before the removal, as a reward no longer in the list would get the number after
        // the last card.
        int place = PlaceOf(reward);
        player.User.RemoveActiveReward(reward);
        Forget(Album.RewardCardPacks, place);
        Forget(Album.RewardJokerPacks, place);
    }

    /// <summary>
    /// With place 2 gone, records at 1, 2 and 4 become 1 and 3. A list without a record there still
    /// has to move up.
    /// </summary>
    private static void Forget<T>(List<T> records, int place)
        where T : ICardItemRecord
    {
        records.RemoveAll(record => record.Index == place);
        foreach (var above in records.FindAll(record => record.Index > place))
            above.Index--;
    }

    private bool CreateJokerCardPackReward(ItemInfo item)
    {
        if (Config.GetJokerCardPack(item.SetID) is not { } joker)
            return false;
        (SelectedJokerCardPack, JokerEndTime) = (joker, 0);
        if (handler.Album.UseJokerTimer)
        {
            var record = Remember(Album.RewardJokerPacks, PlaceOf(_opened!));
            // Only the first opening sets the deadline; a later one finds it and keeps it.
            if (record.EndTime < 1)
                record.EndTime = DateUtils.CurrentMillisecond() + handler.Album.JokerUseTime;
            JokerEndTime = record.EndTime;
        }
        EventBusRaiser.SaveBoard();
        return true;
    }

    private void ProcessRewardJokerCards()
    {
        long now = DateUtils.CurrentMillisecond();
        // An EndTime of 0 means no deadline runs yet. FindAll returns a new list, so records may
        // go meanwhile, and Remove lowers the Index of those still to come: of lost jokers at 1
        // and 3, the second is then found at 2.
        foreach (var lost in Album.RewardJokerPacks.FindAll(joker => joker.EndTime > 0 && joker.EndTime <= now))
        {
            if (player.User.ActiveRewards.Where(IsCard).ElementAtOrDefault(lost.Index - 1) is { } reward)
                Remove(reward);
            else
                Album.RewardJokerPacks.Remove(lost);
            EventBusRaiser.RewardAreaUIUpdate();
        }
    }
}
