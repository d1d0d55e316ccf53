/*
 * Opens the popups of recurring events, either at once through ShowNow or through a request that
 * waits in a queue. A queued main popup passes through the private Enqueue, which notes the popup
 * type, builds the request and marks how it came about before handing it over. Both routes to the
 * main popup end in the factory's ShowRecurringEventPopup, so the handler is asked for its prefab
 * only when the popup really opens.
 */
using VevazAzovaz.RecurringEvents;

namespace VevazAzovaz.Popups;

// The popups of recurring events. A queued one carries its event's number, by which the event withdraws it.
public static partial class PopupManager
{
    /// <summary>Opens the popup of the event's present state, or its form for the lessons.</summary>
    public static void ShowRecurringEventMainPopup(RecurringEventHandlerBase handler, bool isTutorial, bool isUserClick) =>
        ShowNow(handler.GetRecurringEventPopupType(isTutorial), () => Factory.ShowRecurringEventPopup(handler, isTutorial, isUserClick));

    /// <param name="isAsked">The player's own deed or tap leads there.</param>
    public static void EnqueueRecurringEventMainPopup(
        RecurringEventHandlerBase handler,
        bool isTutorial,
        bool isUserClick,
        bool isAsked = false
    ) => Enqueue(handler, PopupOpeningType.AutoPopup, isTutorial, isUserClick, isAsked);

    /// <summary>
    /// Differs from the automatic variant only in the opening type and in that isAsked is fixed to
    /// false, so just a lesson or a click can clear ComesByItself here.
    /// </summary>
    public static void EnqueueRecurringEventMainPopupAsTriggered(RecurringEventHandlerBase handler, bool isTutorial, bool isUserClick) =>
        Enqueue(handler, PopupOpeningType.Triggered, isTutorial, isUserClick, isAsked: false);

    public static void ShowRecurringEventInfo(RecurringEventHandlerBase handler) =>
        ShowNow(PopupType.RecurringEventInfo, () =>
            Factory.Show<RecurringEventInfoPopup>(
                true,
                popup => popup.Initialize(handler),
                template: handler.GetRecurringEventInfoPopupController()
            )
        );

    /// <summary>Lists what was paid as the event ended.</summary>
    public static void ShowRecurringEventGenericClaimRewards(RecurringEventHandlerBase handler, Payment settled) =>
        ShowNow(PopupType.RecurringEventGenericClaimRewards, () =>
            Factory.Show<RecurringEventClaimRewardsPopup>(true, popup => popup.Initialize(handler, settled))
        );

    public static void ShowRecurringEventUniqueRewardsAreaPopup(UniqueReward reward) =>
        ShowNow(PopupType.RecurringEventUniqueReward, () =>
            Factory.Show<RecurringEventUniqueRewardPopup>(true, popup => popup.Initialize(reward), template: reward.View)
        );

    /// <summary>
    /// Waits in the queue instead of opening at once, and passes false as the first argument of
    /// Show, where the user's click goes for the main popup.
    /// </summary>
    public static void EnqueueRecurringEventCurrencyConversionPopup(RecurringEventHandlerBase handler, CurrencyConversion conversion) =>
        EnqueueTriggered(PopupType.RecurringEventCurrencyConversion, () =>
            Factory.Show<RecurringEventCurrencyConversionPopup>(
                false,
                popup => popup.Initialize(handler, conversion),
                template: handler.GetCurrencyConversionPopup()
            )
        );

    private static void Enqueue(
        RecurringEventHandlerBase handler,
        PopupOpeningType opening,
        bool isTutorial,
        bool isUserClick,
        bool isAsked
    )
    {
        // The type is read once here and captured, so that the check below can compare it with the
        // type at opening time. A request queued for the start popup is dropped, for example, if
        // the handler by then reports another type.
        var kind = handler.GetRecurringEventPopupType(isTutorial);
        var request = Request(
            handler,
            kind,
            opening,
            () => Factory.ShowRecurringEventPopup(handler, isTutorial, isUserClick),
            // The event may have moved on while the request waited.
            () => handler.IsInitialized && handler.GetRecurringEventPopupType(isTutorial) == kind
        );
        // The flag can only be cleared here, never set: a false from the request factory stays
        // false, and one true among the three arguments is enough to clear it.
        request.ComesByItself &= !isTutorial && !isUserClick && !isAsked;
        // Only a start popup whose tutorial is still open carries a lesson. For other requests
        // Lesson keeps its initial value.
        if (kind == PopupType.RecurringEventStart && !handler.IsTutorialCompleted)
            request.Lesson = handler.TutorialIndex;
        // Calls the overload that takes a finished request, so everything on the request has to be
        // set before this line.
        Enqueue(request);
    }

    private static QueuedRequest Request(
        RecurringEventHandlerBase handler,
        PopupType kind,
        PopupOpeningType opening,
        PopupOpenAction open,
        PopupOpenValidationAction? valid
    )
    {
        var request = PopupRequestFactory.CreateInstantPopupRequest(kind, opening, open, valid);
        request.PriorityData = PopupRequestHelper.GetRecurringEventPriorityData(handler, kind);
        request.OriginLocation = LocationHandler.Get().AddLocationSelf<RecurringEventLocation>().SetFeatureID(handler.ID);
        return request;
    }
}

public sealed partial class PopupFactory
{
    /// <summary>
    /// The same isTutorial goes to the prefab choice and to Initialize, which keeps the view and
    /// its content in the same form.
    /// </summary>
    public void ShowRecurringEventPopup(RecurringEventHandlerBase handler, bool isTutorial, bool isUserClick) =>
        Show<RecurringEventPopupBase>(
            isUserClick,
            popup => popup.Initialize(handler, isTutorial),
            template: handler.GetPopupPrefab(isTutorial)
        );
}
