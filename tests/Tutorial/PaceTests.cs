/*
 * Plays a long simulated game and checks how closely new lesson topics follow each other, then
 * checks how a lesson, an ad and the rating popup take turns. In the long test, Note runs after
 * each completed frame and adds a topic to _topics when it changes. The test loop reads that list
 * after each stretch of play and clears it after the crash, so the limit holds between two crashes
 * and not across one.
 */
using Tests.TasksTests;

namespace Tests.TutorialTests;

/// <summary>A player who is taught from the first merge on, day after day, with the power failing now and then.</summary>
public sealed class PaceTests
{
    /// <summary>
    /// A stretch of play ends in a crash after this many noted topics.
    /// </summary>
    private const int LessonsBetweenCrashes = 5,
        Goal = 8;

    private static readonly TimeSpan Window = TimeSpan.FromMinutes(9);

    /// <summary>An empty spawner and a full board, of which she hears as soon as they stop her.</summary>
    private static readonly int[] WaysOut = [40, 41, 43];

    /// <summary>
    /// Filled by Note while frames run, in order of time.
    /// </summary>
    private readonly List<(DateTime At, int Topic)> _topics = [];

    [Theory]
    [TakesLong]
    [InlineData("default")]
    [InlineData("group-a")]
    public void A_new_player_is_taught_one_thing_at_a_time(string profile)
    {
        using var game = new School(profile);
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = "";
        game.Start();
        // The first day has a quicker pace.
        game.Player.InstallDate = DateUtils.GetCurrentMilliseconds() - DateUtils.OneDayInMilliSeconds;
        game.FrameCompleted += () => Note(game);
        var player = new SimulatedPlayer(game);
        var taught = 0;
        while (game.User.Level < Goal)
        {
            // Stops at the goal level too, so the last stretch may hold fewer than five topics.
            player.PlayUntil(() => game.User.Level >= Goal || _topics.Count >= LessonsBetweenCrashes);
            // Each topic counts itself and those less than nine minutes after it. Topics at
            // minutes 0, 4 and 9 pass, because 9 is outside the window of 0; topics at 0, 4 and 8
            // fail.
            Assert.All(_topics, first => Assert.True(_topics.Count(topic => topic.At >= first.At && topic.At - first.At < Window) <= 2));
            taught += _topics.Count;
            game.Crash();
            // A new start may begin with an invitation, however short ago the last lesson was.
            _topics.Clear();
        }

        // The lower bound keeps the test from passing when hardly any lesson was shown.
        Assert.InRange(taught, LessonsBetweenCrashes, 100);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ALessonThatWaitedForACustomerLeavesTimeForTheAdAndPutsOffTheQuestionOnly(bool hasAd)
    {
        using var game = new School(developer: true);
        HeadlessEngine.EnableFeatures("Rating");
        game.Enrol(7, 97);
        AdCheats.SetInterstitialRules(hasAd ? "0,0,0,-1,0" : "999,999,999,-1,999");
        game.Player.BoardTask.TotalCompletedTaskCount = 12;
        // The last lesson came at 12 customers, the same as the total above, so nobody has been
        // served since and the due lesson stays away until ServeOne.
        game.Player.LastLesson = new() { Topic = 21, CustomersServed = 12 };
        game.PutItem("85_1", 2, 2);
        game.RunFor(2);
        Assert.Equal(0, game.Lesson);

        ServeOne(game);
        game.RunUntil(() => game.Master.IsAdOpen || game.Lesson != 0);
        Assert.Equal(hasAd, game.Master.IsAdOpen);
        game.RunFor(1);
        // Without an ad, the lesson is already open at this point.
        Assert.Equal(hasAd, game.Lesson == 0);
        game.RunUntil(() => game.Lesson == 97 && !game.Master.IsAdOpen);
        Assert.Equal("none", game.PopupName);
        game.Pupil.FollowTutorial();

        AdCheats.SetInterstitialRules("999,999,999,-1,999");
        ServeOne(game);
        game.RunUntil(() => game.PopupName == nameof(DoYouLikeItPopup));
    }

    private static void ServeOne(School game)
    {
        game.Supply(game.Cards[0]);
        game.RunFor(1);
        game.Tap("DoneButton");
    }

    private void Note(School game)
    {
        if (game.Lesson == 0 || game.Player.LastLesson is not { Topic: var topic } || WaysOut.Contains(topic))
            return;
        // A lesson stays open for many frames but is noted once, as long as its topic equals the
        // last one noted.
        if (_topics.LastOrDefault().Topic != topic)
            _topics.Add((DateUtils.GetLocalNow(), topic));
    }
}
