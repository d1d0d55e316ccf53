namespace RibbonRoom;

/// <summary>The player's progress in one season.</summary>
public class SavedSeasonEntity : SeasonRunEntity
{
    public const string RewardReasonPrefixForAnalytics = "season_pass";

    public const int FreePhaseId = 0;

    /// <summary>True if the season has ended for this player.</summary>
    public bool IsFinished;

    /// <summary>True if all rewards are granted or declined. The season is never shown again.</summary>
    public bool Removed;

    public int Point;

    /// <summary>The phase that the player has reached with the season points.</summary>
    public int Phase;

    /// <summary>Points that earlier versions saved separately. They are added to the other points on loading.</summary>
    public int WaitingPoint;

    /// <summary>Points earned since the player last saw the progress bar fill.</summary>
    public int WaitingPopupPoint;

    public List<int>? ClaimedRegularPhases;
    public List<int>? ClaimedPaidPhases;
    public bool IsPaid;
    public bool IsPaidSuper;

    /// <summary>True if the player has earned all rewards of the season. Only earlier versions of the game read this value.</summary>
    public bool IsBonusBankFull;

    public bool IsOpenedBefore;

    /// <summary>True if the animation that unlocks the paid rewards has yet to be shown.</summary>
    public bool IsPaidAnimationWaiting;

    public bool AllRewardsClaimed;

    /// <summary>
    /// The gems of the bonus bank that were granted when the season ended. They must not be granted again if the season is reopened.
    /// </summary>
    public int PaidBankGems;

    /// <summary>Only earlier versions of the game read this value.</summary>
    public bool IsFinishPopupShown;

    /// <summary>
    /// The free phase and the phases that the player has begun, with the rewards that they had when the player reached them.
    /// </summary>
    public List<SeasonTrackPhaseConfig>? BegunPhases;

    /// <summary>
    /// The phases after <see cref="BegunPhases"/>, as the player last saw them. They replace phases that a new configuration lacks, because
    /// the pass was bought for all of them.
    /// </summary>
    public List<SeasonTrackPhaseConfig>? PhasesAhead;

    /// <summary>The settings of the bonus bank when the player reached it, or 0 before that.</summary>
    public int BegunBankTotalGem;
    public int BegunBankPerPhasePoint;
    public int BegunBankPhaseGainedGem;

    public SavedSeasonEntity() { }

    public SavedSeasonEntity(int id) => (ID, ClaimedRegularPhases, ClaimedPaidPhases) = (id, [], []);

    /// <summary>
    /// True if the player has opened the season, bought its pass or earned points. Only then do popups appear at the end of the season.
    /// </summary>
    public bool HasPlayerStartedSeason() => IsOpenedBefore || IsPaid || Point > 0;

    public override bool IsEndPopupPending() => HasPlayerStartedSeason() && !Removed;

    /// <returns>False if the reward was already claimed.</returns>
    public bool TryMarkRewardAsClaimed(int phaseID, bool isPaidPassReward)
    {
        var claimed = isPaidPassReward ? ClaimedPaidPhases ??= [] : ClaimedRegularPhases ??= [];
        if (claimed.Contains(phaseID))
            return false;
        claimed.Add(phaseID);
        return true;
    }

    public bool IsRewardClaimed(int phaseId, bool isPaidPassReward) =>
        (isPaidPassReward ? ClaimedPaidPhases : ClaimedRegularPhases)?.Contains(phaseId) == true;

    public bool LacksPass(SeasonPassType pass) => !(pass == SeasonPassType.Upgrade ? IsPaidSuper : IsPaid);

    /// <summary>Gives the player a pass, or removes it if the type is None. The gold pass doesn't replace a super pass.</summary>
    public void SetPassType(SeasonPassType passType)
    {
        const int phaseOfRewardIncludedInPass = FreePhaseId;
        if (passType == SeasonPassType.None)
        {
            IsPaid = false;
            IsPaidSuper = false;
            ClaimedPaidPhases?.Remove(phaseOfRewardIncludedInPass);
            return;
        }

        bool isSuperPass = passType is SeasonPassType.SuperPass or SeasonPassType.Upgrade;
        if (isSuperPass)
            IsPaidSuper = true;
        EventBus<CustomerTaskEvents.TaskRewardsChanged>.Raise(new());
        if (IsPaid)
            return;
        IsPaidAnimationWaiting = true;
        IsPaid = true;
        TryMarkRewardAsClaimed(phaseOfRewardIncludedInPass, isPaidPassReward: true);
    }

    /// <summary>Continues a season that has ended too early due to a wrong clock or configuration. Granted rewards stay granted.</summary>
    public void ReopenSeason()
    {
        IsFinished = Removed = AllRewardsClaimed = IsFinishPopupShown = false;
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Resets the season, for testers.</summary>
    public void ResetSeasonProgress()
    {
        ClaimedRegularPhases = [];
        ClaimedPaidPhases = [];
        Point = Phase = WaitingPoint = WaitingPopupPoint = 0;
        IsFinished = Removed = IsPaid = IsPaidSuper = IsBonusBankFull = false;
        IsOpenedBefore = IsPaidAnimationWaiting = AllRewardsClaimed = IsFinishPopupShown = false;
        PaidBankGems = 0;
        DeleteSavedPhases();
    }

    public void DeleteSavedPhases()
    {
        BegunPhases = null;
        PhasesAhead = null;
        BegunBankPerPhasePoint = 0;
    }
}
