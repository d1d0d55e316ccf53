namespace RibbonRoom;

public sealed class PopupFactory(PopupStack popupStack)
{
    /// <summary>Returns the drawing order for the layer of a new popup. <paramref name="openPopupCount"/> includes the new popup.</summary>
    public static int GetLayerSortingOrder(int openPopupCount) => openPopupCount is >= 2 and <= 5 ? 100 * openPopupCount : 100;

    /// <summary>
    /// Creates, initializes and opens a popup. Returns null if there is no view or popup container, or if the popup has nothing to show.
    /// </summary>
    public BasePopup? OpenPopup(string viewName, Action<BasePopup> initialize, bool isOpenedByPlayer, PopupContainerType containerType)
    {
        if (!popupStack.HasPopupContainers || !ViewFactory.Exists(viewName))
        {
            LogManager.LogWarning($"The popup {viewName} has no view or no screen to open on.");
            return null;
        }
        var popup = TryCreateAndOpenPopup(viewName, initialize, isOpenedByPlayer, containerType);
        if (popup is null)
            return null;

        // The popup is open, so an error in one of these steps must not reach the code that has opened it.
        Log.RunAndLogErrors(popup.PlayOpeningSound);
        // Several events use the same view, so the log also contains the reported name and reason.
        Log.RunAndLogErrors(() => LogManager.LogAlways($"Popup {viewName}: {popup.GetNameForAnalytics()} ({popup.GetOpenReason()})"));
        Log.RunAndLogErrors(() => popupStack.UpdateBoardInputForOpenPopups(isPopupAdded: true));
        Log.RunAndLogErrors(() => PopupManager.AutoPopupSequenceReporter.CountOpenedPopup(popup.GetNameForAnalytics()));
        return popup;
    }

    private BasePopup? TryCreateAndOpenPopup(
        string viewName,
        Action<BasePopup> initialize,
        bool isOpenedByPlayer,
        PopupContainerType containerType
    )
    {
        BasePopup? popup = null;
        try
        {
            popup = CreatePopup(viewName, containerType);
            bool isOpen = TryInitializeAndOpen(popup, isOpenedByPlayer, initialize);
            return isOpen ? popup : null;
        }
        catch (Exception failure)
        {
            // Closes the popup that failed to open. Otherwise it would stay invisible and block the board and all other popups.
            Log.Exception(failure);
            popup?.Close(withoutSound: true);
            return null;
        }
    }

    /// <summary>Returns false if the popup has closed during its initialization because it has nothing to show.</summary>
    private bool TryInitializeAndOpen(BasePopup popup, bool isOpenedByPlayer, Action<BasePopup> initialize)
    {
        popup.IsOpenedAutomatically = !isOpenedByPlayer;
        if (popup.IsOpenedAutomatically)
            Pointer.DropTapsWithoutTarget(Time.RealSeconds);
        initialize(popup);
        bool hasClosedItself = !popupStack.ActivePopups.Contains(popup);
        if (hasClosedItself)
            return false;

        popup.SetOpenReason(isOpenedByPlayer, CurrentGame.IsBoardShown);
        popup.ReportOpened();
        StartOpening(popup);
        return true;
    }

    private static void StartOpening(BasePopup popup)
    {
        popup.AddBackground();
        if (popup.SkipsOpeningAnimation)
            popup.ShowWithoutAnimation();
        else
            popup.StartOpening();
    }

    private BasePopup CreatePopup(string viewName, PopupContainerType containerType)
    {
        int order = GetLayerSortingOrder(popupStack.GetActivePopupCount() + 1);
        var layer = popupStack.AddPopupLayer(containerType);
        try
        {
            var popup = ViewFactory.Create<BasePopup>(viewName, layer.Node);
            CurrentGame.ProgramSession.PlayerSession.LastShownTimesByPopup[popup.GetType()] = DateUtils.GetUtcNow();
            layer.SetPopup(popup);
            layer.SetSortingOrder((PopupSortingOrder)order);
            layer.MovePopupPartsToLayer(popup);
            popupStack.AddToActivePopups(popup);
            popup.Node.Scale = Vector2.Zero;
            return popup;
        }
        catch
        {
            popupStack.RemoveFailedLayer(layer);
            throw;
        }
    }
}
