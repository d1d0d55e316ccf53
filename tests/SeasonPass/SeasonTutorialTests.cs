using Tests.PopupsTests;
using Tests.TutorialTests;

namespace Tests.SeasonPassTests;

/// <summary>The tutorial of the player's first season.</summary>
public sealed class SeasonTutorialTests : IDisposable
{
    private const int SeasonPointsStep = (int)TutorialStepId.SeasonPoints;

    private static readonly int[] SeasonTutorialSteps =
    [
        (int)TutorialStepId.SeasonIcon,
        (int)TutorialStepId.SeasonFirstPresent,
        SeasonPointsStep,
        (int)TutorialStepId.SeasonPass,
    ];

    private readonly TutorialGame _school = new(developer: true);

    public SeasonTutorialTests()
    {
        HeadlessEngine.EnableFeatures("SeasonPass");
        _school.StartWithTutorials(9);
        foreach (var step in SeasonTutorialSteps)
            _school.Player.ResetTutorialStep(step);
    }

    public void Dispose() => _school.Dispose();

    [Fact]
    public void TheTutorialLeadsFromTheHomeIconToThePass()
    {
        _school.Tap("HomeButton");
        _school.Follower.PlayUntilStep(SeasonPointsStep);
        // The tap that closed the text about the free reward has also claimed it.
        Assert.True(_school.User.SeasonPassEntity.GetSeason(15)!.IsRewardClaimed(0, isPaid: false));
        _school.Follower.PlayUntil(AreAllStepsCompleted);
        Assert.Equal(SeasonTutorialSteps, _school.Follower.SeenSteps);
        Assert.Empty(_school.CancelledStepMessages);
    }

    [Fact]
    public void OtherPopupsWaitForTheTutorialOfTheIcon()
    {
        Teller.Add(() =>
            new(PopupPriority.Offer, () =>
                PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "offer"), isAutomatic: true)
            )
        );
        _school.Tap("HomeButton");
        _school.RunUntil(() => _school.OpenStepNumber != 0 || PopupManager.IsAnyPopupActive());
        var (activeStep, popup) = (_school.OpenStepNumber, _school.PopupName);
        Assert.Equal((SeasonTutorialSteps[0], "none"), (activeStep, popup));
    }

    [Fact]
    public void AfterACrashTheTutorialContinuesAtTheSameStep()
    {
        _school.CrashInEveryStep();
        while (!AreAllStepsCompleted())
        {
            if (_school.ScreenName == "board")
                _school.Tap("HomeButton");
            _school.RunFor(3);
            if (_school.OpenStepNumber == 0 && HeadlessEngine.FindVisibleNode("SeasonPassIcon/Button") != null)
                _school.Tap("SeasonPassIcon/Button");
            _school.Follower.FollowTutorial();
        }
        Assert.Equal(SeasonTutorialSteps, _school.Follower.SeenSteps.Distinct());
        Assert.Empty(_school.CancelledStepMessages);
    }

    [Fact]
    public void TheTutorialIsHiddenBehindAnotherPopup()
    {
        _school.Tap("HomeButton");
        _school.Follower.PlayUntilStep(SeasonPointsStep);
        _school.RunFor(1);
        Assert.NotNull(_school.Guide.Target);
        PopupManager.Open<SeasonPassInfoPopup>(popup => popup.Initialize(CurrentGame.Season!));
        _school.RunFor(1);
        Assert.Null(_school.Guide.Target);
        PopupManager.Close<SeasonPassInfoPopup>();
        _school.RunUntil(() => _school.Guide.Target != null);
    }

    [Fact]
    public void TheTutorialEndsWithItsSeason()
    {
        _school.Tap("HomeButton");
        _school.Follower.PlayUntilStep(SeasonPointsStep);
        _school.ShiftClock(SeasonGame.SecondsUntilEnd);
        _school.RunFor(2);
        Assert.Equal(0, _school.OpenStepNumber);
        Assert.True(AreAllStepsCompleted());
    }

    private bool AreAllStepsCompleted() => _school.Player.AreTutorialStepsCompleted(SeasonTutorialSteps);
}
