using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>Features end at different moments of play, some of them inconvenient.</summary>
public sealed class EventEndTests
{
    public enum Moment
    {
        DuringInvitation,
        DuringClaim,
        DuringLastClaim,
        OnBoard,
        OnHomeScreen,
        GameIsClosed,
    }

    public static TheoryData<string, Moment> Cases
    {
        get
        {
            TheoryData<string, Moment> cases = [];
            foreach (var name in TimedFeatureGame.FeatureNames)
            foreach (var moment in Enum.GetValues<Moment>())
                cases.Add(name, moment);
            return cases;
        }
    }

    [Theory]
    [MemberData(nameof(Cases))]
    public void WheneverAFeatureEndsItsRewardsAreGrantedOnceAndItsEndPopupOpensOnce(string name, Moment moment)
    {
        using var game = TimedFeatureGame.Create(name);
        PlayUntil(game, moment);
        var expectedRewards = game.ExpectedRewards;
        if (moment == Moment.GameIsClosed)
            game.Restart(game.SecondsLeft + 1);
        else
            game.ShiftClock(game.SecondsLeft + 1);
        game.RunFor(1);

        game.CloseAllPopups();
        game.ComeHome();
        for (var visits = 0; visits < 2; visits++)
        {
            Assert.Equal(expectedRewards, game.GrantedRewards);
            Assert.Equal(game.CountDueEndPopups(moment != Moment.DuringInvitation), game.EndPopupCount);
            game.Restart(3600);
            game.ComeHome();
        }
    }

    private static void PlayUntil(TimedFeatureGame game, Moment moment)
    {
        if (moment == Moment.DuringInvitation)
            return;
        game.Join();
        game.CloseAllPopups();
        if (moment == Moment.DuringLastClaim)
            game.SkipToLastStep();
        game.EarnReward();
        switch (moment)
        {
            case Moment.DuringClaim or Moment.DuringLastClaim:
                game.BeginClaim();
                break;
            case Moment.OnBoard:
                game.GoToBoard();
                break;
            case Moment.OnHomeScreen:
                game.ComeHome();
                break;
        }
    }
}
