namespace RibbonRoom;

/// <summary>Short cuts through an album.</summary>
internal static partial class CardAlbumCheats
{
    private static CardCollectionHandler Album =>
        CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler ?? throw new CheatRefusedException("No album runs");

    [Cheat("Puts a card into the album")]
    public static void TakeCard(int categoryID, int cardID) => Take([(categoryID, cardID)]);

    [Cheat("Fills pages of the album but for some cards; CategoryID 0: all pages")]
    public static void FillPage(int categoryID = 0, int missing = 0) =>
        Take(
            from category in Album.Album.Categories
            where categoryID == 0 || category.ID == categoryID
            from card in category.Cards.SkipLast(missing)
            select (category.ID, card.ID)
        );

    [Cheat("Sets the stars for the star shop")]
    public static void SetAlbumStars(int count)
    {
        Album.AlbumEntity.StarCount = count;
        EventBusRaiser.SaveBoard();
        EventBus<CardCollectionEvent.StarCountChanged>.Raise(new(count));
    }

    [Cheat("Opens the album for a player who has not begun it")]
    public static void StartAlbum() => Album.StartCollection();

    [Cheat("Ends the album as if its time were up")]
    public static void EndAlbum()
    {
        Album.Album.EndTime = DateUtils.CurrentMillisecond() - 1;
        CardCollectionHandlerManager.Current!.Look();
    }

    /// <summary>The cards that the next pack holds, as "1_9 2_9".</summary>
    [Cheat("Arranges the cards of the pack that is torn open next, such as 1_9,2_9")]
    public static void ArrangePack(string cards)
    {
        var record = Album.AlbumEntity.RewardCardPacks.LastOrDefault() ?? throw new CheatRefusedException("No pack waits");
        record.Cards =
        [
            .. cards
                .Split(' ', ',')
                .Select(StringUtils.ParseSetIDAndLevelItemInfo)
                .Select(card => new CardCollectionOpenedCard { CategoryID = card.SetID, CardID = card.Level }),
        ];
        EventBusRaiser.SaveBoard();
    }

    private static void Take(IEnumerable<(int CategoryID, int CardID)> cards)
    {
        var album = Album;
        foreach (var (category, card) in cards.ToList())
            album.AlbumEntity.TrySetCardAsTaken(category, card);
        EventBusRaiser.SaveBoard();
    }
}
