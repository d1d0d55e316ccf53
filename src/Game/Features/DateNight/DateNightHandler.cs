namespace RibbonRoom;

/// <summary>Every claimed step is one more reason to stay out late.</summary>
public class DateNightHandler(BoardEntity boardEntity, RecurringEventConfigItem config)
    : BoardCurrencyEventHandler<RecurringEventContentBase>(boardEntity, config)
{
    protected override void ShowClaimedStepRewards(RecurringRewardData step, GrantedRewards payment) =>
        payment.ShowThenFly(
            new() { RibbonColor = RibbonColor.Red, BackgroundSpriteName = "events/date/show" },
            onAllLanded: OnRewardsLanded
        );
}
