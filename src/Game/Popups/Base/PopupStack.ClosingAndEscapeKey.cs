namespace RibbonRoom;

public sealed partial class PopupStack
{
    /// <summary>
    /// If an error has occurred while a popup is open, the popup closes when the player has tried to close it so often without success.
    /// </summary>
    private const int MaxFailedAttemptsToCloseAfterError = 3;

    public void OnEscapePressed()
    {
        if (TryGetNewestPopup(out var popup) && !popup.IsOpening)
            RunEscapeOrOutsideClickAction(popup);
    }

    /// <summary>Called when the player clicks beside the popup.</summary>
    public void OnBackgroundClicked()
    {
        if (TryGetNewestPopup(out var popup))
            RunEscapeOrOutsideClickAction(popup);
    }

    /// <summary>Closes all popups that fulfill the condition, starting with the one that was opened last.</summary>
    public void CloseMatchingPopups(Predicate<BasePopup> match)
    {
        var matches = ActivePopups.FindAll(match);
        matches.Reverse();
        matches.ForEach(popup => popup.Close());
    }

    internal void Close(BasePopup popup, bool withoutSound)
    {
        if (!ActivePopups.Remove(popup))
            return;
        Log.RunAndLogErrors(popup.CancelOpening);
        if (popup.Layer is { } layer)
            RemovePopupLayer(layer, popup);
        else
        {
            // A popup without a layer is a fixed part of its screen, so it is hidden and not destroyed.
            Log.RunAndLogErrors(popup.ReportClosed);
            popup.Node.SetActive(false);
        }
        Log.RunAndLogErrors(() => UpdateBoardInputForOpenPopups(isPopupAdded: false));
        if (!withoutSound)
            Log.RunAndLogErrors(SoundEffects.PlaySoundOfButtonPress);
        // Requests the check for the next due popup here, because the game does not notice a popup that opens and closes in the same frame.
        PopupManager.RequestCheckForDuePopups();
    }

    /// <summary>Called when the player clicks beside a popup that does not close by this.</summary>
    public void OnIgnoredBackgroundClick()
    {
        if (TryGetNewestPopup(out var popup))
            CloseIfStuckAfterError(popup);
    }

    private void RunEscapeOrOutsideClickAction(BasePopup popup)
    {
        if (!popup.ClosesOnlyByButtons)
            Log.RunAndLogErrors(() => popup.EscapeOrOutsideClickAction());
        CloseIfStuckAfterError(popup);
    }

    // The popup may wait for something that the error has interrupted, such as the end of a spinning wheel.
    private void CloseIfStuckAfterError(BasePopup popup)
    {
        bool hasErrorOccurred = Log.ErrorCount > popup.ErrorCountAtCreation;
        if (!hasErrorOccurred || !ActivePopups.Contains(popup) || ++popup.FailedAttemptsToClose < MaxFailedAttemptsToCloseAfterError)
            return;
        LogManager.LogWarningAlways($"{popup.GetType().Name} does not close after an error, so it is closed");
        popup.Close();
    }

    private void RemovePopupLayer(PopupLayer layer, BasePopup popup)
    {
        Log.RunAndLogErrors(() => PopupManager.AutoPopupSequenceReporter.FinishTrackingIfNoPopupFollows(popup.GetNameForAnalytics()));
        ActiveLayers.Remove(layer);
        Log.RunAndLogErrors(() => PopupContainers.RemovePopup(layer, popup));
        UpdateClickBlocker();
    }
}
