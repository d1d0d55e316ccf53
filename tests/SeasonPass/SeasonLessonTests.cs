/*
 * Plays the tutorial steps 109 to 112, which lead from the season's icon on the home screen to the
 * pass, and checks their order, their way through crashes and their end. The constructor prepares
 * a player whose four steps are open again; each test then goes home, where the lesson begins, and
 * lets the pupil follow it. HasLearnedAll is the common measure of completion.
 */
using Tests.PopupsTests;
using Tests.TutorialTests;

namespace Tests.SeasonPassTests;

/// <summary>The heroine explains the player's first season.</summary>
public sealed class SeasonLessonTests : IDisposable
{
    private static readonly int[] Steps = [109, 110, 111, 112];

    private readonly School _school = new(developer: true);

    public SeasonLessonTests()
    {
        HeadlessEngine.EnableFeatures("SeasonPass");
        _school.Enrol(9);
        // The lesson can only run if its steps are not yet completed, so they are reopened after
        // enrolling.
        foreach (var step in Steps)
            _school.Player.ResetTutorialStep(step);
    }

    public void Dispose() => _school.Dispose();

    [Fact]
    public void FromTheIconAtHomeToThePass()
    {
        _school.Tap("HomeButton");
        _school.Pupil.PlayUntilStep(111);
        // The tap that ended the words about the present has taken it.
        Assert.True(_school.User.SeasonPassEntity.GetSeason(15)!.IsRewardClaimed(0, isPaid: false));
        _school.Pupil.PlayUntil(HasLearnedAll);
        // The whole list is compared, so a step that is skipped, repeated or out of order fails.
        Assert.Equal(Steps, _school.Pupil.SeenSteps);
        Assert.Empty(_school.GivenUp);
    }

    /// <summary>She would be led elsewhere first, and the arrow to the icon be forgotten.</summary>
    [Fact]
    public void WhatElseIsDueWaitsForTheIconsLesson()
    {
        Teller.Add(() =>
            new(PopupPriority.Offer, () =>
                PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "offer"), isAutomatic: true)
            )
        );
        _school.Tap("HomeButton");
        // Stops at whichever comes first, the lesson or the popup; the next line then demands the
        // lesson.
        _school.RunUntil(() => _school.Lesson != 0 || PopupManager.IsAnyPopupActive());
        Assert.Equal((Steps[0], "none"), (_school.Lesson, _school.PopupName));
    }

    [Fact]
    public void AfterACrashTheLessonGoesOnWhereItStopped()
    {
        _school.CrashInEveryStep();
        while (!HasLearnedAll())
        {
            if (_school.ScreenName == "board")
                _school.Tap("HomeButton");
            _school.RunFor(3);
            // After a restart the track may be closed with no lesson running, so the loop opens it
            // by the icon.
            if (_school.Lesson == 0 && HeadlessEngine.FindVisibleNode("SeasonPassIcon/Button") != null)
                _school.Tap("SeasonPassIcon/Button");
            _school.Pupil.FollowTutorial();
        }
        // A step cut off by a crash may be seen again, hence Distinct.
        Assert.Equal(Steps, _school.Pupil.SeenSteps.Distinct());
        Assert.Empty(_school.GivenUp);
    }

    /// <summary>Otherwise its words would stand there, about nothing. Nor do they stand before what opens above the track.</summary>
    [Fact]
    public void TheLessonEndsWithItsSeason()
    {
        _school.Tap("HomeButton");
        _school.Pupil.PlayUntilStep(111);
        _school.RunFor(1);
        Assert.NotNull(_school.Guide.Target);
        PopupManager.Open<SeasonPassInfoPopup>(popup => popup.Initialize(CurrentGame.Season!));
        _school.RunFor(1);
        Assert.Null(_school.Guide.Target);
        PopupManager.Close<SeasonPassInfoPopup>();
        _school.RunUntil(() => _school.Guide.Target != null);
        _school.ShiftClock(SeasonGame.UntilTheEnd);
        _school.RunFor(2);
        // The end of the season both stops the lesson and counts its remaining steps as completed.
        Assert.Equal((0, true), (_school.Lesson, HasLearnedAll()));
    }

    private bool HasLearnedAll() => _school.Player.AreTutorialStepsCompleted(Steps);
}
