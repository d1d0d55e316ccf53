using Tests.ScreensTests;

namespace Tests.PopupsTests;

/// <summary>The game's real popups, as a player of some standing meets them.</summary>
public class EveryPopupTests() : ScreenTest(developer: true)
{
    private const double Week = 7 * 86400;

    // The day on which the challenge gives boxes with a popup of their own.
    private const double WeekAndSunday = Week + 4 * 86400;

    private BoardEntity Player => Game.Master.BoardEntity;

    private static DailyChallengeDayHandler Challenge => CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>()!;

    [Fact]
    public void A_player_who_was_away_meets_each_due_popup_once_two_at_a_time_and_the_gift_before_the_offers()
    {
        Arrange(user => (user.Level, user.DailyReward.TotalProgress) = (12, 1));
        HeadlessEngine.EnableFeatures("DailyChallenge");
        Game.Restart(Week);
        Assert.Equal([nameof(BoardWeekPopup), nameof(CalendarPopup)], ComeHome());
        Tap("PlayButton");
        Assert.Equal([nameof(DailyChallengeDayPopup), nameof(StarterPackPopup)], ComeHome());

        Tap("PlayButton");
        Assert.Empty(ComeHome());
        Game.Restart(60);
        Assert.Empty(ComeHome());

        Game.Restart(86400);
        Assert.Equal([nameof(CalendarPopup), nameof(DailyChallengeDayPopup)], ComeHome());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_was_not_said_yet_is_said_after_a_new_start_and_what_was_said_is_not(bool hasCrashed)
    {
        Arrange(user => (user.Level, user.DailyReward.TotalProgress) = (12, 1));
        HeadlessEngine.EnableFeatures("DailyChallenge");
        Game.Restart(Week);
        ComeHome();
        StartAgain();
        Assert.Equal([nameof(DailyChallengeDayPopup), nameof(StarterPackPopup)], ComeHome());
        StartAgain();
        Assert.Empty(ComeHome());

        void StartAgain()
        {
            Game.RunFor(5);
            if (hasCrashed)
                Game.SimulateCrash();
            else
                Game.Close();
            Game.Start();
        }
    }

    /// <summary>Features are asked all the while what they have to say.</summary>
    [Fact]
    public void Asking_what_is_due_changes_nothing()
    {
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        Arrange(user => (user.Level, user.DailyReward.TotalProgress) = (14, 1));
        Game.Restart(Week);
        foreach (var button in new[] { "HomeButton", "PlayButton" })
        {
            Game.ListenFor(() => false);
            var record = Newtonsoft.Json.JsonConvert.SerializeObject(Player);
            Assert.Equal(PopupManager.WillPopupOpen(), PopupManager.WillPopupOpen());
            Assert.Equal(record, Newtonsoft.Json.JsonConvert.SerializeObject(Player));
            Tap(button);
        }
    }

    [Fact]
    public void Escape_closes_each_popup_and_gives_the_board_back()
    {
        Arrange(user => user.Level = 9);
        HeadlessEngine.EnableFeatures("DailyChallenge");
        Game.Restart(WeekAndSunday);
        ComeHome();
        var boardData = Game.Master.MainBoardData;
        Game.Master.LeaderboardController.MarkNameChosen();
        EscapeFrom(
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
            () => PopupManager.Open<AvatarPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<CharacterCollectionPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<DownloadCharacterPopup>(popup => popup.Initialize(2, isVisit: false)),
            () => PopupManager.Open<DownloadCharacterPopup>(popup => popup.Initialize(2, isVisit: true)),
            () => MetaTasksPopup.Open(),
            () => EarnCoinsPopup.Open(hasTooFewCoins: true),
            () => PopupManager.Open<LeaderboardPopup>(),
            () => PopupManager.Open<InboxPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<InboxMailPopup>(popup => popup.Initialize(new(new() { CouponId = "letter" }))),
            () => PopupManager.Open<ItemCollectionPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<CalendarPopup>(popup => popup.Initialize()),
            () => ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true)),
            () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(Challenge)),
            () => PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.Initialize(Challenge)),
            () => PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.InitializeForWeek(Challenge), "DailyChallengeWeekInfoPopup"),
            () => PopupManager.Open<BoardWeekPopup>(popup => popup.Initialize())
        );

        Tap("PlayButton");
        EscapeFrom(
            () => EnergyPopup.Open(),
            () => PopupManager.Open<OutOfEnergyPackPopup>(popup => popup.Initialize(), isAutomatic: true),
            () => PopupManager.Open<InventoryPopup>(popup => popup.Initialize()),
            () => PopupManager.Open<InventoryInfoPopup>(popup => popup.Initialize()),
            () => ItemTreePopup.Open(new(11, 2)),
            () => PopupManager.Open<AutoSpawnerInfoPopup>(popup => popup.Initialize(boardData.GetBoardItemSet(150)!.Items[^1])),
            () => PopupManager.Open<BoosterBuyPopup>(popup => popup.Initialize(boardData.BoosterItemList[0])),
            () => PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(Game.PutItem("11_3 bubbled", 3, 4)), isAutomatic: true),
            () => PopupManager.Open<PickBoxSelectionPopup>(popup => popup.Initialize(Game.PutItem("510_1", 3, 4))),
            () => PopupManager.Open<PickBoxItemPopup>(popup => popup.Initialize(boardData.GetBoardItemData(11, 3)!)),
            () => PopupManager.Open<DailyChallengeRewardChoicePopup>(popup => popup.Initialize(Game.PutItem("3032_1", 3, 4))),
            () =>
            {
                RatingPopupOpener.OpenWhenIdle<DoYouLikeItPopup>(popup => popup.Initialize(13)).FireAndForget();
                Game.RunFor(1);
            },
            () => RatingPopupOpener.OpenWhenIdle<ReviewPopup>(popup => popup.Initialize(60), delaySeconds: 0).FireAndForget(),
            () => PopupManager.Open<PurchaseFailPopup>(popup => popup.Initialize(PurchaseFailureReason.UserCancelled, ""))
        );

        Game.PutItem("11_1", 3, 3);
        Game.PutItem("11_1", 3, 4);
        Game.Drag("3,3", Middle);
        Settle();
        Assert.Equal("11_2", Game.FindItem(3, 4)!.Entity.ToString());
    }

    /// <summary>In a wide window the dim lies there as well. What only buttons close stays open, and the board is deaf.</summary>
    [Fact]
    public void A_tap_beside_the_game_closes_what_informs_and_goes_on_where_any_tap_does()
    {
        Arrange(user => user.Level = 9);
        Settle();
        Assert.Equal("none", After(() => { }));
        Assert.Equal("none", After(() => PopupManager.Open<InventoryInfoPopup>(popup => popup.Initialize())));
        Assert.Equal("none", After(() => RewardsShowOpener.OpenRewardsShow(RewardEntry.CreateItem(11, 1, 1))));
        Assert.Equal(nameof(InventoryPopup), After(() => PopupManager.Open<InventoryPopup>(popup => popup.Initialize())));

        string After(Action open)
        {
            open();
            Game.RunFor(3);
            Game.Tap(new Vector2(-900, 1200));
            Game.RunFor(3);
            return Game.PopupName;
        }
    }

    private void EscapeFrom(params Action[] openings)
    {
        foreach (var (row, open) in openings.Index())
        {
            var before = Behind();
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
            Game.RunFor(0.5f);
            // It has given today's gift.
            var changes = popup == nameof(CalendarPopup) ? "" : Seen.Difference(before, Behind());
            Assert.True(changes == "", $"{popup} leaves a changed screen behind:\n{changes}");
        }
    }

    /// <summary>Some popups ask about an item that has just come.</summary>
    private static List<Seen> Behind() => Seen.All(except: node => node.GetComponentInParents<ItemController>() != null);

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
            if (Game.PopupName == nameof(RewardsShowPopup))
                Game.Tap(Anywhere);
            Settle();
        }
    }
}
