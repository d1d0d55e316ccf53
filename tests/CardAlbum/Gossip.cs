/*
 * Reads the shipped album config for the draw tests and adds two helpers, one that finds a pack by
 * its item and one that books drawn cards into a record.
 */
using Newtonsoft.Json.Linq;

namespace Tests.CardAlbumTests;

/// <summary>The album as it ships.</summary>
internal static class Gossip
{
    public static CardAlbumConfig Album() =>
        JObject.Parse(Assets.ReadText("service/default/qr_card_collection.json"))["Rules"]![0]!["Force"]!
            .ToObject<CardCollectionConfig>()!
            .Collections[0];

    /// <summary>
    /// Throws if the item names no pack or more than one.
    /// </summary>
    public static NormalCardPack Pack(this CardAlbumConfig album, string item) =>
        album.CardPackData.NormalCardPacks.Single(pack => pack.ItemSetIDLevel == item);

    /// <summary>Puts cards into the record as a claim does.</summary>
    public static void Claim(this CardCollectionAlbumEntity record, IEnumerable<AlbumCardInfo> cards)
    {
        foreach (var card in cards)
        {
            record.IncrementPulledCardCount(card.StarCount);
            // A card already owned pays its star count instead: a second four-star card adds 4.
            if (!record.TryAddCard(card.CategoryID, card.ID))
                record.StarCount += card.StarCount;
        }
    }
}
