/*
 * Reads the first album of the built-in card config and puts drawn cards into an album save.
 */
using Newtonsoft.Json.Linq;

namespace Tests.CardAlbumTests;

internal static class BuiltInCardAlbum
{
    public static CardAlbumConfig LoadConfig() =>
        JObject.Parse(Assets.ReadText("service/default/qr_card_collection.json"))["Rules"]![0]!["Force"]!
            .ToObject<CardCollectionConfig>()!
            .Collections[0];

    public static NormalCardPackConfig GetCardPackConfig(this CardAlbumConfig album, string packItemCode) =>
        album.CardPackData.NormalCardPacks.Single(pack => pack.ItemSetIDLevel == packItemCode);

    public static void AddCards(this CardCollectionAlbumEntity albumSave, IEnumerable<AlbumCard> cards)
    {
        foreach (var card in cards)
        {
            albumSave.CountCardFromPack(card.StarCount);
            // A card that the album already has is refused and adds its stars instead: a second
            // three-star card adds 3.
            if (!albumSave.TryAddCard(card.PageId, card.ID))
                albumSave.StarCount += card.StarCount;
        }
    }
}
