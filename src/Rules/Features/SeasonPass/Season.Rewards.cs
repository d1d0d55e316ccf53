namespace RibbonRoom;

// Grants the rewards on the season's track when the player claims them. The free phase comes last in all lists.
public sealed partial class Season
{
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
    public GrantedRewards? ClaimReward(SeasonTrackPhaseConfig phase, bool isPaidPassReward) =>
        CurrentGame.ChangeSaveOrRestore<GrantedRewards?>(() =>
        {
            bool isReached = phase.PhaseID == SavedSeasonEntity.FreePhaseId || phase.PhaseID < CurrentPhaseNumber;
            bool isMissingPass = isPaidPassReward && !saved.IsPaid;
            var reward = phase.GetReward(isPaidPassReward);
            if (!isReached || isMissingPass || reward == null)
                return null;
            bool isNewlyClaimed = saved.TryMarkRewardAsClaimed(phase.PhaseID, isPaidPassReward);
            if (!isNewlyClaimed)
                return null;
            var grantedRewards = reward.GrantReward(
                $"{SavedSeasonEntity.RewardReasonPrefixForAnalytics}_{(isPaidPassReward ? "paid" : "free")}"
            );
            EventBus<AnalyticsEvents.SeasonPassRewardClaimed>.Raise(new(phase.PhaseID, isPaidPassReward, LatestJoinedSeason));
            return grantedRewards;
        });

    private int CountClaimableRewards(SeasonTrackPhaseConfig phase) =>
        (FindClaimableReward(phase, isPaidPassReward: false) == null ? 0 : 1)
        + (FindClaimableReward(phase, isPaidPassReward: true) == null ? 0 : 1);

    private RewardBundleData? FindClaimableReward(SeasonTrackPhaseConfig phase, bool isPaidPassReward) =>
        (isPaidPassReward && !saved.IsPaid) || saved.IsRewardClaimed(phase.PhaseID, isPaidPassReward)
            ? null
            : phase.GetReward(isPaidPassReward);
}
