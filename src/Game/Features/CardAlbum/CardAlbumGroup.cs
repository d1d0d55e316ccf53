/*
 * Offers the album's debug options in one menu group: inputs for a page, a card and a popup,
 * counters of the active album, and buttons that run cheats. Each button reads the inputs at the
 * moment it is pressed, so they have to be set before it. Values read from the album fall back to
 * 0 when none is active, while the cheats refuse to run in that case. No album state is kept here;
 * only the three inputs are.
 */
using static RibbonRoom.CardCollectionCategoryEntity;

/// <summary>The album's popups that need no occasion of their own, and two that do.</summary>
public enum CardCollectionPopupType
{
    /// <summary>
    /// The names matter, since OpenPopup builds the name of a PopupType from them. None is the
    /// default, so nothing is chosen until the tester picks a popup.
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
    /// <summary>
    /// Shared by all options here, so that they appear in one group. A different text on one of
    /// them would move it to another group.
    /// </summary>
    private const string CardCollection = "60-CardCollection";
    private const int MostPackedCards = 150;

    /// <summary>
    /// Each step may be null, so the counters can be read before any album handler exists.
    /// </summary>
    private static CardCollectionAlbumEntity? Album => CardCollectionHandlerManager.Current?.ActiveCardCollectionHandler?.AlbumEntity;

    /// <summary>
    /// Is 0 until it is set. ForgetPage and ShowFullPage refuse a page that the album does not
    /// have.
    /// </summary>
    [Option(CardCollection, Sort = 2, Min = 1, Max = 12)]
    public int CategoryID { get; set; }

    /// <summary>
    /// Counted from 1 within the page, so a card is only identified together with CategoryID.
    /// </summary>
    [Option(CardCollection, Sort = 4, Min = 1, Max = CategoryCardCount)]
    public int CardID { get; set; }

    [Option(CardCollection, Sort = 6)]
    public CardCollectionPopupType CardPopupType { get; set; }

    /// <summary>
    /// The getter reads the album directly, but the setter uses the cheat, which also requests a
    /// save and tells listeners about the new count.
    /// </summary>
    [Option(CardCollection, Max = 1500)]
    public int StarCount
    {
        get => Album?.StarCount ?? 0;
        set => CardAlbumCheats.SetAlbumStars(value);
    }

    /// <summary>
    /// Read from the album each time, so the value follows cards that are added while the panel is
    /// open. The same holds for the other four counters.
    /// </summary>
    [Option(CardCollection, Sort = 100, Max = MostPackedCards)]
    public int OneStarCardCount => Album?.OneStarCardCount ?? 0;

    [Option(CardCollection, Sort = 102, Max = MostPackedCards)]
    public int TwoStarCardCount => Album?.TwoStarCardCount ?? 0;

    [Option(CardCollection, Sort = 104, Max = MostPackedCards)]
    public int ThreeStarCardCount => Album?.ThreeStarCardCount ?? 0;

    [Option(CardCollection, Sort = 106, Max = MostPackedCards)]
    public int FourStarCardCount => Album?.FourStarCardCount ?? 0;

    [Option(CardCollection, Sort = 108, Max = MostPackedCards)]
    public int FiveStarCardCount => Album?.FiveStarCardCount ?? 0;

    [Option(CardCollection, Sort = 50)]
    public void OpenPopup()
    {
        // AlmostFinished gives "CardCollectionAlmostFinished", for example. TryParse returns false
        // for a name without a match, and the button then has no effect.
        if (Enum.TryParse<PopupType>($"CardCollection{CardPopupType}", out var popup))
            DebugPopups.OpenPopup(popup);
    }

    /// <summary>
    /// Needs both inputs; the cheat requests the save itself.
    /// </summary>
    [Option(CardCollection, Sort = 52)]
    public void TakeCard() => CardAlbumCheats.TakeCard(CategoryID, CardID);

    [Option(CardCollection, Sort = 54)]
    public void CompleteCategory() => CardAlbumCheats.FillPages([CategoryID], rewarded: false);

    [Option(CardCollection, Sort = 55)]
    public void CompleteCategoryWithRewards() => CardAlbumCheats.FillPages([CategoryID], rewarded: true);

    [Option(CardCollection, Sort = 56)]
    public void CompleteMostOfCategoriesWithRewards() => CardAlbumCheats.FillAllPagesButTheLast();

    /// <summary>
    /// Fills all pages of the album, because FillPage treats its default page 0 as all pages. The
    /// rewards are left for the player to claim.
    /// </summary>
    [Option(CardCollection, Sort = 57)]
    public void CompleteAlbum() => CardAlbumCheats.FillPage();

    /// <summary>
    /// Removes the card but does not lower the star counters above.
    /// </summary>
    [Option(CardCollection, Sort = 58)]
    public void ResetCard() => CardAlbumCheats.ForgetCard(CategoryID, CardID);

    [Option(CardCollection, Sort = 60)]
    public void ResetCategory() => CardAlbumCheats.ForgetPage(CategoryID);

    /// <summary>
    /// Empties the active album only, while Reset deletes the data of all albums.
    /// </summary>
    [Option(CardCollection, Sort = 62)]
    public void ResetAlbum() => CardAlbumCheats.EmptyAlbum();

    /// <summary>
    /// Wrapped in a restart, since the running handlers would otherwise go on with the album data
    /// from before the reset.
    /// </summary>
    [Option(CardCollection, Sort = 64)]
    public void Reset() => RunWithRestart(() => CardAlbumCheats.ForgetAlbums(lessonIsTaught: false));

    /// <summary>
    /// Marks the album's tutorial as completed, so that the empty album can be tested without the
    /// lesson.
    /// </summary>
    [Option(CardCollection, Sort = 66)]
    public void ResetAndCompleteTutorial() => RunWithRestart(() => CardAlbumCheats.ForgetAlbums(lessonIsTaught: true));

    [Option(CardCollection, Sort = 68)]
    public void ResetCardPackRewardReplace() => CardAlbumCheats.ResetReplacements();

    [Option(CardCollection, Sort = 70)]
    public void ResetAlmostFinished() => CardAlbumCheats.ResetAlmostFinished();

    [Option(CardCollection, Sort = 72)]
    public void OpenCategoryRewardScreen() => CardAlbumCheats.ShowFullPage(CategoryID);

    [Option(CardCollection, Sort = 74)]
    public void OpenAlbumRewardScreen() => CardAlbumCheats.ShowFullAlbum();

    /// <summary>
    /// Sets the end of the album to one millisecond ago and updates the manager, without touching
    /// the cards.
    /// </summary>
    [Option(CardCollection, Sort = 76)]
    public void FinishCollectionTimeout() => CardAlbumCheats.EndAlbum();

    /// <summary>
    /// Unlike CompleteAlbum above, also marks the page and album rewards as taken and lets the
    /// manager update the current album.
    /// </summary>
    [Option(CardCollection, Sort = 78)]
    public void FinishCollectionMaxReached() => CardAlbumCheats.CompleteAlbum();

    [Option(CardCollection, Sort = 80)]
    public void DebugCardCollectionHandlerData() => CardAlbumCheats.LogAlbums();

    [Option(CardCollection, Sort = 82)]
    public void SimulateStartItemRewarding() => CardAlbumCheats.ConvertRewards(ItemRewardConvertType.FeatureItem);

    [Option(CardCollection, Sort = 84)]
    public void SimulateEndItemRewarding() => CardAlbumCheats.ConvertRewards(ItemRewardConvertType.GameItem);

    /// <summary>
    /// Refreshes the images alone, which helps to test the display apart from the conversion of
    /// items.
    /// </summary>
    [Option(CardCollection, Sort = 86)]
    public void SimulateUpdateRewardingUI() => Raise(new ItemRewardConvertEvent.UpdateRewardImages());
}
