using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace RibbonRoom;

/// <summary>How far the player came in one season.</summary>
public class SeasonPassItemEntity : SeasonTurnEntity
{
    public const string RewardReason = "season_pass";

    public const int FreePhaseID = 0;

    /// <summary>Its time is over for this player.</summary>
    public bool IsFinished;

    /// <summary>All is paid out or given up; it is never shown again.</summary>
    public bool Removed;

    public int Point;

    /// <summary>The phase number that the points were last seen to reach.</summary>
    public int Phase;

    /// <summary>Points that an earlier version kept apart. They join the others as the season goes on.</summary>
    public int WaitingPoint;

    /// <summary>Earned since the player last watched the bar fill.</summary>
    public int WaitingPopupPoint;

    public List<int>? ClaimedRegularPhases;
    public List<int>? ClaimedPaidPhases;
    public bool IsPaid;
    public bool IsPaidSuper;

    /// <summary>Nothing is left to earn. Only earlier versions ask for it.</summary>
    public bool IsBonusBankFull;

    public bool IsOpenedBefore;

    /// <summary>The locks are still to spring open before the player's eyes.</summary>
    public bool IsPaidAnimationWaiting;

    public bool AllRewardsClaimed;

    /// <summary>More than 0 only when the season has ended, or did so too early.</summary>
    public int PaidBankGems;

    /// <summary>Only earlier versions ask for it.</summary>
    public bool IsFinishPopupShown;

    /// <summary>The free phase and those that the player has begun, with the prizes that she saw there.</summary>
    public List<SeasonPassPhaseData>? BegunPhases;

    /// <summary>Those behind them, as she last saw them. There may come more, but not fewer: that many her pass has promised.</summary>
    public List<SeasonPassPhaseData>? PhasesAhead;

    /// <summary>Its numbers, once it has begun; 0 until then.</summary>
    public int BegunBankTotalGem;
    public int BegunBankPerPhasePoint;
    public int BegunBankPhaseGainedGem;

    public SeasonPassItemEntity() { }

    public SeasonPassItemEntity(int id) => (ID, ClaimedRegularPhases, ClaimedPaidPhases) = (id, [], []);

    /// <summary>Whether the player has anything in it to lose.</summary>
    public bool HasAnyProgress() => IsOpenedBefore || IsPaid || Point > 0;

    public override bool IsEndPopupPending() => HasAnyProgress() && !Removed;

    /// <returns>False if it was claimed already.</returns>
    public bool TryMarkAsClaimed(int phaseID, bool isPaid)
    {
        var claimed = isPaid ? ClaimedPaidPhases ??= [] : ClaimedRegularPhases ??= [];
        if (claimed.Contains(phaseID))
            return false;
        claimed.Add(phaseID);
        return true;
    }

    public bool IsRewardClaimed(int phaseId, bool isPaid) => (isPaid ? ClaimedPaidPhases : ClaimedRegularPhases)?.Contains(phaseId) == true;

    public bool IsMissingPass(PassType pass) => !(pass == PassType.Upgrade ? IsPaidSuper : IsPaid);

    /// <summary>A late order for a smaller pass leaves the greater one in place.</summary>
    public void SetPass(PassType passType)
    {
        if (passType == PassType.None)
        {
            IsPaid = false;
            IsPaidSuper = false;
            ClaimedPaidPhases?.Remove(FreePhaseID);
            return;
        }

        IsPaidSuper |= passType is PassType.SuperPass or PassType.Upgrade;
        EventBus<TaskEvents.TaskRewardsChanged>.Raise(new());
        if (IsPaid)
            return;
        // The pass itself brings the present of the free phase.
        IsPaid = IsPaidAnimationWaiting = true;
        TryMarkAsClaimed(FreePhaseID, isPaid: true);
    }

    /// <summary>A season that a wrong clock or a switch has ended goes on where she was. What it has paid stays paid.</summary>
    /// <returns>Whether it had ended.</returns>
    public bool TryReopen()
    {
        if (!IsFinished)
            return false;
        IsFinished = Removed = AllRewardsClaimed = IsFinishPopupShown = false;
        EventBusRaiser.SaveBoard();
        return true;
    }

    /// <summary>As on the first day; for testers.</summary>
    public void ResetProgress()
    {
        ClaimedRegularPhases = [];
        ClaimedPaidPhases = [];
        Point = Phase = WaitingPoint = WaitingPopupPoint = 0;
        IsFinished = Removed = IsPaid = IsPaidSuper = IsBonusBankFull = false;
        IsOpenedBefore = IsPaidAnimationWaiting = AllRewardsClaimed = IsFinishPopupShown = false;
        PaidBankGems = 0;
        ClearSavedPhases();
    }

    public void ClearSavedPhases()
    {
        BegunPhases = null;
        PhasesAhead = null;
        BegunBankPerPhasePoint = 0;
    }
}
