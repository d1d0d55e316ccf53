using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>A feature can end while the player is doing something else, for example claiming a reward.</summary>
public sealed class EventEndTests
{
    public enum EventEndMoment
    {
        DuringInvitation,
        DuringClaim,
        DuringLastClaim,
        OnBoard,
        OnHomeScreen,
        GameIsClosed,
    }

    public static TheoryData<string, EventEndMoment> FeaturesWithEndMoments
    {
        get
        {
            TheoryData<string, EventEndMoment> cases = [];
            foreach (var name in TimedFeatureTestGame.FeatureNames)
            foreach (var moment in Enum.GetValues<EventEndMoment>())
                cases.Add(name, moment);
            return cases;
        }
    }

    [Theory]
    [MemberData(nameof(FeaturesWithEndMoments))]
    public void AFeatureGrantsItsRewardsAndOpensItsEndPopupOnceWheneverItEnds(string featureName, EventEndMoment endMoment)
    {
        using var game = TimedFeatureTestGame.CreateGame(featureName);
        PlayUntilEndMoment(game, endMoment);
        var expectedRewards = game.ExpectedRewardNames;
        EndFeature();

        game.CloseAllPopups();
        game.GoHomeAndCloseAllPopups();
        AssertRewardsAndEndPopupCameOnce();
        const int OneHour = 3600;
        game.Restart(OneHour);
        game.GoHomeAndCloseAllPopups();
        AssertRewardsAndEndPopupCameOnce();

        void EndFeature()
        {
            if (endMoment == EventEndMoment.GameIsClosed)
                game.Restart(game.SecondsUntilEnd + 1);
            else
                game.ShiftClock(game.SecondsUntilEnd + 1);
            game.RunFor(1);
        }

        void AssertRewardsAndEndPopupCameOnce()
        {
            var hasJoined = endMoment != EventEndMoment.DuringInvitation;
            Assert.Equal(expectedRewards, game.GrantedRewardNames);
            Assert.Equal(game.GetExpectedEndPopupCount(hasJoined), game.ShownEndPopupCount);
        }
    }

    private static void PlayUntilEndMoment(TimedFeatureTestGame game, EventEndMoment endMoment)
    {
        if (endMoment == EventEndMoment.DuringInvitation)
            return;
        game.AcceptInvitation();
        game.CloseAllPopups();
        if (endMoment == EventEndMoment.DuringLastClaim)
            game.SkipToLastStep();
        game.EarnReward();
        switch (endMoment)
        {
            case EventEndMoment.DuringClaim or EventEndMoment.DuringLastClaim:
                game.StartClaimingReward();
                break;
            case EventEndMoment.OnBoard:
                game.GoToBoard();
                break;
            case EventEndMoment.OnHomeScreen:
                game.GoHomeAndCloseAllPopups();
                break;
        }
    }
}
