/*
 * Checks in a headless game when the question about liking the game and the request for stars
 * appear, and what happens to them after answers, crashes, rewards and other popups.
 * OpenPopupAfterTasks is the usual path: it writes the count of completed tasks, asks
 * RatingHandler to open a popup if one is due, and returns the name of the popup found, or "none".
 * Tests that must act during the delay before the popup call the handler themselves and advance
 * the clock in small steps. The constructor prepares the feature and the review address for each
 * test.
 */
using Tests.ScreensTests;
using Tests.TasksTests;

namespace Tests.RatingTests;

/// <summary>After 13 tasks the game asks whether the player likes it, and later for a rating in stars.</summary>
public sealed class RatingTests : ScreenTestBase
{
    /// <summary>
    /// The first count at which the question is due: 12 tasks open nothing, 13 open it.
    /// </summary>
    private const int TasksBeforeFirstQuestion = 13;

    /// <summary>
    /// Runs before each test, as xUnit creates a new instance for each. The restart follows the two
    /// settings, so the game starts with them.
    /// </summary>
    public RatingTests()
        : base(developer: false)
    {
        HeadlessEngine.EnableFeatures("Rating");
        Settings.OverriddenValues["ReviewUrl"] = "https://example.org/review";
        Game.Restart();
    }

    /// <summary>
    /// Evaluated on each access, so that it follows the game through a restart or crash.
    /// </summary>
    private BoardEntity Player => Game.Master.BoardEntity;

    [Fact]
    public void APlayerWhoDoesNotLikeTheGameIsAskedForStarsThreeTimesLater()
    {
        Assert.Equal("none", OpenPopupAfterTasks(TasksBeforeFirstQuestion - 1));
        Assert.Equal(nameof(DoYouLikeItPopup), OpenPopupAfterTasks(TasksBeforeFirstQuestion));
        Tap("NoButton");
        // Past the threshold, only the answer "no" prevents the question from returning.
        Assert.Equal("none", OpenPopupAfterTasks(TasksBeforeFirstQuestion + 1));

        int[] tasksBeforeReviews = [60, 100, 200];
        Assert.Equal("none", OpenPopupAfterTasks(tasksBeforeReviews[0] - 1));
        // Escape dismisses each request without stars, so the next number in the list must ask
        // again. One task after each request, for example at 61, nothing may open.
        foreach (var tasks in tasksBeforeReviews)
        {
            Assert.Equal(nameof(ReviewPopup), OpenPopupAfterTasks(tasks));
            Game.PressKey(Key.Escape);
            WaitUntilIdle();
            Assert.Equal("none", OpenPopupAfterTasks(tasks + 1));
        }
        Assert.Equal("none", OpenPopupAfterTasks(300));
        Assert.Equal("none", OpenPopupAfterTasks(5000));
    }

    [Fact]
    public void ThePlayerIsNotAskedWithoutANetwork()
    {
        // The attempt without a connection must leave the question open, as the same 13 tasks
        // bring it up afterwards.
        Device.IsOnline = false;
        Assert.Equal("none", OpenPopupAfterTasks(TasksBeforeFirstQuestion));
        Device.IsOnline = true;
        Assert.Equal(nameof(DoYouLikeItPopup), OpenPopupAfterTasks(TasksBeforeFirstQuestion));
    }

    [Fact]
    public void APlayerWhoLikesTheGameIsAskedForStarsAtOnceAndBothQuestionsAreReported()
    {
        // The journal is requested before the restart, so that it covers the session in which the
        // question is answered.
        var journal = Game.StartReportJournal();
        Game.Restart();
        AnswerThatPlayerLikesTheGame();
        // The first question counts as a request for stars as well.
        Assert.Equal(
            ["rate_us_prepopup_shown answer=1 task_no=13", "rate_us_shown task_no=13", "rate_us_shown task_no=13"],
            journal.TakeNewEntries("rate_us_shown", "rate_us_prepopup_shown").Select(report => report.ToShortString())
        );
    }

    [Fact]
    public void EachStarMakesOneOfTheCustomersInThePopupHappy()
    {
        AnswerThatPlayerLikesTheGame();
        // Going from 5 down to 2 and up to 3 shows that customers change in both directions and do
        // not merely add up.
        foreach (var stars in new[] { 5, 2, 3 })
        {
            ChooseStars(stars);
            var customers = PopupManager.FindActivePopup<ReviewPopup>()!.JuryCustomers;
            Assert.Equal(stars, customers.Count(customer => customer.GetPlayback()!.Name == "HAPPY_ANIM"));
        }
    }

    [Fact]
    public void APlayerWhoHasGivenStarsComesToTheReviewPageAndIsNotAskedAgain()
    {
        List<string> openedPages = [];
        // Redirects opened pages into the list, where Assert.Single later proves that exactly one
        // was opened.
        Device.UrlOpener = openedPages.Add;
        AnswerThatPlayerLikesTheGame();
        ChooseStars(5);
        // The second choice replaces the first, which is why 3 and not 5 is expected in the save.
        ChooseStars(3);
        Tap("StoreButton");
        Assert.Equal("https://example.org/review", Assert.Single(openedPages));
        Assert.Equal("none", Game.PopupName);

        // Restarting before the checks proves that the stars, the number of requests and the task
        // number were saved.
        Game.Restart();
        Assert.Equal(3, Player.ReviewStars);
        Assert.Equal(1, Player.ReviewRequestCount);
        Assert.Equal(TasksBeforeFirstQuestion, Player.LastReviewShownTaskNo);
        Assert.Equal("none", OpenPopupAfterTasks(20));
    }

    /// <summary>
    /// Answers "yes" and makes sure that the star popup has followed, so the tests that use it can
    /// rely on an open popup.
    /// </summary>
    private void AnswerThatPlayerLikesTheGame()
    {
        OpenPopupAfterTasks(TasksBeforeFirstQuestion);
        Tap("YesButton");
        WaitUntilIdle();
        Assert.Equal(nameof(ReviewPopup), Game.PopupName);
    }

    /// <summary>
    /// The buttons are indexed from 0, so 5 stars tap StarButtons[4]. Without an open star popup
    /// the call throws.
    /// </summary>
    private void ChooseStars(int stars)
    {
        Game.TapOn(PopupManager.FindActivePopup<ReviewPopup>()!.StarButtons[stars - 1].Node);
        Game.RunFor(2);
    }

    [Fact]
    public void WithoutAPageForReviewsThePlayerIsNotAskedForStars()
    {
        // Changed after the restart in the constructor, so it must take effect while the game
        // runs.
        Settings.OverriddenValues["ReviewUrl"] = "";
        OpenPopupAfterTasks(TasksBeforeFirstQuestion);
        Tap("YesButton");
        WaitUntilIdle();
        Assert.Equal("none", Game.PopupName);
        // Other players are asked for stars after these tasks.
        Assert.Equal("none", OpenPopupAfterTasks(60));
        Assert.Equal("none", OpenPopupAfterTasks(100));
    }

    /// <summary>
    /// The star popup opens at 14 tasks without a second question, so the answer was saved but the
    /// request is still owed.
    /// </summary>
    [Fact]
    public void APlayerWhoHasAnsweredThatTheyLikeTheGameIsStillAskedForStarsAfterACrash() =>
        Assert.Equal(nameof(ReviewPopup), AnswerAndGetNextPopupAfterACrash("YesButton"));

    /// <summary>
    /// Closing the question by its button settles it for good, and the save keeps that.
    /// </summary>
    [Fact]
    public void APlayerWhoHasClosedTheQuestionIsNotAskedAgainAfterACrash() =>
        Assert.Equal("none", AnswerAndGetNextPopupAfterACrash("CloseButton"));

    /// <summary>
    /// Crashes right after the tap, so only what has been saved can decide which popup the 14th
    /// task brings.
    /// </summary>
    private string AnswerAndGetNextPopupAfterACrash(string button)
    {
        OpenPopupAfterTasks(TasksBeforeFirstQuestion);
        Tap(button);
        Game.CrashAfterSaving();
        WaitUntilIdle();
        return OpenPopupAfterTasks(TasksBeforeFirstQuestion + 1);
    }

    [Fact]
    public void TheQuestionComesAgainIfTheGameHasClosedIt()
    {
        OpenPopupAfterTasks(TasksBeforeFirstQuestion);
        // Closing from code is not an answer by the player, so the question remains due.
        PopupManager.Close<DoYouLikeItPopup>();
        Assert.Equal(nameof(DoYouLikeItPopup), OpenPopupAfterTasks(TasksBeforeFirstQuestion + 1));
    }

    [Fact]
    public void TheQuestionCanWaitUntilOtherPopupsAreClosed()
    {
        Player.BoardTask.TotalCompletedTaskCount = TasksBeforeFirstQuestion;
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "first"));
        // The request is made only once, while the notice is open. It has to stay pending until
        // Escape closes the notice.
        RatingHandler.Current!.OpenRatingPopupIfDue(waitsForOtherPopups: true);
        Game.RunFor(2);
        Assert.Equal(nameof(NoticePopup), Game.PopupName);
        Game.PressKey(Key.Escape);
        Game.RunFor(2);
        Assert.Equal(nameof(DoYouLikeItPopup), Game.PopupName);
    }

    [Fact]
    public void TheQuestionClosesForARewardsShowAndComesAgain()
    {
        // The rewards show removes the unanswered question, and two taps on its button are needed
        // before the next task can bring the question back.
        OpenPopupAfterTasks(TasksBeforeFirstQuestion);
        var gems = new GameCollectableReward { Id = (int)CollectableType.Gem, Quantity = 5 };
        gems.GrantReward("test").ShowThenFly();
        Game.RunFor(1);
        Assert.False(PopupManager.IsPopupActive<DoYouLikeItPopup>());
        for (int taps = 0; taps < 2; taps++)
        {
            Game.Tap("RewardsShowPopup/ContinueButton");
            Game.RunFor(3);
        }
        Assert.Equal(nameof(DoYouLikeItPopup), OpenPopupAfterTasks(TasksBeforeFirstQuestion + 1));
    }

    [Fact]
    public void TheQuestionWaitsUntilRewardsHaveLanded()
    {
        Player.BoardTask.TotalCompletedTaskCount = TasksBeforeFirstQuestion;
        RatingHandler.Current!.OpenRatingPopupIfDue();
        // Half a second is short enough for the question not to have opened yet, so the rewards
        // take off while it is still pending.
        Game.RunFor(0.5f);
        var gems = new GameCollectableReward { Id = (int)CollectableType.Gem, Quantity = 5 };
        gems.GrantReward("test").FlyToCounters();
        Game.RunUntil(() => !Game.Master.AreRewardsFlying());
        Assert.Equal("none", Game.PopupName);
        Game.RunFor(1);
        Assert.Equal(nameof(DoYouLikeItPopup), Game.PopupName);
    }

    [Fact]
    public void TheQuestionDoesNotOpenOverAPopupThatThePlayerHasOpenedMeanwhile()
    {
        Player.BoardTask.TotalCompletedTaskCount = TasksBeforeFirstQuestion;
        RatingHandler.Current!.OpenRatingPopupIfDue();
        // The player opens the energy popup within the delay of the question, which must then stay
        // away instead of opening on top.
        Game.RunFor(0.1f);
        Game.Tap("EnergyPanel");
        Game.RunFor(3);
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
        Assert.Equal(1, PopupManager.GetActivePopupCount());
    }

    /// <summary>Completes tasks up to this number, and returns the name of the popup that opens then.</summary>
    private string OpenPopupAfterTasks(int tasks)
    {
        Player.BoardTask.TotalCompletedTaskCount = tasks;
        RatingHandler.Current!.OpenRatingPopupIfDue();
        // The question opens with a short delay, so time passes before the wait for idleness,
        // which might otherwise end too early.
        Game.RunFor(1);
        WaitUntilIdle();
        return Game.PopupName;
    }
}
