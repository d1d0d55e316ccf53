namespace RibbonRoom;

public abstract partial class BasePopup : GameComponent
{
    private const int DefaultSortingOrder = 100;
    private static readonly string[] GemCounterElementNames = [TopBarController.GemPanelName];

    private TopBarController? _topBarWithRaisedGemCounter;
    private bool _hasAnimationFailed;

    /// <summary>The key of a text that replaces the title which the popup has set itself. Empty to keep that title.</summary>
    public string TitleKey = "";

    public Label? TitleText;

    /// <summary>If true, the popup closes only with its own buttons, not with the back key or a click beside it.</summary>
    public bool ClosesOnlyByButtons;

    public PopupLayer? Layer { get; set; }

    /// <summary>The number of logged errors when the popup was created. If there are more now, the popup may be stuck.</summary>
    internal int ErrorCountAtCreation { get; } = Log.ErrorCount;

    internal int FailedAttemptsToClose { get; set; }

    public int PopupSortingOrder => (int?)Layer?.SortingOrder ?? DefaultSortingOrder;

    public PopupContainerType PopupContainerType => Layer?.PopupContainerType ?? PopupContainerType.Default;

    public PopupStack PopupStack => PopupManager.PopupStack;

    public virtual Action EscapeOrOutsideClickAction => OnCloseClicked;

    /// <summary>Returns the popup's name in reports. If empty, nothing is reported.</summary>
    public abstract string GetNameForAnalytics();

    /// <summary>Called when the player closes the popup.</summary>
    public virtual void OnCloseClicked() => Close();

    public void Close(bool withoutSound = false) => PopupStack.Close(this, withoutSound);

    public virtual void OnPopupClosed() { }

    /// <summary>
    /// Lets an animation run. If it fails, the popup closes, because its buttons may only appear at the end of the animation.
    /// </summary>
    protected void RunOrClose(Task animation) => WaitForEndAndCloseIfFailed(animation).FireAndForget();

    private async Task WaitForEndAndCloseIfFailed(Task animation)
    {
        try
        {
            await animation;
        }
        catch (Exception failure) when (failure is not OperationCanceledException)
        {
            Log.Exception(failure);
            // OnCloseClicked may start the same animation, for example to claim a reward before the popup closes. It is called only once,
            // because it could otherwise fail again and again.
            if (!IsDestroyed && !_hasAnimationFailed)
            {
                _hasAnimationFailed = true;
                Log.RunAndLogErrors(OnCloseClicked);
            }
            if (!IsDestroyed)
                Close();
        }
    }

    /// <summary>Called when the player has declined the popup's offer and confirmed this.</summary>
    public virtual void OnOfferDeclined() => Close();

    /// <summary>True if the player cannot get the offer again after declining it.</summary>
    public virtual bool IsOfferLostWhenDeclined => false;

    public virtual bool ClosesAfterPurchase() => false;

    /// <summary>
    /// True if the popup can grant unlimited energy. The countdown of that energy must not start before the reward has landed.
    /// </summary>
    public virtual bool CanContainUnlimitedEnergyReward => false;

    public virtual bool HasDimBackground() => PopupContainerType == PopupContainerType.Default;

    public virtual bool HasCloseAnimation => HasDimBackground();

    public virtual bool IgnoresBackgroundClicks() => true;

    public virtual PopupBackgroundDarkness GetBackgroundDarkness() => PopupBackgroundDarkness.Default_08;

    public void ShrinkPopupHeightToFitList(Node list)
    {
        list.GetComponent<Layout>()!.PlaceChildren();
        float spare = list.Parent!.Size.Y - list.Size.Y;
        if (spare > 0)
            Node.Size -= new Vector2(0, spare);
    }

    public int GetBaseSortingOrder() => PopupSortingOrder;

    /// <summary>Draws a node above this popup.</summary>
    public void SetSortingAbovePopup(Node node, int orderAbovePopup) =>
        SortingLayerManager.SetLayerAndOrder(node, SortingLayer.Popup, orderAbovePopup + PopupSortingOrder);

    /// <summary>An empty action, for the <see cref="EscapeOrOutsideClickAction"/> of popups that the back key cannot close.</summary>
    protected static void DoNothing() { }

    protected void ShowGemCounterAboveBackground()
    {
        _topBarWithRaisedGemCounter = TopBarController.CurrentTopBar;
        _topBarWithRaisedGemCounter?.RaiseElementsAbovePopup(GetBaseSortingOrder(), GemCounterElementNames);
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (TitleText is not null && !string.IsNullOrWhiteSpace(TitleKey))
            TitleText.Text = Localizer.GetText(TitleKey);
    }

    protected override void OnDestroy()
    {
        // OnPopupClosed can throw while the game is closing. The code below must still run, or the popup would receive events after the
        // next start.
        Log.RunAndLogErrors(OnPopupClosed);
        ReportClosed();
        OpeningAnimation?.Kill();
        if (_topBarWithRaisedGemCounter.IsAlive())
            _topBarWithRaisedGemCounter.LowerElementsBehindPopup(GemCounterElementNames);
        base.OnDestroy();
    }
}
