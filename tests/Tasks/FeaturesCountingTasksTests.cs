/*
 * Completes tasks of several types and finds out which of four features have counted them.
 * GetFeaturesThatCount runs an action between two snapshots from GetProgressOfFeatures and returns
 * the names of the features whose progress differs, so a test just compares a text. The snapshots
 * read handlers and season through the static CurrentGame, which is why the constructor enables
 * the features and starts the game before any test takes one. FailingFeature joins the real
 * features in one test, to show that its error neither leaves traces nor disturbs them.
 */
namespace Tests.TasksTests;

/// <summary>Which features count a completed task depends on the type of the task and on its board.</summary>
public sealed class FeaturesCountingTasksTests : IDisposable
{
    /// <summary>
    /// 1,894,400 seconds are 21 days and a little more than 22 hours.
    /// </summary>
    private const int SecondsUntilRush = 1_894_400,
        LevelWithAllFeatures = 14,
        DailyChallengeTaskId = 12; // "Complete 14 tasks"

    private readonly HeadlessGame _game = new(isDeveloper: true);
    private readonly AnalyticsReportJournal _reports;

    public FeaturesCountingTasksTests()
    {
        HeadlessGame.EnableGameFeatures("Rush", "DailyChallenge", "SeasonPass", "Safe");
        _reports = _game.StartAnalyticsReportJournal();
        _game.StartAtLevel(LevelWithAllFeatures, SecondsUntilRush);
        CurrentGame.Season!.SavedSeasonProgress.IsOpenedBefore = true;
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(BoardTaskType.Default, "daily challenge, season pass, event, safe")]
    [InlineData(BoardTaskType.GemIndex, "daily challenge, season pass, event, safe")]
    [InlineData(BoardTaskType.Short, "daily challenge, season pass, event, safe")]
    [InlineData(BoardTaskType.Sweeper, "daily challenge, season pass, event, safe")]
    [InlineData(BoardTaskType.TimeLimited, "daily challenge, season pass, event, safe")]
    [InlineData(BoardTaskType.Special, "daily challenge")]
    public void ATaskOfTheMainBoardIsCounted(BoardTaskType type, string features)
    {
        var completedTasksBefore = _game.SavedTasks.TotalCompletedTaskCount;
        var task = CreateTaskWithPoints(type);
        Assert.Equal(features, GetFeaturesThatCount(() => CustomerTaskCompletion.CompleteTask(task, _game.Board.Session)));
        // The total rises for a special task as well, although just one of the four features
        // counts it.
        Assert.Equal(completedTasksBefore + 1, _game.SavedTasks.TotalCompletedTaskCount);
    }

    [Fact]
    public void NoFeatureOfTheMainBoardCountsATaskOfAnEventBoard()
    {
        var task = CreateTaskWithPoints(BoardTaskType.Default);
        // Notifies the features directly, so that the board flag is what differs from a default
        // task of the main board, which all four count.
        Assert.Equal("", GetFeaturesThatCount(() => CurrentGame.Features!.NotifyOfCompletedTask(new(task, IsOnEventBoard: true))));
    }

    [Fact]
    public void AFeatureThatFailsToCountATaskChangesNothingAndTheOthersCountItOnce()
    {
        // The error is announced before the handler runs, and afterwards the log must contain it
        // exactly once.
        _game.ExpectedErrorText = nameof(FailingFeature);
        _game.GameRoot.FeatureManager.StartHandler(new FailingFeature(_game.User));
        var (gems, seasonPoints) = (_game.User.Gem, CurrentGame.Season!.SavedSeasonProgress.Point);
        var task = CreateTaskWithPoints(BoardTaskType.Default);
        Assert.Equal(
            "daily challenge, season pass, event, safe",
            GetFeaturesThatCount(() => CustomerTaskCompletion.CompleteTask(task, _game.Board.Session))
        );
        // Lets the game go on, so that a repeated notification would show up as a second error.
        _game.RunFrames();
        Assert.Single(_game.LoggedExpectedErrors);
        // The unchanged gems prove that the half-finished change was undone. The season points
        // rise by the task's points once, not twice, so undoing it did not make the others count
        // again.
        Assert.Equal((gems, seasonPoints + task.SeasonPoint), (_game.User.Gem, CurrentGame.Season!.SavedSeasonProgress.Point));
    }

    /// <summary>Fails in the middle of its change of the save.</summary>
    private sealed class FailingFeature(UserEntity user) : FeatureHandlerBase, IPlayerActionHandler
    {
        /// <summary>
        /// Shares its place in the order with the season pass, so that it fails among the real
        /// features and not after them.
        /// </summary>
        public TaskCountingOrder TaskCountingOrder => TaskCountingOrder.SeasonPass;

        public void OnTaskCompleted(CompletedTask completed)
        {
            // The save is changed before the exception, so there is something to undo.
            user.Gem++;
            throw new InvalidOperationException();
        }
    }

    /// <summary>The report of an event's points also contains the player's season points ("badge_balance").</summary>
    [Fact]
    public void TheSeasonPointsOfATaskAreAddedBeforeEventsReportTheirPoints()
    {
        CustomerTaskCompletion.CompleteTask(CreateTaskWithPoints(BoardTaskType.Default), _game.Board.Session);
        // Assert.Single also makes sure that the task led to one report of event points and not
        // several.
        var eventReport = Assert.Single(_reports.GetReportsSinceLastCall("feature_currency_get"));
        var seasonPoints = CurrentGame.Season!.SavedSeasonProgress.Point;
        Assert.True(seasonPoints > 0);
        // Both values are compared as text, so the type in which the report stores its number does
        // not matter.
        Assert.Equal($"{seasonPoints}", $"{eventReport["badge_balance"]}");
    }

    /// <summary>
    /// The task carries one season point and one Rush point, because with zero points a feature
    /// that counts it would show no difference.
    /// </summary>
    private static CustomerTask CreateTaskWithPoints(BoardTaskType type)
    {
        var task = new CustomerTask
        {
            BoardTaskType = type,
            SeasonPoint = 1,
            FeatureExtraTaskInfo = new(),
        };
        task.FeatureExtraTaskInfo.AddPoints(FeatureIDs.Rush, 1);
        return task;
    }

    private static string GetFeaturesThatCount(Action completeTask)
    {
        var before = GetProgressOfFeatures();
        completeTask();
        // Except compares name and progress together: ("event", 0) before and ("event", 1)
        // afterwards yield "event". The names keep the order of the snapshot, and without any
        // change the text is empty.
        return string.Join(", ", GetProgressOfFeatures().Except(before).Select(progress => progress.Feature));
    }

    /// <summary>
    /// Names and order must match the texts that the tests expect.
    /// </summary>
    private static List<(string Feature, int Progress)> GetProgressOfFeatures()
    {
        var features = CurrentGame.Features!;
        return
        [
            ("daily challenge", features.GetHandler<DailyChallengeDayHandler>()!.SavedDay.FindTask(DailyChallengeTaskId)!.Progress),
            ("season pass", CurrentGame.Season!.SavedSeasonProgress.Point),
            ("event", features.GetHandler<RushHandler>()!.Progress.PointsInCurrentStep),
            ("safe", GemSafeHandler.SavedGemSafe.PiggyBankTotalGemCount),
        ];
    }
}
