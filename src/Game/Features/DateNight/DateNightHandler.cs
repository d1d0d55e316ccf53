namespace RibbonRoom;

/// <summary>Every claimed step is one more reason to stay out late.</summary>
public class DateNightHandler(BoardEntity boardEntity, RecurringEventConfigItem config)
    : BoardCurrencyEventHandler<RecurringEventContentBase>(boardEntity, config)
{
    protected override void ShowRewardsArea(RecurringRewardData step, GrantedRewards payment) =>
        payment.Show(new() { Ribbon = HeaderAnimationType.Red, Background = "events/date/show" }, landed: OnRewardsLanded);
}
