namespace RibbonRoom;

// Grants the rewards that the player has reached, but not claimed, at the end of the season.
public sealed partial class Season
{
    private const float SecondsBetweenClaimReports = 0.1f;

    /// <summary>Grants all remaining rewards and closes the season for this player, unless the last-chance offer is still due.</summary>
    public GrantedRewards GrantRemainingRewards() =>
        CurrentGame.ChangeSaveOrRestore(() =>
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
        });

    private static void ReportRemainingPhaseRewards(
        List<SeasonTrackPhaseConfig> phasesWithFreeReward,
        List<SeasonTrackPhaseConfig> phasesWithPaidReward
    )
    {
        var season = LatestJoinedSeason;
        List<AnalyticsEvents.SeasonPassRewardClaimed> claims =
        [
            .. phasesWithFreeReward.Select(phase => CreateClaim(phase, isPaidPassReward: false)),
            .. phasesWithPaidReward.Select(phase => CreateClaim(phase, isPaidPassReward: true)),
        ];
        if (claims.Count == 0)
            return;
        // The first report contains the balances before the rewards. It is sent when the rewards have been granted.
        EventBus<AnalyticsEvents.SeasonPassRewardClaimed>.Raise(claims[0]);
        SaveChanges.RunWhenComplete(() => ReportClaimsOneByOne(claims[1..]).FireAndForget());

        AnalyticsEvents.SeasonPassRewardClaimed CreateClaim(SeasonTrackPhaseConfig phase, bool isPaidPassReward) =>
            new(phase.PhaseID, isPaidPassReward, season, IsGrantedAtSeasonEnd: true);
    }

    private static async Task ReportClaimsOneByOne(List<AnalyticsEvents.SeasonPassRewardClaimed> claims)
    {
        foreach (var claim in claims)
        {
            await Async.DelayInRealTime(SecondsBetweenClaimReports);
            EventBus<AnalyticsEvents.SeasonPassRewardClaimed>.Raise(claim);
        }
    }

    private static GrantedRewards GrantBonusBankGems(int gems)
    {
        List<RewardEntry> rewards = gems > 0 ? [RewardEntry.CreateForCurrency((int)CollectableType.Gem, gems)] : [];
        return rewards.GrantReward($"{SavedSeasonEntity.RewardReasonPrefixForAnalytics}_bonusbank");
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

    private GrantedRewards GrantPhaseRewards(List<SeasonTrackPhaseConfig> phases, bool isPaidPassReward)
    {
        phases.ForEach(phase => saved.TryMarkRewardAsClaimed(phase.PhaseID, isPaidPassReward));
        return phases
            .Select(phase => phase.GetReward(isPaidPassReward))
            .OfType<RewardBundleData>()
            .GrantReward($"{SavedSeasonEntity.RewardReasonPrefixForAnalytics}_finish_{(isPaidPassReward ? "paid" : "free")}");
    }

    private List<SeasonTrackPhaseConfig> FindPhasesWithUnclaimedReward(bool isPaidPassReward) =>
        isPaidPassReward && !saved.IsPaid
            ? []
            : [.. CompletedPhases.Where(phase => !saved.IsRewardClaimed(phase.PhaseID, isPaidPassReward))];
}
