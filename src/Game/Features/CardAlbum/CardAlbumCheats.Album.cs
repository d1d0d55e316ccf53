/*
 * Wipes, fills, finishes and logs the card album that is active now, for testing. Most cheats
 * reach the saved album through ActiveAlbumEntity, change it in place and then request a save, so
 * they are refused when no album is active. FillPages is the shared way to complete pages, used by
 * CompleteAlbum and FillAllPagesExceptLast, and it adds its cards through AddCards. ForgetAlbums,
 * ConvertRewards and LogAlbums do not need an active album.
 */
namespace RibbonRoom;

internal static partial class CardAlbumCheats
{
    /// <summary>
    /// Goes through ActiveAlbum, so it throws CheatRefusedException instead of returning null when
    /// there is no active album.
    /// </summary>
    private static CardCollectionAlbumEntity ActiveAlbumEntity => ActiveAlbum.AlbumEntity;

    [Cheat("Removes a card from the album")]
    public static void ForgetCard(int categoryID, int cardID)
    {
        // An unknown page is refused, but a card that the page does not hold is simply ignored.
        // Only TakenCards changes here; the album's stars and card counters keep their values.
        GetPageEntity(categoryID).TakenCards.RemoveAll(card => card.CardID == cardID);
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Removes all cards of a page, so that its reward can be earned again")]
    public static void ForgetPage(int categoryID)
    {
        GetPageEntity(categoryID).ClearCards();
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Removes all cards from the album")]
    public static void EmptyAlbum()
    {
        var album = ActiveAlbumEntity;
        // The reward flag, pages, stars, counters and waiting packs are separate fields, so each
        // has to be reset here for the album to look untouched.
        album.IsAlbumRewardTaken = false;
        album.CategoryEntities.ForEach(category => category.ClearCards());
        album.StarCount = 0;
        album.OneStarCardCount = 0;
        album.TwoStarCardCount = 0;
        album.ThreeStarCardCount = 0;
        album.FourStarCardCount = 0;
        album.FiveStarCardCount = 0;
        album.RewardCardPacks = [];
        album.RewardJokerPacks = [];
        // This last call also requests the save for everything changed above, so it has to stay at
        // the end.
        ResetReplacements();
    }

    [Cheat("Deletes the saved data of all albums", NeedsRestart = true)]
    public static void ForgetAlbums(bool lessonIsTaught = false)
    {
        // Replaces the saved data of past albums as well as the current one. The running manager
        // is not updated here, hence NeedsRestart.
        CurrentGame.Player!.FeatureEntity.CardCollectionEntity = new();
        PlayerCheats.SetTutorialsCompleted([(int)TutorialStepId.CardAlbum], lessonIsTaught);
    }

    [Cheat("Allows the player to exchange cards from packs again")]
    public static void ResetReplacements()
    {
        // The count and its reset time belong together, so both go back to 0.
        ActiveAlbumEntity.RewardReplaceCount = 0;
        ActiveAlbumEntity.RewardReplaceResetTime = 0;
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Shows again that the album ends soon")]
    public static void ResetAlmostFinished()
    {
        ActiveAlbumEntity.IsAlmostFinishShown = false;
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Fills the whole album, with all rewards taken, and ends it")]
    public static void CompleteAlbum()
    {
        var album = ActiveAlbum;
        // Passes the ID of each saved page, so that all pages get their cards and have their
        // rewards marked as taken.
        FillPages(album.AlbumEntity.CategoryEntities.ConvertAll(category => category.ID), marksRewardsClaimed: true);
        album.AlbumEntity.IsAlbumRewardTaken = true;
        // Runs after the pages and the album reward are marked, so that the manager judges the
        // finished album and not a half-filled one.
        CardAlbumManager.Current!.UpdateCurrentAlbum();
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Grants and shows the reward of a page, whether or not it is complete")]
    public static void ShowFullPage(int categoryID)
    {
        // Checks the page first, so that an unknown ID is refused before any reward is granted.
        if (!ActiveAlbumEntity.CategoryEntities.Exists(category => category.ID == categoryID))
            throw new CheatRefusedException("CardCollection, CategoryID is not suitable to open Category Reward Screen");
        ActiveAlbum.GrantAndShowRewardsForTest(categoryID);
    }

    [Cheat("Grants and shows the reward of the album, whether or not it is complete")]
    public static void ShowFullAlbum() => ActiveAlbum.GrantAndShowRewardsForTest();

    [Cheat("Replaces the card packs on the board by the rewards that are used without an album, or back")]
    public static void ConvertRewards(ReplacementItemKind type)
    {
        // The type gives the direction: FeatureItem stands for an album that starts, GameItem for
        // one that has ended.
        InactiveFeatureItemReplacer.ReplaceItemsInBackground(FeatureType.CardCollection, type);
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Logs the progress of each album")]
    public static void LogAlbums()
    {
        // Only the manager is required. Without a current album, the first log line is left out
        // and the rest still appears.
        var manager = CardAlbumManager.Current ?? throw new CheatRefusedException("There are no albums");
        if (manager.CurrentAlbum is { } active)
            LogManager.LogAlways($"DP Active CardCollection {DescribeAlbum(active)}");
        // The remaining times are in milliseconds and turn negative once the start has passed: a
        // start at 5000 seen at 7000 gives -2000. The second value uses the last known server
        // time, so a difference between the two clocks shows up.
        foreach (var album in manager.Albums)
            LogManager.LogAlways(
                $"DP CardCollection {DescribeAlbum(album)} RemainingTimeToStart: {album.AlbumConfig.StartTime - DateUtils.GetCurrentUnixMilliseconds()} "
                    + $"RemainingTimeToStartServer: {album.AlbumConfig.StartTime - Installation.LastKnownServerTimeMs} "
            );
        // Reads the saved records rather than the manager's albums. A player without saved album
        // data gives an empty loop.
        foreach (var record in CurrentGame.Player!.FeatureEntity.CardCollectionEntity?.AlbumEntities ?? [])
            LogAlbumEntity(record);
    }

    internal static void FillPages(List<int> pageIds, bool marksRewardsClaimed)
    {
        // Pairs each page with the card IDs from 1 to CardsPerPage: pages 1 and 2 give (1,1),
        // (1,2) and so on, then (2,1), (2,2).
        AddCards(
            from category in pageIds
            from card in Enumerable.Range(1, CardCollectionCategoryEntity.CardsPerPage)
            select (category, card)
        );
        // Without the flag, IsRewardTaken keeps its earlier value; it is not cleared. IDs that
        // match no saved page are skipped.
        if (marksRewardsClaimed)
            foreach (var category in ActiveAlbumEntity.CategoryEntities.Where(category => pageIds.Contains(category.ID)))
                category.IsRewardTaken = true;
    }

    internal static void FillAllPagesExceptLast()
    {
        var pages = ActiveAlbumEntity.CategoryEntities;
        // The index ^1 below would throw on an empty list.
        if (pages.Count == 0)
            return;
        var pageIds = pages.ConvertAll(page => page.ID);
        // The last page is the last in list order, not the one with the highest ID: IDs 1, 2, 3
        // give 1, 2. A single page leaves nothing to fill.
        FillPages(pageIds[..^1], marksRewardsClaimed: true);
        // Leaves the last page's reward open. Cards that the page already holds stay.
        pages[^1].IsRewardTaken = false;
    }

    /// <summary>
    /// Throws for an unknown page, so callers can use the result without a null check.
    /// </summary>
    private static CardCollectionCategoryEntity GetPageEntity(int pageId) =>
        ActiveAlbumEntity.CategoryEntities.Find(category => category.ID == pageId)
        ?? throw new CheatRefusedException($"The album has no page {pageId}");

    // IsProcessing marks the album that the player currently sees.
    private static string DescribeAlbum(CardAlbum album) =>
        $"ID: {album.ID} State: {album.AlbumState} " + $"IsProcessing: {album == CardAlbumManager.Current?.CurrentAlbum}";

    private static void LogAlbumEntity(CardCollectionAlbumEntity albumEntity)
    {
        LogManager.LogAlways(
            $"DP CardCollection albumEntity ID: {albumEntity.ID} IsStarted: {albumEntity.IsStarted} "
                + $"IsFinishedCompletely: {albumEntity.IsFinishedCompletely} IsAlbumRewardTaken: {albumEntity.IsAlbumRewardTaken}"
        );
        foreach (var pack in albumEntity.RewardCardPacks)
        {
            // Writes the card before its page, the reverse of what ArrangePack reads: card 9 of
            // page 1 appears here as "9_1=" but is entered there as "1_9".
            var cards = string.Concat(pack.Cards.Select(card => $"{card.CardID}_{card.CategoryID}="));
            LogManager.LogAlways($"DP CardCollection rewardCardPack Index: {pack.Index} CardsCount: {pack.Cards.Count}");
            LogManager.LogAlways($"DP CardCollection rewardCardPack card pack index: {pack.Index} info: {cards}");
        }
        foreach (var joker in albumEntity.RewardJokerPacks)
            LogManager.LogAlways($"DP CardCollection rewardJokerPack Index: {joker.Index} EndTime: {joker.EndTime}");
    }
}
