using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.SeasonPassTests;

/// <summary>What the player's record of a season allows her to take.</summary>
public class SeasonRecordTests
{
    private readonly SeasonPassJsonData _track = SeasonRulesTests.Track();
    private readonly SeasonPassItemEntity _season = new(15);

    [Fact]
    public void ThePresentsOfFullPhasesWaitAndTheFreePhaseComesLast()
    {
        _season.Point = 99;
        Assert.Equal([0], Ids(_season.GetUnclaimedRewards(_track)));
        _season.WaitingPoint = 151;
        Assert.Equal([1, 2, 0], Ids(_season.GetUnclaimedRewards(_track)));
        Assert.Equal((3, 1), (_season.CountUnclaimedRewards(_track), _season.CountOpenRewards(_track)));
        _season.TakeInWaitingPoints();
        _season.PerformClaim(1, withPass: false);
        Assert.Equal([2, 0], Ids(_season.GetUnclaimedRewards(_track)));

        _season.SetPass(PassType.GoldPass);
        Assert.Equal([101, 2, 102, 0], Ids(_season.GetUnclaimedRewards(_track)));
        Assert.Equal([1, 2], _season.GetPhasesUnclaimedAtEnd(_track, withPass: true));
        Assert.Equal([101, 102], Ids(_season.ClaimAllAtEnd(_track, withPass: true)));
        Assert.Empty(_season.ClaimAllAtEnd(_track, withPass: true));
    }

    [Theory]
    [InlineData(99)]
    [InlineData(100)]
    [InlineData(300)]
    [InlineData(450)]
    public void WhatTheLastChanceOffersIsWhatThePassThenPays(int points)
    {
        _season.Point = points;
        var offered = Ids(_season.GetGoldPassRewards(_track)).ToList();
        _season.SetPass(PassType.GoldPass);
        Assert.Equal(offered, Ids(_season.ClaimAllAtEnd(_track, withPass: true)));
    }

    [Fact]
    public void APresentIsOpenOnlyWhenItsPhaseIsFullAndItsSideUnlocked()
    {
        _season.Point = 100;
        Assert.Equal([true, true, false], Enumerable.Range(0, 3).Select(phase => _season.IsPhaseOpen(_track, phase, withPass: false)));
        Assert.False(_season.IsPhaseOpen(_track, 1, withPass: true));
        _season.SetPass(PassType.SuperPass);
        Assert.True(_season.IsPhaseOpen(_track, 1, withPass: true));
        Assert.Equal((true, false), (_season.PerformClaim(1, withPass: true), _season.PerformClaim(1, withPass: true)));
    }

    /// <summary>Phases of 100, 150 and 200 points become seven times as dear, and a fourth joins them.</summary>
    [Theory]
    [InlineData(99, 1, 99, 100, 1050)]
    [InlineData(120, 2, 20, 150, 1400)]
    [InlineData(449, 3, 199, 200, 2100)]
    [InlineData(560, 5, 10, 100, 100)]
    public void TheStepUnderWayKeepsItsNumbersAndTheNextTakesTheNew(int points, int phase, int inPhase, int whole, int next)
    {
        // Some of them still wait at home.
        (_season.Point, _season.WaitingPoint) = (points - 90, 90);
        _season.KeepBegunSteps(_track);
        var saved = JsonConvert.DeserializeObject<SeasonPassItemEntity>(JsonConvert.SerializeObject(_season))!;
        var today = SeasonRulesTests.Track();
        today.Phases.Add(SeasonRulesTests.Phase(4, 300));
        today.Phases.ForEach(each => (each.TotalPoint, each.Reward!.Items[0].Quantity) = (each.TotalPoint * 7, 1000));
        today.BonusBankPerPhasePoint = 700;

        saved.KeepBegunSteps(today);

        Assert.Equal(
            (points, phase, inPhase, whole, next),
            (
                saved.GetAllPoints(),
                saved.Phase,
                today.FindPhasePoints(points),
                today.GetPhaseData(phase)!.TotalPoint,
                today.GetPhaseData(phase + 1)!.TotalPoint
            )
        );
        Assert.All(saved.GetUnclaimedRewards(today), prize => Assert.NotEqual(1000, prize.Items[0].Quantity));
    }

    /// <summary>A pass has promised them.</summary>
    [Fact]
    public void StepsThatOthersLackByNowStayOnHerTrack()
    {
        _season.Point = 120;
        _season.KeepBegunSteps(_track);
        var saved = JsonConvert.DeserializeObject<SeasonPassItemEntity>(JsonConvert.SerializeObject(_season))!;
        for (var starts = 0; starts < 2; starts++)
        {
            var today = SeasonRulesTests.Track();
            today.Phases.RemoveRange(1, 2);
            saved.KeepBegunSteps(today);
            Assert.Equal([1, 2, 3], today.Phases.Select(phase => phase.PhaseID));
        }
    }

    /// <summary>Records did not always keep their steps. The first took 5 points, and each 5 more than the one before.</summary>
    [Theory]
    [InlineData(385, 12, 12, 55)]
    [InlineData(385, 4, 4, 85)]
    [InlineData(385, 35, 4, 85)]
    public void AnOlderRecordGoesOnWithTheFirstStepsWhereItsPointsBearThemOut(int points, int saved, int phase, int inPhase)
    {
        var today = new SeasonPassJsonData { Phases = [.. Enumerable.Range(1, 15).Select(id => SeasonRulesTests.Phase(id, 100))] };
        (_season.Point, _season.Phase) = (points, saved);
        _season.KeepBegunSteps(today);
        Assert.Equal(
            (points, phase, inPhase, 100),
            (_season.Point, _season.Phase, today.FindPhasePoints(points), today.Phases[12].TotalPoint)
        );
    }

    [Fact]
    public void APassNeverStepsDown()
    {
        _season.SetPass(PassType.SuperPass);
        Assert.True(_season.IsPaidAnimationWaiting && _season.IsPhaseItemClaimed(0, withPass: true));
        _season.IsPaidAnimationWaiting = false;
        _season.SetPass(PassType.GoldPass);
        Assert.True(_season is { IsPaid: true, IsPaidSuper: true, IsPaidAnimationWaiting: false });
        Assert.Single(_season.ClaimedPaidPhases!);
        _season.SetPass(PassType.None);
        Assert.False(_season.IsPaid || _season.IsPaidSuper || _season.IsPhaseItemClaimed(0, withPass: true));
    }

    [Fact]
    public void TheSameThingsStandTogetherInAList()
    {
        var list = _track.Phases.SelectMany(phase => new[] { phase.Reward!, phase.PaidReward! }).Read().AddUp();
        Assert.Equal((9, 30), (list[0].Amount, list[1].Amount));
        Assert.Equal(2, _track.Phases[0].Reward!.Items[0].Quantity);
    }

    private static IEnumerable<int> Ids(IEnumerable<EndlessTreasureOfferData> rewards) => rewards.Select(reward => reward.Id);
}
