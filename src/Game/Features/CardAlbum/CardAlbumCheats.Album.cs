namespace RibbonRoom;

// Whole pages, albums and shows.
internal static partial class CardAlbumCheats
{
    private static CardCollectionAlbumEntity Record => Album.AlbumEntity;

    [Cheat("Takes a card out of the album")]
    public static void ForgetCard(int categoryID, int cardID)
    {
        FindPage(categoryID).TakenCards.RemoveAll(card => card.CardID == cardID);
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Empties a page of the album; its reward can be had again")]
    public static void ForgetPage(int categoryID)
    {
        FindPage(categoryID).ResetEntity();
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Empties the album")]
    public static void EmptyAlbum()
    {
        var album = Record;
        album.IsAlbumRewardTaken = false;
        album.CategoryEntities.ForEach(category => category.ResetEntity());
        album.StarCount = album.OneStarCardCount = album.TwoStarCardCount = album.ThreeStarCardCount = 0;
        album.FourStarCardCount = album.FiveStarCardCount = 0;
        (album.RewardCardPacks, album.RewardJokerPacks) = ([], []);
        ResetReplacements();
    }

    [Cheat("Forgets all albums, as if the player had never met one", NeedsRestart = true)]
    public static void ForgetAlbums(bool lessonIsTaught = false)
    {
        CurrentGame.Player!.FeatureEntity.CardCollectionEntity = new();
        PlayerCheats.SetTaught([(int)TutorialIndex.CardAlbum], lessonIsTaught);
    }

    [Cheat("Cards from packs can be exchanged for others again")]
    public static void ResetReplacements()
    {
        (Record.RewardReplaceCount, Record.RewardReplaceResetTime) = (0, 0);
        EventBusRaiser.SaveBoard();
    }

    [Cheat("The album says again that its time is running out")]
    public static void ResetAlmostFinished()
    {
        Record.IsAlmostFinishShown = false;
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Fills the whole album, with all rewards taken, and ends it")]
    public static void CompleteAlbum()
    {
        var album = Album;
        FillPages(album.AlbumEntity.CategoryEntities.ConvertAll(category => category.ID), rewarded: true);
        album.AlbumEntity.IsAlbumRewardTaken = true;
        CardCollectionHandlerManager.Current!.Look();
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Pays and shows a page of the album, whether or not it is full")]
    public static void ShowFullPage(int categoryID)
    {
        if (!Record.CategoryEntities.Exists(category => category.ID == categoryID))
            throw new CheatRefusedException("CardCollection, CategoryID is not suitable to open Category Reward Screen");
        Album.PayAnyway(categoryID);
    }

    [Cheat("Pays and shows the album, whether or not it is full")]
    public static void ShowFullAlbum() => Album.PayAnyway();

    [Cheat("Switches the rewards on the board between the album's and those that stand in for them")]
    public static void ConvertRewards(ItemRewardConvertType type)
    {
        ItemRewardConvertHandler.ChangeFeatureStatus(FeatureType.CardCollection, type);
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Logs where each album stands")]
    public static void LogAlbums()
    {
        var manager = CardCollectionHandlerManager.Current ?? throw new CheatRefusedException("There are no albums");
        if (manager.ActiveCardCollectionHandler is { } active)
            LogManager.LogToAll($"DP Active CardCollection {Describe(active)}");
        foreach (var album in manager.CardCollectionHandlers)
            LogManager.LogToAll(
                $"DP CardCollection {Describe(album)} RemainingTimeToStart: {album.Album.StartTime - DateUtils.CurrentMillisecond()} "
                    + $"RemainingTimeToStartServer: {album.Album.StartTime - (SDKController.Instance?.GetLastServerTime() ?? 0)} "
            );
        foreach (var record in CurrentGame.Player!.FeatureEntity.CardCollectionEntity?.AlbumEntities ?? [])
            LogRecord(record);
    }

    internal static void FillPages(List<int> categories, bool rewarded)
    {
        Take(
            from category in categories
            from card in Enumerable.Range(1, CardCollectionCategoryEntity.CategoryCardCount)
            select (category, card)
        );
        if (rewarded)
            foreach (var category in Record.CategoryEntities.Where(category => categories.Contains(category.ID)))
                category.IsRewardTaken = true;
    }

    internal static void FillAllPagesButTheLast()
    {
        if (Record.CategoryEntities is not [.. var most, var last])
            return;
        FillPages(most.ConvertAll(category => category.ID), rewarded: true);
        last.IsRewardTaken = false;
    }

    private static CardCollectionCategoryEntity FindPage(int categoryID) =>
        Record.CategoryEntities.Find(category => category.ID == categoryID)
        ?? throw new CheatRefusedException($"The album has no page {categoryID}");

    // The manager works for all of them, and for one at a time.
    private static string Describe(CardCollectionHandler album) =>
        $"ID: {album.ID} State: {album.CollectionState} "
        + $"IsProcessing: {album == CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler}";

    private static void LogRecord(CardCollectionAlbumEntity record)
    {
        LogManager.LogToAll(
            $"DP CardCollection albumEntity ID: {record.ID} IsStarted: {record.IsStarted} "
                + $"IsFinishedCompletely: {record.IsFinishedCompletely} IsAlbumRewardTaken: {record.IsAlbumRewardTaken}"
        );
        foreach (var pack in record.RewardCardPacks)
        {
            var cards = string.Concat(pack.Cards.Select(card => $"{card.CardID}_{card.CategoryID}="));
            LogManager.LogToAll($"DP CardCollection rewardCardPack Index: {pack.Index} CardsCount: {pack.Cards.Count}");
            LogManager.LogToAll($"DP CardCollection rewardCardPack card pack index: {pack.Index} info: {cards}");
        }
        foreach (var joker in record.RewardJokerPacks)
            LogManager.LogToAll($"DP CardCollection rewardJokerPack Index: {joker.Index} EndTime: {joker.EndTime}");
    }
}
