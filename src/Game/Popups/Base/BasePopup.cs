namespace RibbonRoom;

/// <summary>The base of every popup: its title, its analytics, its opening and the ways it closes.</summary>
public abstract partial class BasePopup : BaseSubscriber
{
    private const int DefaultSortingOrder = 100;
    private static readonly string[] GemCounter = [BaseCollectableController.GEM_BACKGROUND_KEY];

    private BaseCollectableController? _liftedBar;

    /// <summary>When set, it replaces whatever title the popup was given as it initialised.</summary>
    public string LocalizationKey = "";

    public Label? TitleText;

    /// <summary>Neither the back key nor a tap beside it closes the popup, whatever it would do then: only its buttons do.</summary>
    public bool DisableBackButton;

    public PopupLayerContainer? Layer { get; set; }

    public int PopupSortingOrder => (int?)Layer?.PopupSortingOrder ?? DefaultSortingOrder;

    public PopupParentType PopupParentType => Layer?.PopupParentType ?? PopupParentType.Default;

    public MasterPopupService MasterPopupScreen => PopupManager.Service;

    /// <summary>What Escape does, and a tap beside the popup.</summary>
    public virtual Action BackAction => ClosePopupClick;

    /// <summary>The popup's name in analytics; an empty one reports nothing.</summary>
    public abstract string GetName();

    /// <summary>The player closes it.</summary>
    public virtual void ClosePopupClick() => Close();

    /// <summary>It goes. What comes next, if anything, opens as soon as she is free.</summary>
    public void Close(bool isSilent = false) => MasterPopupScreen.Close(this, isSilent);

    public virtual void OnPopupClosed() { }

    /// <summary>The player has confirmed, on a last-chance popup, that this one may go.</summary>
    public virtual void GiveUp() => Close();

    /// <summary>What it offers is gone for good once it is given up.</summary>
    public virtual bool IsLostByGivingUp => false;

    public virtual bool ShouldDismissPopupWhenPurchaseSuccess() => false;

    /// <summary>Unlimited energy from it starts to run only when it has flown to the counter.</summary>
    public virtual bool GrantsUnlimitedEnergy => false;

    public virtual bool UseBackground() => PopupParentType == PopupParentType.Default;

    /// <summary>The player sees it leave.</summary>
    public virtual bool HasFarewell => UseBackground();

    public virtual bool DisableDismissWithBackgroundClick() => true;

    public virtual PopupBackgroundAlphaType GetPopupAlphaType() => PopupBackgroundAlphaType.Default_08;

    /// <summary>The popup is no taller than the list in it needs: what stretches with it gives up the room that is left.</summary>
    public void FitTo(Node list)
    {
        list.Get<Layout>()!.Apply();
        float spare = list.Parent!.Size.Y - list.Size.Y;
        if (spare > 0)
            Node.Size -= new Vector2(0, spare);
    }

    public int GetBaseSortingOrder() => PopupSortingOrder;

    /// <summary>Draws <paramref name="target"/> that many steps above this popup.</summary>
    public void SetSortingLayerWithBase(Node target, int targetOrder) =>
        SortingLayerManager.SetObjectSortingData(target, SortingLayer.Popup, targetOrder + PopupSortingOrder);

    /// <summary>The <see cref="BackAction"/> of a popup that cannot be closed that way.</summary>
    protected static void StayOpen() { }

    /// <summary>Keeps the gem counter lit above the dim for as long as the popup is open.</summary>
    protected void LiftGemCounter()
    {
        _liftedBar = BaseCollectableController.OnScreen;
        _liftedBar?.SetSortingLayerForSpecificElements(GetBaseSortingOrder(), GemCounter);
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (TitleText is not null && !string.IsNullOrWhiteSpace(LocalizationKey))
            TitleText.Text = Localizer.Text(LocalizationKey);
    }

    protected override void OnDestroy()
    {
        // Of a game that is closing not all may be there, and who stumbles here would go on listening in the next one.
        Log.Guard(OnPopupClosed);
        SendDismissEvent();
        ArrivalSequence?.Kill();
        if (_liftedBar.IsAlive())
            _liftedBar.SetDefaultSortingLayerForSpecificElements(GemCounter);
        base.OnDestroy();
    }
}
