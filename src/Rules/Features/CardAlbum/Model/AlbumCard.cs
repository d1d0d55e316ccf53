namespace RibbonRoom;

/// <summary>A card that was picked from a pack or is shown in the album.</summary>
/// <param name="IsOwned">True if the player already had the card before it was picked.</param>
public sealed record AlbumCard(int PageId, int ID, CardType CardType, int StarCount, bool IsOwned)
{
    public bool IsNewCard => !IsOwned;

    public bool IsGolden => CardType == CardType.Golden;

    public static AlbumCard Create(int pageId, CardConfig card, CardCollectionAlbumEntity albumEntity) =>
        new(pageId, card.ID, card.CardType, card.StarCount, albumEntity.HasCard(pageId, card.ID));
}
