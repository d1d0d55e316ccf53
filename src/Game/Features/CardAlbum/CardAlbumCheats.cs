/*
 * Adds cards, sets stars and packs, and starts or ends the active album, for testing. ActiveAlbum
 * guards each cheat by refusing it when there is no album, and AddCards is the common path for
 * single cards and whole pages.
 */
namespace RibbonRoom;

internal static partial class CardAlbumCheats
{
    /// <summary>
    /// Refuses both when there is no manager and when the manager has no current album.
    /// </summary>
    private static CardAlbum ActiveAlbum =>
        CardAlbumManager.Current?.CurrentAlbum ?? throw new CheatRefusedException("No album is active now");

    [Cheat("Adds a card to the album")]
    public static void TakeCard(int categoryID, int cardID) => AddCards([(categoryID, cardID)]);

    /// <summary>
    /// Takes the cards from the config and leaves out the last ones of each page: with 9 cards and
    /// missing = 2, the first 7 are added.
    /// </summary>
    [Cheat("Fills a page of the album except for some cards; CategoryID: 0 for all pages")]
    public static void FillPage(int categoryID = 0, int missing = 0) =>
        AddCards(
            from category in ActiveAlbum.AlbumConfig.Categories
            where categoryID == 0 || category.ID == categoryID
            from card in category.Cards.SkipLast(missing)
            select (category.ID, card.ID)
        );

    [Cheat("Sets the stars for the star shop")]
    public static void SetAlbumStars(int count)
    {
        ActiveAlbum.AlbumEntity.StarCount = count;
        EventRaiser.RequestPlayerDataSave();
        // Raised after the new total is stored, so that listeners that read the album see the same
        // number.
        EventBus<CardAlbumEvents.StarCountChanged>.Raise(new(count));
    }

    [Cheat("Starts the album for a player who has not started it yet")]
    public static void StartAlbum() => ActiveAlbum.StartAlbum();

    [Cheat("Ends the album as if its time were up")]
    public static void EndAlbum()
    {
        // One millisecond in the past is enough for the end to have passed when the manager checks
        // the album in the next call.
        ActiveAlbum.AlbumConfig.EndTime = DateUtils.GetCurrentUnixMilliseconds() - 1;
        CardAlbumManager.Current!.UpdateCurrentAlbum();
    }

    /// <summary>Sets the cards of the next pack. Each card is written as the id of its album page and its own id, such as "1_9".</summary>
    [Cheat("Sets the cards in the next pack that the player opens, such as 1_9,2_9")]
    public static void ArrangePack(string cards)
    {
        var topmostPack = ActiveAlbum.AlbumEntity.RewardCardPacks.LastOrDefault()
            ?? throw new CheatRefusedException("The player has no unopened pack");
        // Replaces the whole list, so the pack gets as many cards as the text names. "1_9" becomes
        // page 1, card 9.
        topmostPack.Cards =
        [
            .. cards
                .Split(' ', ',')
                .Select(ItemKeyConverter.ParseItemInfo)
                .Select(card => new SavedPackCard { CategoryID = card.SetID, CardID = card.Level }),
        ];
        EventRaiser.RequestPlayerDataSave();
    }

    private static void AddCards(IEnumerable<(int CategoryID, int CardID)> cards)
    {
        var album = ActiveAlbum;
        // The list is built before the first card is added, so the query cannot run over data that
        // is changing. The result of TryAddCard is ignored, so one refused card does not stop the
        // others.
        foreach (var (category, card) in cards.ToList())
            album.AlbumEntity.TryAddCard(category, card);
        EventRaiser.RequestPlayerDataSave();
    }
}
