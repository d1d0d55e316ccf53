/*
 * Plays a timed feature up to a chosen moment, lets its time run out there, and checks that
 * rewards and end popup come neither twice nor not at all. PlayUntilActivityAtEventEnd brings the
 * game to the moment, EndFeature moves the clock past the end, and the same assertion runs before
 * and after a restart. The expected rewards must be read between the first two steps.
 */
using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>A feature can end while the player is claiming a reward, for example.</summary>
public sealed class EventEndTests
{
    public enum PlayerActivityAtEventEnd
    {
        DuringInvitation,
        DuringClaim,
        DuringLastClaim,
        OnBoard,
        OnHomeScreen,
        GameIsClosed,
    }

    /// <summary>
    /// Pairs each feature name with each enum value, so a new feature or a new activity gets its
    /// cases without a change here.
    /// </summary>
    public static TheoryData<string, PlayerActivityAtEventEnd> FeaturesWithPlayerActivitiesAtEnd
    {
        get
        {
            TheoryData<string, PlayerActivityAtEventEnd> cases = [];
            foreach (var name in TimedFeatureTestGame.FeatureNames)
            foreach (var moment in Enum.GetValues<PlayerActivityAtEventEnd>())
                cases.Add(name, moment);
            return cases;
        }
    }

    [Theory]
    [MemberData(nameof(FeaturesWithPlayerActivitiesAtEnd))]
    public void AFeatureGrantsItsRewardsAndOpensItsEndPopupOnceWhateverThePlayerDoesAtItsEnd(
        string featureName,
        PlayerActivityAtEventEnd activity
    )
    {
        using var game = TimedFeatureTestGame.CreateGame(featureName);
        PlayUntilActivityAtEventEnd(game, activity);
        var expectedRewards = game.ExpectedRewardNames;
        EndFeature();

        game.CloseAllPopups();
        game.GoHomeAndCloseAllPopups();
        AssertRewardsAndEndPopupCameOnce();
        const int OneHour = 3600;
        // A reward or popup that was only remembered in memory would come a second time after this
        // restart and break the repeated assertion.
        game.Restart(OneHour);
        game.GoHomeAndCloseAllPopups();
        AssertRewardsAndEndPopupCameOnce();

        void EndFeature()
        {
            // For a closed game the time passes during the restart, otherwise while the game runs.
            // The extra second puts the clock past the end, not on it.
            if (activity == PlayerActivityAtEventEnd.GameIsClosed)
                game.Restart(game.SecondsUntilFeatureEnds + 1);
            else
                game.ShiftClock(game.SecondsUntilFeatureEnds + 1);
            game.RunFor(1);
        }

        void AssertRewardsAndEndPopupCameOnce()
        {
            var hasJoined = activity != PlayerActivityAtEventEnd.DuringInvitation;
            Assert.Equal(expectedRewards, game.GrantedRewardNames);
            // Some features have no end popup, or none for players who have not joined.
            Assert.Equal(game.GetExpectedEndPopupCount(hasJoined), game.ShownEndPopupCount);
        }
    }

    private static void PlayUntilActivityAtEventEnd(TimedFeatureTestGame game, PlayerActivityAtEventEnd activityAtEventEnd)
    {
        if (activityAtEventEnd == PlayerActivityAtEventEnd.DuringInvitation)
            return;
        game.AcceptInvitation();
        game.CloseAllPopups();
        // Skipping has to come before earning, so that the reward earned next belongs to the last
        // step.
        if (activityAtEventEnd == PlayerActivityAtEventEnd.DuringLastClaim)
            game.SkipToLastStep();
        game.EarnFeatureReward();
        // GameIsClosed has no case: the reward stays earned but unclaimed, and EndFeature does the
        // closing.
        switch (activityAtEventEnd)
        {
            case PlayerActivityAtEventEnd.DuringClaim or PlayerActivityAtEventEnd.DuringLastClaim:
                game.StartClaimingReward();
                break;
            case PlayerActivityAtEventEnd.OnBoard:
                game.GoToBoard();
                break;
            case PlayerActivityAtEventEnd.OnHomeScreen:
                game.GoHomeAndCloseAllPopups();
                break;
        }
    }
}
