namespace RibbonRoom;

/// <summary>The date night event, which shows its rewards over a background of its own.</summary>
public class DateNightHandler(PlayerSave playerSave, RecurringEventMainConfig config)
    : RecurringEventHandlerWithItemsFromTasks<RecurringEventContentBase>(playerSave, config)
{
    protected override void ShowClaimedStepRewards(RecurringEventStepData step, GrantedRewards grantedRewards) =>
        grantedRewards.ShowThenFly(
            new() { RibbonColor = RibbonColor.Red, BackgroundSpriteName = "events/date/show" },
            onAllLanded: OnRewardsLanded
        );
}
