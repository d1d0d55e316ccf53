namespace RibbonRoom;

// Grants the rewards on the season's track when the player claims them, and the unclaimed ones at the end of the season. The free phase
// comes last in all lists.
public sealed partial class Season
{
    private const float SecondsBetweenClaimReports = 0.1f;

    public List<RewardBundleData> ClaimableRewards =>
        [
            .. CompletedPhases
                .SelectMany(phase =>
                    new[] { FindClaimableReward(phase, isPaidPassReward: false), FindClaimableReward(phase, isPaidPassReward: true) }
                )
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
    public int UnclaimedBonusBankGems => saved.IsPaid ? Math.Max(0, TrackConfig.GetBonusBankGems(saved.Point) - saved.PaidBankGems) : 0;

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
    public GrantedRewards? ClaimReward(SeasonTrackPhaseConfig phase, bool isPaidPassReward)
    {
        bool isReached = phase.PhaseID == SavedSeasonEntity.FreePhaseID || phase.PhaseID < CurrentPhaseNumber;
        bool isMissingPass = isPaidPassReward && !saved.IsPaid;
        var reward = phase.GetReward(isPaidPassReward);
        if (!isReached || isMissingPass || reward == null)
            return null;
        bool isNewlyClaimed = saved.TryMarkRewardAsClaimed(phase.PhaseID, isPaidPassReward);
        if (!isNewlyClaimed)
            return null;
        var grantedRewards = reward.GrantReward($"{SavedSeasonEntity.ReportedRewardReasonPrefix}_{(isPaidPassReward ? "paid" : "free")}");
        EventBus<AnalyticsEvents.SeasonPassRewardClaimed>.Raise(
            new(phase.PhaseID, isPaidPassReward, PlayerReportValues.LatestJoinedSeason)
        );
        return grantedRewards;
    }

    /// <summary>Grants all remaining rewards and closes the season for this player, unless the last-chance offer is still due.</summary>
    public GrantedRewards GrantRemainingRewards()
    {
        if (saved.Removed)
            return new([]);
        var freePhases = FindPhasesWithUnclaimedReward(isPaidPassReward: false);
        var paidPhases = FindPhasesWithUnclaimedReward(isPaidPassReward: true);
        int bankGems = UnclaimedBonusBankGems;
        ReportRemainingPhaseRewards(freePhases, paidPhases);
        // There is no save between marking a reward as claimed and granting it, so it can't be lost or granted twice.
        var paidRewards = GrantPhaseRewards(paidPhases, isPaidPassReward: true);
        var freeRewards = GrantPhaseRewards(freePhases, isPaidPassReward: false);
        MarkAllRewardsAsClaimed(bankGems);
        return GrantedRewards.CombineGrantedRewards([paidRewards, freeRewards, GrantBonusBankGems(bankGems)]);
    }

    private static void ReportRemainingPhaseRewards(
        List<SeasonTrackPhaseConfig> phasesWithFreeReward,
        List<SeasonTrackPhaseConfig> phasesWithPaidReward
    )
    {
        var freeClaims = phasesWithFreeReward.Select(phase => (phase.PhaseID, IsPaid: false));
        var paidClaims = phasesWithPaidReward.Select(phase => (phase.PhaseID, IsPaid: true));
        ReportClaimedRewards([.. freeClaims, .. paidClaims]).FireAndForget();
    }

    private static GrantedRewards GrantBonusBankGems(int gems)
    {
        List<RewardEntry> rewards = gems > 0 ? [RewardEntry.CreateForCurrency((int)CollectableType.Gem, gems)] : [];
        return rewards.GrantReward($"{SavedSeasonEntity.ReportedRewardReasonPrefix}_bonusbank");
    }

    private void MarkAllRewardsAsClaimed(int bankGems)
    {
        // Must be read first, because CanBuyLastChanceOffer becomes false when AllRewardsClaimed is set.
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

    private GrantedRewards GrantPhaseRewards(List<SeasonTrackPhaseConfig> phases, bool isPaidPassReward)
    {
        phases.ForEach(phase => saved.TryMarkRewardAsClaimed(phase.PhaseID, isPaidPassReward));
        return phases
            .Select(phase => phase.GetReward(isPaidPassReward))
            .OfType<RewardBundleData>()
            .GrantReward($"{SavedSeasonEntity.ReportedRewardReasonPrefix}_finish_{(isPaidPassReward ? "paid" : "free")}");
    }

    private List<SeasonTrackPhaseConfig> FindPhasesWithUnclaimedReward(bool isPaidPassReward) =>
        isPaidPassReward && !saved.IsPaid
            ? []
            : [.. CompletedPhases.Where(phase => !saved.IsRewardClaimed(phase.PhaseID, isPaidPassReward))];

    private int CountClaimableRewards(SeasonTrackPhaseConfig phase) =>
        (FindClaimableReward(phase, isPaidPassReward: false) == null ? 0 : 1)
        + (FindClaimableReward(phase, isPaidPassReward: true) == null ? 0 : 1);

    private RewardBundleData? FindClaimableReward(SeasonTrackPhaseConfig phase, bool isPaidPassReward) =>
        (isPaidPassReward && !saved.IsPaid) || saved.IsRewardClaimed(phase.PhaseID, isPaidPassReward)
            ? null
            : phase.GetReward(isPaidPassReward);
}
