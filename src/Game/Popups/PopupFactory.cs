namespace RibbonRoom;

/// <summary>Brings popups on screen.</summary>
public sealed class PopupFactory(MasterPopupService service)
{
    /// <summary>The order of the layer of the popup that brings the open ones to <paramref name="popupCount"/>.</summary>
    public static int GetStartSortingOrder(int popupCount) => popupCount is >= 2 and <= 5 ? 100 * popupCount : 100;

    /// <summary>The opening sequence of every popup. Nothing opens without a view or a popup screen.</summary>
    public BasePopup? Show(string view, Action<BasePopup> initialize, bool isUserClick, PopupParentType parent)
    {
        if (!service.HasPopupScreen || !Views.Exists(view))
        {
            LogManager.LogWarning($"The popup {view} has no view or no screen to open on.");
            return null;
        }
        BasePopup? popup = null;
        try
        {
            popup = Create(view, parent);
            if (!Start(popup, isUserClick, initialize))
                return null;
        }
        catch (Exception failure)
        {
            // Left open unseen, it would stop the board and all other popups.
            Log.Exception(failure);
            popup?.Close(isSilent: true);
            return null;
        }

        popup.PlayOpeningSound();
        // Events share popups, so only the name and the trigger say whose this one is.
        LogManager.LogToAll($"Popup {view}: {popup.GetName()} ({popup.GetTrigger()})");
        service.ArrangeActivePopups(popupAddition: true);
        PopupManager.Funnel.MoveToNextRequest(popup.GetName());
        return popup;
    }

    /// <summary>False when the popup found that it has nothing to show, and closed as it initialised.</summary>
    private bool Start(BasePopup popup, bool isUserClick, Action<BasePopup> initialize)
    {
        popup.CameByItself = !isUserClick;
        if (popup.CameByItself)
            Pointer.ForgetKept(Time.RealNow);
        initialize(popup);
        if (!service.ActivePopups.Contains(popup))
            return false;

        popup.SetTrigger(isUserClick, CurrentGame.IsBoardShown);
        popup.SendShowEvent();
        Open(popup);
        return true;
    }

    private static void Open(BasePopup popup)
    {
        popup.AddBackground();
        if (popup.OpensAtOnce)
            popup.OpenImmediate();
        else
            popup.PlayOpeningAnimation();
    }

    private BasePopup Create(string view, PopupParentType parent)
    {
        int order = GetStartSortingOrder(service.GetActivePopupCount() + 1);
        var layer = service.AddLayer(parent);
        var popup = Views.Create<BasePopup>(view, layer.Node);
        CurrentGame.Session.PopupsShown[popup.GetType()] = DateUtils.ReturnCurrentDate();
        layer.Inject(popup);
        layer.SetSortingLayer((PopupSortingOrder)order);
        layer.SetPopupSortingLayer(popup);
        service.AddToActivePopups(popup);
        popup.Node.Scale = Vector2.Zero;
        return popup;
    }
}
