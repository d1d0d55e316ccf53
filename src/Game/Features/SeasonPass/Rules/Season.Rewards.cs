namespace RibbonRoom;

// Grants the rewards on the season's track, the unclaimed ones at the end of the season. The free phase comes last in all lists.
public sealed partial class Season
{
    private const float SecondsBetweenClaimReports = 0.1f;

    public List<RewardBundleData> ClaimableRewards =>
        [
            .. CompletedPhases
                .SelectMany(phase => new[] { FindClaimableReward(phase, isPaid: false), FindClaimableReward(phase, isPaid: true) })
                .OfType<RewardBundleData>(),
        ];

    public int ClaimableRewardCount
    {
        get
        {
            // A loop is faster than a LINQ query, and icons call this property in every frame.
            int reached = CurrentPhaseNumber,
                count = CountClaimableRewards(TrackConfig.FreePhase);
            foreach (var phase in TrackConfig.Phases)
                if (phase.PhaseID < reached)
                    count += CountClaimableRewards(phase);
            return count;
        }
    }

    /// <summary>The rewards that the player would have received with a pass. The last-chance offer still grants them.</summary>
    public List<RewardBundleData> RewardsMissedWithoutPass =>
        [
            .. TrackConfig
                .Phases.Where(phase => phase.PhaseID < CurrentPhaseNumber)
                .Select(phase => phase.PaidReward)
                .OfType<RewardBundleData>(),
        ];

    /// <summary>The gems that the player has earned in the bonus bank, but not received yet.</summary>
    public int UnclaimedBankGems => saved.IsPaid ? Math.Max(0, TrackConfig.GetBankGems(saved.Point) - saved.PaidBankGems) : 0;

    /// <summary>True if a pass can still be bought after the end of the season.</summary>
    public bool CanBuyLastChanceOffer => !saved.AllRewardsClaimed && !saved.IsPaid && IsSuperPassEnabled && CurrentPhaseNumber > 1;

    private IEnumerable<SeasonTrackPhaseConfig> CompletedPhases
    {
        get
        {
            int reached = CurrentPhaseNumber;
            return TrackConfig.Phases.Where(phase => phase.PhaseID < reached).Append(TrackConfig.FreePhase);
        }
    }

    /// <summary>Grants a reward. Returns null if it was already claimed, is not reached yet or needs a missing pass.</summary>
    public GrantedRewards? ClaimReward(SeasonTrackPhaseConfig phase, bool isPaid)
    {
        bool isReached = phase.PhaseID == SavedSeasonEntity.FreePhaseID || phase.PhaseID < CurrentPhaseNumber;
        bool isMissingPass = isPaid && !saved.IsPaid;
        var reward = phase.GetReward(isPaid);
        if (!isReached || isMissingPass || reward == null)
            return null;
        bool isNewlyClaimed = saved.TryMarkRewardAsClaimed(phase.PhaseID, isPaid);
        if (!isNewlyClaimed)
            return null;
        var grantedRewards = reward.GrantReward($"{SavedSeasonEntity.ReportedRewardReasonPrefix}_{(isPaid ? "paid" : "free")}");
        EventBus<AnalyticsEvents.SeasonPassRewardClaimed>.Raise(new(phase.PhaseID, isPaid, PlayerReportValues.LatestJoinedSeason));
        return grantedRewards;
    }

    /// <summary>Grants all remaining rewards and closes the season for this player, unless the last-chance offer is still due.</summary>
    public GrantedRewards GrantRemainingRewards()
    {
        if (saved.Removed)
            return new([]);
        var freePhases = FindPhasesWithUnclaimedReward(isPaid: false);
        var paidPhases = FindPhasesWithUnclaimedReward(isPaid: true);
        int bankGems = UnclaimedBankGems;
        ReportPhaseRewards(freePhases, paidPhases);
        // There is no save between marking a reward as claimed and granting it, so it can't be lost or granted twice.
        var paidRewards = GrantPhaseRewards(paidPhases, isPaid: true);
        var freeRewards = GrantPhaseRewards(freePhases, isPaid: false);
        MarkAllRewardsAsClaimed(bankGems);
        return GrantedRewards.CombineGrantedRewards([paidRewards, freeRewards, GrantBankGems(bankGems)]);
    }

    private static void ReportPhaseRewards(List<SeasonTrackPhaseConfig> freePhases, List<SeasonTrackPhaseConfig> paidPhases)
    {
        var freeClaims = freePhases.Select(phase => (phase.PhaseID, IsPaid: false));
        var paidClaims = paidPhases.Select(phase => (phase.PhaseID, IsPaid: true));
        ReportClaimedRewards([.. freeClaims, .. paidClaims]).FireAndForget();
    }

    private static GrantedRewards GrantBankGems(int gems)
    {
        List<RewardEntry> rewards = gems > 0 ? [RewardEntry.CreateForCurrency((int)CollectableType.Gem, gems)] : [];
        return rewards.GrantReward($"{SavedSeasonEntity.ReportedRewardReasonPrefix}_bonusbank");
    }

    private void MarkAllRewardsAsClaimed(int bankGems)
    {
        // CanBuyLastChanceOffer is false as soon as AllRewardsClaimed is set.
        bool isLastChanceDue = CanBuyLastChanceOffer;
        saved.AllRewardsClaimed = true;
        saved.IsFinishPopupShown = true;
        saved.PaidBankGems += bankGems;
        saved.Removed = !isLastChanceDue;
    }

    private static async Task ReportClaimedRewards(List<(int Phase, bool IsPaid)> claims)
    {
        var season = PlayerReportValues.LatestJoinedSeason;
        foreach (var (phase, isPaid) in claims)
        {
            EventBus<AnalyticsEvents.SeasonPassRewardClaimed>.Raise(new(phase, isPaid, season, IsGrantedAtSeasonEnd: true));
            await Async.DelayInRealTime(SecondsBetweenClaimReports);
        }
    }

    private GrantedRewards GrantPhaseRewards(List<SeasonTrackPhaseConfig> phases, bool isPaid)
    {
        phases.ForEach(phase => saved.TryMarkRewardAsClaimed(phase.PhaseID, isPaid));
        return phases
            .Select(phase => phase.GetReward(isPaid))
            .OfType<RewardBundleData>()
            .GrantReward($"{SavedSeasonEntity.ReportedRewardReasonPrefix}_finish_{(isPaid ? "paid" : "free")}");
    }

    private List<SeasonTrackPhaseConfig> FindPhasesWithUnclaimedReward(bool isPaid) =>
        isPaid && !saved.IsPaid ? [] : [.. CompletedPhases.Where(phase => !saved.IsRewardClaimed(phase.PhaseID, isPaid))];

    private int CountClaimableRewards(SeasonTrackPhaseConfig phase) =>
        (FindClaimableReward(phase, isPaid: false) == null ? 0 : 1) + (FindClaimableReward(phase, isPaid: true) == null ? 0 : 1);

    private RewardBundleData? FindClaimableReward(SeasonTrackPhaseConfig phase, bool isPaid) =>
        (isPaid && !saved.IsPaid) || saved.IsRewardClaimed(phase.PhaseID, isPaid) ? null : phase.GetReward(isPaid);
}
