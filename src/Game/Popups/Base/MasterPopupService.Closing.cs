namespace RibbonRoom;

public sealed partial class MasterPopupService
{
    /// <summary>Escape.</summary>
    public void GoBack()
    {
        if (TryGetLatestPopup(out var popup) && !popup.IsOpening)
            LeadBack(popup);
    }

    /// <summary>A tap beside the popup.</summary>
    public void TapBeside()
    {
        if (TryGetLatestPopup(out var popup))
            LeadBack(popup);
    }

    /// <summary>The latest first.</summary>
    public void CloseAll(Predicate<BasePopup> match)
    {
        var matches = ActivePopups.FindAll(match);
        matches.Reverse();
        matches.ForEach(popup => popup.Close());
    }

    internal void Close(BasePopup popup, bool isSilent)
    {
        if (!ActivePopups.Remove(popup))
            return;
        popup.AbandonOpening();
        if (popup.Layer is { } layer)
            RemoveLayer(layer, popup);
        else
        {
            // A popup without a layer belongs to the screen it lies in, which will show it again.
            popup.SendDismissEvent();
            popup.Node.SetActive(false);
        }
        ArrangeActivePopups(popupAddition: false);
        if (!isSilent)
            SoundRaiser.RaiseButtonPress();
        // It may have opened and closed within one frame.
        PopupManager.LookAgain();
    }

    private static void LeadBack(BasePopup popup)
    {
        if (!popup.DisableBackButton)
            popup.BackAction();
    }

    private void RemoveLayer(PopupLayerContainer layer, BasePopup popup)
    {
        Log.Guard(() => PopupManager.Funnel.TryFinish(popup.GetName()));
        ActiveLayers.Remove(layer);
        PopupScreen.RestoreLayer(layer, popup);
        ArrangeHeightScaleBlocker();
    }
}
