/*
 * Carries album actions over the event bus as small value records, so the code that raises them
 * needs no reference to their handlers.
 */
namespace RibbonRoom.AnalyticsEvents;

/// <param name="CardPackID">The item that contained the card.</param>
/// <param name="NewOrDuplicate">"NEW" or "DUPE".</param>
public record struct AlbumCardReceived(
    int AlbumID,
    int CategoryID,
    int CardID,
    string CardPackID,
    string NewOrDuplicate,
    string Reason,
    int StarCount,
    CardType CardType
) : IBusEvent;

public record struct CardStarsReceived(int Amount, int AlbumID, int CategoryID, int CardID, string Reason, int CardStarBalance) : IBusEvent;

/// <summary>
/// `CardStarBalance` is the balance after the purchase: BuyStarStoreChest subtracts first, so
/// paying 4 of 10 stars reports 4 and 6.
/// </summary>
public record struct CardStarsSpent(int Amount, string Reason, int CardStarBalance) : IBusEvent;

public record struct CardPackOfferShown(CardPackOfferSlot OfferSlot) : IBusEvent;

public record struct CardPackOfferBought(CardPackOfferSlot OfferSlot) : IBusEvent;
