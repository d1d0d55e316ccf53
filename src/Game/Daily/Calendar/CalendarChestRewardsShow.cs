namespace RibbonRoom;

/// <summary>The options for showing a calendar chest, with the function that grants its contents when it opens.</summary>
public sealed record CalendarChestShowOptions(Func<GrantedRewards> GrantContents) : RewardsShowOptions
{
    public override RewardsShowBase CreateShow(RewardsShowPopup view, RewardsShowRequest request) =>
        new CalendarChestRewardsShow(view, request, this);
}

/// <summary>Shows a chest whose rewards are not known before it opens.</summary>
public sealed class CalendarChestRewardsShow(RewardsShowPopup view, RewardsShowRequest request, CalendarChestShowOptions look)
    : ChestRewardsShow(view, request)
{
    private const float RewardsAppearDelaySeconds = 0.3f;
    private static readonly Vector2 ChestPosition = new(0, -400);

    protected override Task PlayFirstStep()
    {
        // The waiting chest hops, and makes a sound when it lands.
        Chest.ClipEventRaised += (_, _) => SoundEffects.Play(SoundController.Sounds.ChestJump);
        return base.PlayFirstStep();
    }

    protected override void DisplayChestRewards() =>
        MasterController.Instance.RewardFlights.QueueAndDisplayChestRewards(look.GrantContents(), ChestPosition, RewardsAppearDelaySeconds);
}
