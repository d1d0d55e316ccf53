namespace RibbonRoom;

/// <summary>How far the player came in one season. This part keeps the points.</summary>
public partial class SeasonPassItemEntity : SeasonTurnEntity
{
    /// <summary>Its time is over for this player.</summary>
    public bool IsFinished;

    /// <summary>All is paid out or given up; it is never shown again.</summary>
    public bool Removed;

    public int Point;

    /// <summary>The phase number that the points were last seen to reach.</summary>
    public int Phase;

    /// <summary>Earned, and not yet among the points.</summary>
    public int WaitingPoint;

    /// <summary>Earned since the player last watched the bar fill.</summary>
    public int WaitingPopupPoint;

    public List<int>? ClaimedRegularPhases;
    public List<int>? ClaimedPaidPhases;
    public bool IsPaid;
    public bool IsPaidSuper;

    /// <summary>Nothing is left to earn.</summary>
    public bool IsBonusBankFull;

    public bool IsOpenedBefore;

    /// <summary>The locks are still to spring open before the player's eyes.</summary>
    public bool IsPaidAnimationWaiting;

    public bool AllRewardsClaimed;

    /// <summary>More than 0 only when the season has ended, or did so too early.</summary>
    public int PaidBankGems;
    public bool IsFinishPopupShown;

    public SeasonPassItemEntity() { }

    public SeasonPassItemEntity(int id) => (ID, ClaimedRegularPhases, ClaimedPaidPhases) = (id, [], []);

    private static ActiveSeason? Running => MasterController.Instance?.ActiveSeason is { Available: true } season ? season : null;

    /// <summary>Whether the player has anything in it to lose.</summary>
    public bool IsTouched() => IsOpenedBefore || IsPaid || Point > 0;

    public override bool IsOwing() => IsTouched() && !Removed;

    public int GetAllPoints() => Point + WaitingPoint;

    public int GetWaitingPhase(SeasonPassJsonData rules) => rules.FindPhaseFromPoints(GetAllPoints());

    public void AddPoint(int count)
    {
        Point += count;
        WaitingPopupPoint += count;
        UpdatePhase();
        if (Running is { } season && season.IsTrackFull(GetAllPoints()))
            IsBonusBankFull = true;
    }

    public void AddWaitingPoint(int count)
    {
        WaitingPoint += count;
        WaitingPopupPoint += count;
        UpdatePhase();
    }

    public void TakeInWaitingPoints() => (Point, WaitingPoint) = (Point + WaitingPoint, 0);

    public void SetFinished(TutorialStepConfig? activeTutorialStepConfig)
    {
        if (IsFinished)
            return;
        IsFinished = true;
        EventBus<MetaEvent.SeasonSoftFinish>.Raise(new());
        if (activeTutorialStepConfig?.Index == TutorialIndex.SeasonIcon)
            Lessons.Finish(TutorialIndex.SeasonIcon);
        EventBusRaiser.SaveBoard();
    }

    /// <summary>A season that a wrong clock or a switch has ended goes on where she was. What it has paid stays paid.</summary>
    /// <returns>Whether it had ended.</returns>
    public bool Reopen()
    {
        if (!IsFinished)
            return false;
        IsFinished = Removed = AllRewardsClaimed = IsFinishPopupShown = false;
        EventBusRaiser.SaveBoard();
        return true;
    }

    /// <summary>As on the first day; for testers.</summary>
    public void Clear()
    {
        (ClaimedRegularPhases, ClaimedPaidPhases) = ([], []);
        Point = Phase = WaitingPoint = WaitingPopupPoint = 0;
        IsFinished = Removed = IsPaid = IsPaidSuper = IsBonusBankFull = false;
        IsOpenedBefore = IsPaidAnimationWaiting = AllRewardsClaimed = IsFinishPopupShown = false;
        PaidBankGems = 0;
        ForgetSteps();
    }

    private void UpdatePhase()
    {
        if (Running?.ActiveSeasonJsonData is { } rules)
            UpdatePhase(rules);
    }
}
