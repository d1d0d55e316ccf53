/*
 * Turns the cards of an opened pack, or the card chosen with a joker, into album progress. Both
 * kinds of claim remove the reward first and then pass their cards to AddCardsToAlbum, which adds
 * them one at a time, grants completion rewards and refreshes the rewards area. The removal reads
 * _clickedPackOrJoker, so that field may be cleared only after the save change has run.
 */
namespace RibbonRoom;

// Adds cards to the album. Cards that the player already owns become stars.
public sealed partial class CardPackHandler
{
    /// <summary>Adds the cards of the pack to the album, and grants the rewards that they complete.</summary>
    public void ClaimCardsInPack()
    {
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            RemoveOpenedPackOrJoker();
            foreach (var card in CardsInPack)
                AlbumEntity.CountCardFromPack(card.StarCount);
            AddCardsToAlbum(CardsInPack, OpenedPack.ItemSetIDLevel, "card_pack");
        });
        _clickedPackOrJoker = null;
    }

    private void AddCardsToAlbum(IEnumerable<AlbumCard> cards, string packItemKey, string reason)
    {
        // The count is compared around the whole loop, so several duplicates in one claim raise a
        // single event with the final number.
        int starsBefore = AlbumEntity.StarCount;
        foreach (var card in cards)
            AddCardOrStarsForDuplicate(card, packItemKey, reason);
        if (starsBefore != AlbumEntity.StarCount)
            EventBus<CardAlbumEvents.StarCountChanged>.Raise(new(AlbumEntity.StarCount));
        handler.GrantPageAndAlbumCompletionRewards();
        EventRaiser.RequestRewardsAreaUpdate();
    }

    /// <summary>A card that the player already owns becomes stars.</summary>
    private void AddCardOrStarsForDuplicate(AlbumCard card, string packItemKey, string reason)
    {
        // The result of TryAddCard decides, while card.IsNewCard is only logged. If a pack holds
        // the same unowned 3-star card twice, the first copy is added and the second raises
        // StarCount by 3.
        bool isNew = AlbumEntity.TryAddCard(card.PageId, card.ID);
        LogManager.LogAlways(
            $"CardCollection Claiming Card Info CategoryID: {card.PageId} CardID: {card.ID} "
                + $"CardType: {card.CardType} StarCount: {card.StarCount} IsNewCard: {card.IsNewCard} isSuccess: {isNew}"
        );
        if (!isNew)
        {
            AlbumEntity.StarCount += card.StarCount;
            EventBus<AnalyticsEvents.CardStarsReceived>.Raise(
                new(card.StarCount, handler.ID, card.PageId, card.ID, reason, AlbumEntity.StarCount)
            );
        }
        EventBus<AnalyticsEvents.AlbumCardReceived>.Raise(
            new(handler.ID, card.PageId, card.ID, packItemKey, isNew ? "NEW" : "DUPE", reason, card.StarCount, card.CardType)
        );
    }
}
