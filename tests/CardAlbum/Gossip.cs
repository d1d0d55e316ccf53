using Newtonsoft.Json.Linq;

namespace Tests.CardAlbumTests;

/// <summary>The album as it ships.</summary>
internal static class Gossip
{
    public static CardAlbumConfig Album() =>
        JObject.Parse(Assets.Text("service/default/qr_card_collection.json"))["Rules"]![0]!["Force"]!
            .ToObject<CardCollectionConfig>()!
            .Collections[0];

    public static NormalCardPack Pack(this CardAlbumConfig album, string item) =>
        album.CardPackData.NormalCardPacks.Single(pack => pack.ItemSetIDLevel == item);

    /// <summary>Puts cards into the record as a claim does.</summary>
    public static void Claim(this CardCollectionAlbumEntity record, IEnumerable<CardCollectionCardViewInfo> cards)
    {
        foreach (var card in cards)
        {
            record.OnCardClaimed(card.StarCount);
            if (!record.TrySetCardAsTaken(card.CategoryID, card.ID))
                record.StarCount += card.StarCount;
        }
    }
}
