using Tests.BoardEventsTests;

namespace Tests.DailyChallengeTests;

public sealed class AwayTests
{
    [Fact]
    public void MidnightOnAnEventsBoardClearsTheMainOne()
    {
        using var game = new EventPlay();
        Bench.AlsoRun("DailyChallenge");
        game.Reopen(EventPlay.Day);
        game.GoHome();
        var player = game.Master.BoardEntity;
        var party = Live.Features!.GetHandler<DailyChallengeDayHandler>()!;
        int set = party.GetBoardItemDictionary().Keys.Single();
        game.Put($"{set}_1", 3, 4);
        game.User.ChangeActiveRewards(set, 2, "test");
        game.Board.Save();
        game.Enter();
        Assert.Contains(player.Positions, place => place.Item?.SetID == set);

        game.MoveClock(EventPlay.Day);
        game.Step(1);
        Assert.True(game.Board.IsEventBoard);
        Assert.DoesNotContain(player.Positions, place => place.Item?.SetID == set);
        Assert.DoesNotContain(game.User.ActiveRewards, reward => reward.SetID == set);
        Assert.NotEqual(party.ID, Live.Features!.GetHandler<DailyChallengeDayHandler>()!.ID);
    }
}
