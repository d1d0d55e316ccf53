/*
 * Takes popups off the open list, either one given popup, the latest one, or those that match a
 * condition or type. Remove drops the popup and its layer first, then the board input, the next
 * popups and the background flag are settled, and FinishDismissal comes last. The background flag
 * spans these steps: Remove sets it before a next popup may open, and FinishDismissal clears it
 * afterwards. DismissPopupOptions switches single steps off.
 */
namespace RibbonRoom;

public sealed partial class MasterPopupService
{
    public void DismissPopup(BasePopup? popup, DismissPopupOptions options)
    {
        // A second call for the same popup ends here, so its steps do not run twice.
        if (popup is null || !ActivePopups.Contains(popup))
            return;
        Remove(popup);
        // Runs after Remove, because it counts the popups that are left: closing the last one
        // gives 0 and frees the board.
        ArrangeActivePopups(popupAddition: false);
        if (options.PlayButtonSound)
            SoundRaiser.RaiseButtonPress();
        if (!options.PreventAutoPopup)
            PopupManager.InvokePopups();
        FinishDismissal(options);
    }

    public void DismissPopupPreventPopup(BasePopup? popup) => DismissPopup(popup, new() { PreventAutoPopup = true });

    public void DismissBackButton()
    {
        if (!TryGetLatestPopup(out var popup) || popup.IsOpening)
            return;
        // BackAction has already run inside the condition if the popup has one. The service
        // dismisses the popup itself only if there is none.
        if (LeavesClosingToService(popup, popup.BackAction))
            DismissPopup(popup, new() { BackButton = true });
    }

    /// <summary>
    /// Unlike the back button, this also acts on a popup that is still opening, and it asks for
    /// CloseAction instead of BackAction.
    /// </summary>
    public void DismissBackgroundClick()
    {
        if (TryGetLatestPopup(out var popup) && LeavesClosingToService(popup, popup.CloseAction))
            DismissPopup(
                popup,
                new()
                {
                    BackButton = true,
                    PreventAutoPopup = true,
                    PlayButtonSound = false,
                }
            );
    }

    /// <summary>Silent, and the next popup opens before the board hears that this one has gone.</summary>
    public void DismissLatestPopup(DismissPopupOptions options)
    {
        if (!TryGetLatestPopup(out var popup) || !LeavesClosingToService(popup, popup.CloseAction))
            return;
        Remove(popup);
        // If this adds a popup at once, the count below is 1 and not 0, so the board stays blocked
        // without a change in between.
        if (!options.PreventAutoPopup)
            PopupManager.InvokePopups();
        ArrangeActivePopups(popupAddition: false);
        FinishDismissal(options);
    }

    public void DismissLatestPopupPreventAutoPopup() => DismissLatestPopup(new() { PreventAutoPopup = true });

    /// <summary>Dismisses every match, latest first. Tells whether any popup was open, matching or not.</summary>
    public bool TryForceDismissPopups(Predicate<BasePopup> match)
    {
        if (!IsAnyPopupActive())
            return false;
        // FindAll returns a new list, so the dismissals can change ActivePopups while the matches
        // are walked through.
        var matches = ActivePopups.FindAll(match);
        matches.Reverse();
        matches.ForEach(DismissPopupPreventPopup);
        return true;
    }

    public bool TryForceDismissPopups<T>()
        where T : BasePopup => IsPopupActive<T>() && TryForceDismissPopups(popup => popup is T);

    public bool TryForceDismissPopup<T>()
        where T : BasePopup => TryForceDismissPopup<T>(new() { PreventAutoPopup = true });

    public bool TryForceDismissPopup<T>(DismissPopupOptions options)
        where T : BasePopup
    {
        // The search runs from the oldest popup, so with two of the same type the older one is
        // dismissed.
        var popup = GetActivePopup<T>();
        DismissPopup(popup, options);
        return popup is not null;
    }

    /// <summary>
    /// Returns true only if the popup allows the back button and has no action of its own.
    /// Otherwise it runs that action, if allowed, and the caller must not dismiss.
    /// </summary>
    private static bool LeavesClosingToService(BasePopup popup, Action? ownWay)
    {
        if (popup.DisableBackButton)
            return false;
        ownWay?.Invoke();
        return ownWay is null;
    }

    private void Remove(BasePopup popup)
    {
        ActivePopups.Remove(popup);
        popup.AbandonOpening();
        if (popup.Layer is { } layer)
        {
            SetIsJustClosedBackground(popup.UseBackground());
            RemoveLayer(layer, popup);
            return;
        }
        // A popup without a layer belongs to the screen it lies in, which will show it again.
        popup.SendDismissEvent();
        popup.Node.SetActive(false);
    }

    private void RemoveLayer(PopupLayerContainer layer, BasePopup popup)
    {
        Log.Guard(() => PopupManager.Funnel.TryFinish(popup.GetName()));
        // The layer must leave the list before ArrangeHeightScaleBlocker searches it, or the
        // blocker would stay on for a layer that is gone.
        ActiveLayers.Remove(layer);
        PopupScreen.RestoreLayer(layer, popup);
        ArrangeHeightScaleBlocker();
    }

    private void FinishDismissal(DismissPopupOptions options)
    {
        if (!options.PreventAutoPopup)
            EventBus<EnergyMultiplierEvents.CheckMultiplierPopups>.Raise(new());
        if (!options.DontCloseBackground)
            SetIsJustClosedBackground(false);
    }
}
