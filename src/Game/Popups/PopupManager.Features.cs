namespace VevazAzovaz.Popups;

// The popups of a feature need no kind of their own: the view is named like the class, and the request says the rest.
public static partial class PopupManager
{
    /// <summary>Now: she asked for it.</summary>
    /// <param name="view">For a class with several views.</param>
    /// <param name="byItself">No tap led there, as reports tell.</param>
    public static void Open<T>(Action<T> initialize, string? view = null, bool byItself = false)
        where T : BasePopup => Factory.Show(!byItself, initialize, template: view);

    /// <summary>By itself, when its turn has come.</summary>
    /// <param name="layer">Its place among the others that wait.</param>
    /// <param name="valid">Whether it is still wanted, asked as it opens.</param>
    /// <param name="isOffer">It has something for sale, and lets all others go first.</param>
    /// <param name="screens">At home unless given.</param>
    public static void Queue<T>(
        PriorityLayer layer,
        Action<T> initialize,
        PopupOpenValidationAction? valid = null,
        bool isOffer = false,
        IReadOnlySet<ScreenType>? screens = null
    )
        where T : BasePopup
    {
        var request = PopupRequestFactory.CreateEnqueuePopupRequestAutoPopup(
            PopupType.None,
            () => Factory.Show(false, initialize),
            valid,
            screens ?? PopupRequestHelper.OnlyMeta
        );
        (request.PriorityData, request.IsOffer) = (new(layer, PriorityOrder.Default), isOffer);
        Enqueue(request);
    }
}
