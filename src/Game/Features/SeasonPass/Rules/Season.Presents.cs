namespace RibbonRoom;

// What the player may take, and what the season hands over at its end. The free phase is open from the first day on, and comes last in every list.
public sealed partial class Season
{
    private const float SecondsBetweenReports = 0.1f;

    /// <summary>Those that wait for her.</summary>
    public List<EndlessTreasureOfferData> Presents =>
        [
            .. ReachedPhases
                .SelectMany(phase => new[] { FindPresent(phase, withPass: false), FindPresent(phase, withPass: true) })
                .OfType<EndlessTreasureOfferData>(),
        ];

    public int PresentCount
    {
        get
        {
            // Icons ask in every frame, and a query would leave garbage each time.
            int reached = Phase,
                count = CountPresents(Rules.FreePhase);
            foreach (var phase in Rules.Phases)
                if (phase.PhaseID < reached)
                    count += CountPresents(phase);
            return count;
        }
    }

    /// <summary>What a pass would have brought: the last chance offers it.</summary>
    public List<EndlessTreasureOfferData> PassPresents =>
        [.. Rules.Phases.Where(phase => phase.PhaseID < Phase).Select(phase => phase.PaidReward).OfType<EndlessTreasureOfferData>()];

    /// <summary>The gems that the player would take home now.</summary>
    public int BankGems => record.IsPaid ? Math.Max(0, Rules.FindBonusBankGemAmount(record.Point) - record.PaidBankGems) : 0;

    /// <summary>Whether a season that has ended may still be bought.</summary>
    public bool HasLastChance => !record.AllRewardsClaimed && !record.IsPaid && OffersSuperPass && Phase > 1;

    private IEnumerable<SeasonPassPhaseData> ReachedPhases
    {
        get
        {
            int reached = Phase;
            return Rules.Phases.Where(phase => phase.PhaseID < reached).Append(Rules.FreePhase);
        }
    }

    /// <summary>Pays a present at once. It is refused if it has been taken, is not yet reached, or needs a pass that is not there.</summary>
    public GrantedRewards? Claim(SeasonPassPhaseData phase, bool withPass)
    {
        bool isOpen = (!withPass || record.IsPaid) && (phase.PhaseID == SeasonPassItemEntity.FreePhaseID || phase.PhaseID < Phase);
        if (!isOpen || phase.GetReward(withPass) is not { } reward || !record.PerformClaim(phase.PhaseID, withPass))
            return null;
        var payment = reward.Pay($"{SeasonPassItemEntity.Trigger}_{(withPass ? "paid" : "free")}");
        EventBus<ReportEvent.SeasonPassClaimClicked>.Raise(new(phase.PhaseID, withPass, PlayerReportValues.SeasonNow));
        return payment;
    }

    /// <summary>Pays whatever the season still owes. It stays open only for a last chance.</summary>
    public GrantedRewards PayOut()
    {
        if (record.Removed)
            return new([]);
        var (free, paid, gems) = (FindLeft(withPass: false), FindLeft(withPass: true), BankGems);
        Report([.. free.Select(phase => (phase.PhaseID, false)), .. paid.Select(phase => (phase.PhaseID, true))]).Forget();
        // Each is marked and paid in one breath, so that a save in between neither loses it nor pays it twice.
        var payments = new[] { PayLeft(paid, withPass: true), PayLeft(free, withPass: false) };
        (record.Removed, record.AllRewardsClaimed, record.IsFinishPopupShown) = (!HasLastChance, true, true);
        record.PaidBankGems += gems;
        var bank = gems > 0 ? RewardEntry.Currency((int)CollectableType.Gem, gems) : null;
        return GrantedRewards.Join([.. payments, bank.Pay($"{SeasonPassItemEntity.Trigger}_bonusbank")]);
    }

    /// <summary>Reported like claims of the player, one by one.</summary>
    private static async Task Report(List<(int Phase, bool IsPaid)> claims)
    {
        var season = PlayerReportValues.SeasonNow;
        foreach (var (phase, isPaid) in claims)
        {
            EventBus<ReportEvent.SeasonPassClaimClicked>.Raise(new(phase, isPaid, season, IsAfterSeason: true));
            await Async.RealDelay(SecondsBetweenReports);
        }
    }

    private GrantedRewards PayLeft(List<SeasonPassPhaseData> left, bool withPass)
    {
        left.ForEach(phase => record.PerformClaim(phase.PhaseID, withPass));
        return left.Select(phase => phase.GetReward(withPass))
            .OfType<EndlessTreasureOfferData>()
            .Pay($"{SeasonPassItemEntity.Trigger}_finish_{(withPass ? "paid" : "free")}");
    }

    private List<SeasonPassPhaseData> FindLeft(bool withPass) =>
        withPass && !record.IsPaid ? [] : [.. ReachedPhases.Where(phase => !record.IsPhaseItemClaimed(phase.PhaseID, withPass))];

    private int CountPresents(SeasonPassPhaseData phase) =>
        (FindPresent(phase, withPass: false) == null ? 0 : 1) + (FindPresent(phase, withPass: true) == null ? 0 : 1);

    private EndlessTreasureOfferData? FindPresent(SeasonPassPhaseData phase, bool withPass) =>
        (withPass && !record.IsPaid) || record.IsPhaseItemClaimed(phase.PhaseID, withPass) ? null : phase.GetReward(withPass);
}
