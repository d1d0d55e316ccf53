/*
 * Opens a joker, claims the card chosen with it and removes jokers whose time is up.
 * TryOpenPackOrJoker sets _clickedPackOrJoker before it calls TryOpenJoker, which needs it to find
 * the joker's saved record by position. RemoveExpiredJokers runs from the regular update while
 * joker timers are in use.
 */
namespace RibbonRoom;

// A joker becomes a card of the player's choice. It can expire some time after it was first opened.
public sealed partial class CardPackHandler
{
    public JokerCardPackConfig OpenedJoker { get; private set; } = null!;

    /// <summary>The time when the joker expires, or 0 if it does not expire.</summary>
    public long JokerExpiryTimeMs { get; private set; }

    public void ClaimJokerCard(AlbumCard card)
    {
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            RemoveOpenedPackOrJoker();
            AddCardsToAlbum([card], OpenedJoker.ItemSetIDLevel, "joker");
        });
        _clickedPackOrJoker = null;
    }

    private bool TryOpenJoker(ItemInfo item)
    {
        var joker = PackConfig.GetJokerCardPack(item.SetID);
        if (joker == null)
            return false;
        OpenedJoker = joker;
        JokerExpiryTimeMs = handler.AlbumConfig.UseJokerTimer ? GetOrSetJokerExpiryTimeMs() : 0;
        EventRaiser.RequestPlayerDataSave();
        return true;
    }

    private long GetOrSetJokerExpiryTimeMs()
    {
        var savedJoker = GetOrAddSavedPackOrJoker(AlbumEntity.RewardJokerPacks, GetPositionAmongPacksAndJokers(_clickedPackOrJoker!));
        // An end time below 1 means that the countdown has not started. Opening the joker again
        // therefore keeps the first deadline.
        if (savedJoker.EndTime < 1)
            savedJoker.EndTime = DateUtils.GetCurrentUnixMilliseconds() + handler.AlbumConfig.JokerUseTime;
        return savedJoker.EndTime;
    }

    private void RemoveExpiredJokers()
    {
        long now = DateUtils.GetCurrentUnixMilliseconds();
        var expiredJokers = AlbumEntity.RewardJokerPacks.FindAll(joker => joker.EndTime > 0 && joker.EndTime <= now);
        foreach (var expiredJoker in expiredJokers)
        {
            // Index counts from 1, but ElementAtOrDefault from 0. Each removal also lowers Index
            // in the later records of this list: if the jokers at 1 and 3 have expired, the second
            // is found at 2.
            int indexAmongPacks = expiredJoker.Index - 1;
            var wonItem = player.User.ActiveRewards.Where(IsPackOrJoker).ElementAtOrDefault(indexAmongPacks);
            if (wonItem != null)
                RemovePackOrJokerAndRenumberOthers(wonItem);
            else
                AlbumEntity.RewardJokerPacks.Remove(expiredJoker);
            EventRaiser.RequestRewardsAreaUpdate();
        }
    }
}
