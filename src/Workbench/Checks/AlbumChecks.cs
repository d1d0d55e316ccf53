/*
 * Finds mistakes in card albums and returns each as a line of text, so an empty result means that
 * nothing was found. FindAlbumErrors goes through the albums of each card_collection profile and
 * joins the results for pages, card packs and sales. FindAlbumContentErrors separately reads the
 * album files and looks for missing pages, pictures and texts. The helpers are lazy iterators that
 * usually go on after an error, so one run can report several.
 */
namespace Workbench;

/// <summary>Checks that each card album can be completed, grants rewards, sells its cards, and has all texts.</summary>
internal static class AlbumChecks
{
    private const int PagesPerAlbum = 9,
        PagesPerSmallAlbum = 4;

    [ContentCheck]
    internal static IEnumerable<string> FindAlbumErrors() =>
        ContentCheck.FindErrorsInEachProfile<CardCollectionConfig>("card_collection", configuration =>
            from album in configuration.Collections
            from fault in FindCardErrors(album)
                .Concat(FindCardPackErrors(album, configuration.BackupConfigs))
                .Concat(FindCardSaleErrors(album.CardSalesConfig))
            select $"album {album.ID}: {fault}"
        );

    [ContentCheck]
    private static IEnumerable<string> FindAlbumContentErrors() =>
        from file in Assets.ListFiles("albums", "*.json")
        from fault in FindMissingPagesOrTexts(CardAlbumContent.Parse(Assets.ReadText(file)))
        select $"content/{file}: {fault}";

    private static IEnumerable<string> FindCardErrors(CardAlbumConfig album)
    {
        // Compares the order as well as the numbers, so swapped, missing or repeated pages all
        // fail. Small albums are accepted only in the content files, not here.
        if (!album.Categories.Select(page => page.ID).SequenceEqual(Enumerable.Range(1, PagesPerAlbum)))
            yield return $"it needs {PagesPerAlbum} pages, numbered from 1";
        foreach (var page in album.Categories)
            if (!page.Cards.Select(card => card.ID).SequenceEqual(Enumerable.Range(1, CardCollectionCategoryEntity.CardsPerCategory)))
                yield return $"page {page.ID} needs nine cards, numbered from 1";
    }

    private static IEnumerable<string> FindMissingPagesOrTexts(CardAlbumContent content)
    {
        if (content.Pages.Count is not (PagesPerAlbum or PagesPerSmallAlbum))
            yield return $"a book has {PagesPerAlbum} pages, or {PagesPerSmallAlbum} if it is small";
        foreach (var (i, page) in content.Pages.Index())
        {
            if (page.Cards.Count != CardCollectionCategoryEntity.CardsPerCategory)
                yield return $"page {i + 1} needs nine pictures";
            var pageKey = $"key_category_{i + 1}";
            var cardKeys = page.Cards.Select((_, card) => $"{pageKey}_card_{card + 1}");
            // The keys follow the pictures that are present: a page with nine has nine card keys,
            // its own key and the solved key, eleven in all.
            string[] keys = [.. cardKeys, pageKey, $"{pageKey}_solved"];
            foreach (var key in keys.Where(key => LocalizedTexts.Find($"{content.TextTable}/{key}") == null))
                yield return $"there is no text {key}";
        }
    }

    private static IEnumerable<string> FindCardPackErrors(CardAlbumConfig album, List<ItemRewardConvertConfig> backupRewards)
    {
        // The backup rewards belong to the whole configuration, so an unknown pack is reported for
        // each album that lacks it.
        foreach (var item in backupRewards.Select(reward => ItemKeyParser.ParseItemInfo(reward.FeatureItemSetIDLevel)))
        {
            // Joker packs are found by their set alone, other packs by set and level.
            var isKnownPack = ItemSetIDs.IsJoker(item.SetID)
                ? album.CardPackData.GetJokerCardPack(item.SetID) != null
                : album.CardPackData.GetNormalCardPack(item) != null;
            if (!isKnownPack)
                yield return $"nobody knows what is in {item}";
        }
        if (album.CardPackData is { UseReplace: true, SlotCount: < 1 })
            yield return "cards can be drawn anew, but not once";
        // Only star counts that occur in the album need a table of chances.
        foreach (var cards in album.Categories.SelectMany(page => page.Cards).GroupBy(card => card.StarCount))
        {
            var stars = cards.Key;
            var table = album.CardProbabilities.Find(table => table.StarCount == stars);
            // The pattern also catches a missing table, so it has to come before the comparisons
            // that read EndLoopGap. That value must lie between 1 and the number of rows.
            if (table is not { OpenRates.Count: > 0 } || table.EndLoopGap < 1 || table.EndLoopGap > table.OpenRates.Count)
            {
                yield return $"cards with {stars} stars need a table of chances, of which the last rows repeat";
                continue;
            }
            // With ten rows and an EndLoopGap of 3, these are rows 8 to 10. Chances in earlier
            // rows do not count, since they do not come again.
            var repeatedRows = table.OpenRates.TakeLast(table.EndLoopGap).ToList();
            // One repeated row with a chance above zero is enough. Golden cards depend on
            // NewGoldRate, the others on NewRate, and each is checked only if the album has such
            // cards.
            var lacksGoldenCard = cards.Any(card => card.CardType == CardType.Golden) && repeatedRows.All(row => row.NewGoldRate <= 0);
            var lacksOtherCard = cards.Any(card => card.CardType != CardType.Golden) && repeatedRows.All(row => row.NewRate <= 0);
            if (lacksGoldenCard || lacksOtherCard)
                yield return $"in the end no new card with {stars} stars comes, or no golden one";
        }
    }

    private static IEnumerable<string> FindCardSaleErrors(CardSalesConfig sales)
    {
        // Disabled sales pass both checks, and UseTimer decides which of the two applies, so a
        // sale yields at most one error.
        if (sales is { DisableCardSales: false, UseTimer: true, DurationMs: < 1 })
            yield return "a sale must last some time";
        if (sales is { DisableCardSales: false, UseTimer: false } && sales.CardSaleList.Any(slot => slot.Type == ShelfSlotPriceType.Free))
            yield return "without a clock a free pack would never run out";
    }
}
