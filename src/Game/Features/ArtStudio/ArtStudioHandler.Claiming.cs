namespace RibbonRoom;

// A claim pays at once and leaves a note of what the popup has still to show.
public partial class ArtStudioHandler
{
    public int FinishableStepCount => Seen.FinishableStepCount;

    public int LastStep => Seen.LastStep;

    public int LastProgress => Seen.LastProgress;

    private ArtStudioExtraEntity Seen => boardEntity.FeatureEntity!.ArtStudioExtraEntity ??= new();

    /// <summary>The prizes of all steps whose renovation is still to be shown.</summary>
    public GrantedRewards GetUnseenPrizes() => new(GetClaimedRewards(Step - FinishableStepCount, Step).Read());

    /// <summary>The popup has shown everything up to the present state.</summary>
    public void SetAllSeen()
    {
        (Seen.FinishableStepCount, Seen.LastStep, Seen.LastProgress) = (0, Step, Progress);
        SaveBoard();
    }

    /// <summary>For cheats: shows the last steps as if they had just been claimed.</summary>
    public void SetUnseen(int steps) => (Seen.FinishableStepCount, Seen.LastStep, Seen.LastProgress) = (steps, Step - steps, 0);

    /// <summary>Who taps an icon and claims nothing wants to see how things stand.</summary>
    public override void ShowGenericPopup(bool isTutorial = false, bool byItself = false)
    {
        if (!byItself)
            SetAllSeen();
        base.ShowGenericPopup(isTutorial, byItself);
    }

    public override bool IsClaimedFromHomeIcon => CanCurrentRewardClaimable();

    protected override bool IsLastClaim => IsGoingToMaxOut();

    /// <summary>The farewell itself shows the last renovations, and their prizes.</summary>
    protected override GrantedRewards PayPrizes()
    {
        PaySteps(int.MaxValue);
        return new([]);
    }

    /// <summary>The popup shows the prizes itself, after the renovation that earned them.</summary>
    protected override void ShowRewardsArea(RecurringRewardData step, GrantedRewards payment)
    {
        if (PopupManager.IsAnyPopupActive())
            PopupManager.OpenLater<RecurringEventPopupBase>(() => base.ShowGenericPopup());
        else
            base.ShowGenericPopup();
    }

    /// <summary>All that the coins cover. They are counted first: coins among the prizes are points again.</summary>
    protected override GrantedRewards PaySteps(int most)
    {
        var first = Step;
        var (next, rest) = CalculateClaimableStepProgress();
        if (next == first)
            return new([]);
        (Seen.FinishableStepCount, Seen.LastStep, Seen.LastProgress) = (next - first, first, Progress);
        (RecurringEventEntity.Step, RecurringEventEntity.Progress) = (next, rest);
        return GrantedRewards.Join([.. GetClaimedRewards(first, next).Select(step => step.Pay($"{Content.CodeName}_{step.Id}"))]);
    }

    /// <summary>The steps from one up to another, which is still ahead.</summary>
    private List<RecurringRewardData> GetClaimedRewards(int initialStep, int targetStep) =>
        Rewards.GetRange(initialStep - 1, targetStep - initialStep);
}
