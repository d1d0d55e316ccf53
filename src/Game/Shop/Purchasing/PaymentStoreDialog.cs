namespace RibbonRoom;

/// <summary>The demo store's dialog, in which the player accepts or declines a purchase. It is drawn above everything else.</summary>
public sealed class PaymentStoreDialog : Component
{
    private const float SlideSeconds = 0.28f;

    public Picture DimBackground = null!;
    public Node DialogPanel = null!;
    public Label ProductNameText = null!,
        PriceText = null!;

    private Action<bool>? _onAnswered;

    /// <param name="onAnswered">Called once with true if the player accepts. If the scene closes, the purchase is declined.</param>
    public static void OpenDialog(string name, string price, Action<bool> onAnswered)
    {
        var sheet = ViewFactory.Create<PaymentStoreDialog>(nameof(PaymentStoreDialog), parent: null);
        sheet._onAnswered = onAnswered;
        sheet.ProductNameText.Text = name;
        sheet.PriceText.Text = price;
        // Removes the cancel action of the loading popup. Otherwise Escape would close that popup together with this dialog. The player
        // needs no way to cancel there, because this dialog always returns a result.
        PopupManager.FindActivePopup<ShopLoadingPopup>()?.SetCancelAction(null);
        sheet.SlideDialog(from: 0, to: 1, dim: sheet.DimBackground.Alpha);
    }

    public void AcceptPurchase() => Close(isAccepted: true);

    public void DeclinePurchase() => Close(isAccepted: false);

    protected override void Update()
    {
        if (Keyboard.WasPressed(Key.Escape))
            DeclinePurchase();
    }

    protected override void OnDestroy() => Close(isAccepted: false);

    private Tween SlideDialog(float from, float to, float dim)
    {
        Show(from);
        return Tween.AnimateValue(from, to, SlideSeconds, Show, Node).SetEase(Ease.OutCubic);

        void Show(float share)
        {
            DimBackground.Alpha = dim * share;
            DialogPanel.AnchoredPosition = new(0, (share - 1) * DialogPanel.Size.Y);
        }
    }

    private void Close(bool isAccepted)
    {
        var onAnswered = _onAnswered;
        if (onAnswered is null)
            return;
        _onAnswered = null;
        Enabled = false;
        if (!Node.IsDestroyed)
        {
            Node.GetOrAddComponent<Group>().BlocksPointer = false;
            SlideDialog(from: 1, to: 0, dim: DimBackground.Alpha).OnComplete(Node.Destroy);
        }
        onAnswered(isAccepted);
    }
}
