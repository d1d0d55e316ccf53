namespace RibbonRoom;

/// <summary>The base of every popup: its title, its analytics, its opening and the ways it closes.</summary>
public abstract partial class BasePopup : GameComponent
{
    private const int DefaultSortingOrder = 100;
    private static readonly string[] GemCounterKeys = [TopBarController.GEM_BACKGROUND_KEY];

    private TopBarController? _topBarWithRaisedGems;

    /// <summary>When set, it replaces whatever title the popup was given as it initialised.</summary>
    public string TitleKey = "";

    public Label? TitleText;

    /// <summary>Neither the back key nor a tap beside it closes the popup, whatever it would do then: only its buttons do.</summary>
    public bool ClosesOnlyByButtons;

    public PopupLayerContainer? Layer { get; set; }

    public int PopupSortingOrder => (int?)Layer?.SortingOrder ?? DefaultSortingOrder;

    public PopupScreenType PopupScreenType => Layer?.PopupScreenType ?? PopupScreenType.Default;

    public PopupService PopupService => PopupManager.PopupService;

    /// <summary>What Escape does, and a tap beside the popup.</summary>
    public virtual Action OnBackPressed => OnCloseClicked;

    /// <summary>The popup's name in analytics; an empty one reports nothing.</summary>
    public abstract string GetReportedName();

    /// <summary>The player closes it.</summary>
    public virtual void OnCloseClicked() => Close();

    /// <summary>It goes. What comes next, if anything, opens as soon as she is free.</summary>
    public void Close(bool isSilent = false) => PopupService.Close(this, isSilent);

    public virtual void OnPopupClosed() { }

    /// <summary>The player has confirmed, on a last-chance popup, that this one may go.</summary>
    public virtual void OnOfferDeclined() => Close();

    /// <summary>What it offers is gone for good once it is given up.</summary>
    public virtual bool IsOfferLostWhenDeclined => false;

    public virtual bool ClosesAfterPurchase() => false;

    /// <summary>Unlimited energy from it starts to run only when it has flown to the counter.</summary>
    public virtual bool CanGrantUnlimitedEnergy => false;

    public virtual bool HasDimBackground() => PopupScreenType == PopupScreenType.Default;

    /// <summary>The player sees it leave.</summary>
    public virtual bool HasCloseAnimation => HasDimBackground();

    public virtual bool IgnoresBackgroundClicks() => true;

    public virtual PopupBackgroundAlphaType GetBackgroundAlphaType() => PopupBackgroundAlphaType.Default_08;

    /// <summary>The popup is no taller than the list in it needs: what stretches with it gives up the room that is left.</summary>
    public void ShrinkToFitList(Node list)
    {
        list.GetComponent<Layout>()!.PlaceChildren();
        float spare = list.Parent!.Size.Y - list.Size.Y;
        if (spare > 0)
            Node.Size -= new Vector2(0, spare);
    }

    public int GetBaseSortingOrder() => PopupSortingOrder;

    /// <summary>Draws <paramref name="target"/> that many steps above this popup.</summary>
    public void SetSortingAbovePopup(Node target, int orderAbovePopup) =>
        SortingLayerManager.SetSortingData(target, SortingLayer.Popup, orderAbovePopup + PopupSortingOrder);

    /// <summary>The <see cref="OnBackPressed"/> of a popup that cannot be closed that way.</summary>
    protected static void DoNothing() { }

    /// <summary>Keeps the gem counter lit above the dim for as long as the popup is open.</summary>
    protected void ShowGemCounterAboveDim()
    {
        _topBarWithRaisedGems = TopBarController.CurrentTopBar;
        _topBarWithRaisedGems?.RaiseElementsAbovePopup(GetBaseSortingOrder(), GemCounterKeys);
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (TitleText is not null && !string.IsNullOrWhiteSpace(TitleKey))
            TitleText.Text = Localizer.GetText(TitleKey);
    }

    protected override void OnDestroy()
    {
        // Of a game that is closing not all may be there, and who stumbles here would go on listening in the next one.
        Log.RunAndLogErrors(OnPopupClosed);
        ReportClosed();
        OpeningSequence?.Kill();
        if (_topBarWithRaisedGems.IsAlive())
            _topBarWithRaisedGems.LowerElements(GemCounterKeys);
        base.OnDestroy();
    }
}
