using static RibbonRoom.CardCollectionCategoryEntity;

/// <summary>The popups of the card album that can be opened from the debug panel.</summary>
public enum CardAlbumPopupType
{
    None,
    Teaser,
    Start,
    Main,
    AlmostFinished,
    CardPackReward,
    JokerCard,
    StarStore,
}

public sealed partial class DebugOptions
{
    private const string CardCollectionGroup = "60-CardCollection";
    private const int MaxPulledCardCount = 150;

    private static CardCollectionAlbumEntity? ActiveAlbumEntity => CardAlbumManager.Current?.CurrentAlbum?.AlbumEntity;

    [Option(CardCollectionGroup, SortOrder = 2, Min = 1, Max = 12)]
    public int CategoryID { get; set; }

    [Option(CardCollectionGroup, SortOrder = 4, Min = 1, Max = CardsPerCategory)]
    public int CardID { get; set; }

    [Option(CardCollectionGroup, SortOrder = 6)]
    public CardAlbumPopupType CardPopupType { get; set; }

    [Option(CardCollectionGroup, Max = 1500)]
    public int StarCount
    {
        get => ActiveAlbumEntity?.StarCount ?? 0;
        set => CardAlbumCheats.SetAlbumStars(value);
    }

    [Option(CardCollectionGroup, SortOrder = 100, Max = MaxPulledCardCount)]
    public int OneStarCardCount => ActiveAlbumEntity?.OneStarCardCount ?? 0;

    [Option(CardCollectionGroup, SortOrder = 102, Max = MaxPulledCardCount)]
    public int TwoStarCardCount => ActiveAlbumEntity?.TwoStarCardCount ?? 0;

    [Option(CardCollectionGroup, SortOrder = 104, Max = MaxPulledCardCount)]
    public int ThreeStarCardCount => ActiveAlbumEntity?.ThreeStarCardCount ?? 0;

    [Option(CardCollectionGroup, SortOrder = 106, Max = MaxPulledCardCount)]
    public int FourStarCardCount => ActiveAlbumEntity?.FourStarCardCount ?? 0;

    [Option(CardCollectionGroup, SortOrder = 108, Max = MaxPulledCardCount)]
    public int FiveStarCardCount => ActiveAlbumEntity?.FiveStarCardCount ?? 0;

    [Option(CardCollectionGroup, SortOrder = 50)]
    public void OpenPopup()
    {
        if (Enum.TryParse<PopupType>($"CardCollection{CardPopupType}", out var popup))
            DebugPopups.OpenPopup(popup);
    }

    [Option(CardCollectionGroup, SortOrder = 52)]
    public void TakeCard() => CardAlbumCheats.TakeCard(CategoryID, CardID);

    [Option(CardCollectionGroup, SortOrder = 54)]
    public void CompleteCategory() => CardAlbumCheats.FillPages([CategoryID], areRewardsTaken: false);

    [Option(CardCollectionGroup, SortOrder = 55)]
    public void CompleteCategoryWithRewards() => CardAlbumCheats.FillPages([CategoryID], areRewardsTaken: true);

    [Option(CardCollectionGroup, SortOrder = 56)]
    public void CompleteMostOfCategoriesWithRewards() => CardAlbumCheats.FillAllPagesExceptLast();

    [Option(CardCollectionGroup, SortOrder = 57)]
    public void CompleteAlbum() => CardAlbumCheats.FillPage();

    [Option(CardCollectionGroup, SortOrder = 58)]
    public void ResetCard() => CardAlbumCheats.ForgetCard(CategoryID, CardID);

    [Option(CardCollectionGroup, SortOrder = 60)]
    public void ResetCategory() => CardAlbumCheats.ForgetPage(CategoryID);

    [Option(CardCollectionGroup, SortOrder = 62)]
    public void ResetAlbum() => CardAlbumCheats.EmptyAlbum();

    [Option(CardCollectionGroup, SortOrder = 64)]
    public void Reset() => RunCheatAndRestartApp(() => CardAlbumCheats.ForgetAlbums(lessonIsTaught: false));

    [Option(CardCollectionGroup, SortOrder = 66)]
    public void ResetAndCompleteTutorial() => RunCheatAndRestartApp(() => CardAlbumCheats.ForgetAlbums(lessonIsTaught: true));

    [Option(CardCollectionGroup, SortOrder = 68)]
    public void ResetCardPackRewardReplace() => CardAlbumCheats.ResetReplacements();

    [Option(CardCollectionGroup, SortOrder = 70)]
    public void ResetAlmostFinished() => CardAlbumCheats.ResetAlmostFinished();

    [Option(CardCollectionGroup, SortOrder = 72)]
    public void OpenCategoryRewardScreen() => CardAlbumCheats.ShowFullPage(CategoryID);

    [Option(CardCollectionGroup, SortOrder = 74)]
    public void OpenAlbumRewardScreen() => CardAlbumCheats.ShowFullAlbum();

    [Option(CardCollectionGroup, SortOrder = 76)]
    public void FinishCollectionTimeout() => CardAlbumCheats.EndAlbum();

    [Option(CardCollectionGroup, SortOrder = 78)]
    public void FinishCollectionMaxReached() => CardAlbumCheats.CompleteAlbum();

    [Option(CardCollectionGroup, SortOrder = 80)]
    public void DebugCardCollectionHandlerData() => CardAlbumCheats.LogAlbums();

    [Option(CardCollectionGroup, SortOrder = 82)]
    public void SimulateStartItemRewarding() => CardAlbumCheats.ConvertRewards(ItemRewardConvertType.FeatureItem);

    [Option(CardCollectionGroup, SortOrder = 84)]
    public void SimulateEndItemRewarding() => CardAlbumCheats.ConvertRewards(ItemRewardConvertType.GameItem);

    [Option(CardCollectionGroup, SortOrder = 86)]
    public void SimulateUpdateRewardingUI() => RaiseEvent(new ItemRewardConvertEvents.UpdateRewardImages());
}
