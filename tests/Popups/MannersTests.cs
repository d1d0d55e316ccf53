/*
 * Checks which popups open by themselves on a visit home, in which order, and which wait for a
 * later visit. Tell registers a feature whose callback answers with a popup request, and ComeHome
 * goes home, closes the popups one by one and returns their names joined by spaces. An expected
 * "season race" is therefore one visit with two popups, and "" is a visit with none. Successive
 * calls of ComeHome are successive visits, so their order matters within a test.
 */
using Tests.ScreensTests;

namespace Tests.PopupsTests;

/// <summary>What opens by itself as the player comes home.</summary>
public class MannersTests : ScreenTest
{
    public MannersTests() => Arrange(user => user.Level = 3);

    [Fact]
    public void Two_come_at_a_time_news_before_the_daily_and_offers_last_and_none_is_lost()
    {
        Tell("trail", PopupPriority.Offer);
        Tell("party", PopupPriority.Daily);
        Tell("race", PopupPriority.News);
        Tell("season", PopupPriority.News, order: -1);
        // Order -1 puts season before race, although it was told last. These two fill the first
        // visit, party and trail the second. The third is empty although the callbacks of Tell
        // still answer, so what was shown is remembered elsewhere.
        Assert.Equal("season race", ComeHome());
        Assert.Equal("party trail", ComeHome());
        Assert.Equal("", ComeHome());

        // A short break is none.
        Game.MinimizeFor(25 * 60);
        Assert.Equal("", ComeHome());
        // An hour away starts the round again: season and race come back, as their features still
        // ask for them.
        Game.MinimizeFor(3600);
        Assert.Equal("season race", ComeHome());
    }

    [Fact]
    public void The_days_gift_goes_before_news_that_leads_into_a_lesson()
    {
        Tell("party", PopupPriority.Daily);
        Tell("gift", PopupPriority.Gift);
        Tell("pinata", PopupPriority.News, lesson: TutorialStepId.PinataParty);
        // Compare the next test, where news without a lesson comes before the gift. Here the
        // lesson moves pinata behind it.
        Assert.Equal("gift pinata", ComeHome());
    }

    [Fact]
    public void The_days_gift_is_not_lost_on_a_day_with_much_news()
    {
        Tell("gift", PopupPriority.Gift);
        Tell("season", PopupPriority.News);
        Tell("garden", PopupPriority.News);
        Tell("race", PopupPriority.News);
        // The gift takes the second place although three pieces of news wait. Garden and race move
        // to the next visit together.
        Assert.Equal("season gift", ComeHome());
        Assert.Equal("garden race", ComeHome());
    }

    [Fact]
    public void One_invitation_that_has_waited_since_yesterday_comes_on_any_day()
    {
        Tell("gift", PopupPriority.Gift);
        Tell("season", PopupPriority.News);
        Tell("race", PopupPriority.News, order: 1, isLate: true);
        Tell("dream", PopupPriority.News, order: 2, isLate: true);
        // The late race comes on top of the usual two, making three. Only one late invitation gets
        // this extra place, so dream waits for the next visit although it is late too.
        Assert.Equal("season race gift", ComeHome());
        Assert.Equal("dream", ComeHome());
    }

    [Fact]
    public void On_the_way_home_nothing_opens_before_she_is_there()
    {
        Tell("season", PopupPriority.News);
        Game.Tap("HomeButton");
        // Settle follows only after these checks, so they run while the change of screen is under
        // way.
        Assert.False(NextPopup.Look());
        Assert.Equal("none", Game.PopupName);
        Settle();
        Assert.Equal("auto_meta", PopupManager.FindActivePopup()!.GetOpenReason());
    }

    [Fact]
    public void Offers_come_one_at_a_time()
    {
        Tell("trail", PopupPriority.Offer);
        Tell("safe", PopupPriority.Offer);
        Tell("bundles", PopupPriority.Offer);
        // Counts the different results that are neither empty nor hold a space. A visit with two
        // offers, such as "trail safe", would lower the count below 3. The order of the offers is
        // left open.
        Assert.Equal(3, new[] { ComeHome(), ComeHome(), ComeHome() }.Distinct().Count(met => met != "" && !met.Contains(' ')));
    }

    [Fact]
    public void What_the_player_leads_to_is_not_held_back_and_goes_first()
    {
        Tell("party", PopupPriority.Daily);
        Tell("season", PopupPriority.News);
        Tell("garden", PopupPriority.News);
        Tell("won", PopupPriority.Hers);
        // Rank Hers does not use up one of the two places: season and garden still follow in the
        // same visit.
        Assert.Equal("won season garden", ComeHome());
    }

    [Fact]
    public void What_waits_for_tomorrow_is_nothing_to_wait_for()
    {
        Tell("season", PopupPriority.News);
        Tell("garden", PopupPriority.News);
        Tell("race", PopupPriority.News);
        // Three requests are due, but on the board none of them counts as about to open.
        Assert.False(PopupManager.WillPopupOpen());
        Tap("HomeButton");
        // Season is open and garden follows in this visit, so the answer is true. Once garden is
        // open, only race is left, which belongs to a later visit, and the answer turns false.
        Assert.Equal(("season", true), (PopupManager.FindActivePopup()!.GetReportedName(), PopupManager.WillPopupOpen()));
        Game.PressKey(Key.Escape);
        Settle();
        Assert.Equal(("garden", false), (PopupManager.FindActivePopup()!.GetReportedName(), PopupManager.WillPopupOpen()));
    }

    [Fact]
    public void A_purchase_is_followed_by_peace()
    {
        Tell("season", PopupPriority.News);
        // A successful purchase keeps the next visit empty. Ten seconds later season opens, so it
        // was postponed and not dropped.
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new("gems_1", IsSuccess: true));
        Assert.Equal("", ComeHome());
        Game.RunFor(10);
        Assert.Equal("season", ComeHome());

        Tell("race", PopupPriority.News);
        // Raised without IsSuccess: true, the event brings no quiet time. Only race opens, because
        // season has been shown in this visit already.
        EventBus<PurchaseEvents.PurchaseFinished>.Raise(new("gems_1"));
        Assert.Equal("race", ComeHome());
    }

    [Fact]
    public void Who_left_the_game_at_home_for_long_is_welcomed_back_there()
    {
        Tap("HomeButton");
        Tell("season", PopupPriority.News);
        // After 25 minutes away nothing opens, after 31 minutes season does. No button is tapped
        // in between, so the return itself must bring the popup.
        Game.MinimizeFor(25 * 60);
        Game.RunFor(2);
        Assert.Equal("none", Game.PopupName);
        Game.MinimizeFor(31 * 60);
        Game.RunFor(2);
        Assert.Equal("season", PopupManager.FindActivePopup()!.GetReportedName());
    }

    [Fact]
    public void ForWhoPlaysOnANewDayIsANewVisit()
    {
        Tell("season", PopupPriority.News);
        Assert.Equal("season", ComeHome());
        Assert.Equal("", ComeHome());
        // 86400 seconds are one day. The game is not minimized here, so the new date alone makes
        // season due again.
        Game.ShiftClock(86400);
        Game.RunFor(1);
        Assert.Equal("season", ComeHome());
    }

    [Fact]
    public void What_was_to_follow_ends_with_the_screen()
    {
        // Keeps the queued notice from opening on the board, so that it is still waiting when the
        // screen changes.
        ScreenInput.BlockAutomaticActions();
        PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "later"));
        Assert.True(PopupManager.WillPopupOpen());
        Tap("HomeButton");
        Assert.Equal("none", Game.PopupName);
    }

    /// <summary>And only once, though a change of language or a login begins another game in the same run.</summary>
    [Theory]
    [InlineData("as she comes home", 1)]
    [InlineData("on the board", 1)]
    [InlineData("as she comes home again", 0)]
    public void TheFirstPopupsOfARunAreMeasuredUnlessNothingWaitedForHerAtHome(string first, int measured)
    {
        // Uses up the first arrival before any feature has been told, so that visit is empty and
        // nothing may be measured afterwards.
        if (first.EndsWith("again"))
            ComeHome();
        var starts = 0;
        // The total in starts runs on across both games, and the check inside the loop is made
        // after each. A measured value of 1 thus means one start in the first game and no further
        // one after the restart.
        for (var game = 0; game < 2; game++)
        {
            var steps = new Heard<ReportEvents.PopupStepReached>();
            // Only the first game of the board case opens its popup on the board. The second game
            // comes home with news, as in the other cases.
            if (game == 0 && first.EndsWith("board"))
            {
                PopupManager.OpenWhenIdle<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "later"));
                Settle();
                Tap("NoticePopup/CloseButton");
            }
            else
            {
                Tell($"news {game}", PopupPriority.News);
                Assert.NotEqual("", ComeHome());
            }
            starts += steps.Count(step => step.PopupFunnelState == PopupFunnelState.Tracking);
            Assert.Equal(measured, starts);
            Game.Master.RestartApp();
            Settle();
        }
    }

    /// <summary>A feature that has something to say all the while, or once where the player leads to it.</summary>
    private static void Tell(string name, PopupPriority rank, int order = 0, TutorialStepId lesson = default, bool isLate = false)
    {
        // Becomes true only for rank Hers, which then falls silent. Features of other ranks go on
        // asking after they were shown, which lets the tests see them again on a new visit.
        var isSaid = false;
        Teller.Add(() =>
            isSaid
                ? null
                : new(rank, Say)
                {
                    OrderWithinPriority = order,
                    Tutorial = lesson,
                    WasDelayedBefore = isLate,
                    PopupKey = name,
                }
        );

        void Say()
        {
            isSaid = rank == PopupPriority.Hers;
            PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name), isAutomatic: true);
        }
    }

    /// <summary>Closes whatever opens, and goes back to the board.</summary>
    private string ComeHome()
    {
        Settle();
        // Leaves home first if the player is there already, since only an arrival counts as a
        // visit.
        if (Game.ScreenName == "home")
            Tap("PlayButton");
        Tap("HomeButton");
        List<string> met = [];
        // The limit of nine ends the loop if popups keep opening or one does not close.
        while (PopupManager.FindActivePopup() is { } popup && met.Count < 9)
        {
            met.Add(popup.GetReportedName());
            Tap("NoticePopup/CloseButton");
        }
        return string.Join(' ', met);
    }
}
