/*
 * Checks which popups greet a returning player, that asking for due popups leaves the save alone,
 * and that Escape or a tap beside the game closes the popups it should. The tests first shape the
 * save and let game time pass with a restart, then walk between the home screen and the board.
 * GoHomeAndGetOpenedPopupNames closes what opens by itself and returns the names, while
 * AssertEscapeClosesEachPopup opens popups on purpose and compares the screen before and after.
 * Both close popups through PressEscapeAndCloseRewardPresentation, which copes with the calendar's
 * gift.
 */
using Tests.ScreensTests;
using Tests.StartupTests;
using static Tests.ItemCodes;

namespace Tests.PopupsTests;

public class EveryPopupTests() : ScreenTestBase(developer: true)
{
    /// <summary>
    /// Game.Restart takes the time to skip in seconds, so a week is 7 * 86,400 = 604,800.
    /// </summary>
    private const double SecondsPerDay = 86_400,
        SecondsPerWeek = 7 * SecondsPerDay;

    private const int ExperiencedPlayerLevel = 12;

    // On this day, the daily challenge gives boxes, which have their own popup.
    private const double SecondsFromTestStartToSecondSunday = SecondsPerWeek + 4 * SecondsPerDay;

    private PlayerSave Player => Game.GameRoot.PlayerSave;

    private static DailyChallengeDayHandler CurrentDailyChallenge => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;

    [Fact]
    public void AReturningPlayerSeesTwoPopupsPerVisitAndNoPopupTwiceADay()
    {
        ReturnAsExperiencedPlayerAfterWeek();
        Assert.Equal([nameof(BoardWeekPopup), nameof(CalendarPopup)], GoHomeAndGetOpenedPopupNames());
        // Going to the board and back counts as a new visit, so the two popups that are still due
        // get their turn.
        Tap("PlayButton");
        Assert.Equal([nameof(DailyChallengeDayPopup), nameof(StarterPackPopup)], GoHomeAndGetOpenedPopupNames());

        AssertNoMorePopupsOpenToday();

        // The popup of the board week opens only once per event.
        Game.Restart(SecondsPerDay);
        Assert.Equal([nameof(CalendarPopup), nameof(DailyChallengeDayPopup)], GoHomeAndGetOpenedPopupNames());

        // Covers two ways to come back on the same day: another trip to the board within the
        // session, and a restart one minute later, when the game can only know from stored data
        // what it has shown.
        void AssertNoMorePopupsOpenToday()
        {
            Tap("PlayButton");
            Assert.Empty(GoHomeAndGetOpenedPopupNames());
            Game.Restart(60);
            Assert.Empty(GoHomeAndGetOpenedPopupNames());
        }
    }

    [Fact]
    public void PopupsThatWereShownDoNotOpenAgainAfterARestart() => AssertPopupsAreNotRepeatedAfterRestart(Game.Close);

    [Fact]
    public void PopupsThatWereShownDoNotOpenAgainAfterACrash() => AssertPopupsAreNotRepeatedAfterRestart(() => Game.SimulateCrash());

    /// <summary>
    /// The first visit uses up BoardWeekPopup and CalendarPopup, so after one restart only the
    /// other two may open, and after the second restart none. The action ends the game in its own
    /// way; Game.Start follows in both cases.
    /// </summary>
    private void AssertPopupsAreNotRepeatedAfterRestart(Action closeOrCrashGame)
    {
        ReturnAsExperiencedPlayerAfterWeek();
        // The names are not needed here, but the call is: it shows and closes the first pair
        // before the game ends.
        GoHomeAndGetOpenedPopupNames();
        RestartGame();
        Assert.Equal([nameof(DailyChallengeDayPopup), nameof(StarterPackPopup)], GoHomeAndGetOpenedPopupNames());
        RestartGame();
        Assert.Empty(GoHomeAndGetOpenedPopupNames());

        void RestartGame()
        {
            // The popups have been closed for at least five seconds when the game ends, so the
            // crash test says nothing about a crash that comes sooner.
            Game.RunFor(5);
            closeOrCrashGame();
            Game.Start();
        }
    }

    /// <summary>
    /// The order is save, feature, time: the last restart starts the game with the changed level
    /// and calendar progress, the enabled daily challenge and a week gone by.
    /// </summary>
    private void ReturnAsExperiencedPlayerAfterWeek()
    {
        RestartWithChangedSave(user => (user.Level, user.DailyReward.TotalProgress) = (ExperiencedPlayerLevel, 1));
        HeadlessGame.EnableGameFeatures("DailyChallenge");
        Game.Restart(SecondsPerWeek);
    }

    /// <summary>The game often asks all features for due popups.</summary>
    [Fact]
    public void FindingTheNextDuePopupDoesNotChangeTheSave()
    {
        ReturnAfterAWeekWithAllFeatures();
        // Asked once before and once after the way home, because a popup can be due on one screen
        // and not on the other.
        AssertAskingChangesNothing();
        Tap("HomeButton");
        AssertAskingChangesNothing();

        void ReturnAfterAWeekWithAllFeatures()
        {
            AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
            RestartWithChangedSave(user => (user.Level, user.DailyReward.TotalProgress) = (14, 1));
            Game.Restart(SecondsPerWeek);
        }

        void AssertAskingChangesNothing()
        {
            // Closing comes before the snapshot, so that a change made by a closing popup is not
            // blamed on the question.
            Game.CloseAllPopups();
            // The whole player save is compared as JSON text, so a change to any serialized value
            // is found, even one that leaves both answers equal.
            var save = Newtonsoft.Json.JsonConvert.SerializeObject(Player);
            var firstAnswer = PopupManager.WillPopupOpenWhenIdle();
            var secondAnswer = PopupManager.WillPopupOpenWhenIdle();
            Assert.Equal(firstAnswer, secondAnswer);
            Assert.Equal(save, Newtonsoft.Json.JsonConvert.SerializeObject(Player));
        }
    }

    [Fact]
    public void EscapeClosesEachPopupAndTheBoardCanBePlayedAfterwards()
    {
        RestartWithChangedSave(user => user.Level = 9);
        HeadlessGame.EnableGameFeatures("DailyChallenge");
        // This is 7 + 4 = 11 days, or 950,400 seconds, after the start.
        Game.Restart(SecondsFromTestStartToSecondSunday);
        // Clears away the popups that open by themselves, so that the first row below starts on
        // the home screen with none open.
        GoHomeAndGetOpenedPopupNames();
        var boardData = CurrentGame.MainBoardData;
        Game.GameRoot.BackendAccountController.StopAskingForPlayerName();
        // The rows run in this order on the home screen. A failure to open is reported with the
        // row's index, which counts from 0.
        AssertEscapeClosesEachPopup(
            () => PopupManager.Open<SettingsPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<TermsPrivacyPopup>(),
            () =>
                PopupManager.Open<LegalTextPopup>(popup =>
                    popup.Initialize(BuildConfig.Instance.PrivacyPolicyUrl, "key_privacy_policy", "key_privacy_text")
                ),
            () => PopupManager.Open<DeleteAccountPopup>(),
            () => PopupManager.Open<LinkAccountPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<ChooseLanguagePopup>(popup => popup.Initialize()),
            () => PopupManager.Open<ChooseLanguageWarningPopup>(popup => popup.Initialize("de")),
            () => PopupManager.Open<QuitPopup>(),
            () => PopupManager.Open<PlayerProfilePopup>(popup => popup.Initialize()),
            () => PopupManager.Open<CharacterCollectionPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<DownloadContentPopup>(popup => popup.Initialize(2, isVisitingCharacter: false)),
            () => PopupManager.Open<DownloadContentPopup>(popup => popup.Initialize(2, isVisitingCharacter: true)),
            () => MakeoverTaskPopup.Open(),
            () => EarnCoinsPopup.Open(hasTooFewCoins: true),
            () => PopupManager.Open<LeaderboardPopup>(),
            () => PopupManager.Open<InboxPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<InboxMailPopup>(popup => popup.Initialize(new(new() { CouponId = "letter" }))),
            () => PopupManager.Open<ItemCollectionPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<CalendarPopup>(popup => popup.Initialize()),
            () => ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true)),
            () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(CurrentDailyChallenge)),
            () => PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.Initialize(CurrentDailyChallenge)),
            () =>
                PopupManager.Open<DailyChallengeInfoPopup>(
                    popup => popup.InitializeForWeekRewards(CurrentDailyChallenge),
                    "DailyChallengeWeekInfoPopup"
                ),
            () => PopupManager.Open<BoardWeekPopup>(popup => popup.Initialize())
        );

        // The second group needs the board, since several of its popups are about an item that
        // Game.PutItem places there.
        Tap("PlayButton");
        AssertEscapeClosesEachPopup(
            () => EnergyPopup.Open(),
            () => PopupManager.Open<OutOfEnergyPackPopup>(popup => popup.Initialize(), isAutomatic: true),
            () => PopupManager.Open<InventoryPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<InventoryInfoPopup>(popup => popup.Initialize()),
            () => ItemTreePopup.Open(new(ItemSetIDs.MakeUp, 2)),
            () =>
                PopupManager.Open<AutoSpawnerInfoPopup>(popup =>
                    popup.Initialize(boardData.GetItemSetInCurrentChainVersion(ItemSetIDs.Camera)!.Items[^1])
                ),
            () => PopupManager.Open<BoosterBuyPopup>(popup => popup.Initialize(boardData.BoosterItemList[0])),
            () =>
                PopupManager.Open<BubblePopPopup>(
                    popup => popup.Initialize(Game.PutItem($"{MakeupLevel3} bubbled", 3, 4)),
                    isAutomatic: true
                ),
            () => PopupManager.Open<PickBoxSelectionPopup>(popup => popup.Initialize(Game.PutItem(WishBox, 3, 4))),
            () =>
                PopupManager.Open<PickBoxItemInfoPopup>(popup =>
                    popup.Initialize(boardData.GetItemInCurrentChainVersion(ItemSetIDs.MakeUp, 3)!)
                ),
            () => PopupManager.Open<DailyChallengeRewardChoicePopup>(popup => popup.Initialize(Game.PutItem(MagicLamp, 3, 4))),
            () => PopupManager.Open<DoYouLikeTheGamePopup>(popup => popup.Initialize(13), isAutomatic: true),
            () => PopupManager.Open<RateUsPopup>(popup => popup.Initialize(60), isAutomatic: true),
            () => PopupManager.Open<PurchaseFailPopup>(popup => popup.Initialize(PurchaseFailureReason.UserCancelled, ""))
        );

        // Merging two equal items shows that the board still takes input after all these popups:
        // level 1 dragged onto level 1 must leave one item of level 2 in the target cell.
        Game.PutItem(MakeupLevel1, 3, 3);
        Game.PutItem(MakeupLevel1, 3, 4);
        Game.Drag("3,3", MiddleCell);
        WaitUntilIdle();
        Assert.Equal(MakeupLevel2, Game.FindItem(3, 4)!.Entity.ToString());
    }

    /// <summary>In a wide window, the player can tap beside the game.</summary>
    [Fact]
    public void ATapBesideTheGameClosesOnlyPopupsThatCloseWithATapBesideThem()
    {
        RestartWithChangedSave(user => user.Level = 9);
        WaitUntilIdle();
        // With no popup open, the tap must not bring one up either.
        Assert.Equal("none", GetPopupAfterTapBesideTheGame());

        PopupManager.Open<InventoryInfoPopup>(popup => popup.Initialize());
        Assert.Equal("none", GetPopupAfterTapBesideTheGame());

        RewardPresentationOpener.OpenRewardPresentation(RewardEntry.CreateForItem(ItemSetIDs.MakeUp, 1, 1));
        Assert.Equal("none", GetPopupAfterTapBesideTheGame());

        // This popup has to survive the tap, so it comes last; any step after it would start with
        // a popup still open.
        PopupManager.Open<InventoryPopup>(popup => popup.Initialize());
        Assert.Equal(nameof(InventoryPopup), GetPopupAfterTapBesideTheGame());

        // Waits three seconds before the tap, so that it does not fall into an opening animation,
        // and three after it, so that a closing popup is gone when the name is read.
        string GetPopupAfterTapBesideTheGame()
        {
            Game.RunFor(3);
            var leftOfTheGame = new Vector2(-900, 1200);
            Game.Tap(leftOfTheGame);
            Game.RunFor(3);
            return Game.PopupName;
        }
    }

    /// <summary>
    /// Opens one popup per row, closes it with Escape and requires the screen to look as it did
    /// before. The rows share one game, so each must end without a popup, or the next row would
    /// start from a wrong state.
    /// </summary>
    private void AssertEscapeClosesEachPopup(params Action[] openPopupActions)
    {
        foreach (var (row, open) in openPopupActions.Index())
        {
            var before = GetVisibleElementsExceptItems();
            open();
            WaitUntilIdle();
            var popup = Game.PopupName;
            // Without this check, a row that opens nothing would pass, because "none" is also the
            // result expected after Escape.
            Assert.True(popup != "none", $"Row {row} opens nothing on the {Game.ScreenName} screen");
            PressEscapeAndCloseRewardPresentation();
            // If the payment store is available, an offer follows the energy popup.
            if (popup == nameof(EnergyPopup) && PopupManager.IsPopupActive<OfferPopupBase>())
                PressEscapeAndCloseRewardPresentation();
            // Escape leads from a mail to the inbox, and from there to the settings.
            for (var steps = 0; popup is nameof(InboxPopup) or nameof(InboxMailPopup) && Game.PopupName != "none" && steps < 2; steps++)
                PressEscapeAndCloseRewardPresentation();
            // The name was read before Escape, so the message tells both what was opened and what
            // was left over.
            Assert.True(Game.PopupName == "none", $"Escape on {popup} leaves {Game.PopupName}");
            // Gives the screen half a second to settle before its elements are compared with those
            // from before the popup.
            Game.RunFor(0.5f);
            // The calendar has given today's gift, so the screen behind it may change.
            var changes = popup == nameof(CalendarPopup) ? "" : VisibleElement.DescribeDifferences(before, GetVisibleElementsExceptItems());
            Assert.True(changes == "", $"{popup} leaves a changed screen behind:\n{changes}");
        }
    }

    /// <summary>Some popups are about an item that the test has put on the board.</summary>
    private static List<VisibleElement> GetVisibleElementsExceptItems() =>
        VisibleElement.FindVisibleElements(isExcluded: node => node.GetComponentInParents<ItemController>() != null);

    /// <summary>
    /// Goes home if the game is on the board, then returns the popups in the order in which they
    /// appear, closing each before it reads the next name. An empty list means that nothing opened.
    /// </summary>
    private List<string> GoHomeAndGetOpenedPopupNames()
    {
        // The screen name decides about the tap on HomeButton, so it is read only when a restart
        // or a change of screen is over.
        WaitUntilIdle();
        if (Game.ScreenName == "board")
            Tap("HomeButton");
        List<string> met = [];
        // The limit of ten ends the loop if a popup keeps coming back; the caller then gets a list
        // with repeated names instead of a test that hangs.
        while (Game.PopupName != "none" && met.Count < 10)
        {
            met.Add(Game.PopupName);
            PressEscapeAndCloseRewardPresentation();
        }
        return met;
    }

    /// <summary>The calendar first grants today's gift.</summary>
    private void PressEscapeAndCloseRewardPresentation()
    {
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
        // For other popups, the single Escape is all. While the calendar is still active, up to
        // ten rounds follow, each of which taps an empty spot if the gift's presentation is on top
        // and otherwise just waits for the calendar to go.
        for (var tries = 0; tries < 10 && PopupManager.IsPopupActive<CalendarPopup>(); tries++)
        {
            if (Game.PopupName == nameof(RewardPresentationPopup))
                Game.Tap(EmptyScreenPosition);
            WaitUntilIdle();
        }
    }
}
