using Tests.TasksTests;

namespace Tests.RecurringEventsTests;

/// <summary>Time runs out at the worst moment: what was reached is paid once, and the farewell comes once.</summary>
public sealed class LastMinuteTests
{
    public enum Moment
    {
        Invitation,
        ClaimShow,
        LastClaim,
        Board,
        Home,
        Closed,
    }

    public static TheoryData<string, Moment> Cases
    {
        get
        {
            TheoryData<string, Moment> cases = [];
            foreach (var name in LastMinute.Names)
            foreach (var moment in Enum.GetValues<Moment>())
                cases.Add(name, moment);
            return cases;
        }
    }

    [Theory]
    [MemberData(nameof(Cases))]
    public void WhatWasReachedIsPaidOnceAndTheFarewellComesOnce(string name, Moment moment)
    {
        using var game = LastMinute.Of(name);
        if (moment != Moment.Invitation)
        {
            game.Join();
            game.BeQuiet();
            if (moment == Moment.LastClaim)
                game.SkipToLastStep();
            game.Earn();
        }
        switch (moment)
        {
            case Moment.ClaimShow or Moment.LastClaim:
                game.BeginClaim();
                break;
            case Moment.Board:
                game.GoToBoard();
                break;
            case Moment.Home:
                game.ComeHome();
                break;
        }
        var reached = game.Reached;
        if (moment == Moment.Closed)
            game.Restart(game.SecondsLeft + 1);
        else
            game.ShiftClock(game.SecondsLeft + 1);
        game.RunFor(1);

        game.BeQuiet();
        game.ComeHome();
        for (var visits = 0; visits < 2; visits++)
        {
            Assert.Equal(reached, game.Paid);
            Assert.Equal(game.CountDueFarewells(moment != Moment.Invitation), game.Farewells);
            game.Restart(3600);
            game.ComeHome();
        }
    }
}
