using Tests.ScreensTests;
using Tests.TasksTests;

namespace Tests.RatingTests;

public sealed class RatingTests : ScreenTest
{
    public RatingTests()
        : base(developer: false)
    {
        HeadlessEngine.EnableFeatures("Rating");
        Settings.Overrides["ReviewUrl"] = "https://example.org/review";
        Game.Restart();
    }

    private BoardEntity Player => Game.Master.BoardEntity;

    [Fact]
    public void After_a_no_she_is_asked_for_stars_at_60_100_and_200_tasks_and_never_again()
    {
        Assert.Equal("none", AfterTask(12));
        // Her answer could go nowhere.
        Device.IsOnline = false;
        Assert.Equal("none", AfterTask(13));
        Device.IsOnline = true;
        Assert.Equal(nameof(DoYouLikeItPopup), AfterTask(13));
        Tap("NoButton");
        Assert.Equal(["none", "none"], [AfterTask(14), AfterTask(59)]);
        foreach (var tasks in new[] { 60, 100, 200 })
        {
            Assert.Equal(nameof(ReviewPopup), AfterTask(tasks));
            Game.PressKey(Key.Escape);
            Settle();
            Assert.Equal("none", AfterTask(tasks + 1));
        }
        Assert.Equal(["none", "none"], [AfterTask(300), AfterTask(5000)]);
    }

    [Fact]
    public void Who_likes_the_game_gives_stars_at_once_and_they_are_kept()
    {
        var journal = Game.StartReportJournal();
        Game.Restart();
        AfterTask(13);
        Tap("YesButton");
        Settle();
        Assert.Equal(nameof(ReviewPopup), Game.PopupName);
        // The answer counts like another question.
        Assert.Equal(
            ["rate_us_prepopup_shown answer=1 task_no=13", "rate_us_shown task_no=13", "rate_us_shown task_no=13"],
            journal.TakeNewEntries("rate_us_shown", "rate_us_prepopup_shown").Select(report => report.ToShortString())
        );
        var popup = PopupManager.FindActivePopup<ReviewPopup>()!;
        foreach (var stars in new[] { 5, 2, 3 })
        {
            Game.TapOn(popup.StarButtons[stars - 1].Node);
            Game.RunFor(2);
            // As many customers are won over as there are stars.
            Assert.Equal(stars, popup.JuryCustomers.Count(customer => customer.GetPlayback()!.Name == "HAPPY_ANIM"));
        }
        List<string> opened = [];
        Device.UrlOpener = opened.Add;
        Tap("StoreButton");
        Assert.Equal(("https://example.org/review", "none"), (Assert.Single(opened), Game.PopupName));
        Game.Restart();
        Assert.Equal((3, 1, 13), (Player.ReviewStars, Player.ReviewRequestCount, Player.LastReviewShownTaskNo));
        Assert.Equal("none", AfterTask(20));
    }

    [Fact]
    public void Nobody_is_asked_for_stars_that_nobody_would_see()
    {
        Settings.Overrides["ReviewUrl"] = "";
        AfterTask(13);
        Tap("YesButton");
        Settle();
        Assert.Equal(["none", "none", "none"], [Game.PopupName, AfterTask(60), AfterTask(100)]);
    }

    /// <summary>Who likes the game had yet to give her stars.</summary>
    [Theory]
    [InlineData("YesButton", nameof(ReviewPopup))]
    [InlineData("CloseButton", "none")]
    public void Whatever_she_has_answered_outlives_a_crash(string button, string next)
    {
        AfterTask(13);
        Tap(button);
        Game.CrashWhenSaved();
        Settle();
        Assert.Equal(next, AfterTask(14));
    }

    [Fact]
    public void A_question_that_something_else_closed_is_asked_again()
    {
        AfterTask(13);
        PopupManager.Close<DoYouLikeItPopup>();
        Assert.Equal(nameof(DoYouLikeItPopup), AfterTask(14));
    }

    /// <summary>The day's last customer makes room for other things first.</summary>
    [Fact]
    public void A_question_may_wait_for_its_turn_among_the_popups()
    {
        Player.BoardTask.TotalCompletedTaskCount = 13;
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "first"));
        RatingHandler.Current!.OpenRatingPopupIfDue(waitsForOtherPopups: true);
        Game.RunFor(2);
        Assert.Equal(nameof(NoticePopup), Game.PopupName);
        Game.PressKey(Key.Escape);
        Game.RunFor(2);
        Assert.Equal(nameof(DoYouLikeItPopup), Game.PopupName);
    }

    [Fact]
    public void A_question_gives_way_to_rewards_and_comes_again()
    {
        AfterTask(13);
        new GameCollectableReward { Id = (int)CollectableType.Gem, Quantity = 5 }
            .GrantReward("test")
            .ShowThenFly();
        Game.RunFor(1);
        Assert.False(PopupManager.IsPopupActive<DoYouLikeItPopup>());
        for (int taps = 0; taps < 2; taps++)
        {
            Game.Tap("RewardsShowPopup/ContinueButton");
            Game.RunFor(3);
        }
        Assert.Equal(nameof(DoYouLikeItPopup), AfterTask(14));
    }

    [Fact]
    public void A_question_waits_until_what_she_has_earned_has_landed()
    {
        Player.BoardTask.TotalCompletedTaskCount = 13;
        RatingHandler.Current!.OpenRatingPopupIfDue();
        Game.RunFor(0.5f);
        new GameCollectableReward { Id = (int)CollectableType.Gem, Quantity = 5 }
            .GrantReward("test")
            .FlyToCounters();
        Game.RunUntil(() => !Game.Master.AreRewardsFlying());
        Assert.Equal("none", Game.PopupName);
        Game.RunFor(1);
        Assert.Equal(nameof(DoYouLikeItPopup), Game.PopupName);
    }

    [Fact]
    public void Who_has_opened_something_meanwhile_is_not_disturbed()
    {
        Player.BoardTask.TotalCompletedTaskCount = 13;
        RatingHandler.Current!.OpenRatingPopupIfDue();
        Game.RunFor(0.1f);
        Game.Tap("EnergyPanel");
        Game.RunFor(3);
        Assert.Equal((nameof(EnergyPopup), 1), (Game.PopupName, PopupManager.GetActivePopupCount()));
    }

    /// <summary>As the strip tells it.</summary>
    private string AfterTask(int tasks)
    {
        Player.BoardTask.TotalCompletedTaskCount = tasks;
        RatingHandler.Current!.OpenRatingPopupIfDue();
        Game.RunFor(1);
        Settle();
        return Game.PopupName;
    }
}
