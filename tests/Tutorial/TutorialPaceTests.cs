using static Tests.ItemCodes;
using Step = RibbonRoom.TutorialStepId;

namespace Tests.TutorialTests;

public sealed class TutorialPaceTests
{
    private const int TutorialTopicCountBeforeEachCrash = 5,
        PlayerLevelToReach = 8;

    /// <summary>The player is stuck without these topics, so they need no pause.</summary>
    private static readonly int[] UrgentTutorialTopicIds = [(int)Step.EmptySpawner, (int)Step.StoreItem, (int)Step.RemoveItem];

    private readonly List<(DateTime StartTime, int Topic)> _tutorialTopicsSinceCrash = [];

    [Theory]
    [SlowTest]
    [InlineData("default")]
    [InlineData("group-a")]
    public void NewPlayerIsTaughtAtMostTwoTopicsInNineMinutes(string profile)
    {
        using var game = new TutorialTestGame(profile);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        game.Start();
        // The pauses are shorter on the first day.
        game.Player.InstallDate = DateUtils.GetCurrentUnixMilliseconds() - DateUtils.MsPerDay;
        game.FrameCompleted += () => RecordStartedTutorialTopic(game);
        var player = new SimulatedPlayer(game);
        var nineMinutes = TimeSpan.FromMinutes(9);
        var taughtTopicCount = 0;
        while (game.User.Level < PlayerLevelToReach)
        {
            player.PlayUntil(() =>
                game.User.Level >= PlayerLevelToReach || _tutorialTopicsSinceCrash.Count >= TutorialTopicCountBeforeEachCrash
            );
            Assert.All(_tutorialTopicsSinceCrash, first =>
            {
                var topicsInNineMinutes = _tutorialTopicsSinceCrash.Count(topic =>
                    topic.StartTime >= first.StartTime && topic.StartTime - first.StartTime < nineMinutes
                );
                Assert.InRange(topicsInNineMinutes, 1, 2);
            });
            taughtTopicCount += _tutorialTopicsSinceCrash.Count;
            game.SimulateCrashAfterSaving();
            // After a start, the first tutorial may open without a pause.
            _tutorialTopicsSinceCrash.Clear();
        }

        // With few topics, the checks above would prove nothing. With very many, topics would repeat.
        Assert.InRange(taughtTopicCount, TutorialTopicCountBeforeEachCrash, 100);
    }

    /// <summary>Only a topic that no customer can be served without may open more often. In these levels, there is no such case.</summary>
    [Fact]
    [SlowTest]
    public void PlayerWhoClosesEveryTutorialReachesLevelEightAndClosesEachTopicAtMostTwice()
    {
        using var game = new TutorialTestGame();
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = "";
        game.Start();
        // Throws if an error is logged, or if the player can't continue.
        new SimulatedPlayer(game, closesTutorials: true).PlayUntil(() => game.User.Level >= PlayerLevelToReach);
        var closingsByTopic = game.Player.TutorialTopicClosings.CountBy(topic => topic).ToList();
        Assert.NotEmpty(closingsByTopic);
        Assert.All(closingsByTopic, closings => Assert.InRange(closings.Value, 1, 2));
    }

    // With zeros, an ad is due after each served customer.
    private const string InterstitialRulesWithFrequentAds = "0,0,0,-1,0",
        InterstitialRulesThatNeverShowAds = "999,999,999,-1,999";

    [Fact]
    public void DueTutorialOpensAfterTheAdThatFollowsACustomerButBeforeTheRatingPopup()
    {
        using var game = StartWithDueTutorialAndRatingPopup(InterstitialRulesWithFrequentAds);
        game.ServeFirstCustomer();
        game.RunUntil(() => game.GameRoot.IsAdOpen || game.ActiveStepId != Step.None);
        Assert.True(game.GameRoot.IsAdOpen);
        game.RunFor(1);
        Assert.Equal(Step.None, game.ActiveStepId);

        AssertTutorialOpensBeforeRatingPopup(game);
    }

    [Fact]
    public void DueTutorialOpensBeforeTheRatingPopup()
    {
        using var game = StartWithDueTutorialAndRatingPopup(InterstitialRulesThatNeverShowAds);
        game.ServeFirstCustomer();
        game.RunUntil(() => game.GameRoot.IsAdOpen || game.ActiveStepId != Step.None);
        Assert.False(game.GameRoot.IsAdOpen);
        game.RunFor(1);
        Assert.NotEqual(Step.None, game.ActiveStepId);

        AssertTutorialOpensBeforeRatingPopup(game);
    }

    /// <summary>Both are due when the next customer is served.</summary>
    private static TutorialTestGame StartWithDueTutorialAndRatingPopup(string interstitialRules)
    {
        var game = new TutorialTestGame(developer: true);
        HeadlessGame.EnableGameFeatures("Rating");
        game.StartWithTutorials(playerLevel: 7, Step.SewingMachineStartsOver);
        AdCheats.SetInterstitialRules(interstitialRules);
        game.Player.BoardTask.TotalCompletedTaskCount = 12;
        // The tutorial about the sewing machine waits for the next customer.
        game.DelayNewTutorialTopics();
        game.PutItem(SewingMachineLevel1, 2, 2);
        game.RunFor(2);
        Assert.Equal(Step.None, game.ActiveStepId);
        return game;
    }

    private static void AssertTutorialOpensBeforeRatingPopup(TutorialTestGame game)
    {
        game.RunUntil(() => game.ActiveStepId == Step.SewingMachineStartsOver && !game.GameRoot.IsAdOpen);
        Assert.Equal("none", game.PopupName);
        game.AutoPlayer.FollowTutorial();

        AdCheats.SetInterstitialRules(InterstitialRulesThatNeverShowAds);
        game.ServeFirstCustomer();
        game.RunUntil(() => game.PopupName == nameof(DoYouLikeTheGamePopup));
    }

    private void RecordStartedTutorialTopic(TutorialTestGame game)
    {
        if (game.ActiveStepId == Step.None || game.Player.LastLesson is not { Topic: var topic } || UrgentTutorialTopicIds.Contains(topic))
            return;
        if (_tutorialTopicsSinceCrash.LastOrDefault().Topic != topic)
            _tutorialTopicsSinceCrash.Add((DateUtils.GetLocalNow(), topic));
    }
}
