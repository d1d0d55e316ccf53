using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

// Passes bought, and the payout when the season is over.
public partial class SeasonPassItemEntity
{
    public const string Trigger = "season_pass";

    public bool Lacks(PassType pass) => !(pass == PassType.Upgrade ? IsPaidSuper : IsPaid);

    /// <summary>A late order for a smaller pass leaves the greater one in place.</summary>
    public void SetPass(PassType packageType)
    {
        bool wasPaid = IsPaid;
        if (packageType == PassType.None)
        {
            (IsPaid, IsPaidSuper) = (false, false);
            ClaimedPaidPhases?.Remove(FreePhaseID);
            return;
        }

        IsPaid = true;
        IsPaidSuper |= packageType is PassType.SuperPass or PassType.Upgrade;
        if (!wasPaid)
        {
            // The pass itself brings the present of the free phase.
            IsPaidAnimationWaiting = true;
            PerformClaim(FreePhaseID, withPass: true);
        }
    }

    /// <summary>Whether a season that has ended may still be bought.</summary>
    public bool HasLastChance(ActiveSeason season) =>
        !AllRewardsClaimed && !IsPaid && season.OffersSuperPass && GetWaitingPhase(season.ActiveSeasonJsonData!) > 1;

    /// <summary>Pays whatever the season still owes. It stays open only for a last chance.</summary>
    public Payment ProcessFinish(ActiveSeason activeSeason, int bankGems)
    {
        var rules = activeSeason.ActiveSeasonJsonData!;
        EventBus<ReportEvent.SeasonPassClaimFinish>.Raise(
            new(GetPhasesUnclaimedAtEnd(rules, withPass: false), GetPhasesUnclaimedAtEnd(rules, withPass: true), bankGems)
        );
        // Each is marked and paid in one breath, so that a save in between neither loses it nor pays it twice.
        var paid = ClaimAllAtEnd(rules, withPass: true).Pay($"{Trigger}_finish_paid");
        var free = ClaimAllAtEnd(rules, withPass: false).Pay($"{Trigger}_finish_free");
        Removed = !HasLastChance(activeSeason);
        PaidBankGems += bankGems;
        var bank = bankGems > 0 ? Prize.Currency((int)CollectableType.Gem, bankGems) : null;
        return Payment.Join([paid, free, bank.Pay($"{Trigger}_bonusbank")]);
    }
}
