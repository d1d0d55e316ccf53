using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>Features end at different moments of play, some of them inconvenient.</summary>
public sealed class EventEndTests
{
    public enum EndMoment
    {
        DuringInvitation,
        DuringClaim,
        DuringLastClaim,
        OnBoard,
        OnHomeScreen,
        GameIsClosed,
    }

    public static TheoryData<string, EndMoment> FeaturesAndEndMoments
    {
        get
        {
            TheoryData<string, EndMoment> cases = [];
            foreach (var name in TimedFeatureGame.FeatureNames)
            foreach (var moment in Enum.GetValues<EndMoment>())
                cases.Add(name, moment);
            return cases;
        }
    }

    [Theory]
    [MemberData(nameof(FeaturesAndEndMoments))]
    public void WheneverAFeatureEndsItsRewardsAreGrantedOnceAndItsEndPopupOpensOnce(string name, EndMoment moment)
    {
        using var game = TimedFeatureGame.CreateGame(name);
        PlayUntil(game, moment);
        var expectedRewards = game.ExpectedRewardNames;
        if (moment == EndMoment.GameIsClosed)
            game.Restart(game.SecondsUntilEnd + 1);
        else
            game.ShiftClock(game.SecondsUntilEnd + 1);
        game.RunFor(1);

        game.CloseAllPopups();
        game.GoHomeAndCloseAllPopups();
        AssertRewardsAndEndPopupCameOnce();
        game.Restart(3600);
        game.GoHomeAndCloseAllPopups();
        AssertRewardsAndEndPopupCameOnce();

        void AssertRewardsAndEndPopupCameOnce()
        {
            var hasJoined = moment != EndMoment.DuringInvitation;
            Assert.Equal(expectedRewards, game.GrantedRewardNames);
            Assert.Equal(game.GetExpectedEndPopupCount(hasJoined), game.ShownEndPopupCount);
        }
    }

    private static void PlayUntil(TimedFeatureGame game, EndMoment moment)
    {
        if (moment == EndMoment.DuringInvitation)
            return;
        game.AcceptInvitation();
        game.CloseAllPopups();
        if (moment == EndMoment.DuringLastClaim)
            game.SkipToLastStep();
        game.EarnReward();
        switch (moment)
        {
            case EndMoment.DuringClaim or EndMoment.DuringLastClaim:
                game.StartClaim();
                break;
            case EndMoment.OnBoard:
                game.GoToBoard();
                break;
            case EndMoment.OnHomeScreen:
                game.GoHomeAndCloseAllPopups();
                break;
        }
    }
}
