namespace RibbonRoom;

/// <summary>What happens in an album of cards.</summary>
public static partial class CardCollectionEvent
{
    public record struct StarCountChanged(int StarCount) : IEvent;

    /// <summary>The player can have the cards of a pack drawn anew again.</summary>
    public record struct CardPackRewardReplaceReset : IEvent;
}

public static partial class ReportEvent
{
    /// <param name="CardPackID">The item that it came out of.</param>
    /// <param name="GetTypeParam">"NEW" or "DUPE".</param>
    public record struct CardCollectionCardGet(
        int AlbumID,
        int CategoryID,
        int CardID,
        string CardPackID,
        string GetTypeParam,
        string Trigger,
        int StarCount,
        CardType CardType
    ) : IEvent;

    public record struct CardCollectionCardStarGet(int Amount, int AlbumID, int CategoryID, int CardID, string Trigger, int CardStarBalance)
        : IEvent;

    public record struct CardCollectionCardStarSpend(int Amount, string Trigger, int CardStarBalance) : IEvent;

    public record struct CardCollectionCardSalesShown(CardSaleSlot CardSaleSlot) : IEvent;

    public record struct CardCollectionCardSalesGet(CardSaleSlot CardSaleSlot) : IEvent;
}
