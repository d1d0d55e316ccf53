namespace RibbonRoom;

/// <summary>A card as it is drawn and shown.</summary>
/// <param name="IsTaken">The player had it already.</param>
public sealed record CardCollectionCardViewInfo(int CategoryID, int ID, CardType CardType, int StarCount, bool IsTaken)
{
    public bool IsNewCard => !IsTaken;

    public bool IsGolden => CardType == CardType.Golden;

    public static CardCollectionCardViewInfo Of(int categoryID, CardConfig card, CardCollectionAlbumEntity record) =>
        new(categoryID, card.ID, card.CardType, card.StarCount, record.IsCardTaken(categoryID, card.ID));
}
