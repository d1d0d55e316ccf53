namespace Workbench;

/// <summary>Each card album can be filled, paid and sold, and all its cards have names.</summary>
internal static class AlbumChecks
{
    private const int Pages = 9,
        PagesOfSmallBook = 4;

    [ContentCheck]
    internal static IEnumerable<string> Faults() =>
        ContentCheck.InEachProfile<CardCollectionConfig>("card_collection", configuration =>
            from album in configuration.Collections
            from fault in CardFaults(album).Concat(PackFaults(album, configuration.BackupConfigs)).Concat(SaleFaults(album.CardSalesConfig))
            select $"album {album.ID}: {fault}"
        );

    [ContentCheck]
    private static IEnumerable<string> Looks() =>
        from file in Assets.List("albums", "*.json")
        from fault in LookFaults(CardAlbumContent.Read(Assets.Text(file)))
        select $"content/{file}: {fault}";

    private static IEnumerable<string> CardFaults(CardAlbumConfig album)
    {
        if (!album.Categories.Select(page => page.ID).SequenceEqual(Enumerable.Range(1, Pages)))
            yield return $"it needs {Pages} pages, numbered from 1";
        foreach (var page in album.Categories)
            if (!page.Cards.Select(card => card.ID).SequenceEqual(Enumerable.Range(1, CardCollectionCategoryEntity.CategoryCardCount)))
                yield return $"page {page.ID} needs nine cards, numbered from 1";
    }

    private static IEnumerable<string> LookFaults(CardAlbumContent content)
    {
        if (content.Pages.Count is not (Pages or PagesOfSmallBook))
            yield return $"a book has {Pages} pages, or {PagesOfSmallBook} if it is small";
        foreach (var (i, look) in content.Pages.Index())
        {
            if (look.Cards.Count != CardCollectionCategoryEntity.CategoryCardCount)
                yield return $"page {i + 1} needs nine pictures";
            var name = $"key_category_{i + 1}";
            foreach (
                var key in look
                    .Cards.Select((_, card) => $"{name}_card_{card + 1}")
                    .Append(name)
                    .Append($"{name}_solved")
                    .Where(key => LocalizedTexts.Find($"{content.TextTable}/{key}") == null)
            )
                yield return $"there is no text {key}";
        }
    }

    private static IEnumerable<string> PackFaults(CardAlbumConfig album, List<ItemRewardConvertConfig> standIns)
    {
        foreach (var item in standIns.Select(pair => StringUtils.ParseSetIDAndLevelItemInfo(pair.FeatureItemSetIDLevel)))
            if (
                ItemSetIDs.IsJoker(item.SetID)
                    ? album.CardPackData.GetJokerCardPack(item.SetID) == null
                    : album.CardPackData.GetNormalCardPack(item) == null
            )
                yield return $"nobody knows what is in {item}";
        if (album.CardPackData is { UseReplace: true, SlotCount: < 1 })
            yield return "cards can be drawn anew, but not once";
        foreach (var cards in album.Categories.SelectMany(page => page.Cards).GroupBy(card => card.StarCount))
        {
            var stars = cards.Key;
            var table = album.CardProbabilities.Find(table => table.StarCount == stars);
            if (table is not { OpenRates.Count: > 0 } || table.EndLoopGap < 1 || table.EndLoopGap > table.OpenRates.Count)
                yield return $"cards with {stars} stars need a table of chances, of which the last rows repeat";
            else if (
                cards
                    .Select(card => card.CardType == CardType.Golden)
                    .Distinct()
                    .Any(isGolden => table.OpenRates.TakeLast(table.EndLoopGap).All(row => (isGolden ? row.NewGoldRate : row.NewRate) <= 0))
            )
                yield return $"in the end no new card with {stars} stars comes, or no golden one";
        }
    }

    private static IEnumerable<string> SaleFaults(CardSalesConfig sales)
    {
        if (sales is { DisableCardSales: false, UseTimer: true, DurationMs: < 1 })
            yield return "a sale must last some time";
        if (sales is { DisableCardSales: false, UseTimer: false } && sales.CardSaleList.Any(slot => slot.Type == SupplyPriceType.Free))
            yield return "without a clock a free pack would never run out";
    }
}
