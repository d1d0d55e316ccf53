namespace RibbonRoom;

/// <summary>The demo store's dialog, in which the player accepts or declines a purchase.</summary>
public sealed class PaymentStoreDialog : Component
{
    private const float SlideSeconds = 0.28f;

    public Picture DimBackground = null!;
    public Node DialogPanel = null!;
    public Label ProductNameText = null!,
        PriceText = null!;

    private Action<bool>? _onPurchaseAnswered;

    /// <param name="onAnswered">Called once with true if the player accepts. If the scene closes, the purchase is declined.</param>
    public static void OpenDialog(string productName, string priceText, Action<bool> onAnswered)
    {
        var sheet = ViewFactory.Create<PaymentStoreDialog>(nameof(PaymentStoreDialog), parent: null);
        sheet._onPurchaseAnswered = onAnswered;
        sheet.ProductNameText.Text = productName;
        sheet.PriceText.Text = priceText;
        // Removes the cancel action of the loading popup behind this dialog. Otherwise the Escape key would close both.
        PopupManager.FindActivePopup<ShopLoadingPopup>()?.SetCancelAction(null);
        sheet.SlideDialog(startY: 0, endY: 1, backgroundAlpha: sheet.DimBackground.Alpha);
    }

    public void AcceptPurchase() => Close(isAccepted: true);

    public void DeclinePurchase() => Close(isAccepted: false);

    protected override void Update()
    {
        if (Keyboard.WasPressed(Key.Escape))
            DeclinePurchase();
    }

    protected override void OnDestroy() => Close(isAccepted: false);

    private Tween SlideDialog(float startY, float endY, float backgroundAlpha)
    {
        Show(startY);
        return Tween.AnimateValue(startY, endY, SlideSeconds, Show, Node).SetEase(Ease.OutCubic);

        void Show(float share)
        {
            DimBackground.Alpha = backgroundAlpha * share;
            DialogPanel.AnchoredPosition = new(0, (share - 1) * DialogPanel.Size.Y);
        }
    }

    private void Close(bool isAccepted)
    {
        var onAnswered = _onPurchaseAnswered;
        if (onAnswered is null)
            return;
        _onPurchaseAnswered = null;
        Enabled = false;
        if (!Node.IsDestroyed)
        {
            Node.GetOrAddComponent<Group>().BlocksPointer = false;
            SlideDialog(startY: 1, endY: 0, backgroundAlpha: DimBackground.Alpha).OnComplete(Node.Destroy);
        }
        onAnswered(isAccepted);
    }
}
