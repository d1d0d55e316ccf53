namespace RibbonRoom;

public sealed partial class PopupStack
{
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

    /// <summary>Closes all popups that fulfil the condition, starting with the one that was opened last.</summary>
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
        popup.CancelOpening();
        if (popup.Layer is { } layer)
            RemovePopupLayer(layer, popup);
        else
        {
            // A popup without a layer is a fixed part of its screen, so it is hidden and not destroyed.
            popup.ReportClosed();
            popup.Node.SetActive(false);
        }
        UpdateBoardInputForOpenPopups(isPopupAdded: false);
        if (!withoutSound)
            SoundEffects.PlaySoundOfButtonPress();
        // Requests the check for the next due popup here, because the game does not notice a popup that opens and closes in the same frame.
        PopupManager.RequestCheckForDuePopups();
    }

    private static void RunEscapeOrOutsideClickAction(BasePopup popup)
    {
        if (!popup.ClosesOnlyByButtons)
            popup.EscapeOrOutsideClickAction();
    }

    private void RemovePopupLayer(PopupLayer layer, BasePopup popup)
    {
        Log.RunAndLogErrors(() => PopupManager.AutoPopupSequenceReporter.FinishTrackingIfNoPopupFollows(popup.GetNameForAnalytics()));
        ActiveLayers.Remove(layer);
        PopupContainers.RemovePopup(layer, popup);
        UpdateClickBlocker();
    }
}
