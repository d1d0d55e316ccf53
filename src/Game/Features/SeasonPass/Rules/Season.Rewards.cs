namespace RibbonRoom;

// What the player may take, and what the season hands over at its end. The free phase is open from the first day on, and comes last in every list.
public sealed partial class Season
{
    private const float SecondsBetweenReports = 0.1f;

    /// <summary>Those that wait for her.</summary>
    public List<EndlessTreasureOfferData> ClaimableRewards =>
        [
            .. ReachedPhases
                .SelectMany(phase => new[] { FindClaimableReward(phase, isPaid: false), FindClaimableReward(phase, isPaid: true) })
                .OfType<EndlessTreasureOfferData>(),
        ];

    public int ClaimableRewardCount
    {
        get
        {
            // Icons ask in every frame, and a query would leave garbage each time.
            int reached = CurrentPhase,
                count = CountClaimableRewards(TrackConfig.FreePhase);
            foreach (var phase in TrackConfig.Phases)
                if (phase.PhaseID < reached)
                    count += CountClaimableRewards(phase);
            return count;
        }
    }

    /// <summary>What a pass would have brought: the last chance offers it.</summary>
    public List<EndlessTreasureOfferData> MissedPassRewards =>
        [
            .. TrackConfig
                .Phases.Where(phase => phase.PhaseID < CurrentPhase)
                .Select(phase => phase.PaidReward)
                .OfType<EndlessTreasureOfferData>(),
        ];

    /// <summary>The gems that the player would take home now.</summary>
    public int UnclaimedBankGems => saved.IsPaid ? Math.Max(0, TrackConfig.GetBankGems(saved.Point) - saved.PaidBankGems) : 0;

    /// <summary>Whether a season that has ended may still be bought.</summary>
    public bool CanBuyLastChanceOffer => !saved.AllRewardsClaimed && !saved.IsPaid && IsSuperPassEnabled && CurrentPhase > 1;

    private IEnumerable<SeasonPassPhaseData> ReachedPhases
    {
        get
        {
            int reached = CurrentPhase;
            return TrackConfig.Phases.Where(phase => phase.PhaseID < reached).Append(TrackConfig.FreePhase);
        }
    }

    /// <summary>Pays a present at once. It is refused if it has been taken, is not yet reached, or needs a pass that is not there.</summary>
    public GrantedRewards? ClaimReward(SeasonPassPhaseData phase, bool isPaid)
    {
        bool isReached = phase.PhaseID == SeasonPassItemEntity.FreePhaseID || phase.PhaseID < CurrentPhase;
        bool isMissingPass = isPaid && !saved.IsPaid;
        var reward = phase.GetReward(isPaid);
        if (!isReached || isMissingPass || reward == null)
            return null;
        bool isNewlyClaimed = saved.TryMarkAsClaimed(phase.PhaseID, isPaid);
        if (!isNewlyClaimed)
            return null;
        var grantedRewards = reward.GrantReward($"{SeasonPassItemEntity.RewardReason}_{(isPaid ? "paid" : "free")}");
        EventBus<ReportEvents.SeasonPassRewardClaimed>.Raise(new(phase.PhaseID, isPaid, PlayerReportValues.CurrentSeason));
        return grantedRewards;
    }

    /// <summary>Pays whatever the season still owes. It stays open only for a last chance.</summary>
    public GrantedRewards GrantRemainingRewards()
    {
        if (saved.Removed)
            return new([]);
        var freePhases = FindUnclaimedPhases(isPaid: false);
        var paidPhases = FindUnclaimedPhases(isPaid: true);
        int bankGems = UnclaimedBankGems;
        ReportClaims([.. freePhases.Select(phase => (phase.PhaseID, false)), .. paidPhases.Select(phase => (phase.PhaseID, true))])
            .FireAndForget();
        // Each is marked and paid in one breath, so that a save in between neither loses it nor pays it twice.
        var paidRewards = GrantPhaseRewards(paidPhases, isPaid: true);
        var freeRewards = GrantPhaseRewards(freePhases, isPaid: false);
        // Must come first: the offer ends once all rewards are claimed.
        saved.Removed = !CanBuyLastChanceOffer;
        saved.AllRewardsClaimed = true;
        saved.IsFinishPopupShown = true;
        saved.PaidBankGems += bankGems;
        var bankReward = bankGems > 0 ? RewardEntry.CreateCurrency((int)CollectableType.Gem, bankGems) : null;
        var grantedBankReward = bankReward.GrantReward($"{SeasonPassItemEntity.RewardReason}_bonusbank");
        return GrantedRewards.Combine([paidRewards, freeRewards, grantedBankReward]);
    }

    /// <summary>Reported like claims of the player, one by one.</summary>
    private static async Task ReportClaims(List<(int Phase, bool IsPaid)> claims)
    {
        var season = PlayerReportValues.CurrentSeason;
        foreach (var (phase, isPaid) in claims)
        {
            EventBus<ReportEvents.SeasonPassRewardClaimed>.Raise(new(phase, isPaid, season, IsAfterSeason: true));
            await Async.DelayInRealTime(SecondsBetweenReports);
        }
    }

    private GrantedRewards GrantPhaseRewards(List<SeasonPassPhaseData> phases, bool isPaid)
    {
        phases.ForEach(phase => saved.TryMarkAsClaimed(phase.PhaseID, isPaid));
        return phases
            .Select(phase => phase.GetReward(isPaid))
            .OfType<EndlessTreasureOfferData>()
            .GrantReward($"{SeasonPassItemEntity.RewardReason}_finish_{(isPaid ? "paid" : "free")}");
    }

    private List<SeasonPassPhaseData> FindUnclaimedPhases(bool isPaid) =>
        isPaid && !saved.IsPaid ? [] : [.. ReachedPhases.Where(phase => !saved.IsRewardClaimed(phase.PhaseID, isPaid))];

    private int CountClaimableRewards(SeasonPassPhaseData phase) =>
        (FindClaimableReward(phase, isPaid: false) == null ? 0 : 1) + (FindClaimableReward(phase, isPaid: true) == null ? 0 : 1);

    private EndlessTreasureOfferData? FindClaimableReward(SeasonPassPhaseData phase, bool isPaid) =>
        (isPaid && !saved.IsPaid) || saved.IsRewardClaimed(phase.PhaseID, isPaid) ? null : phase.GetReward(isPaid);
}
