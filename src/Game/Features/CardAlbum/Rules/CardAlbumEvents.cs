namespace RibbonRoom;

public static partial class CardAlbumEvents
{
    public record struct StarCountChanged(int StarCount) : IEvent;

    /// <summary>Raised when the player can replace the cards of packs again.</summary>
    public record struct CardReplacementsRefilled : IEvent;
}

public static partial class AnalyticsEvents
{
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
    ) : IEvent;

    public record struct CardStarsReceived(int Amount, int AlbumID, int CategoryID, int CardID, string Reason, int CardStarBalance)
        : IEvent;

    public record struct CardStarsSpent(int Amount, string Reason, int CardStarBalance) : IEvent;

    public record struct CardPackOfferShown(CardPackOfferSlot OfferSlot) : IEvent;

    public record struct CardPackOfferBought(CardPackOfferSlot OfferSlot) : IEvent;
}
