/*
 * Turns a popup type, its way of opening and its callbacks into a QueuedRequest. The public
 * methods choose the opening type and go through Create, which fills in the defaults that
 * PopupRequestHelper gives for the popup type. Some then replace a default with the caller's
 * value. Nothing is queued or opened here: the caller hands the result to a queue such as
 * PopupQueueManager.
 */
namespace VevazAzovaz.Popups;

/// <summary>Builds every popup request, from the defaults of its kind.</summary>
public static partial class PopupRequestFactory
{
    public static QueuedRequest CreateInstantPopupRequest(
        PopupType popupType,
        PopupOpeningType popupOpeningType,
        PopupOpenAction openAction,
        PopupOpenValidationAction? validAction = null
    )
    {
        var request = Create(popupType, popupOpeningType, openAction, validAction, null);
        // Discards the priority that Create took from the popup type. The overload without an
        // opening type keeps it.
        request.PriorityData = default;
        return request;
    }

    /// <summary>
    /// Stands for a click of the player, so the opening type is fixed.
    /// </summary>
    public static QueuedRequest CreateInstantPopupRequest(
        PopupType popupType,
        PopupOpenAction openAction,
        PopupOpenValidationAction? validAction = null
    ) => Create(popupType, PopupOpeningType.Click, openAction, validAction, null);

    public static QueuedRequest CreateEnqueuePopupRequestTriggered(
        PopupType popupType,
        PopupOpenAction openAction,
        PopupOpenValidationAction? validAction = null,
        PopupCanBeOpenedAction? canBeOpenedAction = null
    ) => Create(popupType, PopupOpeningType.Triggered, openAction, validAction, canBeOpenedAction);

    public static QueuedRequest CreateEnqueuePopupRequestForceTriggered(
        PopupType popupType,
        PopupOpenAction openAction,
        PopupOpenValidationAction? validAction = null,
        PopupCanBeOpenedAction? canBeOpenedAction = null
    ) => Create(popupType, PopupOpeningType.ForceTrigger, openAction, validAction, canBeOpenedAction);

    public static QueuedRequest CreateEnqueuePopupRequest(
        PopupType popupType,
        PopupOpenAction openAction,
        PriorityData priorityData,
        PopupOpenValidationAction? validAction = null,
        PopupCanBeOpenedAction? canBeOpenedAction = null
    )
    {
        var request = Create(popupType, PopupOpeningType.AutoPopup, openAction, validAction, canBeOpenedAction);
        // Must follow Create, which has already set the default priority of the type. The caller's
        // value replaces it completely.
        request.PriorityData = priorityData;
        return request;
    }

    public static QueuedRequest CreateEnqueuePopupRequestAutoPopup(
        PopupType popupType,
        PopupOpenAction openAction,
        PopupOpenValidationAction? validAction = null,
        IReadOnlySet<ScreenType>? available = null,
        PopupCanBeOpenedAction? canBeOpenedAction = null
    )
    {
        var request = Create(popupType, PopupOpeningType.AutoPopup, openAction, validAction, canBeOpenedAction);
        // Null keeps the default screens of the popup type. A given set replaces them and is not
        // merged with them, so it must name every screen on which the popup may open.
        if (available is not null)
            request.AvailableOnGameScenes = available;
        return request;
    }

    /// <summary>
    /// ComesByItself is worked out from both the popup type and the opening type, so the same popup
    /// can count differently when it is clicked and when it is automatic.
    /// </summary>
    private static QueuedRequest Create(
        PopupType popupType,
        PopupOpeningType openingType,
        PopupOpenAction openAction,
        PopupOpenValidationAction? validAction,
        PopupCanBeOpenedAction? canBeOpenedAction
    ) =>
        new()
        {
            RequestedPopupType = popupType,
            PopupOpeningType = openingType,
            ComesByItself = PopupRequestHelper.ComesByItself(popupType, openingType),
            PriorityData = PopupRequestHelper.GetDefaultPriorityData(popupType),
            AvailableOnGameScenes = PopupRequestHelper.GetDefaultAvailable(popupType),
            OpenAction = openAction,
            ValidAction = validAction,
            CanBeOpenedAction = canBeOpenedAction,
        };
}
