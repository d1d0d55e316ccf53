using Tests.ScreensTests;

namespace Tests.PopupsTests;

/// <summary>The game's real popups, as a player of some standing meets them.</summary>
public class EveryPopupTests() : ScreenTest(developer: true)
{
    private const double Week = 7 * 86400;

    // The day on which the challenge gives boxes with a popup of their own.
    private const double WeekAndSunday = Week + 4 * 86400;

    private BoardEntity Player => Game.Master.BoardEntity;

    private static DailyChallengeDayHandler Challenge => Live.Features!.GetHandler<DailyChallengeDayHandler>()!;

    [Fact]
    public void A_player_who_was_away_meets_each_due_popup_once_two_at_a_time_and_the_gift_before_the_offers()
    {
        Arrange(user => (user.Level, user.DailyReward.TotalProgress) = (12, 1));
        Bench.AlsoRun("DailyChallenge");
        Game.Reopen(Week);
        Assert.Equal([nameof(BoardEventPopup), nameof(CalendarPopup)], ComeHome());
        Tap("PlayButton");
        Assert.Equal([nameof(DailyChallengeDayPopup), nameof(StarterPackPopup)], ComeHome());

        Tap("PlayButton");
        Assert.Empty(ComeHome());
        Game.Reopen(60);
        Assert.Empty(ComeHome());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_was_not_said_yet_is_said_after_a_new_start_and_what_was_said_is_not(bool hasCrashed)
    {
        Arrange(user => (user.Level, user.DailyReward.TotalProgress) = (12, 1));
        Bench.AlsoRun("DailyChallenge");
        Game.Reopen(Week);
        ComeHome();
        StartAgain();
        Assert.Equal([nameof(DailyChallengeDayPopup), nameof(StarterPackPopup)], ComeHome());
        StartAgain();
        Assert.Empty(ComeHome());

        void StartAgain()
        {
            Game.Step(5);
            if (hasCrashed)
                Game.Kill();
            else
                Game.Close();
            Game.Start();
        }
    }

    [Fact]
    public void Escape_closes_each_popup_and_gives_the_board_back()
    {
        Arrange(user => user.Level = 9);
        Bench.AlsoRun("DailyChallenge");
        Game.Reopen(WeekAndSunday);
        ComeHome();
        var boardData = Game.Master.MainBoardData;
        Game.Master.LeaderboardController.KeepName();
        EscapeFrom(
            () => PopupManager.ShowSettingsPopup(true),
            PopupManager.ShowTermsPrivacyPopup,
            PopupManager.ShowPrivacyPolicy,
            PopupManager.ShowDeleteAccountPopup,
            PopupManager.ShowSaveLoadProgress,
            PopupManager.ShowChooseLanguage,
            () => PopupManager.ShowChooseLanguageWarning("de"),
            PopupManager.ShowQuitPopup,
            () => PopupManager.ShowAvatar(Player, boardData),
            () => PopupManager.ShowMetaVisit(Player),
            () => PopupManager.ShowDownloadCharacter(2, isVisit: false),
            () => PopupManager.ShowDownloadCharacter(2, isVisit: true),
            () => PopupManager.ShowMetaTaskOrNewCharacter(false),
            () => PopupManager.ShowEarnCoinsPopup(true, true),
            PopupManager.ShowLeaderboard,
            () => PopupManager.Open<InboxPopup>(popup => popup.Initialize()),
            () => PopupManager.ShowInboxMailPopup(new(new() { CouponId = "letter" })),
            PopupManager.ShowItemCollection,
            PopupManager.ShowDiscoveryBoxClick,
            () => PopupManager.Open<CalendarPopup>(popup => popup.Initialize()),
            () => PopupManager.ShowShopClick(true),
            () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(Challenge)),
            () => PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.Initialize(Challenge)),
            () => PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.InitializeWeek(Challenge), "DailyChallengeWeekInfoPopup"),
            () => PopupManager.Open<BoardEventPopup>(popup => popup.Initialize())
        );

        Tap("PlayButton");
        EscapeFrom(
            () => EnergyPopup.Open(),
            PopupManager.ShowOutOfEnergyPackPopup,
            () => PopupManager.Open<InventoryPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<InventoryInfoPopup>(popup => popup.Initialize()),
            () => ItemTreePopup.Open(new(11, 2)),
            () => PopupManager.ShowItemTreeDetails(boardData.GetBoardItemSet(150)!.Items[^1]),
            () => PopupManager.Open<BoosterBuyPopup>(popup => popup.Initialize(boardData.BoosterItemList[0])),
            () => PopupManager.ShowBubblePopPopup(Game.Put("11_3 bubbled", 3, 4)),
            () => PopupManager.ShowPickBoxSelectionPopup(Game.Put("510_1", 3, 4)),
            () => PopupManager.ShowPickBoxInfo(boardData.GetBoardItemData(11, 3)!),
            () => PopupManager.Open<PickChestConceptRewardPickPopup>(popup => popup.Initialize(Game.Put("3032_1", 3, 4))),
            () =>
            {
                PopupManager.ShowRateUsPopup(13, isQueued: false);
                Game.Step(1);
            },
            () => PopupManager.ShowReviewPopup(60, isAtOnce: true),
            () => PopupManager.ShowPurchaseFail(PurchaseFailureReason.UserCancelled, "")
        );

        Game.Put("11_1", 3, 3);
        Game.Put("11_1", 3, 4);
        Game.Drag("3,3", Middle);
        Settle();
        Assert.Equal("11_2", Game.ItemAt(3, 4)!.Entity.ToString());
    }

    private void EscapeFrom(params Action[] openings)
    {
        foreach (var (row, open) in openings.Index())
        {
            open();
            Settle();
            var popup = Game.PopupName;
            Assert.True(popup != "none", $"Row {row} opens nothing on the {Game.ScreenName} screen");
            Escape();
            // An offer follows the energy popup where the store takes payments.
            if (popup == nameof(EnergyPopup) && PopupManager.IsPopupActive<OfferPopup>())
                Escape();
            // The post lies behind the settings, and leads back there.
            for (var steps = 0; popup is nameof(InboxPopup) or nameof(InboxMailPopup) && Game.PopupName != "none" && steps < 2; steps++)
                Escape();
            Assert.True(Game.PopupName == "none", $"Escape on {popup} leaves {Game.PopupName}");
        }
    }

    private List<string> ComeHome()
    {
        Settle();
        if (Game.ScreenName == "board")
            Tap("HomeButton");
        List<string> met = [];
        while (Game.PopupName != "none" && met.Count < 10)
        {
            met.Add(Game.PopupName);
            Escape();
        }
        return met;
    }

    /// <summary>The calendar hands over its gift before it goes.</summary>
    private void Escape()
    {
        Game.PressKey(Key.Escape);
        Settle();
        for (var tries = 0; tries < 10 && PopupManager.IsPopupActive<CalendarPopup>(); tries++)
        {
            if (Game.PopupName == nameof(RewardsShowAreaView))
                Game.Tap(Anywhere);
            Settle();
        }
    }
}
