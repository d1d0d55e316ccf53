/*
 * Drives a headless game to check when the popups that ask for an opinion and for stars open, what
 * an answer stores and reports, and what delays or closes them. Most tests write a count of
 * completed tasks straight into the save, ask GameRatingHandler whether a popup is due, let time
 * pass and compare the name of the open popup, where "none" means that there is none.
 * CompleteTasksAndGetOpenedPopupName bundles these steps, while tests about timing perform them
 * one by one to act in between. The save and the clock belong to the running game, so the order of
 * calls within a test matters.
 */
using Tests.ScreensTests;
using Tests.TasksTests;

namespace Tests.RatingTests;

/// <summary>After 13 tasks the game asks whether the player likes it, and later for stars.</summary>
public sealed class GameRatingTests : ScreenTestBase
{
    /// <summary>
    /// The tests also use the neighbours of this number: at 12 nothing may open, and at 14 the
    /// question opens only if it is still unanswered.
    /// </summary>
    private const int TaskCountBeforeDoYouLikeTheGamePopup = 13;

    /// <summary>A break of the player that is long enough for the rating popup.</summary>
    private const float BreakSeconds = 4;

    /// <summary>Players are asked for stars even if they dislike the game.</summary>
    private const int TaskCountBeforeFirstRateUsPopup = 60,
        TaskCountBeforeSecondRateUsPopup = 100,
        TaskCountBeforeThirdRateUsPopup = 200;

    /// <summary>
    /// xUnit creates a new instance for each test, so this setup runs before each of them. The
    /// restart comes last, so the game starts with the feature and the review address already in
    /// place.
    /// </summary>
    public GameRatingTests()
        : base(developer: false)
    {
        HeadlessGame.EnableGameFeatures("Rating");
        AppSettings.SettingOverridesByName["ReviewUrl"] = "https://example.org/review";
        Game.Restart();
    }

    /// <summary>
    /// Looked up again on each access, so after a restart it returns the save of the new game root
    /// and not an object from before.
    /// </summary>
    private PlayerSave Player => Game.GameRoot.PlayerSave;

    [Fact]
    public void ThePlayerIsAskedOnlyOnceWhetherTheGameIsLiked()
    {
        Assert.Equal("none", CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup - 1));
        Assert.Equal(nameof(DoYouLikeTheGamePopup), CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup));
        Tap("NoButton");
        // The count is still past the threshold, so only the answer "no" can keep the popup away
        // here. TheRatingPopupReopensIfTheGameClosedIt shows that an unanswered question does
        // return at 14.
        Assert.Equal("none", CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup + 1));
    }

    [Fact]
    public void APlayerWhoDislikesTheGameIsStillAskedForStarsThreeTimes()
    {
        CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup);
        const string DislikeButton = "NoButton";
        Tap(DislikeButton);
        // At 59 tasks nothing may open yet, which pins the first request to exactly 60.
        Assert.Equal("none", CompleteTasksAndGetOpenedPopupName(TaskCountBeforeFirstRateUsPopup - 1));
        AssertStarsAreRequestedOnceAfterTasks(TaskCountBeforeFirstRateUsPopup);
        AssertStarsAreRequestedOnceAfterTasks(TaskCountBeforeSecondRateUsPopup);
        AssertStarsAreRequestedOnceAfterTasks(TaskCountBeforeThirdRateUsPopup);
        // There is no fourth request.
        Assert.Equal("none", CompleteTasksAndGetOpenedPopupName(TaskCountBeforeThirdRateUsPopup + 100));
        // A much higher count rules out a request that repeats at some larger interval.
        Assert.Equal("none", CompleteTasksAndGetOpenedPopupName(5000));

        // Expects the request at the given count, dismisses it without choosing stars, and expects
        // silence one task later. As no stars are given, the next threshold must ask again.
        void AssertStarsAreRequestedOnceAfterTasks(int tasks)
        {
            Assert.Equal(nameof(RateUsPopup), CompleteTasksAndGetOpenedPopupName(tasks));
            Game.PressKey(Key.Escape);
            WaitUntilIdle();
            Assert.Equal("none", CompleteTasksAndGetOpenedPopupName(tasks + 1));
        }
    }

    [Fact]
    public void ThePlayerIsNotAskedForARatingOffline()
    {
        // An attempt without a connection must not use up the question: the same count of 13 opens
        // it as soon as the device is online again.
        Device.IsOnline = false;
        Assert.Equal("none", CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup));
        Device.IsOnline = true;
        Assert.Equal(nameof(DoYouLikeTheGamePopup), CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup));
    }

    /// <summary>
    /// The sequences are compared in order, so the report of the answer must come before both
    /// reports of a request for stars. All three carry the task number 13, because the stars are
    /// requested without another task in between.
    /// </summary>
    [Fact]
    public void ThePositiveAnswerAndTheRequestForStarsThatFollowsAtOnceAreReported()
    {
        var journal = Game.StartAnalyticsReportJournal();
        // The journal records reports from the next start on.
        Game.Restart();
        LikeGameAndOpenStarRating();
        // The question whether the player likes the game is reported as a request for stars.
        Assert.Equal(
            [
                $"rate_us_prepopup_shown answer=1 task_no={TaskCountBeforeDoYouLikeTheGamePopup}",
                $"rate_us_shown task_no={TaskCountBeforeDoYouLikeTheGamePopup}",
                $"rate_us_shown task_no={TaskCountBeforeDoYouLikeTheGamePopup}",
            ],
            journal.GetReportsSinceLastCall("rate_us_shown", "rate_us_prepopup_shown").Select(report => report.ToShortString())
        );
    }

    [Fact]
    public void EachStarMakesOneOfTheCustomersInThePopupHappy()
    {
        LikeGameAndOpenStarRating();
        // The number first falls and then rises, so the test also notices customers who stay happy
        // after a lower choice or do not become happy again after a higher one.
        foreach (var stars in new[] { 5, 2, 3 })
        {
            ChooseStars(stars);
            var customers = PopupManager.FindActivePopup<RateUsPopup>()!.CustomersReactingToStars;
            Assert.Equal(stars, customers.Count(customer => customer.GetPlayback()!.ClipName == "HAPPY_ANIM"));
        }
    }

    [Fact]
    public void GivingStarsOpensTheReviewPageAndIsSaved()
    {
        List<string> openedPages = [];
        // Collects the addresses in a list instead of opening them, so the test can count them.
        Device.UrlOpener = openedPages.Add;
        LikeGameAndOpenStarRating();
        ChooseStars(5);
        // Only the last choice counts.
        ChooseStars(3);
        Tap("ReviewPageButton");
        // Assert.Single fails on a second entry, so this also proves that choosing stars twice has
        // not opened the page by itself.
        Assert.Equal("https://example.org/review", Assert.Single(openedPages));
        Assert.Equal("none", Game.PopupName);

        // The values below are read after a restart, so they must have been saved and not merely
        // kept in memory.
        Game.Restart();
        Assert.Equal(3, Player.ReviewStars);
        // The question and the request for stars were both shown, yet together they count as one
        // request.
        Assert.Equal(1, Player.ReviewRequestCount);
        Assert.Equal(TaskCountBeforeDoYouLikeTheGamePopup, Player.LastReviewShownTaskNo);
        Assert.Equal("none", CompleteTasksAndGetOpenedPopupName(TaskCountBeforeFirstRateUsPopup - 1));
    }

    /// <summary>
    /// Brings a test to the open star popup by answering the question with "yes". The final
    /// assertion makes a broken setup fail here and not later at a missing star button.
    /// </summary>
    private void LikeGameAndOpenStarRating()
    {
        CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup);
        Tap("YesButton");
        WaitUntilIdle();
        Assert.Equal(nameof(RateUsPopup), Game.PopupName);
    }

    /// <summary>
    /// Stars count from 1 but the buttons from 0, so 3 stars tap StarButtons[2]. The star popup
    /// must be open, because otherwise the lookup yields null and the call throws. The two seconds
    /// give the popup time to react before a test reads its state.
    /// </summary>
    private void ChooseStars(int starCount)
    {
        Game.TapNode(PopupManager.FindActivePopup<RateUsPopup>()!.StarButtons[starCount - 1].Node);
        Game.RunFor(2);
    }

    [Fact]
    public void ThePlayerIsNotAskedForStarsWithoutAReviewPage()
    {
        // Replaces the address after the restart in the constructor, so the test depends on the
        // setting being read later than at startup.
        AppSettings.SettingOverridesByName["ReviewUrl"] = "";
        CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup);
        Tap("YesButton");
        // The thanks are looked for before WaitUntilIdle, as a toast is shown only for a while.
        Assert.Contains(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true), toast =>
            toast.Text.Text == LocalizedTexts.Get("key_rate_thanks")
        );
        WaitUntilIdle();
        Assert.Equal("none", Game.PopupName);
        // With a review page, the player would be asked for stars after these numbers of tasks.
        Assert.Equal("none", CompleteTasksAndGetOpenedPopupName(TaskCountBeforeFirstRateUsPopup));
        Assert.Equal("none", CompleteTasksAndGetOpenedPopupName(TaskCountBeforeSecondRateUsPopup));
    }

    /// <summary>
    /// At 14 tasks the star popup opens instead of the question, so the answer has survived the
    /// crash while the request for stars is still owed.
    /// </summary>
    [Fact]
    public void APlayerWhoLikesTheGameIsAskedForStarsEvenAfterACrash() =>
        Assert.Equal(nameof(RateUsPopup), AnswerThenCrashAndGetNextPopupName("YesButton"));

    /// <summary>
    /// Closing the question by its button counts as an answer, unlike a popup that the game itself
    /// closes.
    /// </summary>
    [Fact]
    public void APlayerWhoClosedTheRatingPopupIsNotAskedAgainAfterACrash() =>
        Assert.Equal("none", AnswerThenCrashAndGetNextPopupName("CloseButton"));

    /// <summary>
    /// The crash follows the tap without a wait for the next popup, so the result shows what the
    /// save alone remembers. One more task is then completed to trigger the check again.
    /// </summary>
    private string AnswerThenCrashAndGetNextPopupName(string answerButton)
    {
        CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup);
        Tap(answerButton);
        Game.SaveThenCrashAndRestart();
        WaitUntilIdle();
        return CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup + 1);
    }

    [Fact]
    public void TheRatingPopupReopensIfTheGameClosedIt()
    {
        CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup);
        // Closes the popup from code, without any button. The question therefore stays unanswered
        // and is due again at the next task.
        PopupManager.Close<DoYouLikeTheGamePopup>();
        Assert.Equal(nameof(DoYouLikeTheGamePopup), CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup + 1));
    }

    [Fact]
    public void TheRatingPopupWaitsUntilOtherPopupsAreClosed()
    {
        Player.BoardTask.TotalCompletedTaskCount = TaskCountBeforeDoYouLikeTheGamePopup;
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "first"));
        // With waitsForOtherPopups, the request outlives the notice that is already open. The test
        // makes no second request, so the popup that opens after Escape comes from this one.
        GameRatingHandler.Current!.OpenRatingPopupIfDue(waitsForOtherPopups: true);
        Game.RunFor(2);
        Assert.Equal(nameof(NoticePopup), Game.PopupName);
        Game.PressKey(Key.Escape);
        Game.RunFor(BreakSeconds);
        Assert.Equal(nameof(DoYouLikeTheGamePopup), Game.PopupName);
    }

    /// <summary>
    /// The presentation of the reward takes the place of the question, which has not been answered.
    /// It is therefore due again at 14 tasks, once both taps have led through the presentation.
    /// </summary>
    [Fact]
    public void ARewardPresentationClosesTheRatingPopupUntilTheNextTask()
    {
        CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup);
        var gems = new ConfiguredCurrencyReward { Id = (int)CollectableType.Gem, Quantity = 5 };
        gems.GrantReward("test").ShowThenFly();
        Game.RunFor(1);
        Assert.False(PopupManager.IsPopupActive<DoYouLikeTheGamePopup>());
        // The first tap ends the animation of the rewards.
        for (int taps = 0; taps < 2; taps++)
        {
            Game.Tap("RewardPresentationPopup/ContinueButton");
            Game.RunFor(3);
        }
        Assert.Equal(nameof(DoYouLikeTheGamePopup), CompleteTasksAndGetOpenedPopupName(TaskCountBeforeDoYouLikeTheGamePopup + 1));
    }

    [Fact]
    public void TheRatingPopupWaitsUntilRewardsHaveLanded()
    {
        // Lets a break pass first, so that the popup has only its short delay and the flying
        // rewards left to wait for.
        Game.RunFor(BreakSeconds);
        Player.BoardTask.TotalCompletedTaskCount = TaskCountBeforeDoYouLikeTheGamePopup;
        GameRatingHandler.Current!.OpenRatingPopupIfDue();
        // Without flying rewards, the rating popup would open after 0.7 seconds.
        Game.RunFor(0.5f);
        var gems = new ConfiguredCurrencyReward { Id = (int)CollectableType.Gem, Quantity = 5 };
        gems.GrantReward("test").FlyToCounters();
        Game.RunUntil(() => !Game.GameRoot.RewardFlights.AreRewardsFlying);
        Assert.Equal("none", Game.PopupName);
        // One second is more than the delay of 0.7 seconds, so the popup must open even if that
        // delay starts anew after the landing.
        Game.RunFor(1);
        Assert.Equal(nameof(DoYouLikeTheGamePopup), Game.PopupName);
    }

    [Fact]
    public void TheRatingPopupOpensOnceInTheNextBreakOfABusyPlayer()
    {
        Player.BoardTask.TotalCompletedTaskCount = TaskCountBeforeDoYouLikeTheGamePopup;
        GameRatingHandler.Current!.OpenRatingPopupIfDue();
        TapTwicePerSecond(seconds: 10);
        // The player completes the next task while the popup still waits.
        GameRatingHandler.Current!.OpenRatingPopupIfDue();
        TapTwicePerSecond(seconds: 10);
        Game.RunFor(BreakSeconds);
        Assert.Equal(nameof(DoYouLikeTheGamePopup), Game.PopupName);
        // The popup can open before the rewards of the last task have landed.
        GameRatingHandler.Current!.OpenRatingPopupIfDue();
        Tap("DoYouLikeTheGamePopup/CloseButton");
        Game.RunFor(BreakSeconds);
        Assert.Equal("none", Game.PopupName);
    }

    [Fact]
    public void ARequestForStarsIsReportedOnlyIfThePopupOpens()
    {
        var journal = Game.StartAnalyticsReportJournal();
        // The journal records reports from the next start on.
        Game.Restart();
        // Jumps to 60 tasks without the question at 13, so the popup that is due is the one for
        // stars.
        Player.BoardTask.TotalCompletedTaskCount = TaskCountBeforeFirstRateUsPopup;
        GameRatingHandler.Current!.OpenRatingPopupIfDue();
        // The popup waits for half a minute.
        TapTwicePerSecond(seconds: 31);
        Game.RunFor(BreakSeconds);
        Assert.Equal("none", Game.PopupName);
        Assert.Empty(journal.GetReportsSinceLastCall("rate_us_shown"));

        Assert.Equal(nameof(RateUsPopup), CompleteTasksAndGetOpenedPopupName(TaskCountBeforeFirstRateUsPopup + 1));
        // The previous call has already taken the earlier reports, so this one covers only the
        // popup that opened at 61 tasks.
        Assert.Single(journal.GetReportsSinceLastCall("rate_us_shown"));
    }

    /// <summary>
    /// Keeps the player busy with a tap every half second: 10 seconds make 20 taps. No popup may be
    /// open after any of them.
    /// </summary>
    private void TapTwicePerSecond(int seconds)
    {
        for (int taps = 0; taps < 2 * seconds; taps++)
        {
            Game.Tap("px:560,2400");
            Game.RunFor(0.5f);
            Assert.Equal("none", Game.PopupName);
        }
    }

    [Fact]
    public void TheRatingPopupDoesNotOpenWhileACustomerCanBeServed()
    {
        Game.Close();
        Game.StartAtBeginningOfLevel(6);
        Player.BoardTask.TotalCompletedTaskCount = TaskCountBeforeDoYouLikeTheGamePopup;
        // Puts the items for the first task on the board, so its customer can be served and the
        // request must hold back.
        Game.PutTaskItemsOnBoard(Game.TaskCards[0]);
        Game.RunFor(2);
        GameRatingHandler.Current!.OpenRatingPopupIfDue();
        Game.RunFor(3);
        Assert.Equal("none", Game.PopupName);

        // Serving the customer removes the obstacle. The test makes no further request itself
        // before it expects the question.
        Game.Tap("DoneButton");
        Game.RunFor(7);
        Assert.Equal(nameof(DoYouLikeTheGamePopup), Game.PopupName);
    }

    [Fact]
    public void TheRatingPopupDoesNotOpenAboveAPopupThatThePlayerHasOpened()
    {
        Player.BoardTask.TotalCompletedTaskCount = TaskCountBeforeDoYouLikeTheGamePopup;
        GameRatingHandler.Current!.OpenRatingPopupIfDue();
        // Without another popup, the rating popup would open after 0.7 seconds.
        Game.RunFor(0.1f);
        Game.Tap("EnergyPanel");
        Game.RunFor(3);
        Assert.Equal(nameof(EnergyPopup), Game.PopupName);
        // The name alone would not reveal a rating popup that is open together with the energy
        // popup, so the number of popups is checked too.
        Assert.Equal(1, PopupManager.GetActivePopupCount());
    }

    /// <summary>
    /// Sets the count directly instead of playing, so tests can jump from 13 to 60 or to 5000. The
    /// count must be set before the handler checks it. The fixed break comes before the wait for
    /// idleness, because the popup opens with a delay and the game could seem idle before that.
    /// </summary>
    private string CompleteTasksAndGetOpenedPopupName(int completedTaskCount)
    {
        Player.BoardTask.TotalCompletedTaskCount = completedTaskCount;
        GameRatingHandler.Current!.OpenRatingPopupIfDue();
        Game.RunFor(BreakSeconds);
        WaitUntilIdle();
        return Game.PopupName;
    }
}
