/*
 * Puts the card album cheats on the debug panel as fields and buttons. The tester first sets
 * CategoryID, CardID or CardPopupType, and the buttons then pass these values to CardAlbumCheats,
 * which does the work and refuses what is not possible. The counters only read the active album
 * and show 0 without one. Two buttons do not use the cheats: OpenPopup opens a popup by its name,
 * and SimulateUpdateRewardingUI raises an event.
 */
using static RibbonRoom.CardCollectionCategoryEntity;

/// <summary>The popups of the card album that can be opened from the debug panel.</summary>
public enum CardAlbumPopupType
{
    /// <summary>
    /// OpenPopup appends the names of these members to "CardCollection" and looks the result up in
    /// DebugPopupType, so a member renamed on one side only no longer opens its popup.
    /// </summary>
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
    private const string CardCollectionMenuGroup = "60-CardCollection";
    /// <summary>
    /// The upper limit that the panel gets for the five card counters; the counters themselves are
    /// not capped by it.
    /// </summary>
    private const int MaxValueOfCardCountOptions = 150;

    /// <summary>
    /// Returns null without an active album, unlike the property of the same name in
    /// CardAlbumCheats, which throws. The panel can thus read its values at any time.
    /// </summary>
    private static CardCollectionAlbumEntity? ActiveAlbumEntity => CardAlbumManager.Current?.CurrentAlbum?.AlbumEntity;

    /// <summary>
    /// Starts at 0, below the allowed minimum, until the tester sets a page. The page buttons below
    /// use this value.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 2, Min = 1, Max = 12)]
    public int CategoryID { get; set; }

    /// <summary>
    /// CardsPerPage comes from CardCollectionCategoryEntity through the static using, so the limit
    /// follows the size of a page.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 4, Min = 1, Max = CardsPerPage)]
    public int CardID { get; set; }

    [Option(CardCollectionMenuGroup, SortOrder = 6)]
    public CardAlbumPopupType CardPopupType { get; set; }

    /// <summary>
    /// Reading without an album gives 0, but setting a value then throws CheatRefusedException.
    /// </summary>
    [Option(CardCollectionMenuGroup, Max = 1500)]
    public int StarCount
    {
        get => ActiveAlbumEntity?.StarCount ?? 0;
        set => CardAlbumCheats.SetAlbumStars(value);
    }

    /// <summary>
    /// The five counters have no setter. They show what the album has counted, and adding or
    /// removing cards is left to the buttons.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 100, Max = MaxValueOfCardCountOptions)]
    public int OneStarCardCount => ActiveAlbumEntity?.OneStarCardCount ?? 0;

    [Option(CardCollectionMenuGroup, SortOrder = 102, Max = MaxValueOfCardCountOptions)]
    public int TwoStarCardCount => ActiveAlbumEntity?.TwoStarCardCount ?? 0;

    [Option(CardCollectionMenuGroup, SortOrder = 104, Max = MaxValueOfCardCountOptions)]
    public int ThreeStarCardCount => ActiveAlbumEntity?.ThreeStarCardCount ?? 0;

    [Option(CardCollectionMenuGroup, SortOrder = 106, Max = MaxValueOfCardCountOptions)]
    public int FourStarCardCount => ActiveAlbumEntity?.FourStarCardCount ?? 0;

    [Option(CardCollectionMenuGroup, SortOrder = 108, Max = MaxValueOfCardCountOptions)]
    public int FiveStarCardCount => ActiveAlbumEntity?.FiveStarCardCount ?? 0;

    [Option(CardCollectionMenuGroup, SortOrder = 50)]
    public void OpenPopup()
    {
        // Teaser becomes "CardCollectionTeaser", for example. A name that DebugPopupType does not
        // have does nothing.
        if (Enum.TryParse<DebugPopupType>($"CardCollection{CardPopupType}", out var popup))
            OpenPopup(popup);
    }

    [Option(CardCollectionMenuGroup, SortOrder = 52)]
    public void TakeCard() => CardAlbumCheats.TakeCard(CategoryID, CardID);

    /// <summary>
    /// Leaves the page's reward flag as it is, so a reward that was not taken yet stays open.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 54)]
    public void CompleteCategory() => CardAlbumCheats.FillPages([CategoryID], marksRewardsClaimed: false);

    [Option(CardCollectionMenuGroup, SortOrder = 55)]
    public void CompleteCategoryWithRewards() => CardAlbumCheats.FillPages([CategoryID], marksRewardsClaimed: true);

    /// <summary>
    /// Also clears the reward flag of the last page, so that finishing this page can be tested
    /// next.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 56)]
    public void CompleteMostOfCategoriesWithRewards() => CardAlbumCheats.FillAllPagesExceptLast();

    /// <summary>
    /// Calls FillPage with its defaults, page 0 and 0 missing, which adds the cards of all pages.
    /// No reward is marked as taken and the album is not ended here; FinishCollectionMaxReached
    /// does that.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 57)]
    public void CompleteAlbum() => CardAlbumCheats.FillPage();

    [Option(CardCollectionMenuGroup, SortOrder = 58)]
    public void ResetCard() => CardAlbumCheats.ForgetCard(CategoryID, CardID);

    [Option(CardCollectionMenuGroup, SortOrder = 60)]
    public void ResetCategory() => CardAlbumCheats.ForgetPage(CategoryID);

    [Option(CardCollectionMenuGroup, SortOrder = 62)]
    public void ResetAlbum() => CardAlbumCheats.EmptyAlbum();

    /// <summary>
    /// The app restarts because ForgetAlbums replaces the saved data under the running album
    /// manager. The tutorial counts as not completed afterwards.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 64)]
    public void Reset() => RunCheatAndRestartApp(() => CardAlbumCheats.ForgetAlbums(lessonIsTaught: false));

    /// <summary>
    /// Does the same as Reset, but the tutorial counts as completed and does not get in the way of
    /// the test.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 66)]
    public void ResetAndCompleteTutorial() => RunCheatAndRestartApp(() => CardAlbumCheats.ForgetAlbums(lessonIsTaught: true));

    [Option(CardCollectionMenuGroup, SortOrder = 68)]
    public void ResetCardPackRewardReplace() => CardAlbumCheats.ResetReplacements();

    [Option(CardCollectionMenuGroup, SortOrder = 70)]
    public void ResetAlmostFinished() => CardAlbumCheats.ResetAlmostFinished();

    /// <summary>
    /// Grants the reward as well as showing it, even if the page is not complete.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 72)]
    public void OpenCategoryRewardScreen() => CardAlbumCheats.ShowFullPage(CategoryID);

    [Option(CardCollectionMenuGroup, SortOrder = 74)]
    public void OpenAlbumRewardScreen() => CardAlbumCheats.ShowFullAlbum();

    /// <summary>
    /// Ends the album by moving its end time into the past, so its cards stay as they are.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 76)]
    public void FinishCollectionTimeout() => CardAlbumCheats.EndAlbum();

    /// <summary>
    /// Ends the album by filling it and marking all rewards as taken, while its end time stays.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 78)]
    public void FinishCollectionMaxReached() => CardAlbumCheats.CompleteAlbum();

    [Option(CardCollectionMenuGroup, SortOrder = 80)]
    public void DebugCardCollectionHandlerData() => CardAlbumCheats.LogAlbums();

    /// <summary>
    /// Converts items as at the start of an album; the option below converts them back as at its
    /// end.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 82)]
    public void SimulateStartItemRewarding() => CardAlbumCheats.ConvertRewards(ReplacementItemKind.FeatureItem);

    [Option(CardCollectionMenuGroup, SortOrder = 84)]
    public void SimulateEndItemRewarding() => CardAlbumCheats.ConvertRewards(ReplacementItemKind.GameItem);

    /// <summary>
    /// Only raises the event that refreshes the reward images. No item is converted.
    /// </summary>
    [Option(CardCollectionMenuGroup, SortOrder = 86)]
    public void SimulateUpdateRewardingUI() => RaiseEvent(new ItemRewardConversionEvents.UpdateRewardImages());
}
