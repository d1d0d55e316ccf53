namespace RibbonRoom;

// Grants the rewards that the player has reached, but not claimed, at the end of the season.
public sealed partial class Season
{
    private const float SecondsBetweenClaimReports = 0.1f;

    /// <summary>
    /// Grants all remaining rewards. Also closes the season for this player, unless the last-chance offer is still due. A reward that can't
    /// be granted does not hold back the others.
    /// </summary>
    public GrantedRewards GrantRemainingRewards()
    {
        List<GrantedRewards> granted = [];
        if (!saved.Removed)
            SaveChanges.ChangeDespiteErrors(CurrentGame.Player!, runStep =>
            {
                granted.Clear();
                var freePhases = FindPhasesWithUnclaimedReward(isPaidPassReward: false);
                var paidPhases = FindPhasesWithUnclaimedReward(isPaidPassReward: true);
                int bankGems = UnclaimedBonusBankGems;
                ReportRemainingPhaseRewards(freePhases, paidPhases);
                foreach (var phase in paidPhases)
                    runStep(() => granted.Add(GrantPhaseReward(phase, isPaidPassReward: true)));
                foreach (var phase in freePhases)
                    runStep(() => granted.Add(GrantPhaseReward(phase, isPaidPassReward: false)));
                MarkAllRewardsAsClaimed(bankGems);
                runStep(() => granted.Add(GrantBonusBankGems(bankGems)));
            });
        return GrantedRewards.CombineGrantedRewards(granted);
    }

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
        // The first report reads the balances now, before the rewards, but is only sent once they are granted.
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

    private GrantedRewards GrantPhaseReward(SeasonTrackPhaseConfig phase, bool isPaidPassReward)
    {
        saved.TryMarkRewardAsClaimed(phase.PhaseID, isPaidPassReward);
        return phase
            .GetReward(isPaidPassReward)
            .GrantReward($"{SavedSeasonEntity.RewardReasonPrefixForAnalytics}_finish_{(isPaidPassReward ? "paid" : "free")}");
    }

    private List<SeasonTrackPhaseConfig> FindPhasesWithUnclaimedReward(bool isPaidPassReward) =>
        isPaidPassReward && !saved.IsPaid
            ? []
            : [.. CompletedPhases.Where(phase => !saved.IsRewardClaimed(phase.PhaseID, isPaidPassReward))];
}
