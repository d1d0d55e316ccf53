namespace RibbonRoom;

/// <summary>A card as it is drawn and shown.</summary>
/// <param name="IsOwned">The player had it already.</param>
public sealed record AlbumCardInfo(int CategoryID, int ID, CardType CardType, int StarCount, bool IsOwned)
{
    public bool IsNewCard => !IsOwned;

    public bool IsGolden => CardType == CardType.Golden;

    public static AlbumCardInfo Create(int categoryID, CardConfig card, CardCollectionAlbumEntity record) =>
        new(categoryID, card.ID, card.CardType, card.StarCount, record.HasCard(categoryID, card.ID));
}
