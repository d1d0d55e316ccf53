using PassType = VevazAzovaz.Shop.ShopSeasonPassPackage.SeasonPassPackageType;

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
        Assert.Empty(_season.GetUnclaimedRewards(_track, true));
        _season.WaitingPoint = 151;
        Assert.Equal([1, 2, 0], Ids(_season.GetUnclaimedRewards(_track, true)));
        Assert.Empty(_season.GetUnclaimedRewards(_track, false));
        _season.ArrangeWaitingPoints();
        _season.PerformClaim(1, false);
        Assert.Equal([2, 0], Ids(_season.GetUnclaimedRewards(_track, false)));

        _season.ArrangePayStatus(PassType.GoldPass);
        Assert.Equal([101, 2, 102, 0], Ids(_season.GetUnclaimedRewards(_track, false)));
        Assert.Equal([1, 2], _season.GetUnclaimedRewardsFinishPhases(_track, true));
        Assert.Equal([101, 102], Ids(_season.GetUnclaimedRewardsFinish(_track, true)));
        Assert.Empty(_season.GetUnclaimedRewardsFinish(_track, true));
    }

    [Fact]
    public void APresentIsOpenOnlyWhenItsPhaseIsFullAndItsSideUnlocked()
    {
        _season.Point = 100;
        Assert.Equal([true, true, false], Enumerable.Range(0, 3).Select(phase => _season.IsPhaseOpen(_track, phase, false)));
        Assert.False(_season.IsPhaseOpen(_track, 1, true));
        _season.ArrangePayStatus(PassType.SuperPass);
        Assert.True(_season.IsPhaseOpen(_track, 1, true));
        Assert.Equal((true, false), (_season.PerformClaim(1, true), _season.PerformClaim(1, true)));
    }

    /// <summary>Reached while a phase took 10 points and a step of the bank 100.</summary>
    [Theory]
    [InlineData(25, 3, false, 250)]
    [InlineData(30, 4, false, 450)]
    [InlineData(230, 6, false, 650)]
    [InlineData(530, 8, true, 950)]
    [InlineData(460, 4, false, 460)]
    public void AReachedPhaseStaysReachedWhenPhasesBecomeDearer(int points, int phase, bool isBankFull, int kept)
    {
        (_season.Point, _season.Phase, _season.IsBonusBankFull) = (points, phase, isBankFull);
        _season.KeepReachedPhase(_track);
        Assert.Equal((kept, phase), (_season.Point, _season.GetWaitingPhase(_track)));
    }

    [Fact]
    public void APassNeverStepsDown()
    {
        _season.ArrangePayStatus(PassType.SuperPass);
        Assert.True(_season.IsPaidAnimationWaiting && _season.IsPhaseItemClaimed(0, true));
        _season.IsPaidAnimationWaiting = false;
        _season.ArrangePayStatus(PassType.GoldPass);
        Assert.True(_season is { IsPaid: true, IsPaidSuper: true, IsPaidAnimationWaiting: false });
        Assert.Single(_season.ClaimedPaidPhases!);
        _season.ArrangePayStatus(PassType.None);
        Assert.False(_season.IsPaid || _season.IsPaidSuper || _season.IsPhaseItemClaimed(0, true));
    }

    [Fact]
    public void TheSameThingsStandTogetherInAList()
    {
        var list = SeasonPassItemEntity.ConvertSeasonRewardData(
            _track.Phases.SelectMany(phase => new[] { phase.Reward!, phase.PaidReward! })
        );
        Assert.Equal([1, 101, 0, 0, 0], list.Select(line => line.Id));
        Assert.Equal((9, 30), (list[0].Items[0].Quantity, list[1].Items[0].Quantity));
        Assert.Equal(2, _track.Phases[0].Reward!.Items[0].Quantity);
    }

    private static IEnumerable<int> Ids(IEnumerable<EndlessTreasureOfferData> rewards) => rewards.Select(reward => reward.Id);
}
