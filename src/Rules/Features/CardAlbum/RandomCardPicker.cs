/*
 * Fills a pack slot by slot. The slot's star chances give a star count, and PickCard then narrows
 * the cards of the categories in the saved album by star count, type and newness. The chance table
 * row depends on how many cards with that star count came from earlier packs and are in this one.
 * The results go only into the caller's list, so the counts from earlier packs grow only once the
 * caller has recorded the cards.
 */
namespace RibbonRoom;

/// <summary>Picks the cards of a pack: first the star count, then whether the card is new, then the card itself.</summary>
public sealed class RandomCardPicker(CardAlbumConfig album, CardCollectionAlbumEntity savedAlbum)
{
    /// <summary>
    /// Returns the row of the chance table for the n-th card with a star count. After the end of the table, its last rows repeat.
    /// </summary>
    public static int GetChanceTableRowIndex(int pulledCardCount, int rowCount, int repeatedRowCount)
    {
        if (pulledCardCount < rowCount)
            return pulledCardCount;
        // A repeat count of 0 would cause a division by zero below, and one above the row count a
        // negative index, so the last row is used instead.
        if (repeatedRowCount < 1 || repeatedRowCount > rowCount)
            return rowCount - 1;
        int firstRepeatedRow = rowCount - repeatedRowCount;
        // With 10 rows of which 3 repeat, the counts 10, 11 and 12 give the rows 7, 8 and 9, and
        // 13 gives row 7 again.
        return firstRepeatedRow + (pulledCardCount - rowCount) % repeatedRowCount;
    }

    /// <param name="pickedCards">
    /// Receives the cards. Cards that it already contains are replaced one by one, and are not picked again.
    /// </param>
    public void PickCards(NormalCardPackConfig pack, List<AlbumCard> pickedCards)
    {
        // The copy is needed because the loop overwrites the list. Without it, a card that was
        // just replaced could come back in a later slot.
        var previousCards = pickedCards.ToList();
        for (int slot = 0; slot < pack.PackRewards.Count; slot++)
        {
            int starCount = PickStarCount(pack.PackRewards[slot].StarProbabilities);
            var newCard = PickCard(starCount, pickedCards, excludedCards: [.. previousCards, .. pickedCards]);
            ReplaceOrAddCard(pickedCards, slot, newCard);
        }
    }

    private static void ReplaceOrAddCard(List<AlbumCard> pickedCards, int slot, AlbumCard newCard)
    {
        // Slots are filled in ascending order, so an added card always lands at its own index.
        if (slot < pickedCards.Count)
            pickedCards[slot] = newCard;
        else
            pickedCards.Add(newCard);
    }

    /// <summary>Never returns 0, because an option with a chance of 0 could then be picked.</summary>
    private static float GetNonZeroRandomFraction() => Math.Max(float.Epsilon, Rng.NextFloat);

    private static int PickStarCount(List<CardPackStarProbability> chances)
    {
        if (chances.Count == 0)
            return 1;
        float roll = GetNonZeroRandomFraction();
        float sum = 0;
        // Adds up the rates until they reach the roll. With rates of 0.7 and 0.3, a roll of 0.8
        // passes the first sum and stops at the second.
        foreach (var chance in chances)
        {
            sum += chance.Rate;
            if (sum >= roll)
                return chance.StarCount;
        }
        // Reached when the rates add up to less than the roll, for example through rounding.
        return chances[^1].StarCount;
    }

    private AlbumCard PickCard(int wantedStarCount, List<AlbumCard> cardsInPack, List<AlbumCard> excludedCards)
    {
        var candidatesByStarCount = GetCandidateCards(excludedCards).ToLookup(card => card.StarCount);
        // If no card with this star count is left for the pack, the closest star count is used.
        int starCount = candidatesByStarCount.Contains(wantedStarCount)
            ? wantedStarCount
            : FindClosestStarCount(candidatesByStarCount.Select(group => group.Key), wantedStarCount);
        var candidates = candidatesByStarCount[starCount].ToList();
        // Uses the star count that was actually found, not the wanted one, so that the table row
        // fits the candidates.
        int pulledCardCount = savedAlbum.GetCardCountFromPacksByStars(starCount) + cardsInPack.Count(card => card.StarCount == starCount);
        var (type, wantsNewCard) = PickCardTypeAndNewness(starCount, pulledCardCount);
        var cardsOfType = candidates.FindAll(card => card.CardType == type);
        var newCards = cardsOfType.FindAll(card => card.IsNewCard);
        if (wantsNewCard && newCards.Count > 0)
            return Rng.PickElement(newCards);
        // Also reached when a new card was wanted but none of this type is left.
        var duplicates = cardsOfType.FindAll(card => !card.IsNewCard);
        if (duplicates.Count > 0)
            return Rng.PickElement(duplicates);
        LogManager.LogWarning($"No eligible cards found, including dupes! {starCount} stars, {type}");
        // The last resort ignores type and newness. The list cannot be empty, because the star
        // count comes from an existing group.
        return Rng.PickElement(candidates);
    }

    private IEnumerable<AlbumCard> GetCandidateCards(List<AlbumCard> excludedCards) =>
        from category in album.Categories
        where savedAlbum.CategoryEntities.Exists(known => known.ID == category.ID)
        from card in category.Cards
        where !excludedCards.Exists(other => other.PageId == category.ID && other.ID == card.ID)
        select AlbumCard.Create(category.ID, card, savedAlbum);

    /// <summary>
    /// On a tie the lower count wins: if 3 is wanted and 2 and 4 are left, the result is 2. Throws
    /// if no candidates are left at all.
    /// </summary>
    private static int FindClosestStarCount(IEnumerable<int> starCounts, int wantedCount) =>
        starCounts.OrderBy(count => Math.Abs(count - wantedCount)).ThenBy(count => count).First();

    private (CardType Type, bool IsNew) PickCardTypeAndNewness(int starCount, int pulledCardCount)
    {
        var table = album.CardProbabilities.Find(chances => chances.StarCount == starCount);
        if (table is not { OpenRates.Count: > 0 })
            return (CardType.Common, false);
        // Only the order of TryCount matters. The row is chosen by its position, not by comparing
        // TryCount with the count of cards.
        var rows = table.OpenRates.OrderBy(row => row.TryCount).ToList();
        var row = rows[GetChanceTableRowIndex(pulledCardCount, rows.Count, repeatedRowCount: table.EndLoopGap)];
        return RollTypeAndNewness(row);
    }

    private static (CardType Type, bool IsNew) RollTypeAndNewness(NewCardProbability chances)
    {
        (CardType Type, bool IsNew, float Chance)[] options =
        [
            (CardType.Common, true, chances.NewRate),
            (CardType.Common, false, chances.DupeRate),
            (CardType.Golden, true, chances.NewGoldRate),
            (CardType.Golden, false, chances.DupeGoldRate),
        ];
        float roll = GetNonZeroRandomFraction();
        foreach (var option in options)
        {
            // Subtracting each missed chance keeps the roll above 0, so an option with a chance of
            // 0 is never picked. With chances of 0.5 and 0.3 first, a roll of 0.6 leaves 0.1 and
            // gives a common duplicate.
            if (roll <= option.Chance)
                return (option.Type, option.IsNew);
            roll -= option.Chance;
        }
        return (CardType.Common, false);
    }
}
