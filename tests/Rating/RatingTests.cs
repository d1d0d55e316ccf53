using Tests.ScreensTests;
using Tests.TasksTests;

namespace Tests.RatingTests;

public sealed class RatingTests : ScreenTest
{
    public RatingTests()
        : base(developer: false)
    {
        HeadlessEngine.AlsoRun("Rating");
        Settings.Overrides["ReviewUrl"] = "https://example.org/review";
        Game.Reopen();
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
        Assert.Equal(nameof(RateUsPopup), AfterTask(13));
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
        var journal = Game.KeepJournal();
        Game.Reopen();
        AfterTask(13);
        Tap("YesButton");
        Settle();
        Assert.Equal(nameof(ReviewPopup), Game.PopupName);
        // The answer counts like another question.
        Assert.Equal(
            ["rate_us_prepopup_shown answer=1 task_no=13", "rate_us_shown task_no=13", "rate_us_shown task_no=13"],
            journal.Take("rate_us_shown", "rate_us_prepopup_shown").Select(report => report.ToShortString())
        );
        var popup = PopupManager.GetActivePopup<ReviewPopup>()!;
        foreach (var stars in new[] { 5, 2, 3 })
        {
            Game.TapOn(popup.Stars[stars - 1].Node);
            Game.Step(2);
            // As many customers are won over as there are stars.
            Assert.Equal(stars, popup.Jury.Count(customer => customer.Current()!.Name == "HAPPY_ANIM"));
        }
        List<string> opened = [];
        Device.AddressOpener = opened.Add;
        Tap("StoreButton");
        Assert.Equal(("https://example.org/review", "none"), (Assert.Single(opened), Game.PopupName));
        Game.Reopen();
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
        PopupManager.Close<RateUsPopup>();
        Assert.Equal(nameof(RateUsPopup), AfterTask(14));
    }

    /// <summary>The day's last customer makes room for other things first.</summary>
    [Fact]
    public void A_question_may_wait_for_its_turn_among_the_popups()
    {
        Player.BoardTask.TotalCompletedTaskCount = 13;
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "first"));
        NativeRateUsController.Current!.AskIfDue(enqueue: true);
        Game.Step(2);
        Assert.Equal(nameof(NoticePopup), Game.PopupName);
        Game.PressKey(Key.Escape);
        Game.Step(2);
        Assert.Equal(nameof(RateUsPopup), Game.PopupName);
    }

    [Fact]
    public void A_question_gives_way_to_rewards_and_comes_again()
    {
        AfterTask(13);
        new GameCollectableReward { Id = (int)CollectableType.Gem, Quantity = 5 }
            .Pay("test")
            .Show();
        Game.Step(1);
        Assert.False(PopupManager.IsPopupActive<RateUsPopup>());
        for (int taps = 0; taps < 2; taps++)
        {
            Game.Tap("RewardsShowAreaPopup/ContinueButton");
            Game.Step(3);
        }
        Assert.Equal(nameof(RateUsPopup), AfterTask(14));
    }

    [Fact]
    public void A_question_waits_until_what_she_has_earned_has_landed()
    {
        Player.BoardTask.TotalCompletedTaskCount = 13;
        NativeRateUsController.Current!.AskIfDue();
        Game.Step(0.5f);
        new GameCollectableReward { Id = (int)CollectableType.Gem, Quantity = 5 }
            .Pay("test")
            .Fly();
        Game.StepUntil(() => !Game.Master.IsAnimating());
        Assert.Equal("none", Game.PopupName);
        Game.Step(1);
        Assert.Equal(nameof(RateUsPopup), Game.PopupName);
    }

    [Fact]
    public void Who_has_opened_something_meanwhile_is_not_disturbed()
    {
        Player.BoardTask.TotalCompletedTaskCount = 13;
        NativeRateUsController.Current!.AskIfDue();
        Game.Step(0.1f);
        Game.Tap("EnergyPanelBackground");
        Game.Step(3);
        Assert.Equal((nameof(EnergyPopup), 1), (Game.PopupName, PopupManager.GetActivePopupCount()));
    }

    /// <summary>As the strip tells it.</summary>
    private string AfterTask(int tasks)
    {
        Player.BoardTask.TotalCompletedTaskCount = tasks;
        NativeRateUsController.Current!.AskIfDue();
        Game.Step(1);
        Settle();
        return Game.PopupName;
    }
}
