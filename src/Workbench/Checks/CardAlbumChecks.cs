/*
 * Checks card albums in two places: the card_collection config of each config profile, and the
 * JSON files in the albums folder. The two methods marked [ContentCheck] are the entry points, and
 * each returns one text per fault, so an empty result means that nothing was found. The first
 * sends every album through four private checks and puts the album ID before their texts; the
 * second parses each file and checks its pages and texts. The private checks share no state and
 * run only while their results are read.
 */
namespace Workbench;

internal static class CardAlbumChecks
{
    /// <summary>
    /// A config album must have exactly PagesPerAlbum pages; only a content file may have the
    /// smaller number instead. Both must stay constants, because the check of content files uses
    /// them in a pattern.
    /// </summary>
    private const int PagesPerAlbum = 9,
        PagesPerSmallAlbum = 4;

    [ContentCheck]
    internal static IEnumerable<string> FindAlbumErrors() =>
        ContentCheckRunner.FindErrorsInEachConfigProfile<CardCollectionConfig>("card_collection", configuration =>
            from album in configuration.Collections
            from fault in FindCardErrors(album)
                .Concat(FindCardPackErrors(album, configuration.BackupConfigs))
                .Concat(FindCardProbabilityErrors(album))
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
        // SequenceEqual tests number, order and gaps at once: pages 1 to 8 fail, and so do nine
        // pages that start 2, 1, 3.
        if (!album.Categories.Select(page => page.ID).SequenceEqual(Enumerable.Range(1, PagesPerAlbum)))
            yield return $"it must have {PagesPerAlbum} pages, numbered from 1";
        foreach (var page in album.Categories)
            if (!page.Cards.Select(card => card.ID).SequenceEqual(Enumerable.Range(1, CardCollectionCategoryEntity.CardsPerPage)))
                yield return $"page {page.ID} must have nine cards, numbered from 1";
    }

    private static IEnumerable<string> FindMissingPagesOrTexts(CardAlbumContent content)
    {
        if (content.Pages.Count is not (PagesPerAlbum or PagesPerSmallAlbum))
            yield return $"an album must have {PagesPerAlbum} or {PagesPerSmallAlbum} pages, not {content.Pages.Count}";
        foreach (var (i, page) in content.Pages.Index())
        {
            if (page.Cards.Count != CardCollectionCategoryEntity.CardsPerPage)
                yield return $"page {i + 1} must have nine cards, not {page.Cards.Count}";
            var pageKey = $"key_category_{i + 1}";
            // The index starts at 0 but the keys at 1, so the second card of the first page needs
            // key_category_1_card_2. Keys are made for the cards that are present: a page of eight
            // is reported for its count, not for a ninth text.
            var cardKeys = page.Cards.Select((_, card) => $"{pageKey}_card_{card + 1}");
            string[] keys = [.. cardKeys, pageKey, $"{pageKey}_solved"];
            foreach (var key in keys.Where(key => LocalizedTexts.Find($"{content.TextTable}/{key}") == null))
                yield return $"there is no text {key}";
        }
    }

    private static IEnumerable<string> FindCardPackErrors(CardAlbumConfig album, List<ItemRewardConversionConfig> backupRewards)
    {
        // The backup rewards belong to the whole configuration, so each album must have contents
        // for all of their packs, not just one of the albums.
        foreach (var item in backupRewards.Select(reward => ItemKeyConverter.ParseItemInfo(reward.FeatureItemSetIDLevel)))
        {
            // Jokers are looked up by set ID alone, other packs by the whole item.
            var isKnownPack = ItemSetIDs.IsJoker(item.SetID)
                ? album.CardPackData.GetJokerCardPack(item.SetID) != null
                : album.CardPackData.GetNormalCardPack(item) != null;
            if (!isKnownPack)
                yield return $"the card pack {item} has no contents: add it to CardPackData";
        }
        if (album.CardPackData is { UseReplace: true, SlotCount: < 1 })
            yield return "players can exchange cards, but the limit is 0: SlotCount must be at least 1";
    }

    private static IEnumerable<string> FindCardProbabilityErrors(CardAlbumConfig album)
    {
        // Cards are grouped across all pages, so only star counts that occur in the album need a
        // table.
        foreach (var cards in album.Categories.SelectMany(page => page.Cards).GroupBy(card => card.StarCount))
        {
            var stars = cards.Key;
            var table = album.CardProbabilities.Find(table => table.StarCount == stars);
            // The pattern also catches a missing table, and must come first because the other
            // tests read from it. With five OpenRates, an EndLoopGap from 1 to 5 passes.
            if (table is not { OpenRates.Count: > 0 } || table.EndLoopGap < 1 || table.EndLoopGap > table.OpenRates.Count)
            {
                yield return $"cards with {stars} stars need an entry in CardProbabilities with OpenRates, and an EndLoopGap from 1 to their number";
                continue;
            }
            // Only the repeated rows decide whether a card stays obtainable. With ten OpenRates
            // and an EndLoopGap of 3 these are rows 8 to 10: a rate above 0 in row 2 alone does
            // not help, but one in row 9 is enough.
            var repeatedRows = table.OpenRates.TakeLast(table.EndLoopGap).ToList();
            var isGoldenCardUnobtainable =
                cards.Any(card => card.CardType == CardType.Golden) && repeatedRows.All(row => row.NewGoldRate <= 0);
            var isOtherCardUnobtainable = cards.Any(card => card.CardType != CardType.Golden) && repeatedRows.All(row => row.NewRate <= 0);
            if (isGoldenCardUnobtainable || isOtherCardUnobtainable)
                yield return $"players can never complete the cards with {stars} stars: the last {table.EndLoopGap} OpenRates repeat, and need a NewRate above 0, and for golden cards a NewGoldRate";
        }
    }

    private static IEnumerable<string> FindCardSaleErrors(CardSalesConfig sales)
    {
        // This test needs UseTimer and the next needs it off, so an album gets at most one of the
        // two texts. Disabled or missing sales match neither.
        if (sales is { DisableCardSales: false, UseTimer: true, DurationMs: < 1 })
            yield return "the card sale ends as soon as it starts: DurationMs must be at least 1";
        if (sales is { DisableCardSales: false, UseTimer: false } && sales.CardSaleList.Any(slot => slot.Type == ShelfSlotPriceType.Free))
            yield return "a free slot needs a time limit, or players could take it again and again: set UseTimer";
    }
}
