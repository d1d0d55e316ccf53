using VevazAzovaz.RecurringEvents;

namespace VevazAzovaz.Popups;

public static partial class PopupRequestHelper
{
    /// <summary>What was won comes before farewells, and these before anything new; within a kind the events keep their own order.</summary>
    public static PriorityData GetRecurringEventPriorityData(RecurringEventHandlerBase recurringEventHandler, PopupType type)
    {
        int order = type switch
        {
            PopupType.RecurringEventGenericClaimRewards => 20,
            PopupType.RecurringEventFinished => 40,
            PopupType.RecurringEventEligibleOnlyTeaser => 60,
            PopupType.RecurringEventTeaser => 80,
            PopupType.RecurringEventStart => recurringEventHandler.IsTutorialCompleted ? 100 : 120,
            PopupType.RecurringEventMain => 140,
            _ => 160,
        };
        return new(PriorityLayer.RecurringEvent, order + RecurringEventHelper.GetRecurringEventOrder(recurringEventHandler.ID));
    }
}
