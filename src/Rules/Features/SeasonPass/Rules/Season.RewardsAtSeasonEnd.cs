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
        var freeClaims = phasesWithFreeReward.Select(phase => (phase.PhaseID, IsPaid: false));
        var paidClaims = phasesWithPaidReward.Select(phase => (phase.PhaseID, IsPaid: true));
        List<(int Phase, bool IsPaid)> claims = [.. freeClaims, .. paidClaims];
        var season = LatestJoinedSeason;
        SaveChanges.RunWhenComplete(() => ReportClaimedRewards(claims, season).FireAndForget());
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

    private static async Task ReportClaimedRewards(List<(int Phase, bool IsPaid)> claims, (int Points, int ID) season)
    {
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
            .GrantReward($"{SavedSeasonEntity.RewardReasonPrefixForAnalytics}_finish_{(isPaidPassReward ? "paid" : "free")}");
    }

    private List<SeasonTrackPhaseConfig> FindPhasesWithUnclaimedReward(bool isPaidPassReward) =>
        isPaidPassReward && !saved.IsPaid
            ? []
            : [.. CompletedPhases.Where(phase => !saved.IsRewardClaimed(phase.PhaseID, isPaidPassReward))];
}
