namespace RibbonRoom;

/// <summary>Draws the cards of a pack: first how many stars each has, then whether it is new, then which one it is.</summary>
public sealed class CardPicker(CardAlbumConfig album, CardCollectionAlbumEntity record)
{
    /// <summary>The place in the table of chances for the n-th card of a star count; after its end the last rows take turns.</summary>
    public static int GetChanceRowIndex(int tries, int rows, int endLoopGap) =>
        tries < rows ? tries
        : endLoopGap < 1 || endLoopGap > rows ? rows - 1
        : rows - endLoopGap + (tries - rows) % endLoopGap;

    /// <param name="cards">Receives the cards. Those that it holds already are replaced one by one, and not drawn again.</param>
    public void PickCards(NormalCardPack pack, List<AlbumCardInfo> cards)
    {
        var before = cards.ToList();
        for (int slot = 0; slot < pack.PackRewards.Count; slot++)
        {
            var card = PickCard(PickStarCount(pack.PackRewards[slot].StarProbabilities), cards, [.. before, .. cards]);
            if (slot < cards.Count)
                cards[slot] = card;
            else
                cards.Add(card);
        }
    }

    /// <summary>Above 0, so that what has no chance never comes.</summary>
    private static float PickRandomFraction() => Math.Max(float.Epsilon, Rng.NextFloat);

    private static int PickStarCount(List<CardPackStarProbability> chances)
    {
        if (chances.Count == 0)
            return 1;
        float roll = PickRandomFraction(),
            sum = 0;
        return (chances.Find(chance => (sum += chance.Rate) >= roll) ?? chances[^1]).StarCount;
    }

    private AlbumCardInfo PickCard(int starCount, List<AlbumCardInfo> cards, List<AlbumCardInfo> pickedCards)
    {
        var candidates = (
            from category in album.Categories
            where record.CategoryEntities.Exists(known => known.ID == category.ID)
            from card in category.Cards
            where !pickedCards.Exists(other => other.CategoryID == category.ID && other.ID == card.ID)
            select AlbumCardInfo.Create(category.ID, card, record)
        ).ToLookup(card => card.StarCount);
        // All cards with that many stars may lie in the pack already.
        if (!candidates.Contains(starCount))
            starCount = candidates.Select(stars => stars.Key).OrderBy(stars => Math.Abs(stars - starCount)).ThenBy(stars => stars).First();

        int tries = record.GetPulledCardCount(starCount) + cards.Count(card => card.StarCount == starCount);
        var (type, isNew) = PickCardTypeAndNewness(starCount, tries);
        var ofType = candidates[starCount].Where(card => card.CardType == type).ToList();
        var wished = ofType.FindAll(card => card.IsNewCard == isNew);
        if (wished.Count == 0)
            wished = ofType.FindAll(card => card.IsOwned);
        if (wished.Count == 0)
        {
            LogManager.LogWarning($"No eligible cards found, including dupes! {starCount} stars, {type}");
            wished = [.. candidates[starCount]];
        }
        return Rng.PickItem(wished);
    }

    private (CardType Type, bool IsNew) PickCardTypeAndNewness(int starCount, int tries)
    {
        if (album.CardProbabilities.Find(chances => chances.StarCount == starCount) is not { OpenRates.Count: > 0 } table)
            return (CardType.Common, false);
        var rows = table.OpenRates.OrderBy(row => row.TryCount).ToList();
        var row = rows[GetChanceRowIndex(tries, rows.Count, table.EndLoopGap)];
        float roll = PickRandomFraction();
        return roll <= row.NewRate ? (CardType.Common, true)
            : (roll -= row.NewRate) <= row.DupeRate ? (CardType.Common, false)
            : (roll -= row.DupeRate) <= row.NewGoldRate ? (CardType.Golden, true)
            : (roll - row.NewGoldRate) <= row.DupeGoldRate ? (CardType.Golden, false)
            : (CardType.Common, false);
    }
}
